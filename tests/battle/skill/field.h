// A field whose cards write down what casts do to them, on a stepped clock.
#pragma once
#include <fstream>

#include <gmock/gmock.h>

#include "action.h"
#include "channel.h"
#include "config.h"
#include "director.h"
#include "files.h"
#include "fixtures.h"
#include "local_storage.h"
#include "sheet_registry.h"
#include "skill/cast.h"
#include "slots.h"
#include "sound_handler.h"

// What a cast sets, such as rage and HP, ends in public members to be read back; actions, losses
// and buffs go as lines into notes shared by all cards, so their order across cards shows too. The
// notes belong to the test and must outlive the card.
class NotedCard : public BattleCard {
 public:
  // In seconds. It runs as an action on the node, so it passes only while the director steps.
  static constexpr double kMovement = 0.3;
  using Notes = std::vector<std::string>;
  NotedCard(int slot, Notes& notes) : notes_(notes) {
    // Slots 2 and -2 both get card ID 1002; only pos, with its sign, tells the sides apart.
    info_ = {.cardID = 1000 + std::abs(slot), .pos = slot};
    node_->setPosition(slots::positionOf(slot));
  }
  Node& node() override { return *node_; }
  int slot() const override { return info_.pos; }
  const FightCard& info() const override { return info_; }
  bool dead() const override { return died; }
  // The note is written at the start, done comes kMovement later. With keep the card doesn't turn
  // busy, so isOver() stays as it was until then.
  void playStudioAction(int kind, std::function<void()> done, bool keep) override {
    note("plays", kind);
    if (!keep) over_ = false;
    node_->run(act::sequence(act::delay(kMovement), act::call([this, done] {
                               // Set before done runs: done may start the next action, and its
                               // "not over" would be overwritten if this came afterwards.
                               over_ = true;
                               if (done) done();
                             })));
  }
  bool isOver() const override { return over_; }
  void setRage(int rage) override { state.rage = rage; }
  void setHP(int hp) override {
    state.hp = hp;
    // died stays set even if HP rises again, and deaths counts each call with 0, so a card killed
    // twice shows 2.
    if (hp == 0) {
      died = true;
      ++deaths;
    }
  }
  void setMaxHP(int hp) override { state.maxHP = hp; }
  void loseHP(int amount) override { note("loses", amount); }
  void loseRage(int amount) override { note("calms", amount); }
  bool addBuff(int buff) override {
    note("gets", buff);
    // A buff that is already there gives false, but the attempt is still noted.
    return buffs.insert(buff).second;
  }
  void removeBuff(int buff) override {
    note("sheds", buff);
    buffs.erase(buff);
  }
  void setCardPeoVisible(bool on) override { node_->setVisible(on); }
  void setBloodVisible(bool on) override { blood = on; }
  std::shared_ptr<void> hold() override { return node_; }

  CardState state{1, 1000, 1000};
  bool died = false, blood = true;
  int deaths = 0;
  std::set<int> buffs;

 private:
  void note(const char* what, int value) { notes_.push_back(fmt::format("{} {} {}", info_.pos, what, value)); }
  Notes& notes_;
  FightCard info_;
  std::shared_ptr<Node> node_ = std::make_shared<Node>();
  bool over_ = true;
};

// A test makes a row with skill(), adds attacker and targets with args(), starts it with play()
// and steps the clock with wait(); then it reads the notes, the cards and the counters.
class CastTest : public testing::Test, public Battlefield {
 protected:
  CastTest() {
    // table() needs this folder, as opening an ofstream doesn't create directories.
    std::filesystem::create_directories(folder / "content/config");
    files().init(folder / "content", folder / "own");
    logging::clearRecent();
    director.replaceScene(scene);
    for (int slot = -6; slot <= 6; ++slot) {
      if (slot == 0) continue;
      cards[slot] = std::make_shared<NotedCard>(slot, notes);
      cardLayer.addChild(cards[slot]->node().shared());
    }
  }
  ~CastTest() override { std::filesystem::remove_all(folder); }

