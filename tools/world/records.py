"""What one record of the world makes in several tables: a hero is a card, its fragments and its ranks; a talk its lines."""

RACES = ["", "人", "猫", "机", "骨", "龙", "守"]
TYPES = ["", "力", "敏", "智"]
VOICES = ["", "human", "cat", "machine", "bone", "dragon", "guardian"]
HERO, MONSTER = 2, 1   # the card table's own words for them
SYSTEM_TALKS = 40000000


def fragment(id_):
    return int("105" + str(id_)[3:])


def hero(world, id_, record, kind):
    race, type_ = RACES.index(record["race"]), TYPES.index(record["type"])
    star = record["star"]
    card = {
        "id": id_, "cardName": record["name"], "cardDesc": record["story"], "cardType": kind,
        "resourceID": str(record.get("picture", id_)), "colorID": record["quality"], "raceID": race, "typeID": type_,
        "star": star, "leader": int(record.get("leader", False)), "gender": int(record.get("gender") != "女"),
        "voice": f"voice_{VOICES[race]}" + ("_f" if record.get("gender") == "女" else ""),
        "basicImage": int(kind == HERO and star <= 3),
        "skillID": 10200001, "zhudongSkillName": record.get("skill", ""), "zhudongSkillDesc": "",
        "beidongSkillName": record.get("passive", ""), "beidongSkillDesc": "",
        "suipianID": fragment(id_), "equipNum": 1, "hasBeishi": 1,
        # Health against attack, growth, and what the fight adds to them.
        "ratio": record.get("tough", (0, 0.04, 0, -0.02)[type_]), "growType": max(1, star - 2),
        "xueliangRate": 1, "gongjiRate": 1,
        "speed": record.get("speed", (0, 90, 120, 100)[type_] + 4 * star), "fangyu": (0, 30, 18, 14)[type_] + 3 * star,
    }
    return card


def talk(world, lines):
    """Lines “name：words”; the first speaker stands on the left, the second on the right, and so on."""
    items, places = [], []
    for line in lines.strip().splitlines():
        name, words = line.split("：", 1)
        if name not in places:
            places.append(name)
        items.append({"order": len(items) + 1, "speaker": world.id(name), "voice": "",
                      "pos": places.index(name) % 4 + 1, "content": words})
    return {"talkItems": items}


def item(id_, record):
    return {"itemID": id_, "itemName": record["name"], "desc": record["text"], "colorID": record["quality"],
            "resourceID": str(record.get("picture", id_)), "canUse": record.get("use", 0),
            "number": record.get("gives", 0), "sellPrice": record["price"]}


def money(record):
    return {"itemName": record["name"], "desc": record["text"], "resourceID": record["picture"]}


def system(id_, record):
    return {"id": id_, "name": record["name"], "minLevel": record["level"], "bgMusic": record.get("music", ""),
            "talkID": SYSTEM_TALKS + id_ if "talk" in record else 0,
            "showPic": record.get("picture", ""), "showContent": record.get("text", ""),
            "showType": record.get("type", ""), "fightBackgroundMap": record.get("ground", ""),
            "fightBackgroudMusic": "battle_bgm" if "ground" in record else "", "mapStage": 1}


def tables(world):
    """The tables of the world's own sections; what is left in the world are tables as they stand."""
    sections = {name: {int(id_): record for id_, record in world.take(name).items()}
                for name in ("hero", "monster", "item", "money", "system", "talk")}
    for name in ("hero", "monster", "item", "money"):
        for id_, record in sections[name].items():
            world.named(record["name"], id_)
    cards = {id_: hero(world, id_, record, HERO) for id_, record in sections["hero"].items()}
    pieces = {fragment(id_): {"id": fragment(id_), "name": card["cardName"] + "碎片", "show": 1,
                              "desc": f"集齐后可以请来{card['cardName']}。"} for id_, card in cards.items()}
    cards |= {id_: hero(world, id_, record, MONSTER) for id_, record in sections["monster"].items()}
    talks = {id_: record["lines"] for id_, record in sections["talk"].items()}
    talks |= {SYSTEM_TALKS + id_: record["talk"] for id_, record in sections["system"].items() if "talk" in record}
    return {
        "cardInfo": cards,
        "cardSuipian": pieces,
        "wupingConfig": {id_: item(id_, record) for id_, record in sections["item"].items()},
        "jingqianItem": {id_: money(record) for id_, record in sections["money"].items()},
        "sysOpen": {id_: system(id_, record) for id_, record in sections["system"].items()},
        "fbTalkInfo": {id_: talk(world, lines) for id_, lines in talks.items()},
    }
