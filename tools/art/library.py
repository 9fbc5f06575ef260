"""Long narrow aisles between shelves as high as a house. One is never far from a corner, and never sees round it."""

from cellar import book, candles, cobweb, shelf
from laboratory import books
from scenery import *
from tilemap import Room

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x.....................x
..BBBBBB..l..BBBBBBBB..
.......................
.......................
..SSSSSSSSS..BBBBBB..s.
x......................
......................x
..BBBBBB..l..SSSSSSSS..
...............?.......
...........o...........
..BBBBBBBB...BBBBBBBB..
x.....................x
.......................
..SSSSS.l.BBBBB.l.SSSS.
.s.....................
.......................
..BBBBBBBB...SSSSSS....
x...................?.x
"""


def pages(d):
    """Torn out, because of what was written on them."""
    for x, y, turn in ((-9, 4, 14), (6, -4, -22), (14, 7, 40)):
        with d.moved(x, y, turn=turn):
            d.slab([(-8, -10), (8, -10), (8, 10), (-8, 10)], HIDE, tone=3)
            for k in range(4):
                d.line([(-5, 6 - 4 * k), (4 - 2 * (k % 2), 6 - 4 * k)], CLAY)


def carpet(d):
    """One has to be quiet on it."""
    fill(d, -800, -44, 1600, 88, BRICK)
    for y, high, colour in ((-44, 4, AMBER), (40, 4, AMBER), (-34, 3, WINE), (31, 3, WINE)):
        fill(d, -800, y, 1600, high, colour)
    for x in range(-760, 790, 80):
        d.slab([(x - 26, 0), (x, 18), (x + 26, 0), (x, -18)], (WINE,) * 4, crease=False)
        d.slab([(x - 12, 0), (x, 8), (x + 12, 0), (x, -8)], (AMBER,) * 4, crease=False)


def inkpot(d):
    d.ball(14, -6, 20, 9, SHADOW, tone=1)
    d.ball(0, 0, 10, 9, DENIM)
    d.ball(0, 1, 5, 4, SHADOW)
    d.limb([(4, 4), (28, 22)], 1.2, 3.4, BONE)


def floor(ground, at):
    wood = mixed(mixed(CLAY, TAN, 0.35), STONE, 0.3)
    for row, y in enumerate(range(0, ground.height, 24)):  # herringbone
        for column, x in enumerate(range(0, ground.width, 72)):
            block = mixed(wood, pick((BARK, TAN, STONE), row, column), 0.2 * chance(row, column, 2))
            left = x + 24 * (row % 3)
            ground.fill(left, y, 72, 24, block)
            ground.fill(left, y, 72, 1, mixed(block, INK, 0.5))
            ground.fill(left, y, 1, 24, mixed(block, INK, 0.5))
            ground.fill(left, y + 23, 72, 1, mixed(block, CREAM, 0.2))
    for row in (2.5, 5.6, 8.6, 11.6, 14.6):
        ground.lay(carpet, *at(11, row), 0.55)
    for thing, column, row, turn, strength in (
        (book, 5, 2.4, 14, 0.85), (book, 15, 5.4, -20, 0.85), (book, 7, 11.5, 30, 0.85), (inkpot, 10.8, 5.8, 0, 0.9),
        (inkpot, 17, 8.8, 20, 0.9), (cobweb, 1, 2, -40, 0.3), (cobweb, 21, 14, 140, 0.3), (pencil, 4, 8.5, -12, 0.9),
        (pencil, 18, 11.8, 16, 0.9),
    ):  # fmt: skip
        ground.lay(turned(thing, turn), *at(column, row), strength)


def back(ground, bottom, high):
    """More books."""
    for row, y in enumerate(range(bottom, bottom + high, 42)):
        x = 0
        while x < ground.width:
            thick, tall = 7 + int(9 * chance(row, x)), 26 + int(11 * chance(row, x, 1))
            ramp = pick((CRIMSON, DENIM, GRASS, GRAPE, GOLD, HIDE, WATER), row, x, 3)
            ground.fill(x, y, thick, 40, BARK)
            ground.fill(x, y + 4, thick - 1, tall, ramp[1])
            ground.fill(x, y + 4, 2, tall, ramp[2])
            ground.fill(x + 2, y + 10, thick - 4, 2, AMBER)
            x += thick
        ground.fill(0, y, ground.width, 4, CLAY)
        ground.fill(0, y + 3, ground.width, 1, TAN)
    ground.fill(0, bottom, ground.width, 1, INK)


def lights(ground, at):
    for column, row in ((2, 6), (18.4, 2.8), (9.4, 12), (19, 15)):
        ground.window(*at(column, row), mixed(SKY, CREAM, 0.4), panes=(3, 1), size=(40, 60), slant=0.6, strength=0.3)


def reading_lamp(d, step):
    """Green glass; it hums."""
    d.ball(0, 2, 7, 3, GOLD)
    d.limb([(0, 3), (0, 22)], 1.4, 1.2, GOLD)
    d.slab([(-10, 20), (10, 20), (6, 29), (-6, 29)], GRASS, bevel=2)
    d.ball(0, 19.5, 7 + 0.5 * sin(4 * pi * step), 1.6, FLAME, tone=3, crease=False)


ROOM = Room(
    plan=PLAN,
    floor=floor,
    lights=lights,
    back=back,
    night=(110, 92, 112),
    dim=BARK,
    edge=(INK, BARK, mixed(BARK, CLAY, 0.5), CLAY),
    furniture={"B": (books, None), "S": (shelf, None)},
    lamp="reading-lamp",
    glow=mixed(AMBER, LEAF, 0.3),
    small=(pages, candles, pages),
    clips={"reading-lamp": reading_lamp},
)
