#include "pilot.h"

#include <random>
#include <thread>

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
#include "find_shown.h"
#include "game_ui.h"
#include "guide/GuideClr.h"
#include "http.h"
#include "interruptions.h"
#include "platform.h"
#include "program.h"
#include "rules.h"
#include "shop/shops.h"
#include "split.h"
#include "ui_keys.h"
#include "x_time.h"
#include "zhenrong.pb.h"

namespace {

constexpr double kFrame = 1.0 / 30, kPatience = 20;
constexpr double kUnasked = 10;  // more seconds, as slow as real ones: what the server says by itself needs them
constexpr auto kHang = std::chrono::minutes(1);  // no machine is so busy
constexpr int kMorning = 10;
constexpr int kInterruptionsAtMost = 3000;  // taps; one that lies under an alert would never end

std::string textOf(Node& node) {
  if (auto* label = dynamic_cast<Label*>(&node)) return label->text();
  if (auto* box = dynamic_cast<EditBox*>(&node)) return box->text();
  if (auto* button = dynamic_cast<Button*>(&node)) return button->caption().text();
  if (auto* bar = dynamic_cast<Bar*>(&node)) return fmt::format("{:.0f}", bar->percent());
  if (auto* sprite = dynamic_cast<Sprite*>(&node)) return sprite->frameName();
  return "";
}

std::string word(std::string& line) {  // takes the first word or quoted text off the line
  line.erase(0, line.find_first_not_of(' '));
  size_t end =
      line.starts_with('"') ? std::min(line.find('"', 1), line.size() - 1) + 1 : std::min(line.find(' '), line.size());
  auto first = line.substr(0, end);
  line.erase(0, std::min(end + 1, line.size()));
  return first;
}

// The player waits while the game does.
bool isMasked() {
  return GameUI::exists() && std::ranges::any_of(std::array{kCCB_SmallLoading, kCCB_SmallLoading2, kCCB_SmallLoading3},
                                                 [](Key mask) { return gameUI().get(mask) != nullptr; });
}

bool isFighting() { return BattleHandler::exists() && battleHandler().isInBattle() && !battleHandler().isOver(); }

Point middleOf(const Node& node) {
  const Rect box = node.screenBox();
  return {box.x + box.width / 2, box.y + box.height / 2};
}

void collectControls(Node& node, std::vector<Node*>& all) {
  if (!node.visible()) return;
  const Rect screen{0, 0, display().width, display().height};
  const bool ground = node.screenBox().height > screen.height / 2;  // what catches the touches of a whole screen
  if (node.touchEnabled() && node.controlEnabled() && !ground && screen.contains(middleOf(node))) all.push_back(&node);
  for (auto& child : node.children()) collectControls(*child, all);
}

// What the player can tap on the topmost screen or box.
std::vector<Node*> controls() {
  std::vector<Node*> all;
  if (!GameUI::exists()) return all;
  const auto layers = gameUI().container().children();
  for (auto layer = layers.rbegin(); layer != layers.rend() && all.empty(); ++layer) collectControls(**layer, all);
  return all;
}

int owned(int id) {
  if (!DataCenter::exists()) return 0;
  if (const auto coins = balance(id)) return int(*coins);
  const auto heroes = std::ranges::count(dataCenter().cardBagData(), id, [](auto& card) { return card->cardid(); });
  const auto gear = std::ranges::count(dataCenter().beibaoData(), id, [](auto& piece) { return piece->equipid(); });
  return int(heroes + gear) + ownedItems(id);
}

}  // namespace

Node* findShown(const std::string& target) {
  auto* scene = director().scene();
  if (!scene || target.empty()) return nullptr;
  if (target.front() == '"') {
    auto text = target.substr(1, target.size() - 2);
    return topmost(*scene, [&](Node& n) {
      auto* label = dynamic_cast<Label*>(&n);
      return label && label->text() == text;
    });
  }
  return findShown(*scene, target);
}

std::shared_ptr<Platform> pilotsDevice() {
  struct Device : Platform {
    void openUrl(const std::string& url, std::function<void()>) override {
      http().get(url, [](const HttpResult&) {});
    }
  };
  return std::make_shared<Device>();
}

Pilot::Pilot(std::string script, std::string name, std::function<std::string(const std::string&)> server)
    : script_(std::move(script)), name_(std::move(name)), server_(std::move(server)) {
  setWallClock(watch_);
}

Pilot::~Pilot() { setWallClock(nullptr); }

// The game's day begins now, so that none ends in the middle of a script.
void Pilot::beginInTheMorning() {
  const int hours = (24 + kMorning - watch_->local(watch_->now()).tm_hour) % 24;
  if (server_ && server_(fmt::format("clock +{}", hours * 3600)).empty()) watch_->start += hours * 3600;
}

std::string Pilot::run() {
  beginInTheMorning();
  auto lines = split(script_, '\n');
  for (auto& line : lines) line.erase(0, line.find_first_not_of(' '));
  struct Block {
    size_t begin;
    int round, rounds;
  };
  std::vector<Block> blocks;
  for (size_t at = 0; at < lines.size(); ++at) {
    auto rest = lines[at];
    if (rest.empty() || rest.front() == '#') continue;
    const auto command = word(rest);
    std::string wrong;
    if (command == "repeat")
      blocks.push_back({at, 1, rest == "n" && !blocks.empty() ? blocks.back().round : std::atoi(rest.c_str())});
    else if (command != "end")
      wrong = platform().exitStatus && command != "ended" ? "the game has ended" : step(lines[at]);
    else if (blocks.empty()) wrong = "nothing is repeated here";
    else if (blocks.back().round++ < blocks.back().rounds) at = blocks.back().begin;
    else blocks.pop_back();
    if (!wrong.empty()) {
      const auto picture = std::filesystem::path(name_).stem().string() + "-failed.png";
      director().savePicture(picture);
      return fmt::format("{}:{}: {}: {} (see {})", name_, at + 1, lines[at], wrong, picture);
    }
  }
  return "";
}

