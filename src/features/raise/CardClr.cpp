// What the server answers to feeding, rising, learning and awakening. The heroes themselves come as changes of the bag.
#include "CaptainAwakenItem.h"
#include "heroes/CardTalentPanel.h"
#include "answered.h"
#include "cardpro.pb.h"
#include "clr.h"
#include "data_center.h"
#include "draws/arrival.h"
#include "log.h"
#include "sound_handler.h"
#include "zhenrong.pb.h"

namespace {

class CardClr : public Clr {
 public:
  CardClr() {
    on<CardProResultMessage>([](auto& fed) {
      if (!fed.state()) return;
      print("{} was not fed: {}", fed.carduid(), fed.state());
      client().send(CardBagQueryRequestMessage());  // he already stands there as if he had been
    });
    on<CardTalentChooseResultMessage>([] { soundHandler().playUISound("ui_composewing"); });
    on<CaptainAwakenQueryResultMessage>([](auto& captain) {
      if (auto* page = answered<CaptainAwakenItem>()) page->show(captain.carduid());
    });
    on<CaptainAwakenBuildResultMessage>([](auto& captain) {
      if (auto* screen = gameUI().get<CaptainAwakenItem>()) screen->show(captain.carduid());
      showArrival(AwardView::of(captain));
    });
  }
};

const RegisterClr<CardClr> registered;

}  // namespace
