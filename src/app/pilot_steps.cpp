// The words of a script.
#include <random>

#include "ThirdClr.h"
#include "account.pb.h"
#include "battle_handler.h"
#include "client.h"
#include "control.h"
#include "data_center.h"
#include "director.h"
#include "equip.pb.h"
#include "escort/EscortClr.h"
#include "fb.pb.h"
#include "fight_keys.h"
#include "interruptions.h"
#include "pilot.h"
#include "platform.h"
#include "crowd.h"
#include "program.h"
#include "rules.h"
#include "shop/shops.h"
#include "sight.h"
#include "zhenrong.pb.h"

namespace {

// A coin's balance is the whole answer. For other ids, heroes and pieces of gear count one per
// entry, and ownedItems adds its number. Without a data center the answer is 0.
int owned(int id) {
  if (!DataCenter::exists()) return 0;
  if (const auto coins = balance(id)) return int(*coins);
  const auto heroes = std::ranges::count(dataCenter().cardBagData(), id, [](auto& card) { return card->cardid(); });
  const auto gear = std::ranges::count(dataCenter().beibaoData(), id, [](auto& piece) { return piece->equipid(); });
  return int(heroes + gear) + ownedItems(id);
}

}  // namespace

// One function for each word of a script. It gets what follows the word, and gives what went wrong.
struct Pilot::Steps {
  // The target becomes a point before the finger goes down, so a target that can't be found leaves
  // no touch open. The finger then rests for `seconds` of frames: one frame for a tap, 1.5 seconds
  // for "hold A 1.5".
  static std::string touch(Pilot& pilot, const std::string& target, double seconds) {
    Point at;
    if (auto wrong = pilot.point(target, at); !wrong.empty()) return wrong;
    director().touches.began(at);
    pilot.frames(seconds);
    director().touches.ended(at);
    pilot.frames(0.2);  // a button's own motion
    return "";
  }
  static std::string tap(Pilot& pilot, std::string rest) { return touch(pilot, word(rest), kFrame); }
  static std::string hold(Pilot& pilot, std::string rest) {
    const auto target = word(rest);
    return touch(pilot, target, std::atof(rest.c_str()));
  }

  static std::string drag(Pilot& pilot, std::string rest) {
    Point from, to;
    // Both ends are looked up before the finger goes down: a wrong second one must not leave a
    // touch without an end.
    if (auto wrong = pilot.point(word(rest), from); !wrong.empty()) return wrong;
    if (auto wrong = pilot.point(word(rest), to); !wrong.empty()) return wrong;
    director().touches.began(from);
    slide(pilot, from, to);
    pilot.frames(0.5);
    return "";
  }
  // Ten equal moves, one frame each, then the finger lifts. From 320,40 to 320,400 it goes by 36
  // at a time: 76, 112 and so on to 400, in a third of a second.
  static void slide(Pilot& pilot, Point from, Point to) {
    auto& touches = director().touches;
    for (int i = 1; i <= 10; ++i) {
      touches.moved(from + (to - from) * (float(i) / 10));
      pilot.frames(kFrame);
    }
    touches.ended(to);
  }

  // Nothing but the finger
  static std::string down(Pilot& pilot, std::string place) {
    // The place is kept in finger_, because "up" without a place must end the touch where it
    // began.
    director().touches.began(pilot.finger_ = placeOf(place));
    pilot.frames(kFrame);
    return "";
  }
  static std::string up(Pilot& pilot, std::string place) {
    if (!place.empty()) slide(pilot, pilot.finger_, placeOf(place));
    else director().touches.ended(pilot.finger_);
    pilot.frames(kFrame);
    return "";
  }

  // Replaces the text: the box is emptied before `rest` goes in. A target that isn't shown and one
  // that isn't an EditBox get the same answer, since dynamic_cast yields null for both.
  static std::string type(Pilot&, std::string rest) {
    auto* box = dynamic_cast<EditBox*>(findShown(word(rest)));
    if (!box) return "no box to type in";
    box->focus();
    box->setText("");
    box->input(rest);
    box->done();
    return "";
  }

  // Finds what nobody thought of: a crash, or a mask that stays. What was tapped least comes first, so that he gets
  // everywhere.
  static std::string wander(Pilot& pilot, std::string rest) {
    std::mt19937 random{unsigned(std::atoi(word(rest).c_str()))};
    int taps = std::atoi(rest.c_str());
    std::map<std::string, int> tapped;
    // Counts go by name, not by node, because the controls are collected anew for each tap and a
    // screen opened again may have new nodes. A name not yet tapped enters with 0.
    const auto times = [&](Node* node) -> int& { return tapped[nameOf(*node)]; };
    std::string wrong;
    while (wrong.empty() && taps-- > 0 && !platform().exitStatus) {
      auto all = controls();
      // min_element takes the first of equal counts, so the shuffle decides between them: with
      // counts 2, 0, 0 one of the last two is tapped.
      std::ranges::shuffle(all, random);
      const auto next = std::ranges::min_element(all, {}, times);
      // With nothing to tap, this corner is touched all the same, so time goes on and the tap is
      // used up.
      Point at{2, 2};
      if (next != all.end()) {
        // touch reads places in design units, so the middle is divided by the scale: at a UIScale
        // of 2, 640,80 becomes 320,40.
        at = middleOf(**next) * (1 / display().UIScale);
        ++times(*next);
      }
      wrong = touch(pilot, fmt::format("{},{}", at.x, at.y), kFrame);
      pilot.frames(isFighting() ? 3 : 0.4);
    }
    return wrong;
  }

