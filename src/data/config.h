// The tables of config/, found by their files' names: config().table("buyBoss")[times].num("needDiamond").
#pragma once
#include "service.h"
#include "table.h"

class Config : public Service<Config> {
 public:
  // Parsed at its first use and kept; a missing or broken file is named once and reads as empty. Whoever sorts or
  // edits takes a copy: std::vector<Row>.
  Row table(std::string_view file) const;

  // Tables that several rooms read. One that a single room reads needs no line here, where every file would be compiled
  // for it.
  Row arenaJunxian() const { return table("arenaJunxian"); }
  Row buyTiliCoinLimit() const { return table("buyTiliCoinLimit"); }
  Row captainConfig() const { return table("captainConfig"); }
  Row cardComposeFenjie() const { return table("cardSuipianFenjie"); }
  Row cardinfo() const { return table("cardInfo"); }
  Row cardInitRatio() const { return table("cardInitRatio"); }
  Row cardStageUpConfig() const { return table("cardStageUpConfig"); }
  Row cardSuipian() const { return table("cardSuipian"); }
  Row choukaLimitConfig() const { return table("choukaLimitConfig"); }
  Row clientSystemConfig() const { return table("clientSystemConfig"); }
  Row equipConfig() const { return table("equipConfig"); }
  Row equipJibanConfig() const { return table("equipJibanConfig"); }
  Row equipLevelUpConfig() const { return table("equipLevelUpConfig"); }
  Row equipShizhuangConfig() const { return table("equipShizhuangConfig"); }
  Row equipSuipianConfig() const { return table("equipSuipianConfig"); }
  Row equipTaozhuangConfig() const { return table("equipTaozhuangConfig"); }
  Row exploreConfig() const { return table("exploreConfig"); }
  Row exploreMapInfo() const { return table("exploreMapInfo"); }
  Row fbInfo() const { return table("fbInfo"); }
  Row fbMapInfo() const { return table("fbMapInfo"); }
  Row fbTalkInfo() const { return table("fbTalkInfo"); }
  Row getMoneyInfo() const { return table("jingqianItem"); }
  Row GHfbInfo() const { return table("GHfbInfo"); }
  Row GHFbMapInfo() const { return table("GHFbMapInfo"); }
  Row playerLevelUp() const { return table("playerLevelUp"); }
  Row prayConfig() const { return table("prayConfig"); }
  Row rechargeActivityConfig() const { return table("rechargeActivityConfig"); }
  Row repairBox() const { return table("repairBox"); }
  Row shengjiConfig() const { return table("cardShengjiConfig"); }
  Row soldierTypeConfig() const { return table("soldierTypeConfig"); }
  Row stoneComposeConfig() const { return table("stoneComposeConfig"); }
  Row sysOpen() const { return table("sysOpen"); }
  Row sysUsage() const { return table("sysUsage"); }
  Row talentInfo() const { return table("cardTalentConfig"); }
  Row wupingConfig() const { return table("wupingConfig"); }

  // The fashion forms of a card, and the row of a form (its `cardId` is the card).
  const std::vector<int>& equipShizhuangCheckConfig(int cardId) const;
  Row equipShizhuangReverseConfig(int formId) const;

  std::vector<std::string> unknownFields() const;  // asked for, but in no row of their table: spelling mistakes

  // Shows a short text to the player; the UI fills it in.
  std::function<void(const std::string& text)> notice = [](const std::string&) {};

 private:
  struct Fashion {
    std::unordered_map<int, std::vector<int>> forms;
    std::unordered_map<int, Row> rows;
  };
  const Fashion& fashion() const;

  mutable std::map<std::string, std::unique_ptr<TableFile>, std::less<>> tables_;
  mutable std::optional<Fashion> fashion_;
};
inline Config& config() { return Config::get(); }
