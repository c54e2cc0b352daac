/*
 * Draws one map with its stages and puts the ship near the current one. FubenMapItem::show()
 * clears what it drew before and makes a new FubenStage for each stage to be seen. The piece then
 * sets its own look and tap from the config row and the progress in StagesClr. A tap goes back to
 * StagesClr, which opens the stage.
 */
#include "FubenMapItem.h"

#include "action.h"
#include "data_center.h"
#include "fb.pb.h"
#include "icons.h"
#include "sound_handler.h"

namespace {

using enum StageKind;

void setGrey(Node& node) {
  // Only sprites can be grey, but the search goes through other nodes too, down to the last child.
  if (auto* sprite = dynamic_cast<Sprite*>(&node)) sprite->setGrey(true);
  for (auto& child : node.children()) setGrey(*child);
}

void bob(Node& node, float by, double seconds) {
  // Down and up by the same amount, so the node doesn't drift. It never ends by itself: a node
  // that is used again has to be stopped first.
  node.run(act::forever(act::sequence(act::moveBy(seconds, {0, -by}), act::moveBy(seconds, {0, by}))));
}

Point pointOf(const Row& place) { return {float(place.num("posX")), float(place.num("posY"))}; }

// The nearest of the map's anchorages where neither the stage nor the arrow above it hides the ship.
Point berth(Point stage, const Row& anchorages) {
  constexpr float kRoom = 110;  // around the stage
  constexpr float kArrow = 80;  // to both sides of the arrow
  // If no anchorage will do, the ship lies at the stage itself.
  Point best = stage;
  float shortest = INFINITY;
  for (const Row& anchorage : anchorages) {
    const Point at = pointOf(anchorage);
    const float way = std::hypot(at.x - stage.x, at.y - stage.y);
    // With the stage at (200, 200), an anchorage at (300, 200) is too near, being 100 away. One at
    // (250, 400) is far enough but lies above and only 50 to the side, so the arrow hides it. One
    // at (320, 200) will do.
    const bool hidden = way < kRoom || (at.y > stage.y && std::abs(at.x - stage.x) < kArrow);
    if (hidden || way >= shortest) continue;
    shortest = way;
    best = at;
  }
  return best;
}

}  // namespace

// One stop. Plain ones are a flag, won once; the others have a face and stars.
struct FubenStage : Piece {
  static constexpr auto layout = "FubenStage";
  using Piece::Piece;

  // Meant to be called once for each piece: a second call would add another head and another
  // bobbing of the arrow.
  void show(const Row& stage) {
    const StageKind kind = kindOf(stage);
    const int level = stage.num("levelLimit");
    const FBItem* known = StagesClr::stage(stage.id());
    const bool current = StagesClr::isCurrent(stage), plain = kind == normal;
    raysSpr.setVisible(current);
    zhizhenSpr.setVisible(current);
    if (current) bob(zhizhenSpr, 20, 0.5);
    flagSpr.setVisible(plain);
    // Grey is not reached yet, gold is the current stage, green is won.
    flagSpr.setFrame(!known ? "flag_grey.png" : current ? "flag_gold.png" : "flag_green.png");
    bossSpr.setVisible(kind == boss);
    starsNod.setVisible(!plain);
    for (int i = 1; i <= 3; ++i)
      ui.get<Sprite>(fmt::format("star{}Spr", i))
          .setFrame(known && i <= known->star() ? "FB_xing_h.png" : "FB_xing_n.png");
    if (!plain) {
      auto head = roundHead(stage.num("showMonsterID"), kind == boss ? 112 : kind == middle ? 92 : 78);
      if (!known) setGrey(*head);
      head->setPosition(headNod.width() / 2, headNod.height() / 2);
      headNod.addChild(head);
    }
    node().name = fmt::format("stage{}", stage.id());
    if (known && plain && !current) return;  // won for good
    // The level is compared at the tap, so levelling up counts without a redraw. It comes before
    // the test for being reached: a stage that is too high says which level it needs, while one
    // merely not reached stays silent.
    onTap(node(), [id = stage.id(), level, reached = known != nullptr] {
      if (dataCenter().level() < level) return createAutoCloseAlert(fmt::format("本副本{}级开启", level));
      if (!reached) return;
      soundHandler().playUISound("ui_bt_normal");
      room<StagesClr>().open(id);
    });
  }

 private:
  Sprite& raysSpr = outlet("raysSpr");
  Sprite& flagSpr = outlet("flagSpr");
  Sprite& bossSpr = outlet("bossSpr");
  Sprite& zhizhenSpr = outlet("zhizhenSpr");
  Node& headNod = outlet("headNod");
  Node& starsNod = outlet("starsNod");
};

// The map must not be null.
void FubenMapItem::show(const std::shared_ptr<FBMapInfo>& map) {
  const Row row = config().fbMapInfo()[map->mapid()];
  // The picture is loaded only when it differs from the last one, as a refresh mostly shows the
  // same map again.
  if (const auto picture = row.text("mapImage"); picture != picture_) {
    sheet("map/map/" + picture + ".plist");
    mapSpr.setFrame(picture + ".jpg");
    picture_ = picture;
  }
  // The nodes hang in stagesNod and the pieces in stages_, so both are emptied together.
  stagesNod.removeAllChildren();
  stages_.clear();
  shipSpr.setVisible(false);
  // The bobbing from the last call would otherwise go on beside the new one.
  shipSpr.stopAllActions();
  for (const Row& place : row.rows("mapItems")) {
    const Row stage = config().fbInfo()[place.num("fbID")];
    if (!stage || kindOf(stage) == hiddenEnemy) continue;  // those are met, not sailed to
    auto& piece = stages_.emplace_back(makePiece<FubenStage>());
    const Point at = pointOf(place);
    piece->node().setAnchor(anchor::centre);
    piece->node().setPosition(at);
    stagesNod.addChild(piece->node().shared());
    piece->show(stage);
    // The ship stays hidden unless the current stage is on this map and the map has anchorages.
    if (!StagesClr::isCurrent(stage) || !row.has("anchorages")) continue;
    shipSpr.setVisible(true);
    shipSpr.setPosition(berth(at, row.rows("anchorages")));
    bob(shipSpr, 4, 1.2);
  }
}

const RegisterPiece<FubenMapItem> registered;
const RegisterPiece<FubenStage> stage;
