"""The first map: a playroom at night, in which somebody also builds things he shouldn't. Violet, with the moon in the
window and pink lamps."""

from scenery import *
from tilemap import Room

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
.x.........x......x.
....................
..CC....BBB....l.MM.
..CC..l......s...MM.
.x...........T......
....MM..........?...
.......BB....AA....x
..?................s
x.l........o.....l..
....TT..........BB..
........l.....T.....
..AA......s.........
.......CC.....MM..l.
.x.l...CC.........x.
............BBB.....
..s...x..........x..
"""

TRACK = 300, 150  # how far it runs from the start, to the sides and up and down
SPINES = (CRIMSON, WATER, GRASS, GRAPE, GOLD, DENIM, HIDE, JELLY, BERRY)
BRICKS = (CRIMSON, WATER, GOLD, GRASS, BERRY)
BOARD = mixed(STONE, CLAY, 0.16)


def books(d, wide, deep, seed):
    """A row of them between two ends, each as high as a wall."""
    x = 1
    while x < wide - 6:
        thick = min(wide - 1 - x, 8 + int(9 * chance(seed, x)))
        if wide - 1 - x - thick < 6:
            thick = wide - 1 - x
        high = 31 + int(10 * chance(seed, x, 2))
        line, shade, base, light = pick(SPINES, seed, x, 3)
        fill(d, x, 0, thick, high + deep - 3, line)
        fill(d, x + 1, high + 1, thick - 2, deep - 5, mixed(TAN, CREAM, 0.4))  # pages, seen from above
        for leaf in range(x + 3, x + thick - 2, 3):
            fill(d, leaf, high + 1, 1, deep - 5, CLAY)
        fill(d, x, high, thick, 1, light)
        fill(d, x, 0, thick - 1, high, base)
        fill(d, x, 0, 2, high, light)
        fill(d, x + thick - 3, 0, 2, high, shade)
        for y in (4, high - 6):
            fill(d, x, y, thick - 1, 2, pick((light, shade, AMBER), seed, x, y))
        if thick > 11:
            fill(d, x + thick // 2 - 2, 12, 3, high - 24, line)
        x += thick


def bricks(d, wide, deep, seed):
    """A castle of toy bricks, not quite finished."""
    size = TILE
    signs = (
        ".w. w.w www w.w w.w",
        "ww. w.w ww. w.w ww.",
        ".ww w.. w.. w.. .ww",
        "..w.. .www. wwwww .w.w.",
        "w.w www www .w.",
    )
    for column in range(wide // size):
        x = column * size
        floors = 2 if chance(seed, column) > 0.35 or column in (0, wide // size - 1) else 1
        for floor in range(floors):
            ramp = pick(BRICKS, seed, column, floor)
            y = 20 * floor
            d.box(x, y, size, 20, ramp, bevel=2, crease=False)
            frame(d, x + 5, y + 4, size - 10, 12, ramp[1])
            d.stamp(x + size / 2, y + 10, pick(signs, seed, column, floor, 7), w=ramp[3])
        top = 20 * floors
        fill(d, x, top, size, deep - 2, ramp[3])
        fill(d, x + 2, top + 2, size - 4, deep - 6, mixed(ramp[2], ramp[3], 0.55))
        if floors == 1:  # a roof for the gate
            ramp = pick(BRICKS, seed, column, 9)
            d.slab([(x + 2, top + 4), (x + size - 2, top + 4), (x + size / 2, top + 24)], ramp, bevel=2)
        fill(d, x, 0, 1, top + deep - 2, ramp[0])


def aquarium(d, wide, deep, seed):
    """The brightest thing in the room; something in there looks back."""
    fill(d, 0, 0, wide, FRONT + deep, NIGHT)
    for y in range(4, FRONT - 2):
        tone = mixed(mixed(ABYSS, TEAL, min(1, y / 24)), MINT, max(0, (y - 26) / 30))
        fill(d, 3, y, wide - 6, 1, tone)
    for x in range(3, wide - 3):
        fill(d, x, 4, 1, 3 + int(2.5 + 2 * sin(x / 9)), mixed(CLAY, ABYSS, 0.4))
    for k in range(wide // 16):
        x = 10 + 16 * k + 6 * chance(seed, k)
        high = 12 + 14 * chance(seed, k, 1)
        d.limb([(x, 6), (x + 3, 6 + high / 2), (x - 1, 6 + high)], 1.8, 0.7, GRASS, crease=False)
    for k in range(wide // 36):
        x, y = 24 + 38 * k, 16 + 12 * chance(seed, k, 2)
        ramp = (FLAME, BERRY, CRIMSON)[k % 3]
        d.slab([(x - 9, y - 4), (x - 4, y), (x - 9, y + 4)], ramp)
        d.ball(x, y, 6, 4, ramp)
        d.stamp(x + 3, y + 1, "wi", w=WHITE, i=INK)
    for x in range(14, wide - 20, 54):  # light on the glass
        d.line([(x, FRONT - 12), (x + 8, FRONT - 4)], FOAM)
        d.line([(x + 4, FRONT - 14), (x + 14, FRONT - 4)], mixed(MINT, FOAM, 0.5))
    fill(d, 0, 0, wide, 4, SLATE)
    fill(d, 0, 3, wide, 1, STONE)
    fill(d, 3, FRONT + 1, wide - 6, deep - 5, mixed(TEAL, MINT, 0.5))
    for k in range(wide // 12):  # ripples
        x, y = 6 + 12 * k, FRONT + 3 + (deep - 10) * chance(seed, k, 4)
        fill(d, x, y, 7, 1, FOAM)
    frame(d, 0, FRONT - 1, wide, deep, STONE, 2)
    frame(d, 0, 0, wide, FRONT, SLATE, 2)
    fill(d, 0, FRONT, wide, 1, FOG)


def machine(d, wide, deep, seed):
    """Nobody knows what it does. It has a dome, though."""
    fill(d, 0, 0, wide, FRONT, SLATE)
    for x in range(0, wide, 36):
        d.box(x, 4, 36, FRONT - 4, (INK, DUSK, SLATE, STONE), crease=False)
    for x in range(0, wide, 12):
        d.slab([(x, 0), (x + 6, 0), (x + 10, 4), (x + 4, 4)], GOLD, tone=2, crease=False)
    d.box(6, 12, 24, 18, (INK, ABYSS, ABYSS, TEAL), crease=False)  # a screen
    d.line([(8, 18), (13, 18), (15, 25), (18, 15), (20, 20), (28, 20)], MINT)
    for k in range(3):
        d.ball(46 + 11 * k, 26, 4, 4, BONE)
        d.line([(46 + 11 * k, 26), (44 + 11 * k + 4 * k, 29)], INK)
    for k in range(wide // 12 - 6):
        d.dot(44 + 8 * k, 14, (RED, AMBER, MINT, SKY)[k % 4])
    for y in range(10, 32, 4):
        fill(d, wide - 30, y, 22, 2, INK)
    fill(d, 0, FRONT, wide, deep - 1, mixed(SLATE, STONE, 0.35))
    frame(d, 0, FRONT, wide, deep - 1, STONE, 3)
    frame(d, 3, FRONT + 3, wide - 6, deep - 7, DUSK)
    for x in (8, wide - 9):
        for y in (FRONT + 8, FRONT + deep - 10):
            d.ball(x, y, 2, 2, TIN)
    if deep < 80:
        return
    middle = wide * 0.36, FRONT + 22
    d.limb(
        [(wide * 0.7, FRONT + 20), (wide * 0.86, FRONT + 26), (wide * 0.84, FRONT + 52), (wide * 0.5, FRONT + 56)],
        5,
        5,
        STEEL,
    )
    d.limb([(wide * 0.7, FRONT + 12), (wide * 0.7, FRONT + 30)], 8, 8, STEEL)
    d.ball(middle[0], middle[1] - 6, 31, 13, STEEL)
    d.ball(middle[0], middle[1] + 12, 26, 26, (PLUM, PLUM, VIOLET, PINK))
    d.ball(middle[0], middle[1] + 2, 22, 14, (PLUM, VIOLET, PINK, PINK), tone=2, crease=False)
    d.ball(middle[0] - 11, middle[1] + 25, 5, 4, BERRY, tone=3, turn=35, crease=False)


def toy_box(d, wide, deep, seed):
    """Cardboard, and full of those who were loved before."""
    board = (BARK, CLAY, mixed(TAN, CLAY, 0.35), TAN)
    fill(d, 0, 0, wide, FRONT + deep - 8, BARK)
    fill(d, 6, FRONT + 2, wide - 12, deep - 20, INK)
    with d.moved(0, FRONT):
        d.ball(34, 46, 17, 15, HIDE)  # a bear
        for x in (22, 47):
            d.ball(x, 60, 6, 6, HIDE)
        d.ball(36, 40, 8, 6, (CLAY, TAN, CREAM, WHITE))
        d.stamp(36, 43, "iii .i.", i=INK)
        for x in (29, 43):
            d.stamp(x, 49, "ii ii", i=INK)
        d.ball(104, 50, 17, 17, CRIMSON)  # a ball
        d.limb([(90, 56), (104, 60), (118, 52)], 2.4, 2.4, BONE, tone=3, crease=False, inside=True)
        d.ball(74, 28, 15, 14, JELLY)
        d.stamp(78, 31, "wi.wi wi.wi", w=WHITE, i=INK)
        d.ball(112, 20, 14, 11, WATER)
        d.slab([(14, 6), (44, 10), (40, 30), (12, 26)], GOLD, bevel=2)
        d.ball(28, 18, 5, 5, GOLD, tone=1)
    d.box(0, 0, wide, FRONT, board, bevel=2, crease=False)
    fill(d, wide // 2 - 7, 0, 14, FRONT, mixed(CREAM, TAN, 0.5))
    d.ball(30, 26, 10, 4, SHADOW, tone=1)
    d.stamp(wide - 36, 20, "ppp.ppp.p.p.ppp .p..p.p.p.p.p.. .p..p.p..p..ppp .p..p.p..p....p .p..ppp..p..ppp", p=BRICK)
    d.slab([(0, FRONT), (wide, FRONT), (wide - 7, FRONT + 6), (7, FRONT + 6)], board, tone=3)
    for x, lean in ((0, 1), (wide, -1)):
        d.slab(
            [(x, FRONT), (x + 7 * lean, FRONT + 6), (x + 7 * lean, FRONT + deep - 18), (x, FRONT + deep - 8)],
            board,
            tone=1,
        )
    fill(d, 0, FRONT, wide, 1, CREAM)


def lava_lamp(d, step):
    d.slab([(-7, 0), (7, 0), (5, 9), (-5, 9)], STEEL)
    d.slab([(-5, 9), (5, 9), (6, 20), (3, 36), (-3, 36), (-6, 20)], (PLUM, PLUM, VIOLET, PINK))
    for k, size in enumerate((3.4, 2.6, 2.2)):
        rise = (step + k / 3) % 1
        d.ball(
            1.2 * sin(2 * pi * (rise + k / 3)), 11 + 22 * rise, size * (1 - 0.3 * rise), size, (PINK, PINK, PINK, CREAM)
        )
    d.slab([(-4, 35), (4, 35), (2.5, 40), (-2.5, 40)], STEEL)


def engine(d, step):
    """Still under steam. Nobody has wound it up."""
    shake = 1 if step % 0.25 < 0.125 else 0
    for k in range(4):  # smoke
        rise = (step + k / 4) % 1
        grey = faint(mixed(FOG, MIST, rise), 0.75 * (1 - rise))
        d.ball(-19 + 9 * rise + 2 * sin(9 * rise), 40 + 30 * rise, 2.5 + 5 * rise, 2 + 4.5 * rise, (grey,) * 4)
    with d.moved(0, shake):
        d.box(-32, 7, 64, 6, CRIMSON)
        d.ball(-20, 20, 10, 9.5, GRASS)
        d.limb([(-18, 20), (8, 20)], 9.5, 9.5, GRASS, crease=False)
        d.ball(-29, 19, 3, 3, FLAME)
        for x in (-12, 0):
            d.limb([(x, 11), (x, 29)], 0.9, 0.9, GOLD, tone=2, crease=False, inside=True)
        d.slab([(-22, 28), (-16, 28), (-14, 38), (-24, 38)], SHADOW)
        d.ball(-4, 30, 4, 3.4, GOLD)
        d.box(6, 10, 24, 26, CRIMSON, bevel=2)
        d.box(11, 20, 13, 10, WATER, tone=3)
        d.box(3, 35, 30, 4, SHADOW)
    for k, x in enumerate((-22, -6, 18)):
        size = 6 + 2 * (k == 2)
        d.ball(x, size - 1, size, size, IRON)
        d.ball(x, size - 1, size - 3, size - 3, GOLD)


# What lies on the floor


def star(size, colour):
    def paint(d):
        far = [(size, 0.45 * size)[k % 2] for k in range(10)]
        d.slab(
            [(r * cos(pi * k / 5 + pi / 2), r * sin(pi * k / 5 + pi / 2)) for k, r in enumerate(far)],
            (colour,) * 4,
            crease=False,
        )

    return paint


def rug(d):
    """Where every run begins."""
    for k in range(72):
        angle = 2 * pi * k / 72
        d.line([(136 * cos(angle), 95 * sin(angle)), (144 * cos(angle), 101 * sin(angle))], CREAM)
    rings = ((138, VIOLET), (128, PINK), (122, VIOLET), (104, PLUM), (74, VIOLET), (68, PINK), (62, PLUM))
    for radius, colour in rings:
        oval(d, 0, 0, radius, 0.7 * radius, colour)
    for k in range(12):
        angle = 2 * pi * k / 12
        oval(d, 89 * cos(angle), 62 * sin(angle), 8, 6, (PINK, AMBER)[k % 2])
    with d.moved(high=0.7):
        star(50, AMBER)(d)


def track(d, rx=TRACK[0], ry=TRACK[1]):
    """A toy train has run here in circles."""
    for k in range(108):
        angle = 2 * pi * k / 108
        x, y = rx * cos(angle), ry * sin(angle)
        d.limb([(x - 7 * cos(angle), y - 7 * sin(angle)), (x + 7 * cos(angle), y + 7 * sin(angle))], 2, 2, WOOD, tone=2)
    for away in (-4, 4):
        points = [((rx + away) * cos(2 * pi * k / 240), (ry + away) * sin(2 * pi * k / 240)) for k in range(241)]
        d.line([(x, y - 1) for x, y in points], DUSK)
        d.line(points, MIST)


def town(d):
    """A carpet with streets, for cars that are as big as a zombie."""
    fill(d, -150, -105, 300, 210, MOSS)
    frame(d, -150, -105, 300, 210, CREAM, 4)
    for x, y, wide, high in ((-146, -14, 292, 28), (-70, -101, 28, 202), (52, -101, 28, 202)):
        fill(d, x, y, wide, high, STONE)
    for k in range(15):
        fill(d, -140 + 20 * k, -1, 10, 2, MIST)
    for x in (-57, 65):
        for k in range(10):
            fill(d, x, -96 + 20 * k, 2, 10, MIST)
    for x, y, ramp in ((-112, 56, CRIMSON), (-6, 60, WATER), (112, 58, GOLD), (-110, -60, GOLD), (110, -62, CRIMSON)):
        d.box(x - 18, y - 16, 36, 26, HIDE)
        d.slab([(x - 23, y + 8), (x + 23, y + 8), (x, y + 28)], ramp, bevel=2)
        d.box(x - 4, y - 16, 8, 13, WOOD)
    oval(d, -4, -58, 38, 24, BLUE)
    oval(d, -8, -54, 24, 12, SKY)


def chessboard(d):
    fill(d, -92, -72, 184, 144, BARK)
    for row in range(8):
        for column in range(8):
            fill(d, -84 + 21 * column, -64 + 16 * row, 21, 16, CREAM if (row + column) % 2 else CLAY)


def blueprint(d):
    """Of something with many legs."""
    d.slab([(-64, -44), (64, -44), (64, 44), (-64, 44)], (BLUE,) * 4)
    for x in range(-56, 64, 16):
        d.line([(x, -42), (x, 42)], mixed(BLUE, SKY, 0.35))
    for y in range(-36, 44, 16):
        d.line([(-62, y), (62, y)], mixed(BLUE, SKY, 0.35))
    d.line([(22 * cos(k / 4), 16 * sin(k / 4)) for k in range(26)], WHITE)
    for k in range(4):
        for side in (-1, 1):
            d.line([(side * 18, 6 - 5 * k), (side * 34, 16 - 10 * k), (side * 44, 4 - 12 * k)], WHITE)
    d.line([(-54, 34), (-24, 34)], WHITE)
    d.line([(-54, 29), (-34, 29)], WHITE)


def hopscotch(d):
    """Drawn by somebody who could count to eight."""
    for k, columns in enumerate(((0,), (0,), (-1, 1), (0,), (-1, 1), (0,))):
        for column in columns:
            x, y = 17 * column, 30 * k - 75
            d.line([(x - 16, y - 14), (x + 16, y - 13), (x + 15, y + 14), (x - 16, y + 13), (x - 16, y - 14)], WHITE)
    for k, sign in enumerate(("w w w w w", "ww .w ww w. ww", "ww .w ww .w ww", "w.w w.w www ..w ..w")):
        d.stamp((0, 0, -17, 17)[k], (-75, -45, -15, -15)[k], sign, w=WHITE)


def family(d):
    """Chalk: a big one, a small one, and the sun."""
    for x, size in ((-22, 13), (8, 8)):
        d.line([(x + size * cos(k / 3), size * 0.9 * sin(k / 3)) for k in range(20)], WHITE)
        for side in (-0.4, 0.4):
            d.line([(x + size * side, 2), (x + size * side, 4)], WHITE)
        d.line([(x - size * 0.4, -size * 0.3), (x, -size * 0.5), (x + size * 0.4, -size * 0.3)], WHITE)
        d.line([(x, size * 0.9), (x + 2, size * 1.4)], WHITE)
    for k in range(12):
        angle = pi * k / 6
        d.line([(38 + 11 * cos(angle), 26 + 11 * sin(angle)), (38 + 16 * cos(angle), 26 + 16 * sin(angle))], AMBER)
    d.line([(38 + 7 * cos(k / 2), 26 + 7 * sin(k / 2)) for k in range(14)], AMBER)


SMALL = (
    marbles,
    domino,
    cube(CRIMSON),
    cube(WATER),
    cube(GOLD),
    crayon(BERRY),
    crayon(WATER),
    button(FLAME),
    button(JELLY),
)


def floor(ground, at):
    """`at` gives the middle of a cell of the plan."""
    for row, y in enumerate(range(0, ground.height, 36)):  # boards, wider than a tomato is high
        x = -int(300 * chance(row, 1))
        while x < ground.width:
            long = 220 + int(200 * chance(row, x))
            board = mixed(BOARD, pick((SLATE, CLAY, FOG, STONE), row, x), 0.18 * chance(row, x, 2))
            ground.fill(x, y, long, 36, board)
            for k in range(5):
                left = x + 10 + int((long - 90) * chance(row, x, k, 3))
                ground.fill(left, y + 5 + 6 * k, 30 + int(50 * chance(row, x, k)), 1, mixed(board, DUSK, 0.16))
            ground.fill(x, y + 35, long, 1, mixed(board, MIST, 0.18))
            ground.fill(x, y, long, 1, mixed(board, INK, 0.6))
            ground.fill(x + long - 1, y, 1, 36, mixed(board, INK, 0.6))
            for nail in (8, 27):
                ground.fill(x + 4, y + nail, 2, 2, mixed(board, INK, 0.4))
            x += long

    start = at(11, 8)
    ground.lay(track, *start, 0.8)
    ground.lay(rug, *start, 0.62)
    ground.lay(town, *at(3.5, 9.8), 0.6)
    ground.lay(chessboard, *at(17, 10.6), 0.55)
    for thing, column, row, turn, strength in (
        (blueprint, 7.2, 4.3, -12, 0.7),
        (pencil, 8.9, 4.9, 24, 0.85),
        (hopscotch, 11, 3.2, 80, 0.5),
        (family, 14.2, 8.2, 6, 0.5),
        (family, 5.5, 13, -10, 0.5),
        (blueprint, 15, 4.6, 14, 0.7),
        (pencil, 11.6, 12.6, -16, 0.85),
        (hopscotch, 17.5, 13.7, 100, 0.5),
    ):
        ground.lay(turned(thing, turn), *at(column, row), strength)


WINDOWS = (0.22, 0.5, 0.78)  # in the wall behind, by parts of its width


def window(d, sky):
    fill(d, -64, -4, 128, 100, CREAM)
    sky(d)
    fill(d, -3, 4, 6, 90, CREAM)
    fill(d, -57, 42, 114, 5, CREAM)
    fill(d, -70, -8, 140, 7, WHITE)


def night_sky(d):
    fill(d, -57, 4, 114, 90, BLUE)
    fill(d, -57, 4, 114, 30, mixed(BLUE, SKY, 0.4))
    d.ball(26, 54, 15, 15, SNOW)
    for k in range(9):
        d.dot(-52 + 104 * chance(k), 10 + 76 * chance(k, 1), WHITE)


def morning_sky(d):
    fill(d, -57, 4, 114, 90, mixed(SKY, WHITE, 0.2))
    for x, y, r in ((-30, 62, 12), (-16, 66, 15), (0, 61, 11), (30, 30, 9), (41, 32, 12)):
        d.ball(x, y, r, 0.7 * r, SNOW, tone=2, crease=False)


def wallpaper(ground, bottom, high):
    paper = mixed(VIOLET, STONE, 0.6)
    ground.fill(0, bottom, ground.width, high, paper)
    for x in range(0, ground.width, 48):
        ground.fill(x, bottom, 24, high, mixed(paper, SLATE, 0.3))
        for y in range(bottom + 44, bottom + high, 30):
            ground.lay(star(5, AMBER), x + 12, y, 0.6)


def back(ground, bottom, high, sky=night_sky):
    """Windows that the moon looks through, or the sun."""
    wallpaper(ground, bottom, high)
    for x in WINDOWS:
        ground.lay(lambda d: window(d, sky), ground.width * x, bottom + 38)
    ground.fill(0, bottom, ground.width, 24, FOG)
    ground.fill(0, bottom + 22, ground.width, 2, WHITE)
    ground.fill(0, bottom + 7, ground.width, 2, STONE)
    ground.fill(0, bottom, ground.width, 1, INK)


def morning(ground, bottom, high):
    back(ground, bottom, high, morning_sky)


def lights(ground, at):
    for x in WINDOWS:
        ground.lamp(ground.width * x, at(0, 0)[1] + 120, 130, BLUE, 0.7)
        ground.window(ground.width * x - 130, at(0, 0)[1] - 90, mixed(BLUE, SKY, 0.5), slant=0.9)
    ground.window(*at(8.6, 8.6), mixed(BLUE, SKY, 0.5))
    ground.window(*at(1.4, 6), mixed(BLUE, SKY, 0.5))


def bubbles(d, step):
    """In the aquarium."""
    for k, x in enumerate((31, 68, 118)):
        for j in range(3):
            rise = (step + j / 3 + k * 0.37) % 1
            size = 1 + (j + k) % 2
            d.ball(x + 2 * sin(7 * rise + k), 7 + 29 * rise, size, size, WATER, tone=3, crease=False)


def blinking(d, step):
    """The machine thinks."""
    for k, colour in enumerate((RED, AMBER, MINT, SKY, PINK)):
        if (8 * step + 3 * k) % 8 < 3:
            fill(d, 43 + 8 * k, 13, 3, 3, colour)
    d.line([(9 + 20 * step, 14), (9 + 20 * step, 27)], FOAM)


ROOM = Room(
    plan=PLAN,
    floor=floor,
    lights=lights,
    back=back,
    night=(104, 96, 150),
    dim=NIGHT,
    edge=(INK, NIGHT, DUSK, SLATE),
    furniture={
        "B": (books, None),
        "T": (bricks, None),
        "A": (aquarium, "bubbles"),
        "M": (machine, "blinking"),
        "C": (toy_box, None),
    },
    glows={"A": TEAL, "M": VIOLET},
    lamp="lava-lamp",
    glow=mixed(PINK, AMBER, 0.25),
    small=SMALL,
    standing=(("engine", 9.5, 10, 60, 30),),
    clips={"lava-lamp": lava_lamp, "engine": engine, "bubbles": bubbles, "blinking": blinking},
)
