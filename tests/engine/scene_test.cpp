// The engine's parts together, as a screen uses them: paintings, plates, texts, clipped heads, a bar, a list under a
// finger. The picture is left in the folder `screens` of the build.
#include <gmock/gmock.h>

#include "easel.h"
#include "files.h"
#include "fixtures.h"
#include "layout.h"

namespace {
TEST_F(Easel, AHarbour) {
  const auto build = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
  files().init(build / "content", fixtures("engine/scene"));
  Layout::forgetFiles();
  logging::clearRecent();

  Layout harbour("Harbour");
  scene->addChild(harbour.root());
  std::vector<std::string> problems = harbour.problems();
  int hired = -1;
  auto& sailors = harbour.get<ListView>("sailors");
  sailors.setSource({[] { return 12; }, [](int) { return 116.f; },
                     [&](int i) {
                       static constexpr const char* names[] = {"逐风猎手", "焚天法师", "铁壁骑士", "符文匠师"};
                       Layout row("Sailor");
                       const int id = 10000001 + i;
                       frames().load(fmt::format("card/head/{}.plist", id));
                       row.get<Sprite>("head").setFrame(fmt::format("head_{}.png", id));
                       row.get<Label>("name").setText(names[i % 4]);
                       row.get<Label>("power").setText(fmt::format("战力 {}", 9800 - 370 * i));
                       row.get<Button>("hire").onTap([&hired, i] { hired = i; });
                       problems.insert(problems.end(), row.problems().begin(), row.problems().end());
                       return row.root();
                     }});

  auto& touch = director.touches;
  const Point button = sailors.row(2)->toScreen({452, 58});
  touch.began(button);
  for (float way = 0; way <= 300; way += 20) {
    touch.moved(button + Point{0, way});
    director.step(1. / 30);
  }
  touch.ended(button + Point{0, 300});
  for (int i = 0; i < 90; ++i) director.step(1. / 30);
  EXPECT_GT(sailors.offset(), 285);
  EXPECT_EQ(hired, -1);
  const Point now = sailors.row(5)->toScreen({452, 58});
  touch.began(now);
  touch.ended(now);
  EXPECT_EQ(hired, 5);

  EXPECT_THAT(problems, testing::IsEmpty());
  EXPECT_THAT(logging::recent(), testing::IsEmpty());
  std::filesystem::create_directories(build / "screens");
  EXPECT_TRUE(director.savePicture(build / "screens" / "Engine.png"));
}
}  // namespace
