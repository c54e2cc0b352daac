// Friends, who send each other soup, and those whom the player doesn't want to hear.
#include "answers.h"
#include "days.h"
#include "dots.h"
#include "goods.h"
#include "lists.h"
#include "talk.pb.h"
#include "typed.h"
#include "world.h"

namespace practice {
namespace {

using namespace netmessage::talk_pb;

constexpr int kMostFriends = 50;
constexpr int kSoupTime = 20;  // seconds until a friend sends soup
const std::string kGave = "gave soup to ";

auto& friendsOf(Player& player) { return *player.of<FriendsQueryResultMessage>().mutable_frieds(); }
auto& blockedBy(Player& player) { return *player.of<TalkBlackQueryResultMessage>().mutable_blackitem(); }
auto& soupOf(Player& player) { return player.of<FriendTiliQueryResultMessage>(); }
bool isIn(google::protobuf::RepeatedPtrField<TalkBlackPlayerItem>& list, const std::string& uid) {
  return find(&list, &TalkBlackPlayerItem::playeruid, uid);
}

TalkBlackPlayerItem introduce(const Captain& one) {
  TalkBlackPlayerItem item;
  item.set_playeruid(one.uid);
  item.set_playername(one.name);
  item.set_playerlevel(one.level);
  item.set_headid(one.headCardID);
  return item;
}

TalkAddToBlackResultMessage block(const TalkAddToBlackRequestMessage& asked, Player& player) {
  const auto& one = captain(player, asked.playeruid());
  if (!isIn(blockedBy(player), one.uid)) *blockedBy(player).Add() = introduce(one);
  player.push(player.of<TalkBlackQueryResultMessage>());  // the friends' page may be open below
  return {};
}
TalkDismissFromBlackResultMessage unblock(const TalkDismissFromBlackRequestMessage& asked, Player& player) {
  if (auto* one = find(&blockedBy(player), &TalkBlackPlayerItem::playeruid, asked.playeruid()))
    erase(&blockedBy(player), *one);
  return {};
}

int soupsLeft(Player& player) {
  return player.world.tables["friendConfig"].num("maxReceiveNum") - soupOf(player).todayalreadydrawcount();
}
const Dot served{guide_pb::havefriendtili,
                 [](Player& player) { return soupOf(player).tilifrieds_size() && soupsLeft(player) > 0; }};

void send(Player& player, const Captain& from) {
  auto& waiting = *soupOf(player).mutable_tilifrieds();
  if (!isIn(friendsOf(player), from.uid) || isIn(waiting, from.uid) || player.daily("soup " + from.uid)++) return;
  *waiting.Add() = introduce(from);
}

const Deadline soup("soup", [](Player& player, int rank) {
  send(player, captainsOf(player)[size_t(rank - 1)]);
  player.push(soupOf(player));
});

FriendsAddResultMessage befriend(const FriendsAddRequestMessage& asked, Player& player) {
  const auto& one = captain(player, asked.playeruid());
  auto& friends = friendsOf(player);
  const bool there = isIn(friends, one.uid);
  FriendsAddResultMessage result;
  result.set_islimit(there || friends.size() < kMostFriends);  // says that there was room
  if (there || !result.islimit()) return result;
  *friends.Add() = introduce(one);
  soup.start(player, kSoupTime, one.rank);
  return result;
}
FriendsDelResultMessage part(const FriendsDelRequestMessage& asked, Player& player) {
  if (auto* one = find(&friendsOf(player), &TalkBlackPlayerItem::playeruid, asked.playeruid()))
    erase(&friendsOf(player), *one);
  return {};
}

FriendTiliSendResultMessage give(const FriendTiliSendRequestMessage& asked, Player& player) {
  auto& given = *soupOf(player).mutable_alerysenduid();
  if (!isIn(friendsOf(player), asked.playeruid())) throw Refused{"他还不是你的好友"};
  if (std::ranges::count(given, asked.playeruid())) throw Refused{"今天已经赠送过了"};
  *given.Add() = asked.playeruid();
  player.daily(kGave + asked.playeruid()) = 1;
  soup.start(player, kSoupTime, captain(player, asked.playeruid()).rank);  // he thanks for it
  return {};
}
FriendTiliDrawResultMessage take(const FriendTiliDrawRequestMessage& asked, Player& player) {
  auto& state = soupOf(player);
  const auto rules = player.world.tables["friendConfig"];
  auto* gift = find(state.mutable_tilifrieds(), &TalkBlackPlayerItem::playeruid, asked.playeruid());
  if (!gift) throw Refused{"这份体力已经领过了"};
  if (soupsLeft(player) <= 0) throw Refused{"今天领取的次数已经用完"};
  erase(state.mutable_tilifrieds(), *gift);
  state.set_todayalreadydrawcount(int(++player.daily("soups eaten")));
  grant(player, coin::stamina, rules.num("tiliPerFriend"));
  return {};
}

FriendSearchResultMessage search(const FriendSearchRequestMessage& asked, Player& player) {
  FriendSearchResultMessage result;
  auto& all = captainsOf(player);
  auto found = std::ranges::find(all, tidy(asked.playername()), &Captain::name);
  if (found != all.end()) *result.mutable_frieds() = introduce(*found);
  return result;
}

const OnDate today([](Player& player) {
  auto& state = soupOf(player);
  state.set_todayalreadydrawcount(int(player.daily("soups eaten")));
  state.clear_alerysenduid();
  for (auto& one : friendsOf(player))
    if (player.daily(kGave + one.playeruid())) *state.add_alerysenduid() = one.playeruid();
});

// Every second friend thinks of the player in the morning.
const OnNewDay morning([](Player& player) {
  for (int i = player.today() % 2; i < friendsOf(player).size(); i += 2)
    send(player, captain(player, friendsOf(player)[i].playeruid()));
});

// "friends 20": so many more of them, each with a bowl of soup.
const Command manyFriends("friends", [](Player& player, std::istream& words) {
  int count = 0;
  words >> count;
  for (auto& one : captainsOf(player)) {
    if (count <= 0) break;
    if (isIn(friendsOf(player), one.uid)) continue;
    *friendsOf(player).Add() = introduce(one);
    send(player, one);
    --count;
  }
});

const Answers registered{
    block,
    unblock,
    befriend,
    part,
    give,
    take,
    search,
    asKept<TalkBlackQueryRequestMessage>,
    asKept<FriendsQueryRequestMessage>,
    asKept<FriendTiliQueryRequestMessage>,
};

}  // namespace
}  // namespace practice
