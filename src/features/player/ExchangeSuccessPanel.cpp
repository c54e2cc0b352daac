#include "ExchangeSuccessPanel.h"

#include "draws/arrival.h"
#include "icons.h"
#include "rows.h"

namespace {

struct ExchangeSuccessRow : Piece {
  static constexpr auto layout = "ExchangeSuccessRow";
  using Piece::Piece;
  void show(const AwardView& item) {
    const auto icon = getLayerByItemID(item.id, {.quality = item.color, .kind = RectType::Fang});
    ui.get<Label>("nameTTF").setText(showIcon(ui.get<Node>("iconNod"), icon));
    ui.get<Label>("numTTF").setText(fmt::format("X{}", item.num));
  }
};

class ExchangeSuccessPanelScreen final : public BasePanel, public ExchangeSuccessPanel {
 public:
  static constexpr auto key = kCCB_ExchangeSuccessPanel;
  explicit ExchangeSuccessPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
  }
  void setData(const std::vector<AwardView>& items) override {
    list.show(asTheyCame(items), Reload::top);
    const auto hero = std::find_if(items.rbegin(), items.rend(), [](auto& item) { return isHero(item.id); });
    if (hero != items.rend()) showArrival({.id = hero->id, .num = 1, .color = hero->color});
  }

 private:
  Rows<ExchangeSuccessRow> list = rows<ExchangeSuccessRow>("listNod");
};

const RegisterScreen<ExchangeSuccessPanelScreen> registered;
const RegisterPiece<ExchangeSuccessRow> row;

}  // namespace
