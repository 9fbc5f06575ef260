"""Open on all sides: a lawn with nothing to hide behind. A day's work for whoever has to mow it."""

import beyond
from greenhouse import flowers, gnome, grass, leaf, mushrooms, path, pots, seeds, trowel
from scenery import *
from tilemap import Room

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x..........x..........x
.......................
...s...............?...
.......................
.....FF.........l......
.......................
.......................
x.....................x
.......................
.......................
...........o...........
.......................
.......................
x.....................x
.......................
......l..........PP....
.......................
..?.................s..
.......................
x..........x..........x
"""

LAWN = mixed(mixed(MOSS, LEAF, 0.42), STONE, 0.12)


def fountain(d, wide, deep, seed):
    """Birds wash in it, and are ashamed of nothing."""
    x = wide / 2
    d.ball(x, 12, 56, 14, STEEL)
    d.slab([(x - 12, 8), (x + 12, 8), (x + 8, 28), (x - 8, 28)], TIN, bevel=3)
    d.ball(x, 31, 60, 18, TIN)
    d.ball(x, 34, 53, 13, WATER, tone=1)
    d.ball(x - 4, 35, 44, 9, WATER, tone=2, crease=False)
    d.limb([(x, 33), (x, 48)], 5, 4, TIN)
    d.ball(x, 51, 9, 5.5, TIN)


def splashing(d, step):
    for k in range(10):
        fall = (step + k / 10) % 1
        side = (k % 5 - 2) / 2
        x, y = 72 + 40 * side * fall, 56 + 22 * fall - 46 * fall * fall
        d.stamp(x, y, "s" if k % 2 else "w s", s=SKY, w=WHITE)


def blanket(d):
    """Somebody wanted to have a nice day."""
    for row in range(9):
        for column in range(13):
            colour = (CREAM, BLUE, mixed(BLUE, CREAM, 0.5))[(row % 2) + (column % 2)]
            fill(d, 20 * column - 130, 16 * row - 72, 20, 16, colour)
    frame(d, -130, -72, 260, 144, CREAM, 3)
    d.box(-92, 4, 58, 36, WOOD, bevel=3)
    d.limb([(-92, 22), (-64, 48), (-35, 22)], 2, 2, HIDE)
    d.ball(40, 20, 24, 17, SNOW)
    d.slab([(30, 14), (54, 14), (44, 30)], EMBER)
    d.ball(76, -26, 10, 9, CRIMSON)
    d.ball(18, -34, 12, 9, GRASS)


def daisies(d):
    for x, y in ((-8, 3), (1, -4), (9, 5)):
        d.stamp(x, y, ".w. wyw .w.", w=WHITE, y=AMBER)


def molehill(d):
    d.ball(0, 2, 19, 12, (BARK, mixed(BARK, CLAY, 0.5), CLAY, TAN))
    for x, y in ((-20, -5), (18, -6), (8, -9)):
        d.ball(x, y, 3, 2, (BARK, CLAY, CLAY, TAN))


def floor(ground, at):
    for row, x in enumerate(range(0, ground.width, 72)):  # as the mower left it, weeks ago
        ground.fill(x, 0, 72, ground.height, mixed(LAWN, (PINE, LIME)[row % 2], 0.09))
    for k in range(2200):
        place = int(ground.width * chance(k, 4)), int(ground.height * chance(k, 5))
        grass(ground, *place, mixed(LAWN, (LEAF, LIME, PINE)[k % 3], 0.3))
    start = at(11, 10)
    for points in ([(-850, 70), (-500, -20), (-240, 60), (0, 20)], [(0, 20), (280, -60), (560, 40), (860, -30)]):
        ground.lay(path(points), *start, 0.66)
    ground.lay(blanket, *start, 0.8)
    for thing, column, row, turn in (
        (trowel, 15.5, 7, 24), (seeds, 5.8, 12.6, -16), (trowel, 8, 16.4, 160), (molehill, 4, 8.6, 0), (molehill, 18.4, 12, 0),
        (molehill, 13, 3, 0), (molehill, 14.6, 15.2, 0), (seeds, 18.4, 5.2, 30),
    ):  # fmt: skip
        ground.lay(turned(thing, turn), *at(column, row), 0.85)


def back(ground, bottom, high):
    """A fence, and what the neighbours think behind it."""
    ground.fill(0, bottom, ground.width, high, mixed(SKY, WHITE, 0.3))
    for k in range(ground.width // 40):
        size = 26 + 20 * chance(k, 8)
        ground.lay(lambda d: d.ball(0, 0, size, size, GRASS), 40 * k + 12 * chance(k), bottom + 50 + 18 * chance(k, 2))
    for x in range(0, ground.width, 26):
        board = mixed(TAN, pick((CREAM, CLAY, FOG), x), 0.3)
        tall = 58 + int(6 * chance(x, 3))
        ground.fill(x, bottom, 24, tall, board)
        ground.fill(x, bottom, 2, tall, mixed(board, WHITE, 0.4))
        ground.fill(x + 22, bottom, 2, tall, mixed(board, BARK, 0.5))
        ground.fill(x + 6, bottom + tall, 12, 5, board)
    for y in (14, 44):
        ground.fill(0, bottom + y, ground.width, 5, CLAY)
    ground.fill(0, bottom, ground.width, 1, INK)


def lights(ground, at):
    """Clouds have no shadow at night, and by day they are far away."""


ROOM = Room(
    plan=PLAN,
    floor=floor,
    lights=lights,
    back=back,
    beyond=beyond.HEDGE,
    night=(84, 104, 148),
    dim=PINE,
    edge=(INK, BARK, CLAY, TAN),
    furniture={"F": (fountain, "splashing"), "P": (pots, None)},
    round="F",
    lamp="lantern",
    glow=mixed(LEAF, AMBER, 0.45),
    small=(daisies, flowers, mushrooms, daisies, leaf(GRASS), daisies, flowers),
    standing=(("gnome", 8.4, 6.7, 22, 12),),
    clips={"splashing": splashing},
)
