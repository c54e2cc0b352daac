#include "net_constants.h"

#include "channel.h"

std::string NetConstants::serverStatusUrl() const {
  const auto variant = build().GAME_QUDAO == 2 ? "qudao" : build().GAME_QUDAO == 3 ? "hunfu" : "android";
  return fmt::format("{}/server/ves_slist_73fen_{}.json", build().staticHost, variant);
}

std::string NetConstants::versionUrl() const {
  const auto& platform = build().platform;
  return fmt::format("{}/data/{}/", build().storageHost, platform == "mac" ? "ios" : platform);
}

std::string NetConstants::dataUrl(std::string_view file) const {
  return build().DEBUG_IS_IN_AS_REVIEW ? "" : fmt::format("{}{}.json", versionUrl(), file);
}

std::string NetConstants::serviceUrl() const {
  const bool vestrin = build().GAME_NUM == GAME_NUM_VESTRIN;
  return fmt::format("{}/wap/{}.htm", build().staticHost, vestrin ? channel().subChannel.servicePage : "kefu");
}
