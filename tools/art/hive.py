"""Under the lawn, behind the fence: whoever has followed the bees home stands in their pantry. Gold, sticky and wide."""

from dataclasses import replace

import beyond
from garden import ROOM as GARDEN
from scenery import *

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x..........x..........x
..........PP...........
...l...............l...
.......................
.......................
.......................
...s...................
.......................
.......................
x..........o..........x
.......................
.......................
.......................
...................?...
.......................
.......................
...l...............l...
..........PP...........
x..........x..........x
"""
WAX = mixed(mixed(AMBER, TAN, 0.6), STONE, 0.22)
HONEY = (BRICK, ORANGE, AMBER, LEMON)
CELL = 44  # from the middle of a cell to its corners
LAKE = 132  # the same for those that are open and full
# (column, row) of their middles: six round the start, and more behind them
LAKES = tuple(
    (11 + 4.4 * column, 9 + 3.7 * (row + 0.5 * (column % 2)))
    for column in range(-2, 3)
    for row in range(-2, 2 + (column % 2 == 0))
    if (column, row) != (0, 0) and abs(row + 0.5 * (column % 2)) < 1.9 and (abs(column) < 2 or row)
)


def cell(d, size, ramp, tone=2):
    d.slab([(size * cos(pi * k / 3), 0.72 * size * sin(pi * k / 3)) for k in range(6)], ramp, tone=tone, crease=False)


def grub(d):
    """It has been told that it will fly one day."""
    cell(d, CELL - 6, (BRICK, CLAY, CLAY, CLAY))
    for k in range(6):
        d.ball(15 * cos(0.7 + 0.75 * k), 9 * sin(0.7 + 0.75 * k), 9 - 0.9 * k, 8 - 0.8 * k, (CLAY, TAN, CREAM, WHITE))
    d.stamp(13, 6, "i..i", i=INK)


def full(d):
    cell(d, CELL - 6, (ORANGE,) * 4)
    cell(d, CELL - 12, (AMBER,) * 4)
    d.limb([(-18, 9), (-6, 14)], 2.4, 1.4, (LEMON,) * 4, crease=False)


def throne(d):
    """Here she holds court, on wax of three colours."""
    for size, colour in ((168, BRICK), (160, AMBER), (138, BRICK), (132, ORANGE), (88, AMBER), (80, BRICK)):
        cell(d, size, (colour,) * 4)
    for k in range(6):
        with d.moved(110 * cos(pi * k / 3 + pi / 6), 79 * sin(pi * k / 3 + pi / 6)):
            cell(d, 17, (LEMON,) * 4)
    d.slab([(-44, -24), (44, -24), (54, 24), (26, 4), (0, 34), (-26, 4), (-54, 24)], (LEMON,) * 4, crease=False)
    for x in (-26, 0, 26):
        oval(d, x, -12, 6, 5, BRICK)


def drop(d):
    d.ball(0, 0, 9, 6, HONEY)
    d.ball(12, -4, 4, 2.6, HONEY)


def pollen(d):
    for x, y in ((-7, 3), (2, -3), (8, 4)):
        d.ball(x, y, 3.2, 2.8, GOLD, tone=3 if x < 5 else 2)


def wing(d):
    """Lost in traffic."""
    d.ball(0, 0, 15, 6, (FOG, MIST, MIST, WHITE), tone=2)
    d.line([(-13, 0), (12, 1)], FOG)
    d.line([(-4, 0), (8, 4)], FOG)


def baskets(d, wide, deep, seed):
    """Somebody buzzes in there, and is not to be disturbed."""
    for k in range(2):
        x = wide * (0.26 + 0.48 * k)
        for row in range(6):
            size = 32 - 0.95 * row * row
            d.ball(x, 7 + 8.4 * row, size, 7, HIDE if row % 2 else (BARK, CLAY, TAN, AMBER))
        d.ball(x, 16, 9, 9, SHADOW, tone=1)
        d.stamp(x, 17, "l..l", l=LEMON)


def floor(ground, at):
    ground.fill(0, 0, ground.width, ground.height, mixed(WAX, BRICK, 0.35))
    across, up = 1.5 * CELL, 0.72 * CELL * 3**0.5
    for column in range(int(ground.width / across) + 2):
        for row in range(int(ground.height / up) + 2):
            colour = mixed(WAX, pick((CREAM, CLAY, ORANGE, TAN), column, row), 0.22 * chance(column, row, 1))
            d = Drawing()
            cell(d, CELL - 2, (mixed(colour, CREAM, 0.22),) * 4)
            with d.moved(1, -2):
                cell(d, CELL - 4, (colour,) * 4)
            place = column * across, row * up + (column % 2) * up / 2
            ground.lay(d, *place)
            if chance(column, row, 2) < 0.07:
                ground.lay(full if chance(column, row, 3) < 0.6 else grub, *place, 0.62)
    ground.lay(throne, *at(11, 9), 0.55)
    for place in LAKES:
        ground.lay(lake, *at(*place), 0.85)


def lake(d):
    """One could swim in it, but only once."""
    cell(d, LAKE + 13, (mixed(AMBER, CREAM, 0.4),) * 4)
    with d.moved(0, -2):
        cell(d, LAKE + 7, (BRICK,) * 4)
    cell(d, LAKE - 2, (ORANGE,) * 4)
    with d.moved(0, -5):
        cell(d, LAKE - 16, (mixed(ORANGE, AMBER, 0.55),) * 4)
    for x, y, long in ((-62, 42, 54), (-74, 28, 22), (20, -50, 46)):
        d.limb([(x, y), (x + long, y + 7)], 4, 2, (LEMON,) * 4, crease=False)


def back(ground, bottom, high):
    """Combs hang from the roof, one behind the other."""
    ground.fill(0, bottom, ground.width, high, mixed(BRICK, ORANGE, 0.4))
    for row in range(6):
        for column in range(ground.width // 30 + 1):
            d = Drawing()
            cell(d, 19, (mixed(AMBER, BRICK, 0.3 * chance(row, column)),) * 4)
            cell(d, 13, (pick((BRICK, ORANGE, AMBER, BRICK), row, column),) * 4)
            ground.lay(d, 30 * column, bottom + 14 + 23 * row + 12 * (column % 2))
    for x in range(20, ground.width, 70):
        ground.lay(lambda d: d.limb([(0, 0), (0, -20 - 30 * chance(x))], 7, 4, HONEY), x, bottom + 70 + 20 * chance(x, 1))
    ground.fill(0, bottom, ground.width, 1, INK)


ROOM = replace(
    GARDEN.by_day(),
    plan=PLAN,
    floor=floor,
    back=back,
    beyond=beyond.COMBS,
    night=(176, 150, 150),
    edge=(INK, BRICK, ORANGE, AMBER),
    furniture={"P": (baskets, None)},
    shores=tuple(
        tuple((x + LAKE / 72 * cos(pi * k / 3), y + 0.72 * LAKE / 72 * sin(pi * k / 3)) for k in range(6)) for x, y in LAKES
    ),
    small=(drop, pollen, drop, wing, pollen, drop),
    standing=(),
    clips={},
)
