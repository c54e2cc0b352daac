// Every kind of gear grows by one level, on a real practice server: what the lists, the dialog and its preview say must
// be what the hero then has in a fight.
#include <gmock/gmock.h>

#include "account.pb.h"
#include "gear/EquipInfoPanel.h"
#include "gear/GearCard.h"
#include "gear/SelectequipPanel.h"
#include "gear/gains.h"
#include "gear/growth.h"
#include "gear/keys.h"
#include "sight.h"
#include "server.h"
#include "server/goods.h"
#include "server/strength.h"

namespace {

// The wings below cost feathers: sewing them takes 20, and the advance tested here takes 40.
constexpr int kHero = 10000001, kFeather = 10300101;

// Members are built from top to bottom, and player is a reference into server, so it has to stay
// below it. Tests change the server's side first, then call tell(), and only then read
// dataCenter() or open a window.
struct Growth : testing::Test {
  WholeGame stage{{640, 960}};
  Server server;
  practice::Player& player = server.player;
  std::string hero;

  // The hero's id is that of the first card in the bag once he has been granted. The 50'000'000
  // coins and 5000 diamonds are compared again in tests below, so a change here needs one there.
  Growth() {
    player.role().set_level(40);
    player.role().set_coin(50'000'000);
    player.role().set_diamond(5000);
    practice::grant(player, kHero);
    hero = player.of<CardBagQueryResultMessage>().cards(0).carduid();
  }
  void tell() { server.tell(); }
  // Returns the id of the last piece in the bag, so it relies on grant() appending. With a count
  // above 1 that is the last of several.
  std::string give(int equip, int count = 1) {
    practice::grant(player, equip, count);
    return player.of<EquipBagQueryResultMessage>().equips().rbegin()->equipuid();
  }
  // Every kind goes to place 1, even two pieces at once as in OnlySpareGearIsEaten. changed()
  // comes after both fields are set.
  std::string wear(int equip) {
    const auto uid = give(equip);
    auto& piece = practice::gear(player, uid);
    piece.set_onwhichcard(hero);
    piece.set_pos(1);
    practice::changed(player, piece);
    return uid;
  }
  practice::Strength strength() { return practice::strengthOf(player, practice::hero(player, hero)); }
  void tap(const std::string& button) { stage.press(button); }
  // The added quotes make findShown look for a shown text instead of a control's name;
  // tap("\"确定\"") uses the same form.
  static bool reads(const std::string& text) { return findShown("\"" + text + "\""); }
};

// `field` points to a member of Strength, so one test body can follow attack, defence, hp or
// speed. Where food equals piece, as with the pet, the gear eats its own kind.
struct Kind {
  const char* name;
  int piece, food;  // 0: it takes gold
  int practice::Strength::*field;
  int quality = 0;  // that it has reached; 0: its own
};
void PrintTo(const Kind& kind, std::ostream* out) { *out << kind.name; }
class EveryKind : public Growth, public testing::WithParamInterface<Kind> {};

// Works out the gains at levels 1 and 2 from the table, looks for them in the detail panel, a
// list's row and the dialog, then presses the buttons and compares the growth with the hero's
// strength.
TEST_P(EveryKind, GrowsByWhatItSays) {
  const Kind& kind = GetParam();
  const std::string uid = wear(kind.piece);
  if (kind.quality) practice::gear(player, uid).set_color(kind.quality);
  if (kind.food) give(kind.food, 4);
  tell();
  const int before = strength().*kind.field;
  const Row row = config().equipConfig()[kind.piece];
  const int now = int(mainGain(row, 1, kind.quality).value), next = int(mainGain(row, 2, kind.quality).value);
  // If both levels gave the same, the checks of the dialog and of its preview would look for one
  // and the same text.
  ASSERT_GT(next, now);

  gameUI().add<EquipInfoPanel>().show({.piece = dataCenter().beibaoData().find(uid)});
  stage.pass(.2);
  EXPECT_TRUE(reads(fmt::format("+{}", now))) << "the detail";
  // The panel goes before the dialog is searched, so that its text can't be what is found there.
  gameUI().removeNow(kCCB_EquipInfoPanel);
  const auto card = makePiece<GearCard>();
  card->show({dataCenter().beibaoData().find(uid), nullptr});
  EXPECT_EQ(card->valueTTF.text(), fmt::format("+{}", now)) << "a list's row";

  strengthen(dataCenter().beibaoData().find(uid));
  stage.pass(.2);
  EXPECT_TRUE(reads(std::to_string(now))) << "the dialog";
  EXPECT_TRUE(reads(std::to_string(next))) << "its preview";
  if (kind.food) tap("autoMBn");
  tap("qianghuaMBn");
  // A confirmation is pressed only if one has come up; kinds that grow without it pass straight
  // on.
  if (reads("确定")) tap("\"确定\"");
  const auto grown = dataCenter().beibaoData().find(uid);
  // Four pieces of food may bring more than one level, so the level reached is not fixed. The next
  // check takes the gain from it: at level 3 the strength must have risen by gain(3) - gain(1).
  EXPECT_GT(grown->level(), 1);
  EXPECT_EQ(strength().*kind.field - before, int(mainGain(row, grown->level(), kind.quality).value) - now)
      << "the fight";
  EXPECT_EQ(grown->level(), practice::gear(player, uid).level());
}

using S = practice::Strength;
// The names become parts of test names, so they must be unique and made of letters, digits or
// underscores. Wings and blueWings are the same piece with the same food and differ only in the
// quality of 3.
INSTANTIATE_TEST_SUITE_P(
    Gear, EveryKind,
    testing::Values(Kind{"weapon", 10110091, 0, &S::attack}, Kind{"armour", 10110092, 0, &S::defence},
                    Kind{"charm", 10110093, 0, &S::hp}, Kind{"boots", 10110094, 0, &S::speed},
                    Kind{"wings", 10150001, 10110041, &S::hp}, Kind{"blueWings", 10150001, 10110041, &S::hp, 3},
                    Kind{"crystal", 10130003, 0, &S::attack}, Kind{"fashion", 10170001, 10170001, &S::attack},
                    Kind{"emblem", 10190005, 0, &S::hp}, Kind{"pet", 10180003, 10180003, &S::attack}),
    [](auto& info) { return info.param.name; });

// The 40 feathers are just enough for this step: afterwards the dialog must read 0/60, none left
// and 60 wanted for the next. The +200 is read before the button is pressed and must then be the
// exact rise in hp.
TEST_F(Growth, WingsOfTheNextColourGiveWhatTheirDialogSays) {
  const auto uid = wear(10150001);
  practice::grant(player, kFeather, 40);
  practice::gear(player, uid).set_level(10);
  tell();
  const int before = strength().hp;
  advance(dataCenter().beibaoData().find(uid));
  stage.pass(.2);
  EXPECT_TRUE(reads("+200"));
  tap("jinjieMBn");
  EXPECT_EQ(strength().hp, before + 200);
  EXPECT_TRUE(reads("0/60")) << "the next step is shown at once";
}

TEST_F(Growth, WingsAreSewnForTheirHeroWhoWearsThem) {
  practice::grant(player, kFeather, 20);
  tell();
  const int before = strength().hp;
  gameUI().add<BeishiComposePanel>().show(kHero, hero);
  tap("hechengMBn");
  // find() takes a piece's own id as a string or, as here, the number of its kind. The new wings'
  // own id isn't known beforehand, so the hero's row in cardinfo tells which kind to look for.
  const auto wings = dataCenter().beibaoData().find(config().cardinfo()[kHero].num("beishiID"));
  ASSERT_TRUE(wings);
  EXPECT_EQ(wings->onwhichcard(), hero);
  // New wings start at level 1, so the hero's hp must rise by exactly the gain of that level.
  EXPECT_EQ(strength().hp, before + int(mainGain(config().equipConfig()[wings->equipid()], 1).value));
  EXPECT_EQ(practice::owned(player, kFeather), 0);
  EXPECT_EQ(gameUI().get<EquipInfoPanel>()->piece(), wings) << "shown after the burst";
}

// Whoever asks for it: nothing eats itself, what is worn, or one piece twice.
TEST_F(Growth, OnlySpareGearIsEaten) {
  const auto eater = wear(10150001), worn = wear(10110041), spare = give(10110041, 5), strong = give(10110091);
  tell();
  // Gathers the spare pieces of the one kind without the worn one, which makes five.
  std::vector<std::string> all;
  for (auto& piece : dataCenter().beibaoData())
    if (piece->equipid() == 10110041 && piece->equipuid() != worn) all.push_back(piece->equipuid());
  const auto count = dataCenter().beibaoData().size();
  // The lists are, in order: nothing, the eater itself, a worn piece, one piece twice, a weapon,
  // an unknown id and all five spares at once. Requests go straight through the client, past the
  // dialog, so the refusal has to come from the server. Each must leave bag and coins untouched,
  // and so the next starts from the same state.
  for (const auto& food :
       std::vector<std::vector<std::string>>{{}, {eater}, {worn}, {spare, spare}, {strong}, {"nobody's"}, all}) {
    EquipBeishiLevelUpRequestMessage request;
    request.set_equipuid(eater);
    for (auto& uid : food) request.add_consumeequipuidlist(uid);
    client().send(request);
    stage.pass(.1);
    EXPECT_EQ(dataCenter().beibaoData().size(), count);
    EXPECT_EQ(player.role().coin(), 50'000'000);
  }
}

TEST_F(Growth, AGemCountsInItsSocketOnly) {
  const auto sword = wear(10110091), gem = give(10160003);
  tell();
  const int without = strength().attack;
  // The expected gain is the gem's own attack column, so the sword's strength has no part in it.
  const int gain = config().equipConfig()[10160003].num("gongjili");
  chooseGem(dataCenter().beibaoData().find(sword));
  stage.pass(.2);
  EXPECT_TRUE(reads(fmt::format("+{}", gain))) << "its row";
  tap("actMBn");
  tap("\"确定\"");
  EXPECT_EQ(strength().attack, without + gain);
  gameUI().add<EquipInfoPanel>().show({.piece = dataCenter().beibaoData().find(sword)});
  stage.pass(.2);
  EXPECT_TRUE(reads(fmt::format("攻击力+{}", gain))) << "its socket";
  EXPECT_FALSE(dataCenter().beibaoData().find(gem)) << "and not in the bag as well";
  StoneRemoveRequestMessage out;
  out.set_equipuid(sword);
  client().send(out);
  stage.pass(.2);
  EXPECT_EQ(strength().attack, without);
  // The gem is looked for by its kind, as it need not come back under the id it had before.
  EXPECT_TRUE(dataCenter().beibaoData().find(10160003));
  // Taking the gem out costs 60 of the 5000 diamonds from the constructor; setting it in has cost
  // none, or the sum would be lower.
  EXPECT_EQ(dataCenter().diamond(), 5000 - 60);
}

}  // namespace
