// The stages' line-up as a page: one hero at a time with his numbers and gear, or the board.
#include "ChangeShapePanel.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "game_ui.h"
#include "gear/EquipInfoPanel.h"
#include "gear/SelectequipPanel.h"
#include "gear/gear_slots.h"
#include "gear/PeopleInfoPanel.h"
#include "icons.h"
#include "lineup_board.h"
#include "log.h"
#include "page.h"
#include "rules.h"
#include "zhenrong.pb.h"

namespace legacy {
namespace {

// Slots count from 1 to this, as the outlets equip1MBn to equip5MBn do, and the last of them may
// be the one for the back piece.
constexpr int kSlots = 5;

class Page final : public BaseItem {
 public:
  static constexpr Key key = "ZhenrongItem";
  static constexpr auto layout = "legacy/ZhenrongItem";
  explicit Page(Layout& layout) : BaseItem(layout) {
    button("fanhuiMBn", [this] { onShouye(); });
    button("zhenrongMBn", [this] { showBoard(!ui.get<Node>("zhenrongLyr").visible()); });
    button("genghuanMBn", [] { openSwapList(); });
    button("peoMBn", [this] {
      // Reads info_ at the tap, so it opens for whichever hero is shown then, and does nothing
      // while there is none.
      if (info_) gameUI().openOrGet<PeopleInfoPanel>().show({.card = info_});
    });
    // A change of heroes rebuilds heads, board and details, while a change of gear redraws just
    // the slots and leaves the chosen hero alone.
    keep(dataCenter().cardBagChanged.connect([this](auto&) { setData(); }));
    keep(dataCenter().equipBagChanged.connect([this] { showGear(); }));
    on<ZhenrongInnerChangeResultMessage>([] { print("位置交换成功"); });
    showBoard(false);
    if (!cardBagLoaded()) client().send(EquipBagQueryRequestMessage());
    setData();
  }

 private:
  static void openSwapList() { gameUI().openOrGet<GenghuanPanel>().setType(kCardPos_FB_GJ); }

  // The board and the details share the page, so one is hidden whenever the other shows.
  void showBoard(bool on) {
    ui.get<Node>("zhenrongLyr").setVisible(on);
    ui.get<Node>("infoNod").setVisible(!on);
  }

  // Reloads the line-up and keeps the chosen place where it can. If place 4 was shown and three
  // heroes are left, min(4, 2) selects the last one; with none left it selects 0, which select()
  // takes as no hero.
  void setData() {
    cards_ = heroesInLineup(kCardPos_FB_GJ);
    for (size_t i = 0; i < 6; ++i) {
      Node& head = ui.get<Node>(fmt::format("peo{}Nod", i + 1));
      showIcon(head, getHeadIconById(i < cards_.size() ? CardView::of(*cards_[i]) : CardView{}));
      // The size is checked at the tap, not when the handler is set: a head with a hero selects
      // him, an empty one opens the list to put one in.
      onTap(head, [this, i] { i < cards_.size() ? select(i) : openSwapList(); });
    }
    board_.show(kCardPos_FB_GJ);
    select(std::min(showIndex_, cards_.empty() ? 0 : cards_.size() - 1));
  }

  // Takes an index past the end as well: info_ becomes null, and the page is filled with blanks
  // instead of keeping the numbers of the hero before.
  void select(size_t index) {
    showIndex_ = index;
    info_ = index < cards_.size() ? cards_[index] : nullptr;
    figure_ = info_ ? HeroFigure::on(ui.get<Node>("figureNod"), CardView::of(*info_)) : nullptr;
    // With no hero the texts are read from an empty record, so the labels below need no null check
    // of their own.
    const OneCardItem none, &card = info_ ? *info_ : none;
    const auto& fight = card.fightdatainfo();
    const Row skills = config().table("clientSkillInfoShowConfig")[1];
    const std::pair<const char*, std::string> texts[] = {
        {"heroTTF", card.cardname()},
        {"raceTTF", card.racename()},
        {"hpTTF", std::to_string(fight.hplimit())},
        {"gongjiTTF", std::to_string(fight.gongjili())},
        {"fangyuTTF", std::to_string(fight.fangyu())},
        {"speedTTF", std::to_string(fight.speed())},
        {"nuqiTTF", std::to_string(fight.angerlimit())},
        {"zizhiTTF", info_ ? fmt::format("{:.0f}", getGraceValue(card, Grace::current)) : "0"},
        {"zhudongTTF", info_ ? skills.text("zhudongSkillName") : ""},
        {"beidongTTF", info_ ? skills.text("beidongSkillName") : ""}};
    for (auto& [outlet, text] : texts) ui.get<Label>(outlet).setText(text);
    showStar(ui, "xing", card.colorid());
    // Draws the gear already held before the server is asked for what this hero wears, so the
    // slots don't show the previous hero's meanwhile.
    showGear();
    if (!info_) return;
    EquipONQueryRequestMessage worn;
    worn.set_carduid(card.carduid());
    client().send(worn);
  }

  void showGear() {
    const Row hero = info_ ? config().cardinfo()[info_->cardid()] : Row();
    for (int slot = 1; slot <= kSlots; ++slot) {
      // The slots up to equipNum are for weapons. With equipNum 2 and hasBeishi 1, slots 1 and 2
      // are weapons, 3 and 4 plain gear and 5 the back piece. The caption tests weapon before
      // back, so equipNum 5 would make slot 5 a weapon too.
      const bool weapon = slot <= hero.num("equipNum"), back = slot == kSlots && hero.num("hasBeishi") == 1;
      const auto piece = info_ ? gearIn(info_->carduid(), slot) : nullptr;
      // The handler keeps the piece found now, so a change of gear must come through here again
      // before a tap opens the right panel.
      Button& place = button(fmt::format("equip{}MBn", slot), [this, slot, piece] { openSlot(slot, piece); });
      place.setCaption(piece    ? config().equipConfig()[piece->equipid()].text("equipName")
                       : weapon ? "武器"
                       : back   ? "背饰"
                                : "装备");
    }
  }

  void openSlot(int slot, const std::shared_ptr<EquipItem>& piece) {
    if (!info_) return;
    if (piece) gameUI().openOrGet<EquipInfoPanel>().show({.piece = piece, .hero = info_, .slot = slot});
    else
      gameUI().openOrGet<SelectequipPanel>().show(
          {.hero = info_, .type = slotType(info_->cardid(), slot), .slot = slot});
  }

  void touchBegan(Point p) override { board_.touchBegan(p); }
  void touchMoved(Point p) override { board_.touchMoved(p); }
  void touchEnd(Point p) override { board_.touchEnd(p); }

  Records<OneCardItem> cards_;
  Hero info_;  // whose details show
  size_t showIndex_ = 0;
  std::shared_ptr<HeroFigure> figure_;
  LineupBoard board_{*this};
};

const RegisterScreen<Page> registered;

}  // namespace
}  // namespace legacy
