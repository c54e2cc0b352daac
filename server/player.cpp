#include "player.h"
#include "account.pb.h"
#include "clock.h"
#include "fight.pb.h"
#include "world.h"

namespace practice {
namespace {

std::unique_ptr<Message> copyOf(const Message* message) {
  std::unique_ptr<Message> copy(message ? message->New() : nullptr);
  if (copy) copy->CopyFrom(*message);
  return copy;
}

// Forgets all entries whose names begin so. `before`, if given, keeps those that it doesn't have yet.
void eraseAll(auto& map, const std::string& beginning, auto* before) {
  for (auto at = map.begin(); at != map.end();) {
    const bool goes = at->first.starts_with(beginning);
    if (goes && before) before->try_emplace(at->first, std::move(at->second));
    at = goes ? map.erase(at) : std::next(at);
  }
}

// Whoever has this UID in the message, at whatever depth, gets this name.
void rename(Message& message, const std::string& uid, const std::string& name) {
  const auto* type = message.GetDescriptor();
  const auto* fields = message.GetReflection();
  if (const auto* who = type->FindFieldByName("playerUID"); who && numberOf(fields->GetString(message, who)) == uid)
    for (auto* word : {"playerName", "name"})
      if (const auto* field = type->FindFieldByName(word)) fields->SetString(&message, field, name);
  std::vector<const google::protobuf::FieldDescriptor*> set;
  fields->ListFields(message, &set);
  for (auto* field : set) {
    if (field->cpp_type() != field->CPPTYPE_MESSAGE) continue;
    if (!field->is_repeated()) rename(*fields->MutableMessage(&message, field), uid, name);
    else
      for (int i = 0; i < fields->FieldSize(message, field); ++i)
        rename(*fields->MutableRepeatedMessage(&message, field, i), uid, name);
  }
}

}  // namespace

bool Player::read(Message& into, const std::string& key) const {
  auto found = messages_.find(keyOf(into, key));
  if (found == messages_.end()) return world.fill(into, key);
  into.CopyFrom(*found->second);
  return true;
}

Message& Player::keep(const Message& kind, const std::string& key) {
  const std::string name = keyOf(kind, key);
  auto& kept = messages_[name];
  if (before_ && !before_->messages.contains(name)) before_->messages[name] = copyOf(kept.get());
  if (!kept) {
    kept.reset(kind.New());
    world.fill(*kept, key);
  }
  return *kept;
}

int64_t& Player::number(const std::string& name) {
  int64_t& number = (*role_.mutable_numbers())[name];
  if (before_) before_->numbers.emplace(name, number);
  return number;
}

RoleBaseInfo& Player::role() { return *of<LoadPlayerResultMessage>().mutable_rolebaseinfo(); }

void Player::rename(const std::string& name) {
  const auto uid = role().playeruid();
  for (auto& [kept, message] : messages_)
    if (message) practice::rename(*message, uid, name);
}

void Player::forget(const std::string& beginning) {
  eraseAll(*role_.mutable_numbers(), beginning, before_ ? &before_->numbers : nullptr);
  eraseAll(messages_, keyOf(FightRecordResult::default_instance(), beginning), before_ ? &before_->messages : nullptr);
}

int Player::roll(int sides) {
  std::seed_seq seed{int64_t(std::hash<std::string>{}(role().playeruid())), ++number(saved::rolls)};
  std::mt19937 random(seed);
  return std::uniform_int_distribution(0, std::max(1, sides) - 1)(random);
}

int64_t Player::now() const { return machineTime() + world.clockShift; }

std::tm localTime(int64_t seconds) {
  const std::time_t time = seconds;
  std::tm local{};
  localtime_r(&time, &local);
  return local;
}

int letters(const std::string& text) {
  return int(std::ranges::count_if(text, [](char c) { return (c & 0xc0) != 0x80; }));
}

int dayOf(int64_t seconds) { return int((seconds + localTime(seconds).tm_gmtoff) / 86400); }

bool Player::exists() { return !role().playeruid().empty(); }

void Player::push(const Message& message) { pushes_.push_back(copyOf(&message)); }

void Player::wholly(const std::function<void()>& act) {
  before_ = {.pushes = pushes_.size()};
  try {
    act();
  } catch (...) {
    for (auto& [name, number] : before_->numbers) (*role_.mutable_numbers())[name] = number;
    for (auto& [name, message] : before_->messages) {
      auto& kept = messages_[name];
      if (message && kept) kept->CopyFrom(*message);  // it stays where others may know it
      else if (message) kept = std::move(message);
      else messages_.erase(name);
    }
    pushes_.resize(before_->pushes);
    before_.reset();
    throw;
  }
  before_.reset();
}

void Player::load(const Role& from) {
  role_.Clear();
  messages_.clear();
  role_.mutable_numbers()->insert(from.numbers().begin(), from.numbers().end());
  for (auto& [name, packed] : from.messages()) {
    auto message = world.make(name.substr(0, name.find(' ')));  // nullptr: a class of another build
    if (message && packed.UnpackTo(message.get())) messages_[name] = std::move(message);
  }
  if (exists() && !role().level()) role().set_level(1);  // it could not be read, and nobody rises from 0
  if (exists()) rename(role().playername());             // older records may have a former name in some places
}

void Player::store(Role& into) const {
  into.Clear();
  for (auto& [name, value] : role_.numbers())
    if (value)
      (*into.mutable_numbers())[name] = value;  // 0 is what a missing one says, too: ended clocks leave nothing
  for (auto& [name, message] : messages_) (*into.mutable_messages())[name].PackFrom(*message);
}

}  // namespace practice
