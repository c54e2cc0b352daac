// HTTP without blocking: answers arrive on the frame loop. Several in flight, ending in any order; they outlive
// screens. https checks certificates. Addresses' queries, fields and bodies never reach the log.
#pragma once
#include "pch.h"

struct HttpResult {
  enum State { inProgress, completed, failed } state = failed;  // only downloads report their progress
  int status = 0;                                               // ANY answer completes a request
  std::string body;                                             // of a failed one: what came before it broke off
  int64_t received = 0;                                         // bytes so far
  std::string error;                                            // what failed, without the address
};

class Http {
 public:
  using Fn = std::function<void(const HttpResult&)>;
  using Fields = std::vector<std::pair<std::string, std::string>>;
  static constexpr int64_t kLongestAnswer = 4 << 20;
  Http();
  virtual ~Http();
  virtual bool get(const std::string& url, Fn fn, double timeout = 30);
  // Form fields in the given order, percent-encoded here.
  virtual bool post(const std::string& url, const Fields& fields, Fn fn, double timeout = 30);
  // A file, for as long as its bytes keep coming; from `start` on (status 206) if the service can do that.
  struct Part {
    int64_t start = 0, most = 0;  // bytes; a longer one fails
    double silence = 60;          // seconds
  };
  virtual bool download(const std::string& url, const Part& part, Fn fn);
  virtual void poll();  // called every frame
  size_t pending() const;

 private:
  struct Impl;
  std::unique_ptr<Impl> impl_;
};
Http& http();
void setHttp(std::shared_ptr<Http> replacement);  // for tests; nullptr: the real one again
std::string percentEncode(std::string_view text);
