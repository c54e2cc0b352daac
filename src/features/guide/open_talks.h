// The talks that introduce a system when the player first opens it. Where it is but a part of a screen, the screen says
// so:
//   gameUI().partOpened("Shop_Open_Talk");
#pragma once
#include "chat/keys.h"
#include "events/keys.h"
#include "fight_keys.h"
#include "guild/keys.h"
#include "heroes/keys.h"
#include "mail/keys.h"
#include "raise/keys.h"
#include "ui_keys.h"
#include "war/keys.h"

struct OpenTalk {
  Key key;          // of the screen, or of a talk that a screen starts itself
  int moduleIndex;  // of the tutorial's modules: which talks have been shown
  int sysOpenID;    // the row of sysOpen that names the talk
};
inline constexpr OpenTalk talkArgs[] = {
    {kCCB_PvpItem, 10, 1},
    {kCCB_ProtectPrincessPanel, 11, 2},
    {kCCB_NoHaveGonghuiItem, 12, 4},
    {kCCB_HaveGonghuiItem, 12, 4},
    {kCCB_RobItem, 13, 5},
    {kCCB_ChatPanel, 14, 6},
    {kCCB_TaskItem, 16, 10},
    {kCCB_MailPanel, 17, 11},
    {kCCB_SignInPanel, 18, 12},
    {"Black_Shop_Open_Talk", 20, 19},
    {"Shop_Open_Talk", 21, 20},
    {"Explore1_Open_Talk", 22, 21},
    {"Explore2_Open_Talk", 23, 22},
    {"Explore3_Open_Talk", 24, 23},
    {kCCB_CaptainAwakenItem, 25, 24},
    {kCCB_GhFubenItem, 26, 108},
    {"Explore4_Open_Talk", 27, 26},
    {kCCB_HeroShowPanel, 28, 103},
    {kCCB_StrategyPanel, 29, 104},
    {kCCB_DrawCardItem, 30, 106},
    {kCCB_HeroClubItem, 31, 107},
    {kCCB_ChoiceCountryPanel, 32, 109},
    {kCCB_GuozhanMapItem, 33, 110},
    {kCCB_ProduceSoldierItem, 34, 111},
    {kCCB_FormationItem, 35, 112},
    {kCCB_TechItem, 36, 113},
};
