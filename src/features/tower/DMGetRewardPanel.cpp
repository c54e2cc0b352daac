#include "DMGetRewardPanel.h"

#include "rewards.h"

namespace {

class DMGetRewardPanelScreen final : public BasePanel, public DMGetRewardPanel {
 public:
  using DMGetRewardPanel::key;
  explicit DMGetRewardPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("sureMBn", [this] { close(); });
  }
  void show(const std::vector<AwardView>& awards, const std::string& title) override {
    if (!title.empty()) titleTTF.setText(title);
    showRewards(outlet("itemNod"), awards, {.names = true});
  }

 private:
  Label& titleTTF = outlet("titleTTF");
};

const RegisterScreen<DMGetRewardPanelScreen> registered;

}  // namespace
