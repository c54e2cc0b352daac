#include "growth.h"

#include "ChibangEffectPanel.h"
#include "PeopleInfoPanel.h"
#include "offers.h"
#include "StoneComposeSelect.h"
#include "clr.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear_slots.h"
#include "grow_dialogs.h"
#include "keys.h"

namespace {

constexpr int kFullyGrown = 5;  // a pet's quality

int typeOf(const EquipItem& piece) { return rowOf(piece).num("type"); }

void open(Key dialog, const std::shared_ptr<EquipItem>& piece) {
  dynamic_cast<GrowDialog&>(gameUI().openOrGet(dialog)).show(piece);
}

void burst(int equipId, const std::string& uid) {
  gameUI().openOrGet<ChibangEffectPanel>(kUIDepth_high).show(equipId, uid);
}

// Answers that show what they made, whatever is open.
struct GrowthClr : Clr {
  GrowthClr() {
    on<EquipChibangBuildResultMessage>([](auto& wings) { burst(wings.chibangid(), wings.carduid()); });
    on<EquipSparComposeResultMessage>([](auto& crystal) { burst(crystal.equipid(), crystal.sparuid()); });
    on<EquipSparResetResultMessage>([](auto& crystal) { burst(crystal.equipid(), crystal.sparuid()); });
    on<PetAdvancedResultMessage>([this](auto& pet) {
      gameUI().remove(kCCB_PetColorUpPanel);
      // The bag is told only after this answer.
      after(.1, [uid = pet.equipuid()] {
        if (auto* details = showMade(dataCenter().beibaoData().find(uid))) details->showAction();
      });
    });
  }
};

const RegisterClr<GrowthClr> registered;

}  // namespace

void strengthen(const std::shared_ptr<EquipItem>& piece) {
  switch (typeOf(*piece)) {
    case kWings:
    case kPet: return open(kCCB_BeishiQhPanel, piece);
    case kFashion: return open(kCCB_EquipFashionQh, piece);
    default: return open(kCCB_ZbsjPanel, piece);
  }
}

bool advance(const std::shared_ptr<EquipItem>& piece) {
  if (typeOf(*piece) == kPet) {
    if (rowOf(*piece).num("colorID") >= kFullyGrown) {
      createAutoCloseAlert("该宠物已经进阶到顶级！");
      return false;
    }
    open(kCCB_PetColorUpPanel, piece);
    return true;
  }
  if (!nextColour(piece->equipid(), piece->color())) {
    createAutoCloseAlert("该翅膀已经进阶到顶级！");
    return false;
  }
  open(kCCB_BeishiColorUpPanel, piece);
  return true;
}

EquipInfoPanel* showMade(const std::shared_ptr<EquipItem>& piece) {
  if (!piece || gameUI().get(kCCB_EquipInfoPanel)) return nullptr;
  const auto* page = gameUI().get<PeopleInfoPanel>();
  const auto hero = page ? dataCenter().cardBagData().find(piece->onwhichcard()) : nullptr;
  auto& details = gameUI().add<EquipInfoPanel>(kUIDepth_low);
  details.show({.piece = piece, .hero = hero, .slot = hero ? page->slot() : 0});
  return &details;
}

void chooseGem(const std::shared_ptr<EquipItem>& piece) { gameUI().openOrGet<StoneComposeSelect>().forSocket(piece); }

void recast(Piece& screen, const EquipItem& crystal) {
  const int price = config().table("sparComposeConfig")[rowOf(crystal).num("colorID")].num("rebuildCost");
  const auto question = fmt::format("重铸随机生成同种颜色晶石（本种晶石除外），需要消耗钻石{}， 是否继续？？", price);
  screen.confirm(question, [uid = crystal.equipuid(), price] {
    if (dataCenter().diamond() < price) return createAutoCloseAlert("钻石不足!");
    client().send(aboutGear<EquipSparResetRequestMessage>(uid));
    reportPurchase("晶石 重铸", price);
  });
}
