#include "StagesClr.h"
#include "game_ui.h"
#include "keys.h"
#include "sweep.h"

namespace {

class SaodangPanelScreen final : public SweepScreen, public SaodangPanel {
 public:
  using SaodangPanel::key;
  using SweepScreen::SweepScreen;
  void setData(std::vector<SweepRound> rounds) override { show(std::move(rounds)); }
  void closed() override { room<StagesClr>().tellEncounters(); }
};

const RegisterScreen<SaodangPanelScreen> registered;

}  // namespace
