#include "popups.h"

#include "action.h"
#include "burst.h"
#include "client.h"
#include "config.h"
#include "data_center.h"
#include "draws/arrival.h"
#include "equip.pb.h"
#include "equip2.pb.h"
#include "gear/material.h"
#include "icons.h"
#include "item.pb.h"
#include "item_detail.h"
#include "keys.h"
#include "rows.h"
#include "wares.h"

namespace {

class PropPanelScreen final : public BasePanel, public PropPanel {
 public:
  using PropPanel::key;
  explicit PropPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("sureMBn", [this] { close(); });
  }
  void show(int itemId) override {
    const Row row = config().wupingConfig()[itemId];
    ui.get<Label>("nameTTF").setText(row.text("itemName"));
    ui.get<Label>("descTTF").setText(row.text("desc"));
    ui.get<Sprite>("burstSpr").setFrame(burstOf(row.num("colorID")));
    auto& icon = ui.get<Sprite>("iconSpr");
    showWuPinIcon(icon, row.text("resourceID"));
    icon.setFrame(fmt::format("thing_{}.png", row.text("resourceID")));  // free, without the icon's ground
  }
};

class FilterPanelScreen final : public BasePanel, public FilterPanel {
 public:
  using FilterPanel::key;
  explicit FilterPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { choose(filter_); });
    for (int i = 1; i < int(std::size(kFilters)); ++i)
      if (ui.find(name(i))) button(name(i), [this, i] { choose(i); });
  }
  void show(int filter, std::function<void(int)> then) override {
    then_ = std::move(then);
    mark(filter);
  }

 private:
  static std::string name(int filter) { return fmt::format("filter{}MBn", filter); }
  void mark(int filter) {
    filter_ = filter;
    for (int i = 1; i < int(std::size(kFilters)); ++i)
      if (auto* option = ui.find<Button>(name(i))) option->setSelected(i == filter);
  }
  void choose(int filter) {
    mark(filter);
    if (then_) then_(filter);
    close();
  }
  int filter_ = 1;
  std::function<void(int)> then_;
};

class SalePursesPanelScreen final : public BasePanel, public SalePursesPanel {
 public:
  using SalePursesPanel::key;
  explicit SalePursesPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("sureMBn", [this] {
      client().send(request_);
      close();
    });
  }
  void show(const std::vector<std::shared_ptr<ItemInfo>>& purses) override {
    request_.Clear();
    int64_t total = 0;
    for (auto& purse : purses) {
      request_.add_uid(purse->itemuid());
      total += int64_t(purse->itemnum()) * config().wupingConfig()[purse->itemid()].num("number");
    }
    ui.get<Label>("moneyTTF").setText(total);
    for (size_t i = 0; i < 4; ++i) {
      auto& place = ui.get<Node>(fmt::format("purse{}Nod", i + 1));
      place.setVisible(i < purses.size());
      if (i >= purses.size()) continue;
      const auto name =
          showIcon(ui.get<Node>(fmt::format("icon{}Nod", i + 1)), getLayerByItemID(AwardView::of(*purses[i])));
      ui.get<Label>(fmt::format("name{}TTF", i + 1)).setText(fmt::format("{}X{}", name, purses[i]->itemnum()));
    }
  }

 private:
  ItemUseRequestMessage request_;
};

const RegisterItemDetail<PropPanel> detail(thing::item,
                                           [](PropPanel& panel, const ItemTap& tap) { panel.show(tap.id); });

struct BoxCell : Piece {
  static constexpr auto layout = "BoxCell";
  using Piece::Piece;
  Node& iconNod = outlet("iconNod");
  Label& nameTTF = outlet("nameTTF");
  Node& chosenSpr = outlet("chosenSpr");
  void show(const AwardView& award) {
    nameTTF.setText(showIcon(iconNod, getLayerByItemID(award)));
    chosenSpr.setVisible(false);
  }
};

class ChoiceBoxPanelScreen final : public BasePanel, public ChoiceBoxPanel {
 public:
  using ChoiceBoxPanel::key;
  explicit ChoiceBoxPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("drawMBn", [this] { take(); });
    list.each() = [this](BoxCell& cell, int i) {
      const int id = awards_[size_t(i)].id;
      cell.chosenSpr.setVisible(id == chosen_);
      cell.onTap(cell.iconNod, [this, id] {
        chosen_ = id;
        list.refresh();
      });
    };
  }
  void show(int boxId) override {
    box_ = boxId;
    chosen_ = 0;
    const Row row = config().table("choiceBoxConfig")[boxId];
    ui.get<Label>("titleTTF").setText(row.text("packageName"));
    ui.get<Label>("descTTF").setText(row.text("desc"));
    awards_ = awardViews(row.rows("award"));
    list.show(awards_);
  }

 private:
  void take() {
    if (!box_ || !chosen_) return;
    rememberHeroes();
    UseChoiceBoxRequestMessage request;
    request.set_itemid(box_);
    request.set_choiceitemid(chosen_);
    client().send(request);
  }
  int box_ = 0, chosen_ = 0;
  std::vector<AwardView> awards_;
  Rows<BoxCell> list = rows<BoxCell>("listNod", {.perRow = 3});
};

