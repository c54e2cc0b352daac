#include "CrewCell.h"

#include "config.h"
#include "guozhan.pb.h"
#include "icons.h"

namespace {
constexpr int kMinute = 60, kHour = 3600;
const RegisterPiece<CrewCell> registered;
}  // namespace

void CrewCell::show(const CrewMember& member) {
  auto& name = ui.get<Label>("nameTTF");
  name.setText(showIcon(ui.get<Node>("iconNod"), getHeadIconById(member.card, {.grey = member.rest > 0})));
  name.setColor(getColorByColorID(member.card.color));
  ui.get<Node>("chosenNod").setVisible(member.chosen);
  ui.get<Node>("deadNod").setVisible(member.rest > 0);
  if (member.rest <= 0) return;
  ui.get<Label>("restTTF").setText(member.rest >= kHour ? fmt::format("{}小时后复活", member.rest / kHour)
                                                        : fmt::format("{}分钟后复活", member.rest / kMinute));
}

void offerRevival(Piece& screen, const std::string& cardUID, const std::function<int()>& revived) {
  const auto price = [revived] { return config().table("cardReviveConfig")[revived() + 1]; };
  if (!price()) return createAutoCloseAlert("该英雄今天能复活的次数已达上限!");
  const auto question = [price] { return fmt::format("是否花费{}钻石复活该卡牌，是否继续？", price().num("cost")); };
  screen.buy(question, price().num("cost"), [cardUID] {
    CardReviveRequestMessage asked;
    asked.set_carduid(cardUID);
    client().send(asked);
  });
}
