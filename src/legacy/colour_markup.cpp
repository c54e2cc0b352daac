#include "colour_markup.h"

#include <charconv>

#include "label.h"
#include "log.h"

namespace legacy {
namespace {

struct Span {
  size_t at;  // the run that follows its opening tag
  std::string_view color, link;
};

// What stands between two marks; nothing when either is missing.
std::optional<std::string_view> between(std::string_view text, std::string_view from, std::string_view to) {
  const size_t start = text.find(from);
  if (start == text.npos) return {};
  text.remove_prefix(start + from.size());
  const size_t end = text.find(to);
  return end == text.npos ? std::nullopt : std::optional(text.substr(0, end));
}

Span spanOf(std::string_view tag, size_t run) {
  const size_t link = tag.find("type=");
  return {run, tag.size() > 6 ? tag.substr(6, 8) : "", link == tag.npos ? "" : tag.substr(link)};
}

}  // namespace

Color ConvertHexToRGB(std::string_view text) {
  std::string digits(text);
  for (std::string_view mark : {"0x", "#"})
    for (size_t at; (at = digits.find(mark)) != digits.npos;) digits.erase(at, mark.size());
  return Color::parse(digits.substr(0, 6)).value_or(Color{});
}

Color getTextColor(std::string_view text) { return ConvertHexToRGB(between(text, "<color:", ">").value_or("")); }

Color fontColor(std::string_view name) {
  static constexpr std::pair<std::string_view, Color> all[] = {
      {"green", {1, 215, 36}},  {"blue", {0, 142, 244}},         {"purple", {140, 6, 153}},
      {"gold", {254, 202, 21}}, {"darkgoldenrod", {203, 98, 0}}, {"red", {255, 0, 0}}};
  const auto at = std::ranges::find(all, name, &std::pair<std::string_view, Color>::first);
  return at == std::end(all) ? Color{} : at->second;
}

std::optional<LinkData> getData(std::string_view attributes) {
  if (attributes.empty()) return {};
  const auto type = between(attributes, "type=", " panel").value_or("");
  LinkData link;
  std::from_chars(type.data(), type.data() + type.size(), link.type);
  link.panel = between(attributes, "panel=\"", "\" data").value_or("");
  link.flag = between(attributes, "data=\"", "\"").value_or("");
  return link;
}

// A closing tag ends the nearest open one, and the runs between them that no inner one has taken are its own. The whole
// text stands in a white one. What is left in none, because a tag before it never closes, isn't shown.
std::vector<MsgData> getMsgData(std::string_view text) {
  const std::string whole = fmt::format("<color:0xFFFFFF>{}</color>", text);
  print("content:{}", whole);
  std::vector<std::pair<MsgData, bool>> runs;  // and whether it is in a closed tag
  std::vector<Span> open;
  for (size_t at = 0; at < whole.size();) {
    if (whole[at] != '<') {
      const size_t end = std::min(whole.find('<', at), whole.size());
      runs.push_back({{.data = whole.substr(at, end - at)}, false});
      at = end;
      continue;
    }
    const size_t end = whole.find('>', at);
    if (end == whole.npos) break;
    const auto tag = std::string_view(whole).substr(at + 1, end - at - 1);
    at = end + 1;
    if (tag != "/color") {
      open.push_back(spanOf(tag, runs.size()));
      continue;
    }
    if (open.empty()) continue;
    for (size_t i = open.back().at; i < runs.size(); ++i) {
      auto& [run, taken] = runs[i];
      if (std::exchange(taken, true)) continue;
      run.color = ConvertHexToRGB(open.back().color);
      run.link = getData(open.back().link);
    }
    open.pop_back();
  }
  std::vector<MsgData> all;
  for (auto& [run, taken] : runs)
    if (taken) all.push_back(std::move(run));
  return all;
}

std::pair<std::shared_ptr<Node>, float> getColorStringNode(std::string_view text, const TextStyle& style) {
  auto row = std::make_shared<Node>();
  float width = 0;
  for (auto& run : getMsgData(text)) {
    auto& label = row->add<Label>(run.data, style);
    label.setColor(run.color);
    label.setAnchor(anchor::left);
    label.setPosition(width, 0);
    width += label.width();
  }
  return {row, width};
}

}  // namespace legacy
