#include "ProtectClr.h"

#include "ProtectPrincessDialog.h"
#include "arena/PvpPreFightPanel.h"
#include "battle_handler.h"
#include "data_center.h"
#include "lineup/LineupPanel.h"
#include "protect.pb.h"
#include "result.h"
#include "stages/keys.h"
#include "stages/sweep.h"
#include "ways.h"

ProtectClr::ProtectClr() {
  keep(dataCenter().playerChanged.connect([this] {
    siege_ = nullptr;
    hired_ = nullptr;
  }));
  store<ProtectQueryResultMessage>([this](std::shared_ptr<ProtectQueryResultMessage> now) {
    siege_ = std::move(now);
    hired_ = std::make_shared<Mercenary>(Mercenary::of(siege_->gyjinfo()));
  });
  on<ProtectQueryResultMessage>([] { returnToHub(kCCB_ProtectPrincessPanel); });
  on<ProtectCheckEnemyResultMessage>([this](auto& enemy) { meet(enemy); });
  on<ProtectDrawAwardResultMessage>([](auto& chest) { gameUI().openOrGet<ProtectPrincessDialog>().setData(chest); });
  on<ProtectUseResultMessage>([] { client().send(ProtectQueryRequestMessage()); });
  on<ProtectSweepResultMessage>([](auto& swept) {
    gameUI().openOrGet<SaodangPanel>().setData(roundsOf(swept));
    whenClosed(*gameUI().get(kCCB_SaodangPanel), [] {
      if (auto* road = gameUI().get<ProtectPrincessPanel>()) road->shouWinAnim();
    });
  });
}

void ProtectClr::meet(const ProtectCheckEnemyResultMessage& enemy) {
  gameUI().openOrGet<PvpPreFightPanel>().show({.captain = {.name = enemy.enemyname(),
                                                           .guild = enemy.gonghuiname(),
                                                           .level = enemy.enemylevel(),
                                                           .power = enemy.fightdata(),
                                                           .head = enemy.headcardid(),
                                                           .heroes = Opponent::crew(enemy.enemys())},
                                               .fight = [this, wave = enemy.gate()] { fight(wave); },
                                               .lineup = kCardPos_PP_GJ,
                                               .states = crew(),
                                               .mercenary = hired_});
}

// The health that the siege has left the player's heroes.
std::vector<HeroState> ProtectClr::crew() const {
  std::vector<HeroState> states;
  if (siege_)
    for (auto& one : siege_->selfcardrecord())
      states.push_back({.cardUID = one.carduid(), .health = HealthView::of(one)});
  return states;
}

void ProtectClr::fight(int wave) {
  if (!siege_) return;
  const auto start = [wave, noResets = !siege_->remainresetcount()] {
    ProtectStartFightRequestMessage fight;
    fight.set_gate(wave);
    battleHandler().begin({.mode = kBattle_PP, .stage = wave, .maySkip = noResets}, fight);
  };
  gameUI().openOrGet<LineupPanel>().show(
      {.type = kCardPos_PP_GJ, .fight = start, .states = crew(), .mercenary = hired_});
}

const RegisterClr<ProtectClr> registered;
const RegisterWay way{kCCB_ProtectPrincessPanel, asks<ProtectQueryRequestMessage>, systemLevel};
