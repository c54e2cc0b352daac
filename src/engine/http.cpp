#include "http.h"

#include <curl/curl.h>

#include "log.h"

namespace {

struct Request {
  CURL* easy = nullptr;
  Http::Fn fn;
  std::string body;
  int64_t most = Http::kLongestAnswer;
  bool reports = false;  // its progress
  size_t told = 0;       // bytes that the last progress call named

  ~Request() { curl_easy_cleanup(easy); }
};

size_t receive(char* bytes, size_t size, size_t count, void* to) {
  auto& request = *static_cast<Request*>(to);
  if (int64_t(request.body.size() + size * count) > request.most) return 0;  // ends it
  request.body.append(bytes, size * count);
  return size * count;
}

// The host of a usable http or https address, "" for any other.
std::string hostOf(const std::string& url) {
  std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
  char *scheme = nullptr, *host = nullptr;
  std::string name;
  if (!curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) &&
      !curl_url_get(parts.get(), CURLUPART_SCHEME, &scheme, 0) &&
      !curl_url_get(parts.get(), CURLUPART_HOST, &host, 0) && std::string_view(scheme).starts_with("http"))
    name = host;
  curl_free(scheme);
  curl_free(host);
  return name;
}

bool isThisMachine(const std::string& host) {
  return host == "localhost" || host.starts_with("127.") || host == "[::1]";
}

}  // namespace

struct Http::Impl {
  CURLM* multi = curl_multi_init();
  std::vector<std::shared_ptr<Request>> requests;

  ~Impl() {
    for (auto& request : requests) curl_multi_remove_handle(multi, request->easy);
    requests.clear();
    curl_multi_cleanup(multi);
  }

  bool start(const std::string& url, Fn fn, double timeout, const std::string* form, const Part* part = nullptr) {
    const std::string host = hostOf(url);
    if (host.empty()) return false;
    auto request = std::make_shared<Request>();
    CURL* easy = request->easy = curl_easy_init();
    request->fn = std::move(fn);
    curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, part ? CURLOPT_CONNECTTIMEOUT_MS : CURLOPT_TIMEOUT_MS, std::max(1L, long(timeout * 1000)));
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);  // a time-out doesn't wait for a name that never resolves
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, receive);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, request.get());
    if (isThisMachine(host)) curl_easy_setopt(easy, CURLOPT_PROXY, "");
    if (form) {
      curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(form->size()));
      curl_easy_setopt(easy, CURLOPT_COPYPOSTFIELDS, form->data());
    }
    if (part) {
      request->most = part->most;
      request->reports = true;
      curl_easy_setopt(easy, CURLOPT_LOW_SPEED_LIMIT, 1L);
      curl_easy_setopt(easy, CURLOPT_LOW_SPEED_TIME, std::max(1L, long(timeout)));
      if (part->start > 0) curl_easy_setopt(easy, CURLOPT_RANGE, fmt::format("{}-", part->start).c_str());
    }
    if (curl_multi_add_handle(multi, easy) != CURLM_OK) return false;
    requests.push_back(std::move(request));
    return true;
  }

  std::shared_ptr<Request> take(CURL* easy) {
    auto at = std::find_if(requests.begin(), requests.end(), [&](auto& r) { return r->easy == easy; });
    auto request = *at;
    requests.erase(at);
    curl_multi_remove_handle(multi, easy);
    return request;
  }
};

Http::Http() {
  static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
  (void)ready;
  impl_ = std::make_unique<Impl>();
}
Http::~Http() = default;

bool Http::get(const std::string& url, Fn fn, double timeout) {
  return impl_->start(url, std::move(fn), timeout, nullptr);
}

bool Http::post(const std::string& url, const Fields& fields, Fn fn, double timeout) {
  std::string form;
  for (auto& [name, value] : fields)
    form += (form.empty() ? "" : "&") + percentEncode(name) + "=" + percentEncode(value);
  return impl_->start(url, std::move(fn), timeout, &form);
}

bool Http::download(const std::string& url, const Part& part, Fn fn) {
  return impl_->start(url, std::move(fn), part.silence, nullptr, &part);
}

void Http::poll() {
  if (impl_->requests.empty()) return;
  int running = 0;
  curl_multi_perform(impl_->multi, &running);

  // First all that has happened, then the calls: they may start requests or replace this object.
  std::vector<std::pair<std::shared_ptr<Request>, HttpResult>> news;
  int left = 0;
  while (CURLMsg* message = curl_multi_info_read(impl_->multi, &left)) {
    if (message->msg != CURLMSG_DONE) continue;
    const CURLcode code = message->data.result;
    auto request = impl_->take(message->easy_handle);
    HttpResult result;
    long status = 0;
    curl_easy_getinfo(request->easy, CURLINFO_RESPONSE_CODE, &status);
    result.received = int64_t(request->body.size());
    result.status = int(status);
    result.body = std::move(request->body);
    if (code == CURLE_OK) result.state = HttpResult::completed;
    else result.error = curl_easy_strerror(code);
    news.emplace_back(std::move(request), std::move(result));
  }
  for (auto& request : impl_->requests) {
    if (!request->reports || request->body.size() == request->told) continue;
    request->told = request->body.size();
    news.emplace_back(request, HttpResult{.state = HttpResult::inProgress, .received = int64_t(request->told)});
  }
  for (auto& [request, result] : news)
    if (request->fn) guarded("http", request->fn, result);
}

size_t Http::pending() const { return impl_->requests.size(); }

namespace {
std::shared_ptr<Http>& httpInUse() {
  static std::shared_ptr<Http> http;
  return http;
}
}  // namespace

Http& http() {
  auto& http = httpInUse();
  if (!http) http = std::make_shared<Http>();
  return *http;
}
void setHttp(std::shared_ptr<Http> replacement) { httpInUse() = std::move(replacement); }

std::string percentEncode(std::string_view text) {
  std::string out;
  for (unsigned char c : text) {
    const bool letter = (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
    if (letter || (c >= '0' && c <= '9') || (c && std::strchr("-._~", c))) out += char(c);
    else out += fmt::format("%{:02X}", c);
  }
  return out;
}
