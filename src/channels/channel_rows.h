// The channels with a login and a payment of their own: one row for each. All that differs between them stands here.
#pragma once
#include "pch.h"

// From the answer of the SDK to the request at the channel's login service.
struct Flow {
  bool maskAtStart = false;  // busy from the moment the SDK is asked
  enum Off { never, atAnswer, afterDelay } enterOff = atAnswer;
  double delay = 3;
};

// What is on the channel's own price list, by its price: 6, 30, 98, 198, 328 and 648 yuan.
struct Wares {
  std::string_view monthCard, prices[6], other;
};

enum class RoleReport { none, same, minus5000, quick };  // of the player's role
enum class Exit { none, sdk, twoPresses };               // what the back key does
enum class Change {                                      // of the account
  none,
  restartApp,   // by the SDK
  logOut,       // of the SDK
  startScreen,  // then the SDK asks who plays
  disconnect,   // the start screen follows, if the player was in the game
  restartIfPlaying,
  restartSoon,
  logOff,
};
struct LogOff {
  bool all = false;           // also closes the screens that otherwise wait behind a fight
  bool lightAtStart = false;  // on the start screen it leaves the connection alone
  bool allAtStart = false;
};

struct ChannelLogin {
  std::string_view key, prefix, bridge;
  Flow flow;
  bool fixedHost = false;
  std::string_view path;
  // Fields in their order: `name` is the SDK's answer's field, `name=field` another of its fields, `name=a.b` a field
  // in a field; `@text` is the whole answer, `$key`, `$qudao` and the secrets are the build's, `'word` is the word
  // itself.
  std::string_view query;
};
struct ChannelHabits {
  std::string_view keeps;  // a field that its orders need again
  // The payment's values, where they differ: names of values, or in braces a JSON text's fields, `#` before bare
  // numbers.
  std::string_view third, fourth, sixth;
  Wares wares;
  RoleReport report = RoleReport::none;
  Exit exit = Exit::none;
  Change change = Change::none;
  LogOff logOff;
  enum Special { nothing, pp, handsBack, tencent, quick, am, mz, vivo, namedPacks, yinhe } special = nothing;
};
struct ChannelRow : ChannelLogin, ChannelHabits {
  bool ios() const { return key.starts_with("ios_"); }
};

const ChannelRow& channelRow();  // of this build; an empty one for channels without an SDK

// Makes `channel()` the build's own again. An aggregator's depends on the shop that has sold it, which its SDK knows.
void learnChannel();

// `/bt73{,qd,hf}/` holds one word for each distribution variant.
std::string forVariant(std::string_view text);
std::string bridgeOf(const ChannelRow& row);

// "a #b=c" as its fields.
struct RowField {
  std::string_view name, source;
  bool number;
};
std::vector<RowField> fieldsOf(std::string_view text);

// The address that logs this answer of the SDK in; nothing if the answer lacks a field.
std::optional<std::string> loginUrl(const ChannelRow& row, const std::string& answer);

using PayValues = std::map<std::string, std::string, std::less<>>;
std::string wareOf(const ChannelRow& row, bool monthCard, int64_t yuan);
std::string payValue(std::string_view source, const PayValues& values);
