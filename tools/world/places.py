"""The tables of everywhere one fights: chapters, explorations, the guild's dungeon and the mine."""

KINDS = {"小": 0, "支": 1, "中": 2, "首": 3, "隐": 4}
COST = [5, 6, 8, 10, 10]                                    # stamina, by kind
FIRST_STAGE, FIRST_MAP = 10700001, 10900001
EXPLORE, GUILD, BOSS, GUILD_MAP = 10710000, 10740000, 10719001, 10950000
ROAD = [(110, 190), (250, 250), (410, 215), (535, 310), (420, 425), (250, 405), (115, 510), (260, 630), (520, 570),
        (110, 700)]
TRAIL = [(150, 230), (460, 330), (190, 470), (430, 620), (250, 730)]


class Places:
    def __init__(self, world):
        self.world, self.tables, self.talks, self.sources = world, {}, {}, {}
        self.chapters(world.take("chapter"))
        self.explorations(world.take("explore"), world.take("worldboss"))
        self.guild(world.take("guild"))
        self.tower(world.take("tower"))
        self.tables["itemDrop"] = {item: {"dropInfo": [{"dropType": 1, "dropDetail": str(id_)} for id_ in stages[:6]]}
                                   for item, stages in self.sources.items()}

    def table(self, name):
        return self.tables.setdefault(name, {})

    def enemies(self, text, level):
        """“甲 乙! / 丙”: the waves, up to six each. The big one stands in the middle of the front row."""
        big, found = 2 if "!" in text else 0, []
        for wave, names in enumerate(text.split("/"), 1):
            places = [1, 3, 5, 4, 6] if big else [2, 1, 3, 5, 4, 6]
            for name in names.split():
                found.append({"stage": wave, "monsterID": self.world.id(name.removesuffix("!")), "monsterLevel": level,
                              "monsterColor": min(6, 1 + level // 9), "monsterStage": 0,
                              "pos": big if name.endswith("!") else places.pop(0)})
        return found, big

    def face(self, text):
        names = text.replace("/", " ").split()
        return self.world.id(next((name for name in names if name.endswith("!")), names[0]).removesuffix("!"))

    def drops(self, text):
        return [{"itemID": award["itemID"], "itemColor": award["itemColor"]} for award in self.world.awards(text)]

    def stage(self, id_, record, level, **more):
        monsters, big = self.enemies(record["enemies"], level)
        return {"fbID": id_, "fbName": record["name"], "fbDesc": record["text"], "fbType": KINDS[record.get("kind",
            "中")],
                "showMonsterID": self.face(record["enemies"]), "showMonsterColor": min(6, 2 + level // 9),
                "monsters": monsters, "showBig": big} | more

    def chapters(self, chapters):
        last = len(chapters)
        for n, chapter in self.world.each("chapter", chapters):
            map_, first = FIRST_MAP + n - 1, FIRST_STAGE + 100 * (n - 1)
            for k, record in enumerate(chapter["stages"]):
                id_, kind = first + k, KINDS[record["kind"]]
                follower = first + k + 1 if k < 7 else first + 100 if k == 7 and n < last else 0
                self.table("fbInfo")[id_] = self.stage(
                    id_, record, chapter["level"] + k * 4 // 5, mapID=map_, nextFBID=follower,
                    nextZXID=first + 8 if k == 4 else 0,
                    levelLimit=max(1, chapter["level"] - 2), mapType=0, costTili=COST[kind])
                drops = self.drops(record.get("drops", chapter["drops"]))
                self.table("fbDropInfo")[id_] = {"dropItems": drops}
                for drop in drops:
                    if kind:
                        self.sources.setdefault(drop["itemID"], []).append(id_)
                if "talk" in record:
                    self.talks[id_] = record["talk"]
            self.table("fbMapInfo")[map_] = {
                "mapID": map_, "mapName": chapter["name"], "mapNumber": f"第{'一二三四五六七八九'[n - 1]}章",
                "mapImage": f"chapter{n}", "headImage": f"chapter{n}_head",
                "preMapID": map_ - 1 if n > 1 else 0, "nextMapID": map_ + 1 if n < last else 0,
                "mapItems": self.spots(chapter, first, ROAD)}
            for star, award in zip((5, 10, 15), chapter["chests"]):
                self.table("fbCompleteAward")[f"{map_}_{star}"] = {
                    "coin": 1000 * star * n, "diamond": 4 * star, "awardItems": self.world.awards(award)}

    def spots(self, place, first, road):
        return [{"fbID": first + k, "posX": x, "posY": y, "art_resource": place["ground"],
                 "bgm_name": "boss_bgm" if place["stages"][k].get("kind") == "首" else "battle_bgm", "mapStage": 1}
                for k, (x, y) in enumerate(road[:len(place["stages"])])]

    def explorations(self, places, boss):
        for system, place in self.world.each("explore", places):
            n = system - 1000
            first = EXPLORE + 100 * n + 1
            for k, record in enumerate(place["stages"]):
                level = place["level"] + 6 * k
                stage = self.stage(first + k, record, level, costTili=8, levelLimit=level, star=k + 1,
                                   gainExp=20 * level,
                                   gainCoin=300 * level)
                self.every_day(stage)
                self.table("exploreFBInfo")[first + k] = stage
                self.table("exploreFBAward")[first + k] = {"dropItems": self.drops(place["drops"])}
            self.table("exploreMapInfo")[n] = {
                "mapName": place["name"], "mapImage": f"explore{n}", "mapItems": self.spots(place, first, TRAIL)}
            self.exploration(system, place, n)
        stage = self.stage(BOSS, boss, boss["level"], costTili=0, levelLimit=boss["level"], star=5, gainExp=0,
                           gainCoin=0)
        self.every_day(stage)
        self.table("exploreFBInfo")[BOSS] = stage
        self.exploration(1005, boss, 0)

    def exploration(self, system, place, map_):
        self.table("exploreConfig")[system] = {
            "id": system, "levelLimit": place["level"], "vipLimit": place["vip"], "mapID": map_,
            "pic": place["picture"],
            "slogan": place["slogan"], "systemUsage": place["usage"]}

    def every_day(self, stage):
        """Explorations could change with the weekday; these are the same all week."""
        stage["monsters"] = {"all": stage["monsters"]}
        stage["fbshow"] = {"all": {"showMonsterID": stage.pop("showMonsterID"),
                                   "showMonsterColor": stage.pop("showMonsterColor")}}

    def guild(self, places):
        for n, place in self.world.each("guild", places):
            map_, first = GUILD_MAP + n, GUILD + 100 * n + 1
            for k, record in enumerate(place["stages"]):
                self.table("GHfbInfo")[first + k] = self.stage(first + k, record, 10 * n + 4 * k + 6, mapID=map_)
                self.table("GHfbAward")[first + k] = {"dropItems": self.drops(place["drops"])}
            self.table("GHFbMapInfo")[map_] = {
                "mapNumber": f"第{'一二三四五六'[n - 1]}关", "mapName": place["name"], "mapImage": f"guild{n}",
                "headImage": f"guild{n}_head", "mapItems": self.spots(place, first, TRAIL)}

    def tower(self, tower):
        guards, signs = tower["guards"], tower["signs"]
        for n in range(1, 31):
            guard = guards[(n - 1) // 2]
            self.table("towerLayerConfig")[n] = {"condition": signs[n % len(signs)], "childMap": {
                str(d): {"towerCoin": (8 + n) * d, "goldCoin": 400 * (n + 4) * d, "name": ("", "", "强壮的",
                    "愤怒的")[d] + guard,
                         "zhanli": round(600 * 1.14 ** n * (0.7 + 0.3 * d)), "monster_level": 20 + n + 3 * (d - 1),
                         "showMonsterID": self.world.id(guard), "art_resource": tower["ground"],
                         "bgm_name": "battle_bgm", "mapStage": 1}
                for d in (1, 2, 3)}}
        for n, boss in enumerate(tower["bosses"], 1):
            self.table("towerBossConfig")[n] = {
                "showMonsterID": self.world.id(boss["enemy"]), "reamark": boss["text"], "art_resource": tower["ground"],
                "bgm_name": "boss_bgm", "mapStage": 1}
            self.table("towerBossFirstAwardConfig")[n] = {"awards": self.world.awards(f"钻石*{40 * n} 矿井币*{200 * n} 寻宝令*{n}")}
            self.table("towerBossNormalAwardConfig")[n] = {"awards": self.world.awards(f"金币*{5000 * n} 矿井币*{40 * n}")}
