/*
 * Plays both example popups from the list to the server's answer. The fixture lays the layouts
 * into the update folder and puts two heroes into the bag before the list opens.
 */
#include "../../ui/fixture.h"
#include "account.pb.h"
#include "battle_handler.h"
#include "fixtures.h"
#include "zhenrong.pb.h"

namespace {

struct Examples : GameTest {
  Examples() : GameTest(made<BattleHandler>) {
    std::filesystem::create_directories(folder.path / "upd");
    constexpr auto whole = std::filesystem::copy_options::recursive;
    std::filesystem::copy(fixtures("screens/catalogue/layouts"), folder.path / "upd/layouts", whole);
    CardBag heroes;
    for (int id : {10000001, 10000016}) {
      auto& hero = *heroes.emplace_back(std::make_shared<OneCardItem>());
      hero.set_cardid(id);
      // The tabs compare this field of the record and not the table, so it has to be filled in
      // here.
      hero.set_raceid(config().cardinfo()[id].num("raceID"));
    }
    dataCenter().setCardBagData(heroes);
  }
};

TEST_F(Examples, FromTheListToAnAnsweredRequest) {
  connect();
  gameUI().add("ExampleHeroesPanel");
  tap("猫族");
  EXPECT_FALSE(shown("洛帆"));
  // The tab has left one row, hero 10000016, so this tap can only mean him.
  tap("查看");
  EXPECT_EQ(text("descTTF"), config().cardinfo()[10000016].text("cardDesc"));
  tap("设为头像");
  tap("确定");
  const auto request = sent<ChooseHeadImageRequestMessage>();
  ASSERT_TRUE(request);
  EXPECT_EQ(request->cardid(), 10000016);
  answer(ChooseHeadImageResultMessage());
  pass(0.1);
  EXPECT_FALSE(gameUI().get("ExampleHeroPanel"));
  EXPECT_TRUE(shown("换好了"));
}

}  // namespace
