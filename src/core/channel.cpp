/*
 * Joins the build's settings with the channel table into the one Channel that the game asks. The
 * constructor copies the row that has the build's key, then lets the aggregator's shop and the App
 * Store edition override single traits, so those steps need the row in place first.
 */
#include "channel.h"

namespace {

GameName edition(const ChannelRow& row, const Build& build) {
  if (row.kolmarin) return GAME_NAME_Dravethkolmarin;
  if (build.GAME_NUM == GAME_NUM_VESTRIN) return GAME_NAME_Vestrin;
  return build.DEBUG_IS_AS ? GAME_NAME_Dravethsolune : GAME_NAME_Solbeckdraveth;
}

ChannelRow rowOf(const Build& build) {
  const auto rows = channelRows();
  const auto found = std::ranges::find(rows, std::string_view(build.CONS_CHANNEL_NAME), &ChannelRow::key);
  // An unknown name gives a row of defaults with an empty key.
  return found == rows.end() ? ChannelRow() : *found;
}

}  // namespace

const SubChannel& subChannelOf(std::string_view id) {
  static constexpr SubChannel none;
  const auto rows = subChannelRows();
  const auto found = std::ranges::find(rows, id, &SubChannel::id);
  return found == rows.end() ? none : *found;
}

Channel::Channel(const Build& build)
    : ChannelRow(rowOf(build)),
      CHANNEL_NAME(build.CONS_CHANNEL_NAME),
      CHANNEL(build.CONS_CHANNEL),
      GAME_ID(build.CONS_GAME_ID),
      PLATFORM_IS_THIRD(appStore ? build.GAME_NUM == GAME_NUM_VESTRIN : !ownAccounts),
      GAME_NAME_FLAG(edition(*this, build)),
      APPSTORE_FLAG(build.DEBUG_IS_AS ? "@apple_sn" : "@apple") {
  if (subChannels) subChannel = subChannelOf(build.quickChannelID);
  // Without an aggregator, subChannel keeps its defaults, both true, and the row alone decides. A
  // shop can switch these two off but not on.
  AppstoreCodeFlag = appstoreCode && subChannel.appstoreCode;
  if (!subChannel.changesAccount) accountChange = AccountChange::none;
  if (!appStore) return;
  // Its players write there themselves.
  customerService = !(build.GAME_NUM == GAME_NUM_VESTRIN ? build.groupContact : build.serviceContact).empty();
  attribution = PLATFORM_IS_THIRD   ? &Build::attributionVestrin
                : build.DEBUG_IS_AS ? &Build::attributionId
                                    : &Build::attributionAppstore;
  if (!PLATFORM_IS_THIRD) static_cast<ChannelLogin&>(*this) = {.key = key};  // its software is the other edition's
}

// Made at the first call from the settings of that moment; later changes to build() don't reach
// it.
Channel& channel() {
  static Channel channel(build());
  return channel;
}
