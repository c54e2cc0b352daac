/*
 * Runs the raiding page: boxes under repair on the pier, their defenders, and two sliding lists
 * for the warehouse and the possible victims. A query answer goes through setData(), which keeps
 * it in now_ and redraws everything from it; the other handlers redraw parts or ask for a new
 * answer. Thefts and won raids come from RobClr, which hands each over once. The two drawers share
 * one shade, and opening either closes the other.
 */
#include "RobClr.h"
#include "RobSlot.h"
#include "action.h"
#include "arena/PvpPreFightPanel.h"
#include "bag.h"
#include "battle_handler.h"
#include "clock.h"
#include "config.h"
#include "data_center.h"
#include "guide.pb.h"
#include "help_panels.h"
#include "icons.h"
#include "keys.h"
#include "lineup/LineupPanel.h"
#include "lineup/LineupRow.h"
#include "page.h"
#include "rob.pb.h"
#include "popups.h"
#include "rows.h"
#include "sound_handler.h"
#include "zhenrong.pb.h"
#include "ways.h"

namespace {

using Box = netmessage::rob_pb::RobRepairBoxItem;
using Enemy = netmessage::rob_pb::RobEnemyStruct;
constexpr int kMended = 0, kShielded = 1, kPlaces = 3, kRobotPlace = 5;
constexpr int kRaided = netmessage::guide_pb::rob_rizhi;  // its red dot
constexpr double kSlide = 0.3;

int qualityOf(int box) { return config().repairBox()[box].num("color"); }

struct RobHeading : Piece {
  static constexpr auto layout = "RobHeading";
  using Piece::Piece;
  void show(const std::string& text) { ui.get<Label>("titleTTF").setText(text); }
};

// A box in the warehouse.
struct RobBoxCell : Piece {
  static constexpr auto layout = "RobBoxCell";
  static constexpr int perRow = 4;
  using Piece::Piece;
  void show(const Box& box) {
    const bool mended = box.type() == kMended;
    // showIcon() also returns the item's name, which becomes the label.
    ui.get<Label>("nameTTF").setText(
        showIcon(ui.get<Node>("iconNod"), getLayerByItemID(box.repairboxid(), {.opened = mended})));
    ui.get<Node>("shieldSpr").setVisible(box.protecttype() == kShielded);
    // The handler keeps copies of the UID and the state, because the box is a mere reference and
    // the tap comes after show() has returned.
    onTap(node(), [this, mended, uid = box.repairboxuid()] {
      if (!mended) return;
      RobOpenBoxRequestMessage open;
      open.set_repairboxuid(uid);
      request(open);
    });
  }
};

// Leads to a fight in two steps: the first panel presents the enemy, and its button opens the
// lineup, whose own fight button starts the battle with the request. The callbacks hold a copy of
// the UID, since they run long after the enemy's message may be gone.
void raid(const Enemy& enemy) {
  Opponent captain{.uid = enemy.playeruid(),
                   .name = enemy.playername(),
                   .guild = enemy.gonghuiname(),
                   .level = enemy.playerlevel(),
                   .power = enemy.totalzhanli(),
                   .head = enemy.headid()};
  captain.heroes = Opponent::crew(enemy.cards());
  for (auto& hero : captain.heroes) hero.health.reset();  // whatever he has suffered, he defends in full health
  const auto fight = [uid = enemy.playeruid()] {
    gameUI().openOrGet<LineupPanel>().show({.type = kCardPos_FB_GJ, .fight = [uid] {
                                              RobFightRequestMessage rob;
                                              rob.set_playeruid(uid);
                                              battleHandler().begin({.mode = kBattle_Rob}, rob);
                                            }});
  };
  gameUI().openOrGet<PvpPreFightPanel>().show({.captain = captain, .fight = fight, .button = "抢夺"});
}

// Somebody with a box.
struct RobCell : Piece {
  static constexpr auto layout = "RobCell";
  using Piece::Piece;
  void show(const Enemy& enemy) {
    ui.get<Label>("nameTTF").setText(enemy.playername());
    ui.get<Label>("lvTTF").setText(fmt::format("Lv.{}   战力 {}", enemy.playerlevel(), enemy.totalzhanli()));
    showIcon(ui.get<Node>("iconNod"), getLayerByItemID(enemy.repairboxid(), {.opened = true}));
    button("robMBn", [enemy] { raid(enemy); }).setEnabled(enemy.canrob());
  }
};

// A list that comes in from one side; what opens it is hidden meanwhile.
class Drawer {
 public:
  // Takes the layout's position as the open one and then moves the board out of sight. home_ has
  // to stay declared before away_, which is computed from it.
  Drawer(Node& board, Node& entry, float away)
      : board_(board), entry_(entry), home_(board.position()), away_(home_ + Point{away, 0}) {
    board_.setPosition(away_);
    board_.setVisible(false);
    board_.onTouch({.began = [](Point) { return true; }});
  }
  bool isOpen() const { return open_; }
  void slide(bool open) {
    // A call for the state that the drawer is already in does nothing, so callers needn't check
    // first.
    if (std::exchange(open_, open) == open) return;
    entry_.setVisible(!open);
    // A slide that is still under way is stopped, and the new one starts from where the board is
    // just then. Stopping also drops a pending hide(), which could otherwise hide a board that has
    // been opened again.
    board_.stopAllActions();
    board_.setVisible(true);
    if (open) board_.run(act::moveTo(kSlide, home_));
    else board_.run(act::sequence(act::moveTo(kSlide, away_), act::hide()));
  }

