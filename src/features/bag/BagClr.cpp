// Keeps the bags of gear, its fragments and things as the server changes them, and tells what has come of a request. A
// changed piece of gear moves to the end.
#include "alerts.h"
#include "clr.h"
#include "data_center.h"
#include "equip.pb.h"
#include "item.pb.h"

namespace {

struct BagClr : Clr {
  BagClr() {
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
    on<StoneToEquipResultMessage>([] { createAutoCloseAlert("镶嵌成功!"); });
  }
};

const RegisterClr<BagClr> registered;

}  // namespace
