// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_ActivityDescPanel = "ActivityDescPanel";
inline constexpr Key kCCB_ActivityRemarkPanel = "ActivityRemarkPanel";
inline constexpr Key kCCB_AwardItemPreviewPanel = "AwardItemPreviewPanel";
inline constexpr Key kCCB_DrawSevenDayPanel = "DrawSevenDayPanel";
inline constexpr Key kCCB_GetSignInRewardPanel = "GetSignInRewardPanel";
inline constexpr Key kCCB_GoldBoxBuyPanel = "GoldBoxBuyPanel";
inline constexpr Key kCCB_GoldBoxShowPanel = "GoldBoxShowPanel";
inline constexpr Key kCCB_HeroClubAwardPanel = "HeroClubAwardPanel";
inline constexpr Key kCCB_HeroClubItem = "HeroClubItem";
inline constexpr Key kCCB_OnlineAwardPanel = "OnlineAwardPanel";
inline constexpr Key kCCB_RechargeActivityItem = "RechargeActivityItem";
inline constexpr Key kCCB_SeeSignInRewardPanel = "SeeSignInRewardPanel";
inline constexpr Key kCCB_SevenDayItem = "SevenDayItem";
inline constexpr Key kCCB_SignInPanel = "SignInPanel";
inline constexpr Key kCCB_SpringActivityChildPanel = "SpringActivityChildPanel";
inline constexpr Key kCCB_SpringActivityPanel = "SpringActivityPanel";
inline constexpr Key kCCB_WabaoAndFishAwardPanel = "WabaoAndFishAwardPanel";
