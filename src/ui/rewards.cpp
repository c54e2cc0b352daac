#include "rewards.h"

#include "config.h"
#include "data_center.h"
#include "item_detail.h"
#include "list.h"
#include "thing_ids.h"

namespace {

constexpr int kEntryTag = 78;
constexpr float kIcon = 100, kBetween = 10, kNameRoom = 46, kUnderIcon = 6, kSqueeze = 1.25f;
constexpr float kLeastSize = 0.8f;  // of a small one: less can't be read

std::shared_ptr<Node> entry(const AwardView& award, const RewardRow& row) {
  auto node = std::make_shared<Node>();
  const Icon icon = getLayerByItemID(award);
  icon.node->setScale(row.scale);
  node->addChild(icon.node);
  if (row.tap) addClickEventForIcon(*icon.node, {.id = award.id, .quality = award.color});
  if (row.names) {
    auto& name = node->add<Label>(icon.name, textStyle("icon"));
    name.setAnchor(anchor::top);
    name.setY(-icon.node->height() / 2 * row.scale - kUnderIcon);
    const float room = row.step - 6;
    if (name.width() > room * kSqueeze) {  // a long one takes two lines
      name.setFontSize(18);
      name.setAlign(Align::centre, VAlign::top);
      name.setBox({room, kNameRoom - kUnderIcon});
    } else {
      name.setFit(room);
    }
  }
  return node;
}

struct Wrapped {
  int lines = 1;
  float scale = 1;
};
// Finds the number of lines that leaves the icons largest.
Wrapped wrapped(int count, Size each, Size room) {
  Wrapped best{1, 0};
  for (int lines = 1; lines <= count; ++lines) {
    const int columns = (count + lines - 1) / lines;
    const float high = lines > 1 ? room.height / (each.height * float(lines)) : 1;  // one line may stand out a little
    const float scale = std::min({1.f, room.width / (each.width * float(columns)), high});
    if (scale > best.scale) best = {lines, scale};
  }
  return count ? best : Wrapped{};
}

// Things and money without their plates. A hero has no small picture: he is named.
std::shared_ptr<Node> smallPicture(const AwardView& award, const Icon& icon, float width) {
  const int kind = kindOf(award.id);
  if (kind == thing::hero) return nullptr;
  std::shared_ptr<Node> picture = icon.node;
  if (kind == thing::item || kind == thing::money) {
    auto sprite = std::make_shared<Sprite>("null.png");
    if (kind == thing::money) showMoneyIcon(*sprite, award.id);
    else showWuPinIcon(*sprite, config().wupingConfig()[award.id].text("resourceID"));
    picture = sprite;
  }
  picture->setScale(width / picture->width());
  return picture;
}

float pitchOf(const RewardLine& line) { return line.icon * 4 / 3; }

std::shared_ptr<Node> smallEntry(const AwardView& award, const RewardLine& line) {
  constexpr float gap = 6;
  auto entry = std::make_shared<Node>(Size{0, pitchOf(line)});
  entry->setAnchor(anchor::topLeft);
  const auto put = [&](const std::shared_ptr<Node>& node, float room) {
    node->setAnchor(anchor::left);
    node->setPosition(entry->width(), entry->height() / 2);
    entry->addChild(node);
    entry->setSize({entry->width() + room, entry->height()});
  };
  const Icon icon = getLayerByItemID(award.id);
  if (auto picture = smallPicture(award, icon, line.icon)) put(picture, line.icon + gap);
  const bool hero = kindOf(award.id) == thing::hero, named = line.names && kindOf(award.id) != thing::money;
  const auto number = fmt::format("x {}", award.num);
  const auto text = hero ? number + "英雄:" + icon.name : named ? icon.name + " " + number : number;
  auto label = std::make_shared<Label>(text, textStyle(line.style));
  put(label, label->width());
  return entry;
}

// Places the pieces side by side, and goes on in the next line where the room ends. Returns the number of lines.
int wrap(const std::vector<std::shared_ptr<Node>>& entries, const RewardLine& line, float room) {
  constexpr float apart = 16;
  float x = 0;
  int lines = 1;
  for (const auto& entry : entries) {
    if (x > 0 && (line.column || x + entry->width() > room + 1)) {
      x = 0;
      ++lines;
    }
    entry->setPosition(x, -pitchOf(line) * float(lines - 1));
    entry->setScale(std::min(1.f, room / std::max(entry->width(), 1.f)));
    x += entry->width() + apart;
  }
  return lines;
}

}  // namespace

