"""The tables of everywhere one fights: chapters, explorations, the guild's dungeon and the mine."""
from itertools import cycle, islice

from forms import pick
from things import COINS

KINDS = {"小": 0, "支": 1, "中": 2, "首": 3, "隐": 4}
COST = [5, 6, 8, 10, 10]                                    # stamina, by kind
FAR_OUT = 24                                                # the enemies' level from which on they come in numbers
FIRST_STAGE, FIRST_MAP = 10700001, 10900001
EXPLORE, GUILD, BOSS, GUILD_MAP = 10710000, 10740000, 10719001, 10950000
NUMERALS = "零一二三四五六七八九"
SEARCH_ORDER = 10300003
FACE = ("showMonsterID", "showMonsterColor")                # who is shown of a stage's guards
# Where the stages stand on a map, from its lower left corner.
ROAD = [(92, 264), (238, 288), (486, 302), (560, 378), (206, 430), (130, 586), (262, 574), (432, 644),
        (448, 448), (320, 500)]
VOYAGE = [(150, 266), (452, 330), (176, 470), (408, 562)]
TRAIL = [(150, 230), (460, 330), (190, 470), (430, 620), (250, 730)]


def numeral(n):
    """Writes a number below a hundred: 九, 十, 十一, 二十."""
    tens, rest = divmod(n, 10)
    return (NUMERALS[tens] if tens > 1 else "") + "十" * (tens > 0) + (NUMERALS[rest] if rest or not tens else "")


def power(tables, card, level, quality):
    """Gives what strengthOf() and power() in server/strength.cpp make of an enemy without gear."""
    card, grown = tables["cardInfo"][card], 0.2 + level / 100
    type_, grace = tables["cardInitRatio"][card["typeID"]], tables["cardGraceInfo"][10 * quality + card["growType"]]["graceValue"]
    hp = ((1 + 3 * card["ratio"]) * 600 * grown - 70) * type_["hp"] * grace * card["xueliangRate"]
    attack = (1 - 4 * card["ratio"]) * 100 * grown * type_["attack"] * grace * card["gongjiRate"]
    return int(hp) // 10 + int(attack) + card["fangyu"]


