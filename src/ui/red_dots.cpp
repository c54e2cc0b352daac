#include "red_dots.h"

#include "config.h"
#include "data_center.h"
#include "guide.pb.h"
#include "rules.h"
#include "split.h"
#include "sprite.h"

namespace {

using netmessage::guide_pb::GuideRedModule;

struct Dot {
  GuideRedModule module;
  int level;  // it waits until the player has passed the one that opens its system
};

bool isOn(const Dot& dot) {
  auto& model = dataCenter();
  if (!model.level()) return false;  // not loaded yet
  if (dot.module == netmessage::guide_pb::card_suipian && !model.cardRedData().empty()) return true;
  return model.redModule(dot.module) == 1 && model.level() > dot.level;
}

const bool registered = [] {
  Layout::onAttribute("red", [](Layout&, Node& node, const std::string& modules) { hangRedDot(node, modules); });
  return true;
}();

}  // namespace

void hangRedDot(Node& node, const std::string& names) {
  std::vector<Dot> modules;
  for (const auto& name : split(names, ' ')) {
    GuideRedModule module;
    if (name.empty()) continue;
    if (netmessage::guide_pb::GuideRedModule_Parse(name, &module))
      modules.push_back({module, minLevelOf(systemWith("red", name))});
    else warnOnce("no red dots for \"{}\"", name);
  }
  if (modules.empty()) return;  // a shared part whose use names none: the screen shows its dot itself
  auto* dot = dynamic_cast<Sprite*>(&node);
  if (!dot) {
    dot = &node.add<Sprite>("news_flag.png");
    dot->setPosition(node.width() - 8, node.height() - 8);
  }
  const auto refresh = [dot, modules] { dot->setVisible(std::ranges::any_of(modules, isOn)); };
  refresh();
  dot->owner().keep(dataCenter().redChanged.connect(refresh));
  dot->owner().keep(dataCenter().roleChanged.connect([refresh](auto&) { refresh(); }));
}

void updateRedCard(Layout& page, std::string_view cardUID) {
  const auto& cards = dataCenter().cardRedData();
  const auto at = cards.find(cardUID);
  const int state = at == cards.end() ? 0 : at->second;
  page.get<Node>("newsJinhuaSpr").setVisible(state == 1 || state == 3);
  page.get<Node>("newsTianfuSpr").setVisible(state == 2 || state == 3);
}
