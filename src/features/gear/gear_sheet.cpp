#include "gear_sheet.h"

#include "config.h"
#include "gains.h"
#include "rewards.h"

void GainRow::show(const GainLine& line) {
  nameTTF.setText(line.name);
  valueTTF.setText(line.value);
  valueTTF.setX(nameTTF.x() + nameTTF.width() + 8);
}

GearLines linesOf(const Row& gear, int color) {
  GearLines lines;
  for (auto& gain : otherGains(gear, color)) lines.push_back(GainLine{gain.name + ":", gain.text()});
  if (!gear.rows("raceAdd").empty()) {
    const Row extra =
        config().table("equipRaceExtraConfig")[fmt::format("{}_{}", gear.id(), gear.rows("raceAdd")[0].num())];
    const Gain gain = gainOf(extra.num("addPropID"), extra.real("addPropValue"));
    lines.push_back(GainLine{"装备" + extra.text("raceName") + ": " + gain.name, gain.text()});
  }
  if (gear.num("zhuanyou")) {
    const Row bond = config().equipJibanConfig()[gear.id()];
    const Gain gain = gainOf(bond.num("jibanAddPropID"), bond.real("addPropValue"));
    std::set<std::string> names;  // two forms of one hero are one line
    for (const Row hero : bond.rows("jibanCardID"))
      if (auto name = config().cardinfo()[hero.num()].text("cardName"); names.insert(name).second)
        lines.push_back(GainLine{"装备" + name + ": " + gain.name, gain.text()});
  }
  if (auto note = gear.text("fakeDesc"); !note.empty()) lines.push_back(note);
  return lines;
}

void showGearSet(Layout& ui, const Row& set, float top) {
  ui.get<Label>("setTTF").setText("套装:" + set.text("taozhuangName"));
  std::vector<AwardView> members;
  for (const Row member : set.rows("taozhuangList")) members.push_back({.id = member.num()});
  showRewards(ui.get<Node>("membersNod"), members, {.step = 127, .names = true});
  int shown = 0;
  for (int count = 2; count <= 4; ++count) {
    auto& line = ui.get<Node>(fmt::format("set{}Nod", count));
    std::vector<std::string> gains;
    for (const Row step : set.rows("equipTaozhuangItemConfigs"))
      if (step.num("hasNum") == count)
        gains.push_back(step.text("addPropName") + " " + gainOf(step.num("addPropID"), step.real("addValue")).text());
    line.setVisible(!gains.empty());
    if (gains.empty()) continue;
    gains.resize(2);
    ui.get<Label>(fmt::format("set{}aTTF", count)).setText(gains[0]);
    ui.get<Label>(fmt::format("set{}bTTF", count)).setText(gains[1]);
    line.setY(top - 30 * float(shown++));
  }
}

namespace {
const RegisterPiece<GainRow> row;
const RegisterPiece<GainNote> note;
}  // namespace
