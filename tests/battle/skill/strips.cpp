// Draws casts as strips of pictures, to be looked at:
//   STRIPS=/tmp/strips battle_tests --gtest_filter=Strips.*        one for each kind of move and of attacker action
//   STRIPS=/tmp/strips ROWS="10210011_1 -10210011_1" ...           these rows; with a minus sign the enemy casts it
// EVERY=5 frames a picture, WIDTH=320 pixels each, EDITION=2 for the other edition's intros.
#include <cstdlib>
#include <sstream>

#include <gtest/gtest.h>

#include "battle_map.h"
#include "card.h"
#include "skill/cast.h"
#include "channel.h"
#include "config.h"
#include "files.h"
#include "local_storage.h"
#include "sheet_registry.h"
#include "slots.h"
#include "sound_handler.h"

namespace {

// Puts real cards on a real map, so that a cast moves what a fight would show. It only refers to
// the map, which must outlive it.
class Field : public Battlefield {
 public:
  explicit Field(BattleMap& map) : map_(map) {}
  void add(int cardID, int slot) {
    const Row row = config().cardinfo()[cardID];
    auto card = std::make_shared<Card>(FightCard{.cardID = cardID,
                                                 .pos = slot,
                                                 .hp = 800,
                                                 .hpLimit = 1000,
                                                 .nuqi = 3,
                                                 .nuqiLimit = 5,
                                                 .color = row.num("colorID")},
                                       slot, false);
    card->node().setPosition(slots::positionOf(slot));
    // The depth comes from the slot, and recoverCardLayer() must use the same rule to put a card
    // back where it was.
    layerChara().addChild(card->node().shared(), slots::depthOf(slot));
    cards_[slot] = card;
  }
  Node& layerTop() override { return map_.layerTop; }
  Node& layerChara() override { return map_.layerChara; }
  Point getCardPosition(int slot) const override { return slots::positionOf(slot); }
  BattleCard* cardAt(int slot) const override { return cards_.at(slot).get(); }
  void moveCardToTopLayer(BattleCard& card, int z) override { card.node().setZ(z); }
  void recoverCardLayer(BattleCard& card) override { card.node().setZ(slots::depthOf(card.slot())); }
  void shake() override { map_.shake(); }
  // Nothing to do: film() steps the clock evenly, whatever pace a cast asks for.
  void hurry(bool) override {}

 private:
  BattleMap& map_;
  std::map<int, std::shared_ptr<Card>> cards_;
};

struct Strips : testing::Test {
  void SetUp() override {
    // Skipping here keeps the test body from running, so an ordinary run of all tests draws
    // nothing. The members have been built by then, though.
    if (!std::getenv("STRIPS")) GTEST_SKIP() << "only to be looked at";
    if (auto* edition = std::getenv("EDITION")) {
      build().GAME_NUM = std::atoi(edition);
      for (auto* look : {"", "_blue", "_black", "_bg"})
        sheets.addPlistToCache(fmt::format("skill/skill_show{}.plist", look));
    }
    for (auto* sheet :
         {"card/card_frame/card_frame.plist", "character/character.plist", "newCcbResources/common.plist",
          "newCcbResources/common2.plist", "newCcbResources/common3.plist", "map/battleMap/map_fight_haidao.plist"})
      sheets.addPlistToCache(sheet);
    for (int state = 20010001; state <= 20010010; ++state)
      for (auto& sheet : EffectLook::sheets(state)) sheets.addPlistToCache(sheet);
    skeletons().load("armature/CardAction/xiangmudongzuo2.json");
    skeletons().load("armature/ShowAction/jinengshifaqian.json");
  }

  // The director is declared before the sheets and the sound and so is destroyed after them. With
  // an empty scene it no longer holds the last film by then.
  void TearDown() override { director.replaceScene(std::make_shared<Scene>()); }

  // Stands before the other members because they are built in order, and files() has to know its
  // folders first. A program in /b/bin reads /b/content and is given /b/bin/strips as its second
  // folder.
  struct Services {
    Services() {
      const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
      files().init(program.parent_path() / "content", program / "strips");
    }
  } services;
  Director director{Size{640, 960}};
  LocalStorage storage;
  Config tables;
  SheetRegistry sheets;
  SoundHandler sound;

