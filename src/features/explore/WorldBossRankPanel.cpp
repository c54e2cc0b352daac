#include "account.pb.h"
#include "arena/PvpPreFightPanel.h"
#include "config.h"
#include "data_center.h"
#include "explore.pb.h"
#include "keys.h"
#include "ranking.h"
#include "rewards.h"

namespace {

// The captains by what they did to the world boss today, and what the player's place pays.
class WorldBossRankPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_WorldBossRankPanel;
  explicit WorldBossRankPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    ask(BossRankRequestMessage(), [this](const BossRankResultMessage& ranking) { show(ranking); });
  }

 private:
  void show(const BossRankResultMessage& ranking) {
    const int place = ranking.currindex();
    ui.get<Label>("maxHurtBTF").setText(place < 0 ? "" : std::to_string(ranking.currhurt()));
    ui.get<Label>("rankBTF").setText(place < 0 ? "无" : std::to_string(place + 1));
    ui.get<Node>("noRankBTF").setVisible(place < 0);
    showRewards(outlet("awardNod"), drops(awardViews(prize(place + 1))), {.step = 84, .scale = 0.72f});

    std::vector<Ranker> lines;
    for (auto& one : ranking.rankitems())
      lines.push_back({.rank = one.rank(),
                       .name = one.playername(),
                       .level = one.playerlevel(),
                       .from = one.ghname().empty() ? "" : "来自: " + one.ghname(),
                       .score = std::to_string(one.hurt()),
                       .unit = "伤害",
                       .head = one.headid(),
                       .look = [who = Opponent::of(one, ranking.zhenrongs())] { PvpPreFightPanel::lookAt(who); },
                       .me = one.playeruid() == dataCenter().roleBaseInfo()->playeruid()});
    std::ranges::stable_sort(lines, std::greater(), [](auto& line) { return std::stoll(line.score); });
    ranking_.show(lines);
  }

  static Row prize(int place) {
    Row found;
    for (Row range : config().table("worldBossRankAward"))
      if (range.num("rankUp") <= place && place <= range.num("rankDown")) found = range;
    return found.rows("awards");
  }

  Ranking ranking_{*this};
};

const RegisterScreen<WorldBossRankPanel> registered;

}  // namespace
