// The player's guild while its hall is open: what the server said of it last. Its popups read it here and change it
// here; the hall follows. It goes with the hall.
#pragma once
#include "clr.h"
#include "gonghui_fwd.h"

class GuildClr : public Clr {
 public:
  GuildClr();

  const GHQueryResultMessage* guild() const { return guild_.get(); }  // nullptr: the hall is closed
  int id() const;                                                     // 0: none
  void forget() { guild_ = nullptr; }
  Signal<> changed;

  void setLogo(int logo);
  void setNotice(const std::string& notice);
  void signIn(int type, int stamina);

 private:
  void route();
  template <class Request, class Change> void show(const Request& request, Change change);
  std::shared_ptr<GHQueryResultMessage> guild_;
};

// A request with the guild it is about: client().send(toGuild<GHDismissRequestMessage>()).
template <class Request> Request toGuild(Request request = {}) {
  request.set_ghid(room<GuildClr>().id());
  return request;
}
