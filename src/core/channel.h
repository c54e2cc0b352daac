// Distribution channels and editions: who a build is for, and what follows from it.
#pragma once
#include "build.h"

// Channel keys.
inline constexpr std::string_view PLATFORM_IOS_DEFAULT = "varnok";
inline constexpr std::string_view PLATFORM_IOS_APPSTORE = "ios_appstore";
inline constexpr std::string_view PLATFORM_IOS_PP = "ios_pp";
inline constexpr std::string_view PLATFORM_IOS_iTools = "ios_itools";
inline constexpr std::string_view PLATFORM_IOS_le8 = "ios_le8";
inline constexpr std::string_view PLATFORM_IOS_iiapple = "ios_iiapple";
inline constexpr std::string_view PLATFORM_IOS_xy = "ios_xy";
inline constexpr std::string_view PLATFORM_IOS_haima = "ios_haima";
inline constexpr std::string_view PLATFORM_IOS_I4 = "ios_i4";
inline constexpr std::string_view PLATFORM_IOS_kelt = "ios_kelt";
inline constexpr std::string_view PLATFORM_IOS_ves_yijie = "ios_ves_yijie";
inline constexpr std::string_view PLATFORM_IOS_ves_quick = "ios_ves_quick";
inline constexpr std::string_view PLATFORM_IOS_ves_kuaiyong = "ios_ves_kuaiyong";
inline constexpr std::string_view PLATFORM_IOS_ves_yinhe = "ios_ves_yinhe";
inline constexpr std::string_view PLATFORM_IOS_ves_jikefu = "ios_ves_jikefu";
inline constexpr std::string_view PLATFORM_IOS_ves_anqu = "ios_ves_anqu";
inline constexpr std::string_view PLATFORM_ANDROID_DEFAULT = "android";
inline constexpr std::string_view PLATFORM_ANDROID_360 = "android_360";
inline constexpr std::string_view PLATFORM_ANDROID_360kelt = "android_360kelt";
inline constexpr std::string_view PLATFORM_ANDROID_UC = "android_UC";
inline constexpr std::string_view PLATFORM_ANDROID_Baidu = "android_baidu";
inline constexpr std::string_view PLATFORM_ANDROID_Xiaomi = "android_xiaomi";
inline constexpr std::string_view PLATFORM_ANDROID_Mumayi = "android_mumayi";
inline constexpr std::string_view PLATFORM_ANDROID_Test = "android_test";
inline constexpr std::string_view PLATFORM_ANDROID_Downjoy = "android_downjoy";
inline constexpr std::string_view PLATFORM_ANDROID_Tencent = "android_tencent";
inline constexpr std::string_view PLATFORM_ANDROID_Gfan = "android_gfan";
inline constexpr std::string_view PLATFORM_ANDROID_4399 = "android_4399";
inline constexpr std::string_view PLATFORM_ANDROID_huawei = "android_huawei";
inline constexpr std::string_view PLATFORM_ANDROID_youku = "android_youku";
inline constexpr std::string_view PLATFORM_ANDROID_lenovo = "android_lenovo";
inline constexpr std::string_view PLATFORM_ANDROID_mz = "android_mz";
inline constexpr std::string_view PLATFORM_ANDROID_oppo = "android_oppo";
inline constexpr std::string_view PLATFORM_ANDROID_wdj = "android_wdj";
inline constexpr std::string_view PLATFORM_ANDROID_am = "android_am";
inline constexpr std::string_view PLATFORM_ANDROID_sogou = "android_sogou";
inline constexpr std::string_view PLATFORM_ANDROID_anzhi = "android_anzhi";
inline constexpr std::string_view PLATFORM_ANDROID_vivo = "android_vivo";
inline constexpr std::string_view PLATFORM_ANDROID_htc = "android_htc";
inline constexpr std::string_view PLATFORM_ANDROID_nduo = "android_nduo";
inline constexpr std::string_view PLATFORM_ANDROID_kelt = "android_kelt";
inline constexpr std::string_view PLATFORM_ANDROID_ves_kelt = "android_ves_kelt";
inline constexpr std::string_view PLATFORM_ANDROID_ves_yijie = "android_ves_yijie";
inline constexpr std::string_view PLATFORM_ANDROID_ves_tencent = "android_ves_tencent";
inline constexpr std::string_view PLATFORM_ANDROID_ves_quick = "android_ves_quick";
inline constexpr std::string_view PLATFORM_ANDROID_ves_uc = "android_ves_uc";
inline constexpr std::string_view PLATFORM_ANDROID_ves_yinhe = "android_ves_yinhe";
inline constexpr std::string_view PLATFORM_ANDROID_ves_huosu = "android_ves_huosu";
inline constexpr std::string_view PLATFORM_ANDROID_ves_360RongHe = "android_ves_360RongHe";
inline constexpr std::string_view PLATFORM_ANDROID_ves_bt = "android_ves_bt";
inline constexpr std::string_view PLATFORM_ANDROID_ves_re185 = "android_ves_re185";
inline constexpr std::string_view PLATFORM_ANDROID_ves_bt73fen = "android_ves_bt73fen";
inline constexpr std::string_view kChannelKeys[] = {PLATFORM_IOS_DEFAULT,
                                                    PLATFORM_IOS_APPSTORE,
                                                    PLATFORM_IOS_PP,
                                                    PLATFORM_IOS_iTools,
                                                    PLATFORM_IOS_le8,
                                                    PLATFORM_IOS_iiapple,
                                                    PLATFORM_IOS_xy,
                                                    PLATFORM_IOS_haima,
                                                    PLATFORM_IOS_I4,
                                                    PLATFORM_IOS_kelt,
                                                    PLATFORM_IOS_ves_yijie,
                                                    PLATFORM_IOS_ves_quick,
                                                    PLATFORM_IOS_ves_kuaiyong,
                                                    PLATFORM_IOS_ves_yinhe,
                                                    PLATFORM_IOS_ves_jikefu,
                                                    PLATFORM_IOS_ves_anqu,
                                                    PLATFORM_ANDROID_DEFAULT,
                                                    PLATFORM_ANDROID_360,
                                                    PLATFORM_ANDROID_360kelt,
                                                    PLATFORM_ANDROID_UC,
                                                    PLATFORM_ANDROID_Baidu,
                                                    PLATFORM_ANDROID_Xiaomi,
                                                    PLATFORM_ANDROID_Mumayi,
                                                    PLATFORM_ANDROID_Test,
                                                    PLATFORM_ANDROID_Downjoy,
                                                    PLATFORM_ANDROID_Tencent,
                                                    PLATFORM_ANDROID_Gfan,
                                                    PLATFORM_ANDROID_4399,
                                                    PLATFORM_ANDROID_huawei,
                                                    PLATFORM_ANDROID_youku,
                                                    PLATFORM_ANDROID_lenovo,
                                                    PLATFORM_ANDROID_mz,
                                                    PLATFORM_ANDROID_oppo,
                                                    PLATFORM_ANDROID_wdj,
                                                    PLATFORM_ANDROID_am,
                                                    PLATFORM_ANDROID_sogou,
                                                    PLATFORM_ANDROID_anzhi,
                                                    PLATFORM_ANDROID_vivo,
                                                    PLATFORM_ANDROID_htc,
                                                    PLATFORM_ANDROID_nduo,
                                                    PLATFORM_ANDROID_kelt,
                                                    PLATFORM_ANDROID_ves_kelt,
                                                    PLATFORM_ANDROID_ves_yijie,
                                                    PLATFORM_ANDROID_ves_tencent,
                                                    PLATFORM_ANDROID_ves_quick,
                                                    PLATFORM_ANDROID_ves_uc,
                                                    PLATFORM_ANDROID_ves_yinhe,
                                                    PLATFORM_ANDROID_ves_huosu,
                                                    PLATFORM_ANDROID_ves_360RongHe,
                                                    PLATFORM_ANDROID_ves_bt,
                                                    PLATFORM_ANDROID_ves_re185,
                                                    PLATFORM_ANDROID_ves_bt73fen};

