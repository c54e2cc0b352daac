// A new captain on his way through the first chapters, with nothing but what the game gives. He does what is obvious:
// sails on, opens chests, feeds his crew, lets them rise, and wears what he finds.
#pragma once
#include "account.pb.h"
#include "cardpro.pb.h"
#include "clock.h"
#include "equip.pb.h"
#include "fb.pb.h"
#include "fight.pb.h"
#include "huodong.pb.h"
#include "item.pb.h"
#include "talk.pb.h"
#include "server/answers.h"
#include "server/fight.h"
#include "server/goods.h"
#include "server/world.h"
#include "zhenrong.pb.h"
#include <fstream>
#include <gmock/gmock.h>

using practice::owned;

constexpr std::array kSoups{10300004, 10300005, 10300006};
constexpr std::array kRoad{1, 2, 3, 4, 5, 6, 9, 7, 8};  // a chapter's stages, the side stage as soon as it opens

class VoyageTest : public testing::TestWithParam<int> {
 protected:
  PracticeOptions options;
  practice::World world{options};
  practice::Player me{world, 1};
  std::set<std::pair<std::string, std::string>> misfits;  // pieces that were tried on in vain
  int lost = 0, fights = 0, hours = 0;

  VoyageTest() {
    world.clockShift = timeOf(2027, 1, 4, 14) - machineTime();    // the same Monday whenever this runs
    me.number("rolls") = me.number("fights") = 100 * GetParam();  // each has luck of his own
    ChoosePlayerRequestMessage choice;
    choice.set_cardid(int(world.tables.row("xuanrenConfig", GetParam()).num("cardID")));
    choice.set_playername("新船长");
    EXPECT_TRUE(ask(choice) && ask(FBQueryAllMapRequestMessage()));
  }
  ~VoyageTest() override {  // leaves its log to be read
    std::ofstream(fmt::format("voyage-{}{}.log", GetParam(), fights > 20 ? "" : "-rise")) << log;
  }

  auto& crew() { return me.of<CardBagQueryResultMessage>().cards(); }
  template <class M> bool ask(const M& request) {  // whether it was granted
    answer_ = std::move(practice::respond({messageId(request), 1, request.SerializeAsString()}, me).front());
    return messageId(*answer_) != messageId<ErrorMessage>();
  }
  template <class M> M& answer() { return dynamic_cast<M&>(*answer_); }

  std::vector<const OneCardItem*> strongest() {
    std::vector<const OneCardItem*> cards;
    for (auto& card : crew()) cards.push_back(&card);
    std::ranges::stable_sort(cards, std::greater(), [](auto* card) { return card->zhandouli(); });
    size_t most = 0;
    for (const Row row : world.tables["zhenrongCardlimit"])
      if (row.num("level") <= me.role().level()) most = std::max(most, size_t(row.num("maxCardOn")));
    cards.resize(std::min(cards.size(), most));
    return cards;
  }
  void lineUp(int type = 0) {
    ZhenrongAdjustRequestMessage lineup;
    lineup.set_type(type);
    for (auto* card : strongest()) {
      lineup.add_carduid(card->carduid());
      lineup.add_cardpos(lineup.carduid_size());
    }
    EXPECT_TRUE(ask(lineup));
  }
  void draw() {
    ask(ChoukaDaojuChooseRequestMessage());  // free, or for a search order
    while (owned(me, 10300003) && ask(ChoukaDaojuChooseRequestMessage())) {
    }
    if (!me.number("drew red") && ask(ChoukaDiamondChooseRequestMessage()))
      me.number("drew red") = 1;  // the first is free
  }
  // The one who is behind gets the next bowl.
  void feed() {
    for (int bowl : kSoups) {
      for (bool eaten = true; eaten && owned(me, bowl);) {
        auto eaters = strongest();
        CardProRequestMessage soup;
        soup.set_carduid(
            (*std::ranges::min_element(eaters, {}, [](auto* card) { return card->cardlevel(); }))->carduid());
        (bowl == 10300004   ? soup.set_xiaojingyandannum(1)
         : bowl == 10300005 ? soup.set_zhongjingyandannum(1)
                            : soup.set_dajingyandannum(1));
        const int64_t before = owned(me, bowl);
        eaten = ask(soup) && owned(me, bowl) < before;
      }
    }
  }
  void rise() {
    for (auto* card : strongest()) {
      CardGradeUpRequestMessage up;
      up.set_carduid(card->carduid());
      ask(up);
    }
  }
  void dress() {
    std::set<std::pair<std::string, int>> taken;
    for (auto& piece : me.of<EquipBagQueryResultMessage>().equips()) taken.emplace(piece.onwhichcard(), piece.pos());
    std::vector<std::string> bare;
    for (auto& piece : me.of<EquipBagQueryResultMessage>().equips())
      if (piece.onwhichcard().empty()) bare.push_back(piece.equipuid());
    for (auto& piece : bare)
      for (auto* card : strongest()) {
        if (!misfits.emplace(piece, card->carduid()).second) continue;
        bool worn = false;
        for (int place = 1; place <= 4 && !worn; ++place) {
          if (taken.contains({card->carduid(), place})) continue;
          EquipPutOnRequestMessage on;
          on.set_carduid(card->carduid());
          on.set_equipuid(piece);
          on.set_topos(place);
          if ((worn = ask(on))) taken.emplace(card->carduid(), place);
        }
        if (worn) break;
      }
  }
  void strengthen() {
    std::vector<std::string> worn;
    for (auto& piece : me.of<EquipBagQueryResultMessage>().equips())
      if (!piece.onwhichcard().empty()) worn.push_back(piece.equipuid());
    EquipAutoLevelUpRequestMessage blows;
    for (auto& piece : worn) {
      blows.set_equipuid(piece);
      ask(blows);
    }
  }
  void hire() {  // whoever's fragments are complete
    std::vector<int> fragments;
    for (auto& heap : me.of<CardSuipianBagQueryResultMessage>().cardsuipian())
      fragments.push_back(heap.cardsuipianid());
    CardSuipianBuildRequestMessage whole;
    for (int id : fragments) {
      whole.set_cardsuipianid(id);
      ask(whole);
    }
  }
  void openChests(int map) {
    FBDrawCompleteAwardRequestMessage chest;
    chest.set_mapid(map);
    for (int k = 1; k <= 3; ++k) {
      chest.set_stage(k);
      ask(chest);
    }
  }