  void table(const std::string& name, const std::string& json) {
    std::ofstream(folder / "content/config" / (name + ".json")) << json;
  }
  // A row of the skill table; `more` replaces what a plain blow has, and "special=" takes that away.
  Row skill(const std::string& id, const std::string& more = "") {
    // Values are raw JSON, so text carries its own quotes, in `more` as well.
    std::map<std::string, std::string> fields{{"skill_id", '"' + id + '"'},
                                              {"skill_name_res", "\"\""},
                                              {"skill_attacker_action", "3"},
                                              {"skill_attacker_effect", "-1"},
                                              {"skill_attacker_bomb", "-1"},
                                              {"skill_attacker_bomb_moveact", "0"},
                                              {"skill_beattacker_action", "2"},
                                              {"skill_beattacker_effect", "-1"},
                                              {"skill_beattacker_buff", "-1"},
                                              {"attack_sound", "1"},
                                              {"attack_sound_once_play", "1"},
                                              {"beattack_sound", "2"},
                                              {"shakeFlag", "\"true\""},
                                              {"skill_voice", "\"\""},
                                              {"special", "\"\""}};
    // Reads pieces like "skill_attacker_bomb=3 special=": the first puts 3 in place of -1, the
    // second leaves an empty value, which is dropped below. Each piece needs its "=", pieces are
    // parted by a single space, and so no value may contain one. A name given twice keeps the last
    // value.
    for (auto at = more.begin(); at < more.end();) {
      const auto end = std::find(at, more.end(), ' '), is = std::find(at, end, '=');
      fields[std::string(at, is)] = std::string(is + 1, end);
      at = end == more.end() ? end : end + 1;
    }
    std::string row;
    for (auto& [name, value] : fields)
      if (!value.empty()) row += fmt::format("{}\"{}\":{}", row.empty() ? "" : ",", name, value);
    // The parsed file stays in rows, which is declared before cast and so outlives the cast that
    // uses its row.
    rows.push_back(TableFile::parse("skill", "{" + row + "}", error));
    EXPECT_TRUE(rows.back()) << error << row;
    return rows.back()->root();
  }
  // The own card in slot 2 against the cards in these slots.
  CastArgs args(Row row, const std::vector<std::pair<int, std::vector<HurtResult>>>& hurts) {
    // Targets, hurts and states afterwards are parallel lists: entry i of each belongs to the same
    // card. Slot 0 has no card and can't be a target.
    CastArgs args{.row = row, .attacker = cards[2].get(), .after = {5, 900, 1000}};
    for (auto& [slot, results] : hurts) {
      args.targets.push_back(cards[slot].get());
      args.hurts.push_back(results);
      // The middle value tells targets apart: slot -3 gets 103. Slots 3 and -3 get the same.
      args.targetAfter.push_back({2, 100 + std::abs(slot), 1000});
    }
    return args;
  }
  void play(CastArgs args) {
    cast = createSkill(*this, std::move(args));
    // Counted rather than flagged, so a cast that reports its end twice shows.
    cast->run([this] { ++ends; });
  }
  // Until it is over: the seconds that it took, or -1.
  double wait(double limit = 30) {
    int frames = 0;
    // Steps of 1/60 s, at most 1800 with the usual limit; an end in the 36th step gives 0.6.
    // Nothing here sets ends back, so after a second play() in one test this returns 0 at once.
    for (; !ends && frames < limit * 60; ++frames) director.step(1 / 60.);
    return ends ? frames / 60. : -1;
  }

  Node& layerTop() override { return topLayer; }
  Node& layerChara() override { return cardLayer; }
  Point getCardPosition(int slot) const override { return slots::positionOf(slot); }
  // at() throws for a slot without a card instead of adding an empty entry.
  BattleCard* cardAt(int slot) const override { return cards.at(slot).get(); }
  void moveCardToTopLayer(BattleCard& card, int z) override { card.node().setZ(z); }
  void recoverCardLayer(BattleCard& card) override { card.node().setZ(0); }
  void shake() override { ++shakes; }
  void hurry(bool on) override { hurried = on; }

  const std::filesystem::path folder{freshFolder()};
  std::vector<std::string> notes;  // "slot verb value", in order
  std::vector<std::unique_ptr<TableFile>> rows;
  std::string error;
  Director director{Size{640, 960}};
  LocalStorage storage;
  Config tables;
  SheetRegistry sheets;
  SoundHandler sound;
  std::shared_ptr<Scene> scene = std::make_shared<Scene>();
  Node &cardLayer = scene->add<Node>(), &topLayer = scene->add<Node>();
  std::map<int, std::shared_ptr<NotedCard>> cards;
  // Declared after the cards, so it is destroyed before them: the cast was given plain pointers to
  // them.
  std::unique_ptr<SkillPlayer> cast;
  int ends = 0, shakes = 0;
  bool hurried = false;
};
