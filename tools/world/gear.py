"""The tables of everything that heroes wear. A piece's numbers follow from its kind and quality."""
from forms import pick, within

RACES = {"人": 1, "猫": 2, "机": 3, "骨": 4, "龙": 5, "守": 6}
RACE_NAMES = ["", "人族", "猫族", "机械族", "骨族", "龙族", "守护族"]
KINDS = {"武器": 1, "防具": 2, "饰品": 3, "战靴": 4, "背饰": 5, "晶石": 6, "时装": 7, "徽记": 8, "宠物": 10, "宝石": 20}
FIELDS = ["addJigongHurt", "addPugongHurt", "baojiHurt", "baojilv", "fangyu", "fangyu_prop", "gongjili",
          "gongjili_prop", "hpLimit", "hpLimit_prop", "kangbaoProp", "mingzhongProp", "shanbiProp", "speed",
          "xixueProp"]
IDS = {"gongjili": 11, "fangyu": 9, "hpLimit": 13, "speed": 18, "gongjili_prop": 20, "hpLimit_prop": 14}
# For each kind of gear: what it mainly raises, by how much at quality 1, and what better pieces raise besides, in percent.
MAIN = {"武器": ("gongjili", 30, "baojilv"), "防具": ("fangyu", 8, "kangbaoProp"), "饰品": ("hpLimit", 150, "xixueProp"),
        "战靴": ("speed", 4, "shanbiProp"), "背饰": ("hpLimit", 100, ""), "晶石": ("gongjili", 15, "mingzhongProp"),
        "时装": ("gongjili", 20, ""), "徽记": ("hpLimit", 90, "mingzhongProp"), "宠物": ("gongjili", 12, "baojilv")}
GEMS = {1: ("gongjili", 20), 2: ("fangyu", 5), 3: ("hpLimit", 120), 4: ("speed", 3)}   # by the kind of gear they fit
CRYSTALS = {0: ("gongjili", 15, "mingzhongProp"), 1: ("hpLimit", 80, "kangbaoProp")}   # by the first digit of their number
GRADES = ["", "粗糙的", "圆润的", "明亮的", "无瑕的", "传说的"]
STRENGTH = [0, 1, 1.6, 2.4, 3.5, 5, 7]                                           # by quality
SUIT, CRYSTAL, WING, GEM, FASHION, PET, EMBLEM = 10110000, 10130000, 10150000, 10160000, 10170000, 10180000, 10190000


