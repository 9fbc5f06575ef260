"""A friend stays the night, and his bed stands beside the other one: an eight to run, with a lane in its middle where
those who chase and those who flee meet."""

from dataclasses import replace

from bedroom import ROOM as BEDROOM
from bedroom import slipper
from laboratory import SMALL, hopscotch, star
from scenery import *

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x..........x..........x
.......................
..s.................?..
.......................
...YYYYYY.....ZZZZZZ...
...YYYYYY.....ZZZZZZ...
...YYYYYY.....ZZZZZZ...
...YYYYYY.....ZZZZZZ...
x..YYYYYY..o..ZZZZZZ..x
...YYYYYY.....ZZZZZZ...
...YYYYYY.....ZZZZZZ...
...YYYYYY.....ZZZZZZ...
.......................
.......................
..l........s........l..
.......................
x..........x..........x
"""


def bed(cloths, hair, face, sign):
    """`hair` says whose it is; what he likes best is on his quilt."""

    def paint(d, wide, deep, seed):
        top, size = FRONT + deep, 52
        fill(d, 0, 0, wide, top, BARK)
        d.box(0, 0, wide, FRONT, WOOD, bevel=3, crease=False)
        for x in range(20, wide - 60, 98):
            d.box(x, 9, 78, 20, (BARK, BARK, mixed(BARK, CLAY, 0.5), CLAY), bevel=2, crease=False)
        fill(d, 8, FRONT, wide - 16, deep - 14, MIST)
        for row, y in enumerate(range(FRONT + 4, top - 130, size)):
            for column, x in enumerate(range(12, wide - 12, size)):
                right, up = min(wide - 12, x + size), min(top - 130, y + size)
                ramp = cloths[(row + column) % len(cloths)]
                hill = max(0, 1 - abs(x + size / 2 - wide / 2) / 130)  # somebody under the cloth
                cloth = mixed(ramp[2], ramp[3] if x < wide / 2 - 20 else ramp[1], 0.4 * hill)
                fill(d, x, y, right - x, up - y, cloth)
                frame(d, x, y, right - x, up - y, mixed(cloth, INK, 0.25))
                if (row + column) % 2 and up - y > 40:
                    with d.moved(x + size / 2, y + size / 2):
                        sign(d, mixed(cloth, WHITE, 0.45))
        fill(d, 12, top - 132, wide - 24, 20, WHITE)  # the sheet, turned back
        fill(d, 12, top - 132, wide - 24, 3, FOG)
        middle = wide / 2
        d.slab([(middle - 130, top - 100), (middle + 130, top - 100), (middle + 120, top - 28), (middle - 120, top - 28)], SNOW, bevel=4)
        d.ball(middle, top - 64, 50, 32, face)
        for x, y, r in ((-36, 14, 22), (-8, 23, 28), (26, 17, 24)):
            d.ball(middle + x, top - 64 + y, r, r * 0.7, hair)
        for x in (-14, 16):  # asleep, or good at it
            d.limb([(middle + x - 6, top - 68), (middle + x, top - 71), (middle + x + 6, top - 68)], 1, 1, SHADOW, inside=True)
        fill(d, 0, top - 14, wide, 12, CLAY)
        fill(d, 0, top - 4, wide, 2, TAN)
        frame(d, 0, 0, wide, top - 1, INK)

    return paint


def rocket(d, colour):
    ramp = (colour,) * 4
    d.slab([(-5, -11), (5, -11), (5, 6), (0, 16), (-5, 6)], ramp, crease=False)
    for side in (-1, 1):
        d.slab([(5 * side, -4), (11 * side, -14), (5 * side, -11)], ramp, crease=False)


def stripes(d):
    """A rug from bed to bed, worn in the middle."""
    for k, x in enumerate(range(-150, 150, 20)):
        fill(d, x, -200, 20, 400, (VIOLET, PINK, VIOLET, AMBER, BLUE)[k % 5])
    for x in range(-148, 150, 8):
        fill(d, x, -208, 3, 8, CREAM)
        fill(d, x, 200, 3, 8, CREAM)
    oval(d, 0, 0, 104, 104, PLUM)
    oval(d, 0, 0, 96, 96, mixed(BLUE, NIGHT, 0.4))
    oval(d, 6, 4, 62, 62, LEMON)  # the moon, woven
    oval(d, 34, 16, 54, 54, mixed(BLUE, NIGHT, 0.4))
    for x, y in ((48, 36), (60, -20), (22, -8), (34, 62)):
        with d.moved(x, y):
            star(9, AMBER)(d)


def footprints(points):
    """Of bare feet, in a hurry."""

    def paint(d):
        far = 0
        walked = curve(points, 10)
        for k, ((x, y), (u, v)) in enumerate(zip(walked, walked[1:])):
            far += ((u - x) ** 2 + (v - y) ** 2) ** 0.5
            if far > 40:
                far = 0
                side = 9 * (-1) ** k
                d.ball(x, y + side, 8, 5, (MIST,) * 4, crease=False)
                d.ball(x + 9, y + side, 3, 3, (MIST,) * 4, crease=False)

    return paint


def floor(ground, at):
    base = mixed(mixed(VIOLET, STONE, 0.66), FOG, 0.12)
    for row, y in enumerate(range(0, ground.height, 36)):  # boards
        for x in range(-90 * (row % 3), ground.width, 270):
            board = mixed(base, pick((SLATE, FOG, CLAY), row, x), 0.2 * chance(row, x))
            ground.fill(x, y, 270, 36, board)
            ground.fill(x, y, 270, 1, mixed(board, INK, 0.5))
            ground.fill(x, y, 1, 36, mixed(board, INK, 0.5))
            ground.fill(x, y + 35, 270, 1, mixed(board, MIST, 0.2))
    ground.lay(stripes, *at(11, 8), 0.75)
    lap = [(-700, 330), (-300, 380), (0, 300), (0, -300), (320, -370), (700, -300), (730, 0), (690, 330), (330, 370), (60, 310)]
    ground.lay(footprints(lap), *at(11, 8), 0.5)
    for thing, column, row, turn, strength in (
        (slipper, 9.2, 12.9, 12, 0.9), (slipper, 12.7, 13.2, -30, 0.9), (slipper, 12, 3, 80, 0.9), (slipper, 10, 2.4, 8, 0.9),
        (hopscotch, 5.5, 14, 90, 0.4), (pencil, 16.6, 2, -10, 0.9), (pencil, 17, 14, 8, 0.9),
    ):  # fmt: skip
        ground.lay(turned(thing, turn), *at(column, row), strength)


ROOM = replace(
    BEDROOM,
    plan=PLAN,
    floor=floor,
    furniture={
        "Y": (bed((DENIM, WATER, GRAPE), EMBER, HIDE, lambda d, colour: star(14, colour)(d)), None),
        "Z": (bed((CRIMSON, FLAME, CRIMSON), SHADOW, HIDE, rocket), None),
    },
    small=SMALL,
)
