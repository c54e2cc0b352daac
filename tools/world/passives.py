"""Passive skills: a row of numbers for each, by which fights go, and the words made from the same."""
from forms import pick

# What a passive skill can change, in percent.
CHANGES = {"attack": "攻击", "defence": "防御", "speed": "速度", "hit": "命中", "dodge": "闪避", "critical": "暴击",
           "skill": "技能伤害", "damage": "伤害", "healing": "治疗效果", "suffered": "受到的伤害", "lasting": "受到的持续伤害"}
# When it changes that, or of whom. The order is that of Passive::When in server/fighter.h.
CASES = {"总是": "{}{}", "第一回合": "第一回合{}{}", "半血": "生命低于一半时，{}{}", "前排": "站在前排时，{}{}", "满怒": "怒气满时，{}{}",
         "每回合": "每过一回合，{}{}", "每次受伤": "每次受伤，{}{}，最多十次", "首次受伤": "每场战斗第一次{}{}",
         "失血": "生命越低，{}越高，最多{}", "同族": "同族英雄{}{}", "灼烧的敌人": "灼烧的敌人{}{}",
         "减速和眩晕的敌人": "对减速和眩晕的敌人，{}{}"}
# What else a passive skill can do.
DEEDS = {"chance": "攻击有{chance}%机会让敌人{leaves}", "immune": "不受{immune}影响", "recovers": "每回合恢复{recovers}%生命",
         "cheers": "出手后，相邻的同伴怒气加一", "clings": "第一次受到致命伤时，留下一滴血", "repairs": "第一次倒下前，恢复{repairs}%生命",
         "lives": "第一次倒下后会再站起来"}
REST = ["when", "leaves", "plain", "toWomen"]
# What a blow may leave behind, as fight records number it.
STATES = {"中毒": 2, "眩晕": 3, "灼烧": 4, "减速": 5, "魅惑": 6, "破甲": 14}


def changed(by):
    return "减半" if by == -50 else f"提高{by}%" if by > 0 else f"减少{-by}%"


def words(record):
    case = pick(CASES, record.get("when", "总是"), "case of a passive skill")
    said = []
    for field, by in record.items():
        if field in DEEDS:
            said.append(DEEDS[field].format(**record))
        elif field in CHANGES:
            said.append(case.format(CHANGES[field], changed(by)))
            if case.endswith("{}{}"):
                case = "{}{}"   # what comes before is said once
    return record.get("text", "{}").format("，".join(said), **record) + "。"


def row(record):
    states = {field: pick(STATES, record[field], "state") for field in ("leaves", "immune") if field in record}
    numbers = dict.fromkeys([*CHANGES, *DEEDS, *REST], 0) | record | states
    numbers["when"] = list(CASES).index(record.get("when", "总是"))
    return {field: number for field, number in numbers.items() if field != "text"}


class Passives:
    """All passive skills by name: `ids` has the numbers of their rows, `texts` what the player reads."""

    def __init__(self, world):
        self.ids, self.texts, self.rows = {}, {}, {}
        for n, (name, record) in enumerate(world.each("passive", world.take("passive")), 1):
            self.ids[name], self.texts[name], self.rows[n] = n, words(record), row(record)
