#include "battle_handler.h"
#include "fight.pb.h"
#include "fight_keys.h"
#include "icons.h"
#include "screen.h"

namespace {

constexpr int kSide = 6;
constexpr float kHeadScale = 0.78f;

// The damage of the last fight: the player's cards over all waves, the enemies of the last one.
class SettlementPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_SettlementPanel;
  explicit SettlementPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    Damage own{}, enemy{};
    const auto waves = battleHandler().last ? battleHandler().last->waves : Records<FightRecordResult>();
    for (auto& wave : waves) add(own, wave->selfdpsrecord());
    const auto last = waves.empty() ? nullptr : waves.back();
    if (last) add(enemy, last->otherdpsrecord());
    const int64_t most = std::max(*std::ranges::max_element(own), *std::ranges::max_element(enemy));
    show(1, last ? last->selfcardinfo() : Cards(), own, most);
    show(1 + kSide, last ? last->othercardinfo() : Cards(), enemy, most);
  }

 private:
  using Damage = std::array<int64_t, kSide + 1>;  // by slot
  using Cards = google::protobuf::RepeatedPtrField<CardInFightItem>;

  static size_t slotOf(int position) {
    const auto slot = std::abs(int64_t(position));
    return slot <= kSide ? size_t(slot) : 0;
  }
  static void add(Damage& damage, const auto& records) {
    for (auto& record : records)
      if (auto slot = slotOf(record.cardpos())) damage[slot] += record.totalhurt();
  }
  void show(int first, const Cards& cards, const Damage& damage, int64_t most) {
    for (int i = 0; i < kSide; ++i) {
      const auto row = std::to_string(first + i);
      Node &head = outlet("topItem" + row + "Nod"), &data = outlet("data" + row + "Nod");
      Bar& bar = outlet("bar" + row + "Spr");
      Label& number = outlet("num" + row + "TTF");
      head.setVisible(i < cards.size());
      data.setVisible(i < cards.size());
      if (i >= cards.size()) continue;
      const auto hurt = damage[slotOf(cards[i].pos())];
      showIcon(head, getHeadIconById(CardView::of(cards[i])), kHeadScale);
      bar.setPercent(most > 0 ? 100 * float(hurt) / float(most) : 0);
      number.setText(hurt);
    }
  }
};

const RegisterScreen<SettlementPanel> registered;

}  // namespace
