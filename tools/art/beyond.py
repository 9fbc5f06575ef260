"""What lies in the dark beyond a room's walls: one square after the other, each two by two tiles large and drawn as it looks
by day. It gets dimmer the farther it is, and ends where nobody sees the end. Equal squares share their tiles.
"""

from functools import cache
from math import cos, pi, sin

from drawing import Drawing
from ground import picture_of
from palette import *
from scenery import TILE, chance, fill, frame, mixed, pick

SIZE = 2 * TILE
SEEN = (0.28, 0.19, 0.11, 0.05)  # by how many squares it is from the wall


def block(ramp):
    def paint(d):
        line, shade, base, light = ramp
        fill(d, 0, 0, SIZE, SIZE, base)
        fill(d, 0, 0, SIZE, 13, shade)
        fill(d, 1, SIZE - 2, SIZE - 1, 1, light)
        frame(d, 0, 0, SIZE, 14, line)
        fill(d, 0, 0, 1, SIZE, line)
        frame(d, 15, 22, 19, 18, shade, 3)

    return paint


def hedge(ramp):
    """Its leaves go on in the next square."""

    def paint(d):
        fill(d, 0, 0, SIZE, SIZE, ramp[0])
        for k in range(46):
            x, y = SIZE * chance(k, 2), SIZE * (1 - k / 46)
            for aside in (-SIZE, 0, SIZE):
                for above in (-SIZE, 0, SIZE):
                    d.ball(x + aside, y + above, 6, 4.5, ramp, tone=(1, 2, 1, 2, 1, 2, 3)[k % 7])

    return paint


def comb(d):
    fill(d, 0, 0, SIZE, SIZE, BARK)
    for x, y in ((12, 12), (36, 12), (0, 36), (24, 36), (48, 36), (0, -12), (24, -12), (48, -12), (12, 60), (36, 60)):
        for size, ramp in ((0.92, FLAME), (0.72, EMBER)):
            corners = [(x + 13.9 * size * cos(pi * (k / 3 + 1 / 6)), y + 16 * size * sin(pi * (k / 3 + 1 / 6))) for k in range(6)]
            d.slab(corners, ramp, tone=2 if size > 0.8 else 1, crease=False)


def seats(taken):
    """Four of them, in two rows; somebody sits in these."""

    def paint(d):
        fill(d, 0, 0, SIZE, SIZE, INK)
        for k, (x, y) in enumerate(((12, 30), (36, 30), (12, 6), (36, 6))):
            d.ball(x, y + 4, 10, 13, CRIMSON)
            if k in taken:
                d.ball(x, y + 9, 7, 7.5, SHADOW)
                d.stamp(x, y + 10, "l..l l..l", l=LEMON)
            d.box(x - 11, y - 6, 22, 7, CRIMSON)

    return paint


# What a room has round it: each square shows one of these.
TOYS = tuple(map(block, (DENIM, GRASS, GRAPE, CRIMSON, WOOD, MOULD, EMBER)))
HEDGE, AUTUMN, SNOWED_IN = (hedge(GRASS),), (hedge((WINE, BRICK, CLAY, ORANGE)),), (hedge((ABYSS, SLATE, FOG, WHITE)),)
COMBS = (comb,)
AUDIENCE = tuple(map(seats, ((0, 1, 3), (1, 2), (), (0, 2, 3), (3,))))


@cache
def _seen(thing, away):
    """By somebody inside."""
    d = Drawing()
    fill(d, 0, 0, SIZE, SIZE, INK)
    if thing and away < len(SEEN):
        thing(d)
        d = d.recoloured(lambda colour: mixed(INK, colour, SEEN[away]))
    d.pixels = {(x, y): colour for (x, y), colour in d.pixels.items() if 0 <= x < SIZE and 0 <= y < SIZE}
    return picture_of(d)[0].convert("RGB")


def square(things, column, row, away):
    """Toys lie about: the farther out, the more there is between them."""
    is_free = things is TOYS and chance(column, row, 3) < 0.2 * away
    return _seen(None if is_free else pick(things, column, row, 1), away)
