#include "deeds.h"
#include "days.h"

namespace practice {
namespace {

std::vector<OnDeed::Fn>& onDeed() {
  static std::vector<OnDeed::Fn> all;
  return all;
}

std::string keyOf(Deed deed, int which) {
  return which ? fmt::format("did {} {}", deed.name, which) : fmt::format("did {}", deed.name);
}

const OnNewDay comingIn{[](Player& player) { did(player, deed::cameIn); }};

}  // namespace

OnDeed::OnDeed(Fn fn) { onDeed().push_back(fn); }

void did(Player& player, Deed deed, int which, int64_t count) {
  if (count <= 0) return;
  for (int kind : {0, which}) {
    const std::string key = keyOf(deed, kind);
    player.number(key) += count;
    player.daily(key) += count;
    player.weekly(key) += count;
    if (!which) break;
  }
  for (auto hear : onDeed()) hear(player, deed, which, count);
}

int64_t counted(Player& player, Deed deed, int which) { return player.number(keyOf(deed, which)); }
int64_t countedToday(Player& player, Deed deed, int which) { return player.daily(keyOf(deed, which)); }
int64_t countedThisWeek(Player& player, Deed deed, int which) { return player.weekly(keyOf(deed, which)); }

}  // namespace practice