 private:
  Node &board_, &entry_;
  const Point home_, away_;
  bool open_ = false;
};

// The player's boxes on the pier: those under repair, who guards them, the warehouse, and whose boxes could be had.
class RobItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_RobItem;
  explicit RobItem(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    button("closeMBn", [] { gameUI().removeAllUIAndOpen(); });
    button("helpMBn", [] { showRules("rob"); });
    button("logMBn", [] { gameUI().openOrGet(kCCB_RobLogPanel); });
    button("adjustMBn", [this] { adjust(); });
    button("showckMBn", [this] { showStore(true); });
    button("hideckMBn", [this] { showStore(false); });
    button("showrobMBn", [this] { toggleRaids(); });
    button("hiderobMBn", [this] { toggleRaids(); });
    ui.get<Node>("shadeNod").setVisible(false);
    // A tap beside the open list closes it. If the store isn't the open one, it must be the raids,
    // as the shade is visible only while one of them is open.
    ui.get<Node>("shadeNod")
        .onTouch({.began = [](Point) { return true; },
                  .ended = [this](Point) { store_.isOpen() ? showStore(false) : toggleRaids(); }});
    for (int place = 1; place <= kPlaces; ++place)
      slots_.push_back(RobSlot::on(ui.get<Node>(fmt::format("box{}Nod", place))));

    on<RobQueryResultMessage>([this](std::shared_ptr<RobQueryResultMessage> now) { setData(std::move(now)); });
    on<GuideRedResultMessage>([this](auto& dots) {  // somebody was here, and may have taken a box
      // Dots that arrive within the same second as the last answer, or earlier, don't cause
      // another query.
      if (wallClock().now() <= heard_) return;      // that was told just now
      // Modules and dots are parallel lists, so the shorter one sets the limit. The first match
      // sends one query and ends the search.
      for (int i = 0; i < std::min(dots.modules_size(), dots.red_size()); ++i)
        if (dots.modules(i) == kRaided && dots.red(i) == 1) return void(client().send(RobQueryRequestMessage()));
    });
    on<RobOpenBoxResultMessage>([this](auto& opened) {
      showBoxes(opened.repairboxitems());
      showAward(opened.award());
    });
    on<ZhenrongAdjustResultMessage>([this] { updateSelfCard(); });
    keep(dataCenter().cardBagChanged.connect([this](auto&) { updateSelfCard(); }));
    for (auto& [name, at] : {std::pair{"ui_shandian", Point{110, 700}},
                             {"ui_shandian", {520, 730}},
                             {"ui_shandian", {330, 770}},
                             {"ui_yanwuzuo", {60, 560}},
                             {"ui_yanwuyou", {580, 560}}})
      flicker(name, at);
  }

