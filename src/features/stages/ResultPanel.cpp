#include "fb.pb.h"
#include "fight_keys.h"
#include "game_ui.h"
#include "player/LevelUpPanel.h"
#include "result.h"

namespace {

// The end of a stage: stars and rewards, or a defeat.
class ResultPanel final : public ResultScreen {
 public:
  static constexpr auto key = kCCB_ResultPanel;
  explicit ResultPanel(Layout& layout) : ResultScreen(layout, {.popsIn = true, .leaves = 0.2, .waits = true}) {}

  void setData(const FightEnd& end) override {
    const auto result = end.as<FBOverResultMessage>();
    if (!result) return;
    if (result->levelup())
      gameUI().openOrGet<LevelUpPanel>().setData(
          {result->curlevel(), result->oldlevel(), result->oldtili(), result->nowtili()});
    show(end, {.won = result->success(),
               .stars = result->fbitem().star(),
               .awards = awardViews(result->items()),
               .level = result->curlevel(),
               .exp = result->curexp(),
               .texts = {{"goldBTF", result->awardcoin()}, {"jyBTF", result->awardexp()}}});
  }
};

const RegisterScreen<ResultPanel> registered;

}  // namespace
