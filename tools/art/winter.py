"""The garden when nobody has been out for weeks. The pond is frozen, and somebody has drawn circles on it."""

from dataclasses import replace

import beyond
from garden import ROOM as GARDEN
from scenery import *

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x..........x..........x
..PP...PP.....PP...PP..
.......................
.....PP...FF....PP.....
.PP................PP..
...............l.......
....PP...........PP....
......l................
..PP................PP.
x..........o..........x
..PP................PP.
.......................
....PP...l.......PP....
.......................
.PP..s..............PP.
.....PP...PP....PP.....
..l................?...
..PP...PP.....PP...PP..
x..........x..........x
"""
SNOWY = mixed(mixed(MIST, SKY, 0.12), STONE, 0.16)
FIR = (PINE, ABYSS, MOSS, TEAL)


def fir(d, x, y, size, seed):
    d.limb([(x, y), (x, y + 0.3 * size)], 0.1 * size, 0.08 * size, WOOD)
    for k in range(3):
        wide, foot = size * (0.46 - 0.12 * k), y + size * (0.16 + 0.24 * k)
        d.slab([(x - wide, foot), (x + wide, foot), (x, foot + 0.52 * size)], FIR, bevel=2)
        d.limb([(x - 0.8 * wide, foot + 2), (x - 0.1 * wide, foot + 0.36 * size)], 0.05 * size, 0.07 * size, SNOW)
        d.limb([(x + 0.3 * wide, foot + 1), (x + 0.9 * wide, foot + 1)], 0.05 * size, 0.03 * size, SNOW)


def firs(d, wide, deep, seed):
    """They were here before the house."""
    d.ball(wide / 2, 5, wide / 2 - 4, 9, SNOW)
    for k, (part, size) in enumerate(((0.5, 37), (0.19, 41), (0.81, 45))):
        fir(d, wide * part, 6 if k else 14, size, seed + k)


def frozen(d, wide, deep, seed):
    """A fountain, in the middle of a word."""
    x, ice = wide / 2, (BLUE, SKY, MIST, WHITE)
    d.ball(x, 12, 58, 14, SNOW)
    d.slab([(x - 12, 8), (x + 12, 8), (x + 8, 28), (x - 8, 28)], TIN, bevel=3)
    d.ball(x, 30, 58, 16, TIN)
    d.ball(x, 33, 52, 12, ice, tone=2)
    for side in (-1, 1):
        for k in range(4):
            away = (16 + 11 * k) * side
            d.limb([(x + away, 24 - 0.1 * abs(away)), (x + away, 10 - 4 * (k % 2))], 3, 0.5, ice)
        d.limb([(x, 50), (x + 13 * side, 53), (x + 26 * side, 36)], 4, 2, ice)
    d.limb([(x, 33), (x, 50)], 7, 5, ice)
    d.ball(x, 52, 10, 4.6, SNOW)


def rink(d):
    """Somebody small has practised all night."""
    for rx, colour in ((176, WHITE), (166, SKY), (158, mixed(BLUE, SKY, 0.55))):
        oval(d, 0, 0, rx, 0.68 * rx, colour)
    for x, y, r in ((-52, 14, 46), (44, -18, 58), (20, 44, 30), (-40, -50, 30)):  # what skates leave
        for away in (0, 3):
            d.line([(x + (r + away) * cos(k / 9), y + 0.66 * (r + away) * sin(k / 9)) for k in range(50)], MIST)
    d.line([(-130, -20), (-60, 6), (10, -14), (90, 30), (140, 12)], WHITE)
    d.line([(10, -14), (30, -60)], WHITE)


def steps(d):
    """They lead here. None lead away."""
    for k in range(9):
        d.ball(24 * k - 96, 8 * (k % 2) + 5 * sin(k), 6, 4, (SKY, FOG, FOG, MIST), tone=1, crease=False)


def snowball(d):
    d.ball(0, 0, 6, 5.4, SNOW)
    d.ball(10, -4, 4, 3.6, SNOW)


def twig(d):
    d.limb([(-13, -3), (0, 1), (12, 5)], 1.2, 0.7, WOOD)
    d.limb([(0, 1), (6, -6)], 0.9, 0.6, WOOD)
    d.ball(-3, 4, 2.4, 2.2, CRIMSON)


def tuft(d):
    """Grass that has not given up."""
    for x, high in ((-6, 7), (-2, 11), (2, 8), (6, 10)):
        d.limb([(0.6 * x, -2), (x, high)], 1, 0.5, (PINE, MOSS, TEAL, FOG))


def snowman(d):
    """He fell over, and has looked at the stars ever since."""
    d.ball(-30, 0, 26, 22, SNOW)
    d.ball(6, 2, 18, 16, SNOW)
    d.slab([(14, 4), (36, 9), (15, 9)], EMBER)
    d.stamp(8, 8, "i...i", i=INK)
    d.slab([(-8, 18), (-4, -14), (2, -14), (-1, 18)], CRIMSON)
    d.box(26, -14, 16, 20, SHADOW, bevel=2)
    d.limb([(-34, 20), (-46, 42)], 1.4, 1, WOOD)


def floor(ground, at):
    ground.fill(0, 0, ground.width, ground.height, SNOWY)
    for k in range(130):  # drifts
        wide = 60 + 110 * chance(k, 3)
        drift = Drawing()
        drift.ball(0, 0, wide, 0.24 * wide, (mixed(SNOWY, BLUE, 0.16),) * 4, crease=False)
        drift.ball(-4, 5, 0.96 * wide, 0.22 * wide, (mixed(SNOWY, WHITE, 0.34),) * 4, crease=False)
        ground.lay(drift, ground.width * chance(k, 1), ground.height * chance(k, 2), 0.8)
    for k in range(700):
        ground.fill(int(ground.width * chance(k, 4)), int(ground.height * chance(k, 5)), 2, 1, WHITE)
    ground.lay(rink, *at(11, 9), 0.8)
    for thing, column, row, turn in (
        (steps, 5.4, 8.4, 20), (steps, 17, 8, 160), (steps, 12, 15, 80), (snowman, 15.8, 5.4, 14), (snowman, 4.4, 14.8, 190),
        (steps, 8, 4, 120),
    ):  # fmt: skip
        ground.lay(turned(thing, turn), *at(column, row), 0.9)


def back(ground, bottom, high):
    """The fence wears white, and the neighbours have lit their windows."""
    ground.fill(0, bottom, ground.width, high, mixed(BLUE, DUSK, 0.4))
    for k in range(ground.width // 60):
        ground.lay(lambda d: fir(d, 0, 0, 62 + 20 * chance(k, 8), k), 60 * k + 20 * chance(k), bottom + 40)
    for x in range(0, ground.width, 26):
        board = mixed(CLAY, pick((TAN, STONE, FOG), x), 0.35)
        tall = 56 + int(6 * chance(x, 3))
        ground.fill(x, bottom, 24, tall, board)
        ground.fill(x + 22, bottom, 2, tall, mixed(board, BARK, 0.5))
        ground.fill(x, bottom + tall, 24, 7, WHITE)
    for k in range(ground.width // 34):  # fairy lights
        ground.lay(lambda d: d.ball(0, 0, 4, 4, (GOLD, CRIMSON, GRASS, WATER)[k % 4], tone=3), 34 * k, bottom + 40 - 8 * (k % 3))
    ground.fill(0, bottom, ground.width, 10, WHITE)
    ground.fill(0, bottom, ground.width, 1, INK)


ROOM = replace(
    GARDEN,
    plan=PLAN,
    floor=floor,
    back=back,
    beyond=beyond.SNOWED_IN,
    night=(126, 138, 170),
    dim=DUSK,
    edge=(INK, SLATE, FOG, WHITE),
    furniture={"F": (frozen, None), "P": (firs, None)},
    round="FP",
    glow=mixed(AMBER, ORANGE, 0.4),
    small=(snowball, snowball, tuft, twig, snowball, tuft, snowball),
    clips={},
)
