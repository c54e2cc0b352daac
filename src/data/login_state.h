// Who is logged in, where, and how the program got there.
#pragma once
#include "pch.h"

struct LoginState {
  std::string account;
  std::string uid;        // the account service's name for the account
  std::string pid;        // the channel's
  std::string signature;  // of the HTTP login; "": log in first
  int isBind = 0;         // 1: the account belongs to a sub-channel
  std::string subChannel;

  int serverId = 0;  // the chosen server
  std::string serverName;
  int id = 0;              // the server of the connection
  int64_t serverTime = 0;  // of its last answer to a ping

  std::string version;  // of the resources; "-1" after a failed update
  bool isNeedDownloadNewVersion = false;
  std::string httpError;         // why the update failed
  bool verifyingUpdate = false;  // the channel's SDK has checked for an update

  bool reconnection = false;     // from a reconnection until the next main screen
  bool restartGameFlag = false;  // the server said that it restarts

  std::string chargeStr;  // the purchase under way
  std::string billno;
};
