#include "cast_layer.h"

#include "action.h"
#include "config.h"
#include "director.h"
#include "sheet_registry.h"
#include "slots.h"
#include "sound_handler.h"

namespace {

// Keeps a picture on a card that moves.
class Following final : public ActionStep {
 public:
  Following(Node& card, float unit) : card_(card.shared()), at_(card.position()), unit_(unit) {}
  double update(Node& node, double) override {
    const Point from = std::exchange(at_, card_->position());
    node.setPosition(node.position() + (at_ - from) * (1 / unit_));
    return -1;
  }

 private:
  const std::shared_ptr<Node> card_;
  Point at_;
  const float unit_;
};

}  // namespace

CastLayer::CastLayer(Battlefield& field) : field_(field), node_(std::make_shared<Node>()) {
  const float unit = display().UIScale;
  node_->setAnchor(anchor::bottomLeft);
  node_->setSize({display().width / unit, display().height / unit});
  node_->setScale(unit);
  field.layerTop().addChild(node_);
}

void CastLayer::close() {
  endAll();
  node_->removeFromParent();
  for (auto& node : behind_) node->removeFromParent();
  behind_.clear();
  for (auto& sheet : std::exchange(sheets_, {}))
    if (SheetRegistry::exists()) sheetRegistry().release(sheet);
}

// Loads a sheet for as long as this plays. Most are loaded already, because the fight's cards keep theirs.
void CastLayer::sheet(const std::string& path) {
  sheetRegistry().addPlistToCache(path);
  sheets_.push_back(path);
}

const EffectLook& CastLayer::look(int id) {
  auto at = looks_.find(id);
  if (at != looks_.end()) return at->second;
  for (auto& path : EffectLook::sheets(id)) sheet(path);
  return looks_[id] = EffectLook::of(id);
}

void CastLayer::sound(int id) const {
  if (const Row row = config().table("clientSoundConfig")[id]) soundHandler().playSkillSound(row.text("sound_name"));
}

std::shared_ptr<Node> CastLayer::darkness(float unit) const {
  constexpr float kEdge = 10;  // the field shakes
  const Size area = Size{size().width + 2 * kEdge, size().height + 2 * kEdge} * unit;
  auto dark = std::make_shared<ColorLayer>(area, Color{0, 0, 0}, 178);
  dark->setPosition(-kEdge * unit, -kEdge * unit);
  return dark;
}

void CastLayer::play(const EffectLook& effect, const std::shared_ptr<Node>& node, std::function<void()> over) {
  effect.play(*node, 0, false, [node = node.get(), over = std::move(over)] {
    node->setVisible(false);
    if (over) over();
  });
}

std::shared_ptr<Node> CastLayer::light(int id, BattleCard& card, Turn turn, std::function<void()> over) {
  const auto& effect = look(id == -1 ? 1 : id);
  if (effect.kind == EffectLook::nothing) {
    if (over) over();
    return nullptr;
  }
  const bool enemy = !card.own() && turn != upright;
  const Point offset = effect.offset + Point{0, effect.behindCard ? 100.f : 0.f};
  const Point place = at(card) + offset * (enemy ? -1 : 1);
  auto node = effect.make();
  if (enemy && turn == turned) node->setRotation(180);
  if (auto* cards = card.node().parent(); cards && effect.behindCard) {
    node->setPosition(place * unit());
    node->setScale(effect.scale * unit());
    cards->addChild(node, card.node().z() - 1);
    behind_.push_back(node);
  } else {
    node->setPosition(place);
    node_->addChild(node, effects);
  }
  node->run(Action(std::make_unique<Following>(card.node(), effect.behindCard ? 1 : unit())));
  play(effect, node, std::move(over));
  return node;
}

void CastLayer::light(int id, Point place) {
  const auto& effect = look(id);
  if (effect.kind == EffectLook::nothing) return;
  auto node = effect.make();
  node->setPosition(place + effect.offset);
  node_->addChild(node, effects);
  play(effect, node, {});
}
