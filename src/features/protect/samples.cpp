#include "samples.h"

#include "ProtectPrincessDialog.h"
#include "fight_keys.h"
#include "keys.h"
#include "protect.pb.h"
#include "result.h"

namespace {

const Sample chest(kCCB_ProtectPrincessDialog, [] {
  ProtectDrawAwardResultMessage chest;
  chest.set_coin(936000);
  chest.set_protectcoin(1240);
  auto& award = *chest.add_awards();
  award.set_itemid(10300005);
  award.set_itemnum(3);
  gameUI().add<ProtectPrincessDialog>().setData(chest);
});
const Sample result(kCCB_ProtectResultPanel, [] {
  dynamic_cast<FightResult&>(gameUI().add(kCCB_ProtectResultPanel)).setData({.ownAlive = true});
});

}  // namespace
