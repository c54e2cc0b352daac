#include "channel.h"

namespace {

template <size_t N> constexpr bool among(const std::string_view (&keys)[N], std::string_view key) {
  return std::find(std::begin(keys), std::end(keys), key) != std::end(keys);
}

constexpr std::string_view kOwnAccounts[] = {
  PLATFORM_IOS_DEFAULT, PLATFORM_ANDROID_DEFAULT, PLATFORM_ANDROID_Test, PLATFORM_ANDROID_ves_tencent};
constexpr std::string_view kAppstoreCode[] = {
  PLATFORM_IOS_APPSTORE, PLATFORM_IOS_ves_yinhe, PLATFORM_IOS_PP, PLATFORM_IOS_ves_quick, PLATFORM_IOS_ves_anqu, PLATFORM_IOS_ves_jikefu};
constexpr std::string_view kKolmarin[] = {PLATFORM_ANDROID_360kelt, PLATFORM_ANDROID_Tencent};
constexpr std::string_view kQuickWithoutAppstoreCode[] = {PLATFORM_ves_quick_aisi, PLATFORM_ves_quick_haima};

bool isThird(const Build& build) {
  const std::string& key = build.CONS_CHANNEL_NAME;
  return key == PLATFORM_IOS_APPSTORE ? build.GAME_NUM == GAME_NUM_VESTRIN : !among(kOwnAccounts, key);
}

bool hasAppstoreCode(const Build& build) {
  const std::string& key = build.CONS_CHANNEL_NAME;
  return among(kAppstoreCode, key) && !(key == PLATFORM_IOS_ves_quick && among(kQuickWithoutAppstoreCode, build.quickChannelID));
}

GameName edition(const Build& build) {
  if (among(kKolmarin, build.CONS_CHANNEL_NAME)) return GAME_NAME_Dravethkolmarin;
  if (build.GAME_NUM == GAME_NUM_VESTRIN) return GAME_NAME_Vestrin;
  return build.DEBUG_IS_AS ? GAME_NAME_Dravethsolune : GAME_NAME_Solbeckdraveth;
}

}  // namespace

Channel::Channel(const Build& build)
    : CHANNEL_NAME(build.CONS_CHANNEL_NAME),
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
