// Distribution channels and editions: who a build is for, and what follows from it.
#pragma once
#include "build.h"

inline constexpr int GAME_NUM_VESTRIN = 2;

enum GameName {
  GAME_NAME_Solbeckdraveth = 1,   // the main edition
  GAME_NAME_Dravethkolmarin = 2,  // of two channels
  GAME_NAME_Vestrin = 3,
  GAME_NAME_Dravethsolune = 4,  // the App Store variant
};

// A channel's name, and how its own software logs players in.
struct ChannelLogin {
  // From the answer of that software to the request at the channel's login service.
  struct Flow {
    bool maskAtStart = false;  // busy from the moment the software is asked
    enum Off { never, atAnswer, afterDelay } enterOff = atAnswer;
    double delay = 3;
  };
  std::string_view key;             // the package's CONS_CHANNEL_NAME
  std::string_view prefix, bridge;  // of the software's reports; its class on the phone
  Flow flow;
  bool fixedHost = false;
  std::string_view path;
  // Fields in their order: `name` is the answer's field, `name=field` another of its fields, `name=a.b` a field in a
  // field; `@text` is the whole answer, `$key`, `$qudao` and `$secret` are the build's, `'word` is the word itself.
  std::string_view query;
};

// What else differs. Most channels have little of their own.
struct ChannelTraits {
  bool ownAccounts = false;   // players log in with the game's own accounts, and pay on the web
  bool appStore = false;      // the device's store sells for it; own accounts, but for one edition
  bool appstoreCode = false;  // the App Store variant of the code
  bool kolmarin = false;      // sells an edition of its own

  // What the game's screens ask.
  int diamondsPerYuan = 10;
  int growthFund = 1000, newName = 100, newGuild = 800;  // diamonds
  int topSpeedVip = 5;                                   // from this level on fights run at full speed
  bool customerService = true;                           // its buttons
  bool versionShown = true, topLogoShown = true;
  bool ownFestivalGroup = false;  // the festival's page shows its other picture
  bool defaultServers = false;    // sees those of the game's own accounts
  bool subChannels = false;       // an aggregator: `subChannel` says for whom
  bool twoLogins = false;         // players say first whether they come with QQ or WeChat
  enum class AccountChange { none, asked, atOnce, byGiftCodes } accountChange = AccountChange::none;  // in the settings
  enum class Notice { none, own, store } notice = Notice::none;  // of the recharge screen
  std::string_view userCentre;                                   // the button's name, where the channel has one
  std::string_view logo;                                         // shown by the launcher, before the game's own
  std::string Build::*attribution = &Build::attributionId;       // by which the game's advertisers know the package
  int Build::*payChannel = nullptr;                              // on the pay page, in place of the channel's number

  // The habits of the channel's software.
  std::string Build::*secret = nullptr;
  std::string_view keeps;  // a field of its login's answer that orders need again
  // The payment's values, where they differ: names of values, or in braces a JSON text's fields, `#` before bare
  // numbers.
  std::string_view third, fourth, sixth;
  // What is on the channel's own price list, by its price: 6, 30, 98, 198, 328 and 648 yuan.
  struct Wares {
    std::string_view monthCard, prices[6], other;
  } wares;
  enum class RoleReport { none, same, minus5000 } report = RoleReport::none;  // of the player's role
  enum class Exit { none, sdk, twoPresses } exit = Exit::none;                // what the back key does
  enum class Change {                                                         // of the account
    none,
    restartApp,  // by the SDK
    logOut,      // of the SDK
    logOutAndRestart,
    startScreen,  // then the SDK asks who plays
    disconnect,   // the start screen follows, if the player was in the game
    restartIfPlaying,
    restartSoon,
    logOff,
  } change = Change::none;
  struct LogOff {
    bool all = false;           // also closes the screens that otherwise wait behind a fight
    bool lightAtStart = false;  // on the start screen it leaves the connection alone
    bool allAtStart = false;
  } logOff;
  bool keepsLink = false;          // its software looks after the connection when the player comes back to the game
  bool keepsMusic = false;         // the music plays on, whatever lies over the game
  bool restartsWhenTaken = false;  // the game restarts when another device takes the account
  enum Special {
    nothing,
    pp,         // its software looks for updates before the login
    handsBack,  // its software gets the login service's answer
    tencent,    // logs in by itself; the game reports its payments
    am,         // these three number an order in their own way
    mz,
    vivo,
    namedPacks,  // its payment shows how many diamonds there are
    yinhe,       // a login while the settings are open ends the one before
  } special = nothing;
};

struct ChannelRow : ChannelLogin, ChannelTraits {
  bool ios() const { return key.starts_with("ios_"); }
};
std::span<const ChannelRow> channelRows();

// The shop behind an aggregator, as that numbers it.
struct SubChannel {
  std::string_view name, id;
  std::string_view label = "ios_quick";  // for analytics
  bool appstoreCode = true, changesAccount = true;
  bool timeAsZone = false;  // its role reports name the time in place of the server
  std::string_view servicePage = "veskefu";
};
std::span<const SubChannel> subChannelRows();
const SubChannel& subChannelOf(std::string_view id);

struct Channel : ChannelRow {
  explicit Channel(const Build& build);

  std::string CHANNEL_NAME;  // the channel key
  int CHANNEL;               // its number; a login's answer may replace it
  std::string GAME_ID;
  bool PLATFORM_IS_THIRD;          // logs in and pays through the channel's SDK, not with the game's own accounts
  bool AppstoreCodeFlag;           // the App Store variant of the code
  GameName GAME_NAME_FLAG;         // edition
  std::string_view APPSTORE_FLAG;  // ends the names of App Store accounts
  SubChannel subChannel;
};

// `channel() = Channel(build())` makes it the build's own again.
Channel& channel();
