"""The kinds of things that a player can be given: (kind, its table, the field of its name), as the game's code lists them."""
import re
from pathlib import Path

KINDS = re.findall(r'\{thing::(\w+), "(\w+)", "(\w+)"', (Path(__file__).parents[2] / "src/net/thing_ids.h").read_text("utf-8"))
