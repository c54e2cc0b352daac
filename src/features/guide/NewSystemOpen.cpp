#include "NewSystemOpen.h"

#include "hub/MainPanel.h"
#include "page.h"

namespace {

// Some systems are announced as another one.
struct Alias {
  int id, as;
  const char* name;
};
constexpr Alias kAliases[] = {{28, 11, "邮箱"}, {29, 11, "邮箱"}, {30, 10, "每日任务"}, {33, 5, "工厂夺宝"}};

struct Way {
  int id;
  const char* picture;
  void (*go)();  // none: there is no way to it but its own time
};
constexpr Way kWays[] = {
    {1, "n_jinjichang", onPvp},
    {2, "n_baoweigongzhu", onProtectPrincess},
    {4, "n_juntuan", onJuntuan},
    {5, "n_duobao", showRobItem},
    {6, "n_liaotian", onChat},
    {8, "n_yingxiong", onCardsBag},
    {9, "n_beibao", onBeibao},
    {10, "n_renwu", onTask},
    {11, "n_youxiang", onMail},
    {12, "n_qiandao", onSignIn},
    {13, "n_yingxiong", onCardsBag},
    {14, "n_yingxiong", onCardsBag},
    {15, "n_yingxiong", onCardsBag},
    {16, "n_yingxiong", onCardsBag},
    {17, "n_yingxiong", onCardsBag},
    {18, "n_yingxiong", onCardsBag},
    {19, "n_heishi", nullptr},
    {20, "n_shangdian", onShop},
    {21, "rw_jingling_longxue", showExplore},
    {22, "rw_kulou_hai", showExplore},
    {23, "rw_moli_zhanchang", showExplore},
    {24, "n_yingxiong", showAwakening},
    {25, "n_juntuan", showTown},
    {26, "rw_juejingqiusheng", showExplore},
    {27, "rw_guozhanicon", onCountryWar},
    {32, "n_beibao", showGems},
    {34, "n_yingxiong", onCardsBag},  // a hero's places for gear
    {35, "n_yingxiong", onCardsBag},
    {36, "n_yingxiong", onCardsBag},
    {39, "n_renwu", showExplore},
    {107, "n_yingxiong", showClub},
    {108, "n_juntuan", showGuildDungeon},
    {114, "n_duobao", onTower},
    {116, "n_huhang", showEscorts},
};

class Panel final : public BasePanel, public NewSystemOpen {
 public:
  static constexpr auto key = kCCB_NewSystemOpen;
  explicit Panel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    ui.run("raysTL");
  }
  InFights inFights() const override { return InFights::waits; }
  void setData(int system, const std::string& name) override;

 private:
  void onGo();

  Button& goMBn = button("goMBn", [this] { onGo(); });
  Label& nameTTF = outlet("nameTTF");
  void (*go_)() = [] {};
};

void Panel::setData(int system, const std::string& name) {
  using namespace std::literals;
  const auto* alias = std::ranges::find(kAliases, system, &Alias::id);
  const bool other = alias != std::end(kAliases);
  nameTTF.setText((other ? alias->name : name) + "系统"s);
  const auto* way = std::ranges::find(kWays, other ? alias->as : system, &Way::id);
  if (way == std::end(kWays)) return;
  const std::string picture = way->picture;
  if (picture.starts_with("rw_")) sheet("task/" + picture.substr(3) + ".plist");
  ui.get<Sprite>("systemSpr").setFrame(picture + ".png");
  for (auto* part : {"goMBn", "flagBTF"}) ui.get<Node>(part).setVisible(way->go);
  if (way->go) go_ = way->go;
}

void Panel::onGo() {
  goMBn.setEnabled(false);
  const auto go = go_;
  onShouye();
  go();
}

const RegisterScreen<Panel> registered;

}  // namespace
