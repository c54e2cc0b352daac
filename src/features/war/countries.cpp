/*
 * Turns a country's number into its name and pictures. A number without a row in the config gets
 * the wild country's name and emblem.
 */
#include "countries.h"

#include "config.h"

namespace {

// The pictures of the country's towns. The last set is the wild one's.
int setOf(int country) {
  constexpr int kWildSet = 7;
  // Countries 1 to 6 have their own set; 0, 7 or 12 all give set 7.
  return country >= 1 && country < kWildSet ? country : kWildSet;
}

}  // namespace

std::string countryName(int country) {
  const Row row = config().table("countryConfig")[country];
  return row ? row.text("name") : "野国";
}

std::string castleFrame(int country, int type) { return fmt::format("guozhan_castle_{}_{}.png", setOf(country), type); }

std::string isleFrame(int country, int look) { return fmt::format("war_isle_{}_{}.png", setOf(country), look); }

void showCoast(Sprite& sprite, int country) {
  // Without a row the sprite keeps the picture it has.
  if (config().table("countryConfig")[country])
    sprite.setFrame(frames().file(fmt::format("ground/country{}.jpg", country)));
}

void showEmblem(Sprite& sprite, int country) {
  const Row row = config().table("countryConfig")[country];
  sprite.setFrame(fmt::format("item_{}.png", row ? row.text("pic") : "suiji"));
}
