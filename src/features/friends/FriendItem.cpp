#include "chat/ChatPanel.h"
#include "clock.h"
#include "config.h"
#include "data_center.h"
#include "enter_key.h"
#include "local_storage.h"
#include "page.h"
#include "people.h"
#include "rules.h"
#include "tabs.h"
#include "ways.h"

namespace {

constexpr auto kAsked = "_SendTiliAlert";  // after the player's UID: the day on which a gift was last confirmed

// What each tab shows: its list, what stands above that list alone, and what is read there while it's empty.
constexpr struct View {
  const char *tab, *list, *above, *nobody;
} kViews[] = {{"friendMBn", "friendsNod", "findNod", "还没有好友，去聊天里认识几个吧"},
              {"tiliMBn", "giftsNod", "countTTF", "今天还没有人送汤来"},
              {"blackMBn", "blackNod", nullptr, "黑名单是空的，大家都很好"}};

std::vector<std::string> tabNames() {
  std::vector<std::string> names;
  for (auto& view : kViews) names.push_back(view.tab);
  return names;
}

// The player's friends, their gifts, and whom he doesn't want to hear.
class FriendItem final : public BaseItem, public Tabbed {
 public:
  static constexpr auto key = kCCB_FriendItem;
  explicit FriendItem(Layout& layout);
  void onChangeTag(int tab) override { tabs_.select(tab - 1); }

 private:
  void showList();
  void wireCells();
  void showFound(const FriendSearchResultMessage& result);
  void give(const std::string& uid);
  void take(const std::string& uid);
  void taken(const std::string& uid);
  static int rule(const char* name) { return config().table("friendConfig").num(name); }

