#include "TowerClr.h"
#include "blessings.h"
#include "game_ui.h"
#include "keys.h"
#include "stages/sweep.h"
#include "tower.pb.h"

namespace {

std::string titleOf(int first, int last) {
  if (!first) return "";
  return first == last || !last ? fmt::format("第{}层", first) : fmt::format("第{}-{}层", first, last);
}

// Several layers make a round. Money that belongs to none of them makes a last one.
std::vector<SweepRound> layerRounds(const TowerSweepResultMessage& swept) {
  std::vector<SweepRound> rounds;
  for (int i = 0; i < swept.items_size(); ++i) {
    const auto gained = entryOf(swept.attrs(), i);
    rounds.push_back({.title = titleOf(entryOf(swept.startlayer(), i), entryOf(swept.endlayer(), i)),
                      .items = awardViews(swept.items(i).items()),
                      .currency = coin::tower,
                      .earned = entryOf(swept.awardtowercoin(), i),
                      .gold = entryOf(swept.awardcoin(), i)});
    if (!gained.attributekey().empty())
      rounds.back().blessing = fmt::format("{} +{}%", attributeName(gained.attributekey()), gained.attributevalue());
  }
  const int last = swept.awardcoin_size() - 1;
  const int coins = swept.awardtowercoin_size() ? *swept.awardtowercoin().rbegin() : 0;
  if (last >= swept.items_size())
    rounds.push_back({.title = titleOf(entryOf(swept.startlayer(), last), entryOf(swept.endlayer(), last)),
                      .items = {{.id = coin::tower, .num = coins}, {.id = coin::gold, .num = swept.awardcoin(last)}},
                      .currency = coin::tower});
  return rounds;
}

// What a sweep of the mine has brought.
class DMSaodangPanel final : public SweepScreen {
 public:
  static constexpr auto key = kCCB_DMSaodangPanel;
  static constexpr auto layout = "SaodangPanel";
  using SweepScreen::SweepScreen;
  void setData(const TowerSweepResultMessage& swept) { show(layerRounds(swept)); }

 private:
  void revealed() override { client().send(TowerQueryRequestMessage()); }
};

struct SweepClr : Clr {
  SweepClr() {
    on<TowerSweepResultMessage>([](auto& swept) { showSweep(swept); });
  }
};

const RegisterScreen<DMSaodangPanel> registered;
const RegisterClr<SweepClr> controller;

}  // namespace

void showSweep(const TowerSweepResultMessage& swept) { gameUI().openOrGet<DMSaodangPanel>().setData(swept); }
