#include "StoneComposeSelect.h"

#include "GearCard.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear_slots.h"
#include "item.pb.h"
#include "material.h"

namespace {

constexpr size_t kForOne = 4;  // so many of a kind make a better one

class StoneComposeSelectScreen final : public BasePanel, public StoneComposeSelect {
 public:
  using StoneComposeSelect::key;
  explicit StoneComposeSelectScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    list.each() = [this](GearCard& card, int) { card.act("选择", [this, entry = card.entry] { select(entry); }); };
    keep(dataCenter().equipBagChanged.connect([this] { refresh(Reload::keepPlace); }));
    keep(dataCenter().itemBagChanged.connect([this] { refresh(Reload::keepPlace); }));
  }

  void forComposing(Done then) override {
    done = std::move(then);
    holder.reset();
    refresh(Reload::top);
  }

  void forSocket(const std::shared_ptr<EquipItem>& piece) override {
    holder = piece;
    refresh(Reload::top);
  }

 private:
  void refresh(Reload how) {
    const auto gems = gemEntries(holder ? rowOf(*holder).num("type") : 0, !holder);
    ui.get<Node>("noneTTF").setVisible(gems.empty());
    list.show(gems, how);
  }

  void select(const GearEntry& entry) {
    if (holder) return confirm("确定将宝石镶嵌于该装备吗?", [this, uid = entry.piece->equipuid()] { inlay(uid); });
    std::vector<GemMaterial> chosen;
    if (entry.item) {
      chosen.assign(std::min(size_t(entry.item->itemnum()), kForOne), {entry.item->itemid(), entry.item->itemuid()});
    } else {
      const int id = entry.piece->equipid();
      if (!config().stoneComposeConfig()[id].num("toStone")) return createAutoCloseAlert("该宝石已是最高级无法合成!");
      for (const auto& piece : materials(id))
        if (chosen.size() < kForOne) chosen.push_back({id, piece->equipuid()});
    }
    close();
    done(chosen);
  }

  void inlay(const std::string& gem) {
    StoneToEquipRequestMessage request;
    request.set_equipuid(holder->equipuid());
    request.set_stoneuid(gem);
    close();
    client().send(request);
  }

  std::shared_ptr<EquipItem> holder;  // none: for composing
  Done done = [](const std::vector<GemMaterial>&) {};
  Rows<GearCard> list = rows<GearCard>("listNod");
};

const RegisterScreen<StoneComposeSelectScreen> registered;

}  // namespace
