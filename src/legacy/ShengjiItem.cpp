/*
 * Picks heroes as food for another hero and forecasts what they would bring. The page hands its
 * food and the eater to the list panel, which lets heroes be ticked and gives the choice back
 * through selected(). That method redraws the food places and the forecast, whether the food comes
 * from the list, from the automatic choice or is cleared by setData().
 */
#include "data_center.h"
#include "feeding.h"
#include "game_ui.h"
#include "icons.h"
#include "page.h"
#include "ways.h"
#include "zhenrong.pb.h"

namespace legacy {
namespace {

class Page final : public BaseItem, public ShengjiItem {
 public:
  using ShengjiItem::key;
  static constexpr auto layout = "legacy/ShengjiItem";
  explicit Page(Layout& layout) : BaseItem(layout) {
    button("closeMBn", [this] { back(); });
    button("shengjiMBn", [this] { selected({}); });  // the server no longer lets heroes be eaten: nobody is
    button("yijianMBn", [this] { selected(fillAtOnce(dataCenter().cardBagData(), card_)); });
    for (size_t slot = 1; slot <= kMeals; ++slot)
      button(fmt::format("food{}MBn", slot),
             [this] { gameUI().openOrGet<ShengjiCardListPanel>().setData(food_, card_); });
    // A hero is set at once, so the page is filled even if no caller follows with setData().
    if (!dataCenter().cardBagData().empty()) setData(dataCenter().cardBagData()[0], From::cardBag);
  }

  void setData(const Hero& card, From from) override {
    card_ = card;
    from_ = from;
    showIcon(ui.get<Node>("eaterNod"), getHeadIconById(CardView::of(*card)));
    ui.get<Label>("eaterTTF").setText(card->cardname());
    selected({});
  }

  void selected(const Records<OneCardItem>& food) override {
    food_ = food;
    // The list sets no limit to the choice, so the surplus is dropped here and the first kMeals
    // stay.
    if (food_.size() > kMeals) food_.resize(kMeals);
    // Slots count from 0, the nodes from 1: with two foods, food1Nod and food2Nod get heads and
    // the plus signs show from plus3Spr on.
    for (size_t slot = 0; slot < kMeals; ++slot) {
      Node& place = ui.get<Node>(fmt::format("food{}Nod", slot + 1));
      ui.get<Node>(fmt::format("plus{}Spr", slot + 1)).setVisible(slot >= food_.size());
      // Emptied even when no food follows, or the head of an earlier choice would remain.
      place.removeAllChildren();
      if (slot < food_.size()) showIcon(place, getHeadIconById(CardView::of(*food_[slot])), .9f);
    }
    // With an empty bag there is no eater and so nothing to forecast.
    if (!card_) return;
    const Feeding after = feedingOf(*card_, food_);
    // The present state is the same forecast with no food.
    ui.get<Bar>("nowBar").setPercent(feedingOf(*card_, {}).percent);
    ui.get<Bar>("thenBar").setPercent(after.percent);
    ui.get<Label>("gainTTF").setText(int64_t(after.experience));
    ui.get<Label>("priceTTF").setText(int64_t(after.coins));
    // Without food this reads 0, not the present level.
    ui.get<Label>("thenTTF").setText(food_.empty() ? 0 : after.level);
  }

 private:
  void back() {
    // Read before close(), as the choice of the next page is still needed after it.
    const From from = from_;
    if (from == From::cardBag) return goTo("KapaiBeibaoItem");
    close();
    if (from == From::lineup) gameUI().openOrGet("ZhenrongItem");
  }

  Hero card_;
  From from_ = From::cardBag;
  Records<OneCardItem> food_;
};

const RegisterScreen<Page> registered;

class List final : public BasePanel, public ShengjiCardListPanel {
 public:
  using ShengjiCardListPanel::key;
  static constexpr auto layout = "legacy/ShengjiCardListPanel";
  explicit List(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("sureMBn", [this] {
      // The choice is copied before the panel closes. The page is then looked up and may be gone,
      // in which case the choice is dropped.
      const auto chosen = chosen_;
      close();
      if (auto* page = gameUI().get<ShengjiItem>()) page->selected(chosen);
    });
    setData({}, nullptr);
  }

  void setData(const Records<OneCardItem>& chosen, const Hero& eater) override {
    eater_ = eater;
    chosen_ = chosen;
    // Heroes who no longer pass as food leave the choice, since show() would not list them and
    // they could not be unticked.
    std::erase_if(chosen_, [](auto& card) { return !isFood(*card); });
    show(Reload::top);
  }

 private:
  void show(Reload how) {
    std::vector<HeroChoice> choices;
    // The eater is left out by its UID, so a hero cannot be fed to itself.
    for (auto& card : dataCenter().cardBagData())
      if (isFood(*card) && (!eater_ || eater_->carduid() != card->carduid()))
        choices.push_back(
            {.card = card, .chosen = std::ranges::count(chosen_, card) > 0, .tap = [this, card] { toggle(card); }});
    list_.show(choices, how);
    ui.get<Label>("countTTF").setText(int64_t(chosen_.size()));
    // Without an eater, a blank record takes its place in the sum.
    ui.get<Label>("expTTF").setText(int64_t(feedingOf(eater_ ? *eater_ : OneCardItem(), chosen_).experience));
  }
  void toggle(const Hero& card) {
    // Erasing tells how many went: 0 means that the hero was not chosen yet, so it is added.
    if (!std::erase(chosen_, card)) chosen_.push_back(card);
    show(Reload::keepPlace);
  }

  Hero eater_;
  Records<OneCardItem> chosen_;
  Rows<HeroCell> list_ = rows<HeroCell>("listNod", {.perRow = 4});
};

const RegisterScreen<List> list;

}  // namespace
}  // namespace legacy