void showRewardLine(Node& holder, const std::vector<AwardView>& awards, const RewardLine& line) {
  holder.removeChildByTag(kEntryTag);
  std::vector<std::shared_ptr<Node>> entries;
  for (const auto& award : awards) entries.push_back(smallEntry(award, line));
  // The largest size at which all have room.
  float scale = 1, room = holder.width();
  const auto lines = [&] {
    return line.column ? int(entries.size()) : std::max(1, int(holder.height() / scale / pitchOf(line) + 0.2f));
  };
  for (; scale > kLeastSize && wrap(entries, line, room) > lines(); room = holder.width() / scale) scale -= 0.05f;
  wrap(entries, line, room);
  auto all = std::make_shared<Node>();
  for (const auto& entry : entries) {
    if (entry->y() < -pitchOf(line) * (float(lines()) - 0.5f)) {
      auto& more = all->children().back()->add<Label>("…", textStyle(line.style));
      more.setAnchor(anchor::left);
      more.setPosition(more.parent()->width(), pitchOf(line) / 2);
      break;
    }
    all->addChild(entry);
  }
  all->setPosition(0, holder.height());
  all->setScale(scale);
  holder.addChild(all, 0, kEntryTag);
}

std::vector<std::shared_ptr<Node>> showRewards(Node& holder, const std::vector<AwardView>& awards,
                                               const RewardRow& row) {
  auto* scroll = dynamic_cast<ScrollView*>(&holder);
  Node& place = scroll ? scroll->content() : holder;
  while (place.childByTag(kEntryTag)) place.removeChildByTag(kEntryTag);
  const int count = int(awards.size());
  const float length = row.step * float(count);
  const float room = scroll ? std::max(length, scroll->width()) : holder.width();
  if (scroll) scroll->setContentSize({room, scroll->height()});
  const float high = kIcon * row.scale + (row.names ? kNameRoom : 0);
  const auto [lines, scale] =
      scroll || room <= 0 ? Wrapped{} : wrapped(count, {row.step, high + kBetween}, holder.size());
  const int columns = (count + lines - 1) / lines;
  std::vector<std::shared_ptr<Node>> entries;
  for (int i = 0; i < count; ++i) {
    const int line = i / columns, inLine = std::min(columns, count - line * columns);
    auto node = entries.emplace_back(entry(awards[size_t(i)], row));
    node->setScale(scale);
    node->setPosition(
        room / 2 + (float(i % columns) - float(inLine - 1) / 2) * row.step * scale,
        holder.height() / 2 +
            ((float(lines - 1) / 2 - float(line)) * (high + kBetween) + (row.names ? kNameRoom / 2 : 0)) * scale);
    place.addChild(node, 0, kEntryTag);
  }
  return entries;
}

std::vector<AwardView> asPaid(const std::vector<AwardView>& promised) {
  const Row level = config().playerLevelUp()[dataCenter().level()];
  const int rate = level.has("coinPerExp") ? level.num("coinPerExp") : 0;
  if (!rate) return promised;
  std::vector<AwardView> paid;
  for (auto award : promised) {
    if (award.id == coin::experience) award = {.id = coin::gold, .num = award.num * rate};
    const auto gold = award.id == coin::gold ? std::ranges::find(paid, award.id, &AwardView::id) : paid.end();
    if (gold == paid.end()) paid.push_back(award);
    else gold->num += award.num;
  }
  return paid;
}

std::vector<AwardView> drops(std::vector<AwardView> awards) {
  awards.resize(std::min<size_t>(awards.size(), 4));
  std::erase_if(awards, [](const AwardView& award) { return kindOf(award.id) == thing::package; });
  return awards;
}
