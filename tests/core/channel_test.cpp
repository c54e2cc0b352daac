/*
 * Checks how settings given as pairs of texts become a Build, and what a Channel derives from it.
 * Build::set answers false for an unknown key or a value it cannot use. The tests fill the Build
 * first and make a new Channel after a change. No SDK, service or screen is involved.
 */
#include "channel.h"

#include <gtest/gtest.h>

TEST(Channel, WhatFollowsFromABuild) {
  struct Case {
    std::vector<std::pair<const char*, std::string_view>> settings;
    bool third, appstoreCode;
    int edition;
  };
  // Neighbouring rows differ in one setting where it decides: for ios_appstore, GAME_NUM 2 turns
  // PLATFORM_IS_THIRD on, and for ios_ves_quick, going from 34 to 35 turns AppstoreCodeFlag on.
  const Case cases[] = {
      {{}, false, false, GAME_NAME_Solbeckdraveth},
      {{{"CONS_CHANNEL_NAME", "android_ves_tencent"}}, false, false, GAME_NAME_Solbeckdraveth},
      {{{"CONS_CHANNEL_NAME", "android_tencent"}, {"GAME_NUM", "2"}}, true, false, GAME_NAME_Dravethkolmarin},
      {{{"CONS_CHANNEL_NAME", "ios_appstore"}, {"DEBUG_IS_AS", "1"}}, false, true, GAME_NAME_Dravethsolune},
      {{{"CONS_CHANNEL_NAME", "ios_appstore"}, {"DEBUG_IS_AS", "1"}, {"GAME_NUM", "2"}}, true, true, GAME_NAME_Vestrin},
      {{{"CONS_CHANNEL_NAME", "ios_ves_quick"}, {"quickChannelID", "34"}}, true, false, GAME_NAME_Solbeckdraveth},
      {{{"CONS_CHANNEL_NAME", "ios_ves_quick"}, {"quickChannelID", "35"}}, true, true, GAME_NAME_Solbeckdraveth},
  };
  for (auto& c : cases) {
    Build build;
    for (auto& [key, value] : c.settings) ASSERT_TRUE(build.set(key, value));
    const Channel channel(build);
    EXPECT_EQ(std::tuple(channel.PLATFORM_IS_THIRD, channel.AppstoreCodeFlag, int(channel.GAME_NAME_FLAG)),
              std::tuple(c.third, c.appstoreCode, c.edition))
        << channel.CHANNEL_NAME << build.GAME_NUM;
  }
}

// The contact is set from the start, yet customer service appears only with edition 2.
TEST(Channel, TheStoresPlayersAskWhereTheirEditionSaysSo) {
  Build build;
  build.set("CONS_CHANNEL_NAME", "ios_appstore");
  build.set("groupContact", "12345");
  EXPECT_FALSE(Channel(build).customerService);
  build.set("GAME_NUM", "2");
  EXPECT_TRUE(Channel(build).customerService);
}

TEST(Channel, AdvertisersKnowThePackageByItsChannelAndEdition) {
  const struct {
    const char *channel, *edition, *variant, *id;
  } cases[] = {{"ios_ves_yinhe", "1", "0", "vestrin"},
               {"ios_appstore", "2", "1", "vestrin"},
               {"ios_appstore", "1", "0", "appstore"},
               {"ios_appstore", "1", "1", "other"},
               {"android", "2", "0", "other"}};
  for (auto& c : cases) {
    Build build;
    build.attributionId = "other";
    build.attributionAppstore = "appstore";
    build.attributionVestrin = "vestrin";
    for (auto& [key, value] :
         {std::pair{"CONS_CHANNEL_NAME", c.channel}, {"GAME_NUM", c.edition}, {"DEBUG_IS_AS", c.variant}})
      build.set(key, value);
    // attribution is a pointer to a member of Build: the Channel chooses which of the three ids
    // counts, and the build supplies it.
    EXPECT_EQ(build.*Channel(build).attribution, c.id) << c.channel << c.edition << c.variant;
  }
}

TEST(Build, SettingsFromOutside) {
  Build build;
  for (auto [key, value] : {std::pair{"NO_SUCH", "1"},
                            {"GAME_NUM", "2x"},
                            {"platform", "amiga"},
                            {"CONS_CHANNEL_NAME", "android_"},
                            {"quickChannelID", "nowhere"}})
    EXPECT_FALSE(build.set(key, value)) << key;
  for (auto shop : {"huawei", "24"}) {
    EXPECT_TRUE(build.set("quickChannelID", shop));
    EXPECT_EQ(build.quickChannelID, "24");
  }
  // The refused "2x" has left the edition at 1 instead of taking the 2 in front.
  EXPECT_EQ(build.GAME_NUM, 1);
  // Only "1" switches on. Other values are accepted and switch off, which the "2" after the first
  // "1" proves.
  for (auto [value, on] : {std::pair{"1", true}, {"2", false}, {"1", true}, {"true", false}, {"0", false}}) {
    EXPECT_TRUE(build.set("DEBUG_IS_LAN", value));
    EXPECT_EQ(build.DEBUG_IS_LAN, on) << value;
  }
  // A name without a scheme gets https, a numeric address http, and a given scheme stays. A slash
  // at the end is dropped.
  for (auto [host, full] : {std::pair{"game.example/", "https://game.example"},
                            {"127.0.0.1:80", "http://127.0.0.1:80"},
                            {"http://10.0.0.2:8080", "http://10.0.0.2:8080"}}) {
    build.set("accountHost", host);
    EXPECT_EQ(build.accountHost, full);
  }
}
