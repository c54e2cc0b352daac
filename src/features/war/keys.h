// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

// As inline constants these keys are one object shared by all files that include the header.
inline constexpr Key kCCB_ChoiceCountryPanel = "ChoiceCountryPanel";
inline constexpr Key kCCB_ChoiceFormationPanel = "ChoiceFormationPanel";
inline constexpr Key kCCB_ChoiceSoliderPanel = "ChoiceSoliderPanel";
inline constexpr Key kCCB_CityItem = "CityItem";
inline constexpr Key kCCB_CountrySignInPanel = "CountrySignInPanel";
inline constexpr Key kCCB_DefenseAndAttackPanel = "DefenseAndAttackPanel";
// samples.cpp passes this key and kCCB_ProduceSoldierItem by reference as template arguments, so
// both must stay variables at namespace scope.
inline constexpr Key kCCB_FormationItem = "FormationItem";
inline constexpr Key kCCB_GuozhanFormationPanel = "GuozhanFormationPanel";
inline constexpr Key kCCB_GuozhanGuidePanel = "GuozhanGuidePanel";
inline constexpr Key kCCB_GuozhanLineupPanel = "GuozhanLineupPanel";
inline constexpr Key kCCB_GuozhanMapItem = "GuozhanMapItem";
inline constexpr Key kCCB_GuozhanRankingPanel = "GuozhanRankingPanel";
inline constexpr Key kCCB_GuozhanZhanbaoPanel = "GuozhanZhanbaoPanel";
inline constexpr Key kCCB_HallItem = "HallItem";
inline constexpr Key kCCB_MainCityItem = "MainCityItem";
inline constexpr Key kCCB_ProduceSoldierItem = "ProduceSoldierItem";
inline constexpr Key kCCB_TechItem = "TechItem";
// The interface in TechLevelUpPanel.h takes this key and the popup's class takes it over from
// there, so callers can open the popup without knowing that class.
inline constexpr Key kCCB_TechLevelUpPanel = "TechLevelUpPanel";
