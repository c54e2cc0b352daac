/*
 * Checks illegible(), which walks a node tree within a rectangle and returns one complaint for
 * each text a player couldn't read. The first test feeds it small hand-written layouts through
 * files and Layout, both the broken and the good. The second builds nodes directly and expects
 * every quality's colour to stand out from three frames.
 */
#include "legible.h"

#include <gmock/gmock.h>

#include "quality.h"
#include "whole_game.h"

namespace {

// The other tests rest on this one: it sees what a player would see.
TEST(Legible, NamesWhatAPlayerCannotRead) {
  WholeGame stage({640, 960});
  const std::string plate = R"(<plate frame="row.png" size="100,60" x="300" y="300"/>)";
  // An empty `wrong` means that no complaint may come. The plate between two overlapping labels
  // hides the first, so the same places that "lie over" each other without it are fine with it.
  const struct {
    std::string layout, wrong;
  } cases[] = {
      {R"(<label text="word" x="620" y="400"/>)", "is cut off at its side"},
      {R"(<label text="word" x="320" y="955"/>)", "is cut off above or below"},
      {plate + R"(<label text="many words in one line" x="300" y="300"/>)", "is larger than its plate"},
      {R"(<button frame="button_red.png" size="80,50" x="300" y="300" text="取消并且返回"/>)",
       "is larger than its plate"},
      {R"(<label text="word" x="300" y="300"/><label text="other" x="310" y="305"/>)", "lies over"},
      {R"(<scroll size="200,99"><label text="much wider than the view" x="100" y="50"/></scroll>)",
       "is cut off at its side"},
      {R"(<button name="closeMBn" frame="close.png" x="620" y="400"/>)", "closeMBn is cut off"},
      {plate + R"(<label text="word" style="hint" x="300" y="300"/>)", "can hardly be told from its ground"},
      {plate + R"(<label text="word" style="row" x="300" y="300"/>)", ""},
      {plate + R"(<label text="word" style="small" x="300" y="300"/>)", ""},  // with an outline
      {R"(<label text="word" x="300" y="300"/><label text="other" x="300" y="330"/>)", ""},
      {R"(<label text="word" x="300" y="300"/>)" + plate + R"(<label text="other" x="310" y="305"/>)", ""},
      {R"(<label text="word" x="620" y="400" hidden="true"/><label text="far" x="900" y="400"/>)", ""},
      {R"(<scroll size="200,99" content="200,300"><label text="word" x="100" y="200"/></scroll>)", ""},
  };
  // Each case gets a file name of its own, Case0, Case1 and so on, so none depends on a layout
  // being read anew.
  for (int i = 0; auto& [layout, wrong] : cases) {
    const auto name = fmt::format("Case{}", i++);
    files().write("upd/layouts/" + name + ".xml", "<layout>" + layout + "</layout>");
    const auto found = illegible(*Layout(name).root(), {0, 0, 640, 960});
    // ElementsAre with one matcher wants exactly one complaint, so a second, unexpected one fails
    // the case too.
    if (wrong.empty()) EXPECT_THAT(found, testing::IsEmpty()) << layout;
    else EXPECT_THAT(found, testing::ElementsAre(testing::HasSubstr(wrong))) << layout;
  }
}

// On night blue, and on parchment.
TEST(Legible, NamesInTheColourOfTheirQuality) {
  WholeGame stage({640, 960});
  for (const auto& [frame, style] : {std::pair{"row.png", "row-title"}, {"popup.png", "body"}, {"inset.png", "hint"}}) {
    const auto holder = std::make_shared<Node>(Size{640, 960});
    holder->setAnchor(anchor::bottomLeft);
    auto& plate = holder->add<NineSlice>(frame, Size{640, 960});
    plate.setPosition(320, 480);
    for (int quality = 1; quality <= 7; ++quality) {
      auto& name = plate.add<Label>("追风的信天翁", textStyle(style));
      name.setPosition(320, 100.f * float(quality));
      // Another quality comes first, 2 for 1 and 1 for 7, so the colour is also tested on a label
      // that already had one.
      showQuality(name, quality % 7 + 1);
      showQuality(name, quality);  // a second time in the same way
    }
    EXPECT_THAT(illegible(*holder, {0, 0, 640, 960}), testing::IsEmpty()) << frame;
  }
}

}  // namespace
