#include "player/NewSystemOpen.h"

#include "hub/MainPanel.h"
#include "ways.h"

namespace {

// Some systems are announced as the one where they are found.
struct Within {
  int id, system;
  const char* name;
};
constexpr Within kWithin[] = {{28, 11, "邮箱"}, {29, 11, "邮箱"}, {30, 10, "每日任务"}, {33, 5, "工厂夺宝"}};

class NewSystemOpenScreen final : public BasePanel, public NewSystemOpen {
 public:
  static constexpr auto key = kCCB_NewSystemOpen;
  explicit NewSystemOpenScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    ui.run("raysTL");
  }
  InFights inFights() const override { return InFights::waits; }
  void setData(const Row& opened) override;

 private:
  void onGo();

  Button& goMBn = button("goMBn", [this] { onGo(); });
  Label& nameTTF = outlet("nameTTF");
  std::string way_;
};

void NewSystemOpenScreen::setData(const Row& opened) {
  const auto* within = std::ranges::find(kWithin, opened.id(), &Within::id);
  const bool found = within != std::end(kWithin);
  const Row system = config().clientSystemConfig()[found ? within->system : opened.id()];
  nameTTF.setText((found ? within->name : opened.text("name")) + "系统");
  const auto picture = system.text("picture");
  if (picture.starts_with("rw_")) sheet("task/" + picture.substr(3) + ".plist");
  if (!picture.empty()) ui.get<Sprite>("systemSpr").setFrame(picture + ".png");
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
