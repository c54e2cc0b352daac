"""Makes the tables from the world's records, in such an order that a name is known before others use it."""
import small
from gear import Gear
from heroes import People
from places import Places
from things import KINDS

SYSTEM_TALKS = 40000000
OPENED, CHOICE = 1, 6   # how a thing is used: one that holds something is opened, or the player chooses from it
ELSEWHERE = 2, 3, 5     # or the bag leads to another screen


def item(world, id_, record):
    """A thing that is opened says what it `holds`. The two boxes of `treasure` and those to choose from say it elsewhere."""
    held = {"awards": world.awards(record["holds"])} if "holds" in record else {}
    use = record.get("use", OPENED if held else 0)
    if use not in (0, OPENED, CHOICE, *ELSEWHERE):
        raise ValueError(f"use = {use} leads nowhere")
    boxes = [box["name"] for box in world.sections["treasure"].values()]
    if (use == OPENED) != (bool(held) or record["name"] in boxes):
        raise ValueError(f"use = {use} {'with' if held else 'without'} holds")
    if use == CHOICE and id_ not in world.sections["choiceBoxConfig"]:
        raise ValueError(f"use = {use} without a choiceBoxConfig.{id_}")
    return held | {
        "itemID": id_, "itemName": record["name"], "desc": record["text"], "colorID": record["quality"],
        "resourceID": str(record.get("picture", id_)), "canUse": use, "number": record.get("gives", 0),
        "sellPrice": record["price"]}


def money(record):
    return {"itemName": record["name"], "desc": record["text"], "resourceID": record["picture"]}


# Fields that need others: a talk is told only once, which its module remembers; banners and lists show a picture; what stands in
# sysOpen needs a level, without which there is no row.
SYSTEM_NEEDS = {"name": ("level",), "level": ("name",), "talk": ("talkModule", "level"), "talkModule": ("talk",),
                "way": ("picture",), "type": ("picture", "text", "level"), "music": ("level",), "ground": ("level",)}


def opened(id_, record):
    """What any server says of a system: when it opens, how it looks in a list, its talk, music and ground."""
    return {"id": id_, "name": record["name"], "minLevel": record["level"], "bgMusic": record.get("music", ""),
            "talkID": SYSTEM_TALKS + id_ if "talk" in record else 0,
            "showPic": record.get("picture", ""), "showContent": record.get("text", ""),
            "showType": record.get("type", ""), "fightBackgroundMap": record.get("ground", ""),
            "fightBackgroudMusic": "battle_bgm" if "ground" in record else "", "mapStage": 1}


def known(record):
    """What the client knows by itself of the system with this id, whatever server opens it."""
    for field, others in SYSTEM_NEEDS.items():
        if missing := [other for other in others if field in record and other not in record]:
            raise ValueError(f"{field} without {' and '.join(missing)}")
    teller = record.get("part", record.get("screen", "")) if "talk" in record else ""
    if "talk" in record and not teller:
        raise ValueError("talk without a screen that tells it")
    return {"talksAt": teller, "talkModule": record.get("talkModule", 0), "edition": record.get("edition", 0),
            **{field: record.get(field, "") for field in ("screen", "way", "picture", "red")}}


def tables(world):
    people, items, moneys = People(world), world.take("item"), world.take("money")
    for kind, things in (("item", items), ("money", moneys)):
        for id_, record in world.each(kind, things):
            world.named(record["name"], id_)
    for _, table, name in KINDS:   # other kinds stand in the sources as in their table
        for id_, record in world.each(table, world.sections.get(table, {})):
            world.named(record[name], id_)
    gear = Gear(world)
    places = Places(world)
    things = {id_: item(world, id_, record) for id_, record in world.each("item", items)}

    systems = world.take("system")
    talks = places.talks | {id_: world.talk(record["lines"]) for id_, record in world.each("talk", world.take("talk"))}
    talks |= {SYSTEM_TALKS + id_: world.talk(record["talk"]) for id_, record in world.each("system", systems) if "talk" in record}
    return people.tables(gear) | gear.tables | places.tables | small.tables(world,
        len(places.tables["towerLayerConfig"])) | {
        "wupingConfig": things,
        "jingqianItem": {id_: money(record) for id_, record in moneys.items()},
        "clientSystemConfig": {id_: known(record) for id_, record in world.each("system", systems)},
        "sysOpen": {id_: opened(id_, record) for id_, record in world.each("system", systems) if "level" in record},
        "fbTalkInfo": talks,
    }
