/*
 * Reads the small language of recipes and drawings: words and options, groups in braces that
 * unfold into several lines, and expressions in ${...}. fill copies plain text and gives each
 * expression to Expression, which reads it by recursive descent: a sum of products of atoms.
 * Values travel as text and become numbers where an operator or function needs them, so colours
 * and names pass through unchanged.
 */
#include "values.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

namespace {

// Keeps four decimals at most: 3.0000 gives 3, and -0.00001 gives 0 rather than -0. Each operator
// rounds its result through here, so 1/3*3 gives 0.9999.
std::string text(double value) {
  char buffer[32];
  const int length = std::snprintf(buffer, sizeof buffer, "%.4f", value);
  std::string result(buffer, length);
  result.erase(result.find_last_not_of('0') + 1);
  if (result.back() == '.') result.pop_back();
  return result == "-0" ? "0" : result;
}

// 0 percent is `from` and 100 is `to`, for each channel by itself: black to white at 50 gives
// 127.5, rounded to 128, so #808080.
std::string mix(const std::string& from, const std::string& to, double percent) {
  if (from.size() != 7 || to.size() != 7)
    throw std::runtime_error("mixing needs colours like #a0b0c0, not " + from + " and " + to);
  char buffer[8] = "#";
  for (int i = 1; i < 7; i += 2) {
    const int a = std::stoi(from.substr(i, 2), nullptr, 16), b = std::stoi(to.substr(i, 2), nullptr, 16);
    std::snprintf(buffer + i, 3, "%02x", int(std::lround(a + (b - a) * percent / 100)));
  }
  return buffer;
}

// Holds a view and a reference, so the text and the values must outlive it.
class Expression {
 public:
  Expression(std::string_view source, const Values& values) : rest_(source), values_(values) {}
  std::string value() {
    std::string result = sum();
    if (peek()) throw std::runtime_error("can't read '" + std::string(rest_) + "'");
    return result;
  }

 private:
  char peek() {
    while (!rest_.empty() && rest_.front() == ' ') rest_.remove_prefix(1);
    return rest_.empty() ? 0 : rest_.front();
  }
  bool take(char c) {
    if (peek() != c) return false;
    rest_.remove_prefix(1);
    return true;
  }
  // A '-' is no part of a word, so w-2 is a subtraction. An empty result tells atom that no word
  // starts here.
  std::string word() {
    peek();
    const auto end = std::find_if(rest_.begin(), rest_.end(),
                                  [](unsigned char c) { return !std::isalnum(c) && c != '.' && c != '#' && c != '_'; });
    std::string result(rest_.begin(), end);
    rest_.remove_prefix(result.size());
    return result;
  }
  // The loop groups from the left: 10-4-3 gives 3. A lone product is returned as it is, which lets
  // a colour through.
  std::string sum() {
    std::string left = product();
    for (;;) {
      if (take('+')) left = text(number(left) + number(product()));
      else if (take('-')) left = text(number(left) - number(product()));
      else return left;
    }
  }
  std::string product() {
    std::string left = atom();
    for (;;) {
      if (take('*')) left = text(number(left) * number(atom()));
      else if (take('/')) left = text(number(left) / number(atom()));
      else return left;
    }
  }
  std::string atom() {
    if (take('-')) return text(-number(atom()));
    if (take('(')) {
      std::string inner = sum();
      if (!take(')')) throw std::runtime_error("a ')' is missing");
      return inner;
    }
    const std::string name = word();
    if (name.empty()) throw std::runtime_error("can't read '" + std::string(rest_) + "'");
    if (take('(')) return call(name);
    // Literals come back as written; number() tests them once they are calculated with.
    if (name[0] == '#' || std::isdigit((unsigned char)name[0]) || name[0] == '.') return name;
    const auto found = values_.find(name);
    if (found == values_.end()) throw std::runtime_error("no value named '" + name + "'");
    return found->second;
  }
  std::string call(const std::string& name) {
    std::vector<std::string> in;
    do in.push_back(sum());
    while (take(','));
    if (!take(')')) throw std::runtime_error("a ')' is missing");
    // light(#000000, 20) gives 255 * 20 / 100 = 51 in each channel, so #333333.
    if (name == "light" && in.size() == 2) return mix(in[0], "#ffffff", number(in[1]));
    if (name == "dark" && in.size() == 2) return mix(in[0], "#000000", number(in[1]));
    if (name == "mix" && in.size() == 3) return mix(in[0], in[1], number(in[2]));
    if (name == "min" && in.size() == 2) return text(std::min(number(in[0]), number(in[1])));
    if (name == "max" && in.size() == 2) return text(std::max(number(in[0]), number(in[1])));
    throw std::runtime_error("no function " + name + " with so many values");
  }

