#include "effect.h"

#include "action.h"
#include "sheet_registry.h"

std::shared_ptr<UIEffect> UIEffect::play(const std::string& name, Node& parent, Point at,
                                         const EffectOptions& options) {
  auto effect = std::make_shared<UIEffect>();
  effect->options_ = options;
  effect->path_ = fmt::format("ui_effect/{0}/{0}", name);
  effect->loaded_ = true;
  std::shared_ptr<Node> node;
  if (options.kind == EffectOptions::skeletal) {
    effect->path_ += ".json";
    skeletons().load(effect->path_);
    node = std::make_shared<Skeleton>(name);
  } else {
    effect->path_ += ".plist";
    sheetRegistry().addPlistToCache(effect->path_);
    node = std::make_shared<Sprite>();
    for (int i = 1, n = frames().countIn(effect->path_); i <= n; ++i)
      effect->animation_.frames.push_back(fmt::format("{}_{:02}.png", name, i));
    effect->animation_.delay = options.frameTime;
  }
  node->setAnchor(options.anchor);
  node->setPosition(at);
  node->setScale(options.scale);
  node->setVisible(!options.hidden);
  effect->node_ = node;
  parent.addChild(node, options.z);
  effect->playAgain();
  return effect;
}

void UIEffect::playAgain() {
  auto node = node_.lock();
  if (!node) return;
  auto self = shared_from_this();
  if (auto* skeleton = dynamic_cast<Skeleton*>(node.get()))
    return skeleton->play(options_.action, [self](const std::string& event) {
      if (event == "over") self->ended();
    });
  node->stopAllActions();
  auto pass = act::sequence(act::frames(animation_), act::call([self] { self->ended(); }));
  node->run(options_.loop ? act::forever(std::move(pass)) : std::move(pass));
}

void UIEffect::ended() {
  auto self = shared_from_this();
  if (auto over = options_.over) over();
  if (!options_.loop) stop();
}

void UIEffect::changeSpr(const std::string& bone, const std::string& frame) {
  if (auto* skeleton = dynamic_cast<Skeleton*>(node())) skeleton->setBoneFrame(bone, frame + ".png");
}

void UIEffect::stop() {
  if (auto node = std::exchange(node_, {}).lock()) node->removeFromParent();
  if (!std::exchange(loaded_, false)) return;
  if (options_.kind == EffectOptions::skeletal) skeletons().remove(path_);
  else if (SheetRegistry::exists()) sheetRegistry().release(path_);  // at the game's end the sheets go first
}

UIEffect::~UIEffect() { stop(); }
