#!/usr/bin/python3
"""Lays clips of finished sheets on the colour of the ground, three times their size, for looking at.

    tools/art/contact.py OUT.png Transitions/Zombie Transitions/Tomato:idle,run …
"""

import json
import sys

from PIL import Image

from palette import DUSK
from sheet import CONTENT

SCALE = 3


def frames(address):
    """Rows of (name, pictures placed in equal boxes)."""
    address, _, wanted = address.partition(":")
    sheet = json.loads((CONTENT / f"{address}.json").read_text())
    picture = Image.open(CONTENT / f"{address}.png")
    rows = {name: clip["frames"] for name, clip in sheet.get("clips", {}).items()} or {"": list(sheet["sprites"])}
    if wanted:
        rows = {name: rows[name] for name in wanted.split(",")}
    used = [sheet["sprites"][frame] for names in rows.values() for frame in names]
    left, up = max(s["pivot"][0] for s in used), max(s["pivot"][1] for s in used)
    right = max(s["rectangle"][2] - s["pivot"][0] for s in used)
    down = max(s["rectangle"][3] - s["pivot"][1] for s in used)
    for name, names in rows.items():
        row = Image.new("RGBA", ((left + right + 3) * len(names), up + down + 3), DUSK)
        for i, frame in enumerate(names):
            x, y, width, height = sheet["sprites"][frame]["rectangle"]
            px, py = sheet["sprites"][frame]["pivot"]
            at = i * (left + right + 3) + left - px, up - py
            row.alpha_composite(picture.crop((x, y, x + width, y + height)), (max(0, at[0]), max(0, at[1])))
        yield name, row


def main(out, *addresses):
    rows = [row for address in addresses for _, row in frames(address)]
    width = 640
    placed, x, y, high = [], 0, 0, 0
    for row in rows:
        if x + row.width > width and x:
            x, y, high = 0, y + high, 0
        placed.append((row, x, y))
        x, high = x + row.width, max(high, row.height)
        width = max(width, row.width)
    whole = Image.new("RGBA", (width, y + high), DUSK)
    for row, x, y in placed:
        whole.paste(row, (x, y))
    whole.resize((whole.width * SCALE, whole.height * SCALE), Image.NEAREST).save(out)


main(*sys.argv[1:])
