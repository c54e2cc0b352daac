// What the words in a channel's row stand for.
#pragma once
#include "channel.h"

// Makes `channel()` the build's own again. An aggregator's depends on the shop that has sold it, which its SDK knows.
void learnChannel();

// `/bt73{,qd,hf}/` holds one word for each distribution variant.
std::string forVariant(std::string_view text);
std::string bridgeOf(const ChannelRow& row);

// Splits "a #b=c" into its fields.
struct RowField {
  std::string_view name, source;
  bool number;
};
std::vector<RowField> fieldsOf(std::string_view text);

// The address that logs this answer of the SDK in; nothing if the answer lacks a field.
std::optional<std::string> loginUrl(const ChannelRow& row, const std::string& answer);

using PayValues = std::map<std::string, std::string, std::less<>>;
std::string wareOf(const ChannelRow& row, bool monthCard, int64_t yuan);
std::string payValue(std::string_view source, const PayValues& values);
