#include "player/NewSystemOpen.h"

#include "hub/MainPanel.h"
#include "ways.h"

namespace {

class NewSystemOpenScreen final : public BasePanel, public NewSystemOpen {
 public:
  static constexpr auto key = kCCB_NewSystemOpen;
  explicit NewSystemOpenScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    ui.run("raysTL");
  }
  InFights inFights() const override { return InFights::waits; }
  void setData(const Row& system) override;

 private:
  void onGo();

  Button& goMBn = button("goMBn", [this] { onGo(); });
  Label& nameTTF = outlet("nameTTF");
  std::string way_;
};

void NewSystemOpenScreen::setData(const Row& system) {
  nameTTF.setText(system.text("name") + "系统");
  const auto picture = system.text("showPic");
  if (picture.starts_with("rw_")) sheet("task/" + picture.substr(3) + ".plist");
  ui.get<Sprite>("systemSpr").setFrame(picture + ".png");
  way_ = system.text("way");
  for (auto* part : {"goMBn", "flagBTF"}) ui.get<Node>(part).setVisible(!way_.empty());
}

void NewSystemOpenScreen::onGo() {
  goMBn.setEnabled(false);
  const auto way = way_;
  onShouye();
  goTo(way);
}

const RegisterScreen<NewSystemOpenScreen> registered;

}  // namespace
