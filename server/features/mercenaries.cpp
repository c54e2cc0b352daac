// Heroes whom members of a guild lend each other, to protect the princess. Each earns by the hour, and brings it home.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "goods.h"
#include "guild.h"
#include "lists.h"
#include "world.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

using namespace netmessage::gonghui_pb;
using Posts = GHQueryGuyongjunResultMessage;
using Post = GHGuyongjunSelfCardStruct;

constexpr int kPosts = 2, kDay = 86400;
constexpr int kAhead = 2;         // by so many levels at most is a lender ahead of whoever hires
constexpr size_t kStrangers = 8;  // lend a hero to somebody without a guild

// Since when he is away with the quality that he has now. His post keeps what he earned before.
const Moments lent{"lent "};
int64_t& since(Player& player, const std::string& cardUID) { return player.number("lent " + cardUID); }

// The post with all that he has earned by now: somebody hires him once a day, as long as he is away.
Post upToNow(Player& player, Post post) {
  const auto* card =
      find(player.of<CardBagQueryResultMessage>().mutable_cards(), &OneCardItem::carduid, post.carduid());
  if (!card) return post;
  const int64_t seconds = player.now() - since(player, post.carduid());
  post.set_totaltime(post.totaltime() + seconds * 1000);
  post.set_totalgain(post.totalgain() + seconds * hirePrice(player, card->colorid()) / kDay);
  return post;
}

const BeforeRefining better{[](Player& player, const OneCardItem& card) {
  auto* post = find(player.of<Posts>().mutable_selfguyongjun(), &Post::carduid, card.carduid());
  if (!post) return;
  *post = upToNow(player, *post);
  since(player, card.carduid()) = player.now();
}};

Posts query(const GHQueryGuyongjunRequestMessage&, Player& player) {
  guildOf(player);
  Posts posts = player.of<Posts>();
  for (auto& post : *posts.mutable_selfguyongjun()) post = upToNow(player, post);
  for (auto* lender : lendersTo(player)) {
    auto& who = lender->crew.front();
    auto& offer = *posts.add_otherguyongjun();
    offer.set_cardid(who.cardID);
    offer.set_cardstage(who.stage);
    offer.set_cardcolor(who.quality);
    offer.set_cardlevel(who.level);
    offer.set_price(hirePrice(player, who.quality));
  }
  return posts;
}

GHAddGuyongjunResultMessage lend(const GHAddGuyongjunRequestMessage& asked, Player& player) {
  guildOf(player);
  auto& posts = *player.of<Posts>().mutable_selfguyongjun();
  hero(player, asked.carduid());
  if (posts.size() >= kPosts) throw Refused{"最多派遣两位佣兵"};
  if (find(&posts, &Post::carduid, asked.carduid())) throw Refused{"这位英雄已经是佣兵了"};
  posts.Add()->set_carduid(asked.carduid());
  since(player, asked.carduid()) = player.now();
  return {};
}

GHDelGuyongjunResultMessage callHome(const GHDelGuyongjunRequestMessage& asked, Player& player) {
  recall(player, asked.carduid());
  return {};
}

const Answers registered{query, lend, callHome};

}  // namespace

int hirePrice(Player& player, int quality) {
  return player.world.tables.row("ghGYJConsume", std::max(1, quality)).num("coin");
}

std::vector<const Captain*> lendersTo(Player& player) {
  auto lenders = matesOf(player);
  const bool strangers = !player.role().gonghuiid();
  if (strangers)
    for (auto& one : captainsOf(player)) lenders.push_back(&one);
  std::erase_if(lenders, [&](auto* one) { return one->level > player.role().level() + kAhead || one->crew.empty(); });
  if (!strangers) return lenders;
  // No hero fights beside himself: those whom the player has, too, come last.
  auto& own = *player.of<CardBagQueryResultMessage>().mutable_cards();
  std::ranges::stable_partition(lenders,
                                [&](auto* one) { return !find(&own, &OneCardItem::cardid, one->crew.front().cardID); });
  lenders.resize(std::min(lenders.size(), kStrangers));
  return lenders;
}

void recall(Player& player, const std::string& cardUID) {
  auto& posts = *player.of<Posts>().mutable_selfguyongjun();
  auto* post = find(&posts, &Post::carduid, cardUID);
  if (!post) throw Refused{"这位英雄不是佣兵"};
  grant(player, coin::gold, upToNow(player, *post).totalgain());
  since(player, cardUID) = 0;
  erase(&posts, *post);
}

}  // namespace practice
