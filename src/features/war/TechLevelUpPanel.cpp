/*
 * Fills a popup with what a technology's present rank gives and what the next one gives and costs,
 * and asks the server to learn that next rank. show() keeps the choice, because learn() runs later
 * from a button tap and reads the row, level and flags again. The request names just the
 * technology, and the popup closes once it is sent, without waiting for an answer.
 */
#include "TechLevelUpPanel.h"

#include "attributes.h"
#include "common.h"
#include "data_center.h"
#include "guozhan.pb.h"
#include "icons.h"
#include "rules.h"
#include "screen.h"

namespace {

class TechLevelUpPanelScreen final : public BasePanel, public TechLevelUpPanel {
 public:
  using TechLevelUpPanel::key;
  explicit TechLevelUpPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("sjMBn", [this] { learn(); });
  }

  void show(const TechChoice& choice) override {
    choice_ = choice;
    const Row ranks = choice.technology.rows("childs"), now = ranks[choice.level], next = ranks[choice.level + 1];
    // The highest level is searched for instead of counting the rows, so their order and number do
    // not matter: level 2 with ranks up to 10 reads "2/10".
    int top = 0;
    for (const Row rank : ranks) top = std::max(top, rank.num("level"));
    auto tell = [this](const char* label, const auto& text) { ui.get<Label>(label).setText(text); };
    tell("nameBTF", now.text("name"));
    tell("jinduBTF", fmt::format("{}/{}", choice.level, top));
    tell("descBTF", now.text("desc"));
    tell("lv1BTF", choice.level);
    tell("lv2BTF", choice.level + 1);
    tell("costBTF", next.num("coinCost"));
    // timeCost counts minutes: 90 becomes 5400 seconds, one hour and thirty minutes. The 64-bit
    // factor widens the product.
    tell("timeBTF", spanText(next.num("timeCost") * int64_t(60), {{3600, "{:02}时"}, {60, "{:02}分"}}));
    showTechIcon(ui.get<Node>("iconNod"), choice.technology, 1.2f);
    showGain(now.num("addPropValue"), next.num("addPropValue"), next.text("addPropID"));
  }

 private:
  void showGain(int now, int next, const std::string& property) {
    std::string_view before, behind;
    if (property == "stage") {
      // The plus sign also ends the loop below before its first pass, so the values read like "+1"
      // and never get a percent sign.
      before = "+";
      ui.get<Label>("propBTF").setText("进阶");
    }
    for (int id = 1; id < attribute::count && before.empty(); ++id) {
      const auto attribute = getInfoName(id);
      // Without the first test an empty property would match an attribute that has no field.
      if (attribute.field.empty() || attribute.field != property) continue;
      ui.get<Label>("propBTF").setText(attribute.label);
      if (attribute.percent) behind = "%";
      break;
    }
    ui.get<Label>("value1BTF").setText(fmt::format("{}{}{}", before, now, behind));
    ui.get<Label>("value2BTF").setText(fmt::format("{}{}{}", before, next, behind));
  }

  void learn() {
    if (choice_.isfull) return createAutoCloseAlert("“科技升级槽已满，请稍后再试!");
    if (choice_.isLevelUpNow) return createAutoCloseAlert("该科技正在升级!");
    // Gold is compared at the tap, not when the popup opened, with the price of the same row that
    // show() displayed.
    if (dataCenter().gold() < choice_.technology.rows("childs")[choice_.level + 1].num("coinCost"))
      return createAutoCloseAlert("金币不足!");
    TechLevelUpRequestMessage asked;
    asked.set_techid(choice_.technology.num("id"));
    client().send(asked);
    close();
  }

  TechChoice choice_;
};

const RegisterScreen<TechLevelUpPanelScreen> registered;

}  // namespace

void showTechIcon(Node& holder, const Row& technology, float scale) {
  showIcon(holder, {std::make_shared<Sprite>(technology.text("pic") + ".png")}, scale);
}
