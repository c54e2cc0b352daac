// What a fight of the moving layer tells and counts: the talks before and after it, the combo of hits, and the grade.
#pragma once
#include "json.h"
#include "scheduler.h"
#include "table.h"

class Label;
class Node;

namespace legacy {

struct PlotLine {
  int type = 0;  // where the speaker stands
  std::string resId, name, content;
};
// The box in which lines are read.
struct PlotBox {
  virtual ~PlotBox() = default;
  virtual bool setData(const PlotLine& line) = 0;  // whether it took the line
  virtual bool isCanGoNext() const = 0;
  virtual bool getDuihuaFlag() const = 0;  // false: the line is fully shown
};
std::unique_ptr<PlotBox> openPlotBox(std::function<void()> tapped);  // whoever reads has touched it

class PlotHandler {
 public:
  explicit PlotHandler(std::function<std::unique_ptr<PlotBox>()> open) : open_(std::move(open)) {}
  void init(const Json& lines, const std::string& playerName);  // a fight's entry in the table of talks
  void showStartPlot(std::function<void()> done) { show(0, std::move(done)); }
  void showEndPlot(std::function<void()> done) { show(1, std::move(done)); }
  void showNextPlot() { show(mode_, {}); }
  bool getStartFlag() const { return talks_[0].flag; }
  bool getEndFlag() const { return talks_[1].flag; }
  void closePlotPanel();

 private:
  struct Talk {
    std::vector<PlotLine> lines;
    size_t next = 0;
    bool flag = false;
    std::function<void()> done;
  };
  void show(size_t mode, std::function<void()> done);
  std::function<std::unique_ptr<PlotBox>()> open_;
  std::unique_ptr<PlotBox> box_;
  std::array<Talk, 2> talks_;  // before and after the fight
  size_t mode_ = 0;
};

// Hits that follow within two seconds. The first alone shows nothing.
class ComboText {
 public:
  explicit ComboText(Node& layerUI) : layer_(layerUI) {}
  ~ComboText() { remove(); }
  void init() { best_ = 0; }
  void clear() { remove(); }
  void add(int hits = 1);
  int totalCount() const { return best_; }  // the best since init()
  void remove();
  std::string shown() const;  // "" for nothing

 private:
  void create();
  void setCount(int count);
  void tick(double dt);
  void onOver();
  Node& layer_;
  std::shared_ptr<Node> display_;
  Sprite* ground_ = nullptr;
  Label *number_ = nullptr, *white_ = nullptr;
  Connection frame_;
  int count_ = 0, best_ = 0;
  double idle_ = 0;
};

// What somebody says after a lost fight.
struct Consolation {
  std::string_view text, name;
};
inline constexpr Consolation battle_lose_txt_list[] = {{"输了不丢人，船还在就好。喝口热汤，再来！", "老盐"},
                                                       {"我看见他们的破绽了，下次往左边打！", "洛帆"},
                                                       {"武器钝了就磨，甲破了就补，交给我。", "铆钉爷爷"},
                                                       {"升一级，换一把刀，他们就笑不出来了。", "老盐"},
                                                       {"潮水退了还会涨，我们也一样。", "洛帆"}};

struct FightScore {
  int hurt = 0, time = 0, combo = 0, kill = 0, hp = 0, total = 0;
  char level = 'C';
};
struct FightCounts {
  int hurts = 0, kills = 0, combo = 0;
  double seconds = 0, hpShare = 1;  // hpShare: of the captain's hit points, at the end
};
FightScore calculate(const FightCounts& fight, const Json& awards);  // a list for A, B and C
FightScore calculateSea(const FightCounts& fight);

}  // namespace legacy
