#include "bag/wares.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "help_panels.h"
#include "heroes/fragments.h"
#include "icons.h"
#include "popups.h"
#include "rows.h"
#include "things.h"
#include "zhenrong.pb.h"

namespace {

// The description of a thing. For fragments also how many the player has, and how many he needs.
struct Told {
  std::string text, name;  // no name: the icon's
  int owned = 0, needed = -1;
};

int countOf(const auto& heap) { return heap ? heap->number() : 0; }

Told heroFragment(int id) {
  const int hero = heroOfFragment(id);
  return {.text = config().cardSuipian()[id].text("desc"),
          .name = config().cardinfo()[hero].text("cardName"),
          .owned = countOf(dataCenter().cardDebrisData().find(id)),
          .needed = composeNeed(hero)};
}

Told gearFragment(int id) {
  const Row gear = config().equipConfig()[gearOfFragment(id)];
  return {.text = gear.text("equipDesc"),
          .name = gear.text("equipName"),
          .owned = countOf(dataCenter().suipianData().find(id)),
          .needed = config().equipSuipianConfig()[id].num("needBuildNum")};
}

Told tell(int id) {
  switch (kindOf(id)) {
    case thing::heroFragment: return heroFragment(id);
    case thing::gearFragment: return gearFragment(id);
  }
  return {.text = thingOf(id).text()};
}

class SeeSignInRewardPanelScreen final : public BasePanel, public SeeSignInRewardPanel {
 public:
  using SeeSignInRewardPanel::key;
  explicit SeeSignInRewardPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
  }
  void show(const DailySignInSturct& day) override {
    const auto name = showIcon(outlet("iconNod"), getLayerByItemID(AwardView::of(day)));
    const Told told = tell(day.itemid());
    ui.get<Label>("nameTTF").setText(told.name.empty() ? name : told.name);
    ui.get<Node>("partNod").setVisible(told.needed >= 0);
    ui.get<Label>("numTTF").setText(fmt::format("({}/{})", told.owned, told.needed));
    showText(outlet("descScr"), told.text);
  }
};

const RegisterScreen<SeeSignInRewardPanelScreen> registered;

}  // namespace
