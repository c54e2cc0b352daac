// Message ids and message classes, one to one: features name the class, never the id.
#pragma once
#include "messages_fwd.h"
#include "pch.h"

using Message = google::protobuf::Message;

template <class M> struct MessageId;  // a class without a row in net_messages.def doesn't travel on its own
#define X(id, name, module, type) \
  template <> struct MessageId<netmessage::module::type> : std::integral_constant<uint32_t, id> {};
#include "net_messages.def"
#undef X

template <class M> constexpr uint32_t messageId() { return MessageId<M>::value; }
uint32_t messageId(const Message& message);  // 0: doesn't travel on its own

std::unique_ptr<Message> createMessageById(uint32_t id);  // empty; nullptr for an unknown id
std::span<const uint32_t> messageIds();                   // all of them, in ascending order

int headSid(const Message& message);  // the sequence id in its head
void setHeadSid(Message& message, int sid);
