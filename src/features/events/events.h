// The events that run now, with their tasks: what the server says, set into the table's rows. The page and its panels
// read this one object.
#pragma once
#include "huodong.pb.h"
#include "table.h"

enum EventID {
  kEventCharge = 2000,
  kEventVip = 2002,
  kEventDaily = 2003,
  kEventNews = 2004,
  kEventDig = 2005,
  kEventFish = 2006,
  kEventWeekly = 2008,
  kEventOnce = 2009,
  kEventLevel = 2010,
  kEventFund = 2011,
  kEventGoldBox = 2012,
  kEventFashionBox = 2013
};

struct EventTask {
  Row row;
  std::string key;  // as the server calls it: 2000_3
  int limit = 0;
  int state = 0;  // 0 not reached, 1 to be taken or bought, 2 done
  int done = 0, total = 0;
};

struct FairEvent {
  int id = 0;
  Row row, section;              // of the table; the section is the run that the server has opened
  std::string start, end;        // as they are shown
  std::vector<EventTask> tasks;  // what can be taken first, what is done last
  bool news = false;             // there is something to take
  int next = 0;                  // the first one not reached yet: its limit
};

class Fair {
 public:
  void set(const RechargeAcitvityQueryResultMessage& told);
  const std::vector<FairEvent>& all() const { return events_; }
  const FairEvent* find(int id) const;
  const RechargeAcitvityQueryResultMessage& told() const { return told_; }

  void claims(int event, const std::string& key) { claimed_ = {event, key}; }  // the next answer is for this one
  int claimed();                                                               // it has come; gives the event
  void drew(const WabaoAndFishChoukaResultMessage& drawn);
  void boughtFund(int level);
  // Whether the treasure has been found.
  bool ended(int hunt) const { return hunt == kEventDig ? told_.wabaoishavemain() : told_.fishishavemain(); }
  int freeDraws(int hunt) const { return hunt == kEventDig ? told_.wabaofreecount() : told_.fishfreecount(); }

 private:
  void arrange(FairEvent& event);
  RechargeAcitvityQueryResultMessage told_;
  std::vector<FairEvent> events_;  // in the order of their tabs
  std::pair<int, std::string> claimed_;
};

// What an event says about its time; "": it isn't shown.
struct EventTime {
  std::string text;
  bool over = false;
};
EventTime eventTime(int64_t now, std::string_view start, std::string_view end);
// The same for an event of a server's first days, which ends on this day after the opening.
EventTime openingTime(int64_t now, int64_t opened, int day);
// Which day of the daily recharge it is, counted from the event's first; 1 without one.
int rechargeDay(int64_t now, std::string_view start);
