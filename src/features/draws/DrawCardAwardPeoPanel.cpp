#include "arrival.h"

#include "data_center.h"
#include "game_ui.h"
#include "hero_poster.h"
#include "keys.h"
#include "sound_handler.h"
#include "thing_ids.h"

namespace {

// Heroes on their way, the first of them on the screen.
class ArrivalClr : public Clr {
 public:
  ArrivalClr() {
    keep(dataCenter().playerChanged.connect([this] { coming_.clear(); }));
  }
  void add(const Arrival& arrival, std::function<void()> then) {
    coming_.push_back({arrival, std::move(then)});
    if (coming_.size() == 1) next();
  }
  void seen() {
    if (coming_.empty()) return;
    const auto then = coming_.front().second;
    if (coming_.size() == 1) coming_.clear();  // what `then` adds is shown at once
    else {
      coming_.pop_front();
      next();
    }
    if (then) then();
  }
  void left() { coming_.clear(); }

 private:
  void next();
  std::deque<std::pair<Arrival, std::function<void()>>> coming_;
};

// One hero alone on the screen.
class DrawCardAwardPeoPanel final : public BasePanel, public Arriving {
 public:
  static constexpr auto key = kCCB_DrawCardAwardPeoPanel;
  explicit DrawCardAwardPeoPanel(Layout& layout) : BasePanel(layout) {
    sound("ui_draw_card");
    button("peoOkMBn", [this] { onClose(); });
    button("chakanMBn", [this] {
      setAllButtonEnabled(false);
      after(0.5, [this] { poster_.view(whileAlive([this] { setAllButtonEnabled(true); })); });
    });
  }
  void show(const Arrival& arrival) {
    poster_.show(arrival);
    soundHandler().playUISound("ui_draw_card");
    burst();
  }
  HeroPoster& poster() override { return poster_; }
  bool closesAtOnce() const override { return true; }
  void closed() override {
    gameUI().removeNow(kCCB_DrawCardEffectPanel);
    if (!seen_ && Clrs::exists()) room<ArrivalClr>().left();  // at a restart the rooms go first
  }

 private:
  void onClose() {
    seen_ = true;
    close();
    room<ArrivalClr>().seen();
  }
  HeroPoster poster_{*this};
  bool seen_ = false;  // closed by the player, not by his leaving for elsewhere
};

void ArrivalClr::next() { gameUI().openOrGet<DrawCardAwardPeoPanel>().show(coming_.front().first); }

const RegisterScreen<DrawCardAwardPeoPanel> registered;
const RegisterClr<ArrivalClr> controller;

}  // namespace

void showArrival(const Arrival& arrival, std::function<void()> then) {
  if (isHero(arrival.hero.id)) room<ArrivalClr>().add(arrival, std::move(then));
  else if (then) then();
}
void showArrival(const AwardView& hero, std::function<void()> then) {
  showArrival(Arrival{.hero = hero, .name = ""}, std::move(then));
}

bool isHero(int id) { return kindOf(id) == thing::hero; }

void rememberHeroes() { dataCenter().setOldCardBagData(dataCenter().cardBagData()); }
