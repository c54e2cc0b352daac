#include "answers.h"
#include "account.pb.h"
#include "days.h"
#include "dots.h"
#include "registry.h"
#include "talk.pb.h"
#include "world.h"

namespace practice {
namespace {

constexpr uint32_t kResults = 0x10000000;  // ids from here on are the server's own

// "VipChargeQueryRequest" and "VipChargeQueryResult" are the two sides of one exchange.
std::string exchange(const Message& message) {
  std::string_view name = message.GetDescriptor()->full_name();
  for (std::string_view end : {"Message", "Request", "Result"}) {
    if (name.ends_with(end)) name.remove_suffix(end.size());
  }
  return std::string(name);
}

}  // namespace

std::unique_ptr<Message> resultOf(const Message& request) {
  static const auto results = [] {
    std::map<std::string, uint32_t> results;
    for (auto id : messageIds()) {
      if (id >= kResults) results.emplace(exchange(*createMessageById(id)), id);
    }
    return results;
  }();
  auto found = results.find(exchange(request));
  return found == results.end() ? nullptr : createMessageById(found->second);
}

namespace {

// A result tells again what was asked for: the type of the shop, the id of the stage.
void echo(const Message& asked, Message& result) {
  auto* from = asked.GetReflection();
  auto* to = result.GetReflection();
  for (int i = 1; i < asked.GetDescriptor()->field_count(); ++i) {
    auto* field = asked.GetDescriptor()->field(i);
    auto* same = result.GetDescriptor()->FindFieldByName(field->name());
    if (!same || same->cpp_type() != field->cpp_type() || same->is_repeated() || field->is_repeated()) continue;
    if (!from->HasField(asked, field) || to->HasField(result, same)) continue;
    if (field->cpp_type() == field->CPPTYPE_INT32) to->SetInt32(&result, same, from->GetInt32(asked, field));
    if (field->cpp_type() == field->CPPTYPE_STRING) to->SetString(&result, same, from->GetString(asked, field));
  }
}

std::unique_ptr<Message> answer(const Message& asked, Player& player) {
  auto found = answers().find(messageId(asked));
  if (found != answers().end()) {
    if (auto own = found->second(asked, player)) return own;
  }
  auto result = resultOf(asked);
  const bool known = result && player.read(*result);
  if (!known && found == answers().end()) {
    auto& name = asked.GetDescriptor()->name();
    player.world.warn("nobody answers " + name);
    throw Refused{"练习服务器还不会回答" + name};
  }
  if (!result) throw std::logic_error(asked.GetDescriptor()->name() + " has no result that could be sent by itself");
  echo(asked, *result);
  return result;
}

// A new troop has no id yet, and not every troop is looked at in a city.
const std::set<std::string> kMayBeLeftOut{"MakeFormationRequestMessage fID", "CheckZhenrongQueryRequestMessage cityID"};

// Another server may need what this one can do without.
void needAllFields(const Message& asked) {
  auto* type = asked.GetDescriptor();
  for (int i = 1; i < type->field_count(); ++i) {
    auto* field = type->field(i);
    const auto name = type->name() + " " + field->name();
    if (!field->is_repeated() && !asked.GetReflection()->HasField(asked, field) && !kMayBeLeftOut.contains(name))
      throw Refused{"请求缺少字段: " + name};
  }
}

}  // namespace

std::map<uint32_t, Answer>& answers() {
  static std::map<uint32_t, Answer> all;
  return all;
}

void enrolAnswer(uint32_t id, Answer answer) { enrol(answers(), id, std::move(answer)); }

Command::Command(const std::string& name, Fn fn) { enrol(all(), name, fn); }
std::map<std::string, Command::Fn>& Command::all() {
  static std::map<std::string, Fn> all;
  return all;
}

std::unique_ptr<Message> refusal(const std::string& why) {
  auto error = std::make_unique<ErrorMessage>();
  error->set_msg(why);
  return error;
}

std::vector<std::unique_ptr<Message>> respond(const WireMessage& request, Player& player) {
  std::vector<std::unique_ptr<Message>> all;
  auto asked = request.id < kResults ? createMessageById(request.id) : nullptr;
  auto before = player.role().SerializeAsString();
  bool existed = player.exists();
  Role nobody;
  if (!existed) player.store(nobody);
  moveOn(player);
  try {
    if (!asked || !asked->ParseFromString(request.body)) throw Refused{"服务器无法识别该请求"};
    if (player.world.strict) needAllFields(*asked);
    player.wholly([&] { all.push_back(answer(*asked, player)); });
  } catch (const Refused& no) {
    if (no.then) no.then(player);
    all.push_back(refusal(no.what()));
  }
  setHeadSid(*all.front(), int(request.sid));
  if (!player.exists()) player.load(nobody);  // what was asked for before there is a captain isn't his
  refreshDots(player);
  // A role just made isn't pushed: the client asks for it once it is ready for its main screen.
  bool changed = existed && before != player.role().SerializeAsString();
  if (changed && messageId(*all.front()) != messageId<LoadPlayerResultMessage>()) {
    player.push(player.of<LoadPlayerResultMessage>());
  }
  for (auto& push : player.takePushes()) {
    setHeadSid(*push, 0);
    all.push_back(std::move(push));
  }
  return all;
}

}  // namespace practice
