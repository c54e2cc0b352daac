// The guilds: six of other captains, and those that the player founds. Captains without a guild ask to join his.
#include "guild.h"

#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "deeds.h"
#include "dots.h"
#include "fight.h"
#include "goods.h"
#include "lineups.h"
#include "lists.h"
#include "strength.h"
#include "typed.h"
#include "war.h"
#include "world.h"

namespace practice {
namespace {

using namespace netmessage::gonghui_pb;
using Guild = GHQueryResultMessage;

constexpr int kGuilds = 6, kFirstOwn = 1024, kMost = 35, kFirstMates = 9, kApplicants = 3;
constexpr int kNameLength = 7, kNoticeLength = 20, kLogLength = 100, kAnswerTime = 30;
constexpr int kWarLevel = 35, kHour = 3600, kAfterLeaving = 24 * kHour;
enum LogEntry { joined = 1, expelled, becameStaff, becameCommander, wentAway, lostStaff };

constexpr struct {
  int logo;
  const char* notice;
} kSigns[] = {{10110021, "八点打副本，八点半抢宵夜"}, {10110032, "新人也收，会游泳优先"},
              {10110012, "夜班有姜汤，白班没有"},     {10110041, "七十岁以下的，叫小朋友"},
              {10110011, "翻身的时候请注意旁边"},     {10110031, "什么都搬，除了自己的床"}};

std::string me(Player& player) { return player.role().playeruid(); }

const Captain* captainBy(Player& player, const std::string& uid) {
  auto& all = captainsOf(player);
  auto found = std::ranges::find(all, uid, &Captain::uid);
  return found == all.end() ? nullptr : &*found;
}

// Guilds

void add(Guild& guild, const Captain& one) {
  auto& member = *guild.add_members();
  member.set_playeruid(one.uid);
  member.set_playername(one.name);
  member.set_playerlevel(one.level);
  member.set_headid(one.headCardID);
}

// One of the six as it is at first: its strongest members lead it.
Guild atFirst(Player& player, int id) {
  Guild guild;
  if (id < 1 || id > kGuilds) return guild;
  auto& about = *guild.mutable_selfghitem();
  about.set_ghid(id);
  about.set_name(guildName(id));
  about.set_logo(kSigns[id - 1].logo);
  about.set_showmsg(kSigns[id - 1].notice);
  for (auto* one : membersOf(player, id))
    if (guild.members_size() < kMost) add(guild, *one);
  auto uid = [&guild](int n) { return n < guild.members_size() ? guild.members(n).playeruid() : std::string(); };
  guild.set_creatoruid(uid(0));
  guild.set_managerauid(uid(1));
  guild.set_managerbuid(uid(2));
  guild.set_actingcommander(uid(3));
  return guild;
}

// All guilds; those that the player founded come last.
std::vector<Guild> all(Player& player) {
  std::vector<Guild> guilds;
  for (int id = 1; id <= kGuilds; ++id) guilds.push_back(guildBy(player, id));
  for (int id = kFirstOwn; id < kFirstOwn + player.number("legions founded"); ++id)
    guilds.push_back(guildBy(player, id));
  std::erase_if(guilds, [](auto& guild) { return !guild.selfghitem().ghid(); });
  return guilds;
}

std::string applied(int id) { return fmt::format("asked legion {}", id); }

GHItemStruct summary(Player& player, const Guild& guild) {
  GHItemStruct about = guild.selfghitem();
  about.set_total(guild.members_size());
  about.set_alreadyapply(int(player.number(applied(about.ghid()))));
  return about;
}

void log(Player& player, int id, const std::string& name, int action) {
  auto& records = *player.of<GHRecordResultMessage>(std::to_string(id)).mutable_records();
  auto& entry = *records.Add();
  entry.set_timestamp(player.now() * 1000);
  entry.set_playername(name);
  entry.set_action(action);
  keepLast(&records, kLogLength);
}

// Into a guild and out of it

const Dot somebodyApplies{guide_pb::gonghui, [](Player& player) {
                            return player.role().gonghuiid() && guildOf(player).creatoruid() == me(player) &&
                                   player.of<GHQueryApplyResultMessage>().apply_size();
                          }};
const Dot notSignedYet{guide_pb::gonghui_sign,
                       [](Player& player) { return player.role().gonghuiid() && !player.daily("legion sign"); }};

void enter(Player& player, Guild& guild) {
  const auto& about = guild.selfghitem();
  guild.add_members()->set_playeruid(me(player));
  player.role().set_gonghuiid(about.ghid());
  player.role().set_gonghuiname(about.name());
  player.forget("asked legion ");
  log(player, about.ghid(), player.role().playername(), joined);
  beginDungeon(player);
  fightOn(player);
  war::joinGuild(player);
}

// An application is answered while the captain is at sea.
const Deadline admission("legion admission", [](Player& player, int id) {
  if (player.role().gonghuiid() || !player.number(applied(id))) return;
  auto guild = guildBy(player, id);
  if (!guild.selfghitem().ghid() || guild.members_size() >= kMost) return;
  enter(player, player.of<Guild>(std::to_string(id)) = guild);
});

void leave(Player& player) {
  for (const auto all = player.of<GHQueryGuyongjunResultMessage>(); auto& posted : all.selfguyongjun())
    recall(player, posted.carduid());
  player.of<GHQueryApplyResultMessage>().Clear();
  war::leaveGuild(player);
  player.role().set_gonghuiid(0);
  player.role().set_gonghuiname("");
  setRedDot(player, guide_pb::talk_gonghui, false);  // its talk can't be read any more
}

void vacate(Guild& guild, const std::string& uid) {
  if (guild.managerauid() == uid) guild.clear_managerauid();
  if (guild.managerbuid() == uid) guild.clear_managerbuid();
  if (guild.actingcommander() == uid) guild.clear_actingcommander();
}

Guild& commanded(Player& player) {
  auto& guild = guildOf(player);
  if (guild.creatoruid() != me(player)) throw Refused{"只有指挥官可以这样做"};
  return guild;
}
Guild& managed(Player& player) {
  auto& guild = guildOf(player);
  const auto uid = me(player);
  if (guild.creatoruid() != uid && guild.managerauid() != uid && guild.managerbuid() != uid)
    throw Refused{"只有指挥官和参谋可以这样做"};
  return guild;
}

// Captains without a guild ask to join the player's, until so many do.
void askToJoin(Player& player, int count) {
  auto& asking = player.of<GHQueryApplyResultMessage>();
  auto& guild = guildOf(player);
  for (auto& one : captainsOf(player)) {
    if (asking.apply_size() >= count) break;
    if (one.guildID || find(guild.mutable_members(), &GHMemStruct::playeruid, one.uid) ||
        player.number("sent away " + one.uid))
      continue;
    if (find(asking.mutable_apply(), &GHApplyStruct::playeruid, one.uid)) continue;
    auto& apply = *asking.add_apply();
    apply.set_playeruid(one.uid);
    apply.set_playername(one.name);
    apply.set_playerlevel(one.level);
    apply.set_headid(one.headCardID);
  }
}

void establish(Player& player, const std::string& name, int logo) {
  const int id = kFirstOwn + int(player.number("legions founded")++);
  auto& guild = player.of<Guild>(std::to_string(id));
  auto& about = *guild.mutable_selfghitem();
  about.set_ghid(id);
  about.set_name(name);
  about.set_logo(logo);
  about.set_showmsg("新团，缺人，不缺鱼");
  guild.set_creatoruid(me(player));
  const auto& captains = captainsOf(player);  // beginners join first: they are the last of them
  for (auto one = captains.rbegin(); one != captains.rend() && guild.members_size() < kFirstMates; ++one)
    if (!one->guildID && one->level >= kWarLevel / 2) add(guild, *one);
  enter(player, guild);
  askToJoin(player, kApplicants);
}

// Answers about the guild

// His guild; without one, all that he can join.
Guild overview(Player& player) {
  Guild state;
  if (!player.role().gonghuiid()) {
    state.mutable_selfghitem()->set_ghid(0);
    for (auto& one : all(player)) *state.add_ghitems() = summary(player, one);
    return state;
  }
  state = guildOf(player);
  *state.mutable_selfghitem() = summary(player, state);
  for (auto& member : *state.mutable_members()) {
    if (auto* one = captainBy(player, member.playeruid())) {
      const int64_t away = (player.now() / kHour + one->rank * 7) % 30;  // hours; up to five he counts as present
      member.set_lastlogin(away < 6 ? 0 : (player.now() - away * kHour) * 1000);
    } else {
      showWho(player, nullptr, member);
    }
    member.set_killnum(war::killsBy(player, member.playeruid()));
  }
  state.set_alreadycheckin(int(player.daily("legion sign")));
  state.set_remainqiecuo(int(player.world.tables["ghQieCuo"].num("qiecuoLimit") - player.daily("spars")));
  return state;
}
Guild query(const GHQueryRequestMessage&, Player& player) { return overview(player); }

GHSearchResultMessage search(const GHSearchRequestMessage& asked, Player& player) {
  GHSearchResultMessage result;
  const auto word = tidy(asked.word());
  for (auto& one : all(player)) {
    const auto& about = one.selfghitem();
    if (about.name().find(word) != std::string::npos || std::to_string(about.ghid()) == word)
      *result.add_ghitem() = summary(player, one);
  }
  return result;
}

int64_t powerOf(Player& player, const Guild& guild) {
  int64_t sum = 0;
  for (auto& member : guild.members()) {
    auto* one = captainBy(player, member.playeruid());
    sum += one ? one->power : practice::powerOf(player);
  }
  return sum;
}

GHRankResultMessage ranking(const GHRankRequestMessage&, Player& player) {
  GHRankResultMessage result;
  for (auto& one : all(player)) {
    auto& item = *result.add_rankitems();
    const auto& about = one.selfghitem();
    item.set_name(about.name());
    item.set_logo(about.logo());
    item.set_zhanli(int(powerOf(player, one)));
    item.set_countryid(about.ghid() <= kGuilds ? about.ghid() : 0);
  }
  return result;
}

GHRecordResultMessage records(const GHRecordRequestMessage&, Player& player) {
  auto& guild = guildOf(player);
  GHRecordResultMessage result = player.of<GHRecordResultMessage>(std::to_string(guild.selfghitem().ghid()));
  std::reverse(result.mutable_records()->begin(), result.mutable_records()->end());  // the newest first
  result.set_act(guild.act());
  return result;
}

const Moments leftLast{"legion left"};
GHJoinResultMessage apply(const GHJoinRequestMessage& asked, Player& player) {
  if (player.role().gonghuiid()) throw Refused{"您已经在军团里了"};
  if (player.now() < player.number("legion left") + kAfterLeaving) throw Refused{"退出军团后24小时内无法加入任何军团"};
  if (!guildBy(player, asked.ghid()).selfghitem().ghid()) throw Refused{"没有这个军团"};
  player.number(applied(asked.ghid())) = 1;
  admission.start(player, kAnswerTime, asked.ghid());
  return {};
}

GHCreateResultMessage create(const GHCreateRequestMessage& asked, Player& player) {
  const auto name = tidy(asked.ghname());
  if (player.role().gonghuiid()) throw Refused{"您已经在军团里了"};
  if (name.empty() || letters(name) > kNameLength) throw Refused{"军团名称不能超过7个字"};
  for (auto& one : all(player))
    if (one.selfghitem().name() == name) throw Refused{"已经有同名的军团"};
  pay(player, coin::diamond, player.world.prices.newGuild);
  establish(player, name, std::atoi(asked.logo().c_str()));
  player.push(overview(player));
  return {};
}

// What its commander and his staff do

GHSetLogoResultMessage setLogo(const GHSetLogoRequestMessage& asked, Player& player) {
  managed(player).mutable_selfghitem()->set_logo(std::atoi(asked.logoid().c_str()));
  return {};
}

GHSetShowMsgResultMessage setNotice(const GHSetShowMsgRequestMessage& asked, Player& player) {
  auto& guild = managed(player);
  const auto notice = tidy(asked.showmsg());
  if (letters(notice) > kNoticeLength) throw Refused{"军团宣言不能超过20个字"};
  guild.mutable_selfghitem()->set_showmsg(notice);
  return {};
}

GHQueryApplyResultMessage applicants(const GHQueryApplyRequestMessage&, Player& player) {
  managed(player);
  return player.of<GHQueryApplyResultMessage>();
}

GHHandleApplyResultMessage handle(const GHHandleApplyRequestMessage& asked, Player& player) {
  auto& guild = managed(player);
  auto* all = player.of<GHQueryApplyResultMessage>().mutable_apply();
  auto* one = find(all, &GHApplyStruct::playeruid, asked.applyuid());
  if (!one) throw Refused{"这份申请已经处理过了"};
  if (asked.state() == 0) {
    if (guild.members_size() >= kMost) throw Refused{"军团人数已满"};
    add(guild, captain(player, asked.applyuid()));
    log(player, guild.selfghitem().ghid(), one->playername(), joined);
  } else {
    player.number("sent away " + asked.applyuid()) = 1;
  }
  erase(all, *one);
  return {};
}

GHManagerMemResultMessage manage(const GHManagerMemRequestMessage& asked, Player& player) {
  enum { handOver, appoint, dismissStaff, kick, setActing, cancelActing };
  auto& guild = commanded(player);
  const auto uid = asked.memuid();
  auto* member = find(guild.mutable_members(), &GHMemStruct::playeruid, uid);
  if (!member || uid == me(player)) throw Refused{"他不在军团里"};
  const auto name = member->playername();
  const bool staff = guild.managerauid() == uid || guild.managerbuid() == uid;
  auto note = [&](int action) { log(player, guild.selfghitem().ghid(), name, action); };
  switch (asked.state()) {
    case handOver:
      vacate(guild, uid);
      guild.set_creatoruid(uid);
      note(becameCommander);
      break;
    case appoint:
      if (staff) throw Refused{"他已经是参谋了"};
      if (!guild.managerauid().empty() && !guild.managerbuid().empty()) throw Refused{"军团最多有两位参谋"};
      guild.managerauid().empty() ? guild.set_managerauid(uid) : guild.set_managerbuid(uid);
      note(becameStaff);
      break;
    case dismissStaff:
      if (!staff) throw Refused{"他不是参谋"};
      guild.managerauid() == uid ? guild.clear_managerauid() : guild.clear_managerbuid();
      note(lostStaff);
      break;
    case kick:
      vacate(guild, uid);
      erase(guild.mutable_members(), *member);
      player.number("sent away " + uid) = 1;
      note(expelled);
      break;
    case setActing: guild.set_actingcommander(uid); break;
    case cancelActing:
      if (guild.actingcommander() == uid) guild.clear_actingcommander();
      break;
    default: throw Refused{"没有这个职位"};
  }
  return {};
}

GHDismissResultMessage dismiss(const GHDismissRequestMessage&, Player& player) {
  commanded(player).Clear();
  leave(player);
  return {};
}

GHQuitResultMessage quit(const GHQuitRequestMessage&, Player& player) {
  auto& guild = guildOf(player);
  if (guild.creatoruid() == me(player)) throw Refused{"指挥官请先移交指挥，或者解散军团"};
  const int id = guild.selfghitem().ghid();
  vacate(guild, me(player));
  log(player, id, player.role().playername(), wentAway);
  if (auto* self = find(guild.mutable_members(), &GHMemStruct::playeruid, me(player)))
    erase(guild.mutable_members(), *self);
  player.number("legion left") = player.now();
  leave(player);
  return {};
}

// Day by day

GHCheckInResultMessage signIn(const GHCheckInRequestMessage& asked, Player& player) {
  guildOf(player);
  const auto row = player.world.tables.row("ghCheckIn", asked.type());
  if (!row) throw Refused{"没有这种签到"};
  if (player.daily("legion sign")) throw Refused{"您今天已经签到过了！"};
  pay(player, coin::diamond, row.num("consumeDiamond"));
  player.daily("legion sign") = 1;
  grant(player, coin::stamina, row.num("gainTili"));
  stir(player, 10 * asked.type());
  did(player, deed::signedIntoGuild);
  player.push(overview(player));  // the yard shows how much is going on
  return {};
}

GHQieCuoResultMessage spar(const GHQieCuoRequestMessage& asked, Player& player) {
  if (!find(guildOf(player).mutable_members(), &GHMemStruct::playeruid, asked.playeruid()))
    throw Refused{"他不在军团里"};
  if (player.daily("spars") >= player.world.tables["ghQieCuo"].num("qiecuoLimit"))
    throw Refused{"今日切磋次数已经用完"};
  const auto fight = makeFight(player, kCardPos_Pvp_GJ, captain(player, asked.playeruid()).crew);
  ++player.daily("spars");
  return outcomeOf<GHQieCuoResultMessage>(fight, player);
}

const OnNewDay day([](Player& player) {
  if (!player.role().gonghuiid()) return;
  fightOn(player);
  if (guildOf(player).creatoruid() == me(player)) askToJoin(player, kApplicants);
});

// "guild 瘸腿海鸥": the player founds this guild.
const Command establishes("guild", [](Player& player, std::istream& words) {
  std::string name;
  words >> name;
  establish(player, name, 10110032);
});

const Answers registered{query,      search, ranking, records, apply, create, setLogo, setNotice,
                         applicants, handle, manage,  dismiss, quit,  signIn, spar};

}  // namespace

GHQueryResultMessage& guildOf(Player& player) {
  auto& guild = player.of<Guild>(std::to_string(player.role().gonghuiid()));
  if (!player.role().gonghuiid() || !guild.selfghitem().ghid()) throw Refused{"您还没有加入军团"};
  return guild;
}

GHQueryResultMessage guildBy(Player& player, int id) {
  Guild guild;
  return player.read(guild, std::to_string(id)) && guild.selfghitem().ghid() ? guild : atFirst(player, id);
}

bool commands(Player& player) { return player.role().gonghuiid() && guildOf(player).creatoruid() == me(player); }

std::vector<const Captain*> matesOf(Player& player) {
  std::vector<const Captain*> mates;
  if (!player.role().gonghuiid()) return mates;
  for (auto& member : guildOf(player).members())
    if (auto* one = captainBy(player, member.playeruid())) mates.push_back(one);
  return mates;
}

void stir(Player& player, int activity) {
  auto& guild = guildOf(player);
  guild.set_act(guild.act() + activity);
}

}  // namespace practice
