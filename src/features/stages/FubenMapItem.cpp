#include "FubenMapItem.h"

#include "action.h"
#include "data_center.h"
#include "fb.pb.h"
#include "icons.h"
#include "sound_handler.h"

namespace {

using enum StageKind;
constexpr float kLowest = 240;     // above the chests
constexpr float kShipAside = 130;  // from the stage where the player is

void setGrey(Node& node) {
  if (auto* sprite = dynamic_cast<Sprite*>(&node)) sprite->setGrey(true);
  for (auto& child : node.children()) setGrey(*child);
}

void bob(Node& node, float by, double seconds) {
  node.run(act::forever(act::sequence(act::moveBy(seconds, {0, -by}), act::moveBy(seconds, {0, by}))));
}

// Beside a stage, where the ship hides no other one: rather below it, towards the middle, than over what stands there.
Point berth(Point at, const Row& places) {
  constexpr float kEdge = 70, kWidth = 640, kHighest = 760, kRoom = 100, kDegreesForRoom = 5;
  constexpr int kArrow = 45;  // to both sides of the one that points down at the stage
  const float likes = at.x < kWidth / 2 ? 320 : 210;
  Point best = at;
  float bestValue = -INFINITY;
  for (int degrees = 0; degrees < 360; degrees += 15) {
    if (std::abs(degrees - 90) < kArrow) continue;
    const float angle = float(degrees) * std::numbers::pi_v<float> / 180;
    const Point berth = at + Point{std::cos(angle) * kShipAside, std::sin(angle) * kShipAside};
    if (berth.x < kEdge || berth.x > kWidth - kEdge || berth.y < kLowest || berth.y > kHighest) continue;
    float room = INFINITY;
    for (const Row& place : places)
      room = std::min(room, std::hypot(float(place.num("posX")) - berth.x, float(place.num("posY")) - berth.y));
    const float turned = std::abs(std::remainder(float(degrees) - likes, 360.f));
    const float value = std::min(room, kRoom) - turned / kDegreesForRoom;
    if (value > bestValue) {
      bestValue = value;
      best = berth;
    }
  }
  return best;
}

}  // namespace

// One stop. Plain ones are a flag, won once; the others have a face and stars.
struct FubenStage : Piece {
  static constexpr auto layout = "FubenStage";
  using Piece::Piece;

  void show(const Row& stage) {
    const StageKind kind = kindOf(stage);
    const int level = stage.num("levelLimit");
    const FBItem* known = StagesClr::stage(stage.id());
    const bool current = StagesClr::isCurrent(stage), plain = kind == normal;
    const bool waits = current && dataCenter().level() < level;  // for the captain to grow up
    raysSpr.setVisible(current && !waits);
    zhizhenSpr.setVisible(current && !waits);
    if (current) bob(zhizhenSpr, 20, 0.5);
    ui.get<Node>("waitsNod").setVisible(waits);
    ui.get<Label>("waitsTTF").setText(fmt::format("{}级开启", level));
    flagSpr.setVisible(plain);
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
    onTap(node(), [id = stage.id(), level, reached = known != nullptr, opens = !plain || current] {
      if (dataCenter().level() < level) return createAutoCloseAlert(fmt::format("本副本{}级开启", level));
      if (!reached) return createAutoCloseAlert("先打赢前面的关卡");
      if (!opens) return createAutoCloseAlert("这里已经打赢了");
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

void FubenMapItem::show(const std::shared_ptr<FBMapInfo>& map) {
  const Row row = config().fbMapInfo()[map->mapid()];
  if (const auto picture = row.text("mapImage"); picture != picture_) {
    sheet("map/map/" + picture + ".plist");
    mapSpr.setFrame(picture + ".jpg");
    picture_ = picture;
  }
  stagesNod.removeAllChildren();
  stages_.clear();
  shipSpr.setVisible(false);
  shipSpr.stopAllActions();
  for (const Row& place : row.rows("mapItems")) {
    const Row stage = config().fbInfo()[place.num("fbID")];
    if (!stage || kindOf(stage) == hiddenEnemy) continue;  // those are met, not sailed to
    auto& piece = stages_.emplace_back(makePiece<FubenStage>());
    const Point at = {float(place.num("posX")), float(place.num("posY"))};
    piece->node().setAnchor(anchor::centre);
    piece->node().setPosition(at);
    stagesNod.addChild(piece->node().shared());
    piece->show(stage);
    if (!StagesClr::isCurrent(stage)) continue;
    shipSpr.setVisible(true);
    shipSpr.setPosition(berth(at, row.rows("mapItems")));
    bob(shipSpr, 4, 1.2);
  }
}

const RegisterPiece<FubenMapItem> registered;
const RegisterPiece<FubenStage> stage;
