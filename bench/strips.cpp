// Draws casts as pictures of their moments, to be looked at: a folder for each.
//   strips FOLDER                              one for each kind of move and of attacker action
//   strips FOLDER 10210011_1 -10210011_1       these rows; with a minus sign the enemy casts it
// EVERY=5 frames a picture, WIDTH=320 pixels each, EDITION=2 for the other edition's intros.
// Side by side: montage FOLDER/10210011_1/*.png -tile 8x -geometry +4+4 strip.png
#include <cstdlib>

#include "battle_map.h"
#include "card.h"
#include "channel.h"
#include "config.h"
#include "files.h"
#include "local_storage.h"
#include "sheet_registry.h"
#include "skill/cast.h"
#include "slots.h"
#include "sound_handler.h"

namespace {

// A variable that is set but isn't a number gives 0, not the usual value, since atoi finds no
// digits.
int setting(const char* name, int usual) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : usual;
}

// A battlefield with no fight behind it: it gives a cast the cards and layers it asks for and
// passes shaking on to the map. It only refers to the map, which has to outlive it.
class Field : public Battlefield {
 public:
  explicit Field(BattleMap& map) : map_(map) {}
  // Places a card with made-up strength, coloured as its table row says. The card is owned by
  // cards_, while its node also hangs in the characters' layer.
  void add(int cardID, int slot) {
    const Row row = config().cardinfo()[cardID];
    auto card = std::make_shared<Card>(FightCard{.cardID = cardID,
                                                 .pos = slot,
                                                 .hp = 800,
                                                 .hpLimit = 1000,
                                                 .rage = 3,
                                                 .rageLimit = 5,
                                                 .color = row.num("colorID")},
                                       slot, false);
    card->node().setPosition(slots::positionOf(slot));
    layerChara().addChild(card->node().shared(), slots::depthOf(slot));
    cards_[slot] = card;
  }
  Node& layerTop() override { return map_.layerTop; }
  Node& layerChara() override { return map_.layerChara; }
  Point getCardPosition(int slot) const override { return slots::positionOf(slot); }
  // Throws for a slot that was never filled. Film fills 1 to 6 for one side and -1 to -6 for the
  // other.
  BattleCard* cardAt(int slot) const override { return cards_.at(slot).get(); }
  // The card stays under the same parent and only its depth changes, so recoverCardLayer has just
  // to set the depth of its slot again.
  void moveCardToTopLayer(BattleCard& card, int z) override { card.node().setZ(z); }
  void recoverCardLayer(BattleCard& card) override { card.node().setZ(slots::depthOf(card.slot())); }
  void shake() override { map_.shake(); }
  void hurry(bool) override {}

 private:
  BattleMap& map_;
  std::map<int, std::shared_ptr<Card>> cards_;
};

// The engine with what fights show.
struct Stage {
  // Being the first member, it is made before all the others, so the files and the edition are
  // settled by the time they start.
  struct Pack {
    Pack() {
      const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
      files().init(program.parent_path() / "content", std::filesystem::temp_directory_path() / "strips");
      build().GAME_NUM = setting("EDITION", build().GAME_NUM);
    }
  } pack;
  Director director{Size{640, 960}};
  LocalStorage storage;
  Config tables;
  SheetRegistry sheets;
  SoundHandler sound;

  Stage() {
    if (build().GAME_NUM == GAME_NUM_VESTRIN)
      for (auto* look : {"", "_blue", "_black", "_bg"})
        sheets.addPlistToCache(fmt::format("skill/skill_show{}.plist", look));
    for (auto* sheet :
         {"card/card_frame/card_frame.plist", "character/character.plist", "newCcbResources/common.plist",
          "newCcbResources/common2.plist", "newCcbResources/common3.plist", "map/battleMap/map_fight_haidao.plist"})
      sheets.addPlistToCache(sheet);
    // A cast may show any state's effect, so the sheets of all of them are loaded before the first
    // film.
    for (int state = EffectLook::firstState; state <= EffectLook::lastState; ++state)
      for (auto& sheet : EffectLook::sheets(state)) sheets.addPlistToCache(sheet);
    skeletons().load("armature/CardAction/xiangmudongzuo2.json");
    skeletons().load("armature/ShowAction/jinengshifaqian.json");
  }
  // The director is declared before the sheets and tables and so is destroyed after them. Swapping
  // in an empty scene lets the last film's scene go while they still exist.
  ~Stage() { director.replaceScene(std::make_shared<Scene>()); }

