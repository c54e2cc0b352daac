// The small framed pictures of things and heroes, the same on every screen.
//   showIcon(item1Nod, getLayerByItemID(award));              in the middle of a node, in place of the one before
//   nameTTF.setText(getHeadIconById(CardView::of(card)).name);
// An icon's position is the middle of its plate, which is 100 x 100. An id without a row shows a plain icon.
#pragma once
#include "quality.h"
#include "views.h"

struct Icon {
  std::shared_ptr<Node> node;
  std::string name;  // "" for an id without a row
};
// Gives back the icon's name.
std::string showIcon(Node& holder, const Icon& icon, float scale = 1);

struct ItemLook {
  int quality = 0;                 // of heroes and equipment; 0: its own
  int64_t count = 1;               // shown from 2 up
  RectType kind = RectType::Yuan;  // of heroes without a quality given
  int level = 0;                   // of equipment; 0: not shown
  bool opened = false;             // of repair boxes
  bool noSuit = false;             // without the mark of a suit
  bool exclusive = false;          // marked as exclusive instead
};
Icon getLayerByItemID(int itemID, const ItemLook& look = {});
Icon getLayerByItemID(const AwardView& award);
Icon getEquipIconByData(const EquipView& equip);

struct HeadLook {
  std::optional<HealthView> health;  // hit points and rage
  bool grey = false;
  RectType kind = RectType::Yuan;
  bool type = false;  // its type in place of its race
  bool noRage = false;
};
Icon getHeadIconById(const CardView& card = {}, const HeadLook& look = {});      // without a card: an empty place
Icon getHeadIconByIdForTujian(const CardView& card, const HeadLook& look = {});  // no stage, no level
Icon getHeadIconByIdForGuozhan(const CardView& card = {}, bool grey = false);    // a soldier of the country war
Icon getCardTalentIcon(int talentID, int quality, RectType kind = RectType::Fang);

// A picture alone, on a sprite of the layout.
void showEquipIcon(Sprite& sprite, const std::string& resourceID, std::optional<float> scale = {});
void showWuPinIcon(Sprite& sprite, const std::string& resourceID, std::optional<float> scale = {});
void showHeadIcon(Sprite& sprite, int cardID);
void showMoneyIcon(Sprite& sprite, int itemID);  // as wide as the one before

// Content cut to the shape of a frame.
std::shared_ptr<Node> getClippingIcon(std::shared_ptr<Node> content, Size size,
                                      std::string_view mask = "circle_mask.png");
// A round head in its ring, which shows the quality of an honour item.
std::shared_ptr<Node> roundHead(int cardID, float size = 70, int honorID = 0);
void showHead(Node& holder, int cardID, float size = 70, int honorID = 0);  // in its middle; without a card an anchor
std::shared_ptr<Node> guildEmblem(int logo, float size = 76);               // the picture of an equipment or a talent
