#include "PvphighestPanel.h"

#include "arena.pb.h"
#include "game_ui.h"
#include "icons.h"
#include "keys.h"
#include "quality.h"

namespace {

class PvphighestPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_PvphighestPanel;
  explicit PvphighestPanel(Layout& layout) : BasePanel(layout) {
    button("sureMBn", [this] { close(); });
  }
  void setData(const ArenaFightOverResultMessage& end) {
    const int best = end.historyhighrank();
    showIcon(outlet("rankNod"), {digits("digit_", best, 156)});
    ui.get<Label>("lastRankTTF").setText(fmt::format("第{}名", end.lastrank()));
    ui.get<Label>("upTTF").setText(end.lastrank() - best);
    ui.get<Label>("awardTTF").setText(fmt::format("X{}", end.historyaward()));
    ui.run("riseTL");
    ui.run("lightTL");
  }
};

const RegisterScreen<PvphighestPanel> registered;

}  // namespace

void showHighest(const ArenaFightOverResultMessage& end) { gameUI().openOrGet<PvphighestPanel>().setData(end); }
