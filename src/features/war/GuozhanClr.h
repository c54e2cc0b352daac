// The country war behind its pages: what the server last told of countries and cities, and which answer opens which
// page. The pages lie on the map and live no longer than it; an answer that comes when the player has left it opens
// nothing.
#pragma once
#include "clr.h"
#include "guozhan_fwd.h"
#include "key.h"
#include "signal.h"

inline constexpr int kWild = 1111;  // the country of a city that has none

enum CityState { kPeace = 1, kLit, kFight, kProtected };

class GuozhanClr : public Clr {
 public:
  struct City {
    int country = kWild;  // whose it is now
    int state = kPeace;
    bool burns() const { return state == kLit || state == kFight; }
  };
  GuozhanClr();

  const GuozhanQueryResultMessage& war() const { return *war_; }  // empty before the first one
  int myCountry() const;
  bool isCreator() const;  // leads his guild
  City city(int id) const;
  bool isMine(int city) const { return this->city(city).country == myCountry(); }
  bool isNews() const { return isNews_; }  // `war` came unasked, because a city has changed hands
  // Whether the player can see the city: it is his country's, or next to one that is.
  bool isSeen(int city) const { return seen_.contains(city); }
  std::vector<int> neighbours(int city) const;
  Signal<int> cityChanged;  // its neighbours may be seen now, or no longer

  void visit(int city);  // a tap on its castle
  void query(int country, int city, bool reports);
  void signIn(int type, int food);  // the day's, in the country's hall, and what it brings

 private:
  void takeWar(std::shared_ptr<GuozhanQueryResultMessage> war);
  void takeCity(int id, int country, int state);
  void lookAround();
  void openOnMap(Key page);

  std::shared_ptr<GuozhanQueryResultMessage> war_;
  std::map<int, City> cities_;
  std::set<int> seen_;
  bool isNews_ = false;
};
