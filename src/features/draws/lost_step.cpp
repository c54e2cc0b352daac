// What came of the player's last step before the link was lost, as far as his bags tell it.
#include "presents.h"
#include "account.pb.h"
#include "data_center.h"
#include "equip.pb.h"
#include "item.pb.h"
#include "zhenrong.pb.h"

namespace {

using Belongings = std::map<int, int>;  // how many of each thing

Belongings belongings() {
  Belongings all;
  for (auto& hero : dataCenter().cardBagData()) ++all[hero->cardid()];
  for (auto& piece : dataCenter().beibaoData()) ++all[piece->equipid()];
  for (auto& item : dataCenter().baoguoData()) all[item->itemid()] += item->itemnum();
  for (auto& fragment : dataCenter().cardDebrisData()) all[fragment->cardsuipianid()] += fragment->number();
  for (auto& fragment : dataCenter().suipianData()) all[fragment->equipsuipianid()] += fragment->number();
  return all;
}

void tell(Belongings before) {
  std::vector<AwardView> gained;
  for (auto [id, count] : belongings())
    if (const int more = count - before[id]; more > 0) gained.push_back({.id = id, .num = more});
  if (gained.empty()) return ::say("断线前的最后一步可能已经生效，请核对后再继续");
  createAutoCloseAlert("断线前的最后一步已经完成");
  showGiven(gained);
}

class LostStepClr : public Clr {
 public:
  LostStepClr() {
    // The news of what he has won may come although the answer is lost: what he had is counted before he asks.
    keep(client().changing.connect([this] {
      if (settled_) before_ = belongings();
    }));
    keep(client().cut.connect([this] {
      ++cuts_;
      if (client().isCutShort()) settled_ = false;
    }));
    keep(gameUI().stepLost.connect([this] { owed_ = true; }));
    keep(dataCenter().playerChanged.connect([this] {  // the last step of one player is no other's business
      client().forgetCutShort();
      settled_ = true;
    }));
    // He is back once all that the pages ask anew has come, his bags among it. The link may be cut again before.
    on<LoadPlayerResultMessage>([this] {
      after(0, [this, cuts = cuts_] {
        client().whenAnswered(whileAlive([this, cuts] {
          after(0, [this, cuts] {
            if (cuts == cuts_) settle();
          });
        }));
      });
    });
  }

 private:
  void settle() {
    settled_ = true;
    if (std::exchange(owed_, false)) tell(before_);
  }

  Belongings before_;  // the last step
  bool settled_ = true, owed_ = false;
  int cuts_ = 0;
};

const RegisterClr<LostStepClr> registered;

}  // namespace
