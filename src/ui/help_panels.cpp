#include "help_panels.h"

#include "config.h"
#include "game_ui.h"
#include "guide.pb.h"
#include "page.h"
#include "rows.h"
#include "ui_keys.h"

namespace {

class RulesBox : public BasePanel {
 public:
  static constexpr auto key = kCCB_ShuomingPanel;
  static constexpr auto layout = kCCB_PvpShuomingPanel;
  explicit RulesBox(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
  }
  ScrollView& text = outlet("textScr");
};

// A question and its answer; some lead to what they tell of, as the main screen's button of that name does.
struct StrategyItem : Piece {
  static constexpr auto layout = "StrategyItem";
  static constexpr float answerWidth = 540, margins = 76;
  using Piece::Piece;
  Node& bg9sp = outlet("bg9sp");
  Label& nameTTF = outlet("nameTTF");
  Label& contentTTF = outlet("contentTTF");
  Button& goMBn = outlet("goMBn");

  void show(const Row& faq) {
    nameTTF.setText(faq.text("question"));
    contentTTF.setText(faq.text("answer"));
    const float height = heightOf(faq);
    nameTTF.moveBy(0, height - node().height());
    goMBn.moveBy(0, height - node().height());
    node().setSize({node().width(), height});
    bg9sp.setSize(node().size());
    const std::string way = faq["way"].text();
    goMBn.setVisible(!way.empty());
    wire(goMBn, [way] {
      if (auto* hub = gameUI().get(kCCB_MainPanel)) hub->ui.get<Button>(way).tap();
    });
  }
  static float heightOf(const Row& faq) {
    Label answer(faq.text("answer"), textStyle("row"));
    answer.setWrap(answerWidth);
    return answer.height() + margins;
  }
};

// Questions and answers, by section; a section of several parts opens them as tabs of their own, with a way back.
class StrategyPanel : public BaseItem {
 public:
  static constexpr auto key = kCCB_StrategyPanel;
  explicit StrategyPanel(Layout& layout) : BaseItem(layout) {
    button("closeMBn", [this] { close(); });
    for (int i = 0; i < int(tabs.size()); ++i) wire(*tabs[size_t(i)], [this, i] { onSelect(i); });
    client().send(RaidersRequestMessage{});
    onSelect(0);
  }

 private:
  void onSelect(int tab) {
    const bool back = inSection && tab == 0;  // to the first section, with all of them as tabs
    if (back || !inSection) section = tab;
    const Row parts = at(config().table("faqConfig"), section).rows("subTitleItems");
    const int part = inSection && !back ? tab - 1 : 0;
    inSection = !back && parts.size() > 1;
    if (inSection) showTabs(parts, "subTitle", part, "返回");
    else showTabs(config().table("faqConfig"), "title", section);
    list.show(at(parts, part).rows("faqItems"));
  }
  static Row at(const Row& rows, int i) {
    for (const Row& row : rows)
      if (i-- == 0) return row;
    return {};
  }
  void showTabs(const Row& rows, const char* field, int marked, const std::string& first = "") {
    std::vector<std::string> names;
    if (!first.empty()) {
      names.push_back(first);
      ++marked;
    }
    for (const Row& row : rows) names.push_back(row.text(field));
    const float room = tabsNod.width() / float(std::max<size_t>(names.size(), 4));
    for (int i = 0; i < int(tabs.size()); ++i) {
      Button& tab = *tabs[size_t(i)];
      tab.setVisible(i < int(names.size()));
      if (!tab.visible()) continue;
      tab.setSize({room - 6, tab.height()});
      tab.setX((float(i) + 0.5f) * room);
      tab.setSelected(i == marked);
      tab.setCaption(names[size_t(i)]);
      tab.caption().setFit(room - 26);
    }
  }

  Node& tabsNod = outlet("tabsNod");
  std::vector<Button*> tabs = outlets<Button>("race", 1, 7, "MBn");
  Rows<StrategyItem> list = rows<StrategyItem>("listNod");
  int section = 0;
  bool inSection = false;
};

const RegisterScreen<RulesBox> rules;
const RegisterScreen<StrategyPanel> strategy;
const RegisterPiece<StrategyItem> item;

}  // namespace

void ShuomingPanel::show(const std::string& text) { showText(gameUI().openOrGet<RulesBox>().text, text); }

void showRules(std::string_view feature) { ShuomingPanel::show(config().sysUsage()[feature].text("systemUsage")); }

void showText(ScrollView& view, const std::string& text) {
  constexpr float margin = 10;
  view.content().removeAllChildren();
  auto& label = view.content().add<Label>(text, textStyle("row"));
  label.setAlign(Align::left);
  label.setWrap(view.width() - 2 * margin);
  const float height = std::max(view.height(), label.height() + 2 * margin);
  view.setContentSize({view.width(), height});
  label.setAnchor(anchor::topLeft);
  label.setPosition(margin, height - margin);
  view.setOffset(0);
}
