/*
 * Compares typed text with the configured word list and recodes text byte by byte for requests.
 */
#include "text_checks.h"

#include "channel.h"
#include "config.h"
#include "log.h"
#include "pattern.h"

bool checkString(std::string_view text) {
  for (const Row row : config().table("maskDict")) {
    const std::string word = row.text("maskWord");
    // An empty word would be found in every text and block them all.
    if (word.empty() || !containsPattern(text, word)) continue;
    print("{} contains {}", text, word);
    config().notice("内容中包含敏感词，请重新输入！");
    return false;
  }
  return true;
}

std::string encodeURI(std::string_view text) {
  std::string out;
  // Works on bytes, not characters: a Chinese character of three UTF-8 bytes becomes three groups
  // such as "%E4".
  for (const char c : text) {
    const bool letter = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
    if (c == ' ') out += '+';
    else if (letter || (c >= '0' && c <= '9') || c == '.' || c == '-') out += c;
    else out += fmt::format("%{:02X}", uint8_t(c));
  }
  return out;
}

std::string encrypt(std::string text) {
  if (channel().AppstoreCodeFlag) return text;
  for (char& c : text) c = char(c ^ build().scrambler);
  return text;
}
