#include "icons.h"

#include "config.h"
#include "sheet_registry.h"

namespace {

constexpr float kPlate = 100;
constexpr int kIconTag = 4108, kTili = 10410006;

// A picture has a sheet of its own, loaded when it is first needed.
bool setPicture(Sprite& sprite, const std::string& folder, const std::string& id, const std::string& frame) {
  if (id.empty()) return false;
  if (!frames().has(frame)) sheetRegistry().addPlistToCache(fmt::format("{}/{}.plist", folder, id));
  if (sprite.setFrame(frame)) return true;
  warnOnce("no picture {}", frame);
  return false;
}
bool setHead(Sprite& sprite, const std::string& id) { return setPicture(sprite, "card/head", id, fmt::format("head_{}.png", id)); }
bool setEquip(Sprite& sprite, const std::string& id) { return setPicture(sprite, "item/equip", id, fmt::format("equip_{}.png", id)); }
bool setThing(Sprite& sprite, const std::string& id) { return setPicture(sprite, "item/item", id, fmt::format("item_{}.png", id)); }

// Plate, picture and rim, and what stands on them. Positions count from the plate's lower left corner.
struct Plate {
  std::shared_ptr<Node> node = std::make_shared<Node>(Size{kPlate, kPlate});
  Sprite& back = add("frame1.png", {60, 50});
  Sprite& picture = add("null.png", {50, 50});
  Sprite& front = add("foursquare1.png", {50, 50});

  Sprite& add(std::string_view frame, Point at, float scale = 1) {
    auto& sprite = node->add<Sprite>(frame);
    sprite.setPosition(at);
    sprite.setScale(scale);
    return sprite;
  }
  Label& text(const std::string& text, Point at, float size, Color color, Color outline = {0, 0, 0}) {
    auto& label = node->add<Label>(text, TextStyle{.font = "bold", .size = size, .color = color, .outline = outline});
    label.setPosition(at);
    return label;
  }
  void level(int level) {
    add("dengjidi.png", {23, 20});
    text(std::to_string(level), {23, 20}, 17, {223, 197, 126}).setFit(34);
  }
  void rim(int quality, RectType kind) { showIconBg(back, front, quality, kind); }
  // What no table knows says so.
  void unknown(int id) { text(std::to_string(id), {50, 20}, 16, {246, 240, 226}).setFit(84); }
};

bool hasLevels(const Row& equip) {
  const int type = equip.num("type");
  return type != 3 && type != 4 && type != 6;
}

// One kind of thing: how its row becomes a name, a picture and a quality.
struct Item {
  Row row;
  std::string name;
  int quality = 1;
  RectType kind = RectType::Fang;
  bool shard = false;
};

Item fill(Plate& plate, int id, const ItemLook& look) {
  const auto picture = [&](bool found, float scale) {
    if (found) plate.picture.setScale(scale);
  };
  const auto hero = [](int number) { return config().cardinfo()[10000000 + number]; };
  const auto equip = [](int number) { return config().equipConfig()[10100000 + number]; };
  const int kind = id / 100000, number = id % 100000;
  switch (kind) {
    case 100: {
      const Row row = hero(number);
      picture(setHead(plate.picture, row.text("resourceID")), 0.9f);
      const bool given = look.quality != 0;
      return {row, row.text("cardName"), given ? look.quality : row.num("colorID"), given ? RectType::Yuan : look.kind};
    }
    case 101: {
      const Row row = equip(number);
      picture(setEquip(plate.picture, row.text("resourceID")), 0.6f);
      return {row, row.text("equipName"), look.quality >= 2 ? look.quality : row.num("colorID")};
    }
    case 103: {
      const Row row = config().wupingConfig()[id];
      picture(setThing(plate.picture, row.text("resourceID")), 0.6f);
      return {row, row.text("itemName"), row.num("colorID")};
    }
    case 104: {
      const Row row = config().getMoneyInfo()[id];
      picture(plate.picture.setFrame(row.text("resourceID") + ".png"), id == kTili ? 0.5f : 1);
      return {row, row.text("itemName"), 2};
    }
    case 105: {
      const Row row = config().cardSuipian()[id];
      picture(setHead(plate.picture, hero(number).text("resourceID")), 0.9f);
      return {row, row.text("name"), 4, RectType::Fang, true};
    }
    case 106: {
      const Row row = equip(number);
      picture(setEquip(plate.picture, row.text("resourceID")), 0.6f);
      return {row, row.text("equipName"), row.num("colorID"), RectType::Fang, true};
    }
    case 111: {
      const Row row = config().repairBox()[id];
      picture(plate.picture.setFrame(row.text(look.opened ? "iconInOpen" : "iconInRepair") + ".png"), 0.6f);
      auto name = row.text("name");
      if (look.opened)
        for (size_t at; (at = name.find("待")) != std::string::npos;) name.replace(at, std::strlen("待"), "已");
      return {row, name, row.num("color")};
    }
  }
  return {};
}

}  // namespace

