// Message ids and message classes, one to one: features name the class, never the id.
#pragma once
#include "pch.h"

using Message = google::protobuf::Message;

template <class M> uint32_t messageId();     // doesn't link for a class without a row in net_messages.def
uint32_t messageId(const Message& message);  // 0: doesn't travel on its own

std::unique_ptr<Message> createMessageById(uint32_t id);  // empty; nullptr for an unknown id
bool isQuestion(uint32_t id);                             // a request that may be sent again: it changes nothing
bool isChange(uint32_t id);                               // one whose answer tells whether it counts
std::span<const uint32_t> messageIds();                   // all of them, in ascending order

int headSid(const Message& message);  // the sequence id in its head
void setHeadSid(Message& message, int sid);
