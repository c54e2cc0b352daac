#include "typed.h"

namespace practice {

std::string tidy(std::string_view typed) {
  std::string text;
  for (const char c : typed) {
    const bool control = (c >= 0 && c < ' ') || c == 127;
    if (c == '[') text += "［";
    else if (c == ']') text += "］";
    else text += control ? ' ' : c;
  }
  std::string_view line = text;
  for (size_t before = std::string::npos; before != line.size();) {
    before = line.size();
    for (const std::string_view blank : {" ", "\u3000"}) {
      if (line.starts_with(blank)) line.remove_prefix(blank.size());
      if (line.ends_with(blank)) line.remove_suffix(blank.size());
    }
  }
  return std::string(line);
}

}  // namespace practice
