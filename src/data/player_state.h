// What the player has and does, as the server told it.
#pragma once
#include "bag.h"
#include "model_value.h"

struct DrawCardData {
  int64_t daojuCDTime = 0, diamondCDTime = 0;  // milliseconds to the next free draws, at `nowTime`
  int remainCount = 0;                         // draws to the guaranteed card
  int64_t nowTime = 0;
};

class PlayerState {
 public:
  PlayerState();
  const std::shared_ptr<RoleBaseInfo>& roleBaseInfo() const { return role_; }  // empty before the first player load
  const std::string& playerName() const;
  void setPlayerName(const std::string& name);
  const std::string& playerUID() const;
  int level() const;
  int vip() const;
  int diamond() const;
  int64_t gold() const;
  int prayCoin() const;
  int tili() const;

  MODEL_LIST(CardBag, cardBagData, setCardBagData)
  MODEL_LIST(Bag<OneCardSuipianItem>, cardDebrisData, setCardDebrisData)
  MODEL_LIST(Bag<EquipItem>, beibaoData, setBeibaoData)
  MODEL_LIST(Bag<EquipSuipian>, suipianData, setSuipianData)
  MODEL_LIST(Bag<ItemInfo>, baoguoData, setBaoguoData)

  // The player may have more or less by now than the server has told: pages ask anew, and nothing is free until it says
  // so.
  void doubt() {
    cardBagData_.loaded = cardDebrisData_.loaded = false;
    beibaoData_.loaded = suipianData_.loaded = baoguoData_.loaded = false;
    drawCardData.reset();
  }

  // The cards as they were before a reward, to tell the new ones.
  const Records<OneCardItem>& oldCardBagData() const { return oldCards_; }
  void setOldCardBagData(const Records<OneCardItem>& cards) {
    if (!cards.empty()) oldCards_ = cards;
  }

  // Stages.
  using FBMaps = std::map<int, std::shared_ptr<FBMapInfo>>;
  MODEL_LIST(FBMaps, fbMapInfo, setFbMapInfo)
  int mapID = 0;  // the map and the stage to open next; 0: none
  int mapFbID = 0;
  std::shared_ptr<FBItem> hideFbInfo;  // a hidden stage that has just appeared
  bool isShowHeishi = false;           // offer the black market

  int food = 0;  // grain: the war map keeps it for the other war pages
  std::optional<DrawCardData> drawCardData;
  std::shared_ptr<JulebuShowResultMessage> heroClubData;

  // Red dots: of a module (1: shown, 0: the server hasn't said), and of cards, by their UID.
  const std::map<int, int>& redModules() const { return red_; }
  int redModule(int module) const { return red_.contains(module) ? red_.at(module) : 0; }
  void setRedModule(int module, int flag) { red_[module] = flag; }
  using CardRed = std::map<std::string, int, std::less<>>;
  MODEL_LIST(CardRed, cardRedData, setCardRedData)

  MODEL_LIST(std::deque<std::string>, notifications, setNotifications)  // waiting for the banner
  bool shangzhenSoundFlag = false;                                      // the tutorial's voices are over
  int gameSpeed = 0;                                                    // of fights; 0: not chosen yet

 protected:
  std::shared_ptr<RoleBaseInfo> role_;
  std::shared_ptr<GuideStateResultMessage> guide_;

 private:
  Records<OneCardItem> oldCards_;
  std::map<int, int> red_;
};