  // Films one cast and returns true only if it ended by itself within 600 frames, 20 seconds of
  // play, and each picture could be saved.
  bool film(const std::filesystem::path& folder, const std::string& key, bool enemy) {
    const Row row = config().table("clientSkillConfig")[key];
    if (!row) return fmt::print(stderr, "there is no skill {}\n", key), false;
    auto scene = std::make_shared<Scene>();
    director.replaceScene(scene);
    auto& map = scene->add<BattleMap>();
    map.setResId("map_fight_haidao", 1);
    Field field(map);
    const int side = enemy ? -1 : 1;
    // Indexed by place: 1 to 6 are slots 1 to 6, and 7 to 12 are slots -1 to -6. Entry 0 isn't
    // used. The heroes come in table order, except that the skill's owner takes the attacker's
    // place, 5 or 11. Row 10210011_1 belongs to the hero with skill 10210011, and the underscore
    // keeps a shorter number from matching.
    std::vector<int> heroes;
    for (Row hero : config().cardinfo()) heroes.push_back(hero.id());
    for (Row hero : config().cardinfo())
      if (key.starts_with(hero.text("skillID") + "_")) heroes[enemy ? 11 : 5] = hero.id();
    for (int i = 1; i <= 6; ++i) {
      field.add(heroes[size_t(i)], i);
      field.add(heroes[size_t(i + 6)], -i);
    }
    CastArgs args{.row = row, .attacker = field.cardAt(5 * side), .after = {2, 800, 1000}};
    const bool heals = specialOf(row) == Special::heal;
    // An attack aims at the other side and healing at the caster's own. With side -1, an attack
    // hits 1, 2 and 6, and healing goes to -1, -2 and -6. The three lists of the arguments are
    // filled together, so the same index means the same target in each.
    for (int slot : {1, 2, 6}) {
      args.targets.push_back(field.cardAt(heals ? slot * side : slot * -side));
      args.hurts.push_back(slot == 2 ? std::vector<HurtResult>{{7, {12345}, {}}, {2, {4}, {}}}
                                     : std::vector<HurtResult>{{heals ? 12 : 1, {678}, {}}});
      args.targetAfter.push_back({3, slot == 1 ? 0 : 400, 1000});
    }
    // Index 2 is the target in slot 6, the last one pushed.
    if (specialOf(row) == Special::duel) args.hurts[2] = {{25, {150, 200}, {90}}};

    std::filesystem::create_directories(folder);
    bool over = false;
    auto cast = createSkill(field, args);
    // The cast keeps a reference to over, which is declared before it and so is still there when
    // the cast is destroyed.
    cast->run([&] { over = true; });
    // At least 1, because the remainder below can't be taken by 0.
    const int every = std::max(1, setting("EVERY", 5));
    // The pictures are half as high again as they are wide, like the 640 by 960 screen: 320 gives
    // 480.
    const float width = float(setting("WIDTH", 320));
    int frame = 0;
    for (; frame < 600 && !over; ++frame) {
      // Saved before the step, so 000.png shows the moment the cast begins; with 5, the next are
      // 005 and 010. The zeros in front keep the files in order when sorted by name.
      if (frame % every == 0 && !director.savePicture(folder / fmt::format("{:03}.png", frame), {width, width * 1.5f}))
        return false;
      director.step(1.0 / 30);
    }
    fmt::print("{:24} {} {:5.2f} s\n", folder.filename().string(), key, frame / 30.);
    return over;
  }
};

}  // namespace

int main(int count, char** words) {
  if (count < 2) return fmt::print(stderr, "strips FOLDER [ROW]...\n"), 2;
  const std::filesystem::path folder = words[1];
  Stage stage;
  // Folder names lead to rows. Emplace keeps what is already there, so each kind of move or action
  // is shown by the first row in the table that has it.
  std::map<std::string, std::string> films;
  for (int i = 2; i < count; ++i) films.emplace(words[i], words[i]);
  if (films.empty())
    for (Row row : config().table("clientSkillConfig")) {
      // Rows with -1 here get no film for a move, but still one for the attacker's action.
      if (row.num("skill_attacker_bomb") != -1)
        films.emplace(fmt::format("move_{:02}", row.num("skill_attacker_bomb_moveact")), row.key());
      films.emplace(fmt::format("act_{:02}", row.num("skill_attacker_action")), row.key());
    }
  bool all = true;
  for (auto& [name, key] : films) {
    // The minus is cut off for looking the row up but stays in the folder's name, so -10210011_1
    // and 10210011_1 can be filmed side by side.
    const bool enemy = key.starts_with('-');
    // Written so that film runs in any case: one failure doesn't stop the rest, it only makes the
    // program return 1.
    all &= stage.film(folder / name, key.substr(enemy), enemy);
  }
  return !all;
}
