#include <gmock/gmock.h>
#include <google/protobuf/util/message_differencer.h>

#include "fight.pb.h"
#include "frame.h"
#include "messages.h"

namespace {

using google::protobuf::FieldDescriptor;

// Sets every field, each to another value; lists get two elements.
void fill(Message& message, int& next) {
  auto* set = message.GetReflection();
  for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
    auto* field = message.GetDescriptor()->field(i);
    const bool list = field->is_repeated();
    for (int n = 0; n < (list ? 2 : 1); ++n) {
      const int value = ++next % 3 ? next : -next;
      const int64_t large = value * 5'000'000'000;
      const auto text = "海" + std::to_string(value);
      switch (field->cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32:
          list ? set->AddInt32(&message, field, value) : set->SetInt32(&message, field, value);
          break;
        case FieldDescriptor::CPPTYPE_INT64:
          list ? set->AddInt64(&message, field, large) : set->SetInt64(&message, field, large);
          break;
        case FieldDescriptor::CPPTYPE_BOOL:
          list ? set->AddBool(&message, field, true) : set->SetBool(&message, field, true);
          break;
        case FieldDescriptor::CPPTYPE_STRING:
          list ? set->AddString(&message, field, text) : set->SetString(&message, field, text);
          break;
        case FieldDescriptor::CPPTYPE_MESSAGE:
          fill(list ? *set->AddMessage(&message, field) : *set->MutableMessage(&message, field), next);
          break;
        default: ADD_FAILURE() << field->full_name() << " is of a type that doesn't travel";
      }
    }
  }
}

TEST(Messages, EveryIdHasItsOwnClassAndTravelsBothWays) {
  EXPECT_GE(messageIds().size(), 507u);  // old servers still send each of them
  std::set<std::string> names;
  int next = 0;
  for (auto id : messageIds()) {
    auto sent = createMessageById(id);
    SCOPED_TRACE(sent->GetTypeName());
    EXPECT_TRUE(names.insert(sent->GetTypeName()).second);
    EXPECT_EQ(messageId(*sent), id);
    fill(*sent, next);
    setHeadSid(*sent, int(id & 0xffff));

    auto bytes = encodeFrame(id, 9, sent->SerializeAsString());
    auto decoded = decodeFrames(bytes);
    ASSERT_EQ(decoded.messages.size(), 1u);
    auto received = createMessageById(decoded.messages[0].id);
    ASSERT_TRUE(received->ParseFromString(decoded.messages[0].body));
    EXPECT_TRUE(google::protobuf::util::MessageDifferencer::Equals(*sent, *received));
    EXPECT_EQ(headSid(*received), int(id & 0xffff));
  }
  EXPECT_EQ(createMessageById(0x10010099), nullptr);
}

}  // namespace
