#!/usr/bin/env python3
"""Turns the world's sources, content/world/**/*.toml, into the tables that the game reads: config/*.json.

    world.py SOURCES OUT

content/world/README.md tells how the sources are written. What one record makes in several tables is in records.py.
"""
import json
import math
import re
import sys
import tomllib
from pathlib import Path

import records

AWARDS = {"award", "awards", "awardItems", "dropItems"}
FORMULA = {"__builtins__": {}, "min": min, "max": max, "round": round, "floor": math.floor}


class World:
    """All sources merged: sections by name, their records by id, and every name's id."""

    def __init__(self, folder):
        self.sections, self.ids, self.where = {}, {}, {}
        for file in sorted(Path(folder).rglob("*.toml")):
            for name, records_ in tomllib.loads(file.read_text("utf-8")).items():
                self.where[name] = file
                if isinstance(records_, list):
                    self.sections[name] = records_
                    continue
                section = self.sections.setdefault(name, {})
                if twice := section.keys() & records_.keys():
                    raise ValueError(f"{file}: {name} {sorted(twice)[0]} stands twice")
                section.update(records_)

    def take(self, name):
        return self.sections.pop(name, {})

    def named(self, name, id_):
        if self.ids.setdefault(name, id_) != id_:
            raise ValueError(f"“{name}” names both {self.ids[name]} and {id_}")

    def id(self, name):
        if name not in self.ids:
            raise ValueError(f"nothing is called “{name}”")
        return self.ids[name]

    def awards(self, text):
        """“金币*500 火焰剑@4” as the game's award records: what, how many, and a quality of its own."""
        found = []
        for part in text.split():
            name, count, colour = re.fullmatch(r"([^*@]+)(?:\*(\d+))?(?:@(\d))?", part).groups()
            found.append({"itemID": self.id(name), "itemNum": int(count or 1), "itemColor": int(colour or 0)})
        return found

    def value(self, key, value, row):
        """A value as the game reads it: “@name” is an id, “=formula” a number, an award text its records."""
        if isinstance(value, dict):
            return self.table(value, row)
        if isinstance(value, list):
            return [self.value(key, v, row) for v in value]
        if not isinstance(value, str):
            return value
        if key in AWARDS:
            return self.awards(value)
        if value.startswith("="):
            return plain(eval(value[1:], FORMULA, row))
        return self.id(value[1:]) if value.startswith("@") else value

    def table(self, source, row=None):
        """A table or record. `rows = "1..60"` stands for one record for each n, worked out by its formulas."""
        if "rows" not in source:
            return {key: self.value(key, value, row or {}) for key, value in source.items()}
        first, last = map(int, source["rows"].split(".."))
        made = {}
        for n in range(first, last + 1):
            record = {"n": n}
            for key, value in source.items():
                if key != "rows":
                    record[key] = self.value(key, value, record)
            made[str(record.pop("key", n))] = record
            del record["n"]
        return made


def plain(value):
    if isinstance(value, str):
        return value
    return int(value) if value == int(value) else round(value, 4)


def build(folder):
    world = World(folder)
    tables = records.tables(world)
    for name, source in world.sections.items():
        try:
            tables[name] = world.value(name, source, {})
        except Exception as error:
            raise ValueError(f"{world.where[name]}: {name}: {error}") from error
    return tables


def main(folder, out):
    out = Path(out)
    out.mkdir(parents=True, exist_ok=True)
    tables = build(folder)
    for old in out.glob("*.json"):
        if old.stem not in tables:
            old.unlink()
    for name, table in tables.items():
        (out / f"{name}.json").write_text(json.dumps(table, ensure_ascii=False, separators=(",", ":")), "utf-8")


if __name__ == "__main__":
    try:
        main(*sys.argv[1:])
    except ValueError as error:
        sys.exit(f"world: {error}")
