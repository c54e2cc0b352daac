// The colours and text styles that layouts name.
#include "layout.h"
#include "layout_values.h"

namespace {
struct Styles {
  std::map<std::string, Color, std::less<>> colours;
  std::map<std::string, TextStyle, std::less<>> texts;
  std::shared_ptr<const pugi::xml_document> from;

  std::optional<Color> colour(std::string_view nameOrHex) const {
    auto at = colours.find(nameOrHex);
    // A name in the file wins over reading the same text as a colour value.
    return at == colours.end() ? Color::parse(nameOrHex) : at->second;
  }
  void read() {
    // Colours come first, as the text styles look theirs up by name. Of two entries with one name
    // the later counts.
    auto root = from->child("style");
    for (auto c : root.children("colour"))
      colours[c.attribute("name").value()] = Color::parse(c.attribute("value").value()).value_or(Color{});
    for (auto t : root.children("text"))
      texts[t.attribute("name").value()] = {
          .font = t.attribute("bold").as_bool() ? "bold" : t.attribute("font").value(),
          .size = toNumber(t.attribute("size").value(), 20),
          .color = colour(t.attribute("colour").value()).value_or(Color{}),
          .outline = colour(t.attribute("outline").value()),
          .outlineWidth = toNumber(t.attribute("outline-width").value(), 1),
          .lineSpacing = toNumber(t.attribute("spacing").value()),
      };
  }
};

const Styles& styles() {
  static Styles styles;
  auto file = xmlFile("style.xml");
  // Since from keeps the document alive, comparing pointers is enough to notice another one.
  // Without a file the styles read last stay in use.
  if (!file || styles.from == file) return styles;
  // Fresh maps drop the names that the new document lacks. References that textStyle returned
  // earlier end here too.
  styles = {.from = file};
  styles.read();
  return styles;
}
}  // namespace

const TextStyle& textStyle(std::string_view name) {
  static const TextStyle plain;
  auto& texts = styles().texts;
  if (auto at = texts.find(name); at != texts.end()) return at->second;
  // An empty name gets the plain style without a warning.
  if (!name.empty()) warnOnce("no text style \"{}\"", name);
  return plain;
}

Color styleColor(std::string_view name) {
  if (auto colour = styles().colour(name)) return *colour;
  warnOnce("no colour \"{}\"", name);
  return {};
}
