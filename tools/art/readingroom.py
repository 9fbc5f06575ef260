"""The library in the morning: everybody reads in the middle. Above and below stand short rows of shelves with lamps at
both ends, all upright: a line of sight is as long as a row, and one step aside ends it."""

from dataclasses import replace

from cellar import book
from library import ROOM as LIBRARY
from library import inkpot
from scenery import *

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x..........x..........x
.......................
..S..S..S..l..S..S..S..
..S..S..S.....S..S..S..
..S..S..S.....S..S..S..
..S..S..S..s..S..S..S..
..S..S..S.....S..S..S..
.......................
..............?........
x..TT..TT..o..TT..TT..x
.......................
.......................
..S..S..S.....S..S..S..
..S..S..S.....S..S..S..
..S..S..S..s..S..S..S..
..S..S..S.....S..S..S..
..S..S..S..l..S..S..S..
.......................
x..........x..........x
"""
SPINES = [[mixed(colour, STONE, 0.3) for colour in ramp] for ramp in (CRIMSON, DENIM, GRASS, HIDE, HIDE, GOLD, CRIMSON)]
MARBLE = mixed(CREAM, STONE, 0.34)


def shelf(d, wide, deep, seed):
    """Seen from its end, with books on both sides as far as one can reach."""
    fill(d, 0, 0, wide, FRONT + deep - 1, BARK)
    d.box(0, 0, wide, FRONT, HIDE, bevel=2, crease=False)
    d.box(8, 5, wide - 16, FRONT - 11, WOOD, bevel=1, crease=False)
    d.box(wide / 2 - 13, 15, 26, 12, GOLD, crease=False)
    d.stamp(wide / 2, 21, pick(("i.i ii. i.i", "iii .i. .i.", "i.i iii i.i", "ii. i.i ii."), seed), i=BARK)
    y = FRONT + 4
    while y < FRONT + deep - 12:
        thick = 7 + int(8 * chance(seed, y))
        for x, lean in ((5, 0), (wide - 29, 1)):
            ramp = pick(SPINES, seed, y, lean)
            long = 20 + int(5 * chance(seed, y, lean, 1))
            left = x + (24 - long) * (1 - lean)
            fill(d, left, y, long, thick - 1, ramp[2])
            fill(d, left, y, long, 1, ramp[1])
            fill(d, left, y + thick - 2, long, 1, ramp[3])
            fill(d, left + (3 if lean else long - 6), y, 3, thick - 1, ramp[3])
        y += thick
    fill(d, wide // 2 - 4, FRONT + 2, 8, deep - 6, CLAY)
    fill(d, wide // 2 - 4, FRONT + 2, 1, deep - 6, TAN)
    frame(d, 0, FRONT, wide, deep - 1, TAN, 3)
    frame(d, 0, 0, wide, FRONT + deep - 1, INK)


def table(d, wide, deep, seed):
    """With a green lamp, and what somebody was just reading."""
    for x in (6, wide - 16):
        d.box(x, 0, 10, 26, WOOD)
    d.box(0, 24, wide, FRONT - 24, HIDE, bevel=2, crease=False)
    fill(d, 0, FRONT, wide, deep - 1, CLAY)
    fill(d, 6, FRONT + 3, wide - 12, deep - 7, MOSS)
    frame(d, 0, FRONT, wide, deep - 1, TAN, 2)
    for x in (wide * 0.2, wide * 0.8):
        for side, turn in ((-1, 7), (1, -7)):
            with d.moved(x + 7 * side, FRONT + deep / 2 - 3, turn=turn):
                d.slab([(-7, -7), (7, -7), (7, 7), (-7, 7)], SNOW, tone=2)
                for k in range(3):
                    d.line([(-4, 4 - 4 * k), (4, 4 - 4 * k)], FOG)
    d.limb([(wide / 2, FRONT + 4), (wide / 2, FRONT + 10)], 2, 2, GOLD)
    d.ball(wide / 2, FRONT + 11, 13, 5, GRASS)


def rose(d):
    """Which way is which: north is where the novels are."""
    for radius, colour in ((172, CLAY), (166, CREAM), (158, mixed(BLUE, SLATE, 0.3)), (112, CREAM), (106, mixed(CREAM, TAN, 0.5))):
        oval(d, 0, 0, radius, 0.72 * radius, colour)
    with d.moved(high=0.72):
        for turn in range(16):
            long, wide = ((152, 15), (98, 9), (122, 12), (98, 9))[turn % 4]
            with d.moved(turn=22.5 * turn):
                for side, ramp in ((-1, BRICK if turn % 4 == 0 else TAN), (1, WINE if turn % 4 == 0 else CLAY)):
                    d.slab([(0, 0), (side * wide, wide * 1.4), (0, long)], (ramp,) * 4, crease=False)
    oval(d, 0, 0, 17, 12, AMBER)


def floor(ground, at):
    for row, y in enumerate(range(0, ground.height, 48)):
        for column, x in enumerate(range(0, ground.width, 48)):
            slab = mixed(MARBLE, (CREAM, SLATE)[(row + column) % 2], 0.22 + 0.1 * chance(row, column))
            ground.fill(x, y, 48, 48, mixed(slab, SLATE, 0.4))
            ground.fill(x + 1, y + 1, 47, 47, slab)
            if chance(row, column, 1) < 0.2:
                left = x + 6 + int(20 * chance(row, column, 2))
                ground.fill(left, y + 12, 18, 1, mixed(slab, WHITE, 0.4))
    (left, bottom), (right, top) = at(-0.5, 11.1), at(22.5, 6.9)
    for inset, colour in ((0, AMBER), (5, WINE), (11, BRICK)):  # one has to be quiet on it
        ground.fill(int(left), int(bottom) + inset, int(right - left), int(top - bottom) - 2 * inset, mixed(colour, MARBLE, 0.42))
    ground.lay(rose, *at(11, 9), 0.8)
    for thing, column, row, turn in (
        (book, 6.5, 4, 14), (book, 15.6, 14.4, -20), (inkpot, 17, 7.8, 20), (book, 4, 13.6, 30), (pencil, 5.6, 10.6, -12), (inkpot, 18.4, 3, 0),
    ):  # fmt: skip
        ground.lay(turned(thing, turn), *at(column, row), 0.85)


def lights(ground, at):
    for column in (1, 7, 13, 19):
        ground.window(*at(column, 6.4), mixed(AMBER, CREAM, 0.5), panes=(2, 2), size=(50, 70), slant=0.6, strength=0.4)


ROOM = replace(
    LIBRARY,
    plan=PLAN,
    floor=floor,
    lights=lights,
    furniture={"S": (shelf, None), "T": (table, None)},
).by_day()
