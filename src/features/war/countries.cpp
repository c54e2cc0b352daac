#include "countries.h"

#include "config.h"

std::string countryName(int country) {
  const Row row = config().countryConfig()[country];
  return row ? row.text("name") : "野国";
}

void showEmblem(Sprite& sprite, int country) {
  const Row row = config().countryConfig()[country];
  sprite.setFrame(fmt::format("item_{}.png", row ? row.text("pic") : "suiji"));
}
