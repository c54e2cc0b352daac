// The web services in the test's hands: they answer late, never, or in another order.
#pragma once
#include <gtest/gtest.h>

#include "http.h"

struct HttpService : Http {
  struct Request {
    std::string url;
    Fields fields;
    Fn fn;
    std::string operator[](std::string_view name) const {
      const auto field = std::ranges::find(fields, name, [](auto& one) { return one.first; });
      return field == fields.end() ? "" : field->second;
    }
  };
  std::deque<Request> asked;
  bool get(const std::string& url, Fn fn, double) override { return post(url, {}, std::move(fn), 0); }
  bool post(const std::string& url, const Fields& fields, Fn fn, double) override {
    asked.push_back({url, fields, std::move(fn)});
    return true;
  }
  void poll() override {}

  int waiting(std::string_view path) const {
    return int(std::ranges::count_if(asked, [&](auto& one) { return one.url.find(path) != one.url.npos; }));
  }
  // The oldest request gets its answer, or none: "".
  Request answer(const std::string& body, int status = 200) { return answer("", body, status); }
  // The oldest one of this kind.
  Request answer(std::string_view path, const std::string& body, int status = 200) {
    const auto at = std::ranges::find_if(asked, [&](auto& one) { return one.url.find(path) != one.url.npos; });
    if (at == asked.end()) {
      ADD_FAILURE() << "nobody asked " << path;
      return {};
    }
    Request request = std::move(*at);
    asked.erase(at);
    request.fn({.state = body.empty() ? HttpResult::failed : HttpResult::completed, .status = status, .body = body});
    return request;
  }
};
