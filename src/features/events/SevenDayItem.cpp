// The first seven days: each brings tasks with presents, and the last a hero of one's choice.
#include "draws/presents.h"
#include "answered.h"
#include "clock.h"
#include "config.h"
#include "countdown.h"
#include "popups.h"
#include "EventTaskCell.h"
#include "keys.h"
#include "page.h"
#include "rows.h"
#include "seven_days.h"
#include "sound_handler.h"
#include "ways.h"

namespace {

RowState stateOf(SevenDayTask::Offer offer) {
  using enum SevenDayTask::Offer;
  return offer == take       ? RowState::take
         : offer == recharge ? RowState::go
         : offer == taken    ? RowState::done
                             : RowState::later;
}

TaskLine taskLine(const SevenDayTask& task) {
  const auto awards = awardViews(task.row.rows("awards"));
  return {.text = task.text,
          .awards = awards,
          .state = stateOf(task.offer),
          .missed = task.offer == SevenDayTask::Offer::missed,
          .act = [day = task.day, type = task.type, awards] {
            if (day == kSevenDays) gameUI().openOrGet<DrawSevenDayPanel>().show(day, type, awards);
            else claimSevenDay(day, type);
          }};
}

// A task. Now and then a light sparkles on it and on the last of its presents.
struct SevenDayCell : EventTaskCell {
  using EventTaskCell::EventTaskCell;
  void show(const SevenDayTask& task) {
    EventTaskCell::show(taskLine(task));
    sparkle(left_, {24, 30}, 1.5f);
    sparkle(right_, {ui.get<Node>("awardNod").width(), 110}, 1);
  }

 private:
  void sparkle(Timer& next, Point at, float scale) {
    effect("ui_liangdian", node(), at, {.scale = scale});
    next = after(randomSource().between(100, 500) / 100.0, [this, &next, at, scale] { sparkle(next, at, scale); });
  }
  Timer left_, right_;
};

class SevenDayItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_SevenDayItem;
  explicit SevenDayItem(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    button("closeMBn", [] { gameUI().removeAllUIAndOpen(); });
    for (int day = 1; day <= kSevenDays; ++day) button(fmt::format("index{}MBn", day), [this, day] { select(day); });
    effect("ui_qirikuanghuan", outlet("actionNod"), {330, 70}, {.loop = true, .frameTime = 0.2});
    const auto heroes = config().table("sevenDayConfig")[kSevenDays].rows("tasks");
    if (heroes.size())
      for (const Row hero : (*heroes.begin()).rows("awards")) {
        auto head = roundHead(hero.num("itemID"), 72);
        head->setPosition(38, 38);
        ui.get<Node>("heroNod").addChild(head);
        break;
      }
  }

  void show(const SevenDayQueryResultMessage& days) {
    days_ = days;
    ui.get<Label>("titleTTF").setText(fmt::format("新手 (第{}天)", days.index()));
    event.start(days.overtime(),
                {.text = [](int64_t left) { return left > 0 ? daysText(left) : "活动时间已经结束!"; }});
    claims.start(days.drawovertime(),
                 {.text = [](int64_t left) { return left > 0 ? daysText(left) : "领奖时间已经结束!"; }});
    std::set<int> red;
    for (auto& day : days.days())
      if (day.day() <= days.index() && std::ranges::count(day.tasks(), 1, &SevenDayTaskSturct::state))
        red.insert(day.day());
    for (int day = 1; day <= kSevenDays; ++day)
      ui.get<Node>(fmt::format("red{}Spr", day)).setVisible(red.contains(day));
    fill(day_ ? day_ : days.index(), day_ ? Reload::keepPlace : Reload::top);
  }

 private:
  void select(int day) {
    if (day != day_) fill(day, Reload::top);
  }
  void fill(int day, Reload how) {
    if (day > kSevenDays) day = 1;
    if (day > days_.index() && day != kSevenDays) return createAutoCloseAlert("活动暂未开启!");
    day_ = day;
    for (int i = 1; i < kSevenDays; ++i) {
      Button& disc = outlet(fmt::format("index{}MBn", i));
      disc.setFrames(i == day ? "disc_gold.png" : i <= days_.index() ? "disc_blue.png" : "disc_grey.png");
      disc.setScale(i == day ? 1.4f : 1.14f);
    }
    ui.get<Node>("index7MBn").setScale(day == kSevenDays ? 1.45f : 1.25f);
    ui.get<Node>("lightSpr").setPosition(ui.get<Node>(fmt::format("index{}MBn", day)).position());
    list.show(sevenDayTasks(days_, day), how);
  }

  SevenDayQueryResultMessage days_;
  int day_ = 0;  // the one that is shown; 0: none yet
  Countdown event{ui.get<Label>("overtimeTTF")}, claims{ui.get<Label>("drawovertimeTTF")};
  Rows<SevenDayCell> list = rows<SevenDayCell>("listNod");
};

class SevenDayClr : public Clr {
 public:
  SevenDayClr() {
    on<SevenDayQueryResultMessage>([](auto& days) {
      if (auto* page = answered<SevenDayItem>()) page->show(days);
    });
    on<SevenDayDrawResultMessage>([](auto& got) {
      soundHandler().playUISound("ui_getaward");
      client().send(SevenDayQueryRequestMessage());
      showGiven(awardViews(got.awards()));
    });
  }
};

const RegisterScreen<SevenDayItem> page;
const RegisterClr<SevenDayClr> controller;
const RegisterWay way{kCCB_SevenDayItem, asks<SevenDayQueryRequestMessage>};

}  // namespace
