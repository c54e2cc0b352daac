#include <gmock/gmock.h>

#include "net_constants.h"

TEST(NetConstants, AddressesFollowTheSettings) {
  const auto before = std::exchange(build(), Build{});
  build().setServer("127.0.0.1:8080");
  EXPECT_EQ(netConstants.loginUrl(), "http://127.0.0.1:8080/game/Login.php");
  build().set("staticHost", "lists.example");
  for (auto [variant, list] : {std::pair{1, "android"}, {2, "qudao"}, {3, "hunfu"}, {7, "android"}}) {
    build().GAME_QUDAO = variant;
    const auto file = fmt::format("ves_slist_73fen_{}.json", list);
    EXPECT_EQ(netConstants.serverStatusUrl(), "https://lists.example/server/" + file);
  }
  build().setServer("127.0.0.1:8080");  // what was set by itself stays
  EXPECT_THAT(netConstants.serverStatusUrl(), testing::StartsWith("https://lists.example/"));
  build().platform = "mac";
  EXPECT_EQ(netConstants.getLocalNoticeUrl(), "http://127.0.0.1:8080/data/ios/notice.json");
  build().DEBUG_IS_IN_AS_REVIEW = true;
  EXPECT_EQ(netConstants.getSwitchUrl(), "");
  build() = before;
}