  static std::string follow(Pilot& pilot, std::string seed) {
    return ::follow(pilot, unsigned(std::atoi(seed.c_str())));
  }
  static std::string live(Pilot& pilot, std::string seed) { return ::live(pilot, unsigned(std::atoi(seed.c_str()))); }

  static std::string back(Pilot& pilot, std::string) {
    auto* scene = director().scene();
    if (!scene || !scene->onBack) return "leads nowhere";
    scene->onBack();
    pilot.frames(0.2);
    return "";
  }

  // What must become true

  static std::string wait(Pilot& pilot, std::string target) {
    const auto came = [&] { return findShown(target) && !isInterrupted(target); };
    return pilot.until(target, came, "did not come");
  }
  static std::string gone(Pilot& pilot, std::string target) {
    const auto left = [&] { return !findShown(target); };
    return pilot.until(target, left, "is still there");
  }
  static std::string expect(Pilot& pilot, std::string rest) {
    const auto target = word(rest);
    // Kept outside the condition, so that a failure can tell what was read last: "expect lvTTF 32"
    // on a 31 gives "shows 31".
    std::string seen;
    const auto shows = [&] {
      auto* node = findShown(target);
      seen = node ? textOf(*node) : "nothing";
      return node && seen == rest;
    };
    pilot.until(target, shows, "");
    return seen == rest ? "" : "shows " + seen;
  }
  static std::string owns(Pilot& pilot, std::string rest) {
    // The id is taken off `rest` first, then the count is read from what is left. It must be
    // exact: with 6 where 5 are asked, the answer is "has 6".
    const int id = std::atoi(word(rest).c_str()), count = std::atoi(rest.c_str());
    const auto has = [&] { return owned(id) == count; };
    return pilot.until("", has, "not so").empty() ? "" : fmt::format("has {}", owned(id));
  }
  static std::string ended(Pilot&, std::string) { return platform().exitStatus ? "" : "it goes on"; }

  // What happens without a finger

  static std::string pass(Pilot& pilot, std::string seconds) {
    pilot.frames(std::atof(seconds.c_str()));
    return "";
  }
  static std::string background(Pilot& pilot, std::string seconds) {
    platform().enterBackground();
    // The clock jumps between leaving and returning, and no frame runs meanwhile, so the app meets
    // the lost time when it comes back.
    pilot.watch_->start += std::atoi(seconds.c_str());
    platform().enterForeground();
    return "";
  }
  static std::string restart(Pilot& pilot, std::string) {
    program().restart();
    pilot.frames(kFrame);
    return "";
  }
  static std::string fight(Pilot&, std::string stage) {
    FBStartFightRequestMessage request;
    request.set_fbid(std::atoi(stage.c_str()));
    request.set_stage(1);
    battleHandler().begin({.stage = request.fbid()}, request);
    return "";
  }
  static std::string escort(Pilot&, std::string) {
    room<EscortClr>().queryNavDataAndOpenPanel();
    return "";
  }
  static std::string sdk(Pilot& pilot, std::string rest) {
    const auto name = std::string(channel().prefix) + word(rest);
    room<ThirdClr>().callBack(name, rest.empty() ? std::nullopt : std::optional(rest));
    pilot.frames(kFrame);
    return "";
  }
  static std::string clock(Pilot& pilot, std::string seconds) {
    pilot.watch_->start += std::atoll(seconds.c_str());
    return pilot.tellServer("clock " + seconds);
  }
  static std::string day(Pilot& pilot, std::string days) {
    pilot.watch_->start += std::atoll(days.c_str()) * 86400;
    return pilot.tellServer("day " + days);
  }
  // Before the 15th it goes to this month's, from the 15th on to the next month's. tm_mon counts
  // from 0: on March 14 it is 2, and 2 + 1 gives March; on March 15, 2 + 2 gives April. In
  // December that makes 13, which timeOf must carry into the next year. Going through clock moves
  // the device and tells the server.
  static std::string midmonth(Pilot& pilot, std::string) {
    const int64_t now = pilot.watch_->now();
    const std::tm date = pilot.watch_->local(now);
    const auto then = timeOf(date.tm_year + 1900, date.tm_mon + (date.tm_mday < 15 ? 1 : 2), 15, 10);
    return clock(pilot, fmt::format("+{}", then - now));
  }
  static std::string server(Pilot& pilot, std::string line) { return pilot.tellServer(line); }
  static std::string shot(Pilot&, std::string file) {
    return director().savePicture(file) ? "" : "could not be written";
  }
};

std::string Pilot::step(const std::string& line) {
  static const std::map<std::string, std::string (*)(Pilot&, std::string rest)> steps{
      {"tap", Steps::tap},           {"hold", Steps::hold},     {"drag", Steps::drag},
      {"type", Steps::type},         {"back", Steps::back},     {"wait", Steps::wait},
      {"gone", Steps::gone},         {"expect", Steps::expect}, {"owns", Steps::owns},
      {"ended", Steps::ended},       {"pass", Steps::pass},     {"background", Steps::background},
      {"restart", Steps::restart},   {"fight", Steps::fight},   {"escort", Steps::escort},
      {"sdk", Steps::sdk},           {"clock", Steps::clock},   {"day", Steps::day},
      {"midmonth", Steps::midmonth}, {"server", Steps::server}, {"shot", Steps::shot},
      {"wander", Steps::wander},     {"down", Steps::down},     {"up", Steps::up},
      {"follow", Steps::follow},     {"live", Steps::live}};
  std::string rest = line;
  // word shortens `rest`, so this must come before the call below hands on what is left.
  const auto found = steps.find(word(rest));
  return found == steps.end() ? "unknown step" : found->second(*this, rest);
}
