#include "blessings.h"

#include "tower.pb.h"

namespace {
constexpr std::pair<std::string_view, const char*> kNames[] = {
    {"HP", "血量"},         {"BAOJILV", "暴击"},    {"KANGBAOPROP", "抗暴"}, {"MINGZHONGPROP", "命中"},
    {"SHANBIPROP", "闪避"}, {"GONGJILI", "攻击力"}, {"XIXUEPROP", "吸血"},   {"FANGYU", "防御"}};
}

std::string attributeName(std::string_view key) {
  for (auto& [known, name] : kNames)
    if (known == key) return name;
  return "";
}

BlessingSums::BlessingSums(Piece& screen) : screen_(screen) {
  screen.on<AttributeQueryResultMessage>([this](auto& sums) { show(sums); });
  client().send(AttributeQueryRequestMessage());
}

void BlessingSums::show(const AttributeQueryResultMessage& sums) {
  for (auto& one : sums.attrarray()) {
    auto* label = screen_.find<Label>("num" + one.attributekey() + "TTF");
    if (!label) continue;
    label->setText(fmt::format("+{}%", one.attributevalue()));
    label->setColor(screen_.ui.get<Label>("raisedTTF").style().color);
  }
}
