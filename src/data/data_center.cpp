#include "data_center.h"

#include "account.pb.h"
#include "channel.h"
#include "guide.pb.h"
#include "local_storage.h"

PlayerState::PlayerState()
    : role_(std::make_shared<RoleBaseInfo>()), guide_(std::make_shared<GuideStateResultMessage>()) {}

const std::string& PlayerState::playerName() const { return role_->playername(); }
void PlayerState::setPlayerName(const std::string& name) { role_->set_playername(name); }
const std::string& PlayerState::playerUID() const { return role_->playeruid(); }
int PlayerState::level() const { return role_->level(); }
int PlayerState::vip() const { return role_->vip(); }
int PlayerState::diamond() const { return role_->diamond(); }
int64_t PlayerState::gold() const { return role_->coin(); }
int PlayerState::prayCoin() const { return role_->praycoin(); }
int PlayerState::tili() const { return role_->tili(); }

void DataCenter::loggedIn() {
  const std::pair session(account, id);
  if (session_ && *session_ != session) {
    playerLeft();
    static_cast<PlayerState&>(*this) = {};
    chargeStr.clear();
    billno.clear();
    expectsPlayer_ = true;
  }
  session_ = session;
}

void DataCenter::setRoleBaseInfo(const RoleBaseInfo& role) {
  role_ = std::make_shared<RoleBaseInfo>(role);
  if (std::exchange(expectsPlayer_, false)) playerChanged();
  roleChanged(*role_);
}

void DataCenter::changeRole(const std::function<void(RoleBaseInfo&)>& change) {
  RoleBaseInfo role = *role_;
  change(role);
  setRoleBaseInfo(role);
}

void DataCenter::setGuideData(std::shared_ptr<GuideStateResultMessage> guide) {
  guide_ = std::move(guide);
  guideChanged(*guide_);
}

bool DataCenter::autoLoginFlag(bool fresh) const { return localStorage().getIntForKey("autoLoginflag", fresh) == 1; }

void DataCenter::setAutoLoginFlag(bool on) {
  localStorage().setIntForKey("autoLoginflag", on);
  localStorage().flush();
}

double DataCenter::getEnterBackgroundTime() const { return localStorage().getFloatForKey(kBackgroundTime); }
void DataCenter::setEnterBackgroundTime(double seconds) { localStorage().setFloatForKey(kBackgroundTime, seconds); }

bool DataCenter::isSameRoleData(const std::string& roleId, const std::string& roleName, int level,
                                const std::string& zoneId, const std::string& zoneName) {
  if (level == 1) {
    const std::string key = roleId + "isHaveCreateRole";
    if (localStorage().getIntForKey(key) != 0) return true;
    localStorage().setIntForKey(key, 1);
    localStorage().flush();
    return false;
  }
  const std::tuple role(roleId, roleName, level, zoneId, zoneName);
  const bool same = reported_ == role;
  reported_ = role;
  return same;
}

std::string_view quickChannel() { return subChannelOf(build().quickChannelID).label; }
