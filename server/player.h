// One role as the server keeps it.
#pragma once
#include "account_fwd.h"
#include "messages.h"
#include "state.pb.h"

namespace practice {

class World;

class Player;

// Thrown by an answer that says no; the player reads why. `then` tells the client what it has taken for granted.
struct Refused : std::runtime_error {
  explicit Refused(const std::string& why, std::function<void(Player&)> then = {})
      : std::runtime_error(why), then(std::move(then)) {}
  std::function<void(Player&)> then;
};

std::tm localTime(int64_t seconds);                   // as the machine's clock on the wall shows it
int dayOf(int64_t seconds);                           // its date, as a number: the next day has the next one
inline int weekOf(int day) { return (day + 3) / 7; }  // day 0 was a Thursday
int letters(const std::string& text);                 // as people count them

// Numbers that several rooms share; these are also their names in the state file.
namespace saved {
inline constexpr auto rolls = "rolls", arenaCoins = "arena coins", blackMarket = "black market",
                      blackMarketStays = "black market stays", monthCardDays = "month card days",
                      prayRebate = "pray rebate", warAllies = "war allies";
}  // namespace saved

// A message is state and answer in one: `of<ShopQueryResultMessage>()` is the player's own copy, to read and to change,
// and what the query gets. It begins as answers/*.json say.
class Player {
 public:
  Player(World& world, int server) : world(world), server(server) {}
  Player(const Player&) = delete;

  template <class M> M& of(const std::string& key = "") { return static_cast<M&>(keep(M::default_instance(), key)); }
  bool read(Message& into, const std::string& key = "") const;  // the same without keeping a copy; false: there is none
  // Counts, marks, whatever is no message.
  int64_t& number(const std::string& name);
  int64_t& daily(const std::string& name) { return number("daily " + name); }    // 0 again every morning
  int64_t& weekly(const std::string& name) { return number("weekly " + name); }  // 0 again every Monday
  void forget(const std::string& beginning);  // all numbers and fight reports whose names begin so
  const google::protobuf::Map<std::string, int64_t>& numbers() const { return role_.numbers(); }
  std::string newUid() { return std::to_string(++number("lastUid")); }
  int roll(int sides);  // 0 to below `sides`; the same script draws the same

  int64_t now() const;  // seconds; pilots move this clock
  // Of what happens: a countdown may have ended while nobody was here.
  int64_t moment() const { return due ? due : now(); }
  int today() const { return dayOf(now()); }
  int week() const { return weekOf(today()); }

  // The name goes to all copies by which others know him, too: of his troops, his convoys, his matches.
  void rename(const std::string& name);

  RoleBaseInfo& role();  // what changes in it reaches the client by itself, after the answer
  bool exists();         // false until a hero and a name are chosen

  void push(const Message& message);  // follows the answer
  std::vector<std::unique_ptr<Message>> takePushes() { return std::exchange(pushes_, {}); }

  // What `act` does to the player happens as a whole: if it throws, nothing of it has happened.
  void wholly(const std::function<void()>& act);

  void load(const Role& from);
  void store(Role& into) const;

  World& world;
  const int server;
  int64_t due = 0;     // when the countdown ended whose end is being made good; 0: none
  int64_t nights = 0;  // since he was last here, while a day begins

 private:
  // What the player had, of all that is touched while something happens as a whole.
  struct Before {
    size_t pushes;
    std::map<std::string, int64_t> numbers;
    std::map<std::string, std::unique_ptr<Message>> messages;  // nullptr: there was none
  };
  Message& keep(const Message& kind, const std::string& key);
  Role role_;  // its numbers; the messages live here:
  std::map<std::string, std::unique_ptr<Message>> messages_;
  std::vector<std::unique_ptr<Message>> pushes_;
  std::optional<Before> before_;
};

}  // namespace practice
