// What the player changes about himself, and the feast when his level rises.
#include "LevelUpPanel.h"
#include "account.pb.h"
#include "clr.h"
#include "data_center.h"
#include "game_ui.h"

namespace {

struct PlayerClr : Clr {
  PlayerClr() {
    store<ChangePlayerNameResultMessage>(
        [](auto& answer) { dataCenter().changeRole([&](auto& role) { role.set_playername(answer.newname()); }); });
    store<ChooseHeadImageResultMessage>(
        [](auto& answer) { dataCenter().changeRole([&](auto& role) { role.set_headcardid(answer.cardid()); }); });
    on<PlayerLevelUpResultMessage>([](auto& rise) {
      gameUI().comes(GameUI::News::feast, [rise] {
        if (gameUI().get(kCCB_LevelUpPanel)) return;  // a result has told it already
        gameUI()
            .add<LevelUpPanel>(kUIDepth_highAlert)
            .setData({rise.nowlevel(), rise.oldlevel(), rise.oldtili(), rise.nowtili()});
      });
    });
  }
};

const RegisterClr<PlayerClr> registered;

}  // namespace
