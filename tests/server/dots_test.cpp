// Every red dot that stands for something to take: it is lit as long as there is, and no longer.
#include "cardpro.pb.h"
#include "equip.pb.h"
#include "fixture.h"
#include "gonghui.pb.h"
#include "guide.pb.h"
#include "huodong.pb.h"
#include "mail.pb.h"
#include "rob.pb.h"
#include "task.pb.h"

namespace {

namespace dots = netmessage::guide_pb;

struct DotsTest : PracticeTest {
  std::unique_ptr<Line> line;
  DotsTest() {
    useWorld();
    line = play();
  }
  GuideRedResultMessage all() {
    line->send(GuideRedRequestMessage());
    auto came = line->next();
    while (came && came->sid != line->sid) came = line->next();  // changes are told unasked
    return came ? static_cast<const GuideRedResultMessage&>(*came->message) : GuideRedResultMessage();
  }
  bool lit(dots::GuideRedModule module) {
    const auto now = all();
    const auto at = std::ranges::find(now.modules(), int(module)) - now.modules().begin();
    return at < now.red_size() && now.red(int(at)) == 1;
  }
  template <class Request> void send(void (Request::*field)(int32_t), int value) {
    Request request;
    (request.*field)(value);
    line->send(request);
  }
};

void takeTasks(DotsTest& my) {
  const auto all = my.line->ask<TaskQueryResultMessage>(TaskQueryRequestMessage());
  const auto take = [&](int list, auto& tasks) {
    TaskDrawRequestMessage one;
    one.set_type(list);
    for (auto& task : tasks) {
      one.set_id(task.id());
      my.line->send(one);
    }
  };
  take(1, all.dailytasks());
  take(2, all.weektasks());
}

void takeAchievements(DotsTest& my) {
  ChengjiuDrawRequestMessage one;
  one.set_type(1);
  const auto all = my.line->ask<ChengjiuQueryResultMessage>(ChengjiuQueryRequestMessage());
  for (auto& item : all.tongyongchengjiu()) {
    one.set_id(item.id());
    my.line->send(one);
  }
}

void readLetters(DotsTest& my) {
  MailSetReadRequestMessage read;
  MailDrawRequestMessage take;
  const auto all = my.line->ask<MailResultMessage>(MailRequestMessage());
  for (auto& letter : all.mailitems()) {
    read.set_id(std::to_string(letter.timestamp()));
    my.line->send(read);
  }
  EXPECT_TRUE(my.lit(dots::mail)) << "gifts lie in a letter";
  for (auto& letter : all.mailitems()) {
    take.set_id(std::to_string(letter.timestamp()));
    if (letter.mailaward_size()) my.line->send(take);
  }
}

void signIn(DotsTest& my) {
  for (int day = 1; day <= 31; ++day) my.send(&DailySignInDrawRequestMessage::set_day, day);
}

void takeSevenDays(DotsTest& my) {
  SevenDayDrawRequestMessage one;
  const auto all = my.line->ask<SevenDayQueryResultMessage>(SevenDayQueryRequestMessage());
  for (auto& day : all.days())
    for (auto& task : day.tasks()) {
      one.set_day(day.day());
      one.set_type(task.type());
      my.line->send(one);
    }
}

void openBoxes(DotsTest& my) {
  RobOpenBoxRequestMessage open;
  const auto all = my.line->ask<RobQueryResultMessage>(RobQueryRequestMessage());
  for (auto& box : all.repairboxitems()) {
    open.set_repairboxuid(box.repairboxuid());
    my.line->send(open);
  }
}

void visitFair(DotsTest& my) {
  for (int i = 0; i < 5; ++i)
    for (int hunt : {9, 11}) my.send(&WabaoAndFishChoukaRequestMessage::set_type, hunt);
  RechargeAcitvityDrawRequestMessage take;
  for (int twice = 0; twice < 2; ++twice) {  // what is bought at first counts for another event
    const auto fair = my.line->ask<RechargeAcitvityQueryResultMessage>(RechargeAcitvityQueryRequestMessage());
    for (auto& task : fair.recharges()) {
      take.set_id(task.id());
      my.line->send(take);
    }
  }
  for (int type : {0, 1}) my.send(&GoldBoxChengjiuDrawRequestMessage::set_type, type);
}

void drawFree(DotsTest& my) {
  my.line->send(ChoukaDaojuChooseRequestMessage());
  my.line->send(ChoukaDiamondChooseRequestMessage());
}

TEST_F(DotsTest, AreLitAsLongAsThereIsSomethingToTake) {
  const struct {
    dots::GuideRedModule dot;
    const char* comes;  // commands that bring something
    void (*take)(DotsTest& my);
  } cases[] = {
      {dots::chouka, "", drawFree},
      {dots::beibao_suipian, "grant 10610041 20",
       [](DotsTest& my) { my.send(&EquipSuipianComposeRequestMessage::set_equipsuipian, 10610041); }},
      {dots::card_suipian, "grant 10500038 200",
       [](DotsTest& my) { my.send(&CardSuipianBuildRequestMessage::set_cardsuipianid, 10500038); }},
      {dots::mail, "letter hello", readLetters},
      {dots::qiandao, "", signIn},
      {dots::sevenday, "", takeSevenDays},
      {dots::rob_cangku, "clock +40000", openBoxes},
      {dots::chengjiu_tongyong, "level 30", takeAchievements},
      {dots::task, "", takeTasks},
      {dots::gonghui_sign, "guild 海鸥夜班", [](DotsTest& my) { my.send(&GHCheckInRequestMessage::set_type, 1); }},
      {dots::talk_gonghui, "dot talk_gonghui on", [](DotsTest& my) { my.line->send(GHDismissRequestMessage()); }},
      {dots::chargeactivity, "", visitFair},
  };
  line->ask<RobQueryResultMessage>(RobQueryRequestMessage());  // boxes are under repair from the first visit on
  for (auto& [dot, comes, take] : cases) {
    if (*comes) server->command(comes);
    EXPECT_TRUE(lit(dot)) << dots::GuideRedModule_Name(dot);
    take(*this);
    EXPECT_FALSE(lit(dot)) << dots::GuideRedModule_Name(dot);
  }
}

// Also when what it takes comes or goes by other ways than a stage or a meal.
TEST_F(DotsTest, AHerosNextStepIsPointedOutAsLongAsHeCanTakeIt) {
  const auto canRise = [&] { return std::ranges::count(all().cardredstate(), 1) > 0; };
  for (auto* command :
       {"grant 10000003", "level 50", "train", "set coin 100000", "grant 10110051", "grant 10110052", "grant 10110053"})
    server->command(command);
  EXPECT_FALSE(canRise());
  server->command("grant 10110054");
  EXPECT_TRUE(canRise());
  server->command("set coin 0");
  EXPECT_FALSE(canRise());
}

}  // namespace
