#include "SelectequipPanel.h"

#include "common.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "EquipInfoPanel.h"
#include "gains.h"
#include "gear_slots.h"
#include "PeopleInfoPanel.h"
#include "rules.h"
#include "ThingCell.h"
#include "zhenrong.pb.h"

namespace {

constexpr int kBadges = 5;
using Equip = std::shared_ptr<EquipItem>;

bool isMadeFor(const EquipItem& piece, int cardId) {
  for (const Row hero : config().equipJibanConfig()[piece.equipid()].rows("jibanCardID"))
    if (hero.num() == cardId) return true;
  return false;
}

// The gear that fits the place. First comes what was made for this hero, the weakest first; then the rest, the
// strongest first.
Records<EquipItem> candidates(const SlotChoice& choice) {
  const std::string& hero = choice.hero->carduid();
  std::set<int> taken;  // nobody may wear a second one of these
  for (auto& piece : dataCenter().beibaoData()) {
    const bool others =
        piece->onwhichcard() == hero && (!choice.replaces || piece->equipuid() != choice.replaces->equipuid());
    if (others || (!piece->onwhichcard().empty() && rowOf(*piece).num("onlyOne") == 1)) taken.insert(piece->equipid());
  }
  Records<EquipItem> fitting;
  for (auto& piece : dataCenter().beibaoData()) {
    const Row row = rowOf(*piece);
    if (!row || row.num("type") != choice.type || !piece->onwhichcard().empty() || taken.contains(piece->equipid()))
      continue;
    if (choice.replaces && piece->equipuid() == choice.replaces->equipuid()) continue;
    if (!isSameCard(piece->bindcarduid(), hero)) continue;
    if (choice.type == kFashion &&
        config().equipShizhuangConfig()[piece->equipid()].num("cardId") != choice.hero->cardid())
      continue;
    fitting.push_back(piece);
  }
  std::ranges::stable_sort(fitting, std::greater<>(),
                           [](auto& piece) { return std::pair(piece->level(), rowOf(*piece).num("colorID")); });
  const auto rest =
      std::ranges::stable_partition(fitting, [&](auto& piece) { return isMadeFor(*piece, choice.hero->cardid()); });
  std::reverse(fitting.begin(), rest.begin());
  return fitting;
}

struct PickCell : ThingCell {
  using ThingCell::ThingCell;
  void show(const Equip& piece) {
    showGear(*piece);
    badge(rowOf(*piece).num("type"), kBadges);
    onIcon([piece] { gameUI().openOrGet<EquipInfoPanel>().show({.piece = piece, .readOnly = true}); });
  }
};

class SelectequipPanelScreen final : public BasePanel, public SelectequipPanel {
 public:
  using SelectequipPanel::key;
  explicit SelectequipPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    list.each() = [this](PickCell& cell, int i) {
      const Equip piece = shown_[size_t(i)];
      cell.valueTTF.setColor(styleColor(isWeaker(*piece) ? "dark-red" : "dark-green"));
      cell.act("装备", [this, piece] { choose(piece); });
    };
    keep(dataCenter().equipBagChanged.connect([this] {
      if (choice_.hero) fill(Reload::keepPlace);
    }));
  }

  void show(const SlotChoice& choice) override {
    choice_ = choice;
    dataCenter().beibaoData().loaded ? fill(Reload::top) : void(client().send(EquipBagQueryRequestMessage()));
  }

 private:
  void fill(Reload how) {
    shown_ = candidates(choice_);
    if (!shown_.empty()) return list.show(shown_, how);
    const bool crystal = choice_.type == kCrystal;
    choice_ = {};
    close();
    ::say(crystal ? "背包里没有可穿的装备\n,我的城堡中炼化可以生成!" : "背包里没有可穿的装备!");
  }

  // Whether the piece is weaker than the one that the hero wears there.
  bool isWeaker(const EquipItem& piece) const {
    if (!choice_.replaces) return false;
    const Gain now = mainGain(rowOf(*choice_.replaces), choice_.replaces->level()),
               then = mainGain(rowOf(piece), piece.level());
    return then.attribute == now.attribute && then.value < now.value;
  }

  void choose(const Equip& piece) {
    if (piece->bindcarduid().empty() && binds(rowOf(*piece)))
      confirm("紫色装备和晶石穿上后即和英雄绑定！解绑需要解绑卡，确认穿戴该装备？", [this, piece] { wear(piece); });
    else wear(piece);
  }

  void wear(const Equip& piece) {
    const SlotChoice choice = std::exchange(choice_, {});
    close();
    auto* page = choice.slot == kFashionSlot ? gameUI().get<PeopleInfoPanel>() : nullptr;
    if (page) page->followFashion(piece->equipid());
    scheduler().after(0.05, [choice, piece] {
      if (choice.replaces && !choice.replaces->equipuid().empty()) putOff(*choice.replaces);
      putOn(choice.hero->carduid(), *piece, choice.slot);
    });
  }

  SlotChoice choice_;
  Records<EquipItem> shown_;
  Rows<PickCell> list = rows<PickCell>("listNod", {.gap = 4});
};

const RegisterScreen<SelectequipPanelScreen> registered;

}  // namespace
