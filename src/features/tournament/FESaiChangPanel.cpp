#include "battle_handler.h"
#include "cups.h"
#include "rows.h"
#include "tower/DMGetRewardPanel.h"

namespace {

using Match = netmessage::festival_pb::FZhanbaoStruct;

// One of the player's own matches.
struct FESaiChangCell : Piece {
  static constexpr auto layout = "FESaiChangCell";
  using Piece::Piece;
  std::function<void()> replay, claim;  // of this match; filled in by the page
  void show(const Match& match) {
    const bool prize = match.iswin() && !match.isdrawaward();
    showHead(outlet("headNod"), match.headid(), 74);
    ui.get<Label>("nameTTF").setText(match.playername());
    ui.get<Label>("lvTTF").setText(match.playerlevel());
    ui.get<Label>("zhanliTTF").setText(fmt::format("战力 {}", match.zhanli()));
    ui.get<Sprite>("resultSpr").setFrame(match.iswin() ? "pennant_won.png" : "pennant_lost.png");
    ui.get<Sprite>("rowSpr").setFrame(prize ? "row_on.png" : match.iswin() ? "row.png" : "row_grey.png");
    button("drawMBn", [this] { claim(); }).setVisible(prize);
    button("replayMBn", [this] { replay(); }).setVisible(!match.historykey().empty());
  }
};

std::string roundName(bool seas, int round) {
  if (!seas) return fmt::format("第{}轮", round);
  return round == 2 ? "决赛" : fmt::format("{}强", round);
}

// The player's matches, the last one on top, with their fights and their prizes.
template <class Cup> class FESaiChangPanel final : public CupPage<Cup>, public CupMatches {
 public:
  static constexpr Key key = Cup::matches;
  static constexpr auto layout = "FESaiChangPanel";
  explicit FESaiChangPanel(Layout& layout) : CupPage<Cup>(layout) {
    this->button("applyMBn", [this] { this->apply(joined_); });
    list_.each() = [this](FESaiChangCell& cell, int at) { fill(cell, matches_[size_t(at)]); };
    this->template on<typename Cup::State>([this](auto& state) { updateApplyingState(state.isjoin()); });
    if constexpr (!Cup::seas) this->template on<FestivalSignUpResultMessage>([this] { updateApplyingState(true); });
    if (Cup::seas) this->ui.template get<Label>("noneTTF").setText("收到请帖以后，下一届开赛时就轮到您");
    updateApplyingState({});
    this->template on<typename Cup::Matches>([this](auto& all) {
      setData({all.zhanbaos().begin(), all.zhanbaos().end()});
    });
    client().send(typename Cup::MatchesQuery());
  }

  void updateApplyingState(std::optional<bool> joined) override {
    joined_ = joined;
    this->ui.template get<Node>("applySpr").setVisible(!Cup::seas && joined == true);
    this->ui.template get<Node>("notApplySpr").setVisible(!Cup::seas && joined == false);
    this->ui.template get<Label>("applyTTF").setText(Cup::seas || joined == true ? "布阵" : "报名");
  }

 private:
  void toMatches() override {}

  void setData(std::vector<Match> matches) {
    matches_ = std::move(matches);
    const auto lastFirst = [](auto& a, auto& b) { return a.round() > b.round(); };
    std::ranges::stable_sort(matches_, lastFirst);
    this->ui.template get<Node>("noneNod").setVisible(matches_.empty());
    list_.show(matches_, Reload::keepPlace);
  }

  void fill(FESaiChangCell& cell, const Match& match) {
    cell.ui.template get<Label>("roundTTF").setText(roundName(Cup::seas, match.round()));
    cell.replay = [key = match.historykey()] { battleHandler().showReport(Cup::fight, key); };
    cell.claim = [this, round = match.round()] { claim(round); };
  }

  // The button goes at once.
  void claim(int round) {
    typename Cup::Claim claim;
    claim.set_round(round);
    this->ask(claim, [](const typename Cup::Claimed& prize) {
      if (prize.awards_size())
        gameUI().openOrGet<DMGetRewardPanel>(kUIDepth_notice).show(awardViews(prize.awards()), "比赛奖励");
    });
    for (auto& match : matches_)
      if (match.round() == round) match.set_isdrawaward(true);
    list_.show(matches_, Reload::keepPlace);
  }

  std::optional<bool> joined_;
  std::vector<Match> matches_;
  Rows<FESaiChangCell> list_ = this->template rows<FESaiChangCell>("listNod");
};

const RegisterScreen<FESaiChangPanel<Festival>> festival;
const RegisterScreen<FESaiChangPanel<GFestival>> seas;
const RegisterPiece<FESaiChangCell> row;

}  // namespace
