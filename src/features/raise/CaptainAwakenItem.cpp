#include "CaptainAwakenItem.h"

#include "account.pb.h"
#include "cardpro.pb.h"
#include "channel.h"
#include "clock.h"
#include "config.h"
#include "data_center.h"
#include "draws/arrival.h"
#include "game_ui.h"
#include "gear/show_hero.h"
#include "heroes/HeroPage.h"
#include "icons.h"
#include "local_storage.h"
#include "neighbours.h"
#include "quality.h"
#include "heroes/raise.h"
#include "zhenrong.pb.h"
#include "ways.h"

namespace {

constexpr int kCaptains = 10000200;         // and ten times the one skill, and the other
constexpr auto kReminded = "captain_flag";  // the hour in which the player was last told what a rebirth does

class CaptainAwakenItemScreen final : public BasePanel, public CaptainAwakenItem {
 public:
  using CaptainAwakenItem::key;
  explicit CaptainAwakenItemScreen(Layout& layout) : BasePanel(layout) {
    sound("ui_composewing");
    button("closeMBn", [this] { close(); });
    button("choiceskillMBn", [] { gameUI().openOrGet(kCCB_ChoiceSkillPanel); });
    for (auto [skill, type] : {std::pair("zhuNod", kActiveSkill), std::pair("beiNod", kPassiveSkill)})
      onTap(outlet(skill), [type] { gameUI().openOrGet<ChoiceSkillDetailsPanel>().show(type); });
    for (int place = 1; place <= kGearPlaces; ++place)
      onTap(outlet(fmt::format("item{}Nod", place)), [] { createAutoCloseAlert("舰长未觉醒不能点击装备!"); });
    button("jxMBn", [this] { awaken(); });
    button("resetMBn", [this] { beReborn(); });
    button("jhMBn", [this] { openRise(card_); });
    button("tfMBn", [this] { openTalents(card_); });
    button("tfLookMBn", [this] { lookAtTalents(); });
    keep(dataCenter().cardBagChanged.connect([this](auto&) { refresh(); }));
    keep(dataCenter().equipBagChanged.connect([this] { refresh(); }));
    keep(dataCenter().cardSuipianChanged.connect([this] { refresh(); }));
  }
  void show(const std::string& cardUID) override;
  void choose(const Row& skill) override;

 private:
  // Shows the captain again after a change; the choice of skills stays open. A captain who has just awakened comes a
  // moment after the answer.
  void refresh() {
    if (!uid_.empty()) show(uid_);
  }
  void showHero();
  void showChoice();
  void tapPlace(int place);
  void awaken();
  void beReborn();
  void lookAtTalents();
  int form() const { return active_ && passive_ ? kCaptains + 10 * active_.num("id") + passive_.num("id") : 0; }

