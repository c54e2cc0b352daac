// What screens and lists cost, with generous margins: in processor time, since other programs may run beside the tests.
#include <ctime>
#include <gmock/gmock.h>
#include <malloc.h>

#include "stage.h"

namespace {

#if defined(__SANITIZE_ADDRESS__)
constexpr double kSlower = 10;
#else
constexpr double kSlower = 1;
#endif

// Milliseconds of the quickest of several runs.
template <class F> double cost(F run) {
  double least = HUGE_VAL;
  for (int i = 0; i < 5; ++i) {
    const auto start = std::clock();
    run();
    least = std::min(least, double(std::clock() - start) * 1000 / CLOCKS_PER_SEC);
  }
  return least;
}

size_t nodesIn(const Node& node) {
  size_t count = 1;
  for (auto& child : node.children()) count += nodesIn(*child);
  return count;
}

class Costs : public testing::Test {
 protected:
  Stage stage{{640, 960}};
  void open(Key key) {
    gameUI().add(key);
    stage.draw();
  }
  void reopen(Key key) {
    gameUI().removeNow(key);
    open(key);
  }
};

TEST_F(Costs, AScreenOf150NodesOpensWithinAFrame) {
  const Key key = "CatalogueIcons";
  open(key);
  ASSERT_GT(nodesIn(gameUI().get(key)->node()), 150u);
  EXPECT_LT(cost([&] { reopen(key); }), 33 * kSlower);
}

TEST_F(Costs, AListOf1000RowsOpensWithinTwo) {
  auto& heroes = dataCenter().cardBagData();
  while (heroes.size() < 1000) heroes.push_back(heroes[heroes.size() - 40]);
  open("ExampleHeroesPanel");
  EXPECT_LT(cost([&] { reopen("ExampleHeroesPanel"); }), 66 * kSlower);
}

TEST_F(Costs, ABagOf500PiecesIsListedWithinAFrame) {
  auto& pieces = dataCenter().beibaoData();
  while (pieces.size() < 500) pieces.push_back(pieces[pieces.size() - 40]);
  open("BeibaoItem");
  EXPECT_LT(cost([&] {               // without its first drawing, which reads the painted ground
    gameUI().removeNow("BeibaoItem");
    gameUI().add("BeibaoItem");
  }), 33 * kSlower);
}

TEST_F(Costs, ABagOf300HeroesIsListedWithinAFrame) {
  auto& heroes = dataCenter().cardBagData();
  while (heroes.size() < 300) heroes.push_back(heroes[heroes.size() - 40]);
  open("KapaiBeibaoItem");
  EXPECT_LT(cost([&] {
    gameUI().removeNow("KapaiBeibaoItem");
    gameUI().add("KapaiBeibaoItem");
  }), 33 * kSlower);
}

TEST_F(Costs, AFlungListTakesHalfAFrame) {
  auto& heroes = dataCenter().cardBagData();
  while (heroes.size() < 500) heroes.push_back(heroes[heroes.size() - 40]);
  open("ExampleHeroesPanel");
  auto& list = dynamic_cast<ListView&>(*gameUI().container().find("listNod"));
  constexpr int frames = 60;
  float at = 0;
  EXPECT_LT(cost([&] {
    for (int i = 0; i < frames; ++i) {
      list.setOffset(at = std::fmod(at + 100, list.maxOffset()));   // 6000 units a second
      stage.draw();
    }
  }), 8 * frames * kSlower);
}

TEST_F(Costs, OpeningAndClosingLeavesNothingBehind) {
  const auto rounds = [&](int count) {
    for (int i = 0; i < count; ++i) {
      for (auto* key : {"ExampleHeroesPanel", "ExampleHeroPanel", "CatalogueIcons"}) open(key);
      gameUI().remove("ExampleHeroesPanel");
      gameUI().removeNow("ExampleHeroPanel");
      gameUI().removeAllUIAndOpen();
      stage.pass(0.1);
    }
  };
  rounds(5);
  const auto before = stage.director.counts();
  const size_t memory = mallinfo2().uordblks;
  rounds(int(200 / kSlower));
  EXPECT_EQ(stage.director.counts(), before);
  EXPECT_LT(mallinfo2().uordblks, memory + (64 << 10));
}

}  // namespace
