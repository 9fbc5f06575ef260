"""Small, bright and watched from all sides: the stage on which he shows his puppets. Nobody leaves before the end. One
evening it is the sea, on the last one his own workshop."""

from dataclasses import replace

import beyond
from laboratory import bricks, machine, star
from scenery import *
from tilemap import Room

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x......x.......x
.TT..........MM.
................
................
x..............x
................
.......o........
................
x..............x
................
.MM..........TT.
................
l..l..l..l..l..l
"""


def prop(d, wide, deep, seed):
    """A wood of cardboard. The moon hangs on a nail."""
    d.ball(wide * 0.34, 47, 10, 10, GOLD, tone=3)
    d.ball(wide * 0.34 + 5, 49, 8, 8, SHADOW, tone=1, crease=False)
    for k in range(3):
        x = 20 + (wide - 40) * k / 2
        d.limb([(x, 0), (x, 16)], 5, 4, WOOD)
        for y, size in ((14, 22), (25, 17), (35, 12)):
            d.slab([(x - size, y), (x + size, y), (x, y + 1.2 * size)], (PINE, MOSS, LEAF, LIME), bevel=2)
    d.box(0, 0, wide, 6, WOOD)


def rose(d):
    """They threw them, once."""
    d.limb([(-14, -3), (6, 0)], 0.9, 0.9, GRASS)
    d.ball(9, 1, 5, 4.6, CRIMSON)
    d.ball(9, 1, 2, 1.8, CRIMSON, tone=1)


def ticket(d):
    d.slab([(-12, -6), (12, -6), (12, 6), (-12, 6)], HIDE)
    d.stamp(0, 0, "r.r.r.r ....... rrr.rr.", r=RED)


def mask(d):
    """Laughs on one side only."""
    d.ball(0, 0, 24, 28, SNOW)
    for x in (-9, 9):
        d.slab([(x - 6, 4), (x + 6, 8), (x + 4, 2), (x - 4, 0)], (INK,) * 4)
    d.limb([(-10, -10), (0, -15), (11, -7)], 2, 2, CRIMSON, tone=1)


def spotlight(d):
    """Where the hero stands."""
    for radius, colour in ((150, AMBER), (143, CLAY), (136, AMBER), (84, CLAY)):
        oval(d, 0, 0, radius, 0.66 * radius, colour)
    with d.moved(high=0.66):
        star(78, AMBER)(d)
        star(44, CRIMSON[2])(d)


def floor(ground, at, mark=spotlight, paint=mixed(TAN, CLAY, 0.5)):
    wood = mixed(paint, STONE, 0.2)
    for column, x in enumerate(range(0, ground.width, 30)):  # boards that mean the world
        y = -int(260 * chance(column, 1))
        while y < ground.height:
            long = 200 + int(160 * chance(column, y))
            board = mixed(wood, pick((BARK, TAN, CLAY, CREAM), column, y), 0.16 * chance(column, y, 2))
            ground.fill(x, y, 30, long, board)
            ground.fill(x, y, 1, long, mixed(board, INK, 0.6))
            ground.fill(x + 1, y, 1, long, mixed(board, CREAM, 0.2))
            ground.fill(x, y, 30, 1, mixed(board, INK, 0.6))
            y += long
    ground.lay(mark, *at(7, 6), 0.6)
    for thing, column, row, turn, strength in ((mask, 3, 5, 14, 0.8), (mask, 12.4, 7.4, -160, 0.8), (mask, 10, 2.2, 30, 0.8)):
        ground.lay(turned(thing, turn), *at(column, row), strength)


def back(ground, bottom, high):
    """The curtain. It moves, and there is no wind."""
    for x in range(ground.width):
        fold = 0.5 + 0.5 * sin(x / 7 + 1.5 * sin(x / 61))
        ground.fill(x, bottom, 1, high, mixed(WINE, RED, fold * 0.85))
        ground.fill(x, bottom, 1, 7 + int(3 * fold), mixed(ORANGE, LEMON, fold))
    ground.fill(0, bottom, ground.width, 1, INK)


def lights(ground, at):
    ground.lamp(*at(7, 6), 300, mixed(AMBER, CREAM, 0.5), 0.55)
    for column, row, colour in ((2, 3.4, BERRY[1]), (13, 3.4, SKY), (3, 9, SKY), (12.4, 9, BERRY[1])):
        ground.lamp(*at(column, row), 170, colour, 0.5)


def footlight(d, step):
    d.ball(0, 3, 7, 4, GOLD)
    d.ball(0, 8, 6, 7, GOLD)
    d.ball(0, 12, 4.4, 2.6 + 0.4 * sin(4 * pi * step), SNOW, tone=3, crease=False)


ROOM = Room(
    plan=PLAN,
    floor=floor,
    lights=lights,
    back=back,
    beyond=beyond.AUDIENCE,
    night=(104, 78, 96),
    dim=WINE,
    edge=(INK, WINE, BRICK, RED),
    furniture={"T": (prop, None), "M": (bricks, None)},
    lamp="footlight",
    glow=mixed(AMBER, CREAM, 0.3),
    small=(rose, ticket, rose, button(GOLD)),
    clips={"footlight": footlight},
)


# The rehearsal: a storm at sea


def waves(d, wide, deep, seed):
    """Pulled to and fro by hand. The whale has a string, too."""
    for row, (foot, ramp) in enumerate(((20, (NIGHT, DUSK, BLUE, SKY)), (10, DENIM), (0, WATER))):
        for x in range(-12 + 9 * row, wide + 8, 24):
            left, right = max(0, x), min(wide, x + 24)
            if right - left > 8:
                d.slab([(left, foot), (right, foot), (right, foot + 13), ((left + right) / 2 + 4, foot + 24), (left, foot + 13)], ramp, bevel=2)
        if row == 0:
            d.ball(wide * 0.55, 38, 26, 15, STEEL)
            d.stamp(wide * 0.55 + 13, 40, "wi ii", w=WHITE, i=INK)
            d.slab([(wide * 0.55 - 24, 36), (wide * 0.55 - 38, 54), (wide * 0.55 - 26, 50), (wide * 0.55 - 18, 42)], STEEL, bevel=2)
    d.box(0, 0, wide, 5, WOOD)


def ship(d, wide, deep, seed):
    """Has sunk twice a day since Monday."""
    x = wide / 2
    d.limb([(x, 18), (x, 56)], 2, 1.6, WOOD)
    d.slab([(x + 3, 24), (x + 34, 28), (x + 3, 55)], SNOW, bevel=2)
    d.slab([(x - 3, 24), (x - 24, 28), (x - 3, 50)], CRIMSON, bevel=2)
    d.slab([(x - 40, 22), (x + 44, 22), (x + 32, 4), (x - 30, 4)], HIDE, bevel=3)
    for k in range(4):
        d.ball(x - 22 + 15 * k, 14, 3.4, 3.4, SHADOW)
    for k in range(wide // 18):
        d.ball(9 + 18 * k, 3, 10, 6, WATER)


def sea(d):
    """A cloth, four fish, and a cross of tape: here he drowns."""
    for radius, colour in ((168, MIST), (160, BLUE), (120, mixed(BLUE, SKY, 0.4)), (70, mixed(BLUE, SKY, 0.7))):
        d.line([(0, 0), (1, 0)], colour)
        for k in range(24):
            angle = 2 * pi * k / 24
            oval(d, 0.86 * radius * cos(angle), 0.57 * radius * sin(angle), 0.16 * radius, 0.11 * radius, colour)
        oval(d, 0, 0, 0.9 * radius, 0.6 * radius, colour)
    for k, ramp in enumerate((CRIMSON, GOLD, BERRY, GRASS)):
        x, y = 104 * cos(pi * k / 2 + 0.6), 68 * sin(pi * k / 2 + 0.6)
        d.slab([(x - 24, y + 9), (x - 24, y - 9), (x - 12, y)], ramp)
        d.ball(x, y, 15, 9, ramp)
        d.stamp(x + 8, y + 2, "wi", w=WHITE, i=INK)
    for turn in (-1, 1):
        d.limb([(-26, -18 * turn), (26, 18 * turn)], 4, 4, (WHITE,) * 4, crease=False)


def storm(ground, bottom, high):
    """Painted by somebody who gets seasick."""
    for y in range(high):
        ground.fill(0, bottom + y, ground.width, 1, mixed(BLUE, DUSK, min(1, y / 90)))
    for row in range(3):
        for x in range(0, ground.width, 48):
            ground.lay(lambda d: d.ball(0, 0, 30, 15, (mixed(BLUE, SKY, 0.6 - 0.2 * row),) * 4), x + 17 * row, bottom + 34 - 13 * row)
    for x in range(120, ground.width, 260):
        ground.lay(lambda d: d.slab([(0, 0), (16, 0), (6, -22), (20, -22), (-8, -58), (0, -30), (-12, -30)], FLAME), x, bottom + 104)
    ground.fill(0, bottom, ground.width, 1, INK)


REHEARSAL = replace(
    ROOM,
    floor=lambda ground, at: floor(ground, at, sea, mixed(STONE, TEAL, 0.35)),
    back=storm,
    night=(92, 106, 148),
    dim=DUSK,
    edge=(INK, NIGHT, BLUE, SKY),
    furniture={"T": (waves, None), "M": (ship, None)},
    clips={},
)


# The last evening


def clockwork(d):
    """The trapdoor from which he comes. It has been turning for years."""
    for k in range(20):
        angle = 2 * pi * k / 20
        with d.moved(high=0.66):
            d.limb([(130 * cos(angle), 130 * sin(angle)), (164 * cos(angle), 164 * sin(angle))], 11, 8, (AMBER,) * 4, crease=False)
    for radius, colour in ((148, AMBER), (136, WINE), (110, RED), (104, WINE)):
        oval(d, 0, 0, radius, 0.66 * radius, colour)
    for k in range(12):  # a face with too many hours
        angle = pi * k / 6
        with d.moved(high=0.66):
            d.limb([(112 * cos(angle), 112 * sin(angle)), (130 * cos(angle), 130 * sin(angle))], 3.4, 3.4, (CREAM,) * 4, crease=False)
    with d.moved(high=0.9):
        mask(d)
    for x in (-58, 58):
        with d.moved(x, 0, turn=90 - x, high=0.66):
            d.slab([(-6, -26), (6, -26), (2, 30), (-2, 30)], (AMBER,) * 4, crease=False)


def audience(ground, bottom, high):
    """The house is full. Nobody claps."""
    ground.fill(0, bottom, ground.width, high, NIGHT)
    for row in range(4):
        for x in range(-16 * (row % 2), ground.width, 34):
            seat = bottom + 74 - 20 * row
            ground.lay(lambda d: d.ball(0, 0, 14, 16, CRIMSON), x, seat)
            if chance(row, x) < 0.75:
                eyes, apart = pick((LEMON, LIME, CORAL, WHITE), row, x), 3 + int(3 * chance(row, x, 1))
                ground.lay(lambda d: d.ball(0, 0, 10, 10, SHADOW), x, seat + 8)
                for side in (-apart, apart):
                    ground.fill(x + side, seat + 9, 3, 3, eyes)
    ground.fill(0, bottom, ground.width, 4, AMBER)
    ground.fill(0, bottom, ground.width, 1, INK)


def last_lights(ground, at):
    ground.lamp(*at(7, 6), 290, mixed(RED, AMBER, 0.35), 0.5)
    for column, row, colour in ((2, 3.4, VIOLET), (13, 3.4, RED), (3, 9, RED), (12.4, 9, VIOLET)):
        ground.lamp(*at(column, row), 190, colour, 0.62)


FINALE = replace(
    ROOM,
    floor=lambda ground, at: floor(ground, at, clockwork, mixed(BRICK, STONE, 0.5)),
    lights=last_lights,
    back=audience,
    night=(92, 74, 112),
    dim=NIGHT,
    edge=(INK, BRICK, ORANGE, LEMON),
    furniture={"T": (machine, None), "M": (bricks, None)},
    glows={"T": VIOLET},
    clips={},
)
