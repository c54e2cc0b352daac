// Passive skills do in a fight what the heroes' pages say of them.
#include "server/fighter.h"
#include "server/practice.h"
#include "server/tables.h"
#include <gmock/gmock.h>

namespace {

using namespace practice;
using namespace netmessage::fight_pb;

// The hero stands between a friend of his race and a stranger. Their foe strikes everybody at first, then the hero.
constexpr int kFriend = 1, kHero = 2, kStranger = 3, kFoe = -2, kLimit = 1'000'000;
struct Scene {
  int rounds = 1, from = 1;  // what came before that round doesn't count
  int hp = 100, rage = 0, wounds = 0, slot = kHero;
  int his = 0, foes = 0;  // what the two suffer from
  int pace = 104;         // of the foe; the hero's is 100
  bool lady = false;      // is the foe
  Skill skill = {};       // the hero's
};

struct Blow {
  int by, on, type, value, fight;
};
using Blows = std::vector<Blow>;

Fighter someone(int slot, int race) {
  Fighter f{.strength = {.attack = 1000, .defence = 100, .speed = 100, .dodge = 20}, .race = race};
  f.card.set_pos(slot);
  f.card.set_hp(kLimit);
  f.card.set_hplimit(kLimit);
  return f;
}

void fight(const Scene& scene, const Passive& passive, int number, Blows& blows) {
  std::vector all{someone(kFriend, 1), someone(scene.slot, 1), someone(kStranger, 2), someone(kFoe, 3)};
  auto &hero = all[1], &foe = all[3];
  hero.passive = passive;
  hero.skill = scene.skill;
  hero.wounds = scene.wounds;
  hero.card.set_hp(std::max(1, kLimit / 100 * scene.hp));
  hero.card.set_nuqi(scene.rage);
  foe.strength.speed = scene.pace;
  foe.woman = scene.lady;
  foe.skill = {Aim::all, 100, slowed};
  foe.card.set_nuqi(kRage);
  if (scene.his) hero.states[scene.his] = 99;
  if (scene.foes) foe.states[scene.foes] = 99;
  const auto who = [&](int slot) { return slot == scene.slot ? kHero : slot; };
  const auto record = fightOut(all, scene.rounds, uint32_t(number));
  for (auto& round : record.hurtround())
    for (auto& detail : round.hurtdetail())
      for (auto& hurt : detail.hurt())
        for (auto& result : hurt.hurtresult())
          if (round.round() >= scene.from)
            blows.push_back({who(detail.attacker()), who(hurt.attacked()), result.hurttype(),
                             result.hurtvalue_size() ? result.hurtvalue(0) : 0, number});
}

// What can be seen of a fight

bool lands(const Blow& blow) { return blow.type == shanghai || blow.type == baoji; }
template <int by, int on> double damage(const Blows& blows) {  // of one blow
  double sum = 0, count = 0;
  for (auto& blow : blows)
    if (blow.by == by && blow.on == on && lands(blow)) sum += blow.value, ++count;
  return sum / std::max(1., count);
}
template <int by, int on, HurtType type> double share(const Blows& blows) {  // of blows that go or leave something so
  double found = 0, all = 0;
  for (auto& blow : blows) {
    if (blow.by != by || blow.on != on) continue;
    found += blow.type == type;
    all += lands(blow) || (blow.type == shanbi && type == shanbi);
  }
  return found / std::max(1., all);
}
template <int by, int on, HurtType type> double gain(const Blows& blows) {  // each time
  double sum = 0, count = 0;
  for (auto& blow : blows)
    if (blow.by == by && blow.on == on && blow.type == type) sum += blow.value, ++count;
  return sum / std::max(1., count);
}
double strikesFirst(const Blows& blows) { return blows.front().by == kHero; }
double strikes(const Blows& blows) {  // in so many of the fights
  std::set<int> all, his;
  for (auto& blow : blows) {
    all.insert(blow.fight);
    if (blow.by == kHero && blow.on == kFoe) his.insert(blow.fight);
  }
  return double(his.size()) / double(all.size());
}

constexpr auto dealt = damage<kHero, kFoe>, taken = damage<kFoe, kHero>, ofFriend = damage<kFriend, kFoe>,
               ofStranger = damage<kStranger, kFoe>, ofPoison = damage<kHero, kHero>;
constexpr auto missed = share<kHero, kFoe, shanbi>, dodged = share<kFoe, kHero, shanbi>,
               lucky = share<kHero, kFoe, baoji>, afflicts = share<kHero, kFoe, zhuangtai_set>,
               afflicted = share<kFoe, kHero, zhuangtai_set>;
constexpr auto heals = gain<kHero, kFriend, zhiliao>, recovers = gain<kHero, kHero, zhiliao>,
               repairs = gain<kFoe, kHero, zhiliao>, cheers = gain<kHero, kFriend, nuqi>;

struct Case {
  const char* name;
  double (*seen)(const Blows&);
  double times, more;  // than without the skill
  Scene scene = {};
};
const Skill kMend{Aim::weakest};
const Case kCases[] = {
    {"初生牛犊", dealt, 1.2, 0},
    {"初生牛犊", dealt, 1, 0, {.rounds = 2, .from = 2}},
    {"皮糙肉厚", taken, 0.9, 0},
    {"妙手", heals, 1.15, 0, {.rage = kRage, .skill = kMend}},
    {"越挫越勇", dealt, 1, 0, {.pace = 90}},
    {"越挫越勇", dealt, 1.06, 0, {.wounds = 2, .pace = 90}},
    {"越挫越勇", dealt, 1.3, 0, {.wounds = 20}},
    {"风流倜傥", dodged, 1, 0.1},
    {"风流倜傥", dodged, 1, 0.05, {.lady = true}},
    {"影步", dodged, 1, 0.12},
    {"法力沸腾", dealt, 1.15, 0, {.rage = kRage, .pace = 90}},
    {"法力沸腾", dealt, 1, 0},
    {"先知", missed, 1, -0.15},
    {"骑士信条", taken, 350 / 375., 0, {.hp = 40}},
    {"骑士信条", taken, 1, 0, {.hp = 60}},
    {"统帅", dealt, 1.08, 0},
    {"统帅", ofFriend, 1.08, 0},
    {"统帅", ofStranger, 1, 0},
    {"猫步", strikesFirst, 0, 1, {.pace = 109}},
    {"猫步", strikesFirst, 0, 0, {.pace = 111}},
    {"夜视", missed, 1, -0.12},
    {"鼓舞", cheers, 0, 1},
    {"鼓舞", cheers, 0, 0, {.slot = 6}},
    {"九命", strikes, 0, 1, {.hp = 0}},
    {"九命", strikes, 0, 0, {.rounds = 9, .from = 9, .hp = 0}},
    {"花粉", afflicts, 0, 0.2},
    {"月之眷顾", recovers, 0, kLimit * 0.05, {.hp = 30}},
    {"催眠曲", afflicts, 0, 0.15},
    {"火药味", lucky, 1, 0.1},
    {"备用零件", strikes, 0, 1, {.hp = 0}},
    {"备用零件", repairs, 0, kLimit * 0.15, {.hp = 0}},
    {"守门", taken, 350 / 370., 0},
    {"守门", taken, 1, 0, {.slot = 5}},
    {"毒刺", afflicts, 0, 0.25},
    {"毒刺", afflicts, 0, 0, {.rage = kRage, .pace = 90}},
    {"高压", dealt, 1.12, 0, {.rage = kRage, .pace = 90}},
    {"高压", dealt, 1, 0},
    {"弹无虚发", missed, 1, -0.2},
    {"制空", strikesFirst, 0, 1, {.pace = 114}},
    {"制空", afflicted, 0, 0},
    {"再死一次", strikes, 0, 1, {.rounds = 3, .from = 2, .hp = 0}},
    {"骨头硬", taken, 350 / 360., 0},
    {"消化不良", ofPoison, 0.5, 0, {.his = poisoned}},
    {"消化不良", taken, 1, 0},
    {"穿墙", taken, 0.5, 0},
    {"穿墙", taken, 1, 0, {.wounds = 1}},
    {"死战", dealt, 1.3, 0, {.hp = 1}},
    {"死战", dealt, 1.15, 0, {.hp = 50}},
    {"滑翔", dodged, 1, 0.08},
    {"滑翔", strikesFirst, 0, 1},
    {"滑溜", dodged, 1, 0.08},
    {"热血", ofStranger, 1.1, 0, {.foes = burning}},
    {"热血", dealt, 1, 0},
    {"冷血", dealt, 1.2, 0, {.foes = stunned}},
    {"冷血", dealt, 1.2, 0, {.foes = slowed}},
    {"冷血", dealt, 1, 0, {.foes = poisoned}},
    {"老当益壮", dealt, 1.2, 0, {.rounds = 6, .from = 6}},
    {"好运来", lucky, 1, 0.15},
};

TEST(Passives, EachChangesAFightAsItsPageSays) {
  Tables tables{practiceTables()};
  std::map<std::string, Passive> all;
  for (const Row hero : tables["cardInfo"])
    if (const Row row = tables.row("passiveSkill", hero.num("passive")))
      all[hero.text("beidongSkillName")] = passiveOf(row);
  EXPECT_EQ(all.size(), tables["passiveSkill"].size()) << "some belong to nobody";

  std::set<std::string> tried;
  for (auto& [name, seen, times, more, scene] : kCases) {
    Blows with, without;
    const bool chance = more && std::abs(more) < 1;  // it takes many fights to show
    for (int number = 0; number < (chance ? 3000 : 200); ++number) {
      fight(scene, all[name], number, with);
      fight(scene, {}, number, without);
    }
    const double expected = seen(without) * times + more;
    EXPECT_NEAR(seen(with), expected, std::max(0.02, expected * 0.01)) << name << ", without it " << seen(without);
    tried.insert(name);
  }
  for (auto& [name, passive] : all) EXPECT_TRUE(tried.contains(name)) << name;
}

}  // namespace
