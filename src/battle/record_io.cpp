#include "record_io.h"

#include <google/protobuf/util/json_util.h>

#include "fb.pb.h"
#include "fight.pb.h"
#include "json.h"
#include "log.h"

namespace {

constexpr int kSlots = 6;
constexpr size_t kMostHits = 200;  // of one cast

bool isSlot(int slot) {
  const bool is = slot != 0 && std::abs(int64_t(slot)) <= kSlots;
  if (!is) warnOnce("a fight record names the slot {}", slot);
  return is;
}

template <class M> CardState stateOf(const M& m) {
  return {m.currentnuqi(), std::max(0, m.currenthp()), m.currenthplimit()};
}

HurtEntry readHurt(const netmessage::fight_pb::OneCardHurtMessage& m) {
  HurtEntry hurt{m.attacked(), {}, stateOf(m)};
  for (auto& result : m.hurtresult())
    hurt.results.push_back({result.hurttype(),
                            {result.hurtvalue().begin(), result.hurtvalue().end()},
                            {result.reserve().begin(), result.reserve().end()}});
  return hurt;
}

CastRecord readCast(const netmessage::fight_pb::HurtDetail& m) {
  const int attacker = std::abs(int64_t(m.attacker())) <= kSlots ? m.attacker() : 0;  // 0: nobody
  CastRecord cast{m.skillid(), m.skilltype(), attacker, m.show(), stateOf(m), {}};
  for (auto& hurt : m.hurt())
    if (cast.hurt.size() < kMostHits && isSlot(hurt.attacked())) cast.hurt.push_back(readHurt(hurt));
  return cast;
}

template <class Items> std::vector<FightCard> readCards(const Items& items) {
  std::vector<FightCard> cards;
  for (auto& m : items)
    if (isSlot(m.pos()))
      cards.push_back({m.cardid(), m.pos(), m.hp(), m.hplimit(), m.nuqi(), m.nuqilimit(), m.skillid(), m.cardcolor(),
                       std::to_string(m.resourceid())});
  return cards;
}

}  // namespace

FightRecord readRecord(const FightRecordResult& m) {
  FightRecord record{{}, m.winpos(), readCards(m.selfcardinfo()), readCards(m.othercardinfo())};
  for (auto& round : m.hurtround()) {
    record.rounds.push_back({round.round(), {}});
    for (auto& detail : round.hurtdetail()) record.rounds.back().casts.push_back(readCast(detail));
  }
  return record;
}

FinalStates::FinalStates(const FightRecord& record) {
  auto at = [this](int slot) -> auto& { return states_[size_t(slot + kSlots)]; };
  for (auto* side : {&record.own, &record.enemy})
    for (auto& card : *side) at(card.pos) = CardState{card.rage, card.hp, card.hpLimit};
  for (auto& round : record.rounds)
    for (auto& cast : round.casts) {
      if (at(cast.attacker)) at(cast.attacker) = cast.after;
      for (auto& hurt : cast.hurt)
        if (at(hurt.attacked)) at(hurt.attacked) = hurt.after;
    }
}

bool FinalStates::ownAlive() const {
  return std::any_of(states_.begin() + kSlots + 1, states_.end(), [](auto& state) { return state && state->hp > 0; });
}

Fight readFight(std::string_view text) {
  auto json = Json::parse(text);
  if (!json || !json->isObject()) throw std::runtime_error("a fight is a JSON object");
  const int id = (*json)["fight"].whole();
  Fight fight{id > 0 ? FightArgs{.stage = id} : FightArgs{.mode = id}};
  for (auto& wave : (*json)["records"].items()) {
    auto record = std::make_shared<FightRecordResult>();
    auto parsed = google::protobuf::util::JsonStringToMessage(wave.dump(), record.get());
    if (!parsed.ok()) throw std::runtime_error(parsed.ToString());
    fight.waves.push_back(std::move(record));
  }
  if (fight.waves.empty()) throw std::runtime_error("a fight has at least one of \"records\"");
  if (id > 0) {  // no server tells how it went
    auto result = std::make_shared<FBOverResultMessage>();
    result->set_fbid(id);
    result->set_success(fight.waves.back()->winpos() > 0);
    result->mutable_fbitem()->set_star(3);
    fight.outcome = std::move(result);
  }
  return fight;
}
