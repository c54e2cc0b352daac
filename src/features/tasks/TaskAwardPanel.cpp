#include "TaskAwardPanel.h"

#include "draws/presents.h"

namespace {

constexpr int kTicket = 10300001;

Row rowOf(ErrandKind kind, const std::string& id) {
  if (kind == ErrandKind::achievement) return config().chengjiuConfig()[id];
  return (kind == ErrandKind::daily ? config().dailyTask() : config().weekTask())[id];
}

class Panel final : public BasePanel, public TaskAwardPanel {
 public:
  using TaskAwardPanel::key;
  explicit Panel(Layout& layout) : BasePanel(layout) {
    button("okMBn", [this] { close(); });
    ui.run("raysTL");
  }
  void show(ErrandKind kind, const std::string& id) override {
    constexpr const char* reasons[] = {"", "每日任务", "每周任务", "成就"};
    Label& name = ui.get<Label>("nameBTF");
    name.setText(rowOf(kind, id).text(kind == ErrandKind::achievement ? "chengjiuName" : "taskName"));
    ui.get<Node>("wanchengSpr").setX(name.x() - name.width() / 2 - 26);
    const auto awards = awardsOfErrand(kind, id);
    const float size = awards.size() > 3 ? 1.f : 1.3f;
    showRewards(outlet("mainNod"), awards, {.step = 122 * size, .scale = size, .names = true});
    for (auto& award : awards) reportReward(award, reasons[int(kind)]);
  }
};

const RegisterScreen<Panel> registered;

}  // namespace

std::vector<AwardView> awardsOfErrand(ErrandKind kind, const std::string& id) {
  auto awards = awardViews(rowOf(kind, id).rows("awards"));
  for (auto& award : awards)
    if (kind == ErrandKind::daily && id == "2" && award.id == kTicket)
      award.num = config().vipSweep()[dataCenter().vip()].num("gainSweepCount");
  return awards;
}