// Sub-channels of the two aggregator channels.
inline constexpr std::string_view PLATFORM_ves_quick_yingyonghui = "6";
inline constexpr std::string_view PLATFORM_ves_quick_uc = "9";
inline constexpr std::string_view PLATFORM_ves_quick_anzhi = "10";
inline constexpr std::string_view PLATFORM_ves_quick_wdj = "11";
inline constexpr std::string_view PLATFORM_ves_quick_360 = "12";
inline constexpr std::string_view PLATFORM_ves_quick_baidu = "14";
inline constexpr std::string_view PLATFORM_ves_quick_vivo = "17";
inline constexpr std::string_view PLATFORM_ves_quick_jinli = "26";
inline constexpr std::string_view PLATFORM_ves_quick_4399 = "27";
inline constexpr std::string_view PLATFORM_ves_quick_sougou = "28";
inline constexpr std::string_view PLATFORM_ves_quick_haima_android = "44";
inline constexpr std::string_view PLATFORM_ves_quick_itools_android = "81";
inline constexpr std::string_view PLATFORM_ves_quick_itools_ttyuyin = "90";
inline constexpr std::string_view PLATFORM_ves_quick_aisi = "34";
inline constexpr std::string_view PLATFORM_ves_quick_haima = "41";

inline constexpr int GAME_NUM_VESTRIN = 2;

enum GameName {
  GAME_NAME_Solbeckdraveth = 1,   // the main edition
  GAME_NAME_Dravethkolmarin = 2,  // of two channels
  GAME_NAME_Vestrin = 3,
  GAME_NAME_Dravethsolune = 4,  // the App Store variant
};

// What the game's screens ask about their channel. Most channels have nothing of their own.
struct ChannelTraits {
  int diamondsPerYuan = 10;
  int growthFund = 1000, newName = 100, newGuild = 800;  // diamonds
  int topSpeedVip = 5;                                   // from this level on fights run at full speed
  bool customerService = true;                           // its buttons
  bool versionShown = true, topLogoShown = true;
  bool ownFestivalGroup = false;   // the festival's page shows its other picture
  bool defaultServers = false;     // sees those of the game's own accounts
  bool keepsLink = false;          // its SDK looks after the return from the background itself
  bool restartsWhenTaken = false;  // by another device: its SDK begins the game anew
  bool subChannels = false;        // an aggregator: `build().quickChannelID` says for whom
  enum class AccountChange { none, asked, atOnce, byGiftCodes } accountChange = AccountChange::none;  // in the settings
  enum class Notice { none, own, store } notice = Notice::none;  // of the recharge screen
  std::string_view userCentre;                                   // the button's name, where the channel has one
  std::string_view logo;                                         // shown by the launcher, before the game's own
};

struct Channel : ChannelTraits {
  explicit Channel(const Build& build);

  std::string CHANNEL_NAME;  // the channel key
  int CHANNEL;               // its number; a login's answer may replace it
  std::string GAME_ID;
  bool PLATFORM_IS_THIRD;          // logs in and pays through the channel's SDK, not with the game's own accounts
  bool AppstoreCodeFlag;           // the App Store variant of the code
  GameName GAME_NAME_FLAG;         // edition
  std::string_view APPSTORE_FLAG;  // ends the names of App Store accounts
};

// `channel() = Channel(build())` makes it the build's own again.
Channel& channel();
