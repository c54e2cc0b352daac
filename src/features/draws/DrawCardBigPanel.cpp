#include "DrawCardBigPanel.h"

#include "config.h"
#include "data_center.h"
#include "DrawsClr.h"
#include "offers.h"
#include "quality.h"

namespace {

constexpr int kShown = 3, kFirst = 10000001, kLast = 10000120, kMonster = 1;
constexpr double kTurns = 2;  // seconds until others are shown, and until a button takes another tap
constexpr float kWidth = 164;

std::vector<Row> bestHeroes() {
  std::vector<Row> best;
  for (Row row : config().cardinfo())
    if (row.num("star") == 5 && row.id() >= kFirst && row.id() <= kLast && row.num("cardType") != kMonster)
      best.push_back(row);
  return best;
}

class DrawCardBigPanelScreen final : public BasePanel, public DrawCardBigPanel {
 public:
  using DrawCardBigPanel::key;
  explicit DrawCardBigPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("chou1MBn",
           [this] { draw("chou1MBn", isFree_ ? 0 : price("oneDiamondNeed"), &DrawsClr::ChoukaDiamondChooseRequest); });
    button("chou10MBn",
           [this] { draw("chou10MBn", price("tenDiamondNeed"), &DrawsClr::ChoukaDiamondChooseTenRequest); });
  }

  void show(bool isFree) override {
    isFree_ = isFree;
    const auto now = dataCenter().drawCardData.value_or(DrawCardData{});
    ui.get<Label>("bottomtitle1BTF").setText(fmt::format("再购买{}次后，下次必得一张五星英雄", now.remainCount));
    ui.get<Node>("leftNod").setVisible(!isFree);
    ui.get<Node>("freeNod").setVisible(isFree);
    ui.get<Label>("leftContentBTF").setText(isFree ? "抽一次" : "购买");
    ui.get<Label>("leftNumBTF").setText(price("oneDiamondNeed"));
    ui.get<Label>("rightNumBTF").setText(price("tenDiamondNeed"));
    if (turns_.running()) return;
    showPeoAction();
    turns_ = every(kTurns, [this] { showPeoAction(); });
  }

 private:
  static int price(const char* which) { return config().choukaLimitConfig().num(which); }

  void showPeoAction() {
    if (best_.empty()) return;
    const size_t first = size_t(rand()) % best_.size();
    for (size_t i = 0; i < kShown; ++i) {
      const Row& hero = best_[(first + i) % best_.size()];
      Label& name = ui.get<Label>(fmt::format("cardname{}BTF", i + 1));
      name.setText(hero.text("cardName"));
      name.setColor(getColorByColorID(hero.num("colorID")));
      sheet(fmt::format("card/card/{}.plist", hero.text("resourceID")));
      Sprite& picture = ui.get<Sprite>(fmt::format("icon{}Spr", i + 1));
      if (picture.setFrame(fmt::format("card_{}.png", hero.text("resourceID"))))
        picture.setScale(kWidth / picture.width());
    }
  }

  void draw(const char* name, int diamonds, void (DrawsClr::*ask)()) {
    Button& tapped = ui.get<Button>(name);
    tapped.setEnabled(false);
    after(kTurns, [&tapped] { tapped.setEnabled(true); });
    if (diamonds > dataCenter().diamond()) return offerRecharge();
    (room<DrawsClr>().*ask)();
  }

  const std::vector<Row> best_ = bestHeroes();
  bool isFree_ = false;
  Timer turns_;
};

const RegisterScreen<DrawCardBigPanelScreen> registered;

}  // namespace
