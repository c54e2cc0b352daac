/*
 * Checks when picture sheets are loaded and dropped. SheetRegistry counts users, keeps some sheets
 * for good and asks inUse and inBattle before a purge, while director.frames holds what is really
 * loaded; loaded() reads that back as letters. The preload test drives the shared assetHandler()
 * instead, with music and progress texts next to the sheets.
 */
#include "sheet_registry.h"

#include "audio.h"
#include "device.h"
#include "tick_handler.h"

using testing::ElementsAre;

struct SheetRegistryTest : Device {
  SheetRegistryTest() {
    for (std::string name : {"a", "b", "c", "d"})
      put("content/" + name + ".plist",
          fmt::format(R"(<sheet><f n="{0}.png" t="{0}.png" r="0,0,1,1"/></sheet>)", name));
  }
  // Letters come in the fixed order a to d, whatever the order of loading, so results compare as
  // plain text.
  std::string loaded() {
    std::string all;
    for (std::string name : {"a", "b", "c", "d"})
      if (director.frames.loaded(name + ".plist")) all += name;
    return all;
  }
  TickHandler ticks;
  SheetRegistry registry;
};

TEST_F(SheetRegistryTest, PurgesSpareWhatIsKeptOrNamedByOpenScreens) {
  std::vector<std::string> named{"b.plist"};
  bool fight = true;
  registry.inUse = [&] { return named; };
  registry.inBattle = [&] { return fight; };
  for (auto sheet : {"a.plist", "b.plist", "c.plist"}) registry.addPlistToCache(sheet);
  registry.addPlistToCache("c.plist", false, SheetRegistry::keep);  // kept though it was there before

  registry.removeAllPlistFromCache();
  EXPECT_EQ(loaded(), "abc") << "never during a fight";
  fight = false;
  // Here a goes, while b is named by inUse and c was added with keep.
  registry.removeAllPlistFromCache();
  EXPECT_EQ(loaded(), "bc");
  named.clear();
  registry.removeAllPlistFromCache();
  EXPECT_EQ(loaded(), "c");
  registry.removePlistFromCache("c.plist");
  EXPECT_EQ(loaded(), "");
  // Added without keep, yet the earlier mark still holds after the explicit removal.
  registry.addPlistToCache("c.plist");
  registry.removeAllPlistFromCache();
  EXPECT_EQ(loaded(), "c") << "kept for good";
}

TEST_F(SheetRegistryTest, AKeptSheetGivesBackPicturesThatNothingShows) {
  registry.addPlistToCache("a.plist", false, SheetRegistry::keep);
  // Looks the frame up anew each time, so it holds no reference that would count as showing the
  // picture.
  const auto bytes = [&] { return director.frames.find("a.png")->texture->bytes(); };
  auto shown = director.frames.find("a.png");
  shown->texture->pixels();
  registry.removeAllPlistFromCache();
  EXPECT_GT(bytes(), 0u);
  shown.reset();
  // The sheet itself stays, or find would give nothing to ask; only the pixels go.
  registry.removeAllPlistFromCache();
  EXPECT_EQ(bytes(), 0u);
}

TEST_F(SheetRegistryTest, ASheetLeavesAMomentAfterItsLastUser) {
  const auto moment = [&] { frames(100); };
  registry.addPlistToCache("a.plist");
  registry.addPlistToCache("a.plist");
  registry.release("a.plist");
  moment();
  EXPECT_EQ(loaded(), "a");
  registry.release("a.plist");
  frames(30);
  EXPECT_EQ(loaded(), "a") << "who comes back finds it";
  registry.addPlistToCache("a.plist");
  moment();
  EXPECT_EQ(loaded(), "a");
  registry.release("a.plist");
  moment();
  EXPECT_EQ(loaded(), "");
  registry.release("a.plist");
  registry.addPlistToCache("a.plist");
  moment();
  EXPECT_EQ(loaded(), "a");

  // A borrowed sheet needs no release: it goes in a sweep once nobody holds one of its frames.
  registry.borrow("b.plist");
  auto shown = director.frames.find("b.png");
  registry.sweepSoon();
  moment();
  EXPECT_EQ(loaded(), "ab") << "something shows it";
  shown.reset();
  registry.sweepSoon();
  moment();
  EXPECT_EQ(loaded(), "a");

  registry.addPlistToCache("c.plist");
  registry.release("c.plist");
  // Sweeps are asked for every 30 frames, over 120 in all. If each request restarted the wait, c
  // would still be loaded at the end.
  for (int i = 0; i < 4; ++i) {
    frames(30);
    registry.sweepSoon();
  }
  EXPECT_EQ(loaded(), "a") << "however fast other screens close";
}

TEST_F(SheetRegistryTest, PreloadsOneItemEverySecondFrame) {
  auto card = std::make_shared<SilentAudio>();
  setAudio(card);
  std::vector<std::string> shown;
  assetHandler().loadingPanel = {.setText2 = [&](auto& text) { shown.push_back(text); },
                                 .setProgress = [](double) {},
                                 .remove = [&] { shown.push_back("removed"); }};
  // The second round shows that unload and reset leave nothing behind that changes the next load.
  for (int round = 0; round < 2; ++round) {
    shown.clear();
    assetHandler().reset();
    assetHandler().addMusicToLoad("fight.mp3");
    assetHandler().addPlistToLoad("a");
    assetHandler().addPlistToLoad("b");
    assetHandler().load([&] { shown.push_back("done"); }, true);
    std::string seen;
    for (int frame = 0; frame < 7; ++frame) {
      frames(1);
      seen += loaded() + "|";
    }
    // Sheet a comes in the second frame and b in the fourth. Three items make steps of a third,
    // rounded up: 33.3 gives 34 and 66.7 gives 67.
    EXPECT_EQ(seen, "|a|a|ab|ab|ab|ab|");
    EXPECT_THAT(shown, ElementsAre("0%", "(34%)", "(67%)", "(100%)"));
    EXPECT_EQ(card->music, "");
    frames(3);
    EXPECT_THAT(shown, ElementsAre("0%", "(34%)", "(67%)", "(100%)", "removed", "done"));
    EXPECT_EQ(card->music, "fight.mp3");
    assetHandler().unload();
    EXPECT_EQ(loaded() + card->music, "");
  }
  setAudio(nullptr);
}