  void prepare() {
    draw();
    hire();
    feed();
    rise();
    dress();
    strengthen();
    lineUp();
  }
  // Once more where he has won, until this stage is open to him.
  void growUpTo(int stage) {
    for (int level = 0; me.role().level() < world.tables.row("fbInfo", stage).num("levelLimit");) {
      int farthest = 0;
      for (auto& map : me.of<FBQueryAllMapResultMessage>().mapinfo())
        for (auto& one : map.fbitem())
          if (one.star() && one.done() > 0) farthest = std::max(farthest, one.fbid());
      if (farthest) {
        if (std::exchange(level, me.role().level()) < me.role().level()) prepare();
        fight(farthest);
        continue;
      }
      world.clockShift += 3600;
      ++hours;
      ask(FBQueryAllMapRequestMessage());
    }
  }

  // The stars; 0: lost.
  int fight(int stage) {
    const auto row = world.tables.row("fbInfo", stage);
    for (; me.role().tili() < row.num("costTili"); ++hours) {
      world.clockShift += 3600;
      practice::recover(me);
    }
    FBStartFightRequestMessage start;
    start.set_fbid(stage);
    int rounds = 0, wave = 1;
    for (; !practice::enemiesOf(me, row, wave).empty(); ++wave) {
      start.set_stage(wave);
      if (!ask(start)) {
        ADD_FAILURE() << stage << ": " << answer<ErrorMessage>().msg();
        return 0;
      }
      rounds += answer<FightRecordResult>().hurtround_size();
      if (!practice::won(answer<FightRecordResult>())) break;
    }
    FBOverRequestMessage over;
    over.set_fbid(stage);
    EXPECT_TRUE(ask(over));
    const auto& result = answer<FBOverResultMessage>();
    ++fights;
    tell(stage, result.success() ? result.fbitem().star() : 0, rounds);
    return result.success() ? result.fbitem().star() : 0;
  }
  void tell(int stage, int stars, int rounds) {
    std::string who;
    for (auto* card : strongest()) who += fmt::format(" {}{}/{}", card->cardname(), card->cardlevel(), card->colorid());
    log += fmt::format("{} {:<14} {} stars in {:>2} rounds, level {:>2}, power {:>5}, gold {:>6}, {} h:{}\n", stage,
                       world.tables.row("fbInfo", stage).text("fbName"), stars, rounds, me.role().level(),
                       me.role().zhanli(), me.role().coin(), hours, who);
  }
  std::string log;

 private:
  std::unique_ptr<Message> answer_;
};
