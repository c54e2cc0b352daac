// Heroes whom members of a guild lend each other. Each earns by the hour, and brings it home.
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

constexpr int kPosts = 2, kHour = 3600, kLongest = 24 * kHour;

const Moments lent{"lent "};
int64_t& since(Player& player, const std::string& cardUID) { return player.number("lent " + cardUID); }

int price(Player& player, int quality) {
  return player.world.tables.row("ghGYJConsume", std::max(1, quality)).num("coin");
}

// Somebody hires him once a day; then he waits to be called home.
int64_t earned(Player& player, const OneCardItem& card) {
  const int64_t worked = std::min<int64_t>(kLongest, player.now() - since(player, card.carduid()));
  return worked * price(player, card.colorid()) / kLongest;
}

OneCardItem* heroAt(Player& player, const std::string& uid) {
  return find(player.of<CardBagQueryResultMessage>().mutable_cards(), &OneCardItem::carduid, uid);
}

Posts query(const GHQueryGuyongjunRequestMessage&, Player& player) {
  guildOf(player);
  Posts posts = player.of<Posts>();
  for (auto& post : *posts.mutable_selfguyongjun()) {
    post.set_totaltime((player.now() - since(player, post.carduid())) * 1000);
    if (auto* card = heroAt(player, post.carduid())) post.set_totalgain(earned(player, *card));
  }
  for (auto* mate : matesOf(player)) {
    if (mate->crew.empty()) continue;
    auto& who = mate->crew.front();
    auto& offer = *posts.add_otherguyongjun();
    offer.set_cardid(who.cardID);
    offer.set_cardstage(who.stage);
    offer.set_cardcolor(who.quality);
    offer.set_cardlevel(who.level);
    offer.set_price(price(player, who.quality));
  }
  return posts;
}

GHAddGuyongjunResultMessage lend(const GHAddGuyongjunRequestMessage& asked, Player& player) {
  guildOf(player);
  auto& posts = *player.of<Posts>().mutable_selfguyongjun();
  hero(player, asked.carduid());
  if (posts.size() >= kPosts) throw Refused{"最多派遣两位佣兵"};
  if (find(&posts, &GHGuyongjunSelfCardStruct::carduid, asked.carduid())) throw Refused{"他已经是佣兵了"};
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

void recall(Player& player, const std::string& cardUID) {
  auto& posts = *player.of<Posts>().mutable_selfguyongjun();
  auto* post = find(&posts, &GHGuyongjunSelfCardStruct::carduid, cardUID);
  if (!post) throw Refused{"他不是佣兵"};
  if (auto* card = heroAt(player, cardUID)) grant(player, coin::gold, earned(player, *card));
  since(player, cardUID) = 0;
  erase(&posts, *post);
}

}  // namespace practice
