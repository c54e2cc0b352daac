"""From the world's records to the tables: who needs whose names decides the order."""
import small
from forms import parts
from gear import Gear
from heroes import People
from places import Places

SYSTEM_TALKS = 40000000


def talk(world, lines):
    """Lines “name：words”; the first speaker stands on the left, the second on the right, and so on."""
    items, places = [], []
    for line in lines.strip().splitlines():
        name, words = parts("(.+?)：(.+)", line, "line of a talk")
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


# What must be said with what: a talk is told somewhere, once; a banner and the list of what is to come show a picture.
SYSTEM_NEEDS = {"talk": ("talkModule",), "talkModule": ("talk",), "way": ("picture",), "type": ("picture", "text")}


def system(id_, record):
    for field, others in SYSTEM_NEEDS.items():
        if missing := [other for other in others if field in record and other not in record]:
            raise ValueError(f"{field} without {' and '.join(missing)}")
    if "talk" in record and not ("screen" in record or "part" in record):
        raise ValueError("talk without a screen that tells it")
    return {"id": id_, "name": record["name"], "minLevel": record["level"], "bgMusic": record.get("music", ""),
            "talkID": SYSTEM_TALKS + id_ if "talk" in record else 0, "talkModule": record.get("talkModule", 0),
            "edition": record.get("edition", 0),
            **{field: record.get(field, "") for field in ("screen", "part", "way", "red")},
            "showPic": record.get("picture", ""), "showContent": record.get("text", ""),
            "showType": record.get("type", ""), "fightBackgroundMap": record.get("ground", ""),
            "fightBackgroudMusic": "battle_bgm" if "ground" in record else "", "mapStage": 1}


def tables(world):
    people, items, moneys = People(world), world.take("item"), world.take("money")
    for kind, things in (("item", items), ("money", moneys)):
        for id_, record in world.each(kind, things):
            world.named(record["name"], id_)
    gear = Gear(world)
    places = Places(world)

    systems = world.take("system")
    talks = places.talks | {id_: record["lines"] for id_, record in world.take("talk").items()}
    talks |= {SYSTEM_TALKS + id_: record["talk"] for id_, record in systems.items() if "talk" in record}
    return people.tables(gear) | gear.tables | places.tables | small.tables(world,
        len(places.tables["towerLayerConfig"])) | {
        "wupingConfig": {id_: item(id_, record) for id_, record in items.items()},
        "jingqianItem": {id_: money(record) for id_, record in moneys.items()},
        "sysOpen": {id_: system(id_, record) for id_, record in world.each("system", systems)},
        "fbTalkInfo": {id_: talk(world, text) for id_, text in world.each("talk", talks)},
    }
