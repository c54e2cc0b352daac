#include "ranking.h"

#include "account.pb.h"
#include "client.h"
#include "config.h"
#include "data_center.h"
#include "ghfb.pb.h"
#include "icons.h"
#include "sheet_registry.h"

namespace {

std::shared_ptr<Node> place(int64_t rank) {
  if (rank > 0) return rankBadge(rank);
  auto none = std::make_shared<Label>("无", textStyle("row-title"));
  none->setFontSize(40);
  return none;
}

std::shared_ptr<Node> portrait(const Ranker& one) {
  constexpr float kSize = 68;
  if (one.emblem) return guildEmblem(*one.emblem, kSize);
  if (one.sign.empty()) return roundHead(one.head, kSize, one.honorID);
  auto holder = std::make_shared<Node>();
  auto& sign = holder->add<Sprite>(one.sign);
  sign.setScale(kSize / std::max(1.f, sign.width()));
  return holder;
}

// Puts a hero on a step of the podium, or a guild's emblem between laurels.
std::shared_ptr<Node> figure(const Ranker& one, Size step) {
  constexpr float kHeight = 200, kEmblem = 124, kLaurels = 18;
  auto stage = std::make_shared<Node>(step);
  const auto round = [&](const std::shared_ptr<Node>& picture) {
    picture->setPosition(step.width / 2, step.height / 2 + kLaurels);
    stage->addChild(picture);
    return stage;
  };
  if (one.emblem) return round(guildEmblem(*one.emblem, kEmblem));
  auto frame = one.figure;
  if (const auto hero = config().cardinfo()[one.head].text("resourceID"); frame.empty() && !hero.empty()) {
    frame = fmt::format("card_{}.png", hero);
    if (!frames().has(frame)) sheetRegistry().borrow(fmt::format("card/card/{}.plist", hero));
  }
  if (frame.empty()) return one.rank ? round(roundHead(0, kEmblem)) : stage;
  auto& body = stage->add<Sprite>(frame);
  body.setAnchor(anchor::bottom);
  body.setPosition(step.width / 2, 0);
  body.setScale(kHeight / std::max(1.f, body.height()));
  return stage;
}

std::string words(const std::string& first, const std::string& second) {
  return first + (first.empty() || second.empty() ? "" : " ") + second;
}

void showBadge(Sprite& sprite, const std::string& frame) {
  sprite.setVisible(!frame.empty() && sprite.setFrame(frame));
}

std::string levelOf(const Ranker& one) { return one.level ? fmt::format("Lv.{}", one.level) : ""; }

}  // namespace

Ranker ownRank(int64_t rank) {
  const auto& role = *dataCenter().roleBaseInfo();
  return {.rank = rank, .name = role.playername(), .level = role.level(), .head = role.headcardid()};
}

void askStageRecord(int map, int stage) {
  GHFbRankQueryRequestMessage ranking;
  ranking.set_mapid(map);
  ranking.set_fbid(stage);
  client().send(ranking);
}

RankerCell::RankerCell(Layout& layout) : Piece(layout) {
  button("checkMBn", [this] { look_(); });
}

void RankerCell::show(const Ranker& one) {
  constexpr float kBadge = 46;
  showIcon(outlet("numNod"), {place(one.rank)});
  showIcon(outlet("headiconNod"), {portrait(one)});
  if (one.meet) onTap(outlet("headiconNod"), one.meet);
  showIcon(outlet("countryNod"), {getRaceIcon(one.country)});
  ui.get<Label>("nameBTF").setText(one.name);
  ui.get<Label>("lvBTF").setText(words(levelOf(one), one.from));
  ui.get<Label>("scoreBTF").setText(one.score);
  ui.get<Label>("scoreBTF").setY(node().height() / 2 + (one.unit.empty() ? 0 : 13));
  ui.get<Label>("unitBTF").setText(one.unit);
  auto& badge = ui.get<Sprite>("badgeSpr");
  showBadge(badge, one.badge);
  badge.setScale(kBadge / std::max(1.f, badge.height()));
  ui.get<Sprite>("rowSpr").setFrame(one.me ? "row_on.png" : "row.png");
  look_ = one.look;
  ui.get<Button>("checkMBn").setVisible(look_ && one.score.empty());
}

Ranking::Ranking(Piece& screen) : screen_(screen), others_(screen.rows<RankerCell>("listNod")) {
  if (screen.find("mineNod")) mine_ = screen.rows<RankerCell>("mineNod");
}

void Ranking::show(const std::vector<Ranker>& lines, std::optional<Ranker> unranked) {
  std::array<Ranker, kPodium> best;
  std::vector<Ranker> others;
  std::optional<Ranker> mine;
  for (auto& one : lines) {
    const bool wins = one.rank >= 1 && one.rank <= kPodium && !best[size_t(one.rank - 1)].rank;
    if (wins) best[size_t(one.rank - 1)] = one;
    else others.push_back(one);
    if (one.me && !mine) mine = one;
  }
  for (int step = 1; step <= kPodium; ++step) stand(step, best[size_t(step - 1)]);
  others_.show(others);
  if (!mine_) return;
  if (!mine) mine = std::move(unranked);
  if (!mine) mine = ownRank();
  mine->me = true;
  mine->look = nullptr;
  mine_->show(std::vector{*mine});
}

void Ranking::clear() {
  for (int step = 1; step <= kPodium; ++step) stand(step, {});
  others_.show(std::vector<Ranker>());
  if (mine_) mine_->show(std::vector<Ranker>());
}

void Ranking::stand(int step, const Ranker& one) {
  const auto write = [&](const char* what, const std::string& text) {
    auto* label = screen_.find<Label>(fmt::format("{}{}TTF", what, step));
    if (label) label->setText(text);
    return label;
  };
  write("name", one.name);
  write("from", one.unit.empty() ? "" : one.from);
  write("score", words(one.unit.empty() ? one.from : one.unit, one.score));
  if (auto* level = write("lv", levelOf(one))) level->parent()->setVisible(one.level > 0);
  if (auto* badge = screen_.find<Sprite>(fmt::format("badge{}Spr", step))) showBadge(*badge, one.badge);
  if (auto* honor = screen_.find<Sprite>(fmt::format("honor{}Spr", step))) {
    honor->setFrame("null.png");
    setHonorColor(*honor, one.honorID);
  }
  if (auto* country = screen_.find<Node>(fmt::format("country{}Nod", step)))
    showIcon(*country, {getRaceIcon(one.country)});
  Node& place = screen_.outlet(fmt::format("winner{}Nod", step));
  showIcon(place, {figure(one, place.size())});
  if (one.meet) screen_.onTap(place, one.meet);
  const auto look = fmt::format("look{}MBn", step);
  if (!screen_.find(look)) return;
  screen_.button(look, one.look).setVisible(bool(one.look));
}

static const RegisterPiece<RankerCell> registered;
