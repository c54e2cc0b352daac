#include "MainPanel.h"
#include "data_center.h"
#include "keys.h"
#include "page.h"
#include "ways.h"

namespace {

// The player's town: ways to make heroes and their equipment more than they are.
class MyTownItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_MyTownItem;
  explicit MyTownItem(Layout& layout) : BaseItem(layout) {
    button("closeMBn", [this] { close(); });
    for (auto [name, way] : kHouses) button(name, [way] { goTo(way); });
    keep(dataCenter().roleChanged.connect([this](auto&) { refresh(); }));
    refresh();
  }

 private:
  static constexpr std::pair<const char*, Key> kHouses[] = {
      {"awakenMBn", "CaptainAwakenItem"}, {"sparMBn", "SparItem"}, {"stoneMBn", "StoneItem"}, {"prayMBn", "PrayItem"}};
  void refresh() {
    for (auto [name, way] : kHouses) dimUntilOpen(outlet(name), way);
  }
};

const RegisterScreen<MyTownItem> registered;
const RegisterWay way{kCCB_MyTownItem, opensBigPage};

}  // namespace
