#include "channel.h"

namespace {

template <size_t N> constexpr bool among(const std::string_view (&keys)[N], std::string_view key) {
  return std::find(std::begin(keys), std::end(keys), key) != std::end(keys);
}

constexpr std::string_view kOwnAccounts[] = {PLATFORM_IOS_DEFAULT, PLATFORM_ANDROID_DEFAULT, PLATFORM_ANDROID_Test,
                                             PLATFORM_ANDROID_ves_tencent};
constexpr std::string_view kAppstoreCode[] = {PLATFORM_IOS_APPSTORE,  PLATFORM_IOS_ves_yinhe, PLATFORM_IOS_PP,
                                              PLATFORM_IOS_ves_quick, PLATFORM_IOS_ves_anqu,  PLATFORM_IOS_ves_jikefu};
constexpr std::string_view kKolmarin[] = {PLATFORM_ANDROID_360kelt, PLATFORM_ANDROID_Tencent};
constexpr std::string_view kQuickWithoutAppstoreCode[] = {PLATFORM_ves_quick_aisi, PLATFORM_ves_quick_haima};

bool isThird(const Build& build) {
  const std::string& key = build.CONS_CHANNEL_NAME;
  return key == PLATFORM_IOS_APPSTORE ? build.GAME_NUM == GAME_NUM_VESTRIN : !among(kOwnAccounts, key);
}

bool hasAppstoreCode(const Build& build) {
  const std::string& key = build.CONS_CHANNEL_NAME;
  return among(kAppstoreCode, key) &&
         !(key == PLATFORM_IOS_ves_quick && among(kQuickWithoutAppstoreCode, build.quickChannelID));
}

GameName edition(const Build& build) {
  if (among(kKolmarin, build.CONS_CHANNEL_NAME)) return GAME_NAME_Dravethkolmarin;
  if (build.GAME_NUM == GAME_NUM_VESTRIN) return GAME_NAME_Vestrin;
  return build.DEBUG_IS_AS ? GAME_NAME_Dravethsolune : GAME_NAME_Solbeckdraveth;
}

using Change = ChannelTraits::AccountChange;
using Notice = ChannelTraits::Notice;

constexpr std::pair<std::string_view, ChannelTraits> kTraits[] = {
    {PLATFORM_IOS_DEFAULT, {.defaultServers = true, .notice = Notice::own}},
    {PLATFORM_ANDROID_DEFAULT, {.defaultServers = true, .notice = Notice::own}},
    {PLATFORM_IOS_APPSTORE, {.notice = Notice::store}},
    {PLATFORM_IOS_PP, {.defaultServers = true, .userCentre = "PP社区"}},
    {PLATFORM_IOS_haima, {.logo = "launcher/sdk_logo_haima.png"}},
    {PLATFORM_IOS_ves_quick, {.keepsLink = true, .subChannels = true}},
    {PLATFORM_IOS_ves_yinhe, {.accountChange = Change::atOnce}},
    {PLATFORM_IOS_ves_jikefu, {.accountChange = Change::atOnce}},
    {PLATFORM_IOS_ves_anqu, {.topLogoShown = false}},
    {PLATFORM_ANDROID_360, {.accountChange = Change::byGiftCodes}},
    {PLATFORM_ANDROID_Downjoy, {.logo = "launcher/sdk_logo.jpg"}},
    {PLATFORM_ANDROID_sogou, {.logo = "launcher/sdk_logo_sogou.jpg"}},
    {PLATFORM_ANDROID_anzhi, {.logo = "launcher/sdk_logo_anzhi.jpg"}},
    {PLATFORM_ANDROID_htc, {.logo = "launcher/sdk_logo_htc.jpg"}},
    {PLATFORM_ANDROID_4399, {.logo = "launcher/sdk_logo_4399.png"}},
    {PLATFORM_ANDROID_nduo, {.logo = "launcher/sdk_logo_nduo.png"}},
    {PLATFORM_ANDROID_Tencent, {.versionShown = false}},
    {PLATFORM_ANDROID_ves_tencent, {.versionShown = false, .restartsWhenTaken = true, .accountChange = Change::asked}},
    {PLATFORM_ANDROID_ves_kelt, {.keepsLink = true, .accountChange = Change::asked}},
    {PLATFORM_ANDROID_ves_quick, {.keepsLink = true, .subChannels = true, .accountChange = Change::asked}},
    {PLATFORM_ANDROID_ves_yinhe, {.accountChange = Change::asked}},
    {PLATFORM_ANDROID_ves_huosu,
     {.keepsLink = true, .accountChange = Change::asked, .logo = "launcher/sdk_logo_huosu.jpg"}},
    {PLATFORM_ANDROID_ves_360RongHe, {.accountChange = Change::atOnce}},
    {PLATFORM_ANDROID_ves_bt,
     {.newName = 5000,
      .newGuild = 5000,
      .customerService = false,
      .ownFestivalGroup = true,
      .accountChange = Change::asked}},
    {PLATFORM_ANDROID_ves_re185,
     {.topSpeedVip = 10, .customerService = false, .ownFestivalGroup = true, .accountChange = Change::asked}},
    {PLATFORM_ANDROID_ves_bt73fen,
     {.diamondsPerYuan = 300, .growthFund = 10000, .newName = 5000, .newGuild = 5000, .userCentre = "用户中心"}},
};

// These sub-channels' own SDKs can't change the account.
constexpr std::string_view kQuickWithoutChange[] = {
    PLATFORM_ves_quick_sougou,         PLATFORM_ves_quick_4399,        PLATFORM_ves_quick_itools_android,
    PLATFORM_ves_quick_baidu,          PLATFORM_ves_quick_yingyonghui, PLATFORM_ves_quick_wdj,
    PLATFORM_ves_quick_itools_ttyuyin, PLATFORM_ves_quick_anzhi,       PLATFORM_ves_quick_haima_android};

ChannelTraits traitsOf(const Build& build) {
  const std::string& key = build.CONS_CHANNEL_NAME;
  const auto found = std::ranges::find(kTraits, key, [](auto& row) { return row.first; });
  ChannelTraits traits = found == std::end(kTraits) ? ChannelTraits() : found->second;
  if (key == PLATFORM_ANDROID_ves_quick && among(kQuickWithoutChange, build.quickChannelID))
    traits.accountChange = Change::none;
  return traits;
}

}  // namespace

Channel::Channel(const Build& build)
    : ChannelTraits(traitsOf(build)),
      CHANNEL_NAME(build.CONS_CHANNEL_NAME),
      CHANNEL(build.CONS_CHANNEL),
      GAME_ID(build.CONS_GAME_ID),
      PLATFORM_IS_THIRD(isThird(build)),
      AppstoreCodeFlag(hasAppstoreCode(build)),
      GAME_NAME_FLAG(edition(build)),
      APPSTORE_FLAG(build.DEBUG_IS_AS ? "@apple_sn" : "@apple") {}

Channel& channel() {
  static Channel channel(build());
  return channel;
}
