/*
 * Remembers between the server's answers which boxes were under repair, which of them vanished and
 * which raid was won, until the page takes the news.
 */
#include "RobClr.h"

#include "data_center.h"
#include "game_ui.h"
#include "keys.h"
#include "renew.h"
#include "result.h"
#include "rob.pb.h"

RobClr::RobClr() {
  // Otherwise the former player's boxes would count as stolen from the next one.
  keep(dataCenter().playerChanged.connect([this] {
    mended_.clear();
    stolen_.clear();
    won_ = nullptr;
  }));
  on<RobQueryResultMessage>([this](auto& now) {
    // The thefts must be known before the page is brought up, since it takes them when it shows
    // the answer.
    compare(now);
    returnToHub(kCCB_RobItem, kCCB_RobLogPanel);
  });
  store<RobFightResultMessage>(
      [this](std::shared_ptr<RobFightResultMessage> end) { won_ = end->success() ? std::move(end) : nullptr; });
  on<RobZhanbaoDrawResultMessage>([] { say("获得两点体力！"); });
  renewsAfter<RobZhanbaoResultMessage, RobZhanbaoDrawResultMessage>(*this);
  renewsAfter<RobQueryResultMessage, TakeBoxInProtectedResultMessage>(*this);
}

// Finds the stolen boxes: those that were under repair, and now are neither there nor in the warehouse.
void RobClr::compare(const RobQueryResultMessage& now) {
  std::set<std::string> here;
  for (auto& box : now.repairboxstates()) here.insert(box.repairboxuid());
  for (auto& box : now.repairboxitems()) here.insert(box.repairboxuid());
  // The place is the index in the previous answer: if A, B and C were there and B is gone,
  // stolen_[1] gets B's box.
  for (int place = 0; auto& [uid, box] : mended_) {
    if (!here.contains(uid)) stolen_[place] = box;
    ++place;
  }
  mended_.clear();
  for (auto& box : now.repairboxstates()) mended_.emplace_back(box.repairboxuid(), box.repairboxid());
}

const RegisterClr<RobClr> registered;