def measure(tables):
    """Says how strong the mine's guards are: one with four lesser ones, as escorted() in server/fight.cpp sends them."""
    for floor in tables["towerLayerConfig"].values():
        for way in floor["childMap"].values():
            card, level = way["showMonsterID"], way["monster_level"]
            way["zhanli"] = (power(tables, card, level, min(6, level // 9 + 2))
                             + 4 * power(tables, card, level - 3, min(6, level // 9 + 1)))


class Places:
    def __init__(self, world):
        self.world, self.tables, self.talks = world, {}, {}
        self.chapters()
        self.explorations()
        self.guild()
        with world.single("tower") as tower:
            self.tower(tower)

    def table(self, name):
        return self.tables.setdefault(name, {})

    def enemies(self, text, level):
        """Reads waves of up to six enemies, written as “甲 乙! / 丙”. The one with the “!” is big and stands in the middle of the
        front row. From level FAR_OUT on there are more of the others."""
        big, found = 2 if "!" in text else 0, []
        for wave, names in enumerate(text.split("/"), 1):
            free = [1, 3, 5, 4, 6] if big else [2, 1, 3, 5, 4, 6]
            names = names.split()
            others = [name for name in names if not name.endswith("!")]
            if not names or len(others) > len(free) or len(names) > len(others) + 1:
                raise ValueError(f"“{text}”: each wave has one to six enemies, and at most one of them is big")
            more = min(level // 8, 5) - len(others) if level >= FAR_OUT and others else 0
            for name in names + list(islice(cycle(others), max(0, more))):
                found.append({
                    "stage": wave, "pos": big if name.endswith("!") else free.pop(0),
                    "monsterID": self.world.id(name.removesuffix("!")),
                    "monsterLevel": level, "monsterColor": min(6, 1 + level // 9), "monsterStage": 0})
        return found, big

    def face(self, text):
        names = text.replace("/", " ").split()
        return self.world.id(next((name for name in names if name.endswith("!")), names[0]).removesuffix("!"))

    def drops(self, text):
        return self.world.awards(text)

    def found(self, place, drops):
        return {"mapName": place["name"], "dropItems": self.drops(drops)}

    def stage(self, id_, record, level, **more):
        monsters, big = self.enemies(record["enemies"], level)
        return {
            "fbID": id_, "fbName": record["name"], "fbDesc": record["text"],
            "fbType": pick(KINDS, record.get("kind", "中"), "kind of stage"), "showBig": big, "monsters": monsters,
            "showMonsterID": self.face(record["enemies"]), "showMonsterColor": monsters[0]["monsterColor"]} | more

    def spots(self, place, first, road):
        if len(place["stages"]) != len(road):
            raise ValueError(f"its map has places for {len(road)} stages, not {len(place['stages'])}")

        def spot(k, record, x, y):
            music = "boss_bgm" if record.get("kind") == "首" else "battle_bgm"
            return {"fbID": first + k, "posX": x, "posY": y, "art_resource": record.get("ground", place["ground"]),
                    "bgm_name": music, "mapStage": 1}
        return [spot(k, record, *road[k]) for k, record in enumerate(place["stages"])]

    def chapters(self):
        chapters = self.world.take("chapter")
        for n, chapter in self.world.each("chapter", chapters):
            first, map_, last = FIRST_STAGE + 100 * (n - 1), FIRST_MAP + n - 1, n == len(chapters)
            if len(chapter["chests"]) != 3 or any(len(spot) != 2 for spot in chapter["anchorages"]):
                raise ValueError("a chapter has three chests, and each of its anchorages is [x, y]")
            for k, record in enumerate(chapter["stages"]):
                self.chapter_stage(first, k, record, chapter, map_, last)
            self.table("fbMapInfo")[map_] = {
                "mapID": map_, "mapName": chapter["name"], "mapNumber": f"第{numeral(n)}章",
                "mapImage": f"chapter{n}", "headImage": f"chapter{n}_head",
                "preMapID": map_ - 1 if n > 1 else 0, "nextMapID": 0 if last else map_ + 1,
                "mapItems": self.spots(chapter, first, ROAD),
                "anchorages": [{"posX": x, "posY": y} for x, y in chapter["anchorages"]],
                "welcome": chapter.get("welcome", "")}
            for stars, award in zip((5, 10, 15), chapter["chests"]):
                self.table("fbCompleteAward")[f"{map_}_{stars}"] = {
                    "coin": 1000 * stars * n, "diamond": 4 * stars, "awardItems": self.world.awards(award)}

    def chapter_stage(self, first, k, record, chapter, map_, last):
        """Stages 0 to 7 open one after the other, and 7 opens the next chapter. Stage 8, at the side, opens together with stage 5."""
        id_, kind = first + k, pick(KINDS, record["kind"], "kind of stage")
        follower = id_ + 1 if k < 7 else first + 100 if k == 7 and not last else 0
        level, cost = chapter["level"] + {8: 5, 9: 6}.get(k, k) * chapter.get("climb", 4) // 5, COST[kind]
        self.table("fbInfo")[id_] = self.stage(
            id_, record, level + chapter.get("ahead", 0), mapID=map_, nextFBID=follower,
            nextZXID=first + 8 if k == 4 else 0, levelLimit=max(1, level - 6), mapType=0,
            costTili=cost, gainExp=cost * level * min(24, 17 + level) // 4, gainCoin=40 * cost * level)
        self.table("fbDropInfo")[id_] = {"dropItems": self.drops(record.get("drops", chapter["drops"]))}
        if "talk" in record:
            self.talks[id_] = self.world.talk(record["talk"])

    def explorations(self):
        for system, place in self.world.each("explore", self.world.take("explore")):
            n = system - 1000
            first = EXPLORE + 100 * n + 1
            for k, record in enumerate(place["stages"]):
                level = place["level"] + 8 * k
                strong = level + level ** 2 // 70
                self.exploration_stage(first + k, record, level, strong, fbType=(1, 2, 2, 3)[min(k, 3)], costTili=8, star=k + 1,
                                       gainExp=20 * level, gainCoin=300 * level)
                self.table("exploreFBAward")[first + k] = self.found(place, place["drops"])
                if place.get("changes"):
                    self.weekdays(first + k, [place["stages"][(k + day) % len(place["stages"])] for day in range(7)],
                                  strong, place)
            self.table("exploreMapInfo")[n] = {
                "mapName": place["name"], "mapImage": f"explore{n}", "mapItems": self.spots(place, first, VOYAGE)}
            self.exploration(system, place, n)
        with self.world.single("worldboss") as boss:
            self.exploration_stage(BOSS, boss, boss["level"], boss["level"], costTili=6, star=5, gainExp=0, gainCoin=0)
            self.table("exploreFBAward")[BOSS] = self.found(boss, boss["drops"])
            self.exploration(1005, boss, 0)

    def exploration(self, system, place, map_):
        self.table("exploreConfig")[system] = {
            "id": system, "levelLimit": place["level"], "vipLimit": place["vip"], "mapID": map_,
            "pic": place["picture"], "slogan": place["slogan"], "systemUsage": place["usage"]}

    def weekdays(self, id_, records, level, place):
        """Gives a stage other enemies and other drops on each day of the week, from Monday on."""
        stage, things = self.table("exploreFBInfo")[id_], place["drops"].split()
        stage["monsters"], stage["fbshow"] = {}, {}
        for day, record in enumerate(records, 1):
            guarded = self.stage(id_, record, level)
            stage["monsters"][str(day)] = guarded["monsters"]
            stage["fbshow"][str(day)] = {field: guarded[field] for field in FACE}
            today = things[(day - 1) % len(things):] + things[:(day - 1) % len(things)]
            self.table("exploreFBAward")[f"{id_}_{day}"] = self.found(place, " ".join(today[:2]))

    def exploration_stage(self, id_, record, limit, level, **more):
        stage = self.stage(id_, record, level, levelLimit=limit, **more)
        face = {field: stage.pop(field) for field in FACE}
        self.table("exploreFBInfo")[id_] = stage | {"monsters": {"all": stage["monsters"]}, "fbshow": {"all": face}}

    def guild(self):
        for n, place in self.world.each("guild", self.world.take("guild")):
            map_, first = GUILD_MAP + n, GUILD + 100 * n + 1
            for k, record in enumerate(place["stages"]):
                self.table("GHfbInfo")[first + k] = self.stage(first + k, record, place["level"] + place["climb"] * k, mapID=map_)
                self.table("GHfbAward")[first + k] = self.found(place, place["drops"])
            self.table("GHFbMapInfo")[map_] = {
                "mapNumber": f"第{numeral(n)}关", "mapName": place["name"], "mapImage": f"guild{n}",
                "headImage": f"guild{n}_strip", "mapItems": self.spots(place, first, TRAIL)}

    def tower(self, tower):
        """Makes two floors for each guard. A floor has three difficulties."""
        scene = {"art_resource": tower["ground"], "mapStage": 1}
        for n in range(1, 2 * len(tower["guards"]) + 1):
            guard, depth = tower["guards"][(n - 1) // 2], 5 * n // 2 + n * n // 25
            ways = {d: scene | {
                "bgm_name": "battle_bgm", "name": mood + guard, "showMonsterID": self.world.id(guard),
                "monster_level": 17 + depth + 3 * d, "zhanli": 0,   # measure() says it
                "towerCoin": (8 + n) * d // 4, "goldCoin": 200 * (n + 4) * d}
                for d, mood in enumerate(("", "强壮的", "愤怒的"), 1)}
            self.table("towerLayerConfig")[n] = {"condition": tower["signs"][n % len(tower["signs"])], "childMap": ways}
        for n, boss in enumerate(tower["bosses"], 1):
            self.table("towerBossConfig")[n] = scene | {
                "bgm_name": "boss_bgm", "showMonsterID": self.world.id(boss["enemy"]), "reamark": boss["text"]}
            first = {COINS["diamond"]: 20 + 20 * n, COINS["tower"]: 50 * n, SEARCH_ORDER: n}
            again = {COINS["gold"]: 5000 * n, COINS["tower"]: 10 * n}
            for table, awards in (("towerBossFirstAwardConfig", first), ("towerBossNormalAwardConfig", again)):
                self.table(table)[n] = {"awards": [self.world.award(*award) for award in awards.items()]}
