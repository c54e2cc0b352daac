#include "gains.h"

#include "attributes.h"
#include "config.h"
#include "data_center.h"
#include "gear_slots.h"
#include "rules.h"

namespace {

constexpr int kNameToValue = 6;

// What the last step of a wing's colour has added to this attribute.
double qualityGain(const Row& gear, int color, std::string_view field) {
  if (color < 2) return 0;
  const Row step = nextColour(gear.id(), color - 1);
  return step && step.text("addField") == field ? step.real("addValue") : 0;
}

double valueOf(const Row& gear, const AttributeName& info, int color) {
  if (info.field.empty() || !gear.has(info.field)) return 0;
  const double value = gear.real(info.field);
  return value == 0 ? 0 : value + qualityGain(gear, color, info.field);
}

}  // namespace

// Rounds a little, so that sums such as 0.1 + 0.2 read "0.3".
std::string Gain::figure() const { return fmt::format("{:.14g}{}", value, percent ? "%" : ""); }
std::string Gain::text() const { return (value > 0 ? "+" : "") + figure(); }

Gain gainOf(int attribute, double value) {
  const auto info = getInfoName(attribute);
  return {std::string(info.label), value, info.percent, attribute};
}

Gain mainGain(const Row& gear, int level, int color) {
  const int id = gear.num("mainPropID");
  const auto info = getInfoName(id);
  if (info.field.empty() || !gear.has(info.field)) return {};
  const double grown = (std::max(level, 1) - 1) * gear.real("promoteValue");
  return gainOf(id, gear.real(info.field) + grown + qualityGain(gear, color, info.field));
}

std::vector<Gain> otherGains(const Row& gear, int color) {
  std::vector<Gain> all;
  for (int id = 1; id < attribute::count; ++id) {
    if (id == gear.num("mainPropID")) continue;
    if (const double value = valueOf(gear, getInfoName(id), color); value != 0) all.push_back(gainOf(id, value));
  }
  return all;
}

int topLevel(int type) {
  if (type != kPet) return std::min(dataCenter().level(), int(config().equipLevelUpConfig().size()));
  int top = 0;
  for (const Row level : config().table("petLevelUpConfig")) top = std::max(top, level.id());
  return top;
}

Row nextColour(int wings, int quality) {
  return config().table("equipChibangColorUpConfig")[fmt::format("{}_{}_{}", wings, quality, quality + 1)];
}

void showMain(Label& name, Label& value, const Row& gear, int level, bool colon, int color) {
  const bool forRace = gear.num("mainPropOnlyAddRace") != 0;
  value.setVisible(!forRace);
  if (forRace) return name.setText(raceGain(gear));
  const Gain gain = mainGain(gear, level, color);
  name.setText(gain.name + (colon ? ":" : ""));
  value.setText(gain.text());
  value.setX(name.x() + name.width() + kNameToValue);
}

std::string raceGain(const Row& gear, std::string_view worn) {
  const Row extra =
      config().table("equipRaceExtraConfig")[fmt::format("{}_{}", gear.id(), gear.rows("raceAdd")[0].num())];
  return fmt::format("{}{}额外加成", worn, extra.text("raceName"));
}

void typeBadge(Sprite& badge, int type, int largest) {
  static const std::map<int, const char*> frames{
      {1, "wuqi.png"}, {2, "fangju.png"},    {3, "shipin.png"}, {4, "zhanxue.png"},  {5, "beishi.png"},
      {6, "spar.png"}, {7, "shizhuang.png"}, {8, "huiji.png"},  {10, "chongwu.png"}, {20, "baoshi.png"}};
  const auto found = frames.find(type);
  if (found != frames.end() && type <= largest) badge.setFrame(found->second);
}
