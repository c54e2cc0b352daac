// HTTP without blocking: answers arrive on the frame loop. Several in flight, ending in any order; they outlive screens.
// https checks certificates. Addresses' queries, fields and bodies never reach the log.
#pragma once
#include "pch.h"

struct HttpResult {
  enum State { inProgress, completed, failed } state = failed;
  int status = 0;                    // of a completed request: ANY answer completes it
  std::string body;
  int64_t received = 0;              // bytes so far
  std::string error;                 // what failed, without the address
};

class Http {
 public:
  using Fn = std::function<void(const HttpResult&)>;
  using Fields = std::vector<std::pair<std::string, std::string>>;
  Http();
  virtual ~Http();
  virtual bool get(const std::string& url, Fn fn, double timeout = 30);
  // Form fields in the given order, percent-encoded here.
  virtual bool post(const std::string& url, const Fields& fields, Fn fn, double timeout = 30);
  virtual void poll();               // called every frame
  size_t pending() const;

 private:
  struct Impl;
  std::unique_ptr<Impl> impl_;
};
Http& http();
void setHttp(std::shared_ptr<Http> replacement);   // for tests; nullptr: the real one again
std::string percentEncode(std::string_view text);
