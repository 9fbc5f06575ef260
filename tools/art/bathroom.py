"""Islands: tiles between pools. Those who fly go straight, all others take the bridges."""

from scenery import *
from tilemap import Room

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x..........x.........x
......................
.l..................l.
......................
..........ss..........
......................
x....................x
......................
...........o..........
......................
x....................x
......................
..........?...........
......................
.l..................l.
......................
x..........x.........x
"""

# (column, row, half its width, half its height)
POOLS = tuple(
    (column, row, rx, ry)
    for row, ry, columns in ((3, 96, (4, 10.5, 17)), (8, 84, (2, 7, 15, 19)), (13, 96, (4, 10.5, 17)))
    for column, rx in ((c, 178 if row != 8 else 118) for c in columns)
)


def tiles(ground):
    for row, y in enumerate(range(0, ground.height, 36)):
        for column, x in enumerate(range(0, ground.width, 48)):
            tile = mixed(FOG, (SKY, MIST, STONE)[(row + column) % 2 + (chance(row, column) > 0.93)], 0.35)
            ground.fill(x, y, 48, 36, mixed(tile, SLATE, 0.45))
            ground.fill(x + 1, y + 1, 46, 34, tile)
            ground.fill(x + 2, y + 33, 44, 1, mixed(tile, WHITE, 0.5))


def pool(rx, ry, seed):
    def paint(d):
        oval(d, 0, 0, rx + 13, ry + 11, SLATE)
        oval(d, 0, 2, rx + 12, ry + 9, MIST)
        oval(d, 0, 1, rx + 5, ry + 4, FOG)
        oval(d, 0, 0, rx, ry, ABYSS)
        oval(d, 0, -4, rx - 5, ry - 6, mixed(BLUE, TEAL, 0.35))
        oval(d, -rx * 0.1, -9, rx * 0.74, ry * 0.66, mixed(BLUE, SKY, 0.3))
        for k in range(9):  # ripples
            x, y = rx * 1.3 * (chance(seed, k) - 0.5), ry * 1.2 * (chance(seed, k, 1) - 0.5)
            fill(d, x, y, 12 + 12 * chance(seed, k, 2), 1, SKY)
        for k in range(7):  # foam gathers at the edge
            angle = 2 * pi * chance(seed, k, 3)
            for j in range(3):
                d.ball((rx - 9) * cos(angle + 0.06 * j), (ry - 9) * sin(angle + 0.06 * j), 6 - j, 5 - j, SNOW, tone=3 - j % 2)

    return paint


def soap(d):
    d.slab([(-18, -9), (18, -9), (21, 0), (18, 9), (-18, 9), (-21, 0)], BERRY, bevel=3)
    d.limb([(-8, 0), (8, 0)], 1.4, 1.4, BERRY, tone=1, crease=False)


def towel(d):
    fill(d, -60, -36, 120, 72, CREAM)
    for x in range(-52, 60, 24):
        fill(d, x, -36, 10, 72, CORAL)
    for x in range(-59, 60, 6):
        fill(d, x, -41, 2, 5, CREAM)
        fill(d, x, 36, 2, 5, CREAM)


def toothbrush(d):
    d.limb([(-56, 0), (30, 0)], 4, 4, WATER)
    d.slab([(30, -5), (58, -5), (58, 5), (30, 5)], WATER, bevel=1)
    for x in range(32, 57, 5):
        d.box(x, -4, 3, 12, SNOW, crease=False)


def drops(d):
    for x, y, r in ((-6, 2, 4), (3, -4, 2.6), (8, 4, 3.2)):
        d.ball(x, y, r, r * 0.7, WATER, tone=2)
        d.dot(x - 1, y + 1, WHITE)


def bath_mat(d):
    """Where one starts with dry feet."""
    for radius, colour in ((126, TEAL), (118, CREAM), (110, TEAL), (80, MINT), (74, TEAL)):
        oval(d, 0, 0, radius, 0.56 * radius, colour)
    for x in (-24, 0, 24):  # three toes of somebody
        d.ball(x, 16 - abs(x) * 0.2, 7, 6, (MINT,) * 4, crease=False)
    d.ball(0, -10, 26, 15, (MINT,) * 4, crease=False)


def floor(ground, at):
    tiles(ground)
    ground.lay(bath_mat, *at(11, 8), 0.7)
    for k, (column, row, rx, ry) in enumerate(POOLS):
        ground.lay(pool(rx, ry, k), *at(column, row))
    for thing, column, row, turn in (
        (soap, 7.3, 5.4, 20), (towel, 14, 10.6, 12), (toothbrush, 4.4, 10.6, -16), (soap, 17.6, 5.6, -30), (towel, 4.2, 5.6, -8),
        (toothbrush, 14, 5.4, 14),
    ):  # fmt: skip
        ground.lay(turned(thing, turn), *at(column, row), 0.85)


def back(ground, bottom, high):
    """Tiles with ducks on every ninth."""
    for row, y in enumerate(range(bottom, bottom + high, 24)):
        for column, x in enumerate(range(0, ground.width, 24)):
            tile = mixed(SKY, (WHITE, TEAL)[row == 2], 0.55)
            ground.fill(x, y, 24, 24, mixed(tile, SLATE, 0.35))
            ground.fill(x + 1, y + 1, 22, 22, tile)
            if (column + 3 * row) % 9 == 4 and row != 2:
                ground.lay(lambda d: d.stamp(0, 0, "..yy.. .yyiyo ..yyyo yyyyy. .yyyy.", y=AMBER, i=INK, o=ORANGE), x + 12, y + 12)
    ground.fill(0, bottom, ground.width, 1, INK)


def lights(ground, at):
    for x in (0.3, 0.7):
        ground.window(ground.width * x, at(0, 0)[1] - 100, mixed(BLUE, SKY, 0.6), panes=(2, 2), slant=0.7, strength=0.4)


def rubber_duck(d, step):
    """Has seen worse."""
    with d.moved(0, 1.4 * sin(2 * pi * step), turn=5 * sin(2 * pi * step + 1)):
        d.ball(0, 10, 19, 12, GOLD)
        d.limb([(-14, 13), (-22, 20)], 5, 1.5, GOLD)
        d.ball(-3, 12, 9, 6, GOLD, tone=2)
        d.ball(12, 27, 10.5, 10, GOLD)
        d.slab([(20, 28), (30, 26), (21, 22)], EMBER)
        d.stamp(15, 30, "wi ii", w=WHITE, i=INK)
    d.limb([(-19, 2), (19, 2)], 2, 2, WATER, tone=3, crease=False)


def bubble_lamp(d, step):
    """Somebody has put a light into the soap bubbles."""
    d.ball(0, 3, 8, 4, TIN)
    for k, (x, y, r) in enumerate(((-4, 12, 6), (5, 14, 5), (0, 22, 6.5), (-3, 31, 3.6))):
        lift = 0.9 * sin(2 * pi * (step + k / 4))
        d.ball(x, y + lift, r, r, (BLUE, SKY, mixed(SKY, WHITE, 0.5), WHITE))


ROOM = Room(
    plan=PLAN,
    floor=floor,
    lights=lights,
    back=back,
    night=(92, 112, 146),
    dim=NIGHT,
    edge=(INK, SLATE, FOG, MIST),
    furniture={},
    lamp="bubble-lamp",
    glow=mixed(SKY, WHITE, 0.2),
    small=(drops, drops, button(WATER), drops),
    water=POOLS,
    standing=tuple(("rubber-duck", column, row, 30, 12) for column, row in ((4.4, 2.8), (15, 8.2), (10, 13))),
    clips={"rubber-duck": rubber_duck, "bubble-lamp": bubble_lamp},
)
