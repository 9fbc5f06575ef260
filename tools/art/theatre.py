"""Small, bright and watched from all sides: the stage on which he shows his puppets. Nobody leaves before the end."""

from laboratory import bricks, star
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
    for k in range(3):
        x = 20 + (wide - 40) * k / 2
        d.limb([(x, 0), (x, 30)], 5, 4, WOOD)
        for y, size in ((30, 25), (44, 20), (56, 14)):
            d.slab([(x - size, y), (x + size, y), (x, y + size)], (PINE, MOSS, LEAF, LIME), bevel=2)
    d.ball(wide * 0.62, 86, 14, 14, GOLD, tone=3)
    d.ball(wide * 0.62 + 6, 89, 11, 11, SHADOW, tone=1, crease=False)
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


def floor(ground, at):
    wood = mixed(mixed(TAN, CLAY, 0.5), STONE, 0.2)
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
    ground.lay(spotlight, *at(7, 6), 0.6)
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
    night=(104, 78, 96),
    dim=WINE,
    edge=(INK, WINE, BRICK, RED),
    furniture={"T": (prop, None), "M": (bricks, None)},
    lamp="footlight",
    glow=mixed(AMBER, CREAM, 0.3),
    small=(rose, ticket, rose, button(GOLD)),
    clips={"footlight": footlight},
)
