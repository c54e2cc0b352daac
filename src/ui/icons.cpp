#include "icons.h"

#include "config.h"
#include "sheet_registry.h"
#include "equip_types.h"
#include "thing_ids.h"
#include "things.h"

namespace {

constexpr float kPlate = 100;
constexpr int kIconTag = 77, kRage = 5;

// A picture has a sheet of its own, loaded when it is first needed.
bool setPicture(Sprite& sprite, const std::string& folder, const std::string& id, const std::string& frame) {
  if (id.empty()) return false;
  if (!frames().has(frame)) sheetRegistry().borrow(fmt::format("{}/{}.plist", folder, id));
  return sprite.setFrame(frame);
}
bool setHead(Sprite& sprite, const std::string& id) {
  return setPicture(sprite, "card/head", id, fmt::format("head_{}.png", id));
}
bool setEquip(Sprite& sprite, const std::string& id) {
  return setPicture(sprite, "item/equip", id, fmt::format("equip_{}.png", id));
}
bool setThing(Sprite& sprite, const std::string& id) {
  return setPicture(sprite, "item/item", id, fmt::format("item_{}.png", id));
}
bool setTalent(Sprite& sprite, const std::string& id) { return setPicture(sprite, "card/talent", id, id + ".png"); }

// Plate, picture and rim, and what stands on them. Positions count from the plate's lower left corner.
struct Plate {
  std::shared_ptr<Node> node = std::make_shared<Node>(Size{kPlate, kPlate});
  Sprite& back = add("frame1.png", {60, 50});
  Sprite& picture = add("null.png", {50, 50});
  Sprite& front = add("foursquare1.png", {50, 50});

