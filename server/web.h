// Everything over HTTP: the account service, the server list, notices, update files and the pilot's door.
#pragma once
#include "accounts.h"
#include "fault.h"
#include "practice.h"

namespace practice {

class Web {
 public:
  using OnCommand = std::function<void(std::string_view line)>;
  Web(const PracticeOptions& options, Accounts& accounts, const std::string& secret, OnCommand command);
  ~Web();
  int port() const;
  void serve(int gamePort);  // from now on
  void fault(Fault fault);

 private:
  struct Impl;
  std::unique_ptr<Impl> impl_;
};

// The list of an update folder's files, as the client reads it. Throws when the folder has no `version`.
std::string fileList(const std::filesystem::path& folder);

}  // namespace practice
