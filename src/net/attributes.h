// What gear, talents and bonuses raise. Tables and messages name it by its number: 11 is the attack.
#pragma once
#include <string_view>

struct Attribute {
  std::string_view label;             // as the player reads it
  std::string_view ofGear, ofTalent;  // the columns that hold it
  bool percent = false;
};

namespace attribute {
enum Id {
  skillHurt = 1,
  plainHurt,
  rage,
  criticalHurt = 5,
  critical = 7,
  defence = 9,
  defencePercent,
  attack,
  hp = 13,
  hpPercent,
  steady,
  hit,
  dodge,
  speed,
  drain,
  attackPercent,
  count
};
}

inline constexpr Attribute kAttributes[attribute::count] = {
    {},
    {"技能伤害", "addJigongHurt", "jigongHurt"},
    {"普攻伤害", "addPugongHurt", "pugongHurt"},
    {"怒气", "", "angerNum"},
    {},
    {"暴击伤害", "baojiHurt", "baojiHurt"},
    {},
    {"暴击", "baojilv", "baojiProp", true},
    {"武器上限"},
    {"防御", "fangyu", "fangyu"},
    {"防御", "fangyu_prop", "", true},
    {"攻击力", "gongjili", "gongjili"},
    {"血量"},
    {"血上限", "hpLimit", "hpLimit"},
    {"血上限", "hpLimit_prop", "hpLimit_prop", true},
    {"抗暴", "kangbaoProp", "kangbaoProp", true},
    {"命中", "mingzhongProp", "mingzhongProp", true},
    {"闪避", "shanbiProp", "shanbiProp", true},
    {"速度", "speed", "speed"},
    {"吸血", "xixueProp", "xixueProp", true},
    {"攻击力", "gongjili_prop", "gongjili_prop", true},
};