 private:
  void setData(std::shared_ptr<RobQueryResultMessage> now) {
    // This must come first: the steps below, robot() and showNextRaid() among them, read the
    // answer from now_.
    now_ = std::move(now);
    heard_ = wallClock().now();
    updateSelfCard();
    ui.get<Label>("numTTF").setText(fmt::format("{}/{}", now_->todayremainrob(), now_->todaytotalrob()));
    showNextRaid();
    // Places beyond the list get a null pointer and are shown empty: with two boxes, the third
    // slot is cleared.
    for (int i = 0; i < kPlaces; ++i)
      slots_[size_t(i)]->show(i < now_->repairboxstates_size() ? &now_->repairboxstates(i) : nullptr,
                              now_->todayprotectcount());
    // This follows the loop above because mourn() hides what show() has just made visible, and
    // later uses the UID that show() stored.
    for (auto& [place, box] : room<RobClr>().takeStolen()) {
      if (place >= kPlaces) continue;
      slots_[size_t(place)]->mourn(box);
      gameUI().shake();
    }
    ui.get<Node>("protectNod").setVisible(now_->showrobotnotice());
    if (now_->showrobotnotice() && !gameUI().get(kCCB_RobRobotDialog)) gameUI().add<RobRobotDialog>().show(robot());
    // Taking the raid clears it in RobClr, so the next answer doesn't show the same award again.
    if (const auto won = room<RobClr>().takeWon()) showAward(won->award());
    showBoxes(now_->repairboxitems());
    raids_.show(now_->enemy(), Reload::keepPlace);
  }

  // Needs an answer in now_. Its callers either have just stored one or return early without one.
  CardView robot() const {
    auto card = CardView::of(now_->robotcard());
    card.slot = kRobotPlace;
    return card;
  }

  void showNextRaid() {
    // The countdown runs only while some raids are used up: at 3/5 it counts towards the next one,
    // at 5/5 it is stopped and hidden.
    const bool full = now_->todayremainrob() == now_->todaytotalrob();
    ui.get<Node>("resumeNod").setVisible(!full);
    full ? resume_.stop()
         : resume_.start(now_->resumecountremaintime(),
                         {.text = hoursText, .ask = [] { client().send(RobQueryRequestMessage()); }});
  }

  void showAward(const netmessage::rob_pb::RobAwardItem& award) {
    // An item ID of 0 means that there is no award.
    if (!award.itemid()) return;
    soundHandler().playUISound("ui_getaward");
    if (!gameUI().get(kCCB_RobAwardDialog)) gameUI().add<RobAwardDialog>().show(AwardView::of(award));
  }

  // Shows who guards the boxes: the player's heroes, and always the server's robot in the fifth place.
  void updateSelfCard() {
    // Changes to the cards or the lineup can be reported before the first answer has come.
    if (!now_) return;
    auto heroes = viewsOf(kCardPos_Rob_FS);
    // A hero in the robot's slot is removed, or two would claim that place. The robot is added at
    // the end and sorting brings him to his slot.
    std::erase_if(heroes, [](auto& hero) { return hero.slot == kRobotPlace; });
    heroes.push_back(robot());
    std::ranges::sort(heroes, {}, &CardView::slot);
    defence_.show(heroes);
    // The lineup's power doesn't include the robot's, so it is added: 12000 and 800 show as 12800.
    ui.get<Label>("zdlTTF").setText(lineupOf(kCardPos_Rob_FS).power + now_->robotcard().zhanli());
  }
  void adjust() {
    // The robot is handed over as a fixed member with his own power, and both come from the
    // answer.
    if (!now_) return;
    gameUI().openOrGet<LineupPanel>().show(
        {.type = kCardPos_Rob_FS, .fixed = robot(), .fixedPower = now_->robotcard().zhanli()});
  }

