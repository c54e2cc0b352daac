#include "manners.h"
#include "account.pb.h"
#include "guide.pb.h"
#include <sstream>

namespace practice {
namespace {

using google::protobuf::FieldDescriptor;

// What every server says by itself, since no question asks for it.
const std::set<std::string> kNews{"LoadPlayerResultMessage",
                                  "PlayerLevelUpResultMessage",
                                  "CardBagFlushMessage",
                                  "CardSuipianFlushMessage",
                                  "EquipBagFlushMessage",
                                  "EquipSuipianBagFlushResultMessage",
                                  "ItemBagFlushMessage",
                                  "GuideRedResultMessage",
                                  "MailPushResultMessage",
                                  "TalkResultMessage",
                                  "ErrorMessage",
                                  "VipChargeDoneResult",
                                  "ShopQueryResultMessage",
                                  "FoodRefreshQueryResultMessage",
                                  "RefreshMapInfoResultMessage",
                                  "GHItemUpdateMessage",
                                  "FightRecordResult"};

bool isDefault(const Message& message, const FieldDescriptor* field) {
  auto& at = *message.GetReflection();
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32: return !at.GetInt32(message, field);
    case FieldDescriptor::CPPTYPE_INT64: return !at.GetInt64(message, field);
    case FieldDescriptor::CPPTYPE_BOOL: return !at.GetBool(message, field);
    case FieldDescriptor::CPPTYPE_STRING: return at.GetString(message, field).empty();
    default: return false;
  }
}

void leaveOutDefaults(Message& message) {
  auto& at = *message.GetReflection();
  std::vector<const FieldDescriptor*> fields;
  at.ListFields(message, &fields);
  for (auto* field : fields) {
    const bool holds = field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
    if (holds && field->is_repeated())
      for (int i = 0; i < at.FieldSize(message, field); ++i)
        leaveOutDefaults(*at.MutableRepeatedMessage(&message, field, i));
    else if (holds) leaveOutDefaults(*at.MutableMessage(&message, field));
    else if (!field->is_repeated() && isDefault(message, field)) at.ClearField(&message, field);
  }
}

bool asUsual(Message&, int&) { return true; }

constexpr struct {
  std::string_view name;
  bool (*say)(Message& message, int& sid);
} kManners[] = {
    // Of one kind of request
    {"refuses", asUsual},
    {"ignores", asUsual},
    {"empties", asUsual},  // answers with nothing in it: there are no events, say
    // Of each login
    {"forgetful", asUsual},  // was started anew whenever a link ends, and knows nobody's session
    {"curt", asUsual},       // refuses it by a number, without a word
    // Of all that it says
    {"quiet", [](Message& said, int& sid) { return sid || kNews.contains(said.GetDescriptor()->name()); }},
    {"vague",  // doesn't tell what it refuses
     [](Message& said, int& sid) {
       if (said.GetDescriptor()->name() == "ErrorMessage") setHeadSid(said, sid = 0);
       return true;
     }},
    {"bare",  // news has no head
     [](Message& said, int& sid) {
       if (!sid) said.GetReflection()->ClearField(&said, said.GetDescriptor()->FindFieldByNumber(1));
       return true;
     }},
    {"lean",  // doesn't send what is 0 or empty
     [](Message& said, int&) {
       leaveOutDefaults(said);
       return true;
     }},
};

// Pilots ask for the version, and without the others nobody gets ashore.
bool isAlwaysAnswered(uint32_t id) {
  return id == messageId<VersionRequestMessage>() || id == messageId<ChoosePlayerRequestMessage>() ||
         id == messageId<LoadPlayerRequestMessage>() || id == messageId<GuideStateRequestMessage>();
}

}  // namespace

void Manners::learn(const std::string& order) {
  std::istringstream words(order);
  Known manner{};
  words >> manner.name >> manner.kind;
  if (manner.name == "none") return void(*this = {});
  if (std::ranges::count(kManners, manner.name, &std::decay_t<decltype(*kManners)>::name) == 0)
    throw std::invalid_argument("no such manner: " + manner.name);
  known_.push_back(manner);
  kinds_.clear();
}

bool Manners::has(std::string_view name) const { return std::ranges::count(known_, name, &Known::name) > 0; }

std::string Manners::meet(uint32_t id, const std::string& kind) {
  if (isAlwaysAnswered(id) || (!isQuestion(id) && !isChange(id))) return "";
  const bool isNew = kinds_.insert(id).second;
  for (auto& manner : known_) {
    if (!manner.id && isNew && (manner.kind == kind || manner.kind == std::to_string(kinds_.size()))) manner.id = id;
    if (manner.id == id) return manner.name;
  }
  return "";
}

bool Manners::say(Message& message, int& sid) const {
  return std::ranges::all_of(kManners, [&](auto& manner) { return !has(manner.name) || manner.say(message, sid); });
}

}  // namespace practice
