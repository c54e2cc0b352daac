#include "GonghuiLogoPanel.h"

#include "config.h"
#include "icons.h"
#include "rows.h"

namespace {

struct EmblemCell : Piece {
  static constexpr auto layout = "EmblemCell";
  static constexpr int perRow = 4;
  using Piece::Piece;
  void show(int logo) {
    const bool gear = bool(config().equipConfig()[logo]);
    showIcon(outlet("iconNod"), gear ? getLayerByItemID(logo, {.quality = 1, .kind = RectType::Fang, .noSuit = true})
                                     : getCardTalentIcon(logo, 1, RectType::Fang));
  }
};

// The emblems to choose from: gear comes first, and each picture only once.
std::vector<int> emblems() {
  std::vector<int> all;
  std::set<std::string> seen;
  for (const Row& table : {config().equipConfig(), config().talentInfo()})
    for (Row row : table)
      if (seen.insert(row.text("resourceID")).second) all.push_back(row.id());
  return all;
}

class GonghuiLogoPanelScreen final : public BasePanel, public GonghuiLogoPanel {
 public:
  using GonghuiLogoPanel::key;
  explicit GonghuiLogoPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    const auto all = emblems();
    list.each() = [this, all](EmblemCell& cell, int i) {
      cell.onTap(cell.node(), [this, logo = all[size_t(i)]] {
        if (chosen_) chosen_(logo);
        close();
      });
    };
    list.show(all);
  }
  void show(std::function<void(int)> chosen) override { chosen_ = std::move(chosen); }

 private:
  std::function<void(int)> chosen_;
  Rows<EmblemCell> list = rows<EmblemCell>("listNod");
};

const RegisterScreen<GonghuiLogoPanelScreen> registered;
const RegisterPiece<EmblemCell> cell;

}  // namespace