class Gear:
    def __init__(self, world):
        self.world, self.tables = world, {}
        self.materials = {kind: world.id(name) for kind, name in world.each("materials", world.take("materials"))}
        self.pieces = self.table("equipConfig")
        self.suits()
        for id_, record in self.each("equip"):
            self.piece(id_, record["name"], record["text"], record["kind"], record["quality"], zhuanyou=1)
            self.table("equipJibanConfig")[id_] = {
                "equipID": id_, "equipName": record["name"],
                "jibanCardID": [world.id(name) for name in record["heroes"]],
                "jibanAddPropID": IDS["gongjili_prop"], "addPropValue": 12}
        self.wings()
        self.pets()
        self.gems()
        self.crystals()
        for quality, emblem in self.each("emblem"):
            self.piece(EMBLEM + quality, emblem["name"], emblem["text"], "徽记", quality)
        for n, record in self.each("fashion"):
            id_ = FASHION + n
            self.piece(id_, record["name"], record["text"], "时装", 5)
            self.table("equipShizhuangConfig")[id_] = {
                "cardId": world.id(record["hero"]), "relatedCardId": world.id(record["form"])}

    def each(self, kind):
        return self.world.each(kind, self.world.take(kind))

    def table(self, name):
        return self.tables.setdefault(name, {})

    def piece(self, id_, name, text, kind, quality, raises=None, **more):
        self.world.named(name, id_)
        within("1..6", quality, "quality")
        row = self.pieces[id_] = {
            "equipID": id_, "equipName": name, "equipDesc": text, "resourceID": str(id_),
            "type": pick(KINDS, kind, "kind of gear"), "colorID": quality,
            "mainPropID": 0, "mainPropOnlyAddRace": 0, "promoteValue": 0, "taozhuangID": 0, "raceAdd": [],
            "zhuanyou": 0, "fakeDesc": "", "starID": min(5, quality), "onlyOne": 0, "show": 1,
            "basePrice": 200 * quality ** 2, "fillInType": 0} | dict.fromkeys(FIELDS, 0) | more
        if kind in MAIN:
            main, base, extra = raises or MAIN[kind]
            value = round(base * STRENGTH[quality])
            row |= {"mainPropID": IDS[main], main: value, "promoteValue": max(1, round(value / 10))}
            if extra and quality >= 4:
                row[extra] = 2 * (quality - 3)
        return row

    def suits(self):
        for n, suit in self.each("suit"):
            if len(suit["pieces"]) > 4 or any(len(piece) != 2 for piece in suit["pieces"]):
                raise ValueError("a suit has up to four pieces, each of them [name, words]")
            members = []
            for part, (name, text) in enumerate(suit["pieces"], 1):
                id_ = SUIT + 10 * n + part
                row = self.piece(id_, name, text, list(KINDS)[part - 1], suit["quality"], taozhuangID=n)
                members.append(id_)
                if "race" in suit and part == 1:
                    self.favour(row, pick(RACES, suit["race"], "race"))
                if suit["quality"] >= 3:
                    self.fragment(row)
            bonus = [(2, "血上限", "hpLimit_prop", 3), (4, "攻击力", "gongjili_prop", 4)]
            self.table("equipTaozhuangConfig")[n] = {
                "taozhuangName": suit["name"] + "套装", "taozhuangList": members,
                "equipTaozhuangItemConfigs": [
                    {"hasNum": worn, "addPropName": label, "addPropID": IDS[field], "addValue": base + suit["quality"]}
                    for worn, label, field, base in bonus]}

    def favour(self, row, race):
        """Makes a piece do more for heroes of one race."""
        row["raceAdd"] = [race]
        self.table("equipRaceExtraConfig")[f"{row['equipID']}_{race}"] = {
            "raceName": RACE_NAMES[race], "addPropID": IDS["gongjili_prop"], "addPropValue": 2 * row["colorID"]}

    def fragment(self, row):
        id_ = int("106" + str(row["equipID"])[3:])
        self.world.named(row["equipName"] + "碎片", id_)
        self.table("equipSuipianConfig")[id_] = {
            "name": row["equipName"] + "碎片", "needBuildNum": 10 * (row["colorID"] - 1),
            "sellPrice": row["basePrice"] // 20}

    def wings(self):
        for n, wing in self.each("wing"):
            id_ = WING + n
            self.piece(id_, wing["name"], wing["text"], "背饰", 2)
            self.table("equipChibangBuild")[id_] = {"needSuipianID": self.materials["wing"], "needBuildNum": 20, "needCoin": 20000}
            for colour in range(2, 6):
                self.table("equipChibangColorUpConfig")[f"{id_}_{colour}_{colour + 1}"] = {
                    "needSuipianID": self.materials["wing"], "needNum": 20 * colour, "needCoin": 20000 * colour,
                    "levelLimit": 10 * (colour - 1), "addField": "hpLimit", "addValue": 200 * (colour - 1)}

    def pets(self):
        for quality, pet in self.each("pet"):
            id_ = PET + quality
            self.piece(id_, pet["name"], pet["text"], "宠物", quality)
            if quality > 2:
                self.table("petAdvancedConfig")[quality] = {
                    "displayId": id_, "itemId": self.materials["pet"], "needNum": 30 * (quality - 2) ** 2,
                    "cost": 15000 * quality}

    def gems(self):
        for fits, gem in self.each("gem"):
            main, base = pick(GEMS, fits, "kind of gear that takes gems")
            for grade in range(1, 6):
                id_ = GEM + 10 * (fits - 1) + grade
                value = round(base * 1.8 ** (grade - 1))
                better = "四颗一样的能合成更好的一颗。" if grade < 5 else "再好的还没有人见过。"
                self.piece(id_, GRADES[grade] + gem["name"], gem["text"] + better, "宝石", grade, fillInType=fits,
                           mainPropID=IDS[main], **{main: value})
                self.table("stoneComposeConfig")[id_] = {
                    "coinCost": 5000 * 2 ** (grade - 1), "diamondCost": 10 * 2 ** (grade - 1), "fullLuck": 100 * grade,
                    "toStone": id_ + 1 if grade < 5 else 0, "changeCost": 20 * grade}
        dust = self.materials["gem"]
        self.table("stoneComposeConfig")[dust] = self.table("stoneComposeConfig")[GEM + 1] | {"toStone": GEM + 1}

    def crystals(self):
        for n, crystal in self.each("crystal"):
            kind, quality = divmod(n, 10)
            self.piece(CRYSTAL + n, crystal["name"], crystal["text"], "晶石", quality, raises=pick(CRYSTALS, kind, "kind of crystal"))
            if kind == 0:
                self.table("sparComposeConfig")[quality] = {
                    "displayId": CRYSTAL + n, "cost": 30 * quality, "needNum": 3, "rebuildCost": 20 * quality}

    def ranks(self, id_, quality):
        """Lists the gear that a hero uses up when he rises to the next colour, up to purple. To rise to green or blue he needs the
        plainest gear only."""
        rows = {}
        for colour in range(quality, 4):
            suits = sorted({row["taozhuangID"] for row in self.pieces.values() if row["colorID"] == (colour if colour > 2 else 1)} - {0})
            first = SUIT + 10 * suits[id_ % len(suits)] + 1
            rows[f"{id_}_{colour}"] = {"needEquips": list(range(first, first + colour + 1))}
        return rows
