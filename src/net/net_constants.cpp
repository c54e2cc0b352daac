#include "net_constants.h"

#include "channel.h"

std::string NetConstants::serverStatusUrl() const {
  const auto variant = build().GAME_QUDAO == 2 ? "qudao" : build().GAME_QUDAO == 3 ? "hunfu" : "android";
  return fmt::format("{}/server/ves_slist_73fen_{}.json", build().staticHost, variant);
}

std::string NetConstants::getLocalNoticeUrl() const {
  const auto& platform = build().platform;
  return fmt::format("{}/data/{}/notice.json", build().storageHost, platform == "mac" ? "ios" : platform);
}

std::string NetConstants::serviceUrl() const {
  const bool quick = channel().CHANNEL_NAME == PLATFORM_ANDROID_ves_quick;
  std::string page = build().GAME_NUM == GAME_NUM_VESTRIN ? "veskefu" : "kefu";
  if (page == "veskefu" && quick && build().quickChannelID == PLATFORM_ves_quick_jinli) page = "ceshiveskefu";
  if (page == "veskefu" && quick && build().quickChannelID == PLATFORM_ves_quick_vivo) page = "ceshiveskefu2";
  return fmt::format("{}/wap/{}.htm", build().staticHost, page);
}