// All things are in the list from the start. They become visible one by one, and the list moves on when it is full.
class UseAllGoldBoxAndTreasurePanelScreen final : public BasePanel, public UseAllGoldBoxAndTreasurePanel {
 public:
  using UseAllGoldBoxAndTreasurePanel::key;
  explicit UseAllGoldBoxAndTreasurePanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("sureMBn", [this] { close(); });
    list.each() = [this](BoxCell& cell, int i) { cell.node().setVisible(i < revealed_); };
  }
  void show(const std::vector<AwardView>& items) override {
    count_ = int(items.size());
    revealed_ = 0;
    finishNod.setVisible(false);
    list.view().setTouchEnabled(false);
    list.show(items, Reload::top);
    reveal();
  }

 private:
  static constexpr int kPerRow = 4, kRows = 4;
  static constexpr double kStep = 0.2;

  void reveal() {
    if (revealed_ == count_) {
      finishNod.setVisible(true);
      return list.view().setTouchEnabled(true);
    }
    const int row = revealed_ / kPerRow;
    if (revealed_ && revealed_ % (kPerRow * kRows) == 0) return scrollTo(float(row) * rowHeight());
    next_ = after(kStep, [this] { showNext(); });
  }
  void showNext() {
    if (auto* cell = list.cell(revealed_++)) {
      cell->node().setVisible(true);
      cell->node().setScale(0.6f);
      cell->node().run(act::scaleTo(0.12, 1));
    }
    reveal();
  }
  void scrollTo(float target) {
    constexpr double glide = 0.6;
    list.view().scrollTo(std::min(target, list.view().maxOffset()), glide);
    next_ = after(glide + kStep, [this] { showNext(); });
  }
  float rowHeight() const { return Layout(BoxCell::layout).root()->size().height; }

  int count_ = 0, revealed_ = 0;
  Timer next_;
  Node& finishNod = outlet("finishNod");
  Rows<BoxCell> list = rows<BoxCell>("listNod", {.perRow = kPerRow});
};

// Asks before things are given away for pray coins, and says how many coins they bring.
class PrayConfirmPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_PrayConfirmPanel;
  explicit PrayConfirmPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("sureMBn", [this] {
      useUp(*this, pieces_, [this] {
        client().send(request_);
        close();
      });
    });
  }
  void show(int64_t total, int type, const std::vector<std::string>& keys) {
    ui.get<Label>("totalTTF").setText(total);
    pieces_ = type != kType_PrayZB ? Records<EquipItem>() : materials([&](const EquipItem& piece) {
      return std::ranges::find(keys, piece.equipuid()) != keys.end();
    });
    request_.set_type(type);
    request_.clear_consumeuid();
    for (auto& key : keys) request_.add_consumeuid(key);
  }

 private:
  PrayExchangeRequestMessage request_;
  Records<EquipItem> pieces_;
};

class PrayAwardPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_PrayAwardPanel;
  explicit PrayAwardPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("sureMBn", [this] { close(); });
  }
  void show(const PrayExchangeResultMessage& got) {
    ui.get<Label>("coinTTF").setText(got.getpraycoin());
    ui.get<Node>("baojiNod").setVisible(got.isbaoji());
  }
};

const RegisterScreen<PropPanelScreen> prop;
const RegisterScreen<FilterPanelScreen> filter;
const RegisterScreen<ChoiceBoxPanelScreen> choice;
const RegisterScreen<UseAllGoldBoxAndTreasurePanelScreen> all;
const RegisterPiece<BoxCell> cell;
const RegisterScreen<PrayConfirmPanel> confirmation;
const RegisterScreen<PrayAwardPanel> prayed;
const RegisterScreen<SalePursesPanelScreen> purses;

}  // namespace

void offerPurses() {
  std::vector<std::shared_ptr<ItemInfo>> held;
  for (int id : {10300016, 10300002, 10300015, 10300054}) {
    std::shared_ptr<ItemInfo> last;
    for (auto& item : dataCenter().baoguoData())
      if (item->itemid() == id) last = item;
    if (last) held.push_back(last);
  }
  if (!held.empty()) gameUI().openOrGet<SalePursesPanel>().show(held);
}

void confirmPrayer(int64_t total, int type, const std::vector<std::string>& keys) {
  gameUI().openOrGet<PrayConfirmPanel>().show(total, type, keys);
}
void showPrayAward(const PrayExchangeResultMessage& got) { gameUI().openOrGet<PrayAwardPanel>().show(got); }
