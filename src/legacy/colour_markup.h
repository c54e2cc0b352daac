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
Color getTextColor(std::string_view text);     // of its first tag
Color fontColor(std::string_view name);        // "gold"; white for a name that there isn't
std::optional<LinkData> getData(std::string_view attributes);
// The runs side by side on one line, from the node's left edge, and how wide they are together.
std::pair<std::shared_ptr<Node>, float> getColorStringNode(std::string_view text, const TextStyle& style);

// Colours that texts name in their tags.
namespace TXT_COLOR {
inline constexpr std::string_view number = "0x10c6aa", qinglu_color = "0x10c6aa", zi_color = "0xa537eb",
                                  fen_color = "0xe21d50", zuanshi_color = "0x7bc2cc", bai_color = "0xf1f2e8",
                                  hui_color = "0xdbdcc5", anjin_color = "0xfeca15", keyin_yuanbao_color = "0xf1f2e8",
                                  keyin_fushi_color = "0xf1f2e8";
}  // namespace TXT_COLOR

}  // namespace legacy
