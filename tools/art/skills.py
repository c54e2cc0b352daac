"""Prints a recipe for the name picture of every hero's great skill, from the world's sources."""
import sys
import tomllib
from pathlib import Path

WIDEST = 200   # over a card in an outer column, with the whole name on the screen

for file in sorted(Path(sys.argv[1]).rglob("*.toml")):
    for id_, hero in tomllib.loads(file.read_text("utf-8")).get("hero", {}).items():
        if "skill" in hero:
            print("skill", id_, hero["skill"], f"size={min(54, WIDEST // len(hero['skill']))}")
