// The crowd's eye compares what the game believes of a captain with what the server tells him at a fresh start.
#include <fmt/ranges.h>

#include "account.pb.h"
#include "bot.h"
#include "data_center.h"
#include "equip.pb.h"
#include "item.pb.h"
#include "split.h"
#include "zhenrong.pb.h"

namespace {

using Lines = std::set<std::string>;

// His purse, his bags and his red dots.
Lines belongings(Bot& bot) {
  bot.act("server fault none");  // all that the server has said to him has come
  auto& model = dataCenter();
  Lines all;
  for (auto& line : split(model.roleBaseInfo()->DebugString(), '\n')) all.insert(line);
  const auto add = [&all](auto& bag) {
    for (auto& one : bag) {
      const auto fields = split(one->DebugString(), '\n');
      for (auto& field : fields) all.insert(fmt::format("{} {}", fields.front(), field));
    }
  };
  add(model.cardBagData());
  add(model.cardDebrisData());
  add(model.beibaoData());
  add(model.suipianData());
  add(model.baoguoData());
  for (auto [module, flag] : model.redModules())
    if (flag == 1) all.insert(fmt::format("red dot {}", module));
  return all;
}

std::string without(const Lines& some, const Lines& others) {
  std::vector<std::string> left;
  std::ranges::set_difference(some, others, std::back_inserter(left));
  left.resize(std::min<size_t>(left.size(), 8));  // enough to know what it is about
  return fmt::format("{}", fmt::join(left, "; "));
}

}  // namespace

std::string lookAnew(Bot& bot) {
  const auto believed = belongings(bot);
  bot.act("restart");
  if (auto wrong = goHome(bot); !wrong.empty()) return wrong;
  const auto told = belongings(bot);
  if (believed == told) return "";
  return bot.fail(fmt::format("he had [{}], and has [{}]", without(believed, told), without(told, believed)));
}
