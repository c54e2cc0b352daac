/*
 * Draws a troop as a list cell and sends the query for its line-up.
 */
#include "TroopCell.h"

#include "data_center.h"
#include "guozhan.pb.h"
#include "icons.h"

namespace {
constexpr Color kOwn{215, 251, 78}, kOthers{247, 233, 220};
const RegisterPiece<TroopCell> registered;
}  // namespace

void TroopCell::show(const TroopView& troop) {
  showIcon(ui.get<Node>("iconNod"), getHeadIconByIdForGuozhan(troop.general));
  auto& name = ui.get<Label>("nameTTF");
  name.setText(troop.name);
  // A troop without an owner counts as another's, even while the player's own UID is still empty.
  name.setColor(!troop.playerUID.empty() && troop.playerUID == dataCenter().playerUID() ? kOwn : kOthers);
  setChosen(false);
}

void lookAt(const TroopView& troop, int city) {
  CheckZhenrongQueryRequestMessage asked;
  asked.set_playeruid(troop.playerUID);
  asked.set_fid(troop.fID);
  // City 0 leaves the field unset, which is how a troop outside a city is asked for.
  if (city) asked.set_cityid(city);
  client().send(asked);
}
