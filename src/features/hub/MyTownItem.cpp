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
    for (auto [name, way] : {std::pair("awakenMBn", "CaptainAwakenItem"),
                             {"sparMBn", "SparItem"},
                             {"stoneMBn", "StoneItem"},
                             {"prayMBn", "PrayItem"}})
      button(name, [way] { goTo(way); });
  }
};

const RegisterScreen<MyTownItem> registered;
const RegisterWay way{kCCB_MyTownItem, opensBigPage};

}  // namespace
