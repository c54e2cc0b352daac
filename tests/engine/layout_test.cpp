// Layout files with parts: what their parameters become.
#include "layout.h"

#include <gmock/gmock.h>

#include <fstream>

#include "files.h"
#include "fixture.h"
#include "fixtures.h"

namespace {
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct Parts : EngineTest {
  std::filesystem::path folder = freshFolder();
  explicit Parts(Size window = {640, 960}) : EngineTest(window) {
    std::filesystem::create_directories(folder / "layouts/parts");
    files().init(folder, folder);
    Layout::forgetFiles();
  }
  ~Parts() override { std::filesystem::remove_all(folder); }
  void write(const std::string& name, const std::string& xml) { std::ofstream(folder / "layouts" / name) << xml; }
  Layout read(const std::string& xml) {
    write("Page.xml", "<layout>" + xml + "</layout>");
    return Layout("Page");
  }
};

TEST_F(Parts, ParametersAreCalculated) {
  write("parts/flag.xml",
        R"(<part low="40" n="2" text=""><node size="10,10" x="${low-6}" y="${(low+2)*n/4}" rotation="${-n}">
    <label name="text" if="${text}" text="${text}"/></node></part>)");
  auto page =
      read(R"(<flag name="plain"/><repeat count="2"><flag name="n{i}" low="${i*10+.5}" text="{i}/${n}"/></repeat>)");
  auto& plain = page.get<Node>("plain");
  EXPECT_EQ(plain.position(), (Point{34, 21}));
  EXPECT_EQ(plain.rotation(), -2);
  EXPECT_TRUE(plain.children().empty());
  EXPECT_EQ(page.get<Node>("n2").position(), (Point{14.5, 11.25}));
  EXPECT_EQ(page.get<Label>("text").text(), "2/${n}");  // no such value: left as it is, to be seen
  EXPECT_THAT(page.problems(), IsEmpty());
}

TEST_F(Parts, AParameterThatHidesAnAttributeIsAProblem) {
  write("parts/coin.xml", R"(<part scale="1"><node><label scale="${scale}"/></node></part>)");
  write("parts/star.xml", R"(<part scale="1"><node scale="${scale/2}"/></part>)");
  EXPECT_THAT(read(R"(<coin scale="2"/><star/>)").problems(),
              ElementsAre(HasSubstr("part coin has a parameter scale")));
}

struct TallWindow : Parts {
  TallWindow() : Parts({640, 1136}) {}
};

TEST_F(TallWindow, WhatTakesTheExtraHeightGrowsDownwards) {
  auto page = read(R"(<top><list name="rows" x="10" y="100" size="600,500" stretch="list"/>
    <node name="foot" anchor="bottom" x="320" y="100" size="600,500" stretch="list"/>
    <node name="middle" x="320" y="350" size="600,500" stretch="list"/></top>)");
  for (auto* name : {"rows", "foot", "middle"}) {
    const auto box = page.get<Node>(name).screenBox();
    EXPECT_NEAR(box.y, 100, .1) << name;
    EXPECT_NEAR(box.y + box.height, 776, .1) << name;
  }
}
}  // namespace