  std::string_view rest_;
  const Values& values_;
};

// 08..11 gives 08, 09, 10 and 11: a leading zero makes the length of the first number the least
// for all. 3..1 counts down. A list with commas keeps empty pieces, so {} is one empty choice.
std::vector<std::string> choices(const std::string& group) {
  std::vector<std::string> all;
  if (const size_t dots = group.find(".."); dots != std::string::npos) {
    const std::string first = group.substr(0, dots);
    const int from = std::stoi(first), to = std::stoi(group.substr(dots + 2));
    for (int i = from; from <= to ? i <= to : i >= to; i += from <= to ? 1 : -1) {
      std::string digits = std::to_string(i);
      if (first[0] == '0' && first.size() > digits.size()) digits.insert(0, first.size() - digits.size(), '0');
      all.push_back(digits);
    }
    return all;
  }
  for (size_t start = 0, end; start <= group.size(); start = end + 1) {
    end = std::min(group.find(',', start), group.size());
    all.push_back(group.substr(start, end - start));
  }
  return all;
}

}  // namespace

// All of the text has to be used, so 12px fails. When stod throws, `used` is still 0, and both
// failures end in the same message.
double number(const std::string& text) {
  size_t used = 0;
  double value = 0;
  try {
    value = std::stod(text, &used);
  } catch (const std::exception&) {
  }
  if (!used || used != text.size()) throw std::runtime_error("'" + text + "' is not a number");
  return value;
}

// Splits at the first = alone, so a value may hold more of them. A word without one and a word
// that ends with it both give an empty value.
std::pair<std::string, std::string> option(const std::string& word) {
  const size_t equals = word.find('=');
  return {word.substr(0, equals), equals == std::string::npos ? "" : word.substr(equals + 1)};
}

std::string fill(std::string_view source, const Values& values) {
  std::string result;
  for (size_t at = 0;;) {
    const size_t open = source.find("${", at);
    result += source.substr(at, open - at);
    if (open == std::string_view::npos) return result;
    const size_t close = source.find('}', open);
    if (close == std::string_view::npos) throw std::runtime_error("a '}' is missing");
    // The result isn't searched again, so a ${ that comes out of a value stays as text.
    result += Expression(source.substr(open + 2, close - open - 2), values).value();
    at = close + 1;
  }
}

// Groups go in step, not in every combination: a{1,2} b{x,y} gives a1 bx and a2 by. `fixed` has
// one piece more than `groups`, the text before, between and after them. A ${ is left for fill,
// and a { that is never closed is plain text.
std::vector<std::string> unfold(const std::string& line) {
  std::vector<std::string> fixed{""};
  std::vector<std::vector<std::string>> groups;
  size_t count = 1;
  for (size_t at = 0; at < line.size(); ++at) {
    const size_t close = line[at] == '{' && (!at || line[at - 1] != '$') ? line.find('}', at) : std::string::npos;
    if (close == std::string::npos) {
      fixed.back() += line[at];
      continue;
    }
    groups.push_back(choices(line.substr(at + 1, close - at - 1)));
    if (groups.size() > 1 && groups.back().size() != count)
      throw std::runtime_error("groups of different length: " + line);
    count = groups.back().size();
    fixed.emplace_back();
    at = close;
  }
  std::vector<std::string> lines(count);
  for (size_t i = 0; i < count; ++i) {
    lines[i] = fixed[0];
    for (size_t g = 0; g < groups.size(); ++g) lines[i] += groups[g][i] + fixed[g + 1];
  }
  return lines;
}

// Quotes keep blanks together and are dropped, also in the middle of a word: t="a b" is the one
// word t=a b. An empty pair of quotes makes an empty word.
std::vector<std::string> words(std::string_view line) {
  std::vector<std::string> all;
  bool quoted = false, inside = false;
  for (char c : line) {
    if (c == '"') {
      quoted = !quoted;
      if (!inside) all.emplace_back();
      inside = true;
    } else if (!quoted && (c == ' ' || c == '\t')) {
      inside = false;
    } else {
      if (!inside) all.emplace_back();
      inside = true;
      all.back() += c;
    }
  }
  return all;
}
