"""The second map: a greenhouse that nobody has watered by day for years. Green, under a glass roof and a cold moon."""

import beyond
from scenery import *
from tilemap import Room

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
..x.........x........x.
....HHH.......HHHH.....
..l.........l.......GG.
.x....s..........?..GG.
....PP......HHH........
.........K..........l.x
.....HH......PP........
x..........o.....s.....
...l....l........K.....
....GG.......HHH.....x.
....GG....K......l.....
....?...............PP.
.x.....PP....GG........
..l.......s..GG..HHH...
...x...........x....l..
"""

SOIL = mixed(MOSS, PINE, 0.35)
LEAVES = (PINE, ABYSS, MOSS, LEAF)


def planks(d, wide, high, seed):
    """The front of a wooden box."""
    for y in range(0, high, 9):
        ramp = pick(((BARK, BARK, CLAY, TAN), (BARK, BARK, mixed(CLAY, BARK, 0.3), CLAY)), seed, y)
        fill(d, 0, y, wide, 9, ramp[2])
        fill(d, 0, y, wide, 1, ramp[0])
        fill(d, 0, y + 8, wide, 1, ramp[3])
        for k in range(wide // 30):
            fill(d, int(wide * chance(seed, y, k)) % (wide - 10), y + 4, 9, 1, ramp[1])
    for x in (0, wide - 6):
        d.box(x, 0, 6, high, HIDE, crease=False)


def planter(d, wide, deep, seed):
    """Something in there has learnt to look after itself."""
    planks(d, wide, 27, seed)
    bushes = wide // 9
    for row in range(3 + deep // 24):
        for k in range(bushes):
            x = 7 + (wide - 14) * (k + 0.5 * (row % 2)) / bushes
            y = FRONT + deep - 13 - row * (deep - 2) / (2 + deep // 24) - 5 * chance(seed, k, row)
            size = 6.5 + 3 * chance(seed, k, row, 1)
            d.ball(x, y, size, size * 0.85, LEAVES if chance(seed, k, row, 2) > 0.3 else GRASS)
    for k in range(wide // 22):
        x, y = 10 + (wide - 20) * chance(seed, k, 5), 30 + (deep + 2) * chance(seed, k, 6)
        d.stamp(x, y, ".pp. pppp pyyp .pp.", p=pick((PINK, CORAL, SKY), seed, k), y=LEMON)
    for k in range(wide // 40):  # and hangs over the edge
        x = 14 + (wide - 28) * chance(seed, k, 8)
        d.limb([(x, 30), (x + 3, 20), (x - 1, 11)], 2.2, 1.1, GRASS)


def pots(d, wide, deep, seed):
    """Three of a kind, none of them alike."""
    each = wide / 3
    for k in range(3):
        x, kind = each * (k + 0.5), (seed + k) % 3
        if kind == 0:  # a cactus
            d.limb([(x - 9, 38), (x - 12, 42), (x - 12, 47)], 3, 2.6, GRASS)
            d.limb([(x + 9, 36), (x + 13, 39), (x + 13, 44)], 3, 2.6, GRASS)
            d.ball(x, 38, 9, 16, GRASS)
            for i in range(9):
                d.dot(x - 5 + 5 * (i % 3), 30 + 7 * (i // 3), FOAM)
            d.ball(x + 1, 53, 4, 3, BERRY)
        elif kind == 1:  # a fern
            for turn in range(-4, 5):
                d.limb(
                    [(x, 28), (x + 3 * turn, 46 - abs(turn)), (x + 5 * turn, 40 - 3 * abs(turn))],
                    2,
                    1,
                    LEAVES if turn % 2 else GRASS,
                )
        else:  # a flower that looks round
            d.limb([(x, 24), (x - 2, 40)], 1.6, 1.4, GRASS)
            for i in range(8):
                d.ball(x - 2 + 8 * cos(pi * i / 4), 44 + 7 * sin(pi * i / 4), 4, 4, FLAME)
            d.ball(x - 2, 44, 6, 5.6, WOOD)
            d.stamp(x - 1, 45, "wi.wi wi.wi", w=WHITE, i=INK)
        d.ball(x, 27, 18, 4, WOOD)
        d.slab(
            [(x - 13, 0), (x + 13, 0), (x + 17, 22), (x - 17, 22)], (WINE, CLAY, mixed(CLAY, ORANGE, 0.4), TAN), bevel=3
        )
        d.slab(
            [(x - 20, 19), (x + 20, 19), (x + 20, 27), (x - 20, 27)],
            (WINE, CLAY, mixed(CLAY, ORANGE, 0.4), TAN),
            bevel=2,
        )


def pumpkin(d, wide, deep, seed):
    """Grown for a prize, too big for the door."""
    ramp = (BARK, BRICK, ORANGE, AMBER)
    middle = wide / 2
    for away, size in ((-22, 12), (22, 12), (-12, 16), (12, 16), (0, 14)):
        d.ball(middle + away, 23, size, 23 - abs(away) * 0.15, ramp)
    d.limb([(middle, 42), (middle + 2, 49), (middle + 9, 53)], 4, 2.4, GRASS)
    d.limb([(middle + 3, 45), (middle - 14, 47), (middle - 24, 40)], 1, 0.7, GRASS)
    d.ball(middle - 25, 40, 8, 5, GRASS, turn=20)


def glass_bell(d, wide, deep, seed):
    """Under it something grows that shines."""
    middle = wide / 2
    d.ball(middle, 21, middle - 2, 21, WOOD)
    d.ball(middle, 27, middle - 6, 18, HIDE, tone=2, crease=False)
    d.ball(middle, 28, middle - 14, 14, (PINE, PINE, MOSS, MOSS))
    glass = Drawing()
    glass.limb([(middle, 54), (middle, 76)], middle - 16, middle - 20, (PINE, ABYSS, mixed(ABYSS, TEAL, 0.45), TEAL))
    glass.ball(middle, 28, middle - 16, 14, (PINE, MOSS, MOSS, LEAF), tone=1, crease=False)
    d.add(glass)
    for x, high, size in ((-30, 26, 12), (28, 36, 14), (0, 54, 20), (-12, 16, 8), (14, 14, 7)):
        d.limb([(middle + x, 26), (middle + x + 2, 26 + high)], 3.6, 2.8, BONE)
        d.ball(middle + x + 2, 26 + high, size, size * 0.8, (ABYSS, LEAF, LIME, LEMON), above=-0.1)
    d.limb([(middle - 46, 60), (middle - 42, 84), (middle - 26, 106)], 2.2, 1, SNOW, tone=2, crease=False)
    d.limb([(middle + 49, 46), (middle + 48, 66)], 1.2, 1, SNOW, tone=1, crease=False)
    d.ball(middle, 124, 7, 5, HIDE)


def lantern(d, step):
    """Glow-worms in a jar."""
    d.limb([(0, 0), (0, 12)], 1.6, 1.6, WOOD)
    d.box(-6, 11, 12, 3, WOOD)
    d.ball(0, 21, 7.4, 8, (PINE, MOSS, LEAF, LIME))
    d.limb([(-4, 24), (-3, 27)], 0.8, 0.8, SNOW, tone=2, crease=False)
    for k in range(4):
        angle = 2 * pi * (step + k / 4)
        d.stamp(4.4 * cos(angle + k), 20 + 5 * sin(2 * angle + k), "ll ll" if k % 2 else "l", l=LEMON if k else WHITE)
    d.box(-5, 28, 10, 3, TIN)


def spores(d, step):
    """Rise under the glass."""
    for k in range(9):
        rise = (step + k / 9) % 1
        x = 72 + 46 * cos(2.4 * k) * (0.5 + 0.5 * chance(k)) + 3 * sin(2 * pi * rise)
        d.dot(x, 34 + 56 * rise, LEMON if k % 3 else WHITE)


def gnome(d, step):
    """Has been fishing since the house was built."""
    bob = sin(2 * pi * step)
    d.limb([(10, 16), (30, 31 + bob), (38, 30 + bob)], 1, 0.7, HIDE)
    d.line([(38, 30 + bob), (39, 8 + bob)], MIST)
    d.ball(39, 6 + bob, 2.2, 2.2, CRIMSON)
    for x in (-5, 5):
        d.ball(x, 3, 5, 3, WOOD)
    d.ball(0, 12, 10, 10, DENIM)
    d.limb([(-8, 10), (8, 9)], 1.4, 1.4, WOOD, inside=True)
    d.limb([(3, 15), (10, 15)], 2.8, 2.4, DENIM)
    d.slab([(-9, 26), (10, 26), (4, 12), (0, 9), (-5, 13)], BONE, bevel=2)
    d.ball(1, 27, 8, 6, HIDE)
    d.ball(5, 25, 3, 2.6, (WINE, CLAY, CORAL, CREAM))
    d.stamp(3, 29, "i..i", i=INK) if step % 1 > 0.08 else None
    d.limb([(0, 33), (-2, 40), (-8, 46 + 0.5 * bob)], 8, 1, CRIMSON)


# What lies on the floor


def stone(d, x, y, rx, ry, seed):
    ramp = pick(((PINE, SLATE, STONE, FOG), (PINE, SLATE, mixed(STONE, MOSS, 0.3), STONE)), seed)
    d.slab(
        [
            (x + rx * cos(k * pi / 4 + 0.3) * (0.85 + 0.2 * chance(seed, k)), y + ry * sin(k * pi / 4 + 0.3))
            for k in range(8)
        ],
        ramp,
        bevel=2,
    )


def round_place(d):
    for radius, count in ((112, 22), (78, 15), (44, 9)):
        for k in range(count):
            angle = 2 * pi * (k + 0.5 * (radius == 78)) / count
            stone(d, radius * cos(angle), 0.72 * radius * sin(angle), 16, 11.5, radius + k)
    oval(d, 0, 0, 26, 19, FOG)
    oval(d, 0, 0, 21, 15, STONE)
    d.limb([(0, -9), (0, 9)], 1.4, 1.4, BONE, tone=1)  # a sundial, at night
    d.limb([(-14, 0), (14, 0)], 1.4, 1.4, BONE, tone=1)


def path(points):
    def paint(d):
        walked = curve(points, 12)
        far = 0
        for k, ((x0, y0), (x1, y1)) in enumerate(zip(walked, walked[1:])):
            far += ((x1 - x0) ** 2 + (y1 - y0) ** 2) ** 0.5
            if far > 31:
                far = 0
                stone(d, x1 + 7 * (k % 2), y1 + 9 * (k % 2) - 4, 17, 12, k)

    return paint


def pond(d):
    oval(d, 0, 0, 118, 74, STONE)
    oval(d, 0, 1, 110, 68, ABYSS)
    oval(d, 0, -3, 102, 60, BLUE)
    oval(d, -14, -6, 74, 40, mixed(BLUE, TEAL, 0.5))
    for x, y, size in ((-60, 14, 17), (-34, 30, 12), (44, -26, 19), (66, -4, 12), (20, 28, 10)):
        d.ball(x, y, size, size * 0.68, GRASS)
        d.slab([(x, y), (x + size, y + size * 0.4), (x + size, y - size * 0.1)], (BLUE,) * 4, crease=False)
    d.stamp(46, -22, "..p.. .ppp. ppypp .ppp.", p=PINK, y=LEMON)


def trowel(d):
    d.limb([(-76, 0), (-36, 0)], 7, 6, CRIMSON)
    d.limb([(-36, 0), (-10, 0)], 2.6, 2.6, TIN)
    d.slab([(-12, -17), (30, -17), (62, 0), (30, 17), (-12, 17)], TIN, bevel=3)
    d.limb([(-6, 0), (50, 0)], 1.4, 0.8, TIN, tone=1)


def seeds(d):
    """A packet that somebody opened with his teeth."""
    d.slab([(-20, -28), (20, -28), (20, 28), (-20, 26)], HIDE, bevel=2)
    d.box(-15, -22, 30, 32, GRASS, crease=False)
    d.ball(0, -7, 9, 8, CRIMSON)
    d.stamp(0, 1, "l.l.l .lll.", l=LIME)
    d.limb([(-14, 18), (14, 18)], 1.5, 1.5, CRIMSON, tone=2, crease=False)
    for k in range(9):
        d.ball(28 + 11 * chance(k), -20 + 44 * chance(k, 1), 2, 1.4, HIDE)


def flowers(d):
    for x, y, colour in ((-9, 3, VIOLET), (0, -5, CORAL), (8, 4, VIOLET), (3, 8, CREAM)):
        d.stamp(x, y, ".c. cbc .c. .g.", c=colour, b=AMBER, g=LEAF)


def leaf(ramp):
    def paint(d):
        d.slab([(-12, 0), (-4, 6), (6, 5), (13, 0), (6, -5), (-4, -6)], ramp, bevel=1)
        d.line([(-15, 0), (11, 0)], ramp[1])

    return paint


def mushrooms(d):
    for x, y, size in ((-7, 2, 4), (2, -4, 5.4), (9, 4, 3.4)):
        d.limb([(x, y - 4), (x, y)], 1.6, 1.4, BONE)
        d.ball(x, y, size, size * 0.7, CRIMSON, above=-0.2)
        d.dot(x - 1, y + 1, WHITE)


def grass(ground, x, y, colour):
    for k, high in enumerate((5, 9, 7, 4)):
        ground.fill(x + 2 * k, y, 1, high, colour)


def floor(ground, at):
    ground.fill(0, 0, ground.width, ground.height, SOIL)
    for k in range(90):  # big soft patches of moss and of bare earth
        size = 40 + 70 * chance(k, 3)
        patch = Drawing()
        disc(
            patch, size, pick((mixed(SOIL, LEAF, 0.28), mixed(SOIL, CLAY, 0.24), mixed(SOIL, PINE, 0.3)), k), ragged=0.3
        )
        ground.lay(patch, ground.width * chance(k, 1), ground.height * chance(k, 2), 0.8)
    for k in range(900):
        place = int(ground.width * chance(k, 4)), int(ground.height * chance(k, 5))
        grass(ground, *place, mixed(SOIL, (LEAF, LIME, PINE)[k % 3], 0.34))
    start = at(11, 7)
    for points in (
        [(-790, 40), (-520, -50), (-300, 40), (-130, 0)],
        [(130, 0), (330, -60), (560, 10), (830, -40)],
        [(0, -90), (70, -240), (-30, -420), (40, -600)],
        [(0, 90), (-80, 240), (30, 400), (-20, 560)],
    ):
        ground.lay(path(points), *start, 0.72)
    ground.lay(round_place, *start, 0.78)
    ground.lay(pond, *at(17, 5.2), 0.75)
    hose = [(-210, 120), (-150, 30), (-40, 70), (20, 10), (-40, -40), (-90, 0), (-20, 60), (110, 40), (170, -50)]
    ground.lay(cable(hose, (PINE, MOSS, LEAF, LIME)), *at(7, 10.4), 0.7)
    for thing, column, row, turn in (
        (trowel, 14.4, 7.9, 24),
        (seeds, 7.8, 6.3, -16),
        (seeds, 16.5, 11.4, 30),
        (trowel, 10, 2.4, 160),
        (trowel, 2.6, 5.8, 70),
    ):
        ground.lay(turned(thing, turn), *at(column, row), 0.8)


def back(ground, bottom, high):
    """Panes, and what grows against them from outside."""
    ground.fill(0, bottom, ground.width, high, mixed(BLUE, TEAL, 0.5))
    for k in range(ground.width // 26):
        plant = Drawing()
        for turn in range(-3, 4):
            plant.limb(
                [(0, 0), (5 * turn, 40 + 20 * chance(k, 7)), (11 * turn, 34 + 20 * chance(k, 7) - 4 * abs(turn))],
                3,
                1.5,
                (PINE,) * 4,
            )
        ground.lay(plant, 26 * k + 12 * chance(k), bottom + 14, 0.8)
    for x in range(0, ground.width, 72):
        ground.fill(x, bottom, 5, high, FOG)
        ground.fill(x, bottom, 2, high, WHITE)
    ground.fill(0, bottom + 76, ground.width, 4, FOG)
    for x in range(0, ground.width, 24):
        for row in range(2):
            ground.lay(
                lambda d: d.box(0, 0, 24, 11, (PINE, CLAY, TAN, CREAM), crease=False), x - 12 * row, bottom + 11 * row
            )
    ground.fill(0, bottom + 22, ground.width, 4, MIST)
    ground.fill(0, bottom, ground.width, 1, INK)


def lights(ground, at):
    for column, row in ((1, 4.6), (8.6, 8.4), (14.6, 3), (17, 12), (4.4, 13.6)):  # the roof is of glass
        ground.window(*at(column, row), mixed(TEAL, SKY, 0.45), panes=(3, 3), size=(62, 44), slant=-0.45, strength=0.34)


ROOM = Room(
    plan=PLAN,
    floor=floor,
    lights=lights,
    back=back,
    beyond=beyond.HEDGE,
    night=(104, 134, 140),
    dim=PINE,
    edge=(INK, BARK, mixed(BARK, CLAY, 0.5), CLAY),
    furniture={"H": (planter, None), "P": (pots, None), "K": (pumpkin, None), "G": (glass_bell, "spores")},
    glows={"G": MOSS},
    round="KG",
    lamp="lantern",
    glow=mixed(LEAF, AMBER, 0.45),
    small=(flowers, flowers, mushrooms, leaf(GRASS), leaf(EMBER), leaf(GOLD), flowers),
    water=((17, 5.2, 104, 62),),
    standing=(("gnome", 15.6, 5.7, 22, 12),),
    clips={"gnome": gnome, "lantern": lantern, "spores": spores},
)
