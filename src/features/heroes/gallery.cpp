#include "gallery.h"

#include "data_center.h"
#include "hero_show.h"

void HeroShowCell::show(const Portrait& portrait) {
  showIcon(outlet("headNod"), getHeadIconById(portrait.card, {.grey = portrait.grey, .type = true}));
  ui.get<Label>("nameBTF").setText(portrait.name);
  showStar(ui, "xing", portrait.star, portrait.grey);
  ui.get<Sprite>("nameSpr").setGrey(portrait.grey);
  ui.get<Node>("redSpr").setVisible(portrait.fresh);
  onTap(outlet("headNod"), portrait.look);
}

Gallery::Gallery(Layout& layout)
    : BaseItem(layout),
      tabs_(*this, {"race1MBn", "race2MBn", "race3MBn", "race4MBn", "race5MBn", "race6MBn"}, [this](int tab) {
        for (int i = 0; i < int(races.size()); ++i) {
          ui.get<Node>(fmt::format("race{}BtSpr", i + 1)).setVisible(i == tab);
          ui.get<Node>(fmt::format("race{}MBn", i + 1)).setScale(i == tab ? 1 : 0.84f);
        }
        showRace();
      }) {
  setHeadType(kType_Small);
  button("closeMBn", [this] { close(); });
}

void Gallery::didFinishLaunching() { checkHeroShow(dataCenter().cardBagData()); }

void Gallery::showRaceNews(int race, bool on) {
  const auto tab = std::ranges::find(races, race) - races.begin();
  if (tab < int(races.size())) ui.get<Node>(fmt::format("race{}News", tab + 1)).setVisible(on);
}

namespace {
const RegisterPiece<HeroShowCell> registered;
}
