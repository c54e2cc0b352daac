/*
 * Draws small made-up pictures into memory and compares what comes out with colours and counts
 * worked out by hand. Easel gives the director, the scene and the canvas; a case puts nodes into
 * the scene, calls draw and then reads places with at, so a change to a node shows only after the
 * next draw. Window and surface are both 640 by 960, which makes one unit one pixel, with y going
 * up. Sprites stand by their middle unless an anchor is set.
 */
#include <cmath>

#include "easel.h"
#include "label.h"

namespace {
constexpr uint32_t red = 0xff0000, green = 0x00ff00, blue = 0x0000ff, white = 0xffffff, black = 0;

// Four unlike colours give every quarter turn and every mirroring its own order in seen.
struct Drawing : Easel {
  // Red and green above, blue and white below.
  std::shared_ptr<Frame> quarters = frame(
      40, 40, [](int x, int y) { return 0xff000000 | (y < 20 ? (x < 20 ? red : green) : (x < 20 ? blue : white)); });
  // What is seen a little off the middle of a sprite at 100, 100: upper left, upper right, lower left, lower right.
  std::array<uint32_t, 4> seen() {
    draw();
    return {at({90, 110}), at({110, 110}), at({90, 90}), at({110, 90})};
  }
  // Looks at the middle of each pixel: an area from 159 with a width of 82 is read from 159.5 to
  // 240.5. An area without width or height has nothing to read and counts as covered.
  bool covered(const Rect& area, uint32_t color) const {
    for (float y = area.y + 0.5f; y < area.top(); ++y)
      for (float x = area.x + 0.5f; x < area.right(); ++x)
        if (at({x, y}) != color) return false;
    return true;
  }
};
using Four = std::array<uint32_t, 4>;

TEST_F(Drawing, TurnsClockwiseAndMirrors) {
  auto& sprite = put(quarters, {100, 100});
  EXPECT_EQ(seen(), (Four{red, green, blue, white}));
  sprite.setRotation(90);
  EXPECT_EQ(seen(), (Four{blue, red, white, green}));
  sprite.setRotation(0);
  sprite.setFlip(true);
  EXPECT_EQ(seen(), (Four{green, red, white, blue}));
  sprite.setFlip(false, true);
  EXPECT_EQ(seen(), (Four{blue, white, red, green}));
  // 40 * 0.4 is 16, so the sprite spans 92 to 108 and ends short of the places at 90 and 110.
  sprite.setScale(0.4f);
  EXPECT_EQ(seen(), (Four{black, black, black, black}));
}

TEST_F(Drawing, LooksByColourOpacityGreyAndLight) {
  auto& sprite = put(plain(40, 40, 0x804020), {100, 100});
  sprite.setColor({255, 255, 0});
  draw();
  EXPECT_EQ(at({100, 100}), 0x804000u);
  sprite.setColor({});
  sprite.setOpacity(128);
  draw();
  // 0x80 * 128 / 255 is 64.25, and the tolerance leaves the rounding open.
  EXPECT_NEAR(redOf(at({100, 100})), 0x40, 1);
  sprite.setOpacity(255);
  sprite.setGrey(true);
  draw();
  EXPECT_EQ(redOf(at({100, 100})), blueOf(at({100, 100})));
  sprite.setGrey(false);
  put(plain(40, 40, 0xa0a0a0), {100, 100}).setBlend(Blend::add);
  draw();
  // Each channel is added and held at 255: 0x80 + 0xa0 is cut to 0xff, 0x40 + 0xa0 is 0xe0, 0x20 +
  // 0xa0 is 0xc0.
  EXPECT_EQ(at({100, 100}), 0xffe0c0u);
}

TEST_F(Drawing, PassesOpacityOnWhenAsked) {
  auto& group = scene->add<Node>();
  auto& inner = group.add<Node>();
  put(plain(40, 40, white), {100, 100}, &inner);
  group.setOpacity(0);
  draw();
  EXPECT_EQ(at({100, 100}), white);
  group.setCascade(true);
  // 51 / 255 is a fifth, which makes 0x33 of 0xff. It gets through inner as well, which wasn't
  // told to pass anything on itself.
  group.setOpacity(51);
  draw();
  EXPECT_EQ(at({100, 100}), 0x333333u);
}

TEST_F(Drawing, OrdersByZAndPutsNegativeOnesBehindTheirParent) {
  auto& parent = put(plain(40, 40, red), {100, 100});
  // A child's place counts from the lower left corner of its parent: red spans 80 to 120, so 20 is
  // 100 on the screen. Green then spans 70 to 130 across and sticks out at 75, and blue spans 90
  // to 110.
  auto& behind = put(plain(60, 40, green), {20, 20}, &parent);
  put(plain(20, 20, blue), {20, 20}, &parent);
  behind.setZ(-1);
  draw();
  EXPECT_EQ(at({75, 100}), green);
  EXPECT_EQ(at({85, 100}), red);
  EXPECT_EQ(at({100, 100}), blue);
}

// Pictures that touch leave no gap, and a plate no seam, at any scale and place.
TEST_F(Drawing, JoinsWithoutSeams) {
  for (float scale : {0.37f, 0.5f, 0.843f, 1.f, 1.125f, 1.6875f, 2.71f}) {
    for (float shift : {0.f, 0.31f, 0.5f}) {
      scene->removeAllChildren();
      auto& group = scene->add<Node>();
      group.setScale(scale);
      group.setPosition(50 + shift, 50 + shift);
      // The tiles share their edges. At 0.37 these fall 5.55 and 11.1 pixels into the group,
      // within a pixel, where a tile rounded by itself could leave a line.
      for (int i = 0; i < 9; ++i) {
        auto& tile = put(plain(15, 15, red), {float(i % 3) * 15, float(i / 3) * 15}, &group);
        tile.setAnchor(anchor::bottomLeft);
      }
      auto plate = plain(30, 24, green);
      plate->left = 9;
      plate->top = 7;
      plate->right = 11;
      plate->bottom = 8;
      auto& slices = put<NineSlice>(plate, {100, 0}, &group);
      slices.setAnchor(anchor::bottomLeft);
      slices.setSize({83, 41});
      draw();
      // One pixel is left out on each side, as the outer edge may cover its pixels only in part.
      const float inside = 45 * scale - 2;
      EXPECT_TRUE(covered({51 + shift, 51 + shift, inside, inside}, red)) << scale << ' ' << shift;
      EXPECT_TRUE(covered({51 + shift + 100 * scale, 51 + shift, 83 * scale - 2, 41 * scale - 2}, green))
          << scale << ' ' << shift;
    }
  }
}

TEST_F(Drawing, KeepsTheCornersOfAPlate) {
  // Red corners of 8, a green middle.
  auto picture =
      frame(24, 24, [](int x, int y) { return 0xff000000 | ((x < 8 || x >= 16) && (y < 8 || y >= 16) ? red : green); });
  picture->left = picture->top = picture->right = picture->bottom = 8;
  // The plate spans 150 to 250 and 170 to 230. Its corners keep their 8 pixels, so red ends at 158
  // and begins again at 242, while the 8 in the middle are stretched to 84.
  put<NineSlice>(picture, {200, 200}).setSize({100, 60});
  draw();
  for (float x : {150.5f, 157.5f, 242.5f, 249.5f})
    for (float y : {170.5f, 177.5f, 222.5f, 229.5f}) EXPECT_EQ(at({x, y}), red);
  EXPECT_TRUE(covered({159, 170, 82, 60}, green));
}

TEST_F(Drawing, ShrinksSmoothly) {
  // Picking single pixels would give 0 or 255; only averaging gives about 127.5.
  auto board = frame(256, 256, [](int x, int y) { return (x + y) % 2 ? 0xffffffff : 0xff000000; });
  auto& sprite = put(board, {100, 100});
  for (float scale : {0.5f, 0.3f, 0.21f, 0.08f}) {
    sprite.setScale(scale);
    draw();
    // At 0.08 the sprite is 20.48 wide and spans 89.76 to 110.24, so these places lie within it at
    // each scale.
    for (float x = 92; x < 108; ++x) EXPECT_NEAR(redOf(at({x, 101})), 128, 12) << scale;
  }
}

TEST_F(Drawing, ClipsByAMask) {
  struct Case {
    bool inverted;
    float turned;
  };
  for (Case c : {Case{false, 0}, {true, 0}, {false, 45}, {true, 45}}) {
    scene->removeAllChildren();
    auto& clip = scene->add<Clip>("");
    clip.mask().setFrame(disc(40));
    clip.setPosition(200, 200);
    clip.setRotation(c.turned);
    clip.setInverted(c.inverted);
    put(plain(100, 100, red), {0, 0}, &clip);
    put(plain(300, 300, blue), {200, 200}).setZ(-1);
    draw();
    EXPECT_EQ(at({200, 200}), c.inverted ? blue : red) << c.turned;
    for (Point p : {Point{218, 200}, {200, 182}}) EXPECT_EQ(at(p), c.inverted ? blue : red) << c.turned;
    // The first two are about 24 from the middle: outside the disc with its radius of 20, but
    // inside its square picture. The third does the same for the picture turned by 45, whose
    // corner reaches 28.
    for (Point p : {Point{217, 217}, {183, 183}, {224, 200}}) EXPECT_EQ(at(p), c.inverted ? red : blue) << c.turned;
    EXPECT_EQ(at({300, 300}), blue);
  }
}

TEST_F(Drawing, ClipsByAPlainFrameAndByBoxes) {
  auto& clip = scene->add<Clip>("");
  clip.mask().setFrame(plain(10, 10, white));
  // 10 by 10 becomes 40 by 20, so the edges are at 180 and 220, 190 and 210; the black places lie
  // one unit past them.
  clip.mask().setScale(4, 2);
  clip.setPosition(200, 200);
  put(plain(100, 100, red), {0, 0}, &clip);
  draw();
  EXPECT_TRUE(covered({180, 190, 40, 20}, red));
  EXPECT_EQ(at({200, 211}), black);
  EXPECT_EQ(at({221, 200}), black);
}

// Counts how often it is asked to draw.
struct Witness : Node {
  using Node::Node;
  int asked = 0;
  void draw(Painter&) override { ++asked; }
};

TEST_F(Drawing, SkipsWhatCantBeSeen) {
  auto& group = scene->add<Node>(Size{100, 100});
  group.setAnchor(anchor::bottomLeft);
  auto& near = group.add<Witness>(Size{10, 10});
  auto& far = group.add<Node>(Size{10, 10}).add<Witness>(Size{10, 10});
  far.parent()->setPosition(900, 0);
  // Draws once and sets both counts back to 0, so each answer is for that one draw.
  auto asked = [&] {
    draw();
    return std::pair(std::exchange(near.asked, 0), std::exchange(far.asked, 0));
  };
  EXPECT_EQ(asked(), std::pair(1, 0));
  // near goes out to -700, while far, at 900 within the group, comes to 200.
  group.setPosition(-700, 100);
  EXPECT_EQ(asked(), std::pair(0, 1)) << "a child may reach into the screen from outside";
  group.setPosition(-2000, 100);
  EXPECT_EQ(asked(), std::pair(0, 0));
  near.setPosition(2100, 0);
  EXPECT_EQ(asked(), std::pair(1, 0)) << "what moves is looked for again";
  group.setVisible(false);
  EXPECT_EQ(asked(), std::pair(0, 0));
}

TEST_F(Drawing, DrawsNeighboursOfOneSheetAtOnce) {
  auto sheet = plain(64, 64, red), other = plain(8, 8, blue);
  for (int i = 0; i < 20; ++i) {
    // A copied frame keeps the same texture; only its part of the sheet differs.
    auto part = std::make_shared<Frame>(*sheet);
    part->pixels = {float(i), float(i), 8, 8};
    put(part, {float(i) * 20, 100});
  }
  put(other, {300, 300});
  Painter painter(*canvas, director.screenToPixels({640, 960}));
  scene->visit(painter);
  // Comes before the count is read, so that what is still gathered is in it.
  painter.flush();
  EXPECT_EQ(painter.draws(), 2);
}

// The canvas draws only where a frame differs from the last one: the picture must be that of a fresh canvas.
TEST_F(Drawing, RedrawsWhatChanged) {
  // A fixed seed, so a round that fails fails again on the next run.
  std::mt19937 random(7);
  auto upTo = [&](int n) { return int(random() % unsigned(n)); };
  auto ball = disc(40);
  auto fill = [&](Node& parent) {
    for (int i = 0; i < 12; ++i) put(i % 3 ? quarters : ball, {float(upTo(640)), float(upTo(960))}, &parent);
  };
  fill(*scene);
  for (bool inverted : {false, true}) {
    auto& clip = scene->add<Clip>("");
    clip.mask().setFrame(disc(200));
    clip.setInverted(inverted);
    clip.setPosition(300, 300);
    fill(clip);
  }
  scene->add<Label>("战力 9800").setPosition(500, 500);
  auto* other = SDL_DuplicateSurface(surface);
  int least = 1 << 30;
  for (int round = 0; round < 300; ++round) {
    // Half of the rounds change a child of the scene, the others look one level deeper, into the
    // clips; a node without children falls back to the scene.
    Node* parent = upTo(2) ? scene->children()[upTo(int(scene->children().size()))].get() : scene.get();
    if (parent->children().empty()) parent = scene.get();
    auto& node = *parent->children()[upTo(int(parent->children().size()))];
    switch (upTo(8)) {
      case 0: node.setVisible(!node.visible()); break;
      case 1: node.setRotation(float(upTo(360))); break;
      case 2: node.setOpacity(upTo(256)); break;
      case 3: node.setScale(0.2f + float(upTo(20)) / 10); break;
      case 4: node.setZ(upTo(5) - 2); break;
      case 5: put(ball, {float(upTo(640)), float(upTo(960))}); break;
      case 6: break;
      default: node.setPosition(float(upTo(640)), float(upTo(960)));
    }
    draw();
    int changed = 0;
    for (const Area& a : canvas->changed()) changed += a.width * a.height;
    // Rounds that changed nothing are left out, as their 0 would be the least and prove nothing.
    if (changed) least = std::min(least, changed);
    draw();  // a text that has a new scale is sharp now
    // A canvas made anew has no last frame to compare with, so it draws the whole picture.
    director.draw(*Canvas::on(other));
    ASSERT_EQ(std::memcmp(surface->pixels, other->pixels, size_t(surface->pitch) * surface->h), 0) << round;
  }
  SDL_FreeSurface(other);
  // The whole screen is 614400 pixels; less than 10000 shows that a small change was drawn as one.
  EXPECT_LT(least, 100 * 100);
  draw();
  draw();
  EXPECT_TRUE(canvas->changed().empty()) << "nothing moved";
}

TEST_F(Drawing, ShrinksAStillPictureOnce) {
  auto large = frame(960, 1440, [](int x, int y) { return 0xff000000 | uint32_t(x * y * 97) % white; });
  // 960 by 1440 at two thirds is 640 by 960 and fills the screen.
  put(large, {320, 480}).setScale(2 / 3.f);
  auto& ball = put(disc(40), {20, 480});
  auto* other = SDL_DuplicateSurface(surface);
  draw();
  // Read while the ball is far away; its last stop in the loop covers this place.
  const uint32_t under = at({570, 480});
  for (float x = 20; x <= 570; x += 50) {
    ball.setPosition(x, 480);
    draw();
    director.draw(*Canvas::on(other));
    ASSERT_EQ(std::memcmp(surface->pixels, other->pixels, size_t(surface->pitch) * surface->h), 0) << x;
  }
  SDL_FreeSurface(other);
  // Whitens the large picture behind the canvas's back. Moving the ball away then uncovers 570,
  // which must come from the copy already shrunk.
  SDL_FillRect(large->texture->pixels(), nullptr, 0xffffffff);
  ball.setPosition(20, 480);
  draw();
  EXPECT_EQ(at({570, 480}), under) << "the large picture isn't read any more";
}

TEST_F(Drawing, FillsABarFromTheLeft) {
  auto& bar = put<Bar>(plain(100, 10, green), {100, 100});
  struct Case {
    float percent, edge;
  };
  // The edge is 50 plus the percent, held between 0 and 100, with NAN taken as 0. At 50 or 150 one
  // of the two areas is empty and only the other is checked.
  for (Case c : {Case{0, 50}, {30, 80}, {150, 150}, {-5, 50}, {NAN, 50}}) {
    bar.setPercent(c.percent);
    draw();
    EXPECT_TRUE(covered({50, 95, c.edge - 50, 10}, green)) << c.percent;
    EXPECT_TRUE(covered({c.edge, 95, 150 - c.edge, 10}, black)) << c.percent;
  }
}

TEST_F(Drawing, SurvivesOddNumbers) {
  auto& sprite = put(quarters, {100, 100});
  // No pixel is compared: getting through the draws is what counts. The place isn't set back, so
  // later rounds try scale and rotation at the odd place of the round before.
  for (float odd : {0.f, NAN, INFINITY, 1e30f, -1e-30f}) {
    sprite.setScale(odd);
    draw();
    sprite.setScale(1);
    sprite.setRotation(odd);
    draw();
    sprite.setRotation(0);
    sprite.setPosition(odd, odd);
    draw();
  }
  auto broken = std::make_shared<Frame>(*quarters);
  // Reaches past the 40 by 40 picture at the top, the right and the bottom.
  broken->pixels = {30, -5, 400, 900};
  sprite.setFrame(broken);
  sprite.setPosition(100, 100);
  draw();
}
}  // namespace
