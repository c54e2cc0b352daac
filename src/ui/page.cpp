#include "page.h"

#include "account.pb.h"
#include "channel.h"
#include "clock.h"
#include "common.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "guozhan.pb.h"
#include "icons.h"
#include "platform.h"
#include "sheet_registry.h"
#include "thing_ids.h"
#include "ui_keys.h"
#include "vip.pb.h"

namespace {

struct Offer {
  const char *name, *limit, *gain;
  Row (Config::*prices)() const;
  int32_t (RoleBaseInfo::*left)() const;
};
const Offer& offerOf(Purchase what) {
  static constexpr Offer offers[] = {
      {"体力", "buyTiliLimit", "gainTili", &Config::buyTili, &RoleBaseInfo::remainbuytilicount},
      {"金币", "buyCoinLimit", "gainCoin", &Config::buyCoin, &RoleBaseInfo::remainbuycoincount},
      {"粮草", "buyFoodLimit", "gainFood", &Config::buyFood, &RoleBaseInfo::remainbuyfoodcount},
  };
  return offers[int(what) - 1];
}

struct Bought {  // today
  int times, limit;
};
Bought bought(Purchase what, const RoleBaseInfo& role) {
  const int limit = config().buyTiliCoinLimit()[role.vip()].num(offerOf(what).limit);
  return {limit - (role.*offerOf(what).left)(), limit};
}

}  // namespace

BaseItem::BaseItem(Layout& layout, Kind kind) : BasePanel(layout), isGuozhanPanel(kind == Kind::guozhan) {
  wireBars();
  keep(dataCenter().roleChanged.connect([this](auto& role) { refreshTopData(role); }));
  every(1, [this] { showTime(); });
  showTime();
  auto& version = ui.get<Label>("versionTTF");
  version.setText("version:" + dataCenter().version());
  version.setVisible(channel().versionShown && channel().GAME_NAME_FLAG != GAME_NAME_Vestrin);
  if (isGuozhanPanel) {
    for (auto* icon : {"tilishowSpr", "stilishowSpr"}) showMoneyIcon(ui.get<Sprite>(icon), coin::food);
    refreshFood(dataCenter().food());
  }
  if (auto& role = dataCenter().roleBaseInfo()) refreshTopData(*role);
  else print("----------------缺少人物基础信息!!!");
}

void BaseItem::wireBars() {
  using namespace std::literals;
  button("shouyeMBn", [this] { onShouye(); });
  button("cardsMBn", onCardsBag);
  button("drawCardMBn", onDrawCard);
  button("beibaoMBn", onBeibao);
  button("missionMBn", onTask);
  button("guozhanMBn", onCountryWar);
  button("iconMBn", [this] { onIcon(); });
  for (auto size : {"b"s, "s"s}) {
    button(size + "buyjinbiMBn", [] { offerPurchase(Purchase::jinbi); });
    button(size + "buytiliMBn", [this] { offerPurchase(isGuozhanPanel ? Purchase::liangcao : Purchase::tili); });
    button(size + "buyzuanshiMBn", buyzuanshi);
  }
  Node& info = ui.get<Node>("tiliNod");  // shown while the finger is on the icon
  for (auto* icon : {"tilishowSpr", "stilishowSpr"}) {
    ui.get<Sprite>(icon).onTouch({.began =
                                      [&info](Point) {
                                        info.setVisible(true);
                                        return true;
                                      },
                                  .ended = [&info](Point) { info.setVisible(false); },
                                  .swallow = false});
  }
}

void BaseItem::setHeadType(HeadType type) {
  ui.get<Node>("bigNod").setVisible(type == kType_Big);
  ui.get<Node>("smallNod").setVisible(type != kType_Big);
}

void BaseItem::refreshTopData(const RoleBaseInfo& role) {
  auto show = [this](const char* label, const auto& text) { ui.get<Label>(label).setText(text); };
  for (auto* label : {"zuanshiTTF", "zuanshiSTTF"}) show(label, role.diamond());
  for (auto* label : {"jinbiTTF", "jinbiSTTF"}) show(label, role.coin());
  const auto [times, limit] = bought(isGuozhanPanel ? Purchase::liangcao : Purchase::tili, role);
  show("buytilicountTTF", fmt::format("{}/{}", times, limit));
  ui.get<Bar>("expProgress").setPercent(experiencePercent(role.level(), role.exp()));
  if (isGuozhanPanel) {  // who stands above it is the page's business: a country
    show("buyflagTTF", "已购粮草次数：");
    show("huifutimeTTF", "1小时");
    return;
  }
  show("nameTTF", role.playername());
  show("lvTTF", role.level());
  show("vipLvTTF", role.vip());
  for (auto* label : {"tiliTTF", "tiliSTTF"}) show(label, fmt::format("{}/{}", role.tili(), role.tili_full()));
  showHead(ui.get<Node>("iconNod"), role.headcardid(), 96);
}

