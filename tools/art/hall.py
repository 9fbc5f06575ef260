"""Above the cellar there was a castle once. Knights still meet there when the clock is wrong; the seats are taken."""

from dataclasses import replace

from cellar import ROOM as CELLAR
from cellar import bones, candles, cracks
from scenery import *

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x..........x..........x
..SSS....l...l....SSS..
.......................
.......................
..BBB....P...P....BBB..
.......................
.......P.......P.......
.......................
x.BBB......o......BBB.x
.......................
.......P.......P.......
.......................
..BBB....P...P....BBB..
.......................
....s.............?....
.........l...l.........
x..........x..........x
"""
MARBLE = mixed(SLATE, BLUE, 0.3)


def weapons(d, wide, deep, seed):
    """Visitors are asked to leave theirs here."""
    fill(d, 0, 0, wide, FRONT + deep - 6, BARK)
    fill(d, 3, 3, wide - 6, FRONT - 6, (43, 34, 66, 255))
    for k, x in enumerate(range(14, wide - 8, 20)):
        kind = (seed + k) % 4
        if kind == 0:  # a sword
            d.slab([(x - 2, 6), (x, 3), (x + 2, 6), (x + 2, 25), (x - 2, 25)], BONE)
            d.limb([(x - 6, 26), (x + 6, 26)], 1.4, 1.4, GOLD)
            d.limb([(x, 27), (x, 33)], 1.4, 1.4, WOOD)
        elif kind == 1:  # a shield
            ramp = pick((CRIMSON, DENIM, GOLD, GRAPE), seed, k)
            d.slab([(x - 8, 31), (x + 8, 31), (x + 7, 15), (x, 6), (x - 7, 15)], ramp, bevel=2)
            d.limb([(x, 9), (x, 29)], 1.4, 1.4, SNOW, crease=False)
            d.limb([(x - 6, 22), (x + 6, 22)], 1.4, 1.4, SNOW, crease=False)
        elif kind == 2:  # an axe
            d.limb([(x, 4), (x, 33)], 1.4, 1.4, WOOD)
            d.slab([(x, 22), (x + 8, 18), (x + 9, 33), (x, 30)], STEEL, bevel=1)
        else:  # a morning star, rather late
            d.limb([(x, 4), (x, 22)], 1.4, 1.4, WOOD)
            d.ball(x, 27, 5.4, 5.4, STEEL)
            for away in (-7, 7):
                d.limb([(x, 27), (x + away, 27)], 1.4, 0.4, BONE)
    fill(d, 0, FRONT - 2, wide, deep - 4, CLAY)
    fill(d, 0, FRONT - 2, wide, 2, TAN)
    frame(d, 0, 0, wide, FRONT + deep - 6, INK)
    for k in range(wide // 60):  # helmets, some of them empty
        x = 24 + 58 * k
        d.ball(x, FRONT + 8, 9, 8.6, STEEL)
        d.box(x - 2, FRONT + 5, 12, 3, SHADOW, tone=1)
        d.limb([(x, FRONT + 15), (x - 9, FRONT + 14)], 2.4, 0.8, CRIMSON)


def banquet(d, wide, deep, seed):
    """For those who don't fit at the round one."""
    for x in (8, wide - 14):
        d.box(x, 0, 7, FRONT - 8, WOOD, bevel=1)
    d.box(0, FRONT - 12, wide, 12, HIDE, bevel=2, crease=False)
    fill(d, 0, FRONT, wide, deep - 4, TAN)
    fill(d, 0, FRONT + 3, wide, deep - 10, BRICK)
    frame(d, 0, FRONT, wide, deep - 4, CLAY)
    for k in range(wide // 40):
        x, kind = 22 + 40 * k, (seed + k) % 3
        d.ball(x, FRONT + 6, 13, 5, TIN)
        if kind == 0:  # a bird, done
            d.ball(x, FRONT + 9, 9, 5.6, (WINE, CLAY, ORANGE, AMBER))
            d.limb([(x + 7, FRONT + 10), (x + 12, FRONT + 14)], 2, 1.4, BONE)
        elif kind == 1:
            for u, v, ramp in ((-5, 7, CRIMSON), (4, 7, GRASS), (0, 11, GOLD)):
                d.ball(x + u, FRONT + v, 4.4, 4, ramp)
        else:
            d.limb([(x, FRONT + 6), (x, FRONT + 12)], 1.2, 1.2, GOLD)
            d.ball(x, FRONT + 14, 5, 3.6, GOLD)


def column(d, wide, deep, seed):
    """Each has heard every oath, and one of them laughed."""
    x, ramp = wide / 2, (INK, SLATE, mixed(STONE, FOG, 0.5), MIST)
    d.ball(x, 9, 33, 12, ramp)
    d.ball(x, 13, 28, 10, ramp)
    d.box(x - 21, 14, 42, 32, ramp, bevel=1)
    for k in (-13, -4, 5, 14):
        d.limb([(x + k, 15), (x + k, 44)], 1.4, 1.4, ramp, tone=1, crease=False, inside=True)
    d.slab([(x - 9, 42), (x + 9, 42), (x + 9, 24), (x, 17), (x - 9, 24)], pick((CRIMSON, WATER, GOLD, GRASS), seed), bevel=2)
    d.ball(x, 46, 29, 10, GOLD)


def round_table(d):
    """Laid into the floor, with twelve seats. The thirteenth is yours."""
    for radius, colour in ((176, AMBER), (169, DUSK), (150, AMBER), (146, CLAY), (96, AMBER), (91, DUSK), (52, AMBER), (48, BRICK)):
        oval(d, 0, 0, radius, 0.7 * radius, colour)
    for k in range(12):
        angle = 2 * pi * (k + 0.5) / 12
        x, y = 121 * cos(angle), 85 * sin(angle)
        ramp = (CRIMSON, WATER, GOLD, GRASS)[k % 4]
        d.slab([(x - 13, y + 11), (x + 13, y + 11), (x + 11, y - 3), (x, y - 13), (x - 11, y - 3)], (ramp[1], ramp[2], ramp[2], ramp[2]), crease=False)
        d.line([(x, y - 9), (x, y + 8)], CREAM)
        d.line([(60 * cos(angle), 42 * sin(angle)), (90 * cos(angle), 63 * sin(angle))], AMBER)
    for side in (-1, 1):  # two swords, and a crown over them
        d.limb([(-30 * side, -22), (24 * side, 14)], 2.4, 1.4, (MIST,) * 4, crease=False)
        d.limb([(-26 * side, -10), (-18 * side, -24)], 1.6, 1.6, (AMBER,) * 4, crease=False)
    d.slab([(-15, 8), (15, 8), (19, 24), (9, 16), (0, 27), (-9, 16), (-19, 24)], (LEMON,) * 4, crease=False)


def banner(ramp):
    """It came down with the wall it hung on."""

    def paint(d):
        d.slab([(-26, 56), (26, 56), (26, -40), (0, -58), (-26, -40)], ramp, bevel=3)
        d.limb([(-32, 56), (32, 56)], 3, 3, GOLD)
        d.slab([(0, 34), (15, 8), (0, -18), (-15, 8)], GOLD, bevel=2)

    return paint


def coins(d):
    for x, y in ((-8, 2), (2, -4), (9, 5)):
        d.ball(x, y, 4, 3, GOLD)


def gauntlet(d):
    d.limb([(-13, 0), (0, 0)], 6, 5, STEEL)
    for y in (-5, -2, 1, 4):
        d.limb([(2, y), (12, y * 1.2)], 1.6, 1.2, TIN)


def floor(ground, at):
    for row, y in enumerate(range(0, ground.height, 54)):
        for column, x in enumerate(range(0, ground.width, 54)):
            tile = mixed(MARBLE, (FOG, NIGHT)[(row + column) % 2], 0.3)
            tile = mixed(tile, pick((BLUE, STONE, VIOLET), row, column), 0.12 * chance(row, column))
            ground.fill(x, y, 54, 54, tile)
            ground.fill(x, y + 52, 54, 2, mixed(tile, WHITE, 0.2))
            ground.fill(x, y, 54, 2, mixed(tile, INK, 0.5))
            ground.fill(x + 52, y, 2, 54, mixed(tile, INK, 0.5))
            vein = x + int(30 * chance(row, column, 2))
            for k in range(12):
                ground.fill(vein + k, y + 8 + int(3.2 * k), 2, 1, mixed(tile, MIST, 0.25))
    ground.lay(round_table, *at(11, 8), 0.72)
    for thing, column, row, turn, strength in (
        (banner(CRIMSON), 3, 5, 20, 0.8), (banner(DENIM), 15.6, 9, -30, 0.8), (banner(GRAPE), 7, 13.6, 100, 0.8),
        (banner(CRIMSON), 14.6, 4.6, 160, 0.8), (cracks, 9.4, 4.5, 0, 0.7), (cracks, 19.6, 8, 60, 0.7), (cracks, 3, 12.6, 10, 0.7),
    ):  # fmt: skip
        ground.lay(turned(thing, turn), *at(column, row), strength)


def back(ground, bottom, high):
    """Windows of coloured glass: the same knight three times, winning."""
    stone = mixed(SLATE, FOG, 0.35)
    for row, y in enumerate(range(bottom, bottom + high, 16)):
        for x in range(-20 * (row % 2), ground.width, 40):
            ground.fill(x, y, 40, 16, mixed(stone, INK, 0.5))
            ground.fill(x, y + 1, 39, 15, mixed(stone, pick((BLUE, STONE, FOG), row, x), 0.3))

    def window(d):
        fill(d, -26, 0, 52, 60, INK)
        d.ball(0, 60, 26, 26, (INK,) * 4, crease=False)
        for row in range(6):
            for column in range(4):
                fill(d, 12 * column - 23, 4 + 11 * row, 10, 9, (BLUE, RED, AMBER, VIOLET, MOSS, SKY)[(row * 3 + column * 2) % 6])

    for x in range(90, ground.width, 170):
        ground.lay(window, x, bottom + 34)
    ground.fill(0, bottom, ground.width, 1, INK)


def lights(ground, at):
    for k, (column, row) in enumerate(((2.4, 4.4), (8.6, 3), (17.4, 6.4), (4.4, 10.6), (14.6, 13))):
        for part, colour in enumerate((BLUE, VIOLET, RED)):
            x, y = at(column, row)
            ground.window(x + 46 * part, y, mixed(colour, SKY, 0.2), panes=(1, 3), size=(38, 34), slant=0.6, strength=0.45)
    ground.lamp(*at(11, 8), 250, mixed(AMBER, CREAM, 0.4), 0.32)


ROOM = replace(
    CELLAR,
    plan=PLAN,
    floor=floor,
    lights=lights,
    back=back,
    night=(106, 106, 142),
    dim=NIGHT,
    edge=(INK, DUSK, SLATE, AMBER),
    furniture={"P": (column, None), "B": (banquet, None), "S": (weapons, None)},
    glows={},
    round="P",
    small=(coins, bones, gauntlet, candles, coins, cracks),
    standing=(),
    clips={},
)
