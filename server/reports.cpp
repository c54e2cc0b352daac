#include "reports.h"

#include "answers.h"
#include "fight.pb.h"

namespace practice {
namespace {

FightRecordResult tell(const FightHistoryQueryRequest& asked, Player& player) {
  FightRecordResult record;
  if (!player.read(record, "report " + asked.historykey())) throw Refused{"这场战斗没有录上"};
  return record;
}

const Answers registered{tell};

}  // namespace

std::string keepReport(Player& player, const std::string& room, const FightRecordResult& record) {
  const std::string key = fmt::format("{} {}", room, player.number("reports " + room)++ % kReports);
  player.of<FightRecordResult>("report " + key) = record;
  return key;
}

}  // namespace practice
