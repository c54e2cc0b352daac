// What this package was built for, as start-up settings (`--set KEY=VALUE`), so that every branch runs on a desktop.
// Fixed once the game has started.
#pragma once
#include "pch.h"

struct Build {
  std::string CONS_CHANNEL_NAME = "android";  // the key of a row in channel_rows.cpp
  int CONS_CHANNEL = 1;                       // the channel's number, sent with logins and orders
  std::string CONS_GAME_ID = "1";
  int IOS_DEFAULT_CHANNEL = 0;  // one package's pay page gets it in place of that number, unless it is 0
  std::string CONS_STATISTICS_APP_ID;
  std::string attributionId, attributionAppstore, attributionVestrin;  // of those who count where players come from
  std::string quickChannelID = "12";                                   // what the aggregator's SDK would report
  std::string platform = "unknown";  // "windows", "mac", "android", "ios" or "unknown"

  int GAME_NUM = 1;      // edition number
  int GAME_QUDAO = 1;    // distribution variant: launcher picture, server list
  int GAME_IPVISON = 1;  // 2: connect to a server's host name
  int GAME_GLOBAL = 1;   // told to the log only, as is the next
  bool VERSION_FLAG = false;
  bool DEBUG_LOG = false;  // the log switch
  bool DEBUG_NOT_UPDATE = false;
  bool DEBUG_IS_LAN = false;           // the developers' test build
  bool DEBUG_IS_AS = false;            // the App Store variant of one edition
  bool DEBUG_IS_IN_AS_REVIEW = false;  // while the App Store looks at it: no notices, no switches
  // What a developer sees: the frame rate, the memory used (in test builds), the requests waited for, a log file, the
  // pictures in memory at each new screen.
  bool DEBUG_FPS = false, DEBUG_LUA_MEM = false, DEBUG_BLOCK_MSG = false, DEBUG_LOCAL_LOG = false, DEBUG_ASSET = false;
  bool PNG_ENCRYPT_FLAG = false;  // phones update only with it

  // Services, with their scheme.
  std::string accountHost, paymentHost, staticHost, storageHost, updateHost, statisticsHost;
  std::string channelHost, fixedChannelHost;  // where the players of other channels log in; some know only the second
  std::string serviceContact, groupContact;   // of customer service, and of the players' group
  // What some channels' login services want to hear besides; never shown.
  std::string secret360 = "e6f1c3a7d9e0f2b4c6a8e1d3f5a7c9e2", secret360kelt = "71c5e9a3f7b1d5c9e3a7f1b5d9c3e7a1";
  std::string secretKuaiyong = "527318946";
  int scrambler = 0;                    // the byte that the account service expects in its fields: no protection
  std::set<std::string_view> ownHosts;  // the services that were set by themselves

  // Refuses unknown keys and impossible values, and says what there is.
  bool set(std::string_view key, std::string_view value);
  void setServer(std::string_view url);  // all services on one host, but for those that were set by themselves
  static std::string help();             // every key with its default, a line each
  std::string told() const;              // every key with its value, but for secrets
};
Build& build();

// An address without a scheme gets https, on this machine http.
std::string withScheme(std::string_view host);
