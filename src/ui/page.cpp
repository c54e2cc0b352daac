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
#include "offers.h"
#include "sheet_registry.h"
#include "thing_ids.h"
#include "ui_keys.h"
#include "ways.h"

namespace {
constexpr std::pair<const char*, const char*> kBottomBar[] = {{"cardsMBn", "KapaiBeibaoItem"},
                                                              {"drawCardMBn", "DrawCardItem"},
                                                              {"beibaoMBn", "BeibaoItem"},
                                                              {"missionMBn", "TaskItem"},
                                                              {"guozhanMBn", "GuozhanMapItem"}};
}  // namespace

BaseItem::BaseItem(Layout& layout, Kind kind) : BasePanel(layout), isGuozhanPanel(kind == Kind::guozhan) {
  wireBars();
  keep(dataCenter().roleChanged.connect([this](auto& role) { refreshTopData(role); }));
  every(1, [this] { showTime(); });
  showTime();
  auto& version = ui.get<Label>("versionTTF");
  version.setText("version:" + dataCenter().version);
  version.setVisible(channel().versionShown && channel().GAME_NAME_FLAG != GAME_NAME_Vestrin);
  if (isGuozhanPanel) {
    for (auto* icon : {"tilishowSpr", "stilishowSpr"}) showMoneyIcon(ui.get<Sprite>(icon), coin::food);
    refreshFood(dataCenter().food);
  }
  if (auto& role = dataCenter().roleBaseInfo()) refreshTopData(*role);
  else print("----------------缺少人物基础信息!!!");
}

void BaseItem::wireBars() {
  using namespace std::literals;
  button("shouyeMBn", [this] { onShouye(); });
  for (auto [name, way] : kBottomBar) button(name, [way] { goTo(way); });
  button("iconMBn", [this] { onIcon(); });
  for (auto size : {"b"s, "s"s}) {
    button(size + "buyjinbiMBn", [] { offerPurchase(Purchase::jinbi); });
    button(size + "buytiliMBn", [this] { offerPurchase(isGuozhanPanel ? Purchase::liangcao : Purchase::tili); });
    button(size + "buyzuanshiMBn", [] { goTo("RechargePanel"); });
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
  for (auto [name, way] : kBottomBar) dimUntilOpen(ui.get<Button>(name), way);
  for (auto* label : {"zuanshiTTF", "zuanshiSTTF"}) show(label, role.diamond());
  for (auto* label : {"jinbiTTF", "jinbiSTTF"}) show(label, role.coin());
  const auto [times, limit] = boughtToday(isGuozhanPanel ? Purchase::liangcao : Purchase::tili, role);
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
  else goTo("PersonInfoPanel");
}

void openPage(Key key, HeadType head) {
  if (auto* page = dynamic_cast<BaseItem*>(gameUI().removeNowAllUIAndOpen(key))) page->setHeadType(head);
}

void refreshFood(int food) {
  dataCenter().food = food;
  for (auto& [key, screen] : gameUI().getAllUI())
    if (auto* page = dynamic_cast<BaseItem*>(screen.get()); page && page->isGuozhanPanel) page->refreshFood(food);
}
