"""A ring: the floor round a bed in which somebody big is asleep. Whoever runs in circles meets himself."""

from laboratory import SMALL, back, blueprint, books, bricks, chessboard, hopscotch, star, town, toy_box
from scenery import *
from tilemap import Room

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x.........x..........x
.TTT..............BB..
.............s........
......................
....l.ZZZZZZZZZZ.l....
......ZZZZZZZZZZ......
.?....ZZZZZZZZZZ....s.
......ZZZZZZZZZZ......
x.....ZZZZZZZZZZ.....x
......ZZZZZZZZZZ......
......ZZZZZZZZZZ......
......................
..s.l......o.....l..?.
......................
..BB..............CC..
x.........x.......CC.x
"""

QUILT = (DENIM, WATER, DENIM, GRAPE, BERRY)


def bed(d, wide, deep, seed):
    """A quilt like a country, with hills where the feet are."""
    top, size = FRONT + deep, 54
    fill(d, 0, 0, wide, top, BARK)
    d.box(0, 0, wide, FRONT, WOOD, bevel=3, crease=False)
    for x in range(24, wide - 30, 96):
        d.box(x, 9, 72, 20, (BARK, BARK, mixed(BARK, CLAY, 0.5), CLAY), bevel=2, crease=False)
    fill(d, 10, FRONT, wide - 20, deep - 14, MIST)
    for row, y in enumerate(range(FRONT + 4, top - 110, size)):
        for column, x in enumerate(range(14, wide - 14, size)):
            ramp = pick(QUILT, seed, row, column)
            right, up = min(wide - 14, x + size), min(top - 110, y + size)
            # Two hills under the cloth catch the light from the left.
            hill = sum(
                (x + size / 2 - middle) / 150 * max(0, 1 - abs(x + size / 2 - middle) / 190) for middle in (wide * 0.36, wide * 0.64)
            )
            cloth = mixed(ramp[2], ramp[3] if hill < 0 else ramp[1], min(0.5, abs(hill)))
            fill(d, x, y, right - x, up - y, cloth)
            frame(d, x, y, right - x, up - y, mixed(cloth, INK, 0.25))
            for k in range(6, size - 6, 8):  # stitches
                if x + k < right and y + 3 < up:
                    fill(d, x + k, y + 3, 4, 1, mixed(cloth, WHITE, 0.4))
            if (row + column) % 3 == 0 and up - y > 40:
                with d.moved(x + size / 2, y + size / 2):
                    star(14, mixed(cloth, ramp[3], 0.6))(d)
    fill(d, 14, top - 112, wide - 28, 18, WHITE)
    fill(d, 14, top - 112, wide - 28, 3, FOG)
    for x in (wide * 0.28, wide * 0.72):
        d.slab([(x - 130, top - 86), (x + 130, top - 86), (x + 122, top - 26), (x - 122, top - 26)], SNOW, bevel=4)
    d.ball(wide * 0.28, top - 52, 62, 34, HIDE)  # a head, turned to the wall
    for x, y, r in ((-40, 14, 26), (-8, 24, 32), (30, 18, 28), (48, 2, 18)):
        d.ball(wide * 0.28 + x, top - 52 + y, r, r * 0.7, EMBER)
    d.ball(wide * 0.28 + 30, top - 62, 9, 8, HIDE)
    fill(d, 0, top - 14, wide, 12, CLAY)
    fill(d, 0, top - 4, wide, 2, TAN)
    frame(d, 0, 0, wide, top - 1, INK)


def snoring(d, step):
    """It goes up, and it goes down."""
    for k in range(3):
        rise = (step + k / 3) % 1
        size = 1 + round(2 * rise)
        x, y = 250 + 26 * rise + 6 * sin(2 * pi * rise), 470 + 60 * rise
        for i in range(3 * size):
            d.pixels.update({(int(x + i), int(y)): WHITE, (int(x + i), int(y + 3 * size)): WHITE, (int(x + i), int(y + i)): WHITE})


def slipper(d):
    d.ball(0, 0, 34, 15, BERRY)
    d.ball(-12, 1, 17, 9, (PLUM, PLUM, VIOLET, VIOLET), tone=1)
    d.ball(25, 3, 7, 6, SNOW)


def car(d, ramp):
    """Parked by somebody who was called to supper."""
    d.slab([(-13, -6), (13, -6), (13, 6), (-13, 6)], ramp, bevel=2)
    d.slab([(-6, -5), (5, -5), (5, 5), (-6, 5)], WATER, tone=1)
    d.stamp(13, 0, "l l . . . l l", l=LEMON)


def floor(ground, at):
    base = mixed(mixed(BLUE, STONE, 0.62), FOG, 0.15)
    ground.fill(0, 0, ground.width, ground.height, base)
    for row, y in enumerate(range(0, ground.height, 12)):  # a carpet, soft and blue
        for x in range(6 * (row % 2), ground.width, 12):
            ground.fill(x, y, 5, 2, mixed(base, (SLATE, FOG)[chance(row, x) > 0.5], 0.22))
    (left, top), (right, bottom) = at(3.2, 1.9), at(17.8, 12.1)
    for away, colour, thick in ((0, CREAM, 5), (14, mixed(base, SLATE, 0.5), 12), (34, CREAM, 2)):  # its border runs all round
        for x, y, wide, high in (
            (left - away, bottom - away, right - left + 2 * away, thick),
            (left - away, top + away, right - left + 2 * away + thick, thick),
            (left - away, bottom - away, thick, top - bottom + 2 * away),
            (right + away, bottom - away, thick, top - bottom + 2 * away),
        ):
            ground.fill(int(x), int(y), int(wide), int(high), mixed(base, colour, 0.45))
    streets = Drawing()
    town(streets)
    for x, y, turn, ramp in ((-96, -7, 0, CRIMSON), (66, 46, 90, GOLD), (10, 7, 180, GRASS), (-56, -62, 90, WATER)):
        with streets.moved(x, y, turn=turn):
            car(streets, ramp)
    ground.lay(streets, *at(11, 12), 0.72)
    for thing, column, row, turn, strength in (
        (slipper, 8.5, 12.6, 12, 0.9),
        (slipper, 9.6, 13, -8, 0.9),
        (hopscotch, 3, 7, 4, 0.4),
        (chessboard, 18.8, 10.4, 0, 0.6),
        (blueprint, 18.6, 4, 12, 0.7),
        (pencil, 13.6, 2.2, -10, 0.9),
        (pencil, 3.4, 11, 70, 0.9),
    ):
        ground.lay(turned(thing, turn), *at(column, row), strength)


def lights(ground, at):
    for x in (0.22, 0.5, 0.78):
        ground.window(ground.width * x - 130, at(0, 0)[1] - 90, mixed(BLUE, SKY, 0.5), slant=0.9)
    ground.window(*at(3, 11), mixed(BLUE, SKY, 0.5))


ROOM = Room(
    plan=PLAN,
    floor=floor,
    lights=lights,
    back=back,
    night=(92, 96, 150),
    dim=NIGHT,
    edge=(INK, NIGHT, DUSK, SLATE),
    furniture={"Z": (bed, "snoring"), "B": (books, None), "T": (bricks, None), "C": (toy_box, None)},
    lamp="lava-lamp",
    glow=mixed(PINK, AMBER, 0.25),
    small=SMALL,
    clips={"snoring": snoring},
)
