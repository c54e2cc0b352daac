#include "TaskAwardPanel.h"

#include "bounds.h"
#include "draws/presents.h"
#include "item_detail.h"
#include "thing_ids.h"

namespace {

struct Kind {
  const char *table = nullptr, *name = "", *reason = "";
};
Kind about(ErrandKind kind) {
  static constexpr Kind kinds[] = {{},
                                   {"dailyTask", "taskName", "每日任务"},
                                   {"weekTask", "taskName", "每周任务"},
                                   {"chengjiu", "chengjiuName", "成就"}};
  return entryOr(kinds, int(kind), {});
}
Row rowOf(ErrandKind kind, const std::string& id) {
  const auto table = about(kind).table;
  return table ? config().table(table)[id] : Row();
}

int sweepTickets() { return config().table("vipsweep")[dataCenter().vip()].num("gainSweepCount"); }

class TaskAwardPanelScreen final : public BasePanel, public TaskAwardPanel {
 public:
  using TaskAwardPanel::key;
  explicit TaskAwardPanelScreen(Layout& layout) : BasePanel(layout) {
    button("okMBn", [this] { close(); });
    ui.run("raysTL");
  }
  void show(ErrandKind kind, const std::string& id) override {
    Label& name = ui.get<Label>("nameBTF");
    name.setText(rowOf(kind, id).text(about(kind).name));
    ui.get<Node>("wanchengSpr").setX(name.x() - name.width() / 2 - 26);
    auto awards = awardsOfErrand(kind, id);
    if (awards.size() == 1 && awards[0].id == kSweepTicket) awards[0].num = sweepTickets();
    const bool alone = awards.size() == 1 && !isUsual(awards[0].id);
    ui.get<Node>("thingNod").setVisible(alone);
    ui.get<Node>("listNod").setVisible(!alone);
    if (alone) showThing(awards[0]);
    else showLines(awards);
    for (auto& award : awards) reportReward(award, about(kind).reason);
  }

 private:
  static bool isUsual(int id) {
    return id == coin::diamond || id == coin::gold || id == coin::experience || id == coin::stamina;
  }
  void showThing(const AwardView& award) {
    const Icon icon = getLayerByItemID(award.id, {.quality = award.color});
    ui.get<Label>("thingTTF").setText(showIcon(outlet("iconNod"), icon));
    ui.get<Label>("numTTF").setText(fmt::format("X{}", award.num));
    addClickEventForIcon(*icon.node, {.id = award.id, .quality = award.color});
  }
  void showLines(std::vector<AwardView> awards) {
    Node &lines = outlet("linesNod"), &strip = outlet("stripSpr");
    const float high = 40 * float(awards.size());
    lines.setSize({lines.width(), high});
    strip.setSize({strip.width(), high + 30});
    std::ranges::reverse(awards);  // the first stands lowest
    showRewardLine(lines, awards, {.icon = 30, .style = "body", .column = true});
  }
};

const RegisterScreen<TaskAwardPanelScreen> registered;

}  // namespace

std::vector<AwardView> awardsOfErrand(ErrandKind kind, const std::string& id) {
  auto awards = asPaid(awardViews(rowOf(kind, id).rows("awards")));
  for (auto& award : awards)
    if (kind == ErrandKind::daily && id == "2" && award.id == kSweepTicket) award.num = sweepTickets();
  return awards;
}
