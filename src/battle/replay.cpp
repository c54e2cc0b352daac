#include "replay.h"

#include <fstream>

#include "account.pb.h"
#include "battle_handler.h"
#include "data_center.h"
#include "director.h"
#include "fb.pb.h"
#include "fight.pb.h"
#include "record_io.h"

Replay::Replay(const std::string& text, const std::string& trace) {
  const auto fight = readFight(text);
  if (!trace.empty()) {
    trace_ = std::make_shared<std::ofstream>(trace);
    if (!*trace_) throw std::runtime_error("cannot write " + trace);
    battleHandler().trace = [out = trace_](const std::string& event) {
      *out << fmt::format("{:.2f} {}\n", director().time(), event);
    };
  }
  RoleBaseInfo spectator;  // who may choose any speed
  spectator.set_level(60);
  spectator.set_vip(12);
  dataCenter().setRoleBaseInfo(spectator);

  for (auto& wave : fight.waves) dataCenter().setLastReplay(wave, wave != fight.waves.front());
  if (fight.id > 0) {  // a replay ends with the result that was shown before
    auto result = std::make_shared<FBOverResultMessage>();
    result->set_fbid(fight.id);
    result->set_success(fight.waves.back()->winpos() > 0);
    result->mutable_fbitem()->set_star(3);
    dataCenter().setLastResult(result);
  }
  battleHandler().playReplay(fight.id);
}

bool Replay::over() const { return !battleHandler().isInBattle(); }

void Replay::runToEnd() {
  while (!over() && !battleHandler().isOver()) director().step(1.0 / 30);
}