  static constexpr RowsOptions kOptions{.gap = 4, .reload = Reload::keepPlace};
  Rows<FriendCell> friends_ = rows<FriendCell>("friendsNod", kOptions);
  Rows<TiliCell> gifts_ = rows<TiliCell>("giftsNod", kOptions);
  Rows<BlackListCell> blocked_ = rows<BlackListCell>("blackNod", kOptions);
  Rows<BlackListCell> found_ = rows<BlackListCell>("searchNod", kOptions);
  bool searching_ = false;  // what was found stands in place of the friends
  bool told_ = false;       // all lists have come
  std::vector<Mate> mates_;
  FriendTiliQueryResultMessage soup_;
  std::set<std::string> given_;  // today
  std::string foundUID_;
  Tabs tabs_{*this, tabNames(), [this](int) {
               searching_ = false;
               showList();
             }};
};

FriendItem::FriendItem(Layout& layout) : BaseItem(layout) {
  button("fanhuiMBn", [] { gameUI().removeAllUIAndOpen(); });
  EditBox& name = outlet("searchEdt");
  const auto search = [this, &name] {
    FriendSearchRequestMessage search;
    search.set_playername(name.text());
    ask(search, [this](const FriendSearchResultMessage& result) { showFound(result); });
  };
  button("searchMBn", search);
  goOnAtEnter({&name}, search);
  sound("ui_getaward");
  wireCells();
  on<FriendsQueryResultMessage>([this](auto& all) {
    mates_.assign(all.frieds().begin(), all.frieds().end());
    friends_.show(mates_);
    showList();
  });
  on<TalkBlackQueryResultMessage>([this](auto& all) {
    blocked_.show(all.blackitem());
    showList();
  });
  on<FriendTiliQueryResultMessage>([this](auto& soup) {
    soup_ = soup;
    told_ = true;  // the last that is asked for
    given_ = {soup.alerysenduid().begin(), soup.alerysenduid().end()};
    gifts_.show(soup_.tilifrieds());
    friends_.refresh();
    showList();
  });
  onChangeTag(1);
  client().send(FriendsQueryRequestMessage());
  client().send(TalkBlackQueryRequestMessage());
  client().send(FriendTiliQueryRequestMessage());
}

void FriendItem::showList() {
  const View& now = kViews[tabs_.selected()];
  for (auto& view : kViews) {
    ui.get<Node>(view.list).setVisible(&view == &now && !searching_);
    if (view.above) ui.get<Node>(view.above).setVisible(&view == &now);
  }
  found_.view().setVisible(searching_);
  const ListView& list = searching_ ? found_.view() : ui.get<ListView>(now.list);
  const bool drained = &list == &gifts_.view() && soup_.todayalreadydrawcount();
  auto& nobody = ui.get<Label>("emptyTTF");
  nobody.setVisible(!list.count() && told_);
  nobody.setText(drained ? "今天送来的汤都喝完了" : now.nobody);
  const auto count = fmt::format("今日已领取 {}/{}", soup_.todayalreadydrawcount(), rule("maxReceiveNum"));
  ui.get<Label>("countTTF").setText(count);
}

void FriendItem::wireCells() {
  friends_.each() = [this](FriendCell& cell, int at) {
    const auto who = Talker::of(mates_[size_t(at)]);
    cell.button("delMBn", [&cell, who] {
      cell.confirm("确定删除好友吗？", [who] { client().send(about<FriendsDelRequestMessage>(who.uid)); });
    });
    cell.button("chatMBn", [this, who] {
      gameUI().openOrGet<ChatPanel>().talkTo(who.name, who.uid);
      close();
    });
    cell.ui.get<Node>("giveNod").setVisible(!given_.contains(who.uid));
    cell.button("giveMBn", [this, who] { give(who.uid); });
  };
  gifts_.each() = [this](TiliCell& cell, int at) {
    const auto uid = soup_.tilifrieds(at).playeruid();
    cell.button("giveMBn", [this, uid] { give(uid); }).setGrey(given_.contains(uid));
    cell.button("takeMBn", [this, uid] { take(uid); });
  };
  found_.each() = [this](BlackListCell& cell, int) {
    cell.ui.get<Node>("removeMBn").setVisible(false);
    cell.button("addMBn",
                [this, &cell] {
                  cell.confirm("确定添加好友吗？", [this] {
                    searching_ = false;
                    showList();
                    client().send(about<FriendsAddRequestMessage>(foundUID_));
                  });
                })
        .setVisible(true);
  };
}

// Shows the player who was found by name, in place of the friends. Without a UID in the answer nobody was found.
void FriendItem::showFound(const FriendSearchResultMessage& result) {
  if (!ui.get<Node>("findNod").visible()) return;
  foundUID_ = result.frieds().playeruid();
  searching_ = !foundUID_.empty();
  if (searching_) found_.show(std::vector{result.frieds()});
  else createAutoCloseAlert("玩家不存在");
  showList();
}

// Gifts

// Sends a gift. The player is asked only once a day, even if he says no.
void FriendItem::give(const std::string& uid) {
  const auto send = [this, uid] {
    request(about<FriendTiliSendRequestMessage>(uid), [this, uid] {
      given_.insert(uid);
      gifts_.refresh();
      friends_.refresh();
    });
  };
  const auto today = dateText("%x", wallClock().now()), key = dataCenter().playerUID() + kAsked;
  if (localStorage().getStringForKey(key) == today) return send();
  localStorage().setStringForKey(key, today);
  confirm(fmt::format("每天可以每个好友赠送{}点体力，是否赠送？", rule("tiliPerFriend")), send);
}

void FriendItem::take(const std::string& uid) {
  const int most = rule("maxReceiveNum");
  if (soup_.todayalreadydrawcount() >= most)
    return createAutoCloseAlert(fmt::format("每天最多领取{}人赠送，你好友很多，很有人缘哦!", most));
  request(about<FriendTiliDrawRequestMessage>(uid), [this, uid] { taken(uid); });
}

void FriendItem::taken(const std::string& uid) {
  createAutoCloseAlert(fmt::format("领取{}点好友赠送体力", rule("tiliPerFriend")));
  soup_.set_todayalreadydrawcount(soup_.todayalreadydrawcount() + 1);
  auto& waiting = *soup_.mutable_tilifrieds();
  for (int i = waiting.size(); i-- > 0;) {
    if (waiting[i].playeruid() != uid) continue;
    waiting.DeleteSubrange(i, 1);
    break;
  }
  gifts_.show(waiting);
  showList();
}

const RegisterScreen<FriendItem> registered;
const RegisterWay way{kCCB_FriendItem, opens, [](auto) { return systemLevel(kCCB_ChatPanel); }};

}  // namespace
