// The model of the login and the player. It keeps what the server and the screens hand over and announces changes; it
// names no screen.
#pragma once
#include "login_state.h"
#include "player_state.h"
#include "service.h"
#include "signal.h"

class DataCenter : public Service<DataCenter>, public LoginState, public PlayerState {
 public:
  // Call this when the server has accepted a login. Another account or server starts with an empty model; a
  // reconnection keeps everything.
  void loggedIn();
  // The record of a new player has come, and the model holds nothing of the last one. Each room now drops what it keeps
  // of him, and asks for what it needs from the start.
  Signal<> playerChanged;
  // The player is back at the start screen, or another one logs in. His open questions and orders end.
  Signal<> playerLeft;

  void setRoleBaseInfo(const RoleBaseInfo& role);
  void changeRole(const std::function<void(RoleBaseInfo&)>& change);
  Signal<const RoleBaseInfo&> roleChanged;

  // The state of each module of the tutorial.
  const std::shared_ptr<GuideStateResultMessage>& guideData() const { return guide_; }  // empty before the first
  void setGuideData(std::shared_ptr<GuideStateResultMessage> guide);
  Signal<const GuideStateResultMessage&> guideChanged;

  // For the open screens that show cards. The room that changed the bag says so, once it is done.
  Signal<const CardBag&> cardBagChanged;
  Signal<> cardSuipianChanged, equipBagChanged, suipianBagChanged, itemBagChanged;  // the other bags
  Signal<const Records<OneCardItem>&> newHeroes;  // those that the player hasn't looked at (hero_show.h)
  Signal<> redChanged;                            // the red dots' state: who has set it says so, once it is done

  // Kept on the device.
  bool autoLoginFlag(bool fresh = false) const;  // `fresh`: before anybody has logged in
  void setAutoLoginFlag(bool on);
  double getEnterBackgroundTime() const;  // seconds since the epoch
  void setEnterBackgroundTime(double seconds);

  // True if the channel's software needn't be told: it hears of a new role once on this device, later of each change.
  bool isSameRoleData(const std::string& roleId, const std::string& roleName, int level, const std::string& zoneId,
                      const std::string& zoneName);

 private:
  std::optional<std::pair<std::string, int>> session_;
  bool expectsPlayer_ = true;  // whose record hasn't come yet
  std::optional<std::tuple<std::string, std::string, int, std::string, std::string>> reported_;
};
inline DataCenter& dataCenter() { return DataCenter::get(); }

// What analytics call the aggregator's sub-channel of this build.
std::string_view quickChannel();
