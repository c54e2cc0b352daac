// The captain whom pictures and tests show, and the practice server's answers to what he asks: at once, without a
// network.
#include "samples.h"

#include "account.pb.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "hub/HubClr.h"
#include "guide.pb.h"
#include "item.pb.h"
#include "lineup_types.h"
#include "local_storage.h"
#include "server/answers.h"
#include "server/days.h"
#include "server/goods.h"
#include "server/strength.h"
#include "server/world.h"
#include "zhenrong.pb.h"

namespace {

void describe(RoleBaseInfo& role) {
  role.set_playeruid("1000001");
  role.set_playername("追风的信天翁");
  role.set_headcardid(10000051);
  role.set_level(32);
  role.set_exp(2600);
  role.set_vip(9);
  role.set_diamond(12480);
  role.set_coin(936'000'000);
  role.set_tili(96);
  role.set_tili_full(120);
}

void collect(practice::Player& player) {
  auto& cards = *player.of<CardBagQueryResultMessage>().mutable_cards();
  for (const Row row : config().cardinfo()) {
    auto& card = *cards.Add();
    card = practice::makeCard(player, row.id(), 0, 60);
    card.set_carduid(fmt::format("c:{}", row.id()));
    card.set_stage(cards.size() % 6);
    if (const int n = cards.size(); n % 6 == 3 && n < 39)  // who defends, escorts and raids
      for (int lineup = kCardPos_Pvp_FS; lineup <= kCardPos_Rob_FS; ++lineup) card.set_cardpos(lineup - 1, n / 6 + 1);
    practice::measure(player, card);
    if (cards.size() == 40) break;
  }
  auto& fragments = *player.of<CardSuipianBagQueryResultMessage>().mutable_cardsuipian();
  for (const Row row : config().cardSuipian()) {
    auto& heap = *fragments.Add();
    heap.set_cardsuipianid(row.id());
    heap.set_number(row.id() * 7 % 90);
  }
}

template <class Pieces> void arm(Pieces& pieces) {
  for (const Row row : config().equipConfig()) {
    auto& piece = *pieces.Add();
    piece.set_equipuid(fmt::format("e:{}", row.id()));
    piece.set_equipid(row.id());
    piece.set_level(12);
  }
}

template <class Things> void stow(Things& things) {
  for (const Row row : config().wupingConfig()) {
    auto& thing = *things.Add();
    thing.set_itemuid(fmt::format("i:{}", row.id()));
    thing.set_itemid(row.id());
    thing.set_itemnum(99);
  }
}

template <class Fragments> void hoard(Fragments& fragments) {
  for (const Row row : config().equipSuipianConfig()) {
    auto& heap = *fragments.Add();
    heap.set_equipsuipianid(row.id());
    heap.set_number(row.id() * 7 % 45 + 1);
  }
}

void logIn() {
  static practice::World world([] {  // read once: tests log in hundreds of times
    PracticeOptions options;
    options.warn = [](const std::string& fault) { warn("{}", fault); };
    return options;
  }());
  world.players.clear();
  auto& player = world.player("sample", 1);
  describe(player.role());
  practice::moveOn(player);  // the day has begun: a first answer changes nothing about him
  describe(player.role());
  player.number("charged") = 3900;  // as his VIP level wants it
  player.number("pack 3") = 1;
  std::istringstream guild("瘸腿海鸥");
  practice::Command::all().at("guild")(player, guild);
  player.takePushes();
  auto& pieces = *player.of<EquipBagQueryResultMessage>().mutable_equips();
  auto& things = *player.of<ItemBagQueryResultMessage>().mutable_items();
  collect(player);
  arm(pieces);
  stow(things);
  hoard(*player.of<EquipSuipianBagQueryResultMessage>().mutable_suipians());

  player.of<GuideGonggaoResultMessage>().set_msg("");  // the main screen would open it above the one that is shown
  practice::respond({messageId<GuideGonggaoRequestMessage>(), 0, ""}, player);  // what a login tells first is told

  auto& model = dataCenter();
  model.version = "1.0.0";
  model.setRoleBaseInfo(player.role());
  model.setCardBagData(player.of<CardBagQueryResultMessage>().cards());
  model.setCardDebrisData(player.of<CardSuipianBagQueryResultMessage>().cardsuipian());
  model.setBeibaoData(pieces);
  model.setBaoguoData(things);
  // The day's offer and the harbour's sides have been seen: nothing opens or moves by itself.
  localStorage().setStringForKey(model.playerUID() + "_springActivity", room<HubClr>().today());
  localStorage().setBoolForKey(model.playerUID() + "_harbourSides", true);
  client().connect([&player](std::string_view frame) {
    std::string bytes(frame);
    for (auto& request : decodeFrames(bytes).messages)
      for (auto& answer : practice::respond(request, player))
        client().receive(encodeFrame(messageId(*answer), uint32_t(headSid(*answer)), answer->SerializeAsString()));
  });
}

const bool registered = (Sample::logIn = logIn, true);

}  // namespace