std::string showIcon(Node& holder, const Icon& icon, float scale) {
  holder.removeChildByTag(kIconTag);
  icon.node->setPosition(holder.width() / 2, holder.height() / 2);
  icon.node->setScale(scale);
  holder.addChild(icon.node, 0, kIconTag);
  return icon.name;
}

Icon getLayerByItemID(int id, const ItemLook& look) {
  Plate plate;
  const Item item = fill(plate, id, look);
  plate.rim(item.row || item.shard ? item.quality : 1, item.kind);
  if (!item.row) plate.unknown(id);
  if (id / 100000 == 101 && item.row) {
    if (look.exclusive) plate.add("czhuanshujiaobiao.png", {26, 77});
    else if (!look.noSuit && item.row.num("taozhuangID")) plate.add("ctaozhuangjiaobiao.png", {26, 77});
    if (look.level && hasLevels(item.row)) plate.level(look.level);
  }
  if (item.shard) plate.add("SP_jiao.png", {50, 50});
  if (look.count > 1) {
    auto& count = plate.text(fmt::format("x{}", look.count), {96, 13}, 22, {237, 199, 40});
    count.setAlign(Align::right);
    count.setAnchor(anchor::right);
    count.setFit(90);
  }
  return {plate.node, item.name};
}

Icon getLayerByItemID(const AwardView& award) { return getLayerByItemID(award.id, {.quality = award.color, .count = award.num}); }

Icon getEquipIconByData(const EquipView& equip) {
  const Row row = config().equipConfig()[equip.id];
  const bool own = equip.color < 2 || row.num("type") == 10;
  auto icon = getLayerByItemID(equip.id, {.quality = own ? 0 : equip.color, .level = equip.level});
  if (const Row stone = config().equipConfig()[equip.stoneID]) {
    auto& socket = icon.node->add<Sprite>("head.png");
    socket.setPosition(83, 20);
    socket.setScale(0.25f);
    auto& gem = icon.node->add<Sprite>();
    gem.setPosition(83, 20);
    if (setEquip(gem, stone.text("resourceID"))) gem.setScale(28 / gem.width());
  }
  return icon;
}

Icon getHeadIconById(const CardView& card, const HeadLook& look) {
  Plate plate;
  if (!card.id) return {plate.node, ""};
  const Row row = config().cardinfo()[card.id];
  if (setHead(plate.picture, row.text("resourceID"))) plate.picture.setScale(0.9f);
  const int quality = card.color ? card.color : row.num("colorID");
  plate.rim(quality ? quality : 1, look.kind);
  if (!row) plate.unknown(card.id);
  if (card.level) plate.level(card.level);
  return {plate.node, row.text("cardName")};
}
Icon getHeadIconByIdForTujian(const CardView& card, const HeadLook& look) { return getHeadIconById(card, look); }
Icon getHeadIconByIdForGuozhan(const CardView& card, bool grey) { return getHeadIconById(card, {.grey = grey}); }

Icon getCardTalentIcon(int talentID, int quality, RectType kind) {
  Plate plate;
  const auto resource = config().talentInfo()[talentID].text("resourceID");
  setPicture(plate.picture, "card/talent", resource, resource + ".png");
  plate.rim(quality, kind);
  return {plate.node, ""};
}

void showEquipIcon(Sprite& sprite, const std::string& resourceID, std::optional<float> scale) {
  setEquip(sprite, resourceID);
  if (scale) sprite.setScale(*scale);
}
void showWuPinIcon(Sprite& sprite, const std::string& resourceID, std::optional<float> scale) {
  setThing(sprite, resourceID);
  if (scale) sprite.setScale(*scale);
}
void showHeadIcon(Sprite& sprite, int cardID) {
  if (setHead(sprite, config().cardinfo()[cardID].text("resourceID"))) sprite.setScale(0.9f);
}

std::shared_ptr<Node> getClippingIcon(std::shared_ptr<Node> content, Size size, std::string_view mask) {
  auto clip = std::make_shared<Clip>(mask);
  clip->mask().setScale(size.width / clip->mask().width(), size.height / clip->mask().height());
  clip->addChild(std::move(content));
  return clip;
}
std::shared_ptr<Node> roundHead(int cardID, float size) {
  auto head = std::make_shared<Sprite>();
  showHeadIcon(*head, cardID);
  if (head->width() > 0) head->setScale(size / head->width());
  return getClippingIcon(head, {size, size});
}
