"""Heroes, monsters and the captain: their cards, how they rise, and how their blows look and sound."""
from forms import pick
from gear import RACES, WING
from passives import STATES, Passives

TYPES = {"力": 1, "敏": 2, "智": 3}
VOICES = ["", "human", "cat", "machine", "bone", "dragon", "guardian"]
PLAIN = {"力": "近斩", "敏": "射箭", "智": "魔弹"}          # a type's plain attack
SHOWS = {"力": "show", "敏": "show_blue", "智": "show_black"}   # what rushes over the screen before its great skill
# Whom a skill can reach. Each aim has its number in the fights, its words, and the skill's strength in percent of the attack.
AIMS = {"单体": (1, "敌方一人", 220), "前排": (2, "敌方前排", 150), "一列": (3, "敌方一列", 150), "三人": (4, "敌方随机三人", 140),
        "全体": (5, "敌方全体", 105), "我方一人": (6, "我方最虚弱的一人", 240), "我方全体": (7, "我方全体", 110)}
HEALS = (6, 7)
SPECIALS = {word: word for word in ("", "heal", "cleanse", "chain", "plane", "mark", "duel", "aim", "self")}   # what else fights must know
HELD = (2, 4, 7, 11, 12, 23, 24, 26)   # moves whose picture stays where it hits
HERO, MONSTER = 2, 1   # values of cardType
CAPTAIN = 10000200


def fragment(id_):
    return int("105" + str(id_)[3:])


def skill_id(id_, record):
    return record.get("skillID", int("1021" + str(id_)[4:]))


def skill(record):
    """Gives the columns of a great skill by which fights go, and the words that the player reads, made from the same values."""
    aim, whom, power = pick(AIMS, record["aim"], "aim")
    state = record.get("state", "")
    text = f"为{whom}恢复{power}%攻击力的生命" if aim in HEALS else f"对{whom}造成{power}%伤害"
    text += f"，并有机会使其{state}" if state else ""
    return {"aim": aim, "power": power, "state": pick(STATES, state, "state") if state else 0}, text + "。"


def card(id_, record, kind, passives):
    race, type_, star = pick(RACES, record["race"], "race"), pick(TYPES, record["type"], "type"), record["star"]
    she = record.get("gender") == "女"
    passive = record.get("passive", "")
    does, words = skill(record)
    might = 1 if passive else (1 + star) / 4   # a monster's stars tell how dangerous it is
    return {
        "id": id_, "cardName": record["name"], "cardDesc": record["story"], "cardType": kind,
        "resourceID": str(record.get("picture", id_)), "colorID": record["quality"], "raceID": race, "typeID": type_,
        "star": star, "leader": int(record.get("leader", False)), "gender": int(not she),
        "voice": f"voice_{VOICES[race]}" + "_f" * she, "basicImage": int(kind == HERO and star <= 3),
        "skillID": skill_id(id_, record), "zhudongSkillName": record["skill"], "zhudongSkillDesc": words,
        "beidongSkillName": passive, "passive": pick(passives.ids, passive, "passive skill") if passive else 0,
        "beidongSkillDesc": passives.texts.get(passive, ""),
        "suipianID": record["pieces"], "equipNum": 1, "hasBeishi": 1, "beishiID": WING + race,
        # `ratio` trades attack for health, `growType` says how fast he grows, the two rates make monsters weaker or stronger.
        "ratio": record.get("tough", (0, 0.04, 0, -0.02)[type_]), "growType": max(1, star - 2),
        "xueliangRate": might, "gongjiRate": might,
        "speed": record.get("speed", (0, 90, 120, 100)[type_] + 4 * star), "fangyu": (0, 30, 18, 14)[type_] + 3 * star,
    } | does


class Skills:
    """The rows that the fight player reads: how each hero's plain attack and skill look and sound."""

    def __init__(self, styles, effects):
        self.styles = styles
        self.all = effects
        self.effects = {record.get("name", record["sheet"]): id_ for id_, record in effects.items()}
        named = {style.get(part) for style in styles.values() for part in ("sound", "hitsound")}
        self.sounds = sorted(named - {None})
        self.rows = {}

    def effect(self, style, part):
        return pick(self.effects, style[part], "effect") if part in style else -1

    def thrown(self, style):
        """A picture that stays where it hits (HELD) sets the time of the blows: they wait for its end, so it must not loop."""
        id_ = self.effect(style, "throw")
        if style.get("move") in HELD and self.all.get(id_, {}).get("loop"):
            raise ValueError(f"“{style['throw']}” goes on for ever; a skill with the move {style['move']} waits for its end")
        return id_

    def sound(self, style, part):
        return self.sounds.index(style[part]) + 1 if part in style else 0

    def row(self, id_, type_, name, voice="", show="", special=""):
        style = pick(self.styles, name, "style")
        self.rows[f"{id_}_{type_}"] = {
            "skill_id": f"{id_}_{type_}", "skill_name_res": "", "skill_voice": voice,
            "skill_attacker_action": style.get("act", 3 if type_ == 0 else 1),
            "skill_attacker_effect": self.effect(style, "around"),
            "skill_attacker_bomb": self.thrown(style), "skill_attacker_bomb_moveact": style.get("move", 0),
            "skill_beattacker_action": style.get("react", 2), "skill_beattacker_effect": self.effect(style, "hit"),
            "skill_beattacker_buff": self.effect(style, "buff"),
            "attack_sound": self.sound(style, "sound"), "attack_sound_once_play": 1,
            "beattack_sound": self.sound(style, "hitsound"),
            "shakeFlag": "true" if style.get("shake") else "false", "bombFlag": True,
            "skill_effect_type": show, "skill_effect_bg": show and show + "_bg", "special": pick(SPECIALS, special, "special"),
        }

    def add(self, id_, record, card_):
        number, plain = skill_id(id_, record), record.get("attack", PLAIN[record["type"]])
        self.row(number, 0, plain)
        self.row(number, 1, record.get("style", plain), card_["voice"], SHOWS[record["type"]],
                 record.get("special", "heal" if card_["aim"] in HEALS else ""))
        if "style" in record:
            self.rows[f"{number}_1"]["skill_name_res"] = str(record.get("written", id_))


