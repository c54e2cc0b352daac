#include "effect.h"

#include "action.h"
#include "director.h"
#include "sheet_registry.h"

std::shared_ptr<UIEffect> UIEffect::play(const std::string& name, Node& parent, Point at, const EffectOptions& options) {
  auto effect = std::make_shared<UIEffect>();
  effect->options_ = options;
  effect->path_ = fmt::format("ui_effect/{0}/{0}", name);
  if (options.kind == EffectOptions::skeletal) {
    effect->path_ += ".json";
    skeletons().load(effect->path_);
    effect->node_ = std::make_shared<Skeleton>(name);
  } else {
    effect->path_ += ".plist";
    sheetRegistry().addPlistToCache(effect->path_);
    effect->node_ = std::make_shared<Sprite>();
    for (int i = 1, n = frames().countIn(effect->path_); i <= n; ++i)
      effect->animation_.frames.push_back(fmt::format("{}_{:02}.png", name, i));
    effect->animation_.delay = options.frameTime;
  }
  auto& node = *effect->node_;
  node.setAnchor(options.anchor);
  node.setPosition(at);
  node.setScale(options.scale);
  node.setVisible(!options.hidden);
  parent.addChild(effect->node_, options.z);
  effect->playAgain();
  return effect;
}

// The node's running action holds the effect, so that it lives as long as it is seen.
void UIEffect::playAgain() {
  if (!node_) return;
  auto self = shared_from_this();
  if (auto* skeleton = dynamic_cast<Skeleton*>(node_.get()))
    return skeleton->play(options_.action, [self](const std::string& event) {
      if (event == "over") self->ended();
    });
  node_->stopAllActions();
  auto pass = act::sequence(act::frames(animation_), act::call([self] { self->ended(); }));
  node_->run(options_.loop ? act::forever(std::move(pass)) : std::move(pass));
}

void UIEffect::ended() {
  auto self = shared_from_this();
  if (options_.over) options_.over();
  if (!options_.loop) stop();
}

void UIEffect::changeSpr(const std::string& bone, const std::string& frame) {
  if (auto* skeleton = dynamic_cast<Skeleton*>(node_.get())) skeleton->setBoneFrame(bone, frame + ".png");
}

void UIEffect::stop() {
  auto node = std::exchange(node_, nullptr);
  if (!node) return;
  options_.over = nullptr;
  node->stopAllActions();
  node->removeFromParent();
  if (options_.kind == EffectOptions::skeletal) skeletons().remove(path_);
  else sheetRegistry().release(path_);
}

UIEffect::~UIEffect() { stop(); }
