#include "explore/keys.h"
#include "GhManageDialog.h"
#include "GonghuiLogoPanel.h"
#include "guild_dungeon/keys.h"
#include "GuildClr.h"
#include "arena.pb.h"
#include "arena/PvpPreFightPanel.h"
#include "battle_handler.h"
#include "chat/ChatPanel.h"
#include "chat/keys.h"
#include "clock.h"
#include "common.h"
#include "config.h"
#include "data_center.h"
#include "gonghui.pb.h"
#include "icons.h"
#include "keys.h"
#include "lineup/LineupPanel.h"
#include "page.h"
#include "posts.h"
#include "rows.h"
#include "shop/ShopClr.h"
#include "ways.h"

namespace {

constexpr int kMost = 35;

struct Member {
  netmessage::gonghui_pb::GHMemStruct data;
  Post post = Post::member;
  bool self = false;
};

// The members in the order of the list: the commander, the officers, all others, each group by level.
std::vector<Member> membersOf(const GHQueryResultMessage& guild) {
  std::vector<Member> all;
  for (auto& one : guild.members())
    all.push_back({one, postOf(guild, one.playeruid()), one.playeruid() == dataCenter().playerUID()});
  const auto order = [](const Member& one) {
    return std::pair(one.post == Post::commander ? 0 : one.post == Post::member ? 2 : 1, -one.data.playerlevel());
  };
  std::ranges::stable_sort(all, {}, order);
  return all;
}

struct GhMembersCell : Piece {
  static constexpr auto layout = "GhMembersCell";
  using Piece::Piece;

  void show(const Member& one) {
    const auto& data = one.data;
    ui.get<Label>("nameTTF").setText(data.playername());
    ui.get<Label>("lvTTF").setText(fmt::format("Lv.{}", data.playerlevel()));
    ui.get<Label>("killTTF").setText(data.killnum() ? fmt::format("杀敌 {}", data.killnum()) : "");
    showHead(outlet("headNod"), data.headid(), 68);
    showPost(one.post);
    for (auto* name : {"chatMBn", "qiecuoMBn", "manageMBn"})
      if (auto* button = find(name)) button->setVisible(!one.self);
  }

 private:
  void showPost(Post post) {
    const bool acting = post == Post::acting || post == Post::actingStaff;
    ui.get<Node>("postNod").setVisible(post != Post::member);
    ui.get<Sprite>("postSpr").setFrame(post == Post::commander ? "badge_gold.png"
                                       : acting                ? "badge_violet.png"
                                                               : "badge_blue.png");
    ui.get<Label>("postTTF").setText(post == Post::commander ? "指挥官" : acting ? "代理指挥官" : "参谋");
  }
};

struct GhManageCell : GhMembersCell {
  static constexpr auto layout = "GhManageCell";
  using GhMembersCell::GhMembersCell;
  void show(const Member& one) {
    GhMembersCell::show(one);
    const int64_t seen = one.data.lastlogin();
    ui.get<Label>("loginTTF").setText(seen ? ageText(wallClock().now() - seen / 1000) : "在线");
  }
};

// The guild's yard.
class HaveGonghuiItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_HaveGonghuiItem;
  explicit HaveGonghuiItem(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    sound("ui_getaward");
    button("closeMBn", [] { gameUI().removeAllUIAndOpen(); });
    opens("fubenMBn", kCCB_GhFubenListItem);
    opens("rankMBn", kCCB_GhRankPanel);
    opens("shenheMBn", kCCB_GhApplyPanel);
    opens("recordMBn", kCCB_GhRecordsPanel);
    button("guyongMBn", [] { client().send(toGuild<GHQueryGuyongjunRequestMessage>()); });
    button("guanliMBn", [this] { setManaging(!managing_); });
    button("dismissMBn",
           [this] { confirm("是否确定解散军团？", [] { client().send(toGuild<GHDismissRequestMessage>()); }); });
    button("qiandaoMBn", [this] {
      if (guild() && guild()->alreadycheckin()) say("您今天已经签到过了！");
      else gameUI().openOrGet(kCCB_GhSignInPanel);
    });
    button("shopMBn", [] { room<ShopClr>().shopQuery(TYPE_GONGHUI); });
    onTap(outlet("logoNod"), [this] {
      if (manages(post_)) gameUI().openOrGet<GonghuiLogoPanel>().show([](int logo) { room<GuildClr>().setLogo(logo); });
    });
    onTap(outlet("remarkNod"), [this] {
      if (manages(post_)) gameUI().openOrGet(kCCB_GhChangeRemarkDialog);
    });
    members.each() = [this](GhMembersCell& cell, int i) { wire(cell, all_[size_t(i)].data); };
    managed.each() = [this](GhManageCell& cell, int i) { wire(cell, all_[size_t(i)]); };
    on<GHQueryResultMessage>([this] { show(); });
    keep(room<GuildClr>().changed.connect([this] { showHeader(); }));
  }
  void closed() override {
    if (Clrs::exists()) room<GuildClr>().forget();  // at a restart the rooms go first
  }

