#include "errands.h"

void showErrand(Piece& cell, const Errand& errand) {
  showRowState(cell.outlet("rowNod"), errand.state);
  cell.ui.get<Label>("nameBTF").setText(errand.name);
  cell.ui.get<Label>("remarkTTF").setText(errand.text);
  showRewardLine(cell.outlet("awardNod"), errand.awards);
  const bool counted = errand.state == RowState::go && errand.limit > 0;
  cell.ui.get<Node>("doneNod").setVisible(counted);
  cell.ui.get<Label>("jinduBTF").setText(fmt::format("{}/{}", errand.done, errand.limit));
  cell.ui.get<Bar>("doneSpr").setPercent(counted ? 100.f * float(errand.done) / float(errand.limit) : 0);
  Button& goMBn = cell.outlet("goMBn");
  goMBn.setVisible(errand.state == RowState::go && errand.go);
  if (errand.go) cell.wire(goMBn, errand.go);
  if (errand.state != RowState::take) return;
  const auto take = [&cell, take = errand.take] { cell.request(take); };
  cell.wire(cell.outlet("lingquMBn"), take);
  cell.onTap(cell.node(), take);
}
