/*
 * Shows a piece of gear with its price and the gains of its next level, and sends the request to
 * strengthen it. setData() weighs level and gold, setQHSData() then the stones, and the buttons
 * send only if all three suffice. When the gear bag changes, the piece is found again by its UID
 * and redrawn.
 */
#include "ZbsjItem.h"

#include "equip.pb.h"
#include "gear/gains.h"
#include "gear/gear_sheet.h"
#include "gear/gear_slots.h"
#include "gear/grow_dialogs.h"
#include "gear/growth.h"
#include "page.h"
#include "ways.h"

namespace legacy {
namespace {

constexpr int kStone = 10300001;

class Page final : public BaseItem, public ZbsjItem {
 public:
  using ZbsjItem::key;
  static constexpr auto layout = "legacy/ZbsjItem";
  explicit Page(Layout& layout) : BaseItem(layout) {
    button("fanhuiMBn", [this] {
      if (from_ == From::lineup) gameUI().openOrGet("ZhenrongItem");
      else goTo("BeibaoItem");
    });
    for (auto* name : {"qianghuaMBn", "autoMBn"})
      button(name, [this] {
        // Both buttons send the same request. can_ stays false until setData() has run, so piece_
        // is set here.
        if (can_) client().send(aboutGear<EquipLevelUpRequestMessage>(piece_->equipuid()));
      });
    keep(dataCenter().equipBagChanged.connect([this] {
      for (auto& piece : dataCenter().beibaoData())
        if (piece_ && piece->equipuid() == piece_->equipuid()) return setData(piece, from_);
    }));
  }

  void setData(const std::shared_ptr<EquipItem>& piece, From from) override {
    piece_ = piece;
    from_ = from;
    const Row row = rowOf(*piece);
    // The price stands in the row of the level to be reached, the stones in that of the present
    // one: at level 9 they come from rows 10 and 9.
    const int level = piece->level(), price = config().equipLevelUpConfig()[level + 1].num("needCoin");
    showPiece(ui, *piece, kEmblem);
    ui.get<Label>("levelBTF").setText(fmt::format("{}/{}", level, dataCenter().level()));
    ui.get<Label>("coinTTF").setText(price);
    ui.get<Label>("descTTF").setText(row.text("equipDesc"));
    std::vector<GainLine> lines;
    const auto add = [&lines](const Gain& gain) { lines.push_back({fmt::format("[{}]", gain.name), gain.text()}); };
    // The main gain is that of the next level, not the present one.
    add(mainGain(row, level + 1));
    for (auto& gain : otherGains(row)) add(gain);
    gains_.show(lines);
    // A piece must be below the player's level: at 20 of 20 it can rise no further. Gold may just
    // equal the price.
    can_ = level < dataCenter().level() && dataCenter().gold() >= price;
    // Has to follow the line above, as it can only narrow can_; the other way round the stones
    // would be forgotten.
    setQHSData();
  }

 private:
  // Some levels take stones as well.
  void setQHSData() {
    const Row level = config().equipLevelUpConfig()[piece_->level()];
    // A row without the field needs 0 stones, which any stock meets.
    const int need = level.has("promoteNeedStone") ? level.num("promoteNeedStone") : 0, have = ownedItems(kStone);
    Label& stones = outlet("stoneTTF");
    stones.setText(fmt::format("{}/{}", need, have));
    stones.setColor(have < need ? styleColor("red") : textStyle("number").color);
    can_ &= have >= need;
  }

  std::shared_ptr<EquipItem> piece_;
  From from_ = From::bag;
  bool can_ = false;
  Rows<GainRow> gains_ = rows<GainRow>("gainsNod");
};

const RegisterScreen<Page> registered;

}  // namespace
}  // namespace legacy
