// The burst of light out of which a hero comes. While it lasts nothing beneath it can be touched.
#include "game_ui.h"
#include "hero_poster.h"
#include "keys.h"

namespace {

template <class F> void arriving(F fn) {
  for (auto& [key, open] : gameUI().getAllUI())
    if (auto* screen = dynamic_cast<Arriving*>(open.get())) fn(screen->poster());
}

class DrawCardEffectPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_DrawCardEffectPanel;
  explicit DrawCardEffectPanel(Layout& layout) : BasePanel(layout) {
    layerTouch()->setOpacity(0);
    Node& mainNod = outlet("mainNod");
    const Point middle{mainNod.width() / 2, mainNod.height() / 2};
    gather_ = effect("shilianchoussssss", mainNod, middle, {.kind = EffectOptions::skeletal});
    after(1, [this, &mainNod, middle] {
      effect("shilianchou_baodian", mainNod, middle, {.scale = 4, .z = 2, .over = [this] { close(); }});
    });
    after(1.3, [this] {
      gather_->stop();
      ui.get<Node>("bgLyr").setVisible(false);
      arriving([](HeroPoster& poster) { poster.turn(); });
    });
  }
  bool closesAtOnce() const override { return true; }
  void closed() override {
    arriving([](HeroPoster& poster) { poster.land(); });
  }

 private:
  std::shared_ptr<UIEffect> gather_;
};

const RegisterScreen<DrawCardEffectPanel> registered;

}  // namespace

void burst() {
  gameUI().removeNow(kCCB_DrawCardEffectPanel);
  gameUI().add(kCCB_DrawCardEffectPanel);
}
