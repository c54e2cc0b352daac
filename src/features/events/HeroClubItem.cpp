// The heroes' club: five on the stage, five more below, and a draw of six things.
#include "clock.h"
#include "config.h"
#include "data_center.h"
#include "EventsClr.h"
#include "frames.h"
#include "gear/PeopleInfoPanel.h"
#include "gear/show_hero.h"
#include "icons.h"
#include "keys.h"
#include "page.h"
#include "thing_ids.h"
#include "ways.h"

namespace {

constexpr int kHeroes = 5, kFeatured = 3, kQuality = 4, kVip = 10;
constexpr float kWidth[] = {260, 280, 560, 280, 260};  // of the heroes on the stage

class HeroClubItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_HeroClubItem;
  explicit HeroClubItem(Layout& layout) : BaseItem(layout) {
    button("closeMBn", [this] { close(); });
    button("drawMBn", [] { room<EventsClr>().drawHero(); });
    ui.get<Label>("priceBTF").setText(config().choukaLimitConfig().num("julebuDiamondNeed"));
    on<JulebuShowResultMessage>([this] { show(); });
    client().send(JulebuShowRequestMessage());
    sparkle(right_, {610, 464}, 1.5f);
    sparkle(left_, {30, 364}, 1);
    show();
  }

 private:
  void show() {
    const auto& club = dataCenter().heroClubData;
    Label& deadLine = ui.get<Label>("deadLineBTF");
    deadLine.setVisible(club && dataCenter().vip() < kVip);
    if (!club) return;  // nothing stands there until the answer comes
    deadLine.setText(fmt::format("该活动将在{}天后结束!", club->remainday()));
    for (int i = 0; i < kHeroes; ++i) {
      if (i < club->upcard_size()) showOnStage(i, club->upcard(i));
      if (i < club->downcard_size()) showBelow(i + 1, counterpart(club->downcard(i), thing::hero));
    }
  }

  // As the club has him, whether the player owns him or not.
  static void preview(int id) {
    gameUI().openOrGet<PeopleInfoPanel>().show({.card = stubCard(id, kQuality), .view = HeroView::notOwned});
  }

  void showOnStage(int i, int id) {
    const Row hero = config().cardinfo()[id];
    const auto picture = hero.text("resourceID");
    Sprite& card = ui.get<Sprite>(fmt::format("player{}Spr", i + 1));
    card.setVisible(!picture.empty());
    if (picture.empty()) return;
    sheet("card/card/" + picture + ".plist");
    card.setFrame("card_" + picture + ".png");
    if (card.width() > 0) card.setScale(kWidth[i] / card.width());
    if (i + 1 != kFeatured) return;
    ui.get<Label>("mainNameBTF").setText(hero.text("cardName"));
    onTap(card, [id] { preview(id); });
  }

  void showBelow(int slot, int id) {
    const auto head = getHeadIconById({.id = id, .color = kQuality}, {.kind = RectType::Fang});
    Label& name = ui.get<Label>(fmt::format("name{}BTF", slot));
    name.setText(showIcon(outlet(fmt::format("head{}Nod", slot)), head));
    name.setColor(getColorByColorID(kQuality));
    wire(outlet(fmt::format("player{}MBn", slot)), [id] { preview(id); });
  }

  void sparkle(Timer& next, Point at, float scale) {
    effect("ui_liangdian", outlet("bottomNod"), at,
           {.scale = scale, .over = [this, &next, at, scale] {
              next = after(randomSource().between(1, 5), [this, &next, at, scale] { sparkle(next, at, scale); });
            }});
  }
  Timer left_, right_;
};

const RegisterScreen<HeroClubItem> registered;
const RegisterWay way{kCCB_HeroClubItem, opensSmallPage};

}  // namespace
