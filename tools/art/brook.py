"""The garden after a week of rain: a brook runs through it. Five bridges lead across; ghosts and bees don't need them."""

from dataclasses import replace
from math import atan2, degrees

from garden import LAWN, blanket, daisies, fountain, molehill, pots
from garden import ROOM as GARDEN
from greenhouse import grass, leaf, mushrooms, path, trowel
from scenery import *

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x..........x..........x
.......................
.........l....s........
..................FF...
.......................
....................l..
..........PP...........
x.....................x
..............l........
...........o...........
........l..............
.......................
..s...............?....
x.....................x
...............l.......
....PP.................
..l....................
..........PP...........
x..........x..........x
"""

# (column, row) along its middle, half its width in cells, and where it can be crossed: how far along and how wide
COURSE = ((-3, 2.2), (2, 3.4), (5.4, 6.2), (8.4, 8.4), (11, 9), (13.6, 9.6), (16.8, 11.8), (20, 14.4), (26, 15.6))
HALF = 0.85
BRIDGES = ((6.4, 1.6), (10.6, 1.6), (15.4, 2.5), (20.2, 1.6), (24.4, 1.6))


def sampled():
    """(column, row, how far along, direction) every tenth of a cell or so."""
    points, far, found = curve(COURSE, 24), 0, []
    for (x0, y0), (x1, y1) in zip(points, points[1:]):
        long = ((x1 - x0) ** 2 + (y1 - y0) ** 2) ** 0.5
        if long:
            found.append((x0, y0, far, ((x1 - x0) / long, (y1 - y0) / long)))
            far += long
    return found


def stretches():
    """The water between bridges, as outlines."""
    ends = [0, *(far + side * wide / 2 for far, wide in BRIDGES for side in (-1, 1)), 99]
    for begin, end in zip(ends[::2], ends[1::2]):
        along = [point for point in sampled() if begin <= point[2] <= end]
        along = along[:-1:7] + along[-1:]
        yield tuple((x - HALF * v, y + HALF * u) for x, y, _, (u, v) in along) + tuple(
            (x + HALF * v, y - HALF * u) for x, y, _, (u, v) in reversed(along)
        )


def bridge(wide):
    """Of planks, with a rail on each side."""

    def paint(d):
        long, across = round(2 * HALF * 72) + 36, round(72 * wide) - 10
        for k, y in enumerate(range(-long // 2, long // 2, 12)):
            board = mixed(TAN, pick((CREAM, CLAY, FOG), k, wide), 0.4 * chance(k))
            d.box(-across / 2, y, across, 12, (BARK, CLAY, board, mixed(board, CREAM, 0.5)), bevel=1)
        for x in (-across / 2, across / 2 - 5):
            d.box(x, -long / 2 - 4, 5, long + 8, HIDE)

    return paint


def lily(d):
    d.ball(0, 0, 15, 10, GRASS)
    d.slab([(0, 0), (15, 5), (15, -2)], (BLUE,) * 4, crease=False)
    d.stamp(-3, 3, "..p.. .ppp. ppypp .ppp.", p=PINK, y=LEMON)


def reeds(d):
    for k in range(6):
        x, high = 5 * k - 13, 13 + 11 * chance(k)
        d.limb([(x, 0), (x + 1, high)], 1.1, 0.8, GRASS)
        if k % 2:
            d.limb([(x + 1, high - 4), (x + 1, high + 2)], 2, 2, WOOD)


def floor(ground, at):
    ground.fill(0, 0, ground.width, ground.height, LAWN)
    for k in range(70):  # puddles of darker grass
        patch = Drawing()
        disc(patch, 40 + 60 * chance(k, 3), mixed(LAWN, (PINE, LEAF)[k % 2], 0.2), ragged=0.3)
        ground.lay(patch, ground.width * chance(k, 1), ground.height * chance(k, 2), 0.8)
    for k in range(2000):
        place = int(ground.width * chance(k, 4)), int(ground.height * chance(k, 5))
        grass(ground, *place, mixed(LAWN, (LEAF, LIME, PINE)[k % 3], 0.3))
    ground.lay(path([(0, 70), (60, 230), (-20, 420), (10, 640)]), *at(11, 9), 0.7)
    ground.lay(path([(0, -70), (-70, -260), (20, -440), (0, -640)]), *at(11, 9), 0.7)
    ground.lay(turned(blanket, 14), *at(16.4, 5.4), 0.7)
    for thing, column, row, turn in ((trowel, 5.4, 11.8, 24), (molehill, 3, 9, 0), (molehill, 19, 9.2, 0), (molehill, 7, 15, 0)):
        ground.lay(turned(thing, turn), *at(column, row), 0.85)

    course = sampled()
    middle = [at(x, y) for x, y, *_ in course]
    wide = 2 * HALF * 72
    for more, colour in ((26, mixed(BARK, MOSS, 0.5)), (12, mixed(CLAY, STONE, 0.5)), (0, ABYSS), (-12, mixed(BLUE, TEAL, 0.4))):
        ground.band(middle, wide + more, colour)
    ground.band([(x - 4, y + 9) for x, y in middle], wide * 0.5, mixed(BLUE, SKY, 0.3))
    for k, (x, y, _, (u, v)) in enumerate(course):
        aside = 1.3 * HALF * (chance(k) - 0.5)
        place = at(x - aside * v, y + aside * u)
        if k % 3 == 0:
            ground.fill(int(place[0]), int(place[1]), 10 + int(14 * chance(k, 1)), 1, SKY)
        if k % 17 == 5:
            ground.lay(lily, *place)
        if k % 9 == 4:
            side = (1, -1)[k % 2] * (HALF + 0.1)
            ground.lay(reeds, *at(x - side * v, y + side * u))
    for far, wide in BRIDGES:
        x, y, _, (u, v) = min(course, key=lambda point: abs(point[2] - far))
        ground.lay(turned(bridge(wide), degrees(atan2(-v, u))), *at(x, y))


ROOM = replace(
    GARDEN,
    plan=PLAN,
    floor=floor,
    furniture={"F": (fountain, "splashing"), "P": (pots, None)},
    small=(daisies, mushrooms, leaf(GRASS), daisies),
    night=(94, 114, 156),
    shores=tuple(stretches()),
    standing=(),
)