def effect(id_, record):
    return {"effect_id": id_, "effect_name": record["sheet"], "effect_type": 0 if record.get("bones") else 2,
            "effect_time": record.get("time", 1), "effect_isround": 1 if record.get("loop") else -1,
            "effect_offx": record.get("offx", 0), "effect_offy": record.get("offy", 0),
            "effect_scale": record.get("scale", 1)}


class People:
    """Everyone with a card. Their names are known once this is made, and only then can gear and places be made."""

    def __init__(self, world):
        self.world = world
        self.heroes, self.monsters, self.forms = world.take("hero"), world.take("monster"), world.take("form")
        self.captains, self.chosen = world.take("captain"), world.take("captainPassive")
        for kind, people in (("hero", self.heroes), ("monster", self.monsters), ("form", self.forms)):
            for id_, record in world.each(kind, people):
                world.named(record["name"], id_)
        self.talents = {record["name"]: id_ for id_, record in world.sections["talent"].items()}
        self.learns = world.take("learns")
        self.pieces = {fragment(id_): record["name"] + "碎片" for id_, record in self.heroes.items()}
        self.pieces[fragment(CAPTAIN + 11)] = "觉醒船长碎片"
        for id_, name in self.pieces.items():
            world.named(name, id_)

    def others(self):
        """Those who fight like heroes but stand in no catalogue: monsters, heroes in other looks, and all that the captain can be."""
        others = dict(self.monsters)
        for id_, record in self.world.each("form", self.forms):
            base = self.world.id(record["hero"])
            others[id_] = self.heroes[base] | record | {"leader": False, "written": base, "pieces": fragment(base)}
        for active, record in self.captains.items():
            for n, passive in self.chosen.items():
                others[CAPTAIN + 10 * active + n] = record | {
                    "name": "觉醒船长·" + record["name"], "passive": passive, "picture": f"captain_{active}",
                    "written": "", "pieces": fragment(CAPTAIN + 11)}
        return others

    def talents_of(self, record):
        """Gives the talent that comes by itself, and the two tiers from which the player chooses."""
        first, second = self.learns[record["type"]]
        tiers = [[pick(self.talents, name, "talent") for name in names.split()] for names in (first, second, self.learns[record["race"]])]
        return {"talentA": tiers[0][0], "talentB": tiers[1], "talentC": tiers[2]}

    def captain_skills(self, passives):
        rows = {}
        for n, record in self.captains.items():
            rows[n] = {"id": n, "skillType": 1, "skillName": record["skill"], "skillDesc": skill(record)[1],
                       "name": record["name"], "resourceID": f"captain_{n}", "typeID": TYPES[record["type"]]}
        for n, passive in self.chosen.items():
            rows[100 + n] = {"id": n, "skillType": 2, "skillName": passive, "skillDesc": passives.texts[passive],
                             "name": "", "resourceID": f"captain_passive_{n}", "typeID": 0}
        return rows

    def fragments(self, id_, name):
        """All lists leave out the captain's fragments (`show` is 0): nobody composes him."""
        return {"id": id_, "name": name, "show": int(id_ != fragment(CAPTAIN + 11)), "desc": "集齐以后，本人就会来敲门。"}

    def tables(self, gear):
        passives, effects = Passives(self.world), self.world.take("effect")
        skills = Skills(self.world.take("style"), effects)
        for type_ in (0, 1):
            skills.row(10200001, type_, "近斩")   # stands in for a skill that has no row
        cards, ranks = {}, {}
        for kind, people in ((HERO, self.heroes), (MONSTER, self.others())):
            for id_, record in self.world.each("hero" if kind == HERO else "monster", people):
                if kind == HERO and (record["star"] == 5) != (record["quality"] >= 5):
                    raise ValueError("heroes have five stars from quality 5 on, and only there")
                record = {"skill": "猛击", "aim": "单体", "pieces": fragment(id_) if kind == HERO else 0} | record
                cards[id_] = card(id_, record, kind, passives)
                skills.add(id_, record, cards[id_])
                if record["pieces"]:
                    cards[id_] |= self.talents_of(record)
                    ranks |= gear.ranks(id_, record["quality"])
        return {
            "cardInfo": cards, "passiveSkill": passives.rows, "cardGradeUpConfig": ranks,
            "captainSkill": self.captain_skills(passives),
            "cardSuipian": {id_: self.fragments(id_, name) for id_, name in self.pieces.items()},
            "clientSkillConfig": skills.rows,
            "clientSkillTexiaoConfig": {id_: effect(id_, record) for id_, record in effects.items()},
            "clientSoundConfig": {n: {"sound_name": name} for n, name in enumerate(skills.sounds, 1)},
        }
