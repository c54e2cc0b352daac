#include "player.h"
#include "account.pb.h"
#include "fight.pb.h"
#include "world.h"

namespace practice {

bool Player::read(Message& into, const std::string& key) const {
  auto found = messages_.find(keyOf(into, key));
  if (found == messages_.end()) return world.fill(into, key);
  into.CopyFrom(*found->second);
  return true;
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

void Player::forget(const std::string& beginning) {
  auto& numbers = *role_.mutable_numbers();
  for (auto at = numbers.begin(); at != numbers.end();)
    at = at->first.starts_with(beginning) ? numbers.erase(at) : std::next(at);
  const auto reports = keyOf(FightRecordResult::default_instance(), beginning);
  std::erase_if(messages_, [&](auto& one) { return one.first.starts_with(reports); });
}

int Player::roll(int sides) {
  std::seed_seq seed{int64_t(std::hash<std::string>{}(role().playeruid())), ++number(saved::rolls)};
  std::mt19937 random(seed);
  return std::uniform_int_distribution(0, std::max(1, sides) - 1)(random);
}

int64_t Player::now() const { return std::time(nullptr) + world.clockShift; }

std::tm localTime(int64_t seconds) {
  const std::time_t time = seconds;
  std::tm local{};
  localtime_r(&time, &local);
  return local;
}

int letters(const std::string& text) {
  return int(std::ranges::count_if(text, [](char c) { return (c & 0xc0) != 0x80; }));
}

int Player::today() const { return int((now() + localTime(now()).tm_gmtoff) / 86400); }

int Player::week() const { return (today() + 3) / 7; }  // day 0 was a Thursday

bool Player::exists() { return !role().playeruid().empty(); }

void Player::push(const Message& message) {
  pushes_.emplace_back(message.New());
  pushes_.back()->CopyFrom(message);
}

void Player::load(const Role& from) {
  role_.Clear();
  messages_.clear();
  role_.mutable_numbers()->insert(from.numbers().begin(), from.numbers().end());
  for (auto& [name, packed] : from.messages()) {
    auto message = world.make(name.substr(0, name.find(' ')));  // nullptr: a class of another build
    if (message && packed.UnpackTo(message.get())) messages_[name] = std::move(message);
  }
}

void Player::store(Role& into) const {
  into.Clear();
  for (auto& [name, value] : role_.numbers())
    if (value)
      (*into.mutable_numbers())[name] = value;  // 0 is what a missing one says, too: ended clocks leave nothing
  for (auto& [name, message] : messages_) (*into.mutable_messages())[name].PackFrom(*message);
}

}  // namespace practice
