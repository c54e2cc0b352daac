// The game without a login: a player as the server would tell of him, and its messages.
#pragma once
#include "../ui/fixture.h"
#include "account.pb.h"
#include "battle_handler.h"

class RoomTest : public GameTest {
 protected:
  RoleBaseInfo role;

  RoomTest() : GameTest(made<BattleHandler>) {
    role.set_playeruid("1000001");
    role.set_playername("海风船长");
    role.set_level(9);
    role.set_tili(40);
    dataCenter().setRoleBaseInfo(role);
    director.step(0.05);
  }
  std::vector<Key> open() const {
    std::vector<Key> keys;
    for (auto& [key, screen] : gameUI().getAllUI())
      if (screen->node().visible()) keys.push_back(key);
    return keys;
  }
  Screen& at(Key key) { return *gameUI().get(key); }
  // Whether the game has asked for nothing since. (Waiting for what doesn't come takes a minute.)
  bool isSilent() {
    client.send(VersionRequestMessage());
    const auto first = next();
    VersionResultMessage answer;  // else its mask would stay
    setHeadSid(answer, int(first.sid));
    client.receive(encodeFrame(messageId(answer), first.sid, answer.SerializeAsString()));
    director.step(0);
    return first.id == messageId<VersionRequestMessage>();
  }
};
