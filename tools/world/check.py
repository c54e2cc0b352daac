#!/usr/bin/env python3
"""Reads a content pack beside the code that uses it, and names what doesn't fit: check.py PACK SOURCES...

A broken table, a row that points to a missing id, a picture or sound that isn't there, a field that no code reads
(unread.txt has those that only belong to the format), one that a row lacks and others like it have (optional.txt has
those that may be left out), one that additions.txt knows and no row has; an element of a layout that nobody draws, a picture
that it shows and no recipe makes, an outlet that no layout has, a table that code asks for and nobody wrote.
"""
import json
import re
import sys
import xml.etree.ElementTree as xml
from pathlib import Path

from things import KINDS

CARDS, STAGES, EFFECTS = ["cardInfo"], ["fbInfo", "exploreFBInfo", "GHfbInfo"], ["clientSkillTexiaoConfig"]
GEAR, SOUNDS = ["equipConfig"], ["clientSoundConfig"]
THINGS = [table for _, table, _ in KINDS] + ["fbDropLibao"]
# A field with this name holds an id of one of these tables, or several; 0, -1 and "" are none.
POINTS = {field: tables for tables, fields in [
    (THINGS, "itemID needItemID itemId needSuipianID suipianID displayId"),
    (GEAR, "toStone needEquips taozhuangList beishiID"),
    (CARDS, "cardID cardId relatedCardId jibanCardID monsterID showMonsterID speaker"),
    (STAGES, "fbID nextFBID nextZXID"),
    (EFFECTS, "skill_attacker_effect skill_attacker_bomb skill_beattacker_effect skill_beattacker_buff"),
    (SOUNDS, "attack_sound beattack_sound"),
    (["equipTaozhuangConfig"], "taozhuangID"), (["fbMapInfo"], "preMapID nextMapID"), (["fbTalkInfo"], "talkID"),
    (["technologyConfig"], "techId"), (["cityConfig"], "neighborCityId"),
] for field in fields.split()}
# The pictures that a field names, in any table or in one.
PICTURES = {field: patterns.split() for field, patterns in {
    **{f"{table}.resourceID": "{}.png" for table in THINGS},   # but for those below
    "art_resource": "{}_0.jpg {}_1.jpg", "fightBackgroundMap": "{}_0.jpg {}_1.jpg", "mapImage": "{}.jpg",
    "headImage": "{}.png", "image": "{}.png", "showPic": "{}.png", "iconInRepair": "{}.png", "iconInOpen": "{}.png",
    "bagIcon": "item_{}.png", "effect_name": "{}_01.png", "skill_name_res": "{}.png", "resouceID": "{}.png",
    "cardInfo.resourceID": "head_{}.png card_{}.png fight_{}.png", "equipConfig.resourceID": "equip_{}.png",
    "wupingConfig.resourceID": "item_{}.png", "chengjiu.resourceID": "cj_{}.png",
    "cardTalentConfig.resourceID": "{}.png", "rechargeActivityConfig.resourceID": "{}.png",
    "dailyTask.resourceID": "rw_{}.png", "exploreConfig.pic": "{}.png", "countryConfig.pic": "item_{}.png",
    "technologyConfig.pic": "{}.png", "clientSystemConfig.picture": "{}.png",
}.items()}
# Fields that list screens, and fields that list red dots; a layout must have them.
SCREENS, DOTS = ("clientSystemConfig.screen", "clientSystemConfig.way"), ("clientSystemConfig.red",)
SAID = ("clientSystemConfig.talksAt", "technologyConfig.addPropID")   # what code speaks of
MUSIC = {"bgMusic": "ui_sound", "bgm_name": "ui_sound", "voice": "ui_sound", "skill_voice": "ui_sound",
         "fightBackgroudMusic": "ui_sound", "sound_name": "skill/sound"}
# Elements of layouts besides the kinds in layout_kinds.cpp.
OTHER_ELEMENTS = set("layout part slot repeat timeline track key".split())
OUTLET = re.compile(r'\b(?:outlet|button|bind|get<\w+>|rows<[^>]*>)\(\s*"(\w+)"(?:\)|, [\[{\w])', re.ASCII)
PICTURE = re.compile(r'="([^"{}]+\.(?:png|jpg))"')
TABLE = re.compile(r'\bconfig\(\)\s*\.table\(\s*"(\w+)"', re.ASCII)
SOUND = re.compile(r'\b(?:sound|playUISound|playFanfare|playUIMusic)\("(\w+)"')


def fields(value, path=""):
    """Gives (path, name, value) of every plain field of a table. Keys that are ids name rows and are no fields."""
    if isinstance(value, dict):
        for key, inner in value.items():
            yield from fields(inner, f"{path}.{key}" if path else key)
    elif isinstance(value, list):
        for n, inner in enumerate(value):
            yield from fields(inner, f"{path}[{n}]" if isinstance(inner, (dict, list)) else path)
    else:
        yield path, re.sub(r"\[\d+\]", "", path).rpartition(".")[2], value


