// Letters to a player: results of the night, presents, whatever needs words. They bring their gifts when he takes them.
//   write(player, {.title = "竞技场第48名奖励", .text = "...", .gifts = prize, .from = mail_pb::arenaSender});
#pragma once
#include "goods.h"
#include "mail.pb.h"

namespace practice {

namespace mail_pb = netmessage::mail_pb;
struct Letter {
  std::string title, text;
  Awards gifts = {};
  mail_pb::SENDER_TYPE from = mail_pb::systemSender;
};
void write(Player& player, const Letter& letter);

}  // namespace practice
