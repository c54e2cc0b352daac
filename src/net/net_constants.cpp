#include "net_constants.h"

std::string NetConstants::serverStatusUrl() const {
  const auto variant = build().GAME_QUDAO == 2 ? "qudao" : build().GAME_QUDAO == 3 ? "hunfu" : "android";
  return fmt::format("{}/server/ves_slist_73fen_{}.json", build().staticHost, variant);
}

std::string NetConstants::getLocalNoticeUrl() const {
  const auto& platform = build().platform;
  return fmt::format("{}/data/{}/notice.json", build().storageHost, platform == "mac" ? "ios" : platform);
}
