/*
 * Follows pictures from files on the disk to pixels on the screen: sheets that name parts of a
 * page, single images, and what happens when they are missing or broken. FramesTest writes one
 * page and one sheet, and the cases load them by name, show them in sprites and read the colours.
 * The stores behind files and frames and the log are reached through free functions, not held by
 * the fixture. Counts of living textures tell when a picture is let go, which may take until the
 * next step of the director.
 */
#include <SDL_image.h>
#include <gmock/gmock.h>

#include <fstream>

#include "easel.h"
#include "files.h"
#include "fixtures.h"
#include "label.h"
#include "picture.h"
#include "pixels.h"

namespace {
struct FramesTest : Easel {
  std::filesystem::path folder = freshFolder();

  FramesTest() {
    std::filesystem::create_directories(folder);
    files().init(folder, folder / "own");
    // The log isn't part of the fixture, and one case compares all that is in it.
    logging::clearRecent();
    // Left half red and half see-through, right half blue.
    auto* s = SDL_CreateRGBSurfaceWithFormat(0, 40, 20, 32, SDL_PIXELFORMAT_ARGB8888);
    // Unlike in Easel's frame, red isn't multiplied by its alpha here; reading the file has to do
    // that, which gives 0x80 over black.
    for (int y = 0; y < 20; ++y)
      for (int x = 0; x < 40; ++x) pixel(s, x, y) = x < 20 ? 0x80ff0000 : 0xff0000ff;
    IMG_SavePNG(s, (folder / "page.png").c_str());
    SDL_FreeSurface(s);
    // In a sheet, n is the name, t the page, r the left, top, width and height in pixels, s the
    // pixels to a unit, and c the borders left, top, right and bottom. With an s of 2 the 20
    // pixels of red.png are 10 units.
    write(
        "icons.plist",
        R"(<sheet><f n="red.png" t="page.png" r="0,0,20,20" s="2" c="1,2,3,4"/><f n="blue.png" t="page.png" r="20,0,20,20"/></sheet>)");
  }
  ~FramesTest() override {
    scene->removeAllChildren();
    std::filesystem::remove_all(folder);
  }
  void write(const std::string& name, const std::string& text) { std::ofstream(folder / name) << text; }
};

TEST_F(FramesTest, ReadsASheet) {
  ASSERT_TRUE(frames().load("icons.plist"));
  // Loading again succeeds and adds nothing: the count stays 2.
  EXPECT_TRUE(frames().load("icons.plist"));
  EXPECT_EQ(frames().countIn("icons.plist"), 2);
  const auto red = frames().find("red.png");
  ASSERT_TRUE(red);
  EXPECT_EQ(red->size, (Size{10, 10}));
  EXPECT_EQ((std::array{red->left, red->top, red->right, red->bottom}), (std::array{1.f, 2.f, 3.f, 4.f}));
  scene->add<Sprite>("red.png").setPosition(100, 100);
  scene->add<Sprite>("blue.png").setPosition(200, 100);
  draw();
  EXPECT_EQ(at({100, 100}), 0x800000u);
  EXPECT_EQ(at({200, 100}), 0x0000ffu);
}

TEST_F(FramesTest, ASheetBesideAnImageHoldsItFiner) {
  EXPECT_EQ(frames().file("page.png")->size, (Size{40, 20}));
  write("logo.plist", R"(<sheet><f n="logo.png" t="page.png" r="0,0,40,20" s="2"/></sheet>)");
  // No logo.png was written; the size comes from logo.plist, 40 by 20 pixels at 2 to a unit.
  EXPECT_EQ(frames().file("logo.png")->size, (Size{20, 10}));
}

// While a picture is read, the screen is looked over for others; a text at a new size is made anew then.
TEST_F(FramesTest, AFrameInProgressKeepsItsTextsWhilePicturesAreRead) {
  frames().load("icons.plist");
  auto& text = scene->add<Label>("帆");
  draw();
  text.setScale(1.2f);
  scene->add<Sprite>("red.png");
  const size_t before = Texture::alive();
  draw();
  // The text has a new texture for its new size, and the old one stays for the frame still being
  // drawn. The next step lets it go.
  EXPECT_EQ(Texture::alive(), before + 1);
  director.step(0);
  EXPECT_EQ(Texture::alive(), before);
}

// Any bytes are a picture to QOI: chance finds each way of writing a colour.
TEST_F(FramesTest, ReadsOurPagesAsOthersDo) {
  std::minstd_rand chance(7);
  for (int round = 0; round < 20; ++round) {
    // The header by hand: 0x30 is a width of 48, 0x20 a height of 32, then 4 channels. The length
    // is given because of the zero bytes.
    std::string bytes("qoif\0\0\0\x30\0\0\0\x20\4\0", 14);
    // A pixel takes 5 bytes at most in QOI, so the data can't run out early.
    for (int i = 0; i < 48 * 32 * 5; ++i) bytes += char(chance() >> 7);
    write("chance.qoi", bytes);
    // The order matters: theirs is converted from plain.
    const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> ours(readPicture("chance.qoi"), SDL_FreeSurface),
        plain(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1), SDL_FreeSurface),
        theirs(SDL_ConvertSurfaceFormat(plain.get(), SDL_PIXELFORMAT_ARGB8888, 0), SDL_FreeSurface);
    for (int y = 0; y < 32; ++y) {
      // readPicture gives colours multiplied by alpha, SDL_image doesn't.
      pixels::premultiply(pixels::row(theirs.get(), y), 48);
      ASSERT_TRUE(
          std::equal(pixels::row(ours.get(), y), pixels::row(ours.get(), y) + 48, pixels::row(theirs.get(), y)));
    }
  }
}

