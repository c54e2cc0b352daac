#include "row_words.h"

#include "json.h"
#include "sdk.h"
#include "text_checks.h"

namespace {

std::optional<std::string> queryValue(const ChannelRow& row, std::string_view source, const std::string& text,
                                      const Json& answer) {
  if (source.starts_with('\'')) return std::string(source.substr(1));
  if (source == "@text") return text.empty() ? std::nullopt : std::optional(text);
  if (source == "$key") return std::string(row.key);
  if (source == "$qudao") return std::to_string(build().GAME_QUDAO);
  if (source == "$secret") return row.secret ? build().*row.secret : "";
  const auto dot = source.find('.');
  const Json& field = dot == source.npos ? answer[source] : answer[source.substr(0, dot)][source.substr(dot + 1)];
  return field.isNull() ? std::nullopt : std::optional(field.text());
}

}  // namespace

void learnChannel() {
  channel() = Channel(build());
  if (!channel().subChannels) return;
  const auto shop = callSdk(bridgeOf(channel()), "getChannelID");
  build().quickChannelID = shop ? std::to_string(*shop) : Build().quickChannelID;
  channel() = Channel(build());
}

std::string forVariant(std::string_view text) {
  const auto open = text.find('{'), close = text.find('}');
  if (open == text.npos || close == text.npos) return std::string(text);
  auto words = text.substr(open + 1, close - open - 1);
  for (int i = build().GAME_QUDAO == 2 || build().GAME_QUDAO == 3 ? build().GAME_QUDAO : 1; i > 1; --i)
    words.remove_prefix(words.find(',') + 1);
  return std::string(text.substr(0, open)) + std::string(words.substr(0, words.find(','))) +
         std::string(text.substr(close + 1));
}

std::string bridgeOf(const ChannelRow& row) {
  return forVariant(row.bridge) + (row.ios() ? "" : "/thirdplatform/ThirdFunctions");
}

std::vector<RowField> fieldsOf(std::string_view text) {
  std::vector<RowField> fields;
  while (!text.empty()) {
    auto word = text.substr(0, text.find(' '));
    text.remove_prefix(std::min(word.size() + 1, text.size()));
    const bool number = word.starts_with('#');
    if (number) word.remove_prefix(1);
    const auto equals = word.find('=');
    fields.push_back({word.substr(0, equals), equals == word.npos ? word : word.substr(equals + 1), number});
  }
  return fields;
}

std::optional<std::string> loginUrl(const ChannelRow& row, const std::string& text) {
  const auto answer = Json::parse(text).value_or(Json());
  auto path = forVariant(row.path);
  if (const auto star = path.find('*'); star != path.npos) {
    const int platform = answer["platform"].whole();
    if (platform != 1 && platform != 2) return {};
    path.replace(star, 1, platform == 1 ? "Weixin" : "QQ");
  }
  std::string url = (row.fixedHost ? build().fixedChannelHost : build().channelHost) + path;
  char mark = '?';
  for (auto& field : fieldsOf(row.query)) {
    const auto value = queryValue(row, field.source, text, answer);
    if (!value) return {};
    url += std::exchange(mark, '&') + std::string(field.name) + "=" + encodeURI(*value);
  }
  return url;
}

std::string wareOf(const ChannelRow& row, bool monthCard, int64_t yuan) {
  static constexpr int64_t prices[] = {6, 30, 98, 198, 328, 648};
  if (monthCard) return std::string(row.wares.monthCard);
  const auto at = std::ranges::find(prices, yuan);
  return std::string(at == std::end(prices) ? row.wares.other : row.wares.prices[at - std::begin(prices)]);
}

std::string payValue(std::string_view source, const PayValues& values) {
  if (!source.starts_with('{')) {
    const auto found = values.find(source);
    return found == values.end() ? "" : found->second;
  }
  Json json = Json::object();
  for (auto& field : fieldsOf(source.substr(1, source.size() - 2))) {
    const auto value = payValue(field.source, values);
    json.set(field.name, field.number ? Json(int64_t(std::atoll(value.c_str()))) : Json(value));
  }
  return json.dump();
}
