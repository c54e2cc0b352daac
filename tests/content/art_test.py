"""The art builder, from recipes to sheets: art_test.py BUILDER PACKAGE"""
import re
import subprocess
import sys
import tempfile
import unittest
from pathlib import Path

BUILDER, PACKAGE = sys.argv[1:3]
DRAWINGS = {
    "defs": "",
    "tile": '<!-- face=#ff0000 low=${dark(face,50)} -->\n<rect width="${w}" height="${h/2}" fill="${face}"/><rect y="${h/2}" width="${w}" height="${h/2}" fill="${low}"/>',
}


class Art(unittest.TestCase):
    def setUp(self):
        self.temporary = tempfile.TemporaryDirectory(prefix="My Games (1)'s ")
        self.addCleanup(self.temporary.cleanup)
        self.folder = Path(self.temporary.name)
        self.out = self.folder / "out"
        (self.folder / "svg").mkdir()
        for name, drawing in DRAWINGS.items():
            (self.folder / "svg" / f"{name}.svg").write_text(drawing)
        self.write("shared.txt", "define twin ID size=10\n  a_${ID}.png ${size}x${size*2} svg tile\nend\n")

    def write(self, name, text):
        (self.folder / name).write_text(text)
        return str(self.folder / name)

    def art(self, *words):
        return subprocess.run([BUILDER, *map(str, words)], capture_output=True, text=True)

    def build(self, text):
        return self.art(self.out, PACKAGE, self.folder / "shared.txt", self.write("room.art", text))

    def frames(self, sheet):
        found = re.findall(r'<f n="([^"]+)" t="([^"]+)" r="([^"]+)"(?: s="([^"]+)")?(?: c="([^"]+)")?', (self.out / sheet).read_text())
        return {name: (page, tuple(map(int, box.split(","))), scale, edges) for name, page, box, scale, edges in found}

    def test_sheets_say_where_pictures_lie(self):
        self.assertEqual(self.build("sheet a.plist pages=both\nx{08..10}.png 20x10/4,2 svg tile face={#fff000,#00ff00,#0000ff}\n"
                                    "sheet b/c.plist pages=both scale=1\ntwin 7 size=30\n").stderr, "")
        frames = self.frames("a.plist")
        self.assertEqual(list(frames), ["x08.png", "x09.png", "x10.png"])
        for page, (x, y, w, h), scale, edges in frames.values():
            self.assertEqual((page, w, h, scale, edges), ("pages/room-both1.qoi", 40, 20, "2", "8,4,8,4"))
        page, box, scale, _ = self.frames("b/c.plist")["a_7.png"]
        self.assertEqual((page, box[2:], scale), ("pages/room-both1.qoi", (30, 60), ""))
        boxes = [f[1] for f in frames.values()] + [box]
        for i, (x, y, w, h) in enumerate(boxes):   # room for the repeated edge, two pixels on each side of both
            self.assertTrue(x >= 2 and y >= 2)
            for u, v, s, t in boxes[:i]:
                self.assertTrue(x >= u + s + 4 or u >= x + w + 4 or y >= v + t + 4 or v >= y + h + 4)

    def test_what_a_recipe_no_longer_makes_is_removed(self):
        self.build("sheet old.plist\nx.png 8x8 svg tile\n")
        self.build("sheet new.plist\nx.png 8x8 svg tile\n")
        self.assertFalse((self.out / "old.plist").exists())
        self.assertTrue((self.out / "new.plist").exists())

    def test_the_build_learns_which_drawings_a_room_uses(self):
        self.build("sheet a.plist\nx.png 8x8 svg tile\n")
        noted = (self.out / "pages/room.files.d").read_text()
        self.assertIn(str(self.folder / "svg/tile.svg").replace(" ", "\\ "), noted)

    def test_mistakes_are_named_with_their_line(self):
        for text, words in {
            "sheet a.plist\n\nx.png 8x8 svg none\n": ["room.art:3", "none.svg"],
            "sheet a.plist\nx.png 8x8 art no/such.png\n": ["room.art:2", "no/such.png"],
            "sheet a.plist\ntwin 1 2 3\n": ["room.art:2", "'3' is too much"],
            "sheet a.plist\nx.png 8xtall svg tile\n": ["room.art:2", "'tall' is not a number"],
            "sheet a.plist\nx.png 3000x8 svg tile\n": ["room.art:2", "larger than a page"],
        }.items():
            result = self.build(text)
            self.assertEqual(result.returncode, 1, text)
            for word in words:
                self.assertIn(word, result.stderr)

    def test_a_name_stands_once(self):
        one, two = self.write("one.art", "sheet a.plist\nx.png 8x8 svg tile\n"), self.write("two.art", "sheet b.plist\nx.png 9x9 svg tile\n")
        result = self.art("--check", self.folder / "shared.txt", one, two)
        self.assertEqual(result.returncode, 1)
        self.assertIn("two.art:2: x.png stands already at one.art:2", result.stderr)
        self.assertEqual(self.art("--check", self.folder / "shared.txt", one).returncode, 0)


if __name__ == "__main__":
    unittest.main(argv=sys.argv[:1])
