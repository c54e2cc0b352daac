#include "label.h"

#include "easel.h"

namespace {
struct LabelTest : Easel {
  static std::vector<std::string> texts(const Label& label) {
    std::vector<std::string> all;
    for (auto& line : label.lines()) all.push_back(line.text);
    return all;
  }
  // Around all that isn't black.
  Rect ink() {
    draw();
    Rect all;
    for (int y = 0; y < surface->h; ++y)
      for (int x = 0; x < surface->w; ++x)
        if (redOf(pixel(surface, x, y)) > 40) {
          const Rect dot{float(x), float(surface->h - 1 - y), 1, 1};
          all = all.width ? all.united(dot) : dot;
        }
    return all;
  }
};

TEST_F(LabelTest, WrapsChineseAnywhereAndKeepsWordsWhole) {
  struct Case {
    const char* text;
    float em;
    std::vector<std::string> lines;
  };
  const Case cases[] = {
      {"一二三四五六七", 3, {"一二三", "四五六", "七"}},
      {"一二三。四五", 3, {"一二", "三。四", "五"}},  // no closing punctuation at the start of a line
      {"一二（三）四", 3, {"一二", "（三）", "四"}},  // and no opening one at its end
      {"获得captain奖", 4, {"获得", "captain", "奖"}},
      {"sail the sea", 4.2f, {"sail the", "sea"}},
      {"incomprehensible", 3, {"incom", "prehe", "nsible"}},  // longer than the line
      {"一\n\n二\xe2\x80\xa8三", 9, {"一", "", "二三"}},
      {"早安😀\ufe0f船长", 9, {"早安*船长"}},
      {"", 3, {""}},
  };
  for (auto& c : cases) {
    Label label(c.text, {.size = 10});
    label.setWrap(c.em * 10);
    EXPECT_EQ(texts(label), c.lines) << c.text;
    EXPECT_FLOAT_EQ(label.width(), c.em * 10);
  }
}

TEST_F(LabelTest, KnowsItsSizeAtOnce) {
  Label label("你好", {.size = 20});
  EXPECT_FLOAT_EQ(label.width(), 40);
  const float line = label.height();
  label.setText("你好\n你好吗");
  EXPECT_FLOAT_EQ(label.width(), 60);
  EXPECT_FLOAT_EQ(label.height(), 2 * line);
  label.setFontSize(10);
  EXPECT_FLOAT_EQ(label.width(), 30);
  label.setText("一二三四五六七八九十");
  label.setFit(50);
  EXPECT_FLOAT_EQ(label.width(), 50);
  label.setBox({200, 80});
  EXPECT_EQ(label.size(), (Size{200, 80}));
}

TEST_F(LabelTest, WhatCannotBeReadSmallerIsCutButNumbersStayWhole) {
  Label label("一二三四五六七八九十一二三四五六七八九十", {.size = 20});
  label.setFit(60);
  EXPECT_EQ(label.lines().front().text, "一二三…");
  EXPECT_LE(label.width(), 60);
  label.setText("123456789012345678901234567890");
  EXPECT_EQ(label.lines().front().text, label.text());
  EXPECT_NEAR(label.width(), 60, 0.01);
}

TEST_F(LabelTest, StandsWhereItIsAligned) {
  auto& label = scene->add<Label>("国国", TextStyle{.size = 20});
  label.setAnchor(anchor::bottomLeft);
  label.setPosition(100, 100);
  label.setBox({200, 100});
  label.setAlign(Align::left, VAlign::top);
  const Rect first = ink();
  EXPECT_NEAR(first.x, 102, 2);
  EXPECT_NEAR(first.top(), 196, 4);
  label.setAlign(Align::right, VAlign::bottom);
  const Rect last = ink();
  EXPECT_NEAR(last.x - first.x, 160, 1);
  EXPECT_NEAR(last.y - first.y, -76, 2);
}

TEST_F(LabelTest, KeepsTheOutlineWhenTheColourChanges) {
  auto& label = scene->add<Label>("国", TextStyle{.size = 60, .color = {0, 0, 255}});
  label.setPosition(200, 200);
  EXPECT_EQ(ink().width, 0);
  label.setOutline(Color{255, 0, 0}, 2);
  const Rect outlined = ink();
  EXPECT_GT(outlined.width, 40);
  label.setColor({0, 255, 0});
  EXPECT_EQ(ink(), outlined);
  label.setOutline({});
  EXPECT_EQ(ink().width, 0);
}

TEST_F(LabelTest, IsRenderedOnceForEachScale) {
  auto& label = scene->add<Label>("深海女王");
  label.setPosition(200, 200);
  auto rendered = [&](int frames) {
    const size_t before = Label::rendered();
    for (int i = 0; i < frames; ++i) draw();
    return Label::rendered() - before;
  };
  EXPECT_EQ(rendered(5), 1u);
  label.setPosition(210, 300);
  label.setText("深海女王");
  label.setColor(label.color());
  EXPECT_EQ(rendered(5), 0u);
  resize(1280, 1920);
  EXPECT_EQ(rendered(5), 1u) << "sharp in a larger window";
  for (int i = 0; i < 10; ++i) {
    label.setScale(1 + 0.02f * float(i));
    EXPECT_EQ(rendered(1), 0u) << "not while it grows";
  }
  EXPECT_EQ(rendered(5), 1u);
}

TEST_F(LabelTest, TakesAnyText) {
  const std::string texts[] = {"emoji 😀👨‍👩‍👧 x️",
                               "\xff\xfe broken \xe4\xb8",
                               "\xf4\x90\x80\x80",
                               "\xed\xa0\x80",
                               std::string("a\0b", 3),
                               std::string(3000, 'm'),
                               "\t\r\x01"};
  for (auto& text : texts) {
    auto& label = scene->add<Label>(text, TextStyle{.font = "no such font", .size = 18, .outline = Color{}});
    label.setPosition(300, 300);
    draw();
    label.setWrap(5);
    draw();
    scene->removeAllChildren();
  }
}
}  // namespace
