#include "grow_dialogs.h"

#include "SuipianDialogPanel.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear_slots.h"
#include "rules.h"
#include "sound_handler.h"
#include "zhenrong.pb.h"

namespace {

// What two pieces, or two states of one, give: the main attribute first.
std::vector<std::pair<Gain, Gain>> compare(std::vector<Gain> before, std::vector<Gain> after) {
  const auto none = [](Gain gain) {
    gain.value = 0;
    return gain;
  };
  std::vector<std::pair<Gain, Gain>> all;
  for (const Gain& gain : before) all.emplace_back(gain, none(gain));
  for (const Gain& gain : after) {
    const auto same = std::ranges::find(all, gain.attribute, [](auto& pair) { return pair.first.attribute; });
    if (same != all.end()) same->second = gain;
    else all.emplace_back(none(gain), gain);
  }
  std::erase_if(all, [](auto& pair) { return pair.first.value == 0 && pair.second.value == 0; });
  return all;
}

std::vector<Gain> gainsAt(const Row& gear, int level, int color = 0) {
  auto all = otherGains(gear, color);
  if (const Gain main = mainGain(gear, level, color); main.value != 0) all.insert(all.begin(), main);
  return all;
}

}  // namespace

void showPiece(Layout& ui, const EquipItem& piece, int largestType, int quality) {
  const Row row = rowOf(piece);
  auto& name = ui.get<Label>("nameBTF");
  name.setText(row.text("equipName"));
  showQuality(name, quality ? quality : row.num("colorID"));
  showEquipIcon(ui.get<Sprite>("iconSpr"), row.text("resourceID"));
  typeBadge(ui.get<Sprite>("typeSpr"), row.num("type"), largestType);
  ui.get<Node>("bangSpr").setVisible(binds(row));
  const auto hero = piece.bindcarduid().empty() ? nullptr : dataCenter().cardBagData().find(piece.bindcarduid());
  auto& bound = ui.get<Label>("bindBTF");
  bound.setVisible(hero != nullptr);
  if (hero) bound.setText("(" + hero->cardname() + ")");
}

std::vector<GrowthLine> grownByLevels(const EquipItem& piece, int more) {
  const Row gear = rowOf(piece);
  const int level = piece.level(), color = piece.color();
  std::vector<GrowthLine> lines{{"等级", std::to_string(level), std::to_string(level + more), ""}};
  const Gain before = mainGain(gear, level, color), after = mainGain(gear, level + more, color);
  if (!before.name.empty()) lines.push_back({before.name, before.figure(), after.figure(), ""});
  for (const Gain& gain : otherGains(gear, color))
    if (gain.value > 0) lines.push_back({gain.name, gain.figure(), gain.figure(), ""});
  return lines;
}

std::vector<GrowthLine> grownByQuality(const Row& gear, int level, int color) {
  std::vector<GrowthLine> lines;
  const int main = mainGain(gear, level, color).attribute;
  for (auto& [before, after] : compare(gainsAt(gear, level, color), gainsAt(gear, level, color + 1))) {
    const double step = after.value - before.value;
    const bool told = step != 0 || before.attribute == main;
    lines.push_back(
        {before.name, before.text(), after.text(), told ? "+" + Gain{"", step, after.percent}.figure() : ""});
  }
  return lines;
}

std::vector<GrowthLine> grownUp(const Row& gear, const Row& next, int level) {
  std::vector<GrowthLine> lines;
  for (auto& [before, after] : compare(gainsAt(gear, level), gainsAt(next, level)))
    lines.push_back({before.name, before.text(), after.text(), ""});
  return lines;
}

void GrowthCell::show(const GrowthLine& growth) {
  ui.get<Label>("nameTTF").setText(growth.name + ":");
  const bool grown = growth.before != growth.after;
  ui.get<Label>("beforeTTF").setText(growth.before);
  auto& arrow = ui.get<Sprite>("arrowSpr");
  arrow.setVisible(!growth.before.empty());
  arrow.setGrey(!grown);
  auto& after = ui.get<Label>("afterTTF");
  after.setText(growth.after);
  after.setColor(styleColor(grown ? "green" : "pale"));
  auto& step = ui.get<Label>("stepTTF");
  step.setText(growth.step);
  step.setX(after.x() + after.width() + 10);
}

FoodSlots::FoodSlots(Piece& screen, const std::function<void()>& choose) {
  for (size_t i = 0; i < count; ++i) {
    icons_[i] = &screen.ui.get<Node>(fmt::format("food{}Nod", i + 1));
    plus_[i] = &screen.ui.get<Node>(fmt::format("plus{}Spr", i + 1));
    screen.button(fmt::format("food{}MBn", i + 1), choose);
  }
}

void FoodSlots::show(const std::vector<Icon>& icons) {
  for (size_t i = 0; i < count; ++i) {
    icons_[i]->removeAllChildren();
    plus_[i]->setVisible(i >= icons.size());
    if (i < icons.size()) showIcon(*icons_[i], icons[i]);
  }
}

MaterialBar::MaterialBar(Piece& screen) : screen_(screen) {}

void MaterialBar::show(int item, int need) {
  show(getLayerByItemID(item, {.quality = config().wupingConfig()[item].num("colorID")}), ownedItems(item), need);
  screen_.onTap(
      screen_.ui.get<Node>("materialNod"), [item] { gameUI().openOrGet<SuipianDialogPanel>().show(item); }, HUGE_VALF);
}

void MaterialBar::show(const Icon& icon, int have, int need) {
  have_ = have;
  need_ = need;
  screen_.ui.get<Label>("materialTTF").setText(showIcon(screen_.ui.get<Node>("materialNod"), icon));
  screen_.ui.get<Label>("materialNumTTF").setText(fmt::format("{}/{}", have, need));
  screen_.ui.get<Bar>("materialBar").setPercent(have >= need ? 100 : 100.f * float(have) / float(need));
}

void grownSound(Piece& screen) {
  soundHandler().playFanfare("ui_composewing", .5, screen);
  screen.ui.run("actionTL");
}

static const RegisterPiece<GrowthCell> registered;