def read(folder, problems):
    tables = {}
    for file in sorted(folder.glob("*.json")):
        try:
            tables[file.stem] = json.loads(file.read_text("utf-8"))
        except ValueError as error:
            problems.append(f"{file.name} is broken: {error}")
    return tables


class Pack:
    """What tables may name: pictures, sounds, screens, red dots, and the fields that the code reads."""

    def __init__(self, folder, sources):
        self.folder = Path(folder)
        sheets = "".join(sheet.read_text("utf-8") for sheet in self.folder.rglob("*.plist"))
        self.frames = set(re.findall(r'<f n="([^"]+)"', sheets))
        files = [file for source in sources for file in Path(source).rglob("*") if file.suffix in (".cpp", ".h")]
        self.code = {file: file.read_text("utf-8") for file in files}
        self.read = {name for text in self.code.values() for name in re.findall(r'"(\w+)"', text)}
        self.layouts = {file: file.read_text("utf-8") for file in sorted((self.folder / "layouts").rglob("*.xml"))}

        self.screens = {file.stem for file in self.layouts}
        self.dots = {dot for text in self.layouts.values() for dots in re.findall(r'red="([^"]*)"', text)
                     for dot in dots.split()}

    def has_sound(self, name):
        return any((self.folder / (name + ending)).exists() for ending in (".ogg", ".wav"))


def unread(tables, pack):
    """Gives for each table the fields that no code reads, with the first place of each."""
    found = {}
    for name, table in tables.items():
        for path, field, _ in fields(table):
            if field not in pack.read and not field.isdigit():
                found.setdefault(name, {}).setdefault(field, path)
    return found


def rows(value, path="", kind=""):
    """Gives (kind, path, row) of every record in a table, however deep. Records that stand side by side, or in the same field
    of such records, are of one kind."""
    if isinstance(value, list):
        for n, inner in enumerate(value):
            yield from rows(inner, f"{path}[{n}]", kind + "*")
    elif isinstance(value, dict):
        are_rows = value and all(isinstance(inner, dict) for inner in value.values())
        if not are_rows:
            yield kind, path, value
        for key, inner in value.items():
            yield from rows(inner, f"{path}.{key}" if path else key, kind + ("*" if are_rows else f".{key}"))


def check_gaps(name, table, optional):
    """Finds rows without a field that others of their kind have, or with a text in place of a number: code would read 0 or ""."""
    kinds = {}
    for kind, path, row in rows(table):
        kinds.setdefault(kind, []).append((path, row))
    for alike in kinds.values():
        for field in {field: None for _, row in alike for field in row if not field.isdigit()}:
            if field not in optional and (lacking := [path for path, row in alike if field not in row]):
                yield f"{name}.json: {' '.join(lacking[:3])}: no “{field}”, which others have"
            texts = [path for path, row in alike if isinstance(row.get(field), str)]
            others = [path for path, row in alike if field in row and not isinstance(row[field], str)]
            if odd := min(texts, others, key=len):
                yield f"{name}.json: {' '.join(odd[:3])}: “{field}” is a text in some rows and none in others"


def composed(layouts):
    """Gives a pattern for the names that are put together: a part's “${side}Nod” with each side that its users say."""
    said = {}   # by part and parameter: (who says it, what)
    for file, text in layouts.items():
        for part, parameters in re.findall(r'<(\w+)((?:\s+\w+="[^"]*")+)', text):
            for name, value in re.findall(r'(\w+)="([\w${}]+)"', parameters):
                said.setdefault((part, name), set()).add((file.stem, value))

    def pattern(layout, word):
        def filled(hole):
            return "(?:" + "|".join({r"\d*", *(pattern(*each) for each in said.get((layout, hole[1]), ()))}) + ")"
        return re.sub(r"\$?\{(\w+)[^}]*\}", filled, word)

    return re.compile("|".join({pattern(file.stem, word) for file, text in layouts.items()
                                for word in re.findall(r'="([\w$]*\{[\w${}]*)"', text)}))