void BaseItem::refreshFood(int food) {
  for (auto* label : {"tiliTTF", "tiliSTTF"}) ui.get<Label>(label).setText(food);
}

void BaseItem::showTime() { ui.get<Label>("currenttimeTTF").setText(dateText("%H:%M:%S", wallClock().now())); }

void BaseItem::onShouye() {
  gameUI().removeAllUIAndOpen();
  if (auto* main = gameUI().get(kCCB_MainPanel)) gameUI().start(*main);
  scheduler().after(1, [] {
    if (SheetRegistry::exists()) sheetRegistry().removeAllPlistFromCache();  // by then the closed pages are released
  });
}

void BaseItem::onIcon() {
  if (isGuozhanPanel) client().send(QueryMyCountryRequestMessage{});
  else if (isBuilt(kCCB_PersonInfoPanel)) gameUI().openOrGet(kCCB_PersonInfoPanel);
}

bool isBuilt(Key key) {
  if (gameUI().canOpen(key)) return true;
  createAutoCloseAlert("功能暂未开启,敬请期待!");
  return false;
}

bool openPage(Key key, HeadType head) {
  if (!isBuilt(key)) return false;
  if (auto* page = dynamic_cast<BaseItem*>(gameUI().removeNowAllUIAndOpen(key))) page->setHeadType(head);
  return true;
}

bool levelOpens(int level, const std::string& name) {
  if (dataCenter().level() >= level) return true;
  say(fmt::format("{}{}级开启，请君继续努力", name.empty() ? "该系统" : name, level));
  return false;
}
bool systemOpens(int system) {
  const Row row = config().sysOpen()[system];
  return levelOpens(row.num("minLevel"), row.text("name"));
}

void onCardsBag() { openPage(kCCB_KapaiBeibaoItem, kType_Big); }
void onDrawCard() { openPage(kCCB_DrawCardItem, kType_Small); }
void onBeibao() { openPage(kCCB_BeibaoItem, kType_Big); }
void openEquipment() {
  onBeibao();
  if (auto* bag = dynamic_cast<Tabbed*>(gameUI().get(kCCB_BeibaoItem))) bag->onChangeTag(kType_ZB);
}
void onTask() {
  if (systemOpens(10)) openPage(kCCB_TaskItem, kType_Big);
}
void onCountryWar() {
  if (levelOpens(config().guozhanGeneralConfig().num("level"), "国战") && isBuilt(kCCB_GuozhanMapItem))
    client().send(GuozhanQueryRequestMessage{});
}

void buyzuanshi() {
  if (isBuilt(kCCB_RechargePanel)) gameUI().openOrGet(kCCB_RechargePanel);
}

void offerRecharge() {
  if (gameUI().canOpen(kCCB_DialogPanel)) gameUI().openOrGet(kCCB_DialogPanel);
  else addNotice("钻石不足");
}

static void askFor(Purchase what, const char* why, std::function<void(int diamonds)> sent) {
  const auto held = dataCenter().roleBaseInfo();
  const auto& role = held ? *held : RoleBaseInfo::default_instance();
  const Offer& offer = offerOf(what);
  if ((role.*offer.left)() <= 0) {
    auto more = what == Purchase::jinbi ? "" : "\n（提高VIP等级可增加购买次数）";
    return addNotice(fmt::format("{}今日{}购买次数已用完!{}", why, offer.name, more));
  }
  const auto [times, limit] = bought(what, role);
  const Row price = (config().*offer.prices)()[times + 1];
  if (!price) return;
  const int diamonds = price.num("needDiamond");
  buy(fmt::format("{}花费{}钻石购买{}{},\n是否继续？(今日已购{}/{})", why, diamonds, price.num(offer.gain), offer.name,
                  times, limit),
      diamonds, [what, diamonds, sent = std::move(sent)] {
        VipBuyTiliCoinRequest request;
        request.set_type(int(what));
        client().send(request);
        if (sent) sent(diamonds);
      });
}

void offerPurchase(Purchase what, std::function<void(int diamonds)> sent) { askFor(what, "", std::move(sent)); }
void lackOfStamina() {
  askFor(Purchase::tili, "体力不足,", [](int diamonds) { reportPurchase("购买体力", diamonds); });
}

void reportPurchase(const std::string& item, int diamonds) {
  platform().report("onPurchase", {{"item", item}, {"count", "1"}, {"price", std::to_string(diamonds)}});
}

bool mayBuy(const char* limit, int bought) {
  if (bought < config().buyTiliCoinLimit()[dataCenter().vip()].num(limit)) return true;
  createAutoCloseAlert("今日已经没有购买次数,明天再来吧!");
  return false;
}

void refreshFood(int food) {
  dataCenter().setFood(food);
  for (auto& [key, screen] : gameUI().getAllUI())
    if (auto* page = dynamic_cast<BaseItem*>(screen.get()); page && page->isGuozhanPanel) page->refreshFood(food);
}
