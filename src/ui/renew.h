// What the player changes, and the open screens that show it: not every server tells by itself what has come of it. Then
// they ask again.
//   renewsAfter<ProduceQueryResultMessage, CardReviveResultMessage, MakeFormationResultMessage>(*this);
#pragma once
#include "clr.h"

void renew(uint32_t answer);  // sends the last question that was answered so, if a screen shows the answer

template <class Shown, class... Changes> void renewsAfter(Clr& room) {
  (room.on<Changes>([] { renew(messageId<Shown>()); }), ...);
}
