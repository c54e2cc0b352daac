/*
 * Lists the things in the player's bag and draws the list again when the bag changes. The server
 * is asked only if the bag has not been loaded yet; otherwise the page shows what the data center
 * holds.
 */
#include "equip.pb.h"
#include "item.pb.h"
#include "page.h"
#include "tabs.h"

namespace legacy {
namespace {

struct ThingRow : Piece {
  static constexpr auto layout = "legacy/ThingRow";
  using Piece::Piece;
  void show(const std::shared_ptr<ItemInfo>& thing) {
    const Row row = config().wupingConfig()[thing->itemid()];
    Label& name = outlet("nameTTF");
    // showIcon() gives back the text for the name label, so one call fills both outlets.
    name.setText(showIcon(outlet("iconNod"), getLayerByItemID(thing->itemid(), {.kind = RectType::Fang})));
    showQuality(name, row.num("colorID"));
    ui.get<Label>("contentTTF").setText(row.text("desc"));
    ui.get<Label>("numTTF").setText(thing->itemnum());
  }
};

// The player's things as they came. Nothing was ever on the second tab.
class Page final : public BaseItem {
 public:
  static constexpr Key key = "BaoguoItem";
  static constexpr auto layout = "legacy/BaoguoItem";
  explicit Page(Layout& layout) : BaseItem(layout) {
    button("fanhuiMBn", [this] { onShouye(); });
    keep(dataCenter().itemBagChanged.connect([this] { show(Reload::keepPlace); }));
    if (!dataCenter().baoguoData().loaded) client().send(ItemBagQueryRequestMessage());
    tabs_.select(0);
  }

 private:
  // Tab 0 shows the bag, tab 1 an empty list. A change of the bag keeps the scrolled place, a
  // change of tab goes back to the top.
  void show(Reload how) { list_.show(tabs_.selected() ? Records<ItemInfo>() : dataCenter().baoguoData(), how); }

  Rows<ThingRow> list_ = rows<ThingRow>("listNod", {.gap = 4});
  Tabs tabs_{*this, {"tab1MBn", "tab2MBn"}, [this](int) { show(Reload::top); }};
};

const RegisterScreen<Page> registered;

}  // namespace
}  // namespace legacy
