#include "channel.h"
#include "cups.h"
#include "local_storage.h"

namespace {

// A tournament's tent: to the matches, the bets and the rankings, and the way in.
template <class Cup> class FestivalPanel final : public CupPage<Cup>, public CupHub {
 public:
  static constexpr Key key = Cup::hub;
  static constexpr auto layout = "FestivalPanel";
  explicit FestivalPanel(Layout& layout) : CupPage<Cup>(layout) {
    this->button("applyMBn", [this] { this->apply(joined_); });
    for (auto* name : {"seasNod", "seasTitleNod"}) this->ui.template get<Node>(name).setVisible(Cup::seas);
    for (auto* name : {"festivalNod", "festivalTitleNod"}) this->ui.template get<Node>(name).setVisible(!Cup::seas);
    const bool other = !Cup::seas && channel().ownFestivalGroup;
    this->ui.template get<Node>("usualNod").setVisible(!other);
    this->ui.template get<Node>("otherNod").setVisible(other);
    this->template on<typename Cup::State>([this](auto& state) { setData(state.isjoin()); });
    if constexpr (!Cup::seas) this->template on<FestivalSignUpResultMessage>([this] { setData(true); });
    client().send(typename Cup::Query());
  }

  void onSaiChang() override {
    if (auto* page = dynamic_cast<CupMatches*>(&gameUI().openOrGet(Cup::matches))) page->updateApplyingState(joined_);
  }
  void onJingCai() override { gameUI().openOrGet(Cup::betting); }

 private:
  void toMatches() override { onSaiChang(); }
  void toBetting() override { onJingCai(); }

  void setData(bool joined) {
    joined_ = joined;
    if (!Cup::seas) {
      this->ui.template get<Node>("applySpr").setVisible(joined);
      this->ui.template get<Node>("notApplySpr").setVisible(!joined);
      this->ui.template get<Label>("applyTTF").setText(joined ? "调整阵容" : "我要报名");
    }
    explainOnce();
  }

  void explainOnce() {
    const std::string seen = rulesSeen(Cup::rules);
    if (localStorage().getStringForKey(seen, "false") != "false") return;
    localStorage().setStringForKey(seen, "true");
    showRules(Cup::rules);
  }

  std::optional<bool> joined_;
};

const RegisterScreen<FestivalPanel<Festival>> festival;
const RegisterScreen<FestivalPanel<GFestival>> seas;

}  // namespace
