#include "DrawCardAwardPanel.h"

#include "config.h"
#include "data_center.h"
#include "DrawnScreen.h"
#include "DrawsClr.h"
#include "huodong.pb.h"
#include "item.pb.h"
#include "rules.h"

namespace {

// The picture of the chest that the player has opened.
const char* chestOf(const DrawResult& result) {
  if (result.kind == Draw::token) return "chest_wood_open.png";
  if (result.kind != Draw::box) return "chest_red_open.png";
  return result.boxType == 1 ? "chest_violet_open.png" : "chest_gold_open.png";
}

class DrawCardAwardPanelScreen final : public DrawnScreen, public DrawCardAwardPanel {
 public:
  using DrawCardAwardPanel::key;
  explicit DrawCardAwardPanelScreen(Layout& layout) : DrawnScreen(layout, 10) {
    button("useAllMBn", [this] { useAllTreasure(); });
    keep(dataCenter().itemBagChanged.connect([this] { refreshXunbaoqiCount(); }));
  }

  void show(const DrawResult& result) override;

 private:
  void refreshXunbaoqiCount();
  int diamonds() const {  // that another draw takes
    const auto limits = config().choukaLimitConfig();
    return result_.kind == Draw::ten       ? limits.num("tenDiamondNeed")
           : result_.kind == Draw::diamond ? limits.num("oneDiamondNeed")
                                           : 0;
  }
  bool usesThings() const { return result_.kind == Draw::token || result_.kind == Draw::box; }
  int thing() const { return result_.kind == Draw::token ? kXunbaoling : boxOf(result_.boxType); }
  void onChouka() override;
  void useAllTreasure();
  DrawResult result_;
};

// Reveals the result and offers another draw.
void DrawCardAwardPanelScreen::show(const DrawResult& result) {
  result_ = result;
  ui.get<Sprite>("chestSpr").setFrame(chestOf(result));
  const bool ten = result_.kind == Draw::ten;
  const char* text = ten ? "再抽十次" : result_.kind == Draw::box ? "再开一次" : "再抽一次";
  offer({.text = result_.kind == Draw::prize || !result_.again ? "" : text, .diamonds = diamonds(), .note = ""});
  Label& pity = ui.get<Label>("bottomtitle1BTF");
  pity.setVisible(result_.kind == Draw::diamond);
  pity.setText(fmt::format("再购买{}次后，下次必得一张五星英雄", result_.remainCount));
  ui.get<Node>("useAllMBn").setVisible(false);
  refreshXunbaoqiCount();
  reveal(result_.items, ten);
}

void DrawCardAwardPanelScreen::refreshXunbaoqiCount() {
  if (!usesThings()) return;
  note(stockOf(thing()));
  ui.get<Node>("useAllMBn").setVisible(ownedItems(thing()) > 0);
}

void DrawCardAwardPanelScreen::onChouka() {
  if (result_.kind == Draw::token && !ownedItems(kXunbaoling)) return createAutoCloseAlert("道具不足!");
  switch (result_.kind) {
    case Draw::token: return room<DrawsClr>().ChoukaDaojuChooseRequest();
    case Draw::diamond: return room<DrawsClr>().ChoukaDiamondChooseRequest();
    case Draw::ten: return room<DrawsClr>().ChoukaDiamondChooseTenRequest();
    case Draw::prize: return;
    case Draw::box: break;
  }
  GoldBoxOpenRequestMessage open;
  open.set_type(result_.boxType);
  rememberHeroes();
  client().send(open);
}

void DrawCardAwardPanelScreen::useAllTreasure() {
  rememberHeroes();
  if (result_.kind == Draw::token) return void(client().send(UseAllTreasureRequestMessage()));
  AllGoldBoxOpenRequestMessage open;
  open.set_type(result_.boxType);
  client().send(open);
}

const RegisterScreen<DrawCardAwardPanelScreen> registered;

}  // namespace
