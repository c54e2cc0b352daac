#include "heroes/CardTalentPanel.h"

#include "cardpro.pb.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "heroes/KapaiBeibaoItem.h"
#include "icons.h"
#include "page.h"
#include "offers.h"
#include "red_dots.h"
#include "rules.h"
#include "ways.h"
#include "zhenrong.pb.h"

namespace {

constexpr int kResetPrice = 200, kAttributes = 16;

// What a talent does: "暴击:+6%".
std::string effectOf(const Row& talent) {
  if (talent.num("talentType") != 1) return talent.text("talentDes");
  for (int kind = 1; kind <= kAttributes; ++kind) {
    const auto name = getTalentInfoName(kind);
    if (name.field.empty() || !talent.has(name.field)) continue;
    if (const int value = talent.num(name.field))
      return fmt::format("{}:+{}{}", name.label, value, name.percent ? "%" : "");
  }
  return "";
}

class CardTalentPanelScreen final : public BaseItem, public CardTalentPanel {
 public:
  using CardTalentPanel::key;
  explicit CardTalentPanelScreen(Layout& layout) : BaseItem(layout) {
    button("closeMBn", [this] { close(); });
    button("jjMBn", [this] {
      if (card_->stage() < 6) {
        openRise(card_);
        close();
      } else createAutoCloseAlert("卡牌已进化到顶级，不可继续进化!");
    });
    button("resetTalentMBn", [this] { reset(); });
    keep(dataCenter().cardBagChanged.connect([this](auto& bag) {
      if (const auto card = what_ == Talents::choose ? bag.find(card_->carduid()) : nullptr) show(card, what_);
    }));
    keep(dataCenter().redChanged.connect([this] { updateRedCard(ui, card_->carduid()); }));
  }
  void show(const std::shared_ptr<OneCardItem>& card, Talents what) override;

 private:
  void changed();
  void showTalent(int tier, int place, int id, int chosen);
  void learn(int tier, int id);
  void reset();

  std::shared_ptr<OneCardItem> card_ = std::make_shared<OneCardItem>();
  Talents what_ = Talents::choose;
};

void CardTalentPanelScreen::show(const std::shared_ptr<OneCardItem>& card, Talents what) {
  card_ = card;
  what_ = what;
  const Row hero = config().cardinfo()[card->cardid()];
  showTalent(2, 1, hero.num("talentA"), card->talenta());
  int place = 0;
  for (const Row id : hero.rows("talentB")) showTalent(4, ++place, id.num(), card->talentb());
  place = 0;
  for (const Row id : hero.rows("talentC")) showTalent(6, ++place, id.num(), card->talentc());
  const bool mine = what == Talents::choose;
  const bool resets = mine && card->stage() >= 4;
  ui.get<Node>("riseNod").setVisible(mine);
  ui.get<Node>("resetTalentMBn").setVisible(resets);
  updateRedCard(ui, card->carduid());
}

void CardTalentPanelScreen::showTalent(int tier, int place, int id, int chosen) {
  const auto of = [&](const char* what, const char* kind) { return fmt::format("{}{}{}{}", what, tier, place, kind); };
  const Row talent = config().talentInfo()[id];
  const bool locked = card_->stage() < tier, open = !locked && !chosen, mine = !locked && chosen == id;
  showIcon(ui.get<Node>(of("talentIcon", "Nod")), getCardTalentIcon(id, mine ? 5 : open ? 3 : 1, RectType::Yuan));
  ui.get<Label>(of("talentName", "BTF")).setText(talent.text("talentName"));
  ui.get<Label>(of("talentInfo", "TTF")).setText(effectOf(talent));
  ui.get<Node>(of("mengban", "Spr")).setVisible(!open && !mine);
  ui.get<Node>(of("chosen", "Spr")).setVisible(mine);
  ui.get<Node>(of("add", "Spr")).setVisible(open && tier > 2 && what_ == Talents::choose);
  onTap(ui.get<Node>(of("talent", "Nod")), [this, tier, id, locked, open] {
    if (locked) createAutoCloseAlert(fmt::format("当前卡牌+{}时开启!", tier));
    else if (open && tier > 2 && what_ == Talents::choose) learn(tier, id);
  });
}

void CardTalentPanelScreen::learn(int tier, int id) {
  confirm("是否激活 " + config().talentInfo()[id].text("talentName") + "?", [this, tier, id] {
    CardTalentChooseRequestMessage request;
    request.set_carduid(card_->carduid());
    request.set_talentbid(tier == 4 ? id : 0);
    request.set_talentcid(tier == 6 ? id : 0);
    ask(request, [this] { changed(); });
  });
}

void CardTalentPanelScreen::reset() {
  if (dataCenter().diamond() < kResetPrice) return confirm("钻石不足,是否充值？", [] { goTo("RechargePanel"); });
  confirm(fmt::format("本次天赋重置需要消耗{}钻石是否继续？", kResetPrice), [this] {
    CardTalentResetRequestMessage request;
    request.set_carduid(card_->carduid());
    ask(request, [this] { changed(); });
    reportPurchase("重置天赋", kResetPrice);
  });
}

// Shows the hero again after a choice. His red dot goes when there is nothing left to choose.
void CardTalentPanelScreen::changed() {
  const auto card = dataCenter().cardBagData().find(card_->carduid());
  if (!card) return;
  show(card, Talents::choose);
  const bool open = (card->stage() >= 2 && !card->talenta()) || (card->stage() >= 4 && !card->talentb()) ||
                    (card->stage() >= 6 && !card->talentc());
  if (!open) clearRed(card->carduid());
}

const RegisterScreen<CardTalentPanelScreen> registered;

}  // namespace
