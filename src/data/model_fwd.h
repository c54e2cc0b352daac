// The messages that the model keeps. Nearly every file includes it, so it names only these: a new message then costs
// those who use its module. Others are declared in MODULE_fwd.h.
#pragma once

#define X(module, type)          \
  namespace netmessage::module { \
  class type;                    \
  }                              \
  using netmessage::module::type;
X(account_pb, RoleBaseInfo)
X(arena_pb, ArenaFightOverResultMessage)
X(equip_pb, EquipItem)
X(equip_pb, EquipSuipian)
X(explore_pb, ExploreStartFightResultMessage)
X(explore_pb, WorldBossFightResultMessage)
X(fb_pb, FBItem)
X(fb_pb, FBMapInfo)
X(fight_pb, FightRecordResult)
X(ghfb_pb, GHFbStartFightResultMessage)
X(gonghui_pb, GHQieCuoResultMessage)
X(guide_pb, GuideStateResultMessage)
X(huodong_pb, JulebuShowResultMessage)
X(item_pb, ItemInfo)
X(rob_pb, RobFightResultMessage)
X(tower_pb, BossFightResultMessage)
X(tower_pb, TowerFightResultMessage)
X(zhenrong_pb, OneCardItem)
X(zhenrong_pb, OneCardSuipianItem)
#undef X
