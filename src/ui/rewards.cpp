#include "rewards.h"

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

}  // namespace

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
