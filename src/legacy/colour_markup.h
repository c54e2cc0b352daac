// A markup for chat lines: "<color:0xFF0000 type=1 panel="MailPanel" data="7">text</color>" colours a run and may link
// it.
#pragma once
#include "geometry.h"

class Node;
struct TextStyle;

namespace legacy {

struct LinkData {
  int type = 0;
  std::string panel, flag;  // the target screen, and what it is told
  bool operator==(const LinkData&) const = default;
};

struct MsgData {
  std::string data;  // the run's text
  Color color;
  std::optional<LinkData> link;
  bool operator==(const MsgData&) const = default;
};

std::vector<MsgData> getMsgData(std::string_view text);
Color ConvertHexToRGB(std::string_view text);  // "0xFF0000", "#FF0000" or "FF0000"; white for what is none
std::optional<LinkData> getData(std::string_view attributes);
// The runs side by side on one line, from the node's left edge, and how wide they are together.
std::pair<std::shared_ptr<Node>, float> getColorStringNode(std::string_view text, const TextStyle& style);

}  // namespace legacy
