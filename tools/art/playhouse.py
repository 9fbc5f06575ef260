"""The playroom in the morning: the apprentices have built a house of bricks, four rooms and a hall, and practise in it.
Doors are where one meets everybody."""

from dataclasses import replace

from laboratory import BOARD, aquarium, blueprint, books, family, hopscotch, machine, morning, toy_box
from laboratory import ROOM as LABORATORY
from scenery import *

# A letter is 3 by 3 tiles. H and V are walls; V has the corners, and nothing may stand right below a wall.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x......V...x...V......x
.......V.......V.......
..CC...V.l...l.V..AA...
..CC...V.......V.......
.......................
.......................
.......V.......V.......
..s....V.......V....?..
HHH..HHV...o...VHH..HHH
.......V.......V.......
.......V.......V.......
.......................
.......................
..MM...V.l...l.V...BB..
..MM...V.......V.......
.......V...s...V.......
x......V...x...V......x
"""
START = 11, 8
ROOMS = ((3, 3.5, VIOLET), (19, 3.5, SKY), (3, 12.6, LEAF), (19, 12.6, AMBER))  # where, and the colour of its mat
BRICKS = [[mixed(colour, STONE, 0.26) for colour in ramp] for ramp in (CRIMSON, WATER, GOLD, GRASS)]  # faded by the sun


def wall(d, wide, deep, seed):
    """Big bricks, laid by small hands: few of them match."""
    for row, y in enumerate(range(0, FRONT, 20)):
        x = -18 * (row % 2)
        while x < wide:
            left, right = max(0, x), min(wide, x + 36)
            d.box(left, y, right - left, 20, pick(BRICKS, seed, row, x), bevel=2, crease=False)
            fill(d, left, y, 1, 20, INK)
            x += 36
    for x in range(0, wide, 36):
        for y in range(FRONT, FRONT + deep - 1, 36):
            high = min(36, FRONT + deep - 1 - y)
            ramp = pick(BRICKS, seed, x, y, 1)
            fill(d, x, y, 36, high, ramp[2])
            frame(d, x, y, 36, high, ramp[1])
            for k in (0, 1):
                for j in range(high // 18):
                    d.ball(x + 9 + 18 * k, y + 9 + 18 * j, 5, 4.4, ramp, tone=3)
                    d.ball(x + 9 + 18 * k, y + 8 + 18 * j, 4, 3.2, ramp, tone=2, crease=False)
    frame(d, 0, 0, wide, FRONT + deep - 1, INK)


def target(d):
    """Nobody has hit the middle yet. Blue, as warnings are red."""
    for radius, colour in ((150, MIST), (144, BLUE), (114, MIST), (86, BLUE), (58, MIST), (30, BLUE)):
        oval(d, 0, 0, radius, 0.7 * radius, colour)
    for k in range(11):  # flasks have broken here
        angle, far = 2 * pi * chance(k), 70 + 90 * chance(k, 1)
        splash = Drawing()
        disc(splash, 9 + 11 * chance(k, 2), (MINT, VIOLET, LIME)[k % 3], ragged=0.5)
        d.add(splash, int(far * cos(angle)), int(0.7 * far * sin(angle)))


def mat(colour):
    """Of foam, in pieces that hook into each other."""

    def paint(d):
        for row in range(5):
            for column in range(6):
                shade = mixed(colour, (WHITE, STONE)[(row + column) % 2], 0.24)
                fill(d, 66 * column - 198, 48 * row - 120, 66, 48, shade)
                oval(d, 66 * column - 165, 48 * row - 72, 8, 6, shade)
                oval(d, 66 * column - 132, 48 * row - 96, 8, 6, shade)
        frame(d, -198, -120, 396, 240, mixed(colour, INK, 0.3), 2)

    return paint


def shard(d):
    d.slab([(-9, -3), (-2, 4), (3, 0), (-4, -6)], (ABYSS, TEAL, MINT, FOAM), bevel=1)
    d.slab([(5, 2), (10, 6), (9, -2)], (ABYSS, TEAL, MINT, FOAM))


def floor(ground, at):
    for row, y in enumerate(range(0, ground.height, 30)):
        for column, x in enumerate(range(-60 * (row % 2), ground.width, 120)):
            board = mixed(mixed(BOARD, TAN, 0.34), pick((CLAY, CREAM, FOG), row, column), 0.16 * chance(row, column))
            ground.fill(x, y, 120, 30, board)
            ground.fill(x, y + 29, 120, 1, mixed(board, CREAM, 0.3))
            ground.fill(x, y, 120, 1, mixed(board, INK, 0.4))
            ground.fill(x, y, 1, 30, mixed(board, INK, 0.4))
    for column, row, colour in ROOMS:
        ground.lay(mat(colour), *at(column, row), 0.62)
    ground.lay(target, *at(*START), 0.7)
    for thing, column, row, turn in (
        (hopscotch, 11, 12.4, 0), (family, 11, 3.4, 6), (blueprint, 5, 5.4, -12), (blueprint, 18, 10.8, 14), (pencil, 12.8, 5, 60),
        (pencil, 4.4, 10.6, -16), (pencil, 20, 6, 20),
    ):  # fmt: skip
        ground.lay(turned(thing, turn), *at(column, row), 0.75)


ROOM = replace(
    LABORATORY,
    plan=PLAN,
    floor=floor,
    furniture={
        "H": (wall, None), "V": (wall, None), "B": (books, None), "A": (aquarium, "bubbles"), "M": (machine, "blinking"),
        "C": (toy_box, None),
    },
    small=(shard, *LABORATORY.small, shard),
    standing=(),
).by_day(back=morning)  # fmt: skip