  std::string uid_;  // "": his skills are being chosen
  std::shared_ptr<OneCardItem> card_;
  Row active_, passive_;
  bool second_ = false;  // places for gear
  Neighbours<HeroPage> pages_{*this, "pagesNod"};
};

void CaptainAwakenItemScreen::show(const std::string& cardUID) {
  uid_ = cardUID;
  card_ = dataCenter().cardBagData().find(cardUID);
  ui.get<Node>("awakenNod").setVisible(card_ != nullptr);
  ui.get<Node>("notawakenNod").setVisible(!card_);
  card_ ? showHero() : showChoice();
}

void CaptainAwakenItemScreen::showHero() {
  const HeroPage::Look look{.card = card_,
                            .place = captainPlace,
                            .second = second_,
                            .tapped = [this](int place) { tapPlace(place); },
                            .more =
                                [this] {
                                  second_ = !second_;
                                  showHero();
                                }};
  pages_.show(std::vector{look}, 0);
}

void CaptainAwakenItemScreen::tapPlace(int place) {
  const GearPlace at = captainPlace(place);
  if (at.closed) createAutoCloseAlert("功能暂未开启!");
  else openGear(card_, at.slot);
}

void CaptainAwakenItemScreen::showChoice() {
  const auto fill = [&](const char* name, const Row& skill, const char* who, const char* hint) {
    const auto part = [&](const char* what) { return name + std::string(what); };
    ui.get<Label>(part("NameTTF")).setText(skill ? skill.text("skillName") : who);
    ui.get<Label>(part("TTF")).setText(skill ? skill.text("skillDesc") : hint);
    ui.get<Label>(part("WhoTTF")).setText(skill ? fmt::format("{} {}", who, skill.text("name")) : "");
    Sprite& icon = outlet(part("Spr"));
    icon.setFrame("plus.png");
    if (!skill) return;
    const auto picture = skill.text("resourceID");
    const bool active = skill.num("skillType") == kActiveSkill;
    sheet((active ? "card/head/" : "card/talent/") + picture + ".plist");
    icon.setFrame((active ? "head_" : "") + picture + ".png");
  };
  fill("zhu", active_, "主动技能", "请选择您所需的主动技能");
  fill("bei", passive_, "被动技能", "请选择您所需的被动技能");
  const Row shape = config().cardinfo()[form() ? form() : kCaptains + 11];
  const auto picture = active_ ? active_.text("resourceID") : shape.text("resourceID");
  const bool standIn = !form() && build().GAME_NUM == GAME_NUM_VESTRIN;  // in place of his shadow
  sheet(standIn ? "newCcbResources/nvpu.plist" : "card/card/" + picture + ".plist");
  const auto frame = standIn ? "nvpu.png" : "card_" + picture + ".png";
  for (auto* name : {"peoSpr", "peoLightSpr"}) ui.get<Sprite>(name).setFrame(frame);
  ui.get<Sprite>("peoSpr").setColor(form() || standIn ? Color{} : Color::hex(0x241a4c));
  ui.get<Node>("bornNod").setVisible(form() != 0);
  ui.get<Node>("laterNod").setVisible(!form());
  if (form()) {
    OneCardItem born;
    born.set_cardid(form());
    for (int place = 1; place <= kGearPlaces; ++place) showGearPlace(ui, place, captainPlace(place), born, nullptr);
    showRaceIcon(outlet("peoRaceSpr"), shape.num("raceID"));
    showRaceName(outlet("raceSpr"), shape.num("raceID"));
  }
  const Row terms = config().captainConfig();
  ui.get<Label>("costTTF").setText(
      terms.num(dataCenter().roleBaseInfo()->captainawakenid() ? "DIYResetCost" : "DIYCost"));
}

void CaptainAwakenItemScreen::choose(const Row& skill) {
  (skill.num("skillType") == kActiveSkill ? active_ : passive_) = skill;
  if (!card_) showChoice();
}

void CaptainAwakenItemScreen::awaken() {
  if (!active_) return createAutoCloseAlert("请先选择主动技能!");
  if (!passive_) return createAutoCloseAlert("请先选择被动技能!");
  const int awakened = dataCenter().roleBaseInfo()->captainawakenid();
  if (form() == awakened) return createAutoCloseAlert("英雄已经觉醒，无需重生!");
  const int cost = config().captainConfig().num(awakened ? "DIYResetCost" : "DIYCost");
  const auto text = awakened ? fmt::format("本次重生需要花费{}钻石。是否重生", cost)
                             : fmt::format("已经选择好你的专属英雄了吗？是否进行觉醒(本次觉醒花费{}钻石)", cost);
  const auto awaken = [this, cost](const Alert& question) {
    if (dataCenter().diamond() < cost) return createAutoCloseAlert("钻石不足!");
    question.close();
    rememberHeroes();
    CaptainAwakenBuildRequestMessage request;
    request.set_cardid(form());
    client().send(request);
  };
  createSimpleAlert(text, {{"取消"}, {"确定", awaken}});
}

void CaptainAwakenItemScreen::beReborn() {
  const auto choose = [this] {
    active_ = passive_ = {};
    show("");
  };
  const auto hour = dateText("%H", wallClock().now());
  if (localStorage().getStringForKey(kReminded) == hour) return choose();
  say("友情提示：重生后，英雄等级，进阶数和装备会保留，天赋将要重置", [choose, hour] {
    localStorage().setStringForKey(kReminded, hour);
    choose();
  });
}

// Shows the talents that the captain could learn. They depend on the chosen skill.
void CaptainAwakenItemScreen::lookAtTalents() {
  if (!form()) return createAutoCloseAlert("请先选择主动技能!");
  auto card = std::make_shared<OneCardItem>();
  card->set_cardid(form());
  openTalents(card, Talents::look);
}

const RegisterScreen<CaptainAwakenItemScreen> registered;
const RegisterWay way{kCCB_CaptainAwakenItem, asks<CaptainAwakenQueryRequestMessage>,
                      [](auto) { return config().captainConfig().num("DIYLevelLimit"); }};

}  // namespace
