// The lines that bring any player into any state.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "deeds.h"
#include "goods.h"
#include "world.h"
#include <google/protobuf/util/json_util.h>

namespace practice {
namespace {

template <class T> T next(std::istream& words, T otherwise = {}) {
  T value;
  return words >> value ? value : otherwise;
}

void parse(const std::string& json, Message& into) {
  auto parsed = google::protobuf::util::JsonStringToMessage(json, &into);
  if (!parsed.ok()) throw std::invalid_argument(parsed.ToString());
}

const Command level("level",
                    [](Player& player, std::istream& words) { setLevel(player, std::max(1, next<int>(words))); });

const Command grantAnything("grant", [](Player& player, std::istream& words) {
  int id = next<int>(words), count = next<int>(words, 1);
  grant(player, id, count, next<int>(words));
});

const Command setField("set", [](Player& player, std::istream& words) {
  auto field = next<std::string>(words), value = next<std::string>(words);
  RoleBaseInfo change;
  parse(fmt::format("{{\"{}\":\"{}\"}}", field, value), change);
  player.role().MergeFrom(change);
  if (field == "vip") countPurchases(player);
});

// "did 55 won stage": so often before.
const Command done("did", [](Player& player, std::istream& words) {
  const int count = next<int>(words);
  std::string name;
  std::getline(words >> std::ws, name);
  did(player, Deed{name.c_str()}, 0, count);
});

// "chance 7": from here on chance brings the same in every play.
const Command chance("chance",
                     [](Player& player, std::istream& words) { player.number(saved::rolls) = next<int>(words); });

const Command time("time", [](Player& player, std::istream&) {  // what it is now, and all that is due
  moveOn(player);
  PingResultMessage clock;
  clock.set_systime(player.now());
  player.push(clock);
});

const Command push("push", [](Player& player, std::istream& words) {
  auto name = next<std::string>(words);
  auto message = player.world.make(name);
  if (!message) throw std::invalid_argument("no such message: " + name);
  std::string rest;
  std::getline(words >> std::ws, rest);
  if (rest.starts_with('{')) {
    parse(rest, *message);
  } else {
    player.read(*message, rest);
  }
  player.push(*message);
});

}  // namespace
}  // namespace practice
