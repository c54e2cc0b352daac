#include "replay.h"

#include <fstream>

#include "account.pb.h"
#include "battle_handler.h"
#include "data_center.h"
#include "director.h"
#include "record_io.h"

bool traceFights(const std::string& file) {
  const auto out = std::make_shared<std::ofstream>(file);
  battleHandler().trace = [out](const std::string& event) {
    *out << fmt::format("{:.2f} {}\n", director().time(), event);
  };
  return bool(*out);
}

Replay::Replay(const std::string& text) {
  auto fight = std::make_shared<Fight>(readFight(text));
  RoleBaseInfo spectator;  // who may choose any speed
  spectator.set_level(60);
  spectator.set_vip(12);
  dataCenter().setRoleBaseInfo(spectator);

  battleHandler().last = std::move(fight);
  battleHandler().playReplay();
}

bool Replay::over() const { return !battleHandler().isInBattle(); }

void Replay::runToEnd() {
  while (!over() && !battleHandler().isOver()) director().step(1.0 / 30);
}
