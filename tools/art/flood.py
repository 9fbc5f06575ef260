"""The bathroom on the night when nobody turned off the tap. What is dry are islands, and narrow boards between them:
there is always a way, but it is seldom the short one, and shots and birds take the short one."""

from dataclasses import replace
from math import acos, asin

from bathroom import ROOM as BATHROOM
from bathroom import soap, tiles, toothbrush, towel
from scenery import *

# A letter is 3 by 3 tiles. Lamps swim; all else stands on an island.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x..........x..........x
.......................
.......................
...l..........l........
........l..........l...
.......................
.......................
x....s.....o.....?....x
.......................
.......................
...l..........l........
........l..........l...
.......................
.......................
x..........x..........x
"""

# In cells: where islands are, half their width and height, half a board's width.
COLUMNS, ROWS = (0.3, 5.65, 11, 16.35, 21.7), (0.3, 7, 13.7)
ISLAND, BOARD = (2.15, 1.7), 0.9


def lakes():
    """What lies between four islands, as outlines."""
    steep, flat = acos(BOARD / ISLAND[0]), asin(BOARD / ISLAND[1])
    bend = [steep + (flat - steep) * k / 3 for k in range(4)]  # from the side of an island to its upper or lower end
    for left, right in zip(COLUMNS, COLUMNS[1:]):
        for top, bottom in zip(ROWS, ROWS[1:]):
            corners = ((left, top, 1, 1, bend), (right, top, -1, 1, bend[::-1]))
            corners += ((right, bottom, -1, -1, bend), (left, bottom, 1, -1, bend[::-1]))
            yield tuple((x + u * ISLAND[0] * cos(a), y + v * ISLAND[1] * sin(a)) for x, y, u, v, angles in corners for a in angles)


def grate(long):
    """Boards to keep one's feet dry on."""

    def paint(d):
        for k, x in enumerate(range(-long // 2, long // 2, 14)):
            board = mixed(TAN, pick((CREAM, CLAY), k, long), 0.4 * chance(k, long))
            d.box(x, -54, 12, 108, (BARK, CLAY, board, mixed(board, CREAM, 0.5)), bevel=1)
        for y in (-42, 38):
            d.box(-long / 2, y, long, 4, WOOD, inside=True)

    return paint


def mat(ramp):
    def paint(d):
        for size, colour in ((1, ramp[1]), (0.93, ramp[3]), (0.86, ramp[2]), (0.5, ramp[3]), (0.44, ramp[1])):
            oval(d, 0, 0, 130 * size, 98 * size, colour)
        for x, y in ((-19, 11), (0, 17), (19, 11)):
            oval(d, x, y, 8, 7, ramp[3])
        oval(d, 0, -9, 21, 13, ramp[3])

    return paint


def foam(d):
    for x, y, r in ((-9, 2, 6), (0, -3, 8), (9, 3, 5), (3, 6, 4)):
        d.ball(x, y, r, r * 0.8, SNOW, tone=2 + (r > 5))


def floor(ground, at):
    tiles(ground)
    for k, shore in enumerate(lakes()):
        x, y = (sum(place) / len(shore) for place in zip(*shore))

        def shrunk(part):
            return [at(x + part * (u - x), y + part * (v - y)) for u, v in shore]

        for part, colour in ((1.07, mixed(FOG, BLUE, 0.35)), (1.03, SKY), (1, BLUE), (0.95, mixed(BLUE, TEAL, 0.3)), (0.7, mixed(BLUE, SKY, 0.2))):
            ground.area(shrunk(part), colour)
        left, top = at(x, y)
        for i in range(26):  # ripples
            u, v = 270 * (chance(k, i) - 0.5), 350 * (chance(k, i, 1) - 0.5)
            ground.fill(int(left + u * 0.8), int(top + v * 0.8), 10 + int(20 * chance(k, i, 2)), 1, SKY)
        thing = (towel, soap, toothbrush)[k % 3]  # has floated off
        ground.lay(turned(thing, 360 * chance(k, 3)), left + 60 * (chance(k, 4) - 0.5), top + 120 * (chance(k, 5) - 0.5), 0.7)
    for row in ROWS:
        for left, right in zip(COLUMNS, COLUMNS[1:]):
            ground.lay(grate(round((right - left) * 72 - 240)), *at((left + right) / 2, row), 0.9)
    for column in COLUMNS:
        for top, bottom in zip(ROWS, ROWS[1:]):
            ground.lay(turned(grate(round((bottom - top) * 72 - 180)), 90), *at(column, (top + bottom) / 2), 0.9)
    for k, column in enumerate(COLUMNS):
        for j, row in enumerate(ROWS):
            ground.lay(mat((CRIMSON, JELLY, BERRY, GOLD)[(k + 2 * j + 1) % 4]), *at(column, row), 0.72)


ROOM = replace(
    BATHROOM,
    plan=PLAN,
    floor=floor,
    small=(foam,),
    water=(),
    shores=tuple(lakes()),
    standing=tuple(("rubber-duck", column, row, 30, 12) for column, row in ((8.8, 5), (13.4, 9.4), (3, 9), (19.2, 4))),
)
