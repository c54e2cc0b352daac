#include "CaptainAwakenItem.h"
#include "game_ui.h"
#include "keys.h"

namespace {

// Which of the captain's two skills is to be chosen.
class ChoiceSkillPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_ChoiceSkillPanel;
  explicit ChoiceSkillPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("zhudongMBn", [this] { go(kActiveSkill); });
    button("beidongMBn", [this] { go(kPassiveSkill); });
  }

 private:
  void go(int type) {
    close();
    gameUI().openOrGet<ChoiceSkillDetailsPanel>().show(type);
  }
};

const RegisterScreen<ChoiceSkillPanel> registered;

}  // namespace