def check_names(pack):
    """Finds elements that are neither a kind of node nor a part, pictures that only layouts know, outlets that no layout has,
    and tables and sounds that only the code knows."""
    kinds = next(text for file, text in pack.code.items() if file.name == "layout_kinds.cpp")
    known = set(re.findall(r'\{"(\w+)", ', kinds)) | OTHER_ELEMENTS | {file.stem for file in pack.layouts}
    for file, text in pack.layouts.items():
        said = re.sub(r"<!--.*?-->", "", text, flags=re.S)
        yield from (f"{file.name}: unknown element {element}" for element in sorted(set(re.findall(r"<(\w+)", said)) - known))
        yield from (f"{file.name}: no picture {picture}" for picture in sorted(set(PICTURE.findall(said)) - pack.frames))
    # A name may also be handed to a part, in any of its parameters, or be put together there.
    words = {word for text in pack.layouts.values() for word in re.findall(r'="([^"]*)"', text)}
    put_together = composed(pack.layouts)
    for file, text in pack.code.items():
        for name in sorted(set(OUTLET.findall(text)) - words):
            if not put_together.fullmatch(name):
                yield f"{file.name}: no layout has the outlet {name}"
        for name in sorted(set(TABLE.findall(text))):
            if not (pack.folder / "config" / f"{name}.json").exists():
                yield f"{file.name}: no table {name}"
        for name in SOUND.findall(text):
            if not pack.has_sound(f"ui_sound/{name}"):
                yield f"{file.name}: no sound ui_sound/{name}"


def check_gifts(pack):
    """Finds kinds of things that the server can't give: it would fail when a player wins one."""
    lists = [row for file, text in pack.code.items() if file.suffix == ".cpp"
             for row in re.findall(r"^const GoodsKind ([^;]+)", text, re.M)]
    given = re.findall(r"[({]thing::(\w+),", " ".join(lists))
    yield from (f"thing_ids.h: no GoodsKind in server/features gives thing::{kind}" for kind, *_ in KINDS if kind not in given)


def check_talks(systems, pack):
    """Finds talks without a module of their own. The server remembers by its module that a talk was told."""
    lessons = next(text for file, text in pack.code.items() if file.name == "lessons.h")
    taken = {module: "the tutorial" for module in [*range(1, 10), *map(int, re.findall(r"k\w+Guide = (\d+)", lessons))]}
    for id_, system in systems.items():
        if (module := system["talkModule"]) in taken:
            free = max([*taken, *(other["talkModule"] for other in systems.values())]) + 1
            yield f"clientSystemConfig.json: {id_}.talkModule: {module} is that of {taken[module]}; {free} is free"
        elif module:
            taken[module] = f"system {id_}"


def check_prices(moneys, pack):
    """Finds buttons that have a coin and don't say that they cost something: whoever taps in haste would pay by them."""
    coins = {"${coin}.png", *(f"{money['resourceID']}.png" for money in moneys.values())}
    for file, text in pack.layouts.items():
        for button in xml.fromstring(text).iter("button"):
            if not button.get("costs") and coins & {sprite.get("frame") for sprite in button.iter("sprite")}:
                yield f'{file.name}: {button.get("name")} has a coin, and no costs="true"'


def check(config, pack):
    problems, unneeded, optional = [], listed("unread.txt"), listed("optional.txt")
    tables = read(config, problems)
    if not tables:
        problems.append(f"{config} holds no tables")
    for name, table in tables.items():
        problems += check_gaps(name, table, optional.get(name, ()))
        for path, field, value in fields(table):
            where = f"{name}.json: {path}"
            if (targets := POINTS.get(field)) and value not in (0, -1, ""):
                problems += [f"{where}: nothing has the id {one}" for one in str(value).split(",")
                             if not any(one in tables.get(target, {}) for target in targets)]
            for pattern in PICTURES.get(field) or PICTURES.get(f"{name}.{field}", []):
                if value != "" and pattern.format(value) not in pack.frames:
                    problems.append(f"{where}: no picture {pattern.format(value)}")
            for lists, known, what in ((SCREENS, pack.screens, "screen"), (DOTS, pack.dots, "red dot"),
                                       (SAID, pack.read, "screen or word of the code")):
                if f"{name}.{field}" in lists:
                    problems += [f"{where}: no {what} {one}" for one in value.split() if one not in known]
            if (folder := MUSIC.get(field)) and value and not pack.has_sound(f"{folder}/{value}"):
                problems.append(f"{where}: no sound {folder}/{value}")
    problems += [f"additions.txt: {name}.json has no “{field}”" for name, names in listed("additions.txt").items()
                 for field in names if not any(field in row for _, _, row in rows(tables.get(name, {})))]
    problems += [*check_gifts(pack), *check_talks(tables.get("clientSystemConfig", {}), pack),
                 *check_prices(tables.get("jingqianItem", {}), pack)]
    for name, missing in unread(tables, pack).items():
        problems += [f"{name}.json: {path}: no code reads “{field}”" for field, path in missing.items()
                     if field not in unneeded.get(name, ())]
    return problems


def listed(file):
    """Reads a list of fields: in each line a table and some of its fields."""
    lines = Path(__file__).with_name(file).read_text("utf-8").splitlines()
    return {name: names for name, *names in map(str.split, lines)}


if __name__ == "__main__":
    folder, *sources = sys.argv[1:]
    pack = Pack(folder, sources)
    if problems := [*check(pack.folder / "config", pack), *check_names(pack)]:
        sys.exit("\n".join(problems))