 private:
  static const GHQueryResultMessage* guild() { return room<GuildClr>().guild(); }
  void opens(const char* name, Key screen) {
    button(name, [screen] { gameUI().openOrGet(screen); });
  }

  void show() {
    if (!guild()) return;
    const bool first = all_.empty();
    all_ = membersOf(*guild());
    const Post post = postOf(*guild(), dataCenter().playerUID());
    const bool same = std::exchange(post_, post) == post;
    showHeader();
    members.show(all_, first ? Reload::top : Reload::keepPlace);
    managed.show(all_, first ? Reload::top : Reload::keepPlace);
    setManaging(managing_ && same && manages(post));
  }

  void showHeader() {
    if (!guild()) return;
    const auto& about = guild()->selfghitem();
    ui.get<Label>("nameBTF").setText(about.name());
    ui.get<Label>("idBTF").setText(about.ghid());
    ui.get<Label>("countBTF").setText(fmt::format("{}/{}", about.total(), kMost));
    ui.get<Label>("remarkBTF").setText(about.showmsg());
    ui.get<Label>("actBTF").setText(guild()->act());
    showIcon(outlet("logoNod"), {guildEmblem(about.logo(), 108)});
  }

  void setManaging(bool on) {
    managing_ = on;
    ui.get<Node>("guanliMBn").setVisible(manages(post_));
    ui.get<Label>("manageBTF").setText(on ? "退出管理" : "军团管理");
    ui.get<Node>("remarkNod").setVisible(!on);
    ui.get<Node>("manageNod").setVisible(on);
    ui.get<Node>("dismissMBn").setVisible(post_ == Post::commander);
    ui.get<Node>("listNod").setVisible(!on);
    ui.get<Node>("manageListNod").setVisible(on);
  }

  void wire(GhMembersCell& cell, const netmessage::gonghui_pb::GHMemStruct& member) {
    cell.button("chatMBn", [name = member.playername(), uid = member.playeruid()] {
      if (auto* chat = dynamic_cast<ChatPanel*>(&gameUI().openOrGet(kCCB_ChatPanel))) chat->talkTo(name, uid);
    });
    cell.button("qiecuoMBn", [this, uid = member.playeruid()] {
      QieCuoZhengrongRequestMessage look;
      look.set_playeruid(uid);
      request(look, [this](const QieCuoZhengrongResultMessage& opponent) { meet(opponent.playerinfo()); });
    });
  }
  void wire(GhManageCell& cell, const Member& member) {
    auto& manage = cell.button("manageMBn", [this, uid = member.data.playeruid()] { offerOrders(uid); });
    if (post_ != Post::commander) manage.setVisible(false);
  }

  void offerOrders(const std::string& uid) {
    gameUI().follow<GhManageDialog>(*this, [this, uid](auto& dialog) {
      const auto member = std::ranges::find(all_, uid, [](auto& one) { return one.data.playeruid(); });
      if (member == all_.end() || post_ != Post::commander) return false;
      const auto& data = member->data;
      dialog.show({uid, data.playername(), data.playerlevel(), data.headid(), post_, member->post});
      return true;
    });
  }

  // Shows the opponent before a practice fight. A try is used up only when the fight begins.
  void meet(const netmessage::arena_pb::QieCuoPlayerSimpleInfo& opponent) {
    const int left = guild() ? guild()->remainqiecuo() : 0, limit = config().table("ghQieCuo").num("qiecuoLimit");
    const auto usedUp = fmt::format("今日切磋次数（{}次）已经用完，改日再来切磋吧！", limit);
    const auto fight = [uid = opponent.playeruid()] {
      gameUI().openOrGet<LineupPanel>().show({.type = kCardPos_Pvp_GJ, .fight = [uid] {
                                                GHQieCuoRequestMessage spar;
                                                spar.set_playeruid(uid);
                                                battleHandler().begin({.mode = kBattle_GHPvp}, spar);
                                              }});
    };
    gameUI().openOrGet<PvpPreFightPanel>().show(
        {.captain = Opponent::of(opponent),
         .fight = left > 0 ? std::function<void()>(fight) : [usedUp] { createAutoCloseAlert(usedUp); },
         .button = "切磋",
         .note = left > 0 ? fmt::format("今日剩余次数:{}/{}   （战斗开始才扣次数)", left, limit) : usedUp,
         .lineup = kCardPos_Pvp_GJ});
  }

  std::vector<Member> all_;
  Post post_ = Post::member;  // the player's
  bool managing_ = false;
  Rows<GhMembersCell> members = rows<GhMembersCell>("listNod");
  Rows<GhManageCell> managed = rows<GhManageCell>("manageListNod");
};

const RegisterScreen<HaveGonghuiItem> registered;
const RegisterPiece<GhMembersCell> memberCell;
const RegisterPiece<GhManageCell> manageCell;
const RegisterWay way{kCCB_HaveGonghuiItem, asks<GHQueryRequestMessage>, systemLevel};

}  // namespace
