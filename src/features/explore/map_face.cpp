#include "map_face.h"

#include "icons.h"

float showMapFace(Piece& place, const Row& stage, int monster, bool grey) {
  constexpr float kSizes[] = {0, 84, 96, 124};
  const int type = stage.num("fbType"), kind = type >= 1 && type <= 3 ? type : 0;
  const float size = kSizes[kind];
  auto head = std::make_shared<Sprite>("null.png");
  showHeadIcon(*head, monster);
  head->setGrey(grey);
  head->setScale(size / std::max(1.f, head->width()));
  showIcon(place.outlet("headNod"), {kind ? getClippingIcon(head, {size, size}) : nullptr});
  auto& ring = place.ui.get<Sprite>("ringSpr");
  ring.setVisible(kind > 0);
  if (kind) ring.setFrame(fmt::format("explore_ring{}.png", kind));
  ring.setGrey(grey);
  return size;
}
