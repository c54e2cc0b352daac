#!/usr/bin/env python3
"""Turns the world's sources, content/world/**/*.toml, into the tables that the game reads: config/*.json.

    world.py SOURCES OUT

content/world/README.md tells how the sources are written. What one record makes in several tables is in records.py.
"""
import json
import math
import sys
import tomllib
from contextlib import contextmanager
from pathlib import Path

import forms
import places
import records
import sources

AWARDS = {"award", "awards", "awardItems", "dropItems"}
FORMULA = {"__builtins__": {}, "min": min, "max": max, "round": round, "floor": math.floor}


class World:
    """Holds all sources: the sections by name, in each the records by id, and the id that belongs to each name."""

    def __init__(self):
        self.sections, self.ids, self.files, self.at = {}, {}, {}, ""

    def read(self, folder):
        for file in sorted(Path(folder).rglob("*.toml")):
            self.at = f"{file}: "
            for name, section in tomllib.loads(file.read_text("utf-8-sig")).items():   # some editors begin with a mark
                self.add(file, name, section)
        self.at = ""

    def add(self, file, name, section):
        self.files[name] = file
        if isinstance(section, list):
            self.sections[name] = section
            return
        merged = self.sections.setdefault(name, {})
        for id_, record in section.items():
            id_ = int(id_) if id_.isdigit() else id_
            if id_ in merged:
                raise ValueError(f"{name} {id_} stands twice, also in {self.files[name, id_]}")
            merged[id_], self.files[name, id_] = record, file

    def take(self, name):
        """Gives the records of a section and takes it out: what is left in the end are tables as they stand."""
        section = self.sections.pop(name, {})
        for id_, record in self.each(name, section):
            if name in forms.NUMBERS:
                forms.within(forms.NUMBERS[name].format(len(section)), id_, "its number")
            forms.compare(name, record)
        return section

    def each(self, name, section):
        """Gives the records one by one, and remembers where they stand: an error names that place."""
        around = self.at
        for id_, record in section.items():
            self.at = f"{self.files.get((name, id_), '')}: {name} {id_}: "
            yield id_, record
        self.at = around

    @contextmanager
    def single(self, name):
        """Takes out a section that is one record, and remembers it as `each` does while it is used."""
        around, self.at = self.at, f"{self.files.get(name, '')}: {name}: "
        section = self.sections.pop(name, {})
        forms.compare(name, section)
        yield section
        self.at = around

    def named(self, name, id_):
        if self.ids.setdefault(name, id_) != id_:
            raise ValueError(f"“{name}” names both {self.ids[name]} and {id_}")

    def id(self, name):
        if name not in self.ids:
            raise ValueError(f"nothing is called “{name}”")
        return self.ids[name]

    def award(self, id_, count, colour=0):
        return {"itemID": id_, "itemNum": count, "itemColor": colour}

    def awards(self, text):
        """Turns “金币*500 火焰剑@4” into award records: what, how many, and its quality if that isn't the usual one."""
        found = []
        for part in text.split():
            name, count, colour = forms.parts(r"([^*@]+)(?:\*([1-9]\d*))?(?:@(\d))?", part, "award")
            found.append(self.award(self.id(name), int(count or 1), int(colour or 0)))
        return found

    def talk(self, lines):
        """Reads a talk's “name：words”. Speakers stand left and right by turns, in the order in which they first speak."""
        items, speakers = [], []
        for line in lines.strip().splitlines():
            name, words = forms.parts("(.+?)：(.+)", line, "line of a talk")
            if name not in speakers:
                speakers.append(name)
            items.append({"order": len(items) + 1, "speaker": self.id(name), "voice": "",
                          "pos": speakers.index(name) % 4 + 1, "content": words})
        return {"talkItems": items}

    def value(self, key, value, row):
        """Gives a value as the game reads it: the id for “@name”, the result for “=formula”, the records for a text of awards."""
        if isinstance(value, dict):
            return self.table(value, row)
        if isinstance(value, list):
            return [self.value(key, inner, row) for inner in value]
        if not isinstance(value, str):
            return value
        if key in AWARDS:
            return self.awards(value)
        if value.startswith("="):
            return self.reckon(key, value[1:], row)
        return self.id(value[1:]) if value.startswith("@") else value

    def reckon(self, key, formula, row):
        try:
            return plain(eval(formula, FORMULA, row))
        except Exception as error:   # of any kind, as the formula's author made it
            raise ValueError(f"{key}: “={formula}” can't be worked out: {error}") from None

    def table(self, source, row):
        """Gives a table or a record. With `rows = "1..60"` its formulas are worked out for each n, and make one record each."""
        if "rows" not in source:
            return {key: self.value(key, value, row) for key, value in source.items()}
        first, last = map(int, forms.parts(r"(\d+)\.\.(\d+)", source["rows"], "range of rows, such as “1..60”"))
        made = {}
        for n in range(first, last + 1):
            record = {"n": n}
            for key, value in source.items():
                if key != "rows":
                    record[key] = self.value(key, value, record)
            made[record.pop("key", n)] = record
            del record["n"]
        return made


def plain(value):
    if isinstance(value, str):
        return value
    return int(value) if value == int(value) else round(value, 4)


def build(world):
    tables, found = records.tables(world), world.take("found")
    for name, source in world.sections.items():   # what is left are tables as they stand
        world.at = f"{world.files[name]}: {name}: "
        tables[name] = world.value(name, source, {})
    world.at = ""
    places.measure(tables)
    return tables | {"itemDrop": sources.table(tables, found)}


def write(tables, out):
    out.mkdir(parents=True, exist_ok=True)
    for old in out.glob("*.json"):
        if old.stem not in tables:
            old.unlink()
    for name, table in tables.items():
        (out / f"{name}.json").write_text(json.dumps(table, ensure_ascii=False, separators=(",", ":")), "utf-8")


def reason(error):
    return f"there is no {error}" if isinstance(error, KeyError) else str(error)


def main(folder, out):
    world = World()
    try:
        world.read(folder)
        write(build(world), Path(out))
    except Exception as error:   # of any kind: the author needs to know where
        sys.exit(f"{world.at}{reason(error)}")


if __name__ == "__main__":
    main(*sys.argv[1:])
