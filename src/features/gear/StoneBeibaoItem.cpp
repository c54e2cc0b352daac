#include "GearCard.h"
#include "data_center.h"
#include "keys.h"
#include "page.h"

namespace {

// The gems that sit in no piece, to look at.
class StoneBeibaoItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_StoneBeibaoItem;
  explicit StoneBeibaoItem(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    button("fanhuiMBn", [this] { close(); });
    keep(dataCenter().equipBagChanged.connect([this] { refresh(); }));
    keep(dataCenter().itemBagChanged.connect([this] { refresh(); }));
    refresh();
  }

 private:
  void refresh() {
    const auto gems = gemEntries();
    ui.get<Node>("noneTTF").setVisible(gems.empty());
    list.show(gems, Reload::keepPlace);
  }
  Rows<GearCard> list = rows<GearCard>("listNod");
};

const RegisterScreen<StoneBeibaoItem> registered;

}  // namespace
