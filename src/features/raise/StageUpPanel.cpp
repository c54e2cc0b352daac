/*
 * Presents a hero's rise by setting his old grade, health and attack beside the new ones. The
 * constructor starts the fanfare and the falling words at once, while show() fills in the hero
 * separately. The fall is a chain: drop() animates one word and calls itself for the next when
 * that action ends, until the last landing starts the closing timeline.
 */
#include "StageUpPanel.h"

#include "action.h"
#include "burst.h"
#include "config.h"
#include "quality.h"
#include "sound_handler.h"

namespace {

constexpr double kDrop = 0.2;
constexpr float kHeight = 230;

std::string gradeText(int color, int stage) { return getColorName(color) + (stage > 0 ? std::to_string(stage) : ""); }

class StageUpPanelScreen final : public BasePanel, public StageUpPanel {
 public:
  using StageUpPanel::key;
  explicit StageUpPanelScreen(Layout& layout) : BasePanel(layout) {
    button("yesMBn", [this] { close(); });
    soundHandler().playFanfare("ui_card_stageup", 5, *this);
    ui.get<Node>("biganimSpr").run(act::forever(act::rotateBy(8, 360)));
    for (auto* word : words) word->setOpacity(0);
    drop(0);
  }
  void show(const RisenHero& hero) override;

 private:
  void drop(size_t word);
  void shake(Node& node);
  std::vector<Sprite*> words = ui.outlets<Sprite>("word", 1, 4, "Spr");
};

void StageUpPanelScreen::show(const RisenHero& hero) {
  const Row row = config().cardinfo()[hero.cardId];
  const auto picture = row.text("resourceID");
  sheet("card/card/" + picture + ".plist");
  ui.get<Sprite>("cardSpr").setFrame("card_" + picture + ".png");
  ui.get<Sprite>("backSpr").setFrame(burstOf(hero.now.color));
  showTypeIcon(ui.get<Sprite>("typeSpr"), row.num("typeID"));
  const auto write = [&](const char* label, const auto& text) -> Label& {
    Label& to = ui.get<Label>(label);
    to.setText(text);
    return to;
  };
  const int stage = hero.now.stage;
  showQuality(write("nameTTF", stage > 0 ? fmt::format("{} +{}", row.text("cardName"), stage) : row.text("cardName")),
              hero.now.color);
  // With now.stage at 5 the two labels end in 4 and 5. With now.stage at 0 this passes -1, and
  // gradeText() leaves the number off.
  showQuality(write("oldColorTTF", gradeText(hero.oldColor, stage - 1)), hero.oldColor);
  showQuality(write("newColorTTF", gradeText(hero.now.color, stage)), hero.now.color);
  write("smOldTTF", hero.oldHp);
  write("smNewTTF", hero.now.hp);
  write("gjOldTTF", hero.oldAttack);
  write("gjNewTTF", hero.now.attack);
  write("factsTTF", fmt::format("等级 {}    防御 {}    速度 {}", hero.level, hero.defence, hero.speed));
}

// Lets the words fall into their places one after the other, and shakes the screen each time.
void StageUpPanelScreen::drop(size_t word) {
  // A call for word n means that word n - 1 has just landed, so the first call shakes nothing.
  if (word > 0) {
    shake(ui.get<Node>("topNod"));
    shake(ui.get<Node>("bottomNod"));
  }
  if (word == words.size()) return ui.run("lightTL");
  Sprite& falling = *words[word];
  // The resting place must be read before the word is lifted, since moveTo() brings it back there.
  const Point rest = falling.position();
  falling.setY(rest.y + kHeight);
  falling.run(act::sequence(act::parallel(act::fadeIn(kDrop), act::moveTo(kDrop, rest)),
                            act::call([this, word] { drop(word + 1); })));
}

void StageUpPanelScreen::shake(Node& node) {
  constexpr double step = 2. / 30;
  // The jumps add up to zero both ways (-5 + 9 - 7 + 3 and -8 + 10 - 5 + 3), so the node ends
  // where it began. The three pauses together last 0.2 s, as long as one fall.
  node.run(act::sequence(act::moveBy(0, {-5, -8}), act::delay(step), act::moveBy(0, {9, 10}), act::delay(step),
                         act::moveBy(0, {-7, -5}), act::delay(step), act::moveBy(0, {3, 3})));
}

const RegisterScreen<StageUpPanelScreen> registered;

}  // namespace