  // The lists

  void showBoxes(const google::protobuf::RepeatedPtrField<Box>& boxes) {
    // Builds one list from two kinds of line: a string becomes a heading, a box becomes a cell.
    // Both headings appear even if their group is empty, and a box of another type would be left
    // out.
    std::vector<std::variant<std::string, Box>> lines;
    for (auto& [type, title] : {std::pair{kMended, "可开启(点击图标可开启)"}, {1, "待维修"}}) {
      lines.emplace_back(title);
      std::vector<Box> group;
      std::ranges::copy_if(boxes, std::back_inserter(group), [type](auto& box) { return box.type() == type; });
      // Higher colours come first and equal ones keep the server's order: colours 3, 5, 3 become
      // 5, 3, 3.
      std::ranges::stable_sort(group, std::greater(), [](auto& box) { return qualityOf(box.repairboxid()); });
      lines.insert(lines.end(), group.begin(), group.end());
    }
    boxes_.show(lines, Reload::keepPlace);
    ui.get<Node>("ckEmptyTTF").setVisible(boxes.empty());
  }

  void shade() { ui.get<Node>("shadeNod").setVisible(store_.isOpen() || prey_.isOpen()); }
  // Since toggleRaids() flips the state, it is called only if the raids are open. It doesn't touch
  // the store in that case, because it closes the store only on its way to opening.
  void showStore(bool on) {
    store_.slide(on);
    if (on && prey_.isOpen()) toggleRaids();
    shade();
  }
  void toggleRaids() {
    if (!now_) return;
    if (!lineupOf(kCardPos_Rob_FS).count) return say("防守阵容不能为空");
    // Opening needs a raid left, asks for a fresh list of victims and closes the store. Closing
    // skips all this, so the list can still be put away after the last raid.
    if (!prey_.isOpen()) {
      if (!now_->todayremainrob()) return createAutoCloseAlert("抢夺次数已经用完！");
      client().send(RobQueryRequestMessage());
      store_.slide(false);
    }
    prey_.slide(!prey_.isOpen());
    shade();
  }

  // Something always glimmers over the harbour, now here, now there. The page keeps none of it: in an hour there are
  // thousands.
  void flicker(const std::string& name, Point at) {
    // The effect keeps itself going: when it is over, a random pause follows and flicker() calls
    // itself with the same name and place. A fraction of 0.4 makes a pause of 2 seconds. The
    // varying pauses keep the five effects from running in step.
    UIEffect::play(
        name, ui.get<Node>("effectNod"), at,
        {.over = whileAlive([=, this] { after(randomSource().fraction() * 5, [=, this] { flicker(name, at); }); })});
  }

  std::shared_ptr<RobQueryResultMessage> now_;
  int64_t heard_ = 0;  // when it came
  std::vector<std::shared_ptr<RobSlot>> slots_;
  LineupRow defence_{*this, "rowNod", "leftMBn", "rightMBn"};
  Countdown resume_{ui.get<Label>("resumeTTF")};
  Rows<RobHeading, RobBoxCell> boxes_ = rows<RobHeading, RobBoxCell>("ckListNod");
  Rows<RobCell> raids_ = rows<RobCell>("robListNod", {.gap = 8});
  // The signs give the sides: the store waits 640 to the left of its place, the raids 640 to the
  // right.
  Drawer store_{ui.get<Node>("ckNod"), ui.get<Node>("ckEntryNod"), -640};
  Drawer prey_{ui.get<Node>("robNod"), ui.get<Node>("robEntryNod"), 640};
};

const RegisterScreen<RobItem> registered;
const RegisterPiece<RobHeading> heading;
const RegisterPiece<RobBoxCell> box;
const RegisterPiece<RobCell> enemy;
const RegisterWay way{kCCB_RobItem, asks<RobQueryRequestMessage>, systemLevel};

}  // namespace
