#include "FestivalStakeChildPanel.h"

#include "arena/places.h"
#include "cups.h"

namespace {

class FestivalStakeChildPanelScreen final : public BasePanel, public FestivalStakeChildPanel {
 public:
  using FestivalStakeChildPanel::key;
  explicit FestivalStakeChildPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    for (size_t side : {0, 1}) button(named("support{}MBn", side), [this, side] { support(side); });
  }

  void show(CupMatch match) override {
    match_ = std::move(match);
    ui.get<Label>("prizeTTF").setText(match_.prize);
    ui.get<Label>("leftTTF").setText(match_.left);
    for (size_t side : {0, 1}) showSide(side);
  }

 private:
  static std::string named(const char* what, size_t side) { return fmt::format(fmt::runtime(what), side + 1); }

  void showSide(size_t side) {
    const auto& [who, crew] = match_.sides[side];
    const bool over = match_.over();
    showHead(outlet(named("head{}Nod", side)), who.headid(), 100);
    ui.get<Label>(named("name{}TTF", side)).setText(who.playername());
    ui.get<Label>(named("lv{}TTF", side)).setText(fmt::format("Lv.{}", who.playerlevel()));
    ui.get<Label>(named("zhanli{}TTF", side)).setText(fmt::format("战力 {}", who.zhanli()));
    showPlaces(*this, side ? "defence" : "attack", Opponent::crew(crew.cards()), {.facing = true});
    ui.get<Node>(named("price{}Nod", side)).setVisible(!over);
    ui.get<Label>(named("price{}TTF", side)).setText(match_.price);
    auto& result = ui.get<Sprite>(named("result{}Spr", side));
    result.setVisible(over);
    result.setFrame(who.iswin() ? "saichang/ciyuan_saichang_shengli.png" : "saichang/ciyuan_saichang_shibai.png");
    ui.get<Button>(named("support{}MBn", side)).setCaption(over ? "回放" : who.isstake() ? "已支持" : "支持");
  }

  void support(size_t side) {
    if (match_.over()) return match_.replay();
    if (match_.betOn()) return createAutoCloseAlert("您对该场比赛已经竞猜!");
    const auto question = [this]() -> std::string {
      return match_.over() || match_.betOn() ? "" : fmt::format("是否花费{}钻石参与竞猜?", match_.price);
    };
    confirm(question, [this, side] { match_.bet(match_.sides[side].who.playeruid()); });
  }

  CupMatch match_;
};

const RegisterScreen<FestivalStakeChildPanelScreen> registered;

}  // namespace
