#include "world.h"
#include "account.pb.h"
#include "days.h"
#include "trace.h"
#include <fmt/ranges.h>
#include <fstream>
#include <google/protobuf/struct.pb.h>
#include <google/protobuf/util/json_util.h>

namespace practice {

namespace json = google::protobuf::util;

std::string keyOf(const Message& message, const std::string& key) {
  auto& name = message.GetDescriptor()->name();
  return key.empty() ? name : name + " " + key;
}

World::World(const PracticeOptions& options)
    : tables(options.tables), prices(options.prices), strict(options.strict), warn_(options.warn) {
  if (!warn_) warn_ = [](const std::string& fault) { fmt::print(stderr, "practice server: {}\n", fault); };
  for (auto id : messageIds()) {
    auto kind = createMessageById(id);
    auto& name = kind->GetDescriptor()->name();
    kinds_[name] = std::move(kind);
  }
  std::error_code missing;
  for (auto& file : std::filesystem::directory_iterator(options.data / "answers", missing)) {
    std::ifstream in(file.path(), std::ios::binary);
    google::protobuf::Struct answers;
    const auto whole = json::JsonStringToMessage(std::string(std::istreambuf_iterator<char>(in), {}), &answers);
    if (!whole.ok()) warn(fmt::format("{}: {}", file.path().string(), whole.ToString()));
    for (auto& [name, value] : answers.fields()) {
      auto message = make(name.substr(0, name.find(' ')));
      std::string text;
      auto read = json::MessageToJsonString(value, &text);
      if (message && read.ok()) read = json::JsonStringToMessage(text, message.get());
      if (!message || !read.ok()) {
        warn(fmt::format("{}: \"{}\": {}", file.path().string(), name, message ? read.ToString() : "no such message"));
      } else {
        start_[name] = std::move(message);
      }
    }
  }
}

void World::failed(const std::string& what, const std::exception& why) {
  noteFailure(what, why.what());
  warn(fmt::format("{}: {}\n  {}", what, why.what(), fmt::join(thrownFrom(), "\n  ")));
}

bool World::fill(Message& message, const std::string& key) const {
  auto exact = start_.find(keyOf(message, key));
  auto found = exact != start_.end() ? exact : start_.find(keyOf(message, ""));
  if (found != start_.end()) message.CopyFrom(*found->second);
  return exact != start_.end();
}

std::unique_ptr<Message> World::make(const std::string& className) const {
  auto found = kinds_.find(className);
  return std::unique_ptr<Message>(found == kinds_.end() ? nullptr : found->second->New());
}

Player& World::player(const std::string& account, int server) {
  auto& player = players[fmt::format("{}@{}", account, server)];
  if (!player) player = std::make_unique<Player>(*this, server);
  return *player;
}

const std::vector<Captain>& World::captains(int64_t power) {
  auto& all = captains_[power];
  if (all.empty()) all = makeCaptains(tables, power);
  return all;
}

bool World::nameTaken(const std::string& name, const Player& by) {
  return std::ranges::find(captains(), name, &Captain::name) != captains().end() ||
         std::any_of(players.begin(), players.end(), [&](auto& other) {
           return other.second.get() != &by && other.second->server == by.server &&
                  other.second->role().playername() == name;
         });
}

// Above all others, not by their count: one of them may have been lost.
std::string World::newUid() const {
  int64_t last = 1000000;
  for (auto& [key, player] : players) last = std::max<int64_t>(last, std::atoll(player->role().playeruid().c_str()));
  return std::to_string(last + 1);
}

void World::load(const State& from) {
  for (auto& [key, role] : from.roles()) {
    auto at = key.rfind('@');
    if (at == std::string::npos) continue;
    auto& one = player(key.substr(0, at), std::atoi(key.c_str() + at + 1));
    one.load(role);
    comeHome(one, from.calendar(), from.clockshift());
  }
}

void World::store(State& into) const {
  for (auto& [key, player] : players) player->store((*into.mutable_roles())[key]);
}

}  // namespace practice
