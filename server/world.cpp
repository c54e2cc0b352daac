#include "world.h"
#include "account.pb.h"
#include <google/protobuf/util/json_util.h>

namespace practice {

namespace json = google::protobuf::util;

std::string keyOf(const Message& message, const std::string& key) {
  auto& name = message.GetDescriptor()->name();
  return key.empty() ? name : name + " " + key;
}

World::World(const PracticeOptions& options) : tables(options.tables) {
  for (auto id : messageIds()) {
    auto kind = createMessageById(id);
    auto& name = kind->GetDescriptor()->name();
    kinds_[name] = std::move(kind);
  }
  std::error_code missing;
  for (auto& file : std::filesystem::directory_iterator(options.data / "answers", missing)) {
    auto answers = readJson(file.path());
    if (!answers) {
      options.log(fmt::format("{} is no JSON object", file.path().string()));
      continue;
    }
    for (auto& [name, value] : answers->fields()) {
      auto message = make(name.substr(0, name.find(' ')));
      std::string text;
      if (message && json::MessageToJsonString(value, &text).ok() && json::JsonStringToMessage(text, message.get()).ok()) {
        start_[name] = std::move(message);
      } else {
        options.log(fmt::format("{}: \"{}\" fits no message", file.path().string(), name));
      }
    }
  }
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

bool World::nameTaken(const std::string& name, const Player& by) {
  return std::any_of(players.begin(), players.end(), [&](auto& other) {
    return other.second.get() != &by && other.second->server == by.server && other.second->role().playername() == name;
  });
}

void World::load(const State& from) {
  for (auto& [key, role] : from.roles()) {
    auto at = key.rfind('@');
    if (at != std::string::npos) player(key.substr(0, at), std::atoi(key.c_str() + at + 1)).load(role);
  }
}

void World::store(State& into) const {
  for (auto& [key, player] : players) player->store((*into.mutable_roles())[key]);
}

}  // namespace practice