void Pilot::frames(double seconds) {
  for (double passed = 0; passed < seconds - 1e-9; passed += kFrame) {
    director().step(kFrame);
    watch_->played += kFrame;
    hearServices();
  }
}

// They answer in real time, and a busy machine needs more of it: no game time passes until they have. For those that
// were told to fail the game waits as a player would.
void Pilot::hearServices() {
  const auto owing = [] { return http().pending() || (Client::exists() && (client().waiting() || xTime().waiting())); };
  for (const auto start = std::chrono::steady_clock::now(); owing(); director().step(0)) {
    std::this_thread::sleep_for(std::chrono::microseconds(services_ == reliable ? 200 : 1000));
    if (services_ != reliable) return;
    if (std::chrono::steady_clock::now() > start + kHang) services_ = mended;
  }
  if (services_ == mended) services_ = reliable;
}

std::string Pilot::until(const std::string& target, const std::function<bool()>& condition,
                         const std::string& otherwise) {
  int interruptions = 0;
  for (double passed = 0; !condition(); passed += isFighting() ? kFrame / 10 : kFrame) {  // fights take their time
    if (passed > kPatience + kUnasked) return otherwise;
    if (interruptions < kInterruptionsAtMost && passInterruption(target)) {
      passed = 0;
      ++interruptions;
    }
    frames(kFrame);
    if (!isFighting())  // a fight needs nobody
      std::this_thread::sleep_for(std::chrono::duration<double>(passed > kPatience ? kFrame : 0.002));
  }
  return "";
}

std::string Pilot::point(const std::string& target, Point& at) {
  const auto comma = target.find(',');
  const bool place = comma != std::string::npos && target.front() != '"';  // design units
  const auto free = [&] { return !isMasked() && !passInterruption(place ? "" : target); };
  std::string wrong;
  if (!place)
    wrong = until(
        target, [&] { return findShown(target) != nullptr; }, "not to be seen");
  if (wrong.empty()) wrong = until(place ? "" : target, free, "lies under a mask that stays");
  if (!wrong.empty()) return wrong;
  // Scripts that aren't about the tutorial do without it.
  const auto* wanted = place ? nullptr : findShown(target);
  if (auto* light = GameUI::exists() ? gameUI().get(kCCB_NewbieGuidePanel) : nullptr;
      light && (!wanted || covers(light->node(), *wanted)))
    room<GuideClr>().letGo();
  if (place) {
    at = Point{std::strtof(target.c_str(), nullptr), std::strtof(target.c_str() + comma + 1, nullptr)} *
         display().UIScale;
    return "";
  }
  const Node* node = findShown(target);
  if (!node) return "has gone";
  if (const auto above = coveredBy(*node); !above.empty()) return "lies under " + above;
  at = middleOf(*node);
  return "";
}

// What the server says to it has come before the next step, however busy the machine is: the answer to a question comes
// after it. No game time passes.
std::string Pilot::tellServer(const std::string& line) {
  if (!server_) return "there is no practice server";
  const auto wrong = server_(line);
  if (line.starts_with("fault")) services_ = line == "fault none" ? mended : faulty;
  else if (wrong.empty() && DataCenter::exists() && !dataCenter().playerUID().empty()) {
    client().send(VersionRequestMessage());
    hearServices();
  }
  return wrong;
}

// One function for each word of a script. It gets what follows the word, and gives what went wrong.
struct Pilot::Steps {
  static std::string press(Pilot& pilot, const std::string& target, double seconds) {
    Point at;
    if (auto wrong = pilot.point(target, at); !wrong.empty()) return wrong;
    director().touches.began(at);
    pilot.frames(seconds);
    director().touches.ended(at);
    pilot.frames(0.2);  // a button's own motion
    return "";
  }
  static std::string tap(Pilot& pilot, std::string rest) { return press(pilot, word(rest), kFrame); }
  static std::string hold(Pilot& pilot, std::string rest) {
    const auto target = word(rest);
    return press(pilot, target, std::atof(rest.c_str()));
  }

  static std::string drag(Pilot& pilot, std::string rest) {
    Point from, to;
    if (auto wrong = pilot.point(word(rest), from); !wrong.empty()) return wrong;
    if (auto wrong = pilot.point(word(rest), to); !wrong.empty()) return wrong;
    auto& touches = director().touches;
    touches.began(from);
    for (int i = 1; i <= 10; ++i) {
      touches.moved(from + (to - from) * (float(i) / 10));
      pilot.frames(kFrame);
    }
    touches.ended(to);
    pilot.frames(0.5);
    return "";
  }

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
    const auto times = [&](Node* node) -> int& {
      const Node* screen = node;
      while (screen->parent() != &gameUI().container()) screen = screen->parent();
      return tapped[screen->name + "." + node->name];
    };
    std::string wrong;
    while (wrong.empty() && taps-- > 0 && !platform().exitStatus) {
      auto all = controls();
      std::ranges::shuffle(all, random);
      const auto next = std::ranges::min_element(all, {}, times);
      Point at{2, 2};
      if (next != all.end()) {
        at = middleOf(**next) * (1 / display().UIScale);
        ++times(*next);
      }
      wrong = press(pilot, fmt::format("{},{}", at.x, at.y), kFrame);
      pilot.frames(isFighting() ? 3 : 0.4);
    }
    return wrong;
  }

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
      {"wander", Steps::wander}};
  std::string rest = line;
  const auto found = steps.find(word(rest));
  return found == steps.end() ? "unknown step" : found->second(*this, rest);
}
