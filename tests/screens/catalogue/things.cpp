// The pages of the catalogue that show things, honours, gear and painted grounds.
#include "config.h"
#include "game_ui.h"
#include "icons.h"
#include "quality.h"
#include "screen.h"

namespace {

template <const char* name> class Page : public Screen {
 public:
  static constexpr Key key = name;
  using Screen::Screen;
};
// These arrays serve as template arguments, which string literals cannot.
constexpr char kCards[] = "CatalogueCards", kThings[] = "CatalogueThings", kGrounds[] = "CatalogueGrounds",
               kGear[] = "CatalogueGear";

class Cards : public Page<kCards> {
 public:
  explicit Cards(Layout& layout) : Page(layout) {
    constexpr int things[] = {10110012, 10110021, 10110043, 10110082, 10110091, 10110121, 10110051};
    // The seven cards go through qualities 1 to 7, and the attack grows with them from 1240 to
    // 8680.
    for (int i = 0; i < 7; ++i) {
      const auto number = std::to_string(i + 1);
      const auto name =
          showIcon(ui.get<Node>("card" + number + "Nod"), getLayerByItemID(things[i], {.quality = i + 1, .level = 12}));
      ui.get<Label>("card" + number + "TTF").setText(name);
      ui.get<Label>("line" + number + "TTF").setText(fmt::format("攻击 +{}", 1240 * (i + 1)));
    }
  }
};

class Things : public Page<kThings> {
 public:
  explicit Things(Layout& layout) : Page(layout) { showIcon(ui.get<Node>("rankNod"), {digits("digit_", 48)}); }
};

// Every piece of gear that the tables know, and one as large as a page shows it.
class Gear : public Page<kGear> {
 public:
  explicit Gear(Layout& layout) : Page(layout) {
    auto& field = ui.get<Node>("gearNod");
    int count = 0;
    for (const Row row : config().equipConfig()) {
      const auto icon = getLayerByItemID(row.id(), {.noSuit = true}).node;
      icon->setScale(0.54f);
      // Ten pieces to a row, 58 apart, filled from the top left. Piece 23 stands in column 3 of
      // row 2, at x 202 and 144 below the top. The division has to stay one of whole numbers, or
      // the rows would slant.
      icon->setPosition(28 + float(count % 10) * 58, field.height() - 28 - float(count / 10) * 58);
      field.addChild(icon);
      // The grid ends after a hundred pieces, ten full rows, however long the table is.
      if (++count == 100) break;
    }
    showEquipIcon(ui.get<Sprite>("largeSpr"), "10110091", 1.6f);
  }
};

const RegisterScreen<Cards> cards;
const RegisterScreen<Things> things;
// This page is drawn by its layout alone.
const RegisterScreen<Page<kGrounds>> grounds;
const RegisterScreen<Gear> gear;

}  // namespace
