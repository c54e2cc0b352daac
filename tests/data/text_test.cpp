#include "build.h"
#include "channel.h"
#include "pattern.h"
#include "text_checks.h"
#include "fixture.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class Texts : public DataTest {};

TEST_F(Texts, Patterns) {
  struct Case {
    std::string_view pattern, text;
    bool found;
  };
  for (const auto& [pattern, text, found] : std::initializer_list<Case>{
           {"海盗", "我是海盗王", true}, {"海盗", "海上强盗", false}, {"a.c", "xabcx", true},    {"a.c", "ac", false},
           {"%d", "abc4", true},         {"%d", "abc", false},        {"%D", "12", false},       {"%.", "a.b", true},
           {"%.", "ab", false},          {"ab*c", "xac", true},       {"ab*c", "abbbc", true},   {"ab+c", "ac", false},
           {"ab?c", "abbc", false},      {"ab?c", "abc", true},       {"a-b", "aaab", true},     {"^ab", "cab", false},
           {"^ab", "abc", true},         {"ab$", "abc", false},       {"ab$", "cab", true},      {"a$b", "a$b", true},
           {"[a-c]x", "bx", true},       {"[^a-c]x", "bx", false},    {"[%d_]x", "_x", true},    {"[]]x", "]x", true},
           {"[a-]x", "-x", true},        {"(a)(b)", "ab", true},      {".*a.*b", "xaxxb", true}, {"*a", "*a", true}})
    EXPECT_EQ(containsPattern(text, pattern), found) << pattern << " in " << text;
}

TEST_F(Texts, WordsOfTheListAreRefused) {
  table("maskDict", R"json({"1": {"maskWord": ""}, "2": {"maskWord": "(x"}, "3": {"maskWord": "[a"},
                        "4": {"maskWord": "a%"}, "5": {"maskWord": "x)"}, "6": {"maskWord": "海盗"}})json");
  std::vector<std::string> notices;
  config().notice = [&](const std::string& text) { notices.push_back(text); };
  EXPECT_TRUE(checkString(""));
  EXPECT_TRUE(checkString("(x) [a a%"));
  EXPECT_THAT(notices, testing::IsEmpty());
  EXPECT_FALSE(checkString("大海盗"));
  EXPECT_THAT(notices, ElementsAre("内容中包含敏感词，请重新输入！"));
  EXPECT_EQ(logging::recent().size(), 4);  // each malformed pattern, once
}

TEST_F(Texts, FormEncoding) {
  EXPECT_EQ(encodeURI("aZ9.- &_~"), "aZ9.-+%26%5F%7E");
  EXPECT_EQ(encodeURI("海"), "%E6%B5%B7");
}

TEST_F(Texts, ScrambledFields) {
  const Build before = build();
  build().scrambler = 0x21;
  EXPECT_EQ(encrypt("aB"), std::string("\x40\x63"));
  EXPECT_EQ(encrypt(encrypt("密码")), "密码");
  build().CONS_CHANNEL_NAME = "ios_appstore";
  channel() = Channel(build());
  EXPECT_EQ(encrypt("aB"), "aB");
  build() = before;
  channel() = Channel(build());
}

}  // namespace
