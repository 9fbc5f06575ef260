"""The greenhouse in spring: hedges in two rings round an old web. Whoever holds a gate has the swarm before him, until
somebody comes in by the next one."""

from dataclasses import replace

from greenhouse import LEAVES, SOIL, flowers, gnome, grass, leaf, mushrooms, path, planks, pots, seeds, trowel
from greenhouse import ROOM as GREENHOUSE
from scenery import *

# A letter is 3 by 3 tiles. H and V are hedges; V has the corners, and nothing may stand right below a hedge.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x..........x..........x
.......................
.l.....HHHHHHHHH.....l.
..PP................PP.
....................?..
...V...VHH...HHV...V...
...V...V.......V...V...
...V...............V...
x..V.......o.......V..x
...V...............V...
...V...V.......V...V...
...V...VHH...HHV...V...
..s....................
..PP................PP.
.......HHHHHHHHH.......
.l...................l.
x..........x..........x
"""
START = 11, 8


def threads(d, size, spokes=10, flat=0.7, colour=WHITE):
    """A web on the ground, torn where somebody has gone through."""
    ends = [(cos(2 * pi * (k + 0.3 * chance(k, size)) / spokes), flat * sin(2 * pi * k / spokes)) for k in range(spokes)]
    for x, y in ends:
        d.limb([(0, 0), (size * x, size * y)], 1, 0.6, (colour,) * 4, crease=False)
    for turn in range(1, 8):
        for k, ((x, y), (u, v)) in enumerate(zip(ends, ends[1:] + ends[:1])):
            far = size * (turn + 0.1 * k) / 8.6
            sag = 0.9 * far
            if chance(k, turn, size) < 0.88:
                d.line([(far * x, far * y), (sag * (x + u) / 2, sag * (y + v) / 2), (far * u, far * v)], colour)


def hedge(d, wide, deep, seed):
    """Grown over its own box, with white threads from top to top."""
    planks(d, wide, 27, seed)
    for row, y in enumerate(range(FRONT + deep - 13, 28, -9)):
        for k in range(wide // 10):
            x = 6 + 10 * k + 4 * (row % 2)
            size = 7 + 3 * chance(seed, k, row, 1)
            d.ball(x, y - 3 * chance(seed, k, row), size, size * 0.85, LEAVES if chance(seed, k, row, 2) > 0.3 else GRASS)
    for k in range(1 + wide * deep // 5000):
        x, y = 22 + (wide - 44) * chance(seed, k, 11), FRONT + 6 + max(0, deep - 26) * chance(seed, k, 12)
        if k % 2:
            d.ball(x, y, 7, 9, SNOW)  # who came to see
            for high in (-4, 0, 4):
                d.line([(x - 6, y + high), (x + 6, y + high + 2)], FOG)
        else:
            with d.moved(x, y):
                threads(d, 19, 7, 0.6, MIST)


def eggs(d):
    for x, y, size in ((-7, 3, 5), (3, 6, 4.4), (8, -2, 5.4), (-2, -5, 4.6)):
        d.ball(x, y, size, size * 0.9, BONE)
        d.dot(x, y, SLATE)


def floor(ground, at):
    soil = mixed(mixed(SOIL, LEAF, 0.26), TAN, 0.16)
    ground.fill(0, 0, ground.width, ground.height, soil)
    for k in range(70):
        patch = Drawing()
        disc(patch, 40 + 60 * chance(k, 3), mixed(soil, (LEAF, CLAY, LIME)[k % 3], 0.2), ragged=0.3)
        ground.lay(patch, ground.width * chance(k, 1), ground.height * chance(k, 2), 0.8)
    for k in range(900):
        place = int(ground.width * chance(k, 4)), int(ground.height * chance(k, 5))
        grass(ground, *place, mixed(soil, (LEAF, LIME, PINE)[k % 3], 0.34))
    start = at(*START)
    for side in (-1, 1):
        ground.lay(path([(side * 250, 0), (side * 420, -20), (side * 560, 10)]), *start, 0.7)
        ground.lay(path([(0, side * 190), (20, side * 300), (-10, side * 420)]), *start, 0.7)
    ground.lay(lambda d: oval(d, 0, 0, 206, 148, mixed(SOIL, PINE, 0.45)), *start, 0.8)
    ground.lay(lambda d: threads(d, 204, 14), *start, 0.72)
    for k, (column, row) in enumerate(((1.4, 6.6), (21, 10.4), (5, 3.6), (17.4, 12.8), (5.2, 13), (17, 3.4))):
        ground.lay(lambda d: threads(d, 62 + k, 9), *at(column, row), 0.5)
    for thing, column, row, turn in ((trowel, 5.4, 8.6, 70), (seeds, 16.8, 6, -16), (trowel, 13.6, 3.3, 160), (seeds, 8.6, 12.8, 30)):
        ground.lay(turned(thing, turn), *at(column, row), 0.85)


ROOM = replace(
    GREENHOUSE,
    plan=PLAN,
    floor=floor,
    furniture={"H": (hedge, None), "V": (hedge, None), "P": (pots, None)},
    glows={},
    round="",
    small=(eggs, flowers, eggs, mushrooms, leaf(GRASS), flowers),
    water=(),
    standing=(("gnome", 21.2, 5.2, 22, 12),),
).by_day()