  // Plays one row from start to end on a fresh map with twelve cards, saves pictures on the way
  // and joins them into one strip. An unknown key fails the test but ends only this film.
  void film(const std::string& name, const std::string& key, bool enemy) {
    const Row row = config().skill()[key];
    ASSERT_TRUE(row) << key;
    auto scene = std::make_shared<Scene>();
    director.replaceScene(scene);
    auto& map = scene->add<BattleMap>();
    map.setResId("map_fight_haidao", 1);
    Field field(map);
    const int side = enemy ? -1 : 1;
    std::vector<int> heroes;
    // Entry 0 is never used: 1 to 6 fill the own slots, 7 to 12 the enemy's, so the table needs at
    // least 13 cards.
    for (Row hero : config().cardinfo()) heroes.push_back(hero.id());
    for (Row hero : config().cardinfo())
      if (key.starts_with(hero.text("skillID") + "_")) heroes[enemy ? 11 : 5] = hero.id();
    // The caster stands in slot 5 or -5, which are entries 5 and 11; the card that owns the skill
    // was put there above. The "_" in the comparison keeps a shorter ID from matching the start of
    // a longer one.
    for (int i = 1; i <= 6; ++i) {
      field.add(heroes[size_t(i)], i);
      field.add(heroes[size_t(i + 6)], -i);
    }
    CastArgs args{.row = row, .attacker = field.cardAt(5 * side), .after = {2, 800, 1000}};
    // Such a row goes to the caster's own side, any other to the opposite one. With an enemy
    // caster, side is -1 and `slot * -side` gives the own slots 1, 2 and 6.
    const bool heals = row.num("skill_beattacker_effect") == 20010001;
    for (int slot : {1, 2, 6}) {
      args.targets.push_back(field.cardAt(heals ? slot * side : slot * -side));
      // Slot 2 gets two results in one hurt, the others a single one, so both forms appear in each
      // strip.
      args.hurts.push_back(slot == 2 ? std::vector<HurtResult>{{7, {12345}, {}}, {2, {4}, {}}}
                                     : std::vector<HurtResult>{{heals ? 12 : 1, {678}, {}}});
      args.targetAfter.push_back({3, slot == 1 ? 0 : 400, 1000});
    }
    // Entry 2 is the third target, in slot 6. This has to follow the loop that fills the list.
    if (key.starts_with("10200044")) args.hurts[2] = {{25, {150, 200}, {90}}};

    const auto folder = std::filesystem::path(std::getenv("STRIPS")) / name;
    std::filesystem::create_directories(folder);
    bool over = false;
    auto cast = createSkill(field, args);
    cast->run([&] { over = true; });
    // Must be a number above 0, as frames are divided by it; atoi turns other text into 0.
    const int every = std::getenv("EVERY") ? std::atoi(std::getenv("EVERY")) : 5;
    const float width = std::getenv("WIDTH") ? std::atoi(std::getenv("WIDTH")) : 320;
    // Keeps the 2:3 shape of the director's 640 by 960.
    const Size size{width, width * 1.5f};
    int frame = 0;
    // At most 600 steps of 1/30 s, which is 20 s. A cast that isn't over by then fails the check
    // below, but its strip is still made. Frame 0 is saved before any step, and with 5 frames a
    // picture there are six for each second.
    for (; frame < 600 && !over; ++frame) {
      if (frame % every == 0) ASSERT_TRUE(director.savePicture(folder / fmt::format("{:03}.png", frame), size));
      director.step(1.0 / 30);
    }
    EXPECT_TRUE(over) << key;
    fmt::print("{:24} {} {:5.2f} s\n", name, key, frame / 30.);
    cast.reset();
    // The names have three digits, so the shell lists them in order of time. The single pictures
    // are removed only if montage succeeded.
    std::system(fmt::format("montage '{0}'/*.png -tile 8x -geometry +4+4 -background '#222' '{0}.png' && rm -r '{0}'",
                            folder.string())
                    .c_str());
  }
};

TEST_F(Strips, ToBeLookedAt) {
  if (auto* rows = std::getenv("ROWS")) {
    std::istringstream list(rows);
    // The minus sign is one character, so the bool serves as the number of characters to cut:
    // "-10210011_1" becomes "10210011_1" cast by the enemy. The name keeps the sign, and the
    // strips of both sides don't overwrite each other.
    for (std::string key; list >> key;) film(key, key.substr(key.starts_with('-')), key.starts_with('-'));
    return;
  }
  std::map<std::string, std::string> kinds;
  for (Row row : config().skill()) {
    // emplace keeps the first row found for a name, so each kind is filmed once. A row with -1
    // here stands only for its attacker action.
    if (row.num("skill_attacker_bomb") != -1)
      kinds.emplace(fmt::format("move_{:02}", row.num("skill_attacker_bomb_moveact")), row.key());
    kinds.emplace(fmt::format("act_{:02}", row.num("skill_attacker_action")), row.key());
  }
  for (auto& [name, key] : kinds) film(name, key, false);
}

}  // namespace
