/*
 * Reads JSON tables by their older names and answers questions about ranks, items, gifts, banned
 * words and quests. Lookups go through table(), which maps the name to a file and caches the
 * result, so a subclass that overrides it changes the source for them all. The quest functions
 * build on each other: the quest's row is found by type, then joined with its giver and with the
 * place or screen that its action text names.
 */
#include "old_tables.h"

#include "files.h"
#include "log.h"
#include "npc_tasks.h"
#include "pattern.h"
#include "split.h"

namespace legacy {
namespace {

using Words = std::pair<std::string_view, std::string_view>;

// Those whose file has another name.
constexpr Words kFiles[] = {{"beikeComposeRes", "soulcompose"},
                            {"beikeProRes", "soulpro"},
                            {"beikeRes", "soulinfo"},
                            {"branchTaskInfo", "branchTask"},
                            {"dupRes", "battle"},
                            {"earnmoneyTreeCDRes", "earnmoneyTreeCD"},
                            {"earnmoneyTreeRes", "earnmoneyTree"},
                            {"earnmoneyTreeVipRes", "earnmoneyTreeVip"},
                            {"earnTreasureBowlRes", "earnTreasureBowl"},
                            {"earnTreasureBowlVipRes", "earnTreasureBowlVip"},
                            {"freshhuodongguide", "FreshHuodongGuide"},
                            {"getFreshGuideTipData", "FreshFailGuide"},
                            {"getLianXuLogin", "lianxuDenglu"},
                            {"getShengJiJiangLi", "shengjiJiangli"},
                            {"hongJiu", "hongjiuInfo"},
                            {"juanzhouRes", "baoshibuild"},
                            {"juqingduihuaInfo", "storyDialog"},
                            {"jyTaskInfo", "jyTask"},
                            {"keyinYuanBaoBuyInfo", "keyinYuanbaoBuyInfo"},
                            {"mainTaskInfo", "mainTask"},
                            {"mapRes", "mapresource"},
                            {"mwTaskInfo", "mwTask"},
                            {"npcRes", "npcface"},
                            {"pingbiZi", "banNames"},
                            {"shouChong", "shouchongConfig"},
                            {"skillFashe", "clientSkillFasheConfig"},
                            {"stoneRes", "baoshi"},
                            {"vipGiftInfo", "vipGift"},
                            {"vipHuodongInfo", "vipHuodong"},
                            {"vipRichangInfo", "vipDailySalaryGift"},
                            {"zhiyinTaskConfig", "zhiyinTask"}};

// Where the newer screens have what an older quest asks for.
constexpr Words kPanels[] = {{"UpgradeSkill()", "KapaiBeibaoItem"},
                             {"UpgradeEquip()", "BeibaoItem"},
                             {"AddFriend()", "FriendItem"},
                             {"GetPractiseExp()", "ExploreListItem"},
                             {"AccomplishVs()", "PvpItem"},
                             {"OpenGoldMine()", "DragonMineItem"},
                             {"InviteSirdar()", "DrawCardItem"},
                             {"AccomplishDailyTask()", "TaskItem"},
                             {"BuyPrestige()", "Shop"},
                             {"WakeWarsoul()", "CaptainAwakenItem"},
                             {"ComposeTreasure()", "StoneBeibaoItem"}};

// Returns the first match, or `otherwise` as it was passed in, so that view lives only as long as
// the caller's text.
std::string_view find(std::span<const Words> words, std::string_view word, std::string_view otherwise) {
  const auto at = std::ranges::find(words, word, &Words::first);
  return at == words.end() ? otherwise : at->second;
}

// A banned piece becomes three stars whatever its length, so the text may grow or shrink.
constexpr std::string_view kStars = "***";

}  // namespace

// "beikeRes" is read from config/soulinfo.json, while a name without an entry, such as "shop", is
// its own file name. A file that is missing or can't be parsed is stored as an empty Json and not
// tried again. References stay valid when more tables are read, since a std::map doesn't move its
// entries.
const Json& OldTables::table(std::string_view name) const {
  const auto at = read_.find(name);
  if (at != read_.end()) return at->second;
  const auto text = files().read(fmt::format("config/{}.json", find(kFiles, name, name)));
  return read_[std::string(name)] = Json::parse(text.value_or("")).value_or(Json());
}

// Takes tables written as a list as well as those keyed by id. The rows are copies, and the keys
// are lost.
std::vector<Json> OldTables::rows(std::string_view name) const {
  const Json& all = table(name);
  auto list = all.items();
  for (auto& [id, row] : all.fields()) list.push_back(row);
  return list;
}

// Relies on ranks that start at 0 without a gap and need ever more honour, as it stops at the
// first that is missing or too high. If ranks 0, 1 and 2 need 0, 100 and 500, an honour of 120
// earns the title of rank 1. Below the first rank the title is empty.
std::string OldTables::getJunxian(int honour) const {
  std::string title;
  for (int rank = 0; rank <= 100; ++rank) {
    const Json& grade = row("honourGrade", std::to_string(rank));
    if (grade.isNull() || grade["honour"].num() > honour) break;
    title = grade["title"].text();
  }
  return title;
}

int OldTables::getFubenMapIdByCapterTask(int chapter, int kind, int index) const {
  for (auto& stage : rows("battle"))
    if (stage["chapter_id"].num() == chapter && stage["map_type"].num() == kind && stage["index"].num() == index)
      return stage["map_id"].whole();
  warnOnce("config:getFubenMapIdByCapterTask 未获取到相应的关卡信息");
  return 0;
}

Json OldTables::getItemInfoById(int id, int type, bool own) const {
  static const std::map<int, int> coins{{1, 11111000}, {3, 11111001}, {7, 11111002},
                                        {6, 11111003}, {8, 11111004}, {11, 11111005}};
  // For a coin type the id passed in is replaced: type 3 reads item 11111001 whatever `id` says.
  // `own` switches this off.
  if (const auto coin = coins.find(type); !own && coin != coins.end()) id = coin->second;
  const Json& item = row("shop", std::to_string(id));
  if (item.isNull()) print("获取item信息出错 itemType:{} {}", type, id);
  return item;
}

// An unknown id still gives an object, holding nothing but `tid`, so a caller can't tell by
// isNull() that the item is missing.
Json OldTables::getItemInfoByItemId(int id) const {
  Json item = row("item", std::to_string(id));
  return (item.isObject() ? item : Json::object()).set("tid", id);
}

const Json& OldTables::getBeikeProResByid(int range, int level) const {
  // Range 2 and level 15 make the key "215". Levels must stay below 100, or they would run into
  // the next range.
  return row("beikeProRes", std::to_string(range * 100 + level))["soulInitExp"];
}

Json OldTables::getVipGift(std::string_view table, int gift) const {
  Json last;
  // Goes on after a match, so that a later row replaces an earlier one. Without a match the result
  // is an empty Json.
  for (auto& row : rows(table))
    if (row["giftID"].num() == gift) last = row;
  return last;
}

// The longest piece that a word fits, from the left.
std::string OldTables::pingBiZi(std::string text) const {
  // The words are patterns, applied in turn to the text that the earlier ones have left. For "a+"
  // and "xaab" nothing fits at x; one place on, "aab" is too long and "aa" fits, which gives
  // "x***b". The rest, "b", no longer contains the word, and the loop ends.
  for (auto& [word, row] : table("pingbiZi").fields())
    for (size_t at = 0; at < text.size() && containsPattern(std::string_view(text).substr(at), word);) {
      size_t length = text.size() - at;
      while (length && !containsPattern(std::string_view(text).substr(at, length), "^" + word + "$")) --length;
      if (length) text.replace(at, length, kStars);
      // Going past the stars keeps a pattern that fits stars from replacing them forever. Where no
      // piece fits, the search moves on by one byte.
      at += length ? kStars.size() : 1;
    }
  return text;
}

const Json& OldTables::getCurTaskInfoByid(const Json& task) const {
  static constexpr std::string_view tables[] = {"mainTaskInfo",    "branchTaskInfo", "jyTaskInfo", "mwTaskInfo", "",
                                                "zhiyinTaskConfig"};
  // Types count from 1, so type 4 reads "mwTaskInfo". Type 5 and numbers out of range have no
  // table name.
  const int type = task["type"].whole();
  return row(type >= 1 && type <= int(std::size(tables)) ? tables[type - 1] : "", task["taskId"].text());
}

Json OldTables::getTaskDetailInfoByTaskInfo(const Json& task) const {
  // A copy, so that the fields set below don't end up in the cached table.
  Json all = getCurTaskInfoByid(task);
  if (!all.isObject()) return {};
  for (auto* field : {"state", "taskId", "type", "taskData"}) all.set(field, task[field]);
  // A completed quest shows the person under `DNPCId`, any other state the one under `pNPCId`. The
  // fields copied from that person replace those of the same name in the quest.
  const bool done = task["state"].whole() == TaskData::kCompleted;
  const Json& npc = row("npc", all[done ? "DNPCId" : "pNPCId"].text());
  for (auto* field : {"npc_id", "name", "resourse_name", "function_id", "function_name", "default_speak"})
    all.set(field, npc[field]);

  const int type = task["type"].whole();
  const auto action = all["action"].text();
  if (type == 6) return all.set("taskType", 3).set("showPanelName", getZhiYinPanelByAction(action));
  const auto way = getChapterInfoByAction(action);
  // For type 1, "MoveToNPC(3,12)" has two parts and gives chapterId 3, toNpcId 12 and taskType 1.
  // Three parts give chapterId, numId and fbNpcId with taskType 2. Types above 2 use two parts at
  // most, and parts beyond the limit are ignored.
  const bool talks = type <= 2 && way.size() == 2;
  const char* names[] = {"chapterId", talks ? "toNpcId" : "numId", "fbNpcId"};
  for (size_t i = 0; i < std::min<size_t>(way.size(), type <= 2 ? 3 : 2); ++i) all.set(names[i], way[i]);
  return all.set("taskType", talks ? 1 : 2);
}

std::vector<std::string> OldTables::getChapterInfoByAction(std::string action) {
  // Each word is erased wherever it occurs, so "MoveToHardFB(2,5)" leaves "2,5". The parts are
  // returned as text, not as numbers.
  for (std::string_view word : {"MoveToFB", "MoveToNPC", "MoveToHardFB", "MoveToDevilFB", "NeedMoveFB", "(", ")"})
    for (size_t at; (at = action.find(word)) != action.npos;) action.erase(at, word.size());
  return split(action, ',');
}

// The action must match whole, brackets included: "AddFriend()" gives "FriendItem", and anything
// unknown an empty name.
std::string_view OldTables::getZhiYinPanelByAction(std::string_view action) { return find(kPanels, action, ""); }

}  // namespace legacy
