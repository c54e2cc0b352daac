// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_BeishiColorUpPanel = "BeishiColorUpPanel";
inline constexpr Key kCCB_BeishiComposePanel = "BeishiComposePanel";
inline constexpr Key kCCB_BeishiQhPanel = "BeishiQhPanel";
inline constexpr Key kCCB_BeishiQhSelectPanel = "BeishiQhSelectPanel";
inline constexpr Key kCCB_ChibangEffectPanel = "ChibangEffectPanel";
inline constexpr Key kCCB_EquipFashionQh = "EquipFashionQh";
inline constexpr Key kCCB_EquipInfoPanel = "EquipInfoPanel";
inline constexpr Key kCCB_EquipShowPanel = "EquipShowPanel";
inline constexpr Key kCCB_PeopleInfoPanel = "PeopleInfoPanel";
inline constexpr Key kCCB_PetColorUpPanel = "PetColorUpPanel";
inline constexpr Key kCCB_SelectequipPanel = "SelectequipPanel";
inline constexpr Key kCCB_SparComposePanel = "SparComposePanel";
inline constexpr Key kCCB_SparItem = "SparItem";
inline constexpr Key kCCB_SparSelectPanel = "SparSelectPanel";
inline constexpr Key kCCB_StoneBeibaoItem = "StoneBeibaoItem";
inline constexpr Key kCCB_StoneComposeSelect = "StoneComposeSelect";
inline constexpr Key kCCB_StoneItem = "StoneItem";
inline constexpr Key kCCB_SuipianDialogPanel = "SuipianDialogPanel";
inline constexpr Key kCCB_ZbsjPanel = "ZbsjPanel";
