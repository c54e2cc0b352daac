/*
 * Registers samples that open this feature's screens with made-up data. Those about a hero first
 * call hero(), which writes fixed values into the data center's own records and returns the card,
 * so the screens find the same hero there.
 */
#include "samples.h"

#include "CaptainAwakenItem.h"
#include "heroes/CardLevelUpPanel.h"
#include "StageUpPanel.h"
#include "config.h"
#include "data_center.h"
#include "keys.h"
#include "heroes/raise.h"
#include "zhenrong.pb.h"

namespace {

using Fragments = google::protobuf::RepeatedPtrField<OneCardSuipianItem>;

// One of the player's heroes as pictures want him.
std::shared_ptr<OneCardItem> hero(int color, int stage) {
  // The fragments go into the data center too, because the forecast looks them up there and not on
  // the card.
  Fragments fragments;
  auto& heap = *fragments.Add();
  heap.set_cardsuipianid(10500005);
  heap.set_number(136);
  dataCenter().setCardDebrisData(fragments);
  auto card = dataCenter().cardBagData().find(10000005);
  card->set_cardname("贝尔南");
  card->set_cardlevel(30);
  card->set_exp(640);
  card->set_colorid(color);
  card->set_stage(stage);
  auto& now = *card->mutable_fightdatainfo();
  now.set_hplimit(14260);
  now.set_gongjili(1735);
  now.set_fangyu(248);
  now.set_speed(118);
  // These stay below the shown values, leaving a bonus of 14260 - 11500 = 2760 health and 1735 -
  // 1190 = 545 attack for the forecast to carry over.
  card->set_cleanhp(11500);
  card->set_cleangongji(1190);
  return card;
}

const Sample feeding{kCCB_CardLevelUpPanel, [] { openLevelUp(hero(4, 4)); }};
const Sample rising{kCCB_ShengPinPanel, [] { openRise(hero(4, 4)); }};
const Sample risen(kCCB_StageUpPanel, [] {
  // The old values repeat what hero() sets, so they must change together with it. The new ones
  // come from riseOf().
  gameUI().add<StageUpPanel>().show({10000005, 30, 248, 118, 14260, 1735, 4, riseOf(*hero(4, 4))});
});
const Sample talents(kCCB_CardTalentPanel, [] {
  auto card = hero(4, 4);
  card->set_talenta(11200009);
  openTalents(card);
});

const Sample captain(kCCB_CaptainAwakenItem, [] {
  auto& screen = gameUI().add<CaptainAwakenItem>();
  screen.show("");
  for (const Row skill : config().table("captainSkill")) screen.choose(skill);
});
const Sample skills{kCCB_ChoiceSkillDetailsPanel, [] { gameUI().add<ChoiceSkillDetailsPanel>().show(kActiveSkill); }};

}  // namespace
