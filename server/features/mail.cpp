// The mailbox: the newest letter first. One without gifts goes a week after it came, or when the mailbox is full; one
// with gifts waits until they are taken.
#include "letters.h"

#include "answers.h"
#include "days.h"
#include "dots.h"
#include "lists.h"
#include "world.h"

namespace practice {
namespace {

constexpr int64_t kKept = 7 * 86400;
constexpr int kFull = 30;  // more are never shown

auto* letters(Player& player) { return player.of<MailResultMessage>().mutable_mailitems(); }

const Dot waits{guide_pb::mail, [](Player& player) {
                  return std::ranges::any_of(
                      *letters(player), [](auto& letter) { return !letter.readtime() || letter.mailaward_size(); });
                }};

void tidyUp(Player& player) {
  auto& all = *letters(player);
  for (int i = all.size() - 1; i >= 0; --i)
    if (all[i].mailaward().empty() && (all.size() > kFull || all[i].timestamp() / 1000 + kKept < player.now()))
      all.DeleteSubrange(i, 1);
}

MailItem* letterOf(Player& player, const std::string& id) {
  for (auto& letter : *letters(player))
    if (std::to_string(letter.timestamp()) == id) return &letter;
  return nullptr;
}

void read(Player& player, MailItem& letter) {
  if (!letter.readtime()) letter.set_readtime(player.now());
}

MailSetReadResultMessage open(const MailSetReadRequestMessage& asked, Player& player) {
  if (auto* letter = letterOf(player, asked.id())) read(player, *letter);
  return {};
}

MailDrawResultMessage take(const MailDrawRequestMessage& asked, Player& player) {
  auto* found = letterOf(player, asked.id());
  if (!found) throw Refused{"这封信已经不在了"};
  auto& letter = *found;
  if (letter.mailaward().empty()) throw Refused{"附件已经领取过了"};
  const auto gifts = awardsOf(letter.mailaward());
  letter.clear_mailaward();
  read(player, letter);
  grant(player, gifts);  // this may bring another letter, and the mailbox be tidied up
  tidyUp(player);
  return {};
}

// One entry for all of a kind.
Awards together(const Awards& awards) {
  Awards sum;
  for (auto& one : awards) {
    const auto same =
        std::ranges::find_if(sum, [&](auto& other) { return other.id == one.id && other.quality == one.quality; });
    if (same == sum.end()) sum.push_back(one);
    else same->count += one.count;
  }
  return sum;
}

// A letter shows four things beside its money, and presents one hero. What doesn't fit comes in further ones.
std::vector<Awards> parcelsOf(const Awards& gifts) {
  constexpr int kThings = 4;
  std::vector<Awards> parcels(1);
  int things = 0, heroes = 0;  // in the last parcel
  for (auto& gift : gifts) {
    const int kind = kindOf(gift.id);
    if (kind != thing::money && (things == kThings || (kind == thing::hero && heroes))) {
      parcels.emplace_back();
      things = heroes = 0;
    }
    things += kind != thing::money;
    heroes += kind == thing::hero;
    parcels.back().push_back(gift);
  }
  return parcels;
}

void post(Player& player, const Letter& letter, const Awards& gifts) {
  auto& all = *letters(player);
  const int64_t last = all.empty() ? 0 : all[0].timestamp();  // the time names the letter, so each has its own
  auto& item = *all.Add();
  item.set_timestamp(std::max(player.now() * 1000, last + 1));
  item.set_readtime(0);
  item.set_sendertype(letter.from);
  item.set_mailtype(gifts.empty() ? mail_pb::sysNotice : mail_pb::sysAward);
  item.set_title(letter.title);
  item.set_msg(letter.text);
  show(gifts, item.mutable_mailaward());
  std::rotate(all.pointer_begin(), all.pointer_end() - 1, all.pointer_end());
}

const OnNewDay morning([](Player& player) {
  if (!player.number("welcomed")++)
    write(player,
          {"欢迎登上瘸腿海鸥号",
           "船长：\n床铺好了，汤在锅里，海怪一般不咬人。\n先拿着这点心意，缺什么就去任务板看看，那里每天都有活干。",
           {{coin::diamond, 100}, {coin::gold, 5000}, {10300004, 10}}});
  tidyUp(player);
});

// "letter TITLE ID COUNT": a letter with this gift, or none.
const Command letter("letter", [](Player& player, std::istream& words) {
  std::string title;
  Award gift;
  words >> title;
  const bool brings = bool(words >> gift.id >> gift.count);
  write(player, {title, "见信好。", brings ? Awards{gift} : Awards{}});
});

const Answers registered{asKept<MailRequestMessage>, open, take};

}  // namespace

void write(Player& player, const Letter& letter) {
  for (auto& gifts : parcelsOf(together(letter.gifts))) post(player, letter, gifts);
  tidyUp(player);
  player.push(MailPushResultMessage());
}

}  // namespace practice
