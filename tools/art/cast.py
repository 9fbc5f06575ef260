#!/usr/bin/python3
"""Lays everybody side by side: the nine creatures, all common enemies, and the bosses, each as large as in the game.

    tools/art/cast.py [docs/cast.png]
"""

import sys

from PIL import Image

from bosses import BOSSES
from doubles import COUSINS, DOUBLES
from drawing import Drawing
from enemies import CLASSES
from ground import picture_of
from grown import GROWN, HALF_GROWN
from motion import IDLE
from palette import *
from quib import dressed

WIDTH, SCALE = 640, 2
FLOOR = DUSK


def standing(creature):
    d = Drawing()
    creature(d, IDLE[0])
    return d.outlined()


def rows(figures, gap):
    """As many side by side as there is room for; each row is a list of pictures with their left edge and height."""
    row, far = [], gap
    for figure in figures:
        picture, _, top = picture_of(figure)
        if far + picture.width + gap > WIDTH:
            yield row
            row, far = [], gap
        row.append((picture, far, top))
        far += picture.width + gap
    yield row


def draw(path):
    common = [standing(creature) for name, (creature, *_) in (CLASSES | COUSINS | HALF_GROWN).items() if name != "Universal"]
    bosses = [standing(creature) for creature, *_ in (BOSSES | GROWN | DOUBLES).values()]
    lines = [*rows(map(dressed, CREATURES), 30), *rows(common, 8), *rows(bosses, 14)]
    heights = [max(top for *_, top in line) for line in lines]
    picture = Image.new("RGB", (WIDTH, sum(heights) + 26 * len(lines) + 10), FLOOR[:3])
    foot = 0
    for line, high in zip(lines, heights):
        foot += high + 26
        spare = (WIDTH - line[-1][1] - line[-1][0].width - line[0][1]) // 2
        for figure, left, top in line:
            shadow = Drawing()
            shadow.ball(0, 0, figure.width * 0.42, 3 + figure.width * 0.05, (NIGHT,) * 4, crease=False)
            under, aside, over = picture_of(shadow)
            picture.paste(under, (left + spare + figure.width // 2 + aside, foot - over), under)
            picture.paste(figure, (left + spare, foot - top), figure)
    picture = picture.resize((SCALE * picture.width, SCALE * picture.height), Image.Resampling.NEAREST)
    picture.quantize(64, dither=Image.Dither.NONE).save(path, optimize=True)


if __name__ == "__main__":
    draw(sys.argv[1] if len(sys.argv) > 1 else "docs/cast.png")
