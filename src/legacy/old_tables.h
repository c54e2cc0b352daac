// Tables of older versions, which the package no longer has, and the rules on them. What isn't there reads as nothing.
#pragma once
#include "json.h"

namespace legacy {

class OldTables {
 public:
  virtual ~OldTables() = default;
  virtual const Json& table(std::string_view name) const;  // its file is read when it is first asked for
  const Json& row(std::string_view name, const std::string& id) const { return table(name)[id]; }
  std::vector<Json> rows(std::string_view name) const;

  std::string getJunxian(int honour) const;                               // the title that it has earned
  int getFubenMapIdByCapterTask(int chapter, int kind, int index) const;  // 0: there is no such stage
  Json getItemInfoById(int id, int type, bool own = false) const;         // coins have an item for all amounts
  Json getItemInfoByItemId(int id) const;                                 // a thing, with its id as `tid`
  const Json& getBeikeProResByid(int range, int level) const;             // a shell's experience there
  Json getVipGift(std::string_view table, int gift) const;                // the last one of its id
  std::string pingBiZi(std::string text) const;                           // stars in place of banned words

  // The quests that a town's people give.
  const Json& getCurTaskInfoByid(const Json& task) const;
  Json getTaskDetailInfoByTaskInfo(const Json& task) const;                    // with who gives it, and where it leads
  static std::vector<std::string> getChapterInfoByAction(std::string action);  // "MoveToFB(3,12)": 3 and 12
  static std::string_view getZhiYinPanelByAction(std::string_view action);     // the screen where it is done

 private:
  mutable std::map<std::string, Json, std::less<>> read_;
};

}  // namespace legacy
