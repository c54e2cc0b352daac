#include "rewards.h"

#include "config.h"
#include "item_detail.h"
#include "list.h"

namespace {

constexpr int kEntryTag = 78;
constexpr float kNameRoom = 46, kSqueeze = 1.25f;

std::shared_ptr<Node> entry(const AwardView& award, const RewardRow& row) {
  auto node = std::make_shared<Node>();
  const Icon icon = getLayerByItemID(award);
  icon.node->setScale(row.scale);
  node->addChild(icon.node);
  if (row.tap) addClickEventForIcon(*icon.node, {.id = award.id, .quality = award.color});
  if (row.names) {
    auto& name = node->add<Label>(icon.name, textStyle("icon"));
    name.setAnchor(anchor::top);
    name.setY(-icon.node->height() / 2 * row.scale - 6);
    const float room = row.step - 6;
    if (name.width() > room * kSqueeze) {   // a long one takes two lines
      name.setFontSize(18);
      name.setWrap(room);
    } else {
      name.setFit(room);
    }
  }
  return node;
}

// Things and money without their plates. A hero has no small picture: he is named.
std::shared_ptr<Node> smallPicture(const AwardView& award, const Icon& icon, float width) {
  const int kind = award.id / 100000;
  if (kind == 100) return nullptr;
  std::shared_ptr<Node> picture = icon.node;
  if (kind == 103 || kind == 104) {
    auto sprite = std::make_shared<Sprite>("null.png");
    if (kind == 104) showMoneyIcon(*sprite, award.id);
    else showWuPinIcon(*sprite, config().wupingConfig()[award.id].text("resourceID"));
    picture = sprite;
  }
  picture->setScale(width / picture->width());
  return picture;
}

}  // namespace

void showRewardLine(Node& holder, const std::vector<AwardView>& awards, const RewardLine& line) {
  constexpr float gap = 6, apart = 16;
  const float pitch = line.icon * 4 / 3;
  holder.removeChildByTag(kEntryTag);
  auto all = std::make_shared<Node>();
  float x = 0, y = -pitch / 2, width = 0;
  const auto put = [&](const std::shared_ptr<Node>& node, float room) {
    node->setAnchor(anchor::left);
    node->setPosition(x, y);
    all->addChild(node);
    x += room;
    width = std::max(width, x);
  };
  for (const auto& award : awards) {
    const Icon icon = getLayerByItemID(award.id);
    if (auto picture = smallPicture(award, icon, line.icon)) put(picture, line.icon + gap);
    const bool hero = award.id / 100000 == 100, named = line.names && award.id / 100000 != 104;
    const auto number = fmt::format("x {}", award.num);
    auto text = std::make_shared<Label>(hero    ? number + "英雄:" + icon.name
                                        : named ? icon.name + " " + number
                                                : number,
                                        textStyle(line.style));
    put(text, text->width());
    if (line.column) x = 0, y -= pitch;
    else x += apart;
  }
  all->setPosition(0, holder.height());
  all->setScale(std::min(1.f, holder.width() / std::max(width, 1.f)));
  holder.addChild(all, 0, kEntryTag);
}

std::vector<std::shared_ptr<Node>> showRewards(Node& holder, const std::vector<AwardView>& awards,
                                               const RewardRow& row) {
  auto* scroll = dynamic_cast<ScrollView*>(&holder);
  Node& place = scroll ? scroll->content() : holder;
  while (place.childByTag(kEntryTag)) place.removeChildByTag(kEntryTag);
  const float length = row.step * float(awards.size());
  const float room = scroll ? std::max(length, scroll->width()) : holder.width();
  if (scroll) scroll->setContentSize({room, scroll->height()});
  float x = (room - length + row.step) / 2;
  const float y = holder.height() / 2 + (row.names ? kNameRoom / 2 : 0);
  std::vector<std::shared_ptr<Node>> entries;
  for (const auto& award : awards) {
    auto node = entries.emplace_back(entry(award, row));
    node->setPosition(x, y);
    place.addChild(node, 0, kEntryTag);
    x += row.step;
  }
  return entries;
}

std::vector<AwardView> drops(std::vector<AwardView> awards) {
  awards.resize(std::min<size_t>(awards.size(), 4));
  std::erase_if(awards, [](const AwardView& award) { return award.id / 100000 == 108; });
  return awards;
}
