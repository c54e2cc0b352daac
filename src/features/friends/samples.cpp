#include "samples.h"

#include "chat/keys.h"
#include "talk.pb.h"

namespace {

FriendsQueryResultMessage someFriends() {
  FriendsQueryResultMessage friends;
  const struct {
    const char* name;
    int level, head;
  } mates[] = {{"锅炉房老李", 33, 10000027}, {"猫不理包子", 31, 10000016}, {"熊掌不外卖", 34, 10000054},
               {"月亮欠我钱", 35, 10000018}, {"罗兰的表哥", 36, 10000010}, {"晕船的船医", 28, 10000003},
               {"骨头有点痒", 12, 10000060}, {"胡子打结了", 30, 10000023}};
  for (auto& [name, level, head] : mates) {
    auto& mate = *friends.add_frieds();
    mate.set_playeruid(std::to_string(head));
    mate.set_playername(name);
    mate.set_playerlevel(level);
    mate.set_headid(head);
  }
  return friends;
}

const Sample page(kCCB_FriendItem, [] {
  FriendTiliQueryResultMessage soup;
  soup.add_alerysenduid("10000010");
  *soup.add_tilifrieds() = someFriends().frieds(0);
  Sample::answer(soup);
  gameUI().add(kCCB_FriendItem);
  Sample::hear(someFriends());
});

}  // namespace
