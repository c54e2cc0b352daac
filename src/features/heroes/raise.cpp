#include "raise.h"

#include "CardLevelUpPanel.h"
#include "CardTalentPanel.h"
#include "ShengPinPanel.h"
#include "game_ui.h"
#include "fragments.h"
#include "page.h"
#include "zhenrong.pb.h"

namespace {

template <class Page> Page* openSmall() {  // above the screen that asks
  Screen& page = gameUI().openOrGet(Page::key);
  dynamic_cast<BaseItem&>(page).setHeadType(kType_Small);
  return dynamic_cast<Page*>(&page);
}

}  // namespace

void openLevelUp(const std::shared_ptr<OneCardItem>& card) {
  if (card) gameUI().openOrGet<CardLevelUpPanel>().show(card);
}

void openRise(const std::shared_ptr<OneCardItem>& card) {
  if (!card) return;
  if (card->stage() >= kHighestStage) return createAutoCloseAlert("卡牌已进化到顶级，不可继续进化!");
  if (auto* page = openSmall<ShengPinPanel>()) page->show(card);
}

void openTalents(const std::shared_ptr<OneCardItem>& card, Talents what) {
  if (!card) return;
  if (auto* page = openSmall<CardTalentPanel>()) page->show(card, what);
}
