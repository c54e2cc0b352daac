#include "messages.h"

#include "all_messages.h"

template <class M> struct MessageId;
template <class M> uint32_t messageId() { return MessageId<M>::value; }
#define X(id, module, type)                                                                         \
  template <> struct MessageId<netmessage::module::type> : std::integral_constant<uint32_t, id> {}; \
  template uint32_t messageId<netmessage::module::type>();
#define Q X
#define N X
#include "net_messages.def"
#undef N
#undef Q
#undef X

namespace {

struct Kinds {
  std::vector<uint32_t> ids;
  std::unordered_map<uint32_t, const Message*> byId;
  std::unordered_map<const google::protobuf::Descriptor*, uint32_t> byClass;
  std::unordered_set<uint32_t> questions, news;

  void add(uint32_t id, const Message& empty) {
    ids.push_back(id);
    byId[id] = &empty;
    byClass[empty.GetDescriptor()] = id;
  }
  Kinds() {
#define X(id, module, type) add(id, netmessage::module::type::default_instance());
#define Q(id, module, type) \
  X(id, module, type)       \
  questions.insert(id);
#define N(id, module, type) \
  X(id, module, type)       \
  news.insert(id);
#include "net_messages.def"
#undef N
#undef Q
#undef X
    std::sort(ids.begin(), ids.end());
  }
};

const Kinds& kinds() {
  static const Kinds all;
  return all;
}

}  // namespace

uint32_t messageId(const Message& message) {
  auto found = kinds().byClass.find(message.GetDescriptor());
  return found == kinds().byClass.end() ? 0 : found->second;
}

std::unique_ptr<Message> createMessageById(uint32_t id) {
  auto found = kinds().byId.find(id);
  return std::unique_ptr<Message>(found == kinds().byId.end() ? nullptr : found->second->New());
}

bool isQuestion(uint32_t id) { return kinds().questions.contains(id); }
bool isChange(uint32_t id) { return !isQuestion(id) && !kinds().news.contains(id); }

std::span<const uint32_t> messageIds() { return kinds().ids; }

// Every message that travels has the sequence id as the only field of its first field.
int headSid(const Message& message) {
  auto& head = message.GetReflection()->GetMessage(message, message.GetDescriptor()->FindFieldByNumber(1));
  return head.GetReflection()->GetInt32(head, head.GetDescriptor()->FindFieldByNumber(1));
}

void setHeadSid(Message& message, int sid) {
  auto* head = message.GetReflection()->MutableMessage(&message, message.GetDescriptor()->FindFieldByNumber(1));
  head->GetReflection()->SetInt32(head, head->GetDescriptor()->FindFieldByNumber(1), sid);
}
