// Keeps the bags of gear, its fragments and things as the server changes them, and tells what has come of a request. A
// changed piece of gear moves to the end.
#include "alerts.h"
#include "clr.h"
#include "data_center.h"
#include "draws/arrival.h"
#include "draws/presents.h"
#include "equip.pb.h"
#include "huodong.pb.h"
#include "item.pb.h"
#include "popups.h"
#include "shop/ShopClr.h"

namespace {

// Replaces all gear by what the server has sent. Pieces that were there before keep their records, because open screens
// hold them.
void renewGear(const EquipBagQueryResultMessage& told) {
  auto& bag = dataCenter().beibaoData();
  std::map<std::string, std::shared_ptr<EquipItem>> held;
  for (auto& piece : bag) held[piece->equipuid()] = piece;
  bag = told.equips();
  for (auto& piece : bag)
    if (const auto same = std::exchange(held[piece->equipuid()], nullptr)) {
      *same = *piece;
      piece = same;
    }
}

template <class M> void showAll(const M& got) {
  gameUI().openOrGet<UseAllGoldBoxAndTreasurePanel>().show(asTheyCame(awardViews(got.items())));
}

struct BagClr : Clr {
  BagClr() {
    store<ItemBagQueryResultMessage>([](auto& bag) {
      dataCenter().setBaoguoData(bag.items());
      dataCenter().itemBagChanged();
    });
    store<EquipBagQueryResultMessage>([](auto& bag) {
      renewGear(bag);
      dataCenter().equipBagChanged();
    });
    store<EquipSuipianBagQueryResultMessage>([](auto& bag) {
      dataCenter().setSuipianData(bag.suipians());
      dataCenter().suipianBagChanged();
    });
    store<EquipBagFlushMessage>([](auto& push) {
      dataCenter().beibaoData().apply(BagChange(push.mod()), push.equip(), Replace::atEnd);
      dataCenter().equipBagChanged();
    });
    store<EquipSuipianBagFlushResultMessage>([](auto& push) {
      dataCenter().suipianData().apply(BagChange(push.mod()), push.equipsuipian(), Replace::atEnd);
      dataCenter().suipianBagChanged();
    });
    store<ItemBagFlushMessage>([](auto& push) {
      dataCenter().baoguoData().apply(BagChange(push.mod()), push.item());
      dataCenter().itemBagChanged();
    });
    keep(room<ShopClr>().entered.connect(offerPurses));
    on<StoneToEquipResultMessage>([] { createAutoCloseAlert("镶嵌成功!"); });
    on<UseChoiceBoxResultMessage>([](auto& got) {
      gameUI().remove(kCCB_ChoiceBoxPanel);
      const auto award = AwardView::of(got);
      if (isHero(award.id)) showArrival(award);
      else showGiven({award});
    });
    on<UseAllTreasureResultMessage>([](auto& got) { showAll(got); });
    on<AllGoldBoxOpenResultMessage>([](auto& got) { showAll(got); });
  }
};

const RegisterClr<BagClr> registered;

}  // namespace
