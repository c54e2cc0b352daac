#include "event_panels.h"

#include "action.h"
#include "config.h"
#include "draws/arrival.h"
#include "draws/DrawsClr.h"
#include "popups.h"
#include "EventsClr.h"
#include "help_panels.h"
#include "icons.h"
#include "item_detail.h"
#include "rules.h"

namespace {

void pop(Piece& page, const char* name, std::function<void()> fn) {
  onPop(page.outlet(name), page.whileAlive(std::move(fn)));
}

}  // namespace

HuntPanel::HuntPanel(Piece& page) : page_(page) {
  pop(page, "huntOneMBn", [this] { room<EventsClr>().draw(id_ == kEventDig ? Hunt::digOnce : Hunt::fishOnce); });
  pop(page, "huntFiveMBn", [this] { room<EventsClr>().draw(id_ == kEventDig ? Hunt::digFive : Hunt::fishFive); });
  pop(page, "chakanMBn", [this] {
    const FairEvent* event = room<EventsClr>().events().find(id_);
    if (!event || event->tasks.empty()) return;
    gameUI().openOrGet<AwardItemPreviewPanel>().show(awardViews(event->tasks[0].row.rows("awards")));
  });
  page.ui.get<Node>("huntRaysSpr").run(act::forever(act::rotateBy(12, 360)));
  page.ui.run("dustTL");
  page.effect("cj_haidi", page.outlet("fishNod"), {150, 430}, {.loop = true, .scale = 1.5f});
}

void HuntPanel::show(const FairEvent& event) {
  id_ = event.id;
  const bool dig = event.id == kEventDig;
  const int left = room<EventsClr>().events().freeDraws(event.id);
  const int times = config().choukaLimitConfig().num(dig ? "wabaoFreeTimes" : "fishFreeTimes");
  page_.ui.get<Node>("digNod").setVisible(dig);
  page_.ui.get<Node>("fishNod").setVisible(!dig);
  page_.ui.get<Label>("huntOneTTF").setText(dig ? left > 0 ? "免费挖" : "挖一次" : left > 0 ? "免费钓" : "钓一次");
  page_.ui.get<Label>("huntFiveTTF").setText(dig ? "挖五次" : "钓五次");
  page_.ui.get<Node>("costNod").setVisible(left <= 0);
  page_.ui.get<Label>("freeTTF").setText(left > 0 ? fmt::format("({}/{})", left, times) : "");
  page_.ui.get<Label>("costTTF").setText(priceOf(dig ? Hunt::digOnce : Hunt::fishOnce));
  page_.ui.get<Label>("costFiveTTF").setText(priceOf(dig ? Hunt::digFive : Hunt::fishFive));
}

BoxPanel::BoxPanel(Piece& page) : page_(page) {
  page.button("openBoxMBn", [this] {
    rememberHeroes();
    GoldBoxOpenRequestMessage open;
    open.set_type(type_);
    client().send(open);
  });
  page.button("buyBoxMBn", [this] {
    gameUI().follow<GoldBoxBuyPanel>(page_, [type = type_](auto& dialog) {
      if (!room<EventsClr>().events().find(type == kFashionBoxType ? kEventFashionBox : kEventGoldBox)) return false;
      dialog.show(type);
      return true;
    });
  });
  pop(page, "boxShowMBn", [this] { gameUI().openOrGet<GoldBoxShowPanel>().show(type_); });
  pop(page, "boxHelpMBn", [this] { showRules(type_ == kFashionBoxType ? "fashionbox" : "goldbox"); });
  page.button("boxAwardMBn", [this] { takePresent(); });
}

void BoxPanel::show(const FairEvent& event) {
  type_ = event.id == kEventFashionBox ? kFashionBoxType : kGoldBoxType;
  const auto& boxes = room<EventsClr>().boxes(type_);
  opened_ = boxes.opened;
  target_ = boxes.target;
  page_.ui.get<Sprite>("boxSpr").setFrame(type_ == kFashionBoxType ? "chest_violet.png" : "chest_gold.png");
  page_.ui.get<Label>("boxCountTTF").setText(fmt::format("×{}", ownedItems(boxOf(type_))));

  const auto target = std::ranges::find(event.tasks, target_, &EventTask::limit);
  page_.ui.get<Node>("targetNod").setVisible(target != event.tasks.end());
  if (target == event.tasks.end()) return;  // all of them are taken
  page_.ui.get<Label>("targetTTF").setText(fmt::format("{}/{}", opened_, target_));
  const auto awards = awardViews(target->row.rows("awards"));
  if (!awards.empty()) {
    const auto icon =
        getLayerByItemID(awards[0].id, {.quality = awards[0].color, .count = awards[0].num, .kind = RectType::Fang});
    page_.ui.get<Label>("targetNameTTF").setText(showIcon(page_.ui.get<Node>("targetIconNod"), icon, 0.7f));
    addClickEventForIcon(*icon.node, {.id = awards[0].id, .quality = awards[0].color});
  }
  page_.ui.get<Node>("boxAwardMBn").setVisible(opened_ >= target_);
  page_.ui.get<Node>("boxlingquSpr").setVisible(opened_ < target_);
}

void BoxPanel::takePresent() {
  if (!room<EventsClr>().boxes(type_).presentWaits()) return;
  rememberHeroes();
  GoldBoxChengjiuDrawRequestMessage take;
  take.set_type(type_);
  client().send(take);
}
