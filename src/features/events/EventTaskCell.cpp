#include "EventTaskCell.h"

#include "draws/presents.h"
#include "rewards.h"
#include "shop/keys.h"

void goRecharge() { gameUI().removeAllUIAndOpen(kCCB_RechargePanel); }

void offer(Piece& cell, const char* button, int price, const std::function<void()>& act,
           const std::function<bool()>& stands) {
  cell.wire(cell.outlet(button), [&cell, price, act, stands] {
    if (!price) return cell.request(act);
    const auto question = [price, stands] { return stands() ? fmt::format("是否支付{}钻石购买礼包？", price) : ""; };
    cell.buy(question, price, [&cell, act] { cell.request(act); });
  });
}

void EventTaskCell::showTask(const TaskLine& line) {
  showRowState(outlet("rowNod"), line.state);
  ui.get<Label>("remarkTTF").setText(line.text);
  Button& drawMBn = outlet("drawMBn");
  drawMBn.setCaption(line.price > 0 ? "购买" : "领取");
  drawMBn.setEnabled(!line.missed);
  if (line.missed) {
    drawMBn.setVisible(true);
    ui.get<Node>("waitSpr").setVisible(false);
  }
  offer(*this, "drawMBn", line.price, line.act, line.stands);
  wire(outlet("rechargeMBn"), goRecharge);
}

void EventTaskCell::show(const TaskLine& line) {
  showTask(line);
  ui.get<Node>("priceNod").setVisible(line.price > 0 && line.state != RowState::done);
  ui.get<Label>("priceTTF").setText(line.price);
  constexpr size_t room = 4;  // for others the row scrolls
  constexpr float scale = 0.84f, step = 124 * scale;
  Node& awardNod = outlet("awardNod");  // from its left edge on
  awardNod.setSize({step * float(std::min(line.awards.size(), room)), awardNod.height()});
  showRewards(awardNod, line.awards, {.step = step, .scale = scale, .names = true});
}

void OnlyTaskCell::show(const OnlyTask& task) {
  showTask(task.line);
  showPresents(outlet("awardNod"), task.line.awards);
}

namespace {
const RegisterPiece<EventTaskCell> one;
const RegisterPiece<OnlyTaskCell> only;
}  // namespace
