#include "bag_panels.h"

#include "burst.h"
#include "client.h"
#include "config.h"
#include "data_center.h"
#include "item.pb.h"
#include "item_detail.h"
#include "rewards.h"
#include "wares.h"

namespace {

class Prop final : public BasePanel, public PropPanel {
 public:
  using PropPanel::key;
  explicit Prop(Layout& layout) : BasePanel(layout) {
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

class Filter final : public BasePanel, public FilterPanel {
 public:
  using FilterPanel::key;
  explicit Filter(Layout& layout) : BasePanel(layout) {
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

class SalePurses final : public BasePanel, public SalePursesPanel {
 public:
  using SalePursesPanel::key;
  explicit SalePurses(Layout& layout) : BasePanel(layout) {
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

const RegisterScreen<Prop> prop;
const RegisterScreen<Filter> filter;
const RegisterScreen<SalePurses> purses;
const RegisterItemDetail<PropPanel> detail(thing::item,
                                           [](PropPanel& panel, const ItemTap& tap) { panel.show(tap.id); });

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
