#!/usr/bin/env python3
"""Writes the list of all that the content pack holds, so that an update fetches only what differs: CONTENT/res/flist.

    flist.py CONTENT
"""
import binascii
import hashlib
import os
import re
import sys
from pathlib import Path

BUILD = ("CMake*", "CTest*", "cmake_install.cmake", "art", "res", "checked", "*.written", "*.files", "*.files.d")


def contents(pack):
    """Gives the pack's folders, parents before children, and its files, without what only the build needs."""
    folders, files = [], []
    for at, below, names in os.walk(pack, followlinks=True):
        below[:] = sorted(name for name in below if not any(Path(name).match(one) for one in BUILD))
        folders += [Path(at, name) for name in below]
        files += [Path(at, name) for name in sorted(names) if not any(Path(name).match(one) for one in BUILD)]
    return folders, files


def code(data):
    """A file's code is the MD5 digest of its bytes written in upper-case hexadecimal."""
    return hashlib.md5(binascii.hexlify(data).upper()).hexdigest()


def main(pack):
    flist = pack / "res/flist"
    written = flist.stat().st_mtime if flist.exists() else 0
    known = dict(re.findall(r'name = "(.+)", code = "(.+)"', flist.read_text("utf-8"))) if written else {}
    folders, files = contents(pack)
    lines = ['return {\n  version = "1.0.0",\n  appVersion = 1,\n  dirPaths = {']
    lines += [f'    {{ name = "{folder.relative_to(pack)}" }},' for folder in folders]
    lines += ["  },\n  fileInfoList = {"]
    for file in files:
        name, about = str(file.relative_to(pack)), file.stat()
        same = name in known and about.st_mtime < written
        digest = known[name] if same else code(file.read_bytes())
        lines.append(f'    {{ name = "{name}", code = "{digest}", size = {about.st_size} }},')
    flist.parent.mkdir(exist_ok=True)
    flist.write_text("\n".join([*lines, "  },\n}\n"]), "utf-8")


if __name__ == "__main__":
    main(Path(sys.argv[1]))
