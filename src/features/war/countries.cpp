#include "countries.h"

#include "config.h"

std::string countryName(int country) {
  const Row row = config().countryConfig()[country];
  return row ? row.text("name") : "野国";
}

std::string castleFrame(int country, int type) {
  constexpr int kWildCastle = 7;
  return fmt::format("guozhan_castle_{}_{}.png", country >= 1 && country < kWildCastle ? country : kWildCastle, type);
}

void showCoast(Sprite& sprite, int country) {
  if (config().countryConfig()[country]) sprite.setFrame(frames().file(fmt::format("ground/country{}.jpg", country)));
}

void showEmblem(Sprite& sprite, int country) {
  const Row row = config().countryConfig()[country];
  sprite.setFrame(fmt::format("item_{}.png", row ? row.text("pic") : "suiji"));
}