  Sprite& add(std::string_view frame, Point at) {
    auto& sprite = node->add<Sprite>();
    if (!frame.empty()) sprite.setFrame(frame);
    sprite.setPosition(at);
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
  void rim(int quality, RectType kind) { showIconBg(back, front, std::max(quality, 1), kind); }
};

bool hasLevels(const Row& equip) {
  const int type = equip.num("type");
  return type != kAccessory && type != kBoots && type != kCrystal;
}

// How a thing looks on its plate.
struct Item {
  std::string name;
  int quality = 1;
  RectType kind = RectType::Fang;
  bool fragment = false;
};

// What has no case of its own has a picture by its row, as money has.
Item fill(Plate& plate, int id, const Thing& thing, const ItemLook& look) {
  const auto picture = [&](bool found, float scale) {
    if (found) plate.picture.setScale(scale);
  };
  const Row& row = thing.row;
  switch (kindOf(id)) {
    case thing::hero: {
      picture(setHead(plate.picture, row.text("resourceID")), 0.9f);
      const bool given = look.quality != 0;
      return {thing.name(), given ? look.quality : row.num("colorID"), given ? RectType::Yuan : look.kind};
    }
    case thing::gear:
      picture(setEquip(plate.picture, row.text("resourceID")), 0.6f);
      return {thing.name(), look.quality >= 2 ? look.quality : row.num("colorID")};
    case thing::item:
      picture(setThing(plate.picture, row.text("resourceID")), 0.6f);
      return {thing.name(), row.num("colorID")};
    case thing::heroFragment: {
      const Row hero = config().cardinfo()[counterpart(id, thing::hero)];
      picture(setHead(plate.picture, hero.text("resourceID")), 0.9f);
      return {thing.name(), 4, RectType::Fang, true};
    }
    case thing::gearFragment: {
      const Row gear = config().equipConfig()[counterpart(id, thing::gear)];
      picture(setEquip(plate.picture, gear.text("resourceID")), 0.6f);
      return {thing.name(), gear.num("colorID"), RectType::Fang, true};
    }
    case thing::box: {
      const auto frame = row.text(look.opened ? "iconInOpen" : "iconInRepair") + ".png";
      picture(row && setPicture(plate.picture, "item/item", "boxes", frame), 0.6f);
      auto name = thing.name();
      if (look.opened)
        for (size_t at; (at = name.find("待")) != std::string::npos;) name.replace(at, std::strlen("待"), "已");
      return {name, row.num("color")};
    }
  }
  picture(row && plate.picture.setFrame(row.text("resourceID") + ".png"), id == coin::stamina ? 0.5f : 1);
  return {thing.name(), row.has("colorID") ? row.num("colorID") : row ? 2 : 1};
}

void showHealth(Plate& plate, const HealthView& health, bool rage) {
  plate.add("blood_bg.png", {50, 87});
  auto bar = std::make_shared<Bar>("blood.png");
  bar->setPosition(50, 87);
  bar->setPercent(std::floor(float(health.hp / std::max(health.hpLimit, 1.) * 100)));
  plate.node->addChild(bar);
  for (int i = 1; rage && i <= kRage; ++i) {
    auto& pip = plate.add(i <= health.rage ? "anger_h.png" : "anger_n.png", {57 + float(i - 3) * 12, 77});
    pip.setScale(0.7f);
  }
}

// A picture cut round, in a ring.
std::shared_ptr<Node> ringed(std::shared_ptr<Node> picture, float size, int honorID = 0) {
  auto round = std::make_shared<Node>(Size{size, size});
  auto& ring = round->add<Sprite>("ring.png");
  setHonorColor(ring, honorID);
  auto& ground = round->add<Sprite>("disc.png");  // gear has a clear one
  ground.setPosition(size / 2, size / 2);
  ground.setScale(size / ground.width());
  ground.setZ(-2);
  auto clip = getClippingIcon(std::move(picture), {size, size});
  clip->setPosition(size / 2, size / 2);
  ring.setPosition(size / 2, size / 2);
  ring.setScale(size * 1.04f / ring.width());
  round->addChild(clip, -1);
  return round;
}

// What the head icons of one kind of screen have.
struct Marks {
  bool race = false, level = false, stage = false, soldier = false;
};

Icon head(const CardView& card, const HeadLook& look, const Marks& marks) {
  Plate plate;
  if (!card.id) return {plate.node, ""};
  const Row row = config().cardinfo()[card.id];
  if (setHead(plate.picture, row.text("resourceID"))) plate.picture.setScale(0.9f);
  if (marks.soldier) {
    plate.back.setFrame("frame6.png");
    plate.front.setFrame("duiwukuang.png");
  } else {
    plate.rim(card.color ? card.color : row.num("colorID"), look.kind);
  }
  if (look.health && look.health->hp > 0) showHealth(plate, *look.health, !look.noRage);
  auto& stage = plate.add("", {10, 86});
  if (marks.stage && card.stage) showStageBg(stage, card.sparColor);
  const Color number = look.grey ? Color{105, 105, 105} : Color{65, 105, 225};
  if (stage.frame()) plate.text(std::to_string(card.stage), {10, 87}, 18, number, {255, 255, 255});
  auto& badge = plate.add("", {85, 15});
  if (marks.race && look.type) showTypeIcon(badge, row.num("typeID"));
  else if (marks.race) showRaceIcon(badge, row.num("raceID"));
  badge.setScale(look.type ? 0.8f : 0.7f);
  for (auto* sprite : {&plate.back, &plate.picture, &plate.front, &stage, &badge}) sprite->setGrey(look.grey);
  if (marks.level && card.level) plate.level(card.level);
  return {plate.node, row.text("cardName")};
}

}  // namespace

std::string showIcon(Node& holder, const Icon& icon, float scale) {
  holder.removeChildByTag(kIconTag);
  if (!icon.node) return icon.name;
  icon.node->setPosition(holder.width() / 2, holder.height() / 2);
  icon.node->setScale(scale);
  holder.addChild(icon.node, 0, kIconTag);
  return icon.name;
}

Icon getLayerByItemID(int id, const ItemLook& look) {
  Plate plate;
  const Thing thing = thingOf(id);
  const Item item = fill(plate, id, thing, look);
  plate.rim(item.quality, item.kind);
  if (kindOf(id) == thing::gear && thing.row) {
    if (look.exclusive) plate.add("czhuanshujiaobiao.png", {26, 77});
    else if (!look.noSuit && thing.row.num("taozhuangID")) plate.add("ctaozhuangjiaobiao.png", {26, 77});
    if (look.level && hasLevels(thing.row)) plate.level(look.level);
  }
  if (item.fragment) plate.add("SP_jiao.png", {50, 50});
  if (look.count > 1) {
    auto& count = plate.text(fmt::format("x{}", look.count), {95, 15}, 22, {255, 226, 120});
    count.setOutline(Color{0, 0, 0}, 2);
    count.setAnchor(anchor::right);
    count.setFit(88);
  }
  return {plate.node, item.name};
}

Icon getLayerByItemID(const AwardView& award) {
  return getLayerByItemID(award.id, {.quality = award.color, .count = award.num});
}

Icon getEquipIconByData(const EquipView& equip) {
  const Row row = config().equipConfig()[equip.id];
  const bool own = equip.color < 2 || row.num("type") == kPet;
  auto icon = getLayerByItemID(equip.id, {.quality = own ? 0 : equip.color, .level = equip.level});
  if (const Row stone = config().equipConfig()[equip.stoneID]) {
    auto gem = std::make_shared<Sprite>();
    if (setEquip(*gem, stone.text("resourceID"))) gem->setScale(34 / gem->width());
    auto socket = ringed(gem, 32);
    socket->setPosition(82, 18);
    icon.node->addChild(socket);
  }
  return icon;
}

Icon getHeadIconById(const CardView& card, const HeadLook& look) {
  return head(card, look, {.race = true, .level = true, .stage = true});
}
Icon getHeadIconByIdForTujian(const CardView& card, const HeadLook& look) { return head(card, look, {.race = true}); }
Icon getHeadIconByIdForGuozhan(const CardView& card, bool grey) {
  return head(card, {.grey = grey}, {.level = true, .stage = true, .soldier = true});
}

Icon getCardTalentIcon(int talentID, int quality, RectType kind) {
  Plate plate;
  const Row row = config().talentInfo()[talentID];
  setTalent(plate.picture, row.text("resourceID"));
  plate.rim(quality, kind);
  return {plate.node, row.text("talentName")};
}

void showEquipIcon(Sprite& sprite, const std::string& resourceID, std::optional<float> scale) {
  setPicture(sprite, "item/equip", "large_" + resourceID, fmt::format("large_equip_{}.png", resourceID));
  if (scale) sprite.setScale(*scale);
}
void showWuPinIcon(Sprite& sprite, const std::string& resourceID, std::optional<float> scale) {
  setThing(sprite, resourceID);
  if (scale) sprite.setScale(*scale);
}
void showHeadIcon(Sprite& sprite, int cardID) {
  if (setHead(sprite, config().cardinfo()[cardID].text("resourceID"))) sprite.setScale(0.9f);
}

void showMoneyIcon(Sprite& sprite, int itemID) {
  const float width = sprite.width() * sprite.scale();
  if (sprite.setFrame(config().getMoneyInfo()[itemID].text("resourceID") + ".png") && width > 0)
    sprite.setScale(width / sprite.width());
}

std::shared_ptr<Node> getClippingIcon(std::shared_ptr<Node> content, Size size, std::string_view mask) {
  auto clip = std::make_shared<Clip>(mask);
  clip->mask().setScale(size.width / clip->mask().width(), size.height / clip->mask().height());
  clip->setSize(size);
  clip->mask().setPosition(size.width / 2, size.height / 2);
  content->setPosition(size.width / 2, size.height / 2);
  clip->addChild(std::move(content));
  return clip;
}

std::shared_ptr<Node> roundHead(int cardID, float size, int honorID) {
  auto picture = std::make_shared<Sprite>("null.png");
  showHeadIcon(*picture, cardID);
  picture->setScale(size / picture->width());
  return ringed(picture, size, honorID);
}

void showHead(Node& holder, int cardID, float size, int honorID) {
  showIcon(holder, {roundHead(cardID, size, honorID)});
}

std::shared_ptr<Node> guildEmblem(int logo, float size) {
  auto picture = std::make_shared<Sprite>("null.png");
  const Row equip = config().equipConfig()[logo];
  const bool known = equip ? setEquip(*picture, equip.text("resourceID"))
                           : setTalent(*picture, config().talentInfo()[logo].text("resourceID"));
  if (!known) picture->setFrame("sign_shield.png");
  picture->setScale(size / picture->width());
  return ringed(picture, size);
}
