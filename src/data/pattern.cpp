/*
 * Searches a text for a pattern, byte by byte. A pattern without special characters goes straight
 * to a substring search; others are compiled anew on each call into a list of items, each a set of
 * bytes with an optional repeat, and the matcher then tries that list from one start after
 * another. A malformed pattern throws while it is compiled, and the search function turns that
 * into a warning and no match.
 */
#include "pattern.h"

#include <bitset>

#include "log.h"

namespace {

using Bytes = std::bitset<256>;

struct Item {
  Bytes bytes;
  char repeat = 0;  // '*', '+', '-', '?' or none
};

struct Pattern {
  std::vector<Item> items;
  bool atStart = false, atEnd = false;
};

// "%d" and the like; any other byte after "%" stands for itself.
Bytes classOf(char letter) {
  static constexpr std::pair<char, int (*)(int)> classes[] = {
      {'a', std::isalpha}, {'c', std::iscntrl}, {'d', std::isdigit}, {'g', std::isgraph}, {'l', std::islower},
      {'p', std::ispunct}, {'s', std::isspace}, {'u', std::isupper}, {'w', std::isalnum}, {'x', std::isxdigit}};
  Bytes bytes;
  for (const auto& [name, test] : classes) {
    if (name != std::tolower(uint8_t(letter))) continue;
    for (int i = 0; i < 256; ++i) bytes[size_t(i)] = test(i) != 0;
    // "%D" takes the row of 'd', sets the bytes of the digits and returns all the others.
    return std::isupper(uint8_t(letter)) ? ~bytes : bytes;
  }
  return bytes.set(uint8_t(letter));
}

class Compiler {
 public:
  // Keeps a view that shrinks from the front as it is read, so the pattern's text must outlive the
  // compiler, and one compiler serves for one pattern.
  explicit Compiler(std::string_view pattern) : rest_(pattern) {}

  Pattern compile() {
    Pattern pattern;
    pattern.atStart = take('^');
    int open = 0;
    while (!rest_.empty()) {
      // "$" is an anchor only as the last byte; elsewhere it stands for itself.
      if (rest_ == "$") {
        pattern.atEnd = true;
        break;
      }
      // Parentheses are only counted, they group nothing: "(ab)+" gives the items a, b and a plain
      // "+".
      if (take('(')) {
        ++open;
      } else if (take(')')) {
        if (--open < 0) throw std::runtime_error("a \")\" without its \"(\"");
      } else {
        Item item{next(), 0};
        if (!rest_.empty() && std::string_view("*+-?").find(rest_[0]) != rest_.npos) item.repeat = byte();
        pattern.items.push_back(item);
      }
    }
    if (open) throw std::runtime_error("a \"(\" without its \")\"");
    return pattern;
  }

 private:
  bool take(char c) {
    if (!rest_.starts_with(c)) return false;
    rest_.remove_prefix(1);
    return true;
  }
  char byte() {
    if (rest_.empty()) throw std::runtime_error("it ends too early");
    const char c = rest_[0];
    rest_.remove_prefix(1);
    return c;
  }
  Bytes next() {
    const char c = byte();
    if (c == '.') return Bytes().set();
    if (c == '%') return classOf(byte());
    return c == '[' ? set() : Bytes().set(uint8_t(c));
  }
  Bytes set() {
    const bool others = take('^');
    Bytes bytes;
    do {  // a "]" that comes first is one of the set
      const char c = byte();
      if (c == '%') {
        bytes |= classOf(byte());
      } else if (rest_.size() > 1 && rest_[0] == '-' && rest_[1] != ']') {
        take('-');
        // "[a-c]" sets the bytes 97 to 99; a range that runs backwards sets nothing.
        for (int i = uint8_t(c), last = uint8_t(byte()); i <= last; ++i) bytes.set(size_t(i));
      } else {
        bytes.set(uint8_t(c));
      }
    } while (!take(']'));
    return others ? ~bytes : bytes;
  }

  std::string_view rest_;
};

bool matches(std::span<const Item> items, std::string_view text, bool atEnd) {
  for (; !items.empty(); items = items.subspan(1)) {
    const auto& [bytes, repeat] = items[0];
    const auto rest = items.subspan(1);
    size_t most = 0;  // how often the item fits here
    while (most < text.size() && bytes[uint8_t(text[most])] && (most == 0 || repeat)) ++most;
    if (!repeat) {
      if (!most) return false;
      text.remove_prefix(1);
      continue;
    }
    const size_t least = repeat == '+';
    if (repeat == '?') most = std::min<size_t>(most, 1);
    // For "a+b" on "aab", `most` is 2: n = 1 leaves "ab", which fails at b, and n = 2 leaves "b",
    // which fits.
    for (size_t n = least; n <= most; ++n)  // only whether it fits counts, not how far: shortest first
      if (matches(rest, text.substr(n), atEnd)) return true;
    return false;
  }
  return !atEnd || text.empty();
}

}  // namespace

bool containsPattern(std::string_view text, std::string_view pattern) {
  // "]" isn't in this list, as outside a set it is an ordinary byte.
  if (pattern.find_first_of("^$()%.[*+-?") == pattern.npos) return text.find(pattern) != text.npos;
  try {
    const Pattern compiled = Compiler(pattern).compile();
    // The end of the text counts as a start too, so that "a*$" fits "b" there with no byte at all.
    for (size_t start = 0; start <= text.size(); ++start) {
      if (matches(compiled.items, text.substr(start), compiled.atEnd)) return true;
      if (compiled.atStart) break;
    }
  } catch (const std::exception& e) {
    warnOnce("the pattern \"{}\" is malformed: {}", pattern, e.what());
  }
  return false;
}
