#include "config.h"
#include "popups.h"
#include "rows.h"
#include "seven_days.h"

namespace {

// One of the heroes on offer, in full size.
struct SevenDayHeroCell : Piece {
  static constexpr auto layout = "SevenDayHeroCell";
  using Piece::Piece;
  void show(const AwardView& award) {
    const Row hero = config().cardinfo()[award.id];
    const auto picture = hero.text("resourceID");
    sheet("card/card/" + picture + ".plist");
    Sprite& cardSpr = outlet("cardSpr");
    cardSpr.setFrame("card_" + picture + ".png");
    Label& nameTTF = outlet("nameTTF");
    nameTTF.setText(hero.text("cardName"));
    nameTTF.setColor(getColorByColorID(award.color ? award.color : hero.num("colorID")));
    showStar(ui, "xing", hero.num("star"));
  }
};

class DrawSevenDayPanelScreen final : public BasePanel, public DrawSevenDayPanel {
 public:
  using DrawSevenDayPanel::key;
  explicit DrawSevenDayPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    on<SevenDayQueryResultMessage>([this](auto& days) {
      if (!canTakeSevenDay(days, day_, type_)) close();
    });
  }
  void show(int day, int type, const std::vector<AwardView>& heroes) override {
    day_ = day;
    type_ = type;
    list.each() = [this, day, type, heroes](SevenDayHeroCell& cell, int i) {
      const int hero = heroes[size_t(i)].id;
      cell.onTap(cell.node(), [this, day, type, hero] {
        confirm(fmt::format("是否要领取紫色英雄{}?", config().cardinfo()[hero].text("cardName")),
                [this, day, type, hero] {
                  claimSevenDay(day, type, hero);
                  close();
                });
      });
    };
    list.show(heroes);
  }

 private:
  int day_ = 0, type_ = 0;
  Rows<SevenDayHeroCell> list = rows<SevenDayHeroCell>("listNod", {.perRow = 3});
};

const RegisterScreen<DrawSevenDayPanelScreen> registered;
const RegisterPiece<SevenDayHeroCell> cell;

}  // namespace
