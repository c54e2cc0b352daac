#include "samples.h"

#include "battle_handler.h"
#include "data_center.h"
#include "fight.pb.h"
#include "fight_keys.h"
#include "zhenrong.pb.h"

namespace {

void showDamage() {
  auto fight = std::make_shared<FightRecordResult>();
  const auto& heroes = dataCenter().cardBagData();
  for (int place = 1; place <= 6; ++place) {
    for (bool own : {true, false}) {
      auto& card = own ? *fight->add_selfcardinfo() : *fight->add_othercardinfo();
      card.set_cardid(heroes[size_t(own ? place : place + 20)]->cardid());
      card.set_pos(own ? place : -place);
      auto& damage = own ? *fight->add_selfdpsrecord() : *fight->add_otherdpsrecord();
      damage.set_cardpos(card.pos());
      damage.set_totalhurt(1'284'000 / place / place);
    }
  }
  battleHandler().last = std::make_shared<Fight>(Fight{{}, {fight}});
  gameUI().add(kCCB_SettlementPanel);
}

const Sample damage{kCCB_SettlementPanel, showDamage};

}  // namespace
