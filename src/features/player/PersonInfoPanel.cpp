#include "account.pb.h"
#include "channel.h"
#include "common.h"
#include "data_center.h"
#include "game_ui.h"
#include "gonghui.pb.h"
#include "icons.h"
#include "ThirdClr.h"
#include "keys.h"
#include "ways.h"
#include "ui_keys.h"

namespace {

// The player's own page, and the door to what he may change about himself.
class PersonInfoPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_PersonInfoPanel;
  explicit PersonInfoPanel(Layout& layout);
  bool keepsUp() const override { return true; }

 private:
  void setData(const RoleBaseInfo& role);
  void show(const char* label, const std::string& text) { ui.get<Label>(label).setText(text); }

  Node& iconNod = outlet("iconNod");
};

void open(Key panel) { gameUI().openOrGet(panel); }

PersonInfoPanel::PersonInfoPanel(Layout& layout) : BasePanel(layout) {
  button("closeMBn", [this] { close(); });
  button("changenameMBn", [this] {
    confirm(fmt::format("改名需要花费{}钻石，是否继续？", channel().newName), [] { open(kCCB_ChangeNamePanel); });
  });
  button("changeheadMBn", [] { open(kCCB_PlayerHeadPanel); });
  button("systemsetMBn", [] { open(kCCB_SystemSetPanel); });
  button("exchangeMBn", [] { open(kCCB_ExchangePanel); });
  button("tuichuMBn", [this] {
    confirm("退出军团后24小时内无法加入任何军团，是否退出？", [] {
      GHQuitRequestMessage quit;
      quit.set_ghid(dataCenter().roleBaseInfo()->gonghuiid());
      client().send(quit);
    });
  });
  if (Node& last = *button("qqMBn", [] { goTo("CustomerService"); }).parent(); !channel().customerService) {
    last.setVisible(false);
    last.parent()->moveBy(last.width() / 2, 0);  // the others stand in the middle
  }
  const std::string centre = room<ThirdClr>().userCentre();
  button("gameHelpMBn", [] { room<ThirdClr>().thirdShowCenter(); }).setVisible(!centre.empty());
  ui.get<Label>("helpBTF").setText(centre);

  keep(dataCenter().roleChanged.connect([this](auto& role) { setData(role); }));
  setData(*dataCenter().roleBaseInfo());
  client().send(LoadPlayerRequestMessage());
}

void PersonInfoPanel::setData(const RoleBaseInfo& role) {
  show("nameBTF", role.playername());
  show("expBTF", experienceText(role.level(), role.exp()));
  for (auto* label : {"lvBTF", "herolvBTF", "equipBTF"}) show(label, std::to_string(role.level()));
  showHead(iconNod, role.headcardid(), iconNod.width());
  ui.get<Node>("juntuanNod").setVisible(role.gonghuiid());
  show("juntuanidBTF", std::to_string(role.gonghuiid()));
  show("juntuannameBTF", role.gonghuiname());
}

const RegisterScreen<PersonInfoPanel> registered;

}  // namespace
