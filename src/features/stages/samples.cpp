#include "samples.h"

#include "battle_handler.h"
#include "fb.pb.h"

namespace {

void showResult() {
  auto result = std::make_shared<FBOverResultMessage>();
  result->set_success(true);
  result->set_awardcoin(12800);
  result->set_awardexp(240);
  result->mutable_fbitem()->set_star(3);
  for (int id : {10300004, 10110041, 10500051}) {
    auto& item = *result->add_items();
    item.set_itemid(id);
    item.set_itemnum(id == 10300004 ? 20 : 1);
  }
  dynamic_cast<FightResult&>(gameUI().add(kCCB_ResultPanel)).setData({result});
}

const Sample result{kCCB_ResultPanel, showResult};

}  // namespace
