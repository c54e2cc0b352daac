/*
 * Lists the raids on the player, with a replay for each and a prize to draw where the report
 * grants one. The panel asks for the reports as it opens, and any answer that arrives while it is
 * open sorts and shows them anew. Cells build their text with colour tags that RichLabel displays.
 */
#include "battle_handler.h"
#include "clock.h"
#include "common.h"
#include "config.h"
#include "game_ui.h"
#include "icons.h"
#include "keys.h"
#include "rich_label.h"
#include "rob.pb.h"
#include "rows.h"

namespace {

using Report = netmessage::rob_pb::RobZhanbaoStruct;

std::string coloured(Color c, const std::string& text) {
  // Two hex digits for each channel keep the tag at a fixed length: 255, 9, 56 becomes ff0938.
  return fmt::format("[color={:02x}{:02x}{:02x}]{}[/color]", c.r, c.g, c.b, text);
}

// Somebody was here.
struct RobLogCell : Piece {
  static constexpr auto layout = "RobLogCell";
  using Piece::Piece;

  void show(const Report& report) {
    ui.get<Label>("nameTTF").setText(report.otherplayername());
    ui.get<Label>("lvTTF").setText(fmt::format("Lv.{}", report.otherplayerlevel()));
    showHead(ui.get<Node>("headNod"), report.otherplayerheadid());
    auto& place = ui.get<Node>("textNod");
    // show() adds a new label, so a second call on the same cell would lay one text over the
    // other.
    place.removeAllChildren();
    auto& text = place.add<RichLabel>(textOf(report), 700, textStyle("small"));
    text.setPosition(0, place.height());
    text.fitInto(place.size());
    // Success is the raider's, so it means a loss for the player.
    ui.get<Sprite>("resultSpr").setFrame(report.success() ? "pennant_lost.png" : "pennant_won.png");
    ui.get<Node>("awardSpr").setVisible(report.candraw());
    ui.get<Node>("lingquMBn").setVisible(report.candraw());
    // The timestamp tells the server which report is meant. It is copied, as the report is only a
    // reference.
    button("lingquMBn", [time = std::to_string(report.timestamp())] {
      RobZhanbaoDrawRequestMessage draw;
      draw.set_timestamp(time);
      client().send(draw);
    });
    button("huifangMBn", [history = report.historykey()] { battleHandler().showReport(kBattle_Rob, history); });
  }

 private:
  static std::string textOf(const Report& report) {
    // Reports carry milliseconds and the clock gives seconds: 90500 becomes 90.
    const auto age = ageText(wallClock().now() - report.timestamp() / 1000);
    if (!report.success()) return coloured(Color::hex(0xF0E1FD), age + "抢劫未遂");
    const Row box = config().repairBox()[report.repairboxid()];
    return coloured(Color(), age + "抢走了") + coloured(getColorByColorID(box.num("color")), box.text("name"));
  }
};

// Who came for the player's boxes, the latest first.
class RobLogPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_RobLogPanel;
  explicit RobLogPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    on<RobZhanbaoResultMessage>([this](auto& log) {
      std::vector<Report> reports(log.zhanbao().begin(), log.zhanbao().end());
      std::ranges::stable_sort(reports, std::greater(), &Report::timestamp);
      ui.get<Node>("emptyTTF").setVisible(reports.empty());
      list_.show(reports, Reload::keepPlace);
    });
    // The request goes out after the handler is in place, so the answer finds it.
    client().send(RobZhanbaoRequestMessage());
  }

 private:
  Rows<RobLogCell> list_ = rows<RobLogCell>("listNod");
};

const RegisterScreen<RobLogPanel> registered;
const RegisterPiece<RobLogCell> row;

}  // namespace
