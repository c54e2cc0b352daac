// What this package was built for, as start-up settings (`--set KEY=VALUE`), so that every branch runs on a desktop.
// Fixed once the game has started.
#pragma once
#include "pch.h"

struct Build {
  std::string CONS_CHANNEL_NAME = "android";  // the key of a row in channel_rows.cpp
  int CONS_CHANNEL = 1;                       // the channel's number, sent with logins and orders
  std::string CONS_GAME_ID = "1";
  int IOS_DEFAULT_CHANNEL = 0;  // unless it is 0, one package's pay page gets it instead
  std::string CONS_STATISTICS_APP_ID;
  // Ids for the services that count where players come from.
  std::string attributionId, attributionAppstore, attributionVestrin;
  std::string quickChannelID = "12";  // what the aggregator's SDK would report
  std::string platform = "unknown";   // "windows", "mac", "android", "ios" or "unknown"
  bool isPhone() const { return platform == "android" || platform == "ios"; }  // phones update themselves

  int GAME_NUM = 1;           // edition number
  int GAME_QUDAO = 1;         // distribution variant: launcher picture, server list
  int GAME_IPVISON = 1;       // 2: connect to a server's host name
  int GAME_GLOBAL = 1;        // only written to the log
  bool VERSION_FLAG = false;  // only written to the log
  bool DEBUG_LOG = false;     // the log switch
  bool DEBUG_NOT_UPDATE = false;
  bool DEBUG_IS_LAN = false;           // the developers' test build
  bool DEBUG_IS_AS = false;            // the App Store variant of one edition
  bool DEBUG_IS_IN_AS_REVIEW = false;  // while the App Store looks at it: no notices, no switches
  // Developers can switch these on.
  bool DEBUG_FPS = false;         // shows the frame rate
  bool DEBUG_LUA_MEM = false;     // shows the memory used, in test builds
  bool DEBUG_BLOCK_MSG = false;   // shows the requests that have no answer yet
  bool DEBUG_LOCAL_LOG = false;   // writes a log file
  bool DEBUG_ASSET = false;       // logs the pictures in memory at each new screen
  bool PNG_ENCRYPT_FLAG = false;  // phones update only with it

  // Services, with their scheme.
  std::string accountHost, paymentHost, staticHost, storageHost, updateHost, statisticsHost;
  std::string channelHost;       // where the players of other channels log in
  std::string fixedChannelHost;  // the same for channels that can't be moved to another host
  std::string serviceContact;    // how to reach customer service
  std::string groupContact;      // how to reach the players' group
  // Secrets that some channels' login services ask for; never shown.
  std::string secret360 = "e6f1c3a7d9e0f2b4c6a8e1d3f5a7c9e2", secret360kelt = "71c5e9a3f7b1d5c9e3a7f1b5d9c3e7a1";
  std::string secretKuaiyong = "527318946";
  int scrambler = 0;                    // a byte that the account service mixes into its fields; it protects nothing
  std::set<std::string_view> ownHosts;  // the services that were set by themselves

  // Returns false for an unknown key or an impossible value, and prints the possible ones.
  bool set(std::string_view key, std::string_view value);
  void setServer(std::string_view url);  // moves all services to one host, except those that were set one by one
  static std::string help();             // every key with its default, a line each
  std::string told() const;              // every key with its value, without the secrets
};
Build& build();

// An address without a scheme gets https, on this machine http.
std::string withScheme(std::string_view host);
