"""What a player can be given, as the game's code lists it: the kinds of things (kind, its table, the field of its name), and the
numbers of the coins."""
import re
from pathlib import Path

LISTED = (Path(__file__).parents[2] / "src/net/thing_ids.h").read_text("utf-8")
KINDS = re.findall(r'\{thing::(\w+), "(\w+)", "(\w+)"', LISTED)
COINS = {name: int(id_) for name, id_ in re.findall(r"(\w+) = (104\d{5})", LISTED)}
