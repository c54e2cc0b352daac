/*
 * Types out the lines of a talk, one character after another, on the left or right side of a box.
 * The fight holds a PlotBox, whose life is that of the panel: it opens the panel when made and
 * removes it when destroyed. Taps go to the caller's function, which decides when to call
 * setData() again.
 */
#include "fight_score.h"
#include "framed_text.h"
#include "game_ui.h"

namespace legacy {
namespace {

constexpr double kPace = 0.03;  // seconds for a character
constexpr int kRight = 2;       // where the others stand

// The box in which a fight's talks are read. A tap shows the rest of a line, or goes on.
class Panel final : public BasePanel {
 public:
  static constexpr Key key = "JuqingduihuaPanel";
  static constexpr auto layout = "legacy/JuqingduihuaPanel";
  using BasePanel::BasePanel;
  std::function<void()> tapped = [] {};

  // True means that the line was taken up. While an earlier one is still being typed, the call
  // only completes that one and returns false; the new line is not kept, so the caller has to pass
  // it again.
  bool setData(const PlotLine& line) {
    if (isTyping()) {
      typing_.stop();
      text_->setText(line_.content);
      return false;
    }
    // The timer goes on reading the line after this call, so the panel needs its own copy.
    line_ = line;
    const bool right = line.type == kRight;
    ui.get<Node>("leftBottomNod").setVisible(!right);
    ui.get<Node>("rightBottomNod").setVisible(right);
    const std::string side = right ? "right" : "left";
    sheet(fmt::format("card/card/{}.plist", line.resId));
    ui.get<Sprite>(side + "PeoSpr").setFrame(fmt::format("card_{}.png", line.resId));
    ui.get<Label>(side + "NameTTF").setText(line.name);
    text_ = &ui.get<Label>(side + "ConTTF");
    text_->setText("");
    // The step count lives in the lambda and starts afresh with each line. At 0.03 seconds a step,
    // 20 characters take about 0.6 seconds.
    typing_ = every(kPace, [this, shown = size_t()]() mutable {
      text_->setText(clip(line_.content, ++shown));
      if (text_->text() == line_.content) typing_.stop();
    });
    return true;
  }
  bool isTyping() const { return typing_.running(); }

 private:
  void touchEnd(Point) override { tapped(); }
  PlotLine line_;
  Label* text_ = nullptr;
  Timer typing_;
};

struct Box : PlotBox {
  explicit Box(std::function<void()> tapped) { gameUI().add<Panel>(kUIDepth_alert).tapped = std::move(tapped); }
  ~Box() override { gameUI().remove(Panel::key); }
  bool setData(const PlotLine& line) override {
    auto* panel = gameUI().get<Panel>();  // a lost connection may have closed it
    // Without a panel the line counts as taken up, so the talk can go on.
    return !panel || panel->setData(line);
  }
  bool isCanGoNext() const override { return true; }
  bool getDuihuaFlag() const override {
    const auto* panel = gameUI().get<Panel>();
    return panel && panel->isTyping();
  }
};

const RegisterScreen<Panel> registered;

}  // namespace

std::unique_ptr<PlotBox> openPlotBox(std::function<void()> tapped) { return std::make_unique<Box>(std::move(tapped)); }

}  // namespace legacy
