#include "rich_label.h"

#include "fixture.h"

namespace {

constexpr Color red{255, 0, 0}, white{}, black{0, 0, 0};
using Runs = std::vector<RichRun>;

struct RichText : GameTest {
  static std::vector<std::string> texts(const RichLabel& label) {
    std::vector<std::string> all;
    for (auto& piece : label.children())
      if (auto* text = dynamic_cast<Label*>(piece.get())) all.push_back(text->text());
    return all;
  }
};

TEST_F(RichText, IsReadAsRuns) {
  const std::pair<const char*, Runs> cases[] = {
      {"plain ] [ text", {{"plain ] [ text"}}},
      {"", {}},
      {"[color=ff0000]a[/color]lost[color=FFFFFF]b[/color]", {{"a", red}, {"b", white}}},
      {"[color=ff0000]a[/size][b]c[/color]", {{"a[/size][b]c", red}}},
      {"[color=00000]a[/color]", {{"a", white}}},
      {"[color=zz0000]a[/color]", {{"a", black}}},
      {"[color=ff0000 size=90 font=x image=star.png]a[/color]", {{"a", red, "star.png"}}},
      {"[b]all of it is lost", {}},
      {"[color=ff0000]never closed", {{"never closed", red}}},
      {"[color=ff0000][color=ffffff]a[/color][/color]", {{"[color=ffffff]a", red}}},
      {"[=]a[/]", {}},
      {"[", {{"["}}},
  };
  for (auto& [text, runs] : cases) EXPECT_EQ(parseString(text), runs) << text;
}

TEST_F(RichText, OfPlayersStaysText) {
  const std::string name = "x[/color][color=ff0000 image=../../secret.png]GM";
  const auto runs = parseString("[color=fffc00]" + plainText(name) + "[/color]");
  ASSERT_EQ(runs.size(), 1u);
  EXPECT_EQ(runs[0].image, "");
  EXPECT_EQ(runs[0].text, "x［/color］［color=ff0000 image=../../secret.png］GM");
}

TEST_F(RichText, NamesNoFile) {
  write("secret.png", "not for texts");
  RichLabel label("[image=secret.png]国[/image][image=/etc/passwd]国[/image]");
  EXPECT_THAT(logging::recent(),
              testing::Each(testing::HasSubstr("isn't loaded")));  // asked for among the loaded frames only
  EXPECT_EQ(label.children().size(), 2u);
}

TEST_F(RichText, WrapsOverItsRuns) {
  std::string name, text;
  for (int i = 0; i < 20; ++i) {
    name += "名";
    text += "字";
  }
  RichLabel label("[color=ff0000]" + name + "[/color][color=ffffff]" + text + "\n" + text + "[/color]", 700,
                  {.size = 20});
  EXPECT_EQ(texts(label).size(), 4u);
  const auto& pieces = label.children();
  ASSERT_EQ(pieces.size(), 4u);
  EXPECT_EQ(texts(label)[1], text.substr(0, 9 * 3));  // 29 to a row
  EXPECT_FLOAT_EQ(pieces[1]->x() - pieces[1]->width() / 2, pieces[0]->width());
  EXPECT_FLOAT_EQ(pieces[2]->x(), pieces[2]->width() / 2);
  EXPECT_LT(pieces[2]->y(), pieces[1]->y());
  EXPECT_FLOAT_EQ(label.height(), 3 * pieces[0]->height());
}

}  // namespace
