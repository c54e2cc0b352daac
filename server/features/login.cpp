// A role is made, named and shown.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "goods.h"
#include "typed.h"
#include "world.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

enum class Naming { done, taken, failed };
constexpr int kLongestName = 35;  // as many letters as the client lets one type

std::string randomName(const Player& player) {
  static constexpr std::array first{"追风的", "无畏的", "银帆",   "远航的", "微笑的", "晨雾",
                                    "星海",   "红珊瑚", "听潮的", "北极",   "破浪",   "金罗盘"};
  static constexpr std::array last{"船长", "水手", "领航员", "海鸥",   "炮手", "灯塔",
                                   "旅人", "舵手", "鲸歌",   "信天翁", "剑客", "歌者"};
  thread_local std::mt19937 random{std::random_device{}()};
  std::string name;
  for (int tries = 0; tries < 100 && (name.empty() || player.world.nameTaken(name, player)); ++tries) {
    name = std::string(first[random() % first.size()]) + last[random() % last.size()];
  }
  return name;
}

Naming check(const std::string& name, const Player& player) {
  if (name.empty() || letters(name) > kLongestName) return Naming::failed;
  return player.world.nameTaken(name, player) ? Naming::taken : Naming::done;
}

CreatePlayerResultMessage suggestName(const CreatePlayerRequestMessage&, Player& player) {
  CreatePlayerResultMessage result;
  result.set_name(randomName(player));
  return result;
}

RandomNameResultMessage drawName(const RandomNameRequestMessage&, Player& player) {
  RandomNameResultMessage result;
  result.set_name(randomName(player));
  return result;
}

// The hero must be one of the starters, and leads the first line-up.
ChoosePlayerResultMessage makeRole(const ChoosePlayerRequestMessage& asked, Player& player) {
  ChoosePlayerResultMessage result;
  const auto name = tidy(asked.playername());
  auto naming = check(name, player);
  auto starters = player.world.tables["xuanrenConfig"];
  bool starter = starters.empty() ||
                 std::ranges::any_of(starters, [&](const Row& row) { return row.num("cardID") == asked.cardid(); });
  if (player.exists() || !starter) naming = Naming::failed;
  result.set_state(int(naming));
  if (naming != Naming::done) return result;

  auto& role = player.role();
  role.set_playername(name);
  role.set_headcardid(asked.cardid());
  role.set_playeruid(player.world.newUid());
  auto hero = makeCard(player, asked.cardid());
  hero.set_cardpos(0, 1);
  *player.of<CardBagQueryResultMessage>().add_cards() = hero;
  role.set_zhanli(hero.zhandouli());
  setLevel(player, role.level());
  moveOn(player);
  return result;
}

ChooseNameResultMessage chooseName(const ChooseNameRequestMessage& asked, Player& player) {
  ChooseNameResultMessage result;
  const auto name = tidy(asked.name());
  auto naming = player.exists() ? check(name, player) : Naming::failed;
  if (naming == Naming::done) player.role().set_playername(name);
  result.set_state(int(naming));
  return result;
}

void rename(const ChangePlayerNameRequestMessage& asked, Player& player) {
  const auto name = tidy(asked.newname());
  auto naming = check(name, player);
  if (naming == Naming::taken) throw Refused{"名字已被使用"};
  if (naming != Naming::done) throw Refused{name.empty() ? "名字不能为空" : "这个名字不能用，请换一个"};
  if (name == player.role().playername()) return;
  pay(player, coin::diamond, player.world.prices.newName);
  player.rename(name);
}

void chooseHead(const ChooseHeadImageRequestMessage& asked, Player& player) {
  player.role().set_headcardid(asked.cardid());
}

PingResultMessage ping(const PingMessage&, Player& player) {
  PingResultMessage result;
  result.set_systime(player.now());
  return result;
}

VersionResultMessage version(const VersionRequestMessage&, Player& player) {
  VersionResultMessage result;
  result.set_systime(player.now());
  return result;
}

const Answers registered{suggestName, drawName, makeRole, chooseName, rename, chooseHead, ping, version};

}  // namespace
}  // namespace practice
