#include "battle_handler.h"
#include "clr.h"
#include "fb.pb.h"
#include "game_ui.h"
#include "player/LevelUpPanel.h"
#include "result.h"

namespace {

// The end of a stage: stars and rewards, or a defeat.
class ResultPanel final : public ResultScreen, public FightResult {
 public:
  static constexpr auto key = kCCB_ResultPanel;
  explicit ResultPanel(Layout& layout) : ResultScreen(layout, {}) {}

  void setData(const FightEnd& end) override {
    auto result = std::dynamic_pointer_cast<FBOverResultMessage>(end.result);
    if (!result) return;
    kind.fight = result->fbid();
    kind.mission = battleHandler().setup().mission;
    over(result, result->success());
    goldBTF.setText(result->awardcoin());
    jyBTF.setText(result->awardexp());
    if (result->levelup())
      gameUI().openOrGet<LevelUpPanel>().setData({result->curlevel(), result->oldlevel(), result->oldtili(), result->nowtili()});
    const auto show = [this, result] {
      mainNod.setVisible(true);
      if (result->success()) celebrate(result->fbitem().star(), showRewards(awardScr, awardViews(result->items()), {.names = true}));
    };
    auto* levelUp = gameUI().get(kCCB_LevelUpPanel);
    if (!levelUp) return show();
    mainNod.setVisible(false);                       // one feast after the other
    whenClosed(*levelUp, whileAlive(show));
  }

 private:
  void confirm() override {
    leaveTo([] {
      if (auto& stages = battleHandler().pages[0]) stages();
    });
  }
  Node& mainNod = outlet("mainNod");
  Label& goldBTF = outlet("goldBTF");
  Label& jyBTF = outlet("jyBTF");
  ScrollView& awardScr = outlet("awardScr");
};

class StagesClr : public Clr {
 public:
  StagesClr() {
    on<FBOverResultMessage>([](std::shared_ptr<FBOverResultMessage> result) {
      if (battleHandler().isOver()) dynamic_cast<ResultPanel&>(gameUI().openOrGet(kCCB_ResultPanel)).setData({result});
    });
  }
};

const RegisterScreen<ResultPanel> registered;
const RegisterClr<StagesClr> clr;

}  // namespace
