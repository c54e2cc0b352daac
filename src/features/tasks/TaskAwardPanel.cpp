#include "TaskAwardPanel.h"

#include "bounds.h"
#include "draws/presents.h"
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
    const float size = awards.size() > 3 ? 1.f : 1.3f;
    showRewards(outlet("mainNod"), awards, {.step = 122 * size, .scale = size, .names = true});
    for (auto& award : awards) reportReward(award, about(kind).reason);
  }
};

const RegisterScreen<TaskAwardPanelScreen> registered;

}  // namespace

std::vector<AwardView> awardsOfErrand(ErrandKind kind, const std::string& id) {
  auto awards = awardViews(rowOf(kind, id).rows("awards"));
  for (auto& award : awards)
    if (kind == ErrandKind::daily && id == "2" && award.id == kSweepTicket) award.num = sweepTickets();
  return awards;
}
