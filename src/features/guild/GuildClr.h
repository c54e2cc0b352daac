// The player's legion while its hall is open: what the server said of it last. Its popups read it here and change it
// here; the hall follows. It goes with the hall.
#pragma once
#include "clr.h"
#include "gonghui_fwd.h"

class GuildClr : public Clr {
 public:
  GuildClr();

  const GHQueryResultMessage* legion() const { return legion_.get(); }  // nullptr: the hall is closed
  int id() const;                                                       // 0: none
  void forget() { legion_ = nullptr; }
  Signal<> changed;

  void setLogo(int logo);
  void setNotice(const std::string& notice);
  void signIn(int type, int stamina);

 private:
  void route();
  std::shared_ptr<GHQueryResultMessage> legion_;
  int stamina_ = 0;  // of the check-in that is on its way
};

// Fills a request with the legion it is about, and sends it.
template <class Request> void askLegion(Request request = {}) {
  request.set_ghid(room<GuildClr>().id());
  client().send(request);
}
