#include "player.h"
#include "account.pb.h"
#include "world.h"

namespace practice {

void Player::read(Message& into, const std::string& key) const {
  auto found = messages_.find(keyOf(into, key));
  if (found != messages_.end()) {
    into.CopyFrom(*found->second);
  } else {
    world.fill(into, key);
  }
}

Message& Player::keep(const Message& kind, const std::string& key) {
  auto& kept = messages_[keyOf(kind, key)];
  if (!kept) {
    kept.reset(kind.New());
    world.fill(*kept, key);
  }
  return *kept;
}

RoleBaseInfo& Player::role() { return *of<LoadPlayerResultMessage>().mutable_rolebaseinfo(); }

bool Player::exists() { return !role().playeruid().empty(); }

void Player::push(const Message& message) {
  pushes_.emplace_back(message.New());
  pushes_.back()->CopyFrom(message);
}

void Player::load(const Role& from) {
  role_.mutable_numbers()->insert(from.numbers().begin(), from.numbers().end());
  for (auto& [name, packed] : from.messages()) {
    auto message = world.make(name.substr(0, name.find(' ')));   // nullptr: a class of another build
    if (message && packed.UnpackTo(message.get())) messages_[name] = std::move(message);
  }
}

void Player::store(Role& into) const {
  into = role_;
  for (auto& [name, message] : messages_) (*into.mutable_messages())[name].PackFrom(*message);
}

}  // namespace practice
