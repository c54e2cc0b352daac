// Talk. Other captains chat while somebody listens, and answer whoever speaks to them.
#include "talk.pb.h"

#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "dots.h"
#include "goods.h"
#include "lists.h"
#include "typed.h"
#include "world.h"

namespace practice {
namespace {

using namespace netmessage::talk_pb;

// The numbers are part of stored names: willSay writes them into pending lines and keep uses them
// as record keys, so renumbering would misfile what is already saved.
enum ChatChannel { everywhere = 1, guild, personal, horn, war };
constexpr int kFree = 10, kPrice = 5;      // lines to everybody each day; diamonds for one more
constexpr int kLength = 60;                // letters in a line
constexpr int kKept = 50;                  // lines of each channel
constexpr int kHasty = 6, kMoment = 5;     // lines that the player may say within so many seconds
constexpr int kChatter = 20, kRecent = 5;  // lines that others say once the chat is open; the last ones aren't repeated
constexpr int kNewcomer = 10;              // level up to which captains say that they are new
constexpr const char* kSays = "says ";     // "says CHANNEL RANK TOPIC LINE": a line on its way, and when it comes
const Moments comes{kSays};

// Each value is the row of kLines with the same position, and `topics` is their count. The number
// is also stored in pending lines, so a new topic belongs just before `topics`.
enum Topic { small, reply, answer, aboard, atWar, topics };
// Each row must have all eight lines. A shorter one would end in null pointers, which willSay
// could pick and hand to fits as text. A pending line stores only its position here, so reordering
// changes what a waiting captain says.
constexpr const char* kLines[topics][8] = {
    {"谁看见我的锅？炉子还在。", "请问船怎么掉头？急，前面是礁石。", "收寻宝令，拿咸鱼换。", "今天的风是往哪边吹的？",
     "竞技场输给一只猫，不想说话。", "有没有人一起看日落？自带板凳。", "新人报到，船已经漏了。", "第三次忘了收锚。"},
    {"哈哈，好。", "等我把汤喝完。", "刚才在掌舵，看到了。", "嗯嗯，海上见！", "这话我记在航海日志里了。",
     "收到，船长！", "说得对，我也这么想。", "先不说了，鱼上钩了。"},
    {"这个得问大副。", "应该可以，我试过一次。", "往东走，看到灯塔就对了。", "等级高一点再去，稳。",
     "不知道，但是听起来很贵。", "明天告诉你。", "可以啊。", "先强化装备，再问别的。"},
    {"晚上副本见。", "签到了没？有姜汤。", "收到。", "仓库里的鱼是谁的？", "我在，刚靠岸。", "大家早点睡，船会自己飘。",
     "好的好的。", "支持！"},
    {"守城的兄弟们辛苦了。", "北边那座城谁去看看？", "粮草不够，先吃面包。", "我的兵在路上。", "跟上旗子！",
     "今天先守着。", "收到。", "敌人也在吃饭，快！"}};

// The block list is the stored answer message itself. It works both ways: hear drops lines from
// these captains, and judge refuses personal lines to them.
bool isBlocked(Player& player, const std::string& uid) {
  return find(player.of<TalkBlackQueryResultMessage>().mutable_blackitem(), &TalkBlackPlayerItem::playeruid, uid);
}

// Lines

TalkMessageItem lineOf(int channel, const std::string& text, const std::string& uid, const std::string& name, int level,
                       int head) {
  TalkMessageItem line;
  line.set_type(channel);
  line.set_msg(text);
  line.set_fromplayeruid(uid);
  line.set_fromplayername(name);
  line.set_playerlevel(level);
  line.set_headid(head);
  return line;
}

// Keeps the line for the next time the player opens the chat.
void keep(Player& player, const TalkMessageItem& line) {
  // The line's type chooses the record, so it must be final before this call. A horn line has been
  // retyped by shout and lands under "1" with the world chat.
  auto& kept = *player.of<TalkResultMessage>(std::to_string(line.type())).mutable_msgitem();
  *kept.Add() = line;
  keepLast(&kept, kKept);
}

void hear(Player& player, const Captain& from, int channel, const std::string& text) {
  // Checked on arrival, not when the line was planned, so a block made in between still holds.
  if (isBlocked(player, from.uid)) return;
  const auto line = lineOf(channel, text, from.uid, from.name, from.level, from.headCardID);
  keep(player, line);
  TalkResultMessage talk;
  *talk.add_msgitem() = line;
  player.push(talk);
  if (channel == personal) setRedDot(player, guide_pb::talk_personal, true);
  if (channel == guild) setRedDot(player, guide_pb::talk_gonghui, true);
}

// Nobody repeats what was just said, and only newcomers introduce themselves.
bool fits(Player& player, const Captain& who, int channel, std::string_view text) {
  // The list also holds the player's own lines, so captains don't echo him either. With three
  // lines kept, the range is those three; with none it is empty and any text passes this half of
  // the test.
  const auto& said = player.of<TalkResultMessage>(std::to_string(channel)).msgitem();
  const auto recent = said.end() - std::min(said.size(), kRecent);
  return std::none_of(recent, said.end(), [text](auto& line) { return line.msg() == text; }) &&
         (who.level <= kNewcomer || !text.starts_with("新人"));
}

// This captain will say a line of the topic after `least` to `most` seconds.
void willSay(Player& player, const Captain& who, int channel, Topic topic, int least, int most) {
  const int count = int(std::size(kLines[topic]));
  int line = player.roll(count);
  // Steps on from the rolled line and wraps, say 6, 7, 0. Five recent lines and the newcomers' one
  // rule out at most six of eight, so a fitting line is found. Only lines already heard are
  // compared, not those still pending.
  for (int tries = 0; tries < count && !fits(player, who, channel, kLines[topic][line]); ++tries)
    line = (line + 1) % count;
  player.number(fmt::format("{}{} {} {} {}", kSays, channel, who.rank, int(topic), line)) =
      player.now() + least + player.roll(most - least + 1);
}

const Captain& anyone(Player& player) {
  auto& all = captainsOf(player);
  return all[size_t(player.roll(int(all.size())))];
}

// Spends one of the lines left and plans the next. As each `small` line that arrives calls this
// again, the talk carries itself on until the budget is zero.
void chatter(Player& player) {
  auto& left = player.number("chatter");
  if (left > 0 && left--) willSay(player, anyone(player), everywhere, small, 8, 30);
}

const Unasked lines([](Player& player) {
  // Names are copied first because the loop below removes numbers and may add new ones, which
  // mustn't happen while walking through them.
  std::vector<std::string> due;
  for (auto& [name, at] : player.numbers())
    if (name.starts_with(kSays) && at <= player.now()) due.push_back(name);
  for (auto& name : due) {
    int channel = 0, rank = 0, topic = 0, line = 0;
    std::istringstream(name.substr(std::strlen(kSays))) >> channel >> rank >> topic >> line;
    // Forgotten before chatter runs, since that may plan a new line under the very same name.
    player.forget(name);
    // Ranks count from 1, so rank 17 is element 16. This relies on captainsOf being in order of
    // rank without gaps.
    hear(player, captainsOf(player)[size_t(rank - 1)], channel, kLines[topic][line]);
    // Goes on even if hear dropped the line, so a blocked captain doesn't silence the others.
    // Replies don't use up the budget.
    if (topic == small) chatter(player);
  }
});

// Talking

const Captain* addressee(const TalkRequestMessage& asked, Player& player) {
  // A uid, if given, decides alone; the name counts only without one. Null means nobody was found,
  // which judge turns into an answer.
  const auto name = tidy(asked.toplayername());
  for (auto& one : captainsOf(player))
    if (asked.toplayeruid().empty() ? one.name == name : one.uid == asked.toplayeruid()) return &one;
  return nullptr;
}

bool isTooFast(Player& player) {
  // Time is cut into fixed slots of five seconds: 1000 to 1004 are slot 200, and 1005 opens slot
  // 201 with a fresh count. Six lines pass in a slot and the seventh is refused.
  const int64_t moment = player.now() / kMoment;
  if (std::exchange(player.number("talk moment"), moment) != moment) player.number("talk haste") = 0;
  return ++player.number("talk haste") > kHasty;
}

// The speed test comes last because it counts the line, so lines refused for other reasons don't
// add to the haste. Passing it also promises spread that `to` isn't null for a personal line.
TALK_RET_STATE judge(const TalkRequestMessage& asked, Player& player, const Captain* to) {
  if (tidy(asked.msg()).empty()) return otherError;
  if (letters(asked.msg()) > kLength) return msgTooLong;
  if (asked.type() == personal && !to) return playerNotFount;
  if (asked.type() == personal && isBlocked(player, to->uid)) return inBlack;
  return isTooFast(player) ? sendTooFast : success;
}

// The horn: everybody reads it in the chat, and as a notice above all screens.
void shout(const TalkRequestMessage& asked, Player& player, TalkResultMessage& result) {
  const auto row = player.world.tables.row("broadcastConfig", asked.broadcastid());
  if (!row) throw Refused{"请先选择喇叭内容!"};
  pay(player, coin::diamond, row.num("price"));
  // Item 0 is the line that talk has already added. It becomes an ordinary world line, and talk
  // keeps only that one, so the notice isn't shown again when the chat is reopened.
  result.mutable_msgitem(0)->set_type(everywhere);
  auto& notice = *result.add_msgitem();
  notice.set_type(horn);
  notice.set_msg(fmt::format("[color=ffd978]{}[/color]", tidy(asked.msg())));
}

void spread(const TalkRequestMessage& asked, Player& player, const Captain* to) {
  switch (asked.type()) {
    case everywhere:
      if (player.daily("world lines") >= kFree) pay(player, coin::diamond, kPrice);
      ++player.daily("world lines");
      return willSay(player, anyone(player), everywhere, reply, 4, 12);
    case guild: {
      const auto mates = membersOf(player, player.role().gonghuiid());
      if (!player.role().gonghuiid()) throw Refused{"请先加入军团"};
      // With no mates the line is still accepted and kept; it just gets no reply.
      if (!mates.empty()) willSay(player, *mates[size_t(player.roll(int(mates.size())))], guild, aboard, 4, 12);
      return;
    }
    case personal: {
      // Looks for both the full-width and the plain question mark, to choose between an answer and
      // small talk.
      const bool question = asked.msg().find("？") != std::string::npos || asked.msg().find('?') != std::string::npos;
      return willSay(player, *to, personal, question ? answer : reply, 3, 9);
    }
    case war: return willSay(player, anyone(player), war, atWar, 5, 15);
    // judge lets unknown channels through, so they are refused here. The horn doesn't come this
    // way.
    default: throw Refused{"聊天功能未开放"};
  }
}

TalkResultMessage talk(const TalkRequestMessage& asked, Player& player) {
  const auto& role = player.role();
  TalkResultMessage result;
  auto& line = *result.add_msgitem();
  line = lineOf(asked.type(), asked.msg(), role.playeruid(), role.playername(), role.level(), role.headcardid());
  const auto* to = asked.type() == personal ? addressee(asked, player) : nullptr;
  result.set_retstate(judge(asked, player, to));
  if (result.retstate() != success) {
    if (asked.type() == horn) line.set_type(everywhere);  // else it would be a notice
    return result;
  }
  if (asked.type() == horn) shout(asked, player, result);
  else spread(asked, player, to);
  // Comes last, so that a line refused by an exception in shout or spread isn't kept.
  keep(player, result.msgitem(0));
  return result;
}

// The player opens the chat: he gets the last lines, and others go on talking.
TalkQueryResultMessage query(const TalkQueryRequestMessage&, Player& player) {
  // The horn has no list of its own, as its lines are kept with the world chat.
  for (int channel : {everywhere, guild, personal, war}) {
    auto& kept = player.of<TalkResultMessage>(std::to_string(channel));
    if (kept.msgitem_size()) player.push(kept);
  }
  // Opening the chat refills the budget, but a first line is planned only if it had run out.
  // Otherwise a line is already waiting, and a second chain would double the talk.
  if (!std::exchange(player.number("chatter"), kChatter)) willSay(player, anyone(player), everywhere, small, 2, 6);
  TalkQueryResultMessage result;
  // Stays at zero once paid lines have pushed the count past kFree: with 12 said it would be -2.
  const int left = int(std::max<int64_t>(0, kFree - player.daily("world lines")));
  result.set_nextwoldtalkcharge(!left);
  result.set_remainneedcharge(left);
  return result;
}

TalkSetReadPersonalResultMessage read(const TalkSetReadPersonalRequestMessage& asked, Player& player) {
  // Any type other than guild clears the personal dot.
  setRedDot(player, asked.type() == guild ? guide_pb::talk_gonghui : guide_pb::talk_personal, false);
  return {};
}

const Answers registered{talk, query, read};

}  // namespace
}  // namespace practice
