#include "samples.h"

#include "client.h"
#include "guozhan.pb.h"
#include "guozhan2.pb.h"

namespace {

// In the service of the second country.
void openMap() {
  gameUI().add(kCCB_GuozhanMapItem);
  JoinGuozhanRequestMessage join;
  join.set_countryid(1);
  client().send(join);
}

const Sample map{kCCB_GuozhanMapItem, openMap};

}  // namespace