TEST_F(FramesTest, KeepsWhatStillShows) {
  frames().load("icons.plist");
  const size_t textures = Texture::alive();
  auto& sprite = scene->add<Sprite>("blue.png");
  sprite.setPosition(100, 100);
  frames().removeUnused();
  EXPECT_TRUE(frames().loaded("icons.plist"));
  // Takes the names away, but the sprite still holds its frame and with it the texture.
  frames().remove("icons.plist");
  EXPECT_FALSE(frames().has("blue.png"));
  EXPECT_EQ(Texture::alive(), textures);
  EXPECT_FALSE(sprite.setFrame("red.png")) << "a frame that isn't loaded leaves the sprite as it is";
  draw();
  EXPECT_EQ(at({100, 100}), 0x0000ffu);
  scene->removeAllChildren();
  director.step(0);
  EXPECT_EQ(Texture::alive(), textures - 1);
}

TEST_F(FramesTest, GoesOnWithBrokenContent) {
  write("broken.plist", "<sheet><f n=");
  // No width, too few numbers and a scale of 0 spoil single entries, yet the sheet loads. The
  // other three fail by their page or place: a page that isn't there, a part outside it, a path
  // out of the folder.
  write(
      "odd.plist",
      R"(<sheet><f n="a" t="page.png" r="0,0,0,5"/><f n="b" t="page.png" r="1,2"/><f n="c" t="page.png" r="0,0,9,9" s="0"/>
    <f n="red.png" t="gone.png" r="0,0,9,9"/><f n="far" t="page.png" r="900,900,20,20"/><f n="out" t="../page.png" r="0,0,20,20"/></sheet>)");
  write("text.png", "no picture");
  EXPECT_FALSE(frames().load("broken.plist"));
  EXPECT_FALSE(frames().load("missing.plist"));
  EXPECT_FALSE(frames().load("missing.plist"));
  EXPECT_EQ(frames().countIn("missing.plist"), 0);
  EXPECT_TRUE(frames().load("odd.plist"));
  for (auto* name : {"red.png", "far", "out"}) scene->add<Sprite>(name).setPosition(100, 100);
  for (auto* path : {"text.png", "gone too.png"}) scene->addChild(Sprite::fromFile(path));
  // Drawn twice, as a failure is to be logged once and not with each draw.
  for (int i = 0; i < 2; ++i) draw();
  using namespace testing;
  EXPECT_THAT(logging::recent(),
              UnorderedElementsAre(HasSubstr("broken.plist"), HasSubstr("missing.plist: not found"), HasSubstr("\"a\""),
                                   HasSubstr("\"b\""), HasSubstr("\"c\""), HasSubstr("gone.png"),
                                   HasSubstr("../page.png"), HasSubstr("text.png"), HasSubstr("gone too.png")));
}

TEST_F(FramesTest, KeepsTheFirstOfTwoNames) {
  write("more.plist",
        R"(<sheet><f n="red.png" t="page.png" r="20,0,20,20"/><f n="new.png" t="page.png" r="0,0,20,20"/></sheet>)");
  frames().load("icons.plist");
  frames().load("more.plist");
  // The entry in icons.plist starts at 0, the later one at 20.
  EXPECT_EQ(frames().find("red.png")->pixels.x, 0);
  frames().remove("more.plist");
  EXPECT_TRUE(frames().has("red.png"));
}

TEST_F(FramesTest, ShowsAPlaceholderForAMissingFrame) {
  EXPECT_FALSE(scene->add<Sprite>("nothing.png").frame());
  auto& sprite = scene->add<Sprite>();
  sprite.setFrame(frames().orPlaceholder("nothing.png"));
  sprite.setPosition(100, 100);
  EXPECT_EQ(sprite.frameName(), "nothing.png");
  draw();
  // 40 away from the middle in both directions, so the placeholder is at least 80 wide and high.
  EXPECT_NE(at({60, 60}), 0u);
}
}  // namespace
