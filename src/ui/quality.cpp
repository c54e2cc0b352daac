#include "quality.h"

#include "config.h"

namespace {

constexpr int kStars = 5;
constexpr float kOutline = 1.5f;

struct Quality {
  const char* name;
  Color color;
};
constexpr Quality kQualities[] = {{"灰", {246, 240, 226}}, {"绿", {128, 221, 79}},  {"蓝", {78, 175, 255}},
                                  {"紫", {227, 118, 247}}, {"橙", {225, 130, 102}}, {"红", {246, 240, 226}},
                                  {"黑", {246, 240, 226}}};

const Quality& qualityOf(int id) { return kQualities[id < 1 || id > int(std::size(kQualities)) ? 0 : id - 1]; }

constexpr const char* kStages[] = {"jiaobiao_default.png", nullptr,           "jiaobiao_lv.png",
                                   "biao_dengji.png",      "jiaobiao_zi.png", "jiaobiao_cheng.png"};
constexpr const char* kRaces[] = {nullptr,       "biao_ren.png",  "biao_mao.png", "biao_ji.png",
                                  "biao_gu.png", "biao_long.png", "biao_shou.png"};
constexpr const char* kTypes[] = {nullptr, "type/ZZ_li.png", "type/ZZ_min.png", "type/ZZ_zhi.png"};

using Badges = std::span<const char* const>;
void show(Sprite& sprite, Badges frames, int id) {
  if (id >= 0 && id < int(frames.size()) && frames[size_t(id)]) sprite.setFrame(frames[size_t(id)]);
}

}  // namespace

void showQuality(Label& name, int quality) {
  if (!name.style().outline) name.setOutline(styleColor("shade"), kOutline);
  name.setColor(getColorByColorID(quality));
}
Color getColorByColorID(int quality) { return qualityOf(quality).color; }
std::string getColorName(int quality) {
  return quality < 1 || quality > int(std::size(kQualities)) ? "" : qualityOf(quality).name;
}

void showIconBg(Sprite& back, Sprite& front, int quality, RectType kind) {
  back.setFrame(fmt::format("frame{}.png", quality));
  front.setFrame(fmt::format("{}{}.png", kind == RectType::Fang ? "itemfoursquare" : "foursquare", quality));
}

void showStar(const Layout& ui, const std::string& name, int count, bool grey) {
  const auto stars = ui.outlets<Sprite>(name, 1, kStars, "Spr");
  for (int i = 0; i < int(stars.size()); ++i) {
    Sprite& star = *stars[size_t(i)];
    star.setVisible(i < count);
    star.setGrey(grey);
    const float middle = float(std::min(count, kStars) - 1) / 2;
    star.setX(star.parent()->width() / 2 + (float(i) - middle) * star.width() * star.scale());
  }
}

void showStageNum(Sprite& sprite, int stage) { sprite.setFrame(fmt::format("stage_num/kapai_{}.png", stage)); }
void showStageBg(Sprite& sprite, int sparColor) { show(sprite, kStages, sparColor); }
void showRaceIcon(Sprite& sprite, int raceID) { show(sprite, kRaces, raceID); }
void showTypeIcon(Sprite& sprite, int typeID) { show(sprite, kTypes, typeID); }
std::shared_ptr<Sprite> getRaceIcon(int raceID) {
  auto icon = std::make_shared<Sprite>();
  showRaceIcon(*icon, raceID);
  return icon->frame() ? icon : nullptr;
}

void setHonorColor(Sprite& ring, int honorID) {
  const int quality = honorID ? config().equipConfig()[honorID].num("colorID") : 0;
  if (quality > 3) ring.setFrame(fmt::format("head_{}.png", quality));
}

std::shared_ptr<Node> digits(std::string_view prefix, int64_t number, float room) {
  auto row = std::make_shared<Node>();
  float width = 0, height = 0;
  for (const char digit : std::to_string(std::max<int64_t>(number, 0))) {
    auto& sprite = row->add<Sprite>(fmt::format("{}{}.png", prefix, digit));
    sprite.setPosition(width + sprite.width() / 2, sprite.height() / 2);
    width += sprite.width();
    height = sprite.height();
  }
  const float scale = std::min(1.f, room / std::max(1.f, width));
  for (auto& sprite : row->children()) {
    sprite->setScale(scale);
    sprite->setPosition(sprite->x() * scale, sprite->y() * scale);
  }
  row->setSize({width * scale, height * scale});
  return row;
}

std::shared_ptr<Node> rankBadge(int64_t rank) {
  constexpr float kRoom = 104;  // beside a head
  if (rank >= 1 && rank <= 3) return std::make_shared<Sprite>(fmt::format("{}ST.png", rank));
  return digits("rankNum/", rank, kRoom);
}
