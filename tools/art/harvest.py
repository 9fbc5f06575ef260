"""The greenhouse in October. Everything is ripe, and some of it has noticed."""

from dataclasses import replace

import beyond
from greenhouse import ROOM as GREENHOUSE
from greenhouse import leaf, mushrooms, pumpkin, trowel
from scenery import *

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x..........x..........x
..HHHH.....l.....HHHH..
..HHHH..HHH.HHH..HHHH..
..HHHH..HHH.HHH..HHHH..
.......................
......K................
..HHH..............GG..
..HHH......o.......GG..
..HHH..................
................K......
..l.................l..
..HHHH..HHH.HHH..HHHH..
..HHHH..HHH.HHH..HHHH..
..HHHH..s......?.HHHH..
x..........x..........x
"""
STRAW = (BARK, CLAY, AMBER, LEMON)
STUBBLE = mixed(mixed(TAN, AMBER, 0.3), STONE, 0.3)


def wheat(d, wide, deep, seed):
    """Taller than any of us, and it whispers."""
    fill(d, 0, 0, wide, 8, BARK)
    rows = 3 + deep // 24
    for row in range(rows):
        foot = 4 + (FRONT + deep - 36) * (rows - 1 - row) / max(1, rows - 1)
        for x in range(4 + 3 * (row % 2), wide - 2, 6):
            high = foot + 22 + 7 * chance(seed, x, row)
            lean = 3 * chance(seed, x, row, 1) - 1
            d.limb([(x, foot - 2), (x + lean, high - 5)], 0.9, 0.9, STRAW, tone=2 if chance(seed, x, row, 2) > 0.4 else 1)
            d.ball(x + lean, high - 2, 2.4, 4.6, STRAW, turn=-8 * lean)
    for k in range(wide // 60):
        d.stamp(20 + (wide - 40) * chance(seed, k, 7), 18 + 14 * chance(seed, k, 8), ".rr. rrir rirr .rr.", r=RED, i=INK)


def haystack(d, wide, deep, seed):
    """A needle has been looking for its way out."""
    x = wide / 2
    d.ball(x, 20, x - 4, 20, STRAW)
    d.slab([(4, 20), (wide - 4, 20), (x + 24, 96), (x - 24, 96)], STRAW, bevel=5, crease=False)
    d.ball(x, 95, 24, 15, STRAW)
    for k in range(90):
        u, v = (wide - 30) * (chance(seed, k) - 0.5), 8 + 92 * chance(seed, k, 1)
        long = 7 + 6 * chance(seed, k, 2)
        d.limb([(x + u * (1 - v / 190), v), (x + u * (1 - v / 190) + long * 0.4, v - long)], 0.8, 0.5, STRAW, tone=3 if k % 3 else 1, crease=False, inside=True)
    d.limb([(x + 34, 70), (x + 56, 112)], 2.4, 2.2, WOOD)
    for k in (-6, 0, 6):
        d.limb([(x + 33 + k, 70 - 0.4 * k), (x + 26 + k, 56 - 0.4 * k)], 1.1, 0.6, STEEL)


def corn_circle(d):
    """Nobody was here. It was simply flat one morning."""
    for radius, colour in ((168, CLAY), (158, AMBER), (128, CLAY), (120, TAN), (64, CLAY), (56, AMBER), (26, CLAY)):
        oval(d, 0, 0, radius, 0.7 * radius, colour)
    for k in range(6):
        angle = pi * k / 3 + pi / 6
        x, y = 93 * cos(angle), 65 * sin(angle)
        for radius, colour in ((24, CLAY), (18, AMBER)):
            oval(d, x, y, radius, 0.7 * radius, colour)
    for k in range(60):  # stalks lie where it turned
        angle, far = 2 * pi * chance(k), 30 + 130 * chance(k, 1)
        x, y = far * cos(angle), 0.7 * far * sin(angle)
        d.line([(x, y), (x - 14 * sin(angle), y + 10 * cos(angle))], mixed(CLAY, LEMON, 0.3 + 0.5 * chance(k, 2)))


def scarecrow(d):
    """He has fallen asleep, and the birds have covered him."""
    d.limb([(-60, 0), (60, 0)], 2.6, 2.6, WOOD)
    d.limb([(-12, -42), (-12, 42)], 2.6, 2.6, WOOD)
    d.slab([(-44, -17), (2, -14), (-2, -38), (-20, -38), (-22, -20), (-44, -20)], DENIM, bevel=2)
    d.slab([(-44, 17), (2, 14), (-2, 38), (-20, 38), (-22, 20), (-44, 20)], DENIM, bevel=2)
    d.slab([(-46, -19), (4, -15), (4, 15), (-46, 19)], DENIM, bevel=2)
    d.ball(18, 0, 15, 14, HIDE)
    d.stamp(20, 0, "i.i...i.i .i.....i. i.i...i.i", i=INK)
    d.slab([(24, -24), (29, -24), (29, 24), (24, 24)], WOOD)
    d.slab([(29, -13), (48, -9), (48, 9), (29, 13)], WOOD, bevel=2)


def cob(d):
    d.limb([(-12, 0), (10, 0)], 5, 3.6, GOLD)
    for x in (-8, -3, 2, 7):
        d.line([(x, -4), (x, 4)], ORANGE)
    d.slab([(-20, 6), (-4, 5), (-12, 0), (-4, -5), (-20, -6)], GRASS)


def little_pumpkin(d):
    for x, size in ((-5, 5), (5, 5), (0, 6)):
        d.ball(x, 0, size, 6.4, (BARK, BRICK, ORANGE, AMBER))
    d.limb([(0, 5), (2, 9)], 1.6, 1.2, GRASS)


def floor(ground, at):
    ground.fill(0, 0, ground.width, ground.height, STUBBLE)
    for row, y in enumerate(range(0, ground.height, 22)):  # furrows
        ground.fill(0, y, ground.width, 8, mixed(STUBBLE, BARK, 0.14))
        ground.fill(0, y + 8, ground.width, 2, mixed(STUBBLE, CREAM, 0.16))
        for x in range(int(16 * chance(row)), ground.width, 16):
            ground.fill(x + int(7 * chance(row, x)), y + 10, 2, 3 + int(5 * chance(row, x, 1)), mixed(STUBBLE, AMBER, 0.5))
    for k in range(420):
        place = ground.width * chance(k, 4), ground.height * chance(k, 5)
        ground.fill(int(place[0]), int(place[1]), 5, 3, mixed(STUBBLE, (RED, ORANGE, AMBER)[k % 3], 0.5))
    ground.lay(corn_circle, *at(11, 7), 0.72)
    for thing, column, row, turn in (
        (scarecrow, 6.4, 5.9, 24), (trowel, 14.4, 8.4, 24), (scarecrow, 15.4, 12.9, 200), (trowel, 2.6, 5.8, 70),
    ):  # fmt: skip
        ground.lay(turned(thing, turn), *at(column, row), 0.85)


ROOM = replace(
    GREENHOUSE,
    plan=PLAN,
    floor=floor,
    beyond=beyond.AUTUMN,
    night=(156, 130, 130),
    dim=WINE,
    edge=(INK, BARK, CLAY, AMBER),
    furniture={"H": (wheat, None), "K": (pumpkin, None), "G": (haystack, None)},
    water=(),
    standing=(),
    glows={},
    glow=mixed(ORANGE, AMBER, 0.5),
    small=(cob, little_pumpkin, leaf(EMBER), leaf(GOLD), leaf(CRIMSON), mushrooms, leaf(EMBER)),
    clips={},
)
