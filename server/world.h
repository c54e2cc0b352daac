// Everything the game's side of the server knows: the tables, the messages a new player finds, and all players.
#pragma once
#include "captains.h"
#include "player.h"
#include "practice.h"
#include "tables.h"

namespace practice {

std::string keyOf(const Message& message, const std::string& key);  // "CLASS" or "CLASS KEY"

class World {
 public:
  explicit World(const PracticeOptions& options);

  // Fills a message with what answers/*.json hold under "CLASS KEY", else under "CLASS". False: nothing under that very
  // name.
  bool fill(Message& message, const std::string& key = "") const;
  std::unique_ptr<Message> make(const std::string& className) const;  // empty; nullptr for an unknown one
  Player& player(const std::string& account, int server);
  bool nameTaken(const std::string& name, const Player& by);
  std::string newUid() const;  // for a new captain

  void load(const State& from);
  void store(State& into) const;

  const std::vector<Captain>& captains(int64_t power = 0);  // by rank, beside a player's crew of this power
  void warn(const std::string& fault) {                     // each once
    if (warned_.insert(fault).second) warn_(fault);
  }
  void failed(const std::string& what, const std::exception& why);  // warns, and names the functions that led there

  Tables tables;
  const Prices prices;
  const bool strict;
  int64_t clockShift = 0;                                  // so many seconds pilots have moved the clock on
  std::map<std::string, std::unique_ptr<Player>> players;  // by ACCOUNT@SERVER

 private:
  std::function<void(const std::string&)> warn_;
  std::set<std::string> warned_;
  std::map<int64_t, std::vector<Captain>> captains_;
  std::map<std::string, std::unique_ptr<Message>> kinds_, start_;
};

}  // namespace practice
