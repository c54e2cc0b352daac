// A real practice server for a test on the Stage: it answers at once, and the test can reach into its world.
#pragma once
#include "account.pb.h"
#include "data_center.h"
#include "equip.pb.h"
#include "item.pb.h"
#include "server/answers.h"
#include "server/world.h"
#include "whole_game.h"
#include "zhenrong.pb.h"

struct Server {
  practice::World world{[] {
    PracticeOptions options;
    options.warn = [](const std::string&) {};
    return options;
  }()};
  practice::Player& player = world.player("tester", 1);
  int asked = 0;  // how many requests have come

  Server() {
    player.role().set_playeruid("7");
    client().connect([this](std::string_view frame) {
      std::string bytes(frame);
      for (auto& request : decodeFrames(bytes).messages) {
        ++asked;
        send(practice::respond(request, player));
      }
    });
  }
  void send(const std::vector<std::unique_ptr<Message>>& messages) {
    for (auto& one : messages)
      client().receive(encodeFrame(messageId(*one), uint32_t(headSid(*one)), one->SerializeAsString()));
  }
  void command(const std::string& name, const std::string& rest = "") {
    std::istringstream words(rest);
    practice::Command::all().at(name)(player, words);
  }
  // The client gets the bags as they are.
  void tell() {
    player.takePushes();
    dataCenter().setRoleBaseInfo(player.role());
    dataCenter().setCardBagData(player.of<CardBagQueryResultMessage>().cards());
    dataCenter().setBeibaoData(player.of<EquipBagQueryResultMessage>().equips());
    dataCenter().setBaoguoData(player.of<ItemBagQueryResultMessage>().items());
    dataCenter().equipBagChanged();
  }
};
