"""The third map: under the house, where somebody has tried out what is in the old books. Brown and red, by torches."""

from scenery import *
from tilemap import Room

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x.........x..........x
..WW.............WW...
..WW.l..SSSS...l.WW...
.............K.s......
.....W..?........W....
.....W...........W....
..l......BB......W..x.
x.............S.......
....l......o......l...
..S......s............
.....W..BB....l..W....
.....W.......SS..W....
..?..W..K.........?...
.......l.....BBB.l....
..WW..SSS........WW...
..WW.........K...WW.x.
..x........x..........
"""

FLAGS = mixed(CLAY, STONE, 0.42)


def wall(d, wide, deep, seed):
    """What is left of a cellar below this one."""
    fill(d, 0, 0, wide, FRONT + deep, DUSK)
    for row, y in enumerate(range(0, FRONT, 10)):
        for x in range(-12 * (row % 2), wide, 24):
            left, right = max(0, x), min(wide, x + 24)
            light = chance(seed, row, x)
            ramp = (
                INK,
                SLATE,
                mixed(STONE, CLAY, 0.45) if light > 0.4 else mixed(SLATE, CLAY, 0.4),
                mixed(FOG, TAN, 0.4),
            )
            if right - left > 2:
                d.box(left, y, right - left, 10, ramp, crease=False)
                fill(d, left, y, right - left, 1, INK)
    top = mixed(DUSK, CLAY, 0.35)
    for row, y in enumerate(range(FRONT, FRONT + deep, 18)):
        for x in range(-18 * (row % 2), wide, 36):
            left, right, high = max(0, x), min(wide, x + 36), min(18, FRONT + deep - y)
            if right - left > 2:
                fill(
                    d,
                    left,
                    y,
                    right - left,
                    high,
                    mixed(top, (INK, STONE)[chance(seed, row, x, 2) > 0.6], 0.3 * chance(seed, row, x)),
                )
                fill(d, left, y, right - left, 1, NIGHT)
                fill(d, left, y, 1, high, NIGHT)
    frame(d, 1, FRONT, wide - 2, deep - 1, mixed(STONE, TAN, 0.3), 2)
    frame(d, 0, 0, wide, FRONT + deep, INK)
    for k in range(1 + wide * deep // 9000):  # candles, and who has watched them
        x, y = 16 + (wide - 32) * chance(seed, k, 5), FRONT + 4 + (deep - 26) * chance(seed, k, 6) * (deep > 30)
        if k % 2 == 0:
            d.limb([(x, y), (x, y + 7)], 3, 2.6, HIDE)
            d.stamp(x, y + 12, ".l. lwl lll .a.", l=AMBER, w=WHITE, a=ORANGE)
        else:
            skull(d, x, y + 6)


def skull(d, x, y):
    d.ball(x, y, 7, 6, BONE)
    d.box(x - 4, y - 8, 8, 4, BONE, crease=False)
    d.stamp(x, y - 1, "ii.ii ii.ii ..... i.i.i", i=INK)


def barrels(d, wide, deep, seed):
    """Of something older than the house."""
    count = wide // 36
    each = wide / count
    for k in range(count):
        x = each * (k + 0.5)
        d.slab(
            [
                (x - 14, 0),
                (x + 14, 0),
                (x + 17, 12),
                (x + 17, 28),
                (x + 14, 40),
                (x - 14, 40),
                (x - 17, 28),
                (x - 17, 12),
            ],
            HIDE,
            bevel=3,
        )
        for stave in range(-10, 14, 7):
            d.line([(x + stave, 1), (x + stave * 1.15, 20), (x + stave, 39)], CLAY)
        for y in (7, 30):
            d.limb([(x - 15.5, y), (x + 15.5, y)], 1.8, 1.8, STEEL, inside=True)
        d.ball(x, 43, 14.5, 8.5, WOOD)
        d.ball(x, 43.5, 12, 6.4, HIDE, tone=2, crease=False)
        if chance(seed, k) > 0.5:
            d.ball(x, 18, 3.6, 3.6, WOOD)
            d.limb([(x, 16), (x + 1, 4)], 1.3, 1.8, CRIMSON, tone=2, crease=False)
        else:
            d.limb([(x - 3, 47), (x - 3, 52)], 2.6, 2.2, BONE)
            d.stamp(x - 3, 56, ".l. lwl .a.", l=AMBER, w=WHITE, a=ORANGE)


def shelf(d, wide, deep, seed):
    """Potions, by colour of their mistakes."""
    fill(d, 0, 0, wide, FRONT + 8, BARK)
    for floor in (3, 21):
        fill(d, 3, floor, wide - 6, 16, INK)
        x = 7
        while x < wide - 10:
            ramp = pick((CRIMSON, JELLY, BERRY, FLAME, GRASS, WATER), seed, floor, x)
            kind = chance(seed, floor, x, 1)
            if kind < 0.45:
                d.ball(x + 3, floor + 5, 4.6, 4.8, ramp)
                d.limb([(x + 3, floor + 9), (x + 3, floor + 12)], 1.4, 1.4, TIN)
            elif kind < 0.8:
                d.box(x, floor, 6, 9, ramp)
                d.limb([(x + 3, floor + 9), (x + 3, floor + 13)], 1.2, 1.2, TIN)
            else:
                d.box(x, floor, 8, 13, (INK, WINE, BRICK, CLAY))
            x += 11 + int(5 * chance(seed, floor, x, 2))
        fill(d, 0, floor - 3, wide, 3, CLAY)
        fill(d, 0, floor - 1, wide, 1, TAN)
    fill(d, 0, FRONT - 2, wide, deep - 4, CLAY)
    fill(d, 0, FRONT - 2, wide, 2, TAN)
    for x in (0, wide - 3):
        fill(d, x, 0, 3, FRONT + deep - 6, mixed(CLAY, TAN, 0.4))
    frame(d, 0, 0, wide, FRONT + deep - 6, INK)
    for k in range(wide // 70):
        x = 22 + 66 * k + 14 * chance(seed, k)
        if k % 2:
            skull(d, x, FRONT + 10)
        else:
            for y, ramp in ((FRONT + 2, CRIMSON), (FRONT + 7, DENIM), (FRONT + 12, GRASS)):
                d.box(x - 11 + 2 * chance(seed, y), y, 21, 5, ramp)


def cauldron(d, wide, deep, seed):
    """Don't."""
    x = wide / 2
    for away in (-18, 0, 18):
        d.limb([(x + away, 8), (x + away * 1.2, 0)], 3.4, 2.4, IRON)
    flame(d, x - 9, 3, 3.6, 0.2)
    flame(d, x + 10, 3, 3.2, 0.7)
    d.ball(x, 23, 31, 20, (INK, DUSK, SLATE, STONE))
    d.ball(x, 38, 29, 11, (INK, SLATE, STONE, FOG))
    d.ball(x, 38.5, 25, 8, (PINE, MOSS, LEAF, LIME), tone=2)
    d.ball(x - 8, 40, 10, 3, GRASS, tone=3, crease=False)
    for side in (-1, 1):
        d.ball(x + 31 * side, 28, 3.6, 4.6, STEEL)


def brew(d, step):
    """Bubbles rise in the cauldron, and burst."""
    for k, (x, y) in enumerate(((24, 38), (38, 41), (48, 37), (31, 42))):
        grown = (step + k / 4) % 1
        if grown < 0.8:
            d.ball(x, y + 2 * grown, 1 + 3 * grown, 1 + 2.6 * grown, GRASS)
        else:
            for side in (-1, 0, 1):
                d.dot(x + 5 * side, y + 6 + 12 * (grown - 0.8) + (side == 0) * 2, LIME)


def torch(d, step):
    for x in (-5, 0, 5):
        d.limb([(0, 9), (x, 0)], 1.2, 1, IRON)
    d.limb([(0, 6), (0, 22)], 1.8, 2, WOOD)
    d.ball(0, 23, 5.4, 3.2, STEEL)
    flame(d, -2, 27, 3.4 + 0.5 * sin(4 * pi * step), step + 0.5, EMBER)
    flame(d, 1, 27, 4.4 + 0.6 * sin(2 * pi * step), step)


def spellbook(d, step):
    """Turns its own pages."""
    high = 14 + 3 * sin(2 * pi * step)
    d.glow(0, 0, 17 - high / 3, 6 - high / 8, faint(INK, 0.5))
    with d.moved(0, high):
        d.slab([(-22, 12), (0, 4), (22, 12), (22, -4), (0, -12), (-22, -4)], GRAPE, bevel=2)
        for side in (-1, 1):
            d.slab([(0, 6), (19 * side, 13), (19 * side, -1), (0, -9)], HIDE, tone=3 if side < 0 else 2)
            for k in range(3):
                d.line([(4 * side, 2 - 4 * k), (15 * side, 7 - 4 * k)], CLAY)
        turn = cos(pi * (2 * step % 1))
        d.slab([(0, 6), (18 * turn, 14 + 8 * (1 - abs(turn))), (18 * turn, 8 * (1 - abs(turn))), (0, -9)], BONE, tone=3)
    for k in range(5):
        rise = (step + k / 5) % 1
        d.dot(-16 + 8 * k + 3 * sin(2 * pi * rise), 22 + 26 * rise, (PINK, LEMON)[k % 2])


# What lies on the floor


def magic_circle(d):
    """Drawn with care, by somebody who could not spell."""
    for radius, thick in ((150, 2.2), (140, 1), (92, 1.4)):
        for away in range(round(2 * thick)):
            d.line(
                [((radius + away) * cos(pi * k / 90), 0.7 * (radius + away) * sin(pi * k / 90)) for k in range(181)],
                RED,
            )
    for k in range(7):
        a, b = 2 * pi * k / 7 + 0.22, 2 * pi * (k + 3) / 7 + 0.22
        for away in (0, 1):
            d.line([(139 * sin(a), 97 * cos(a) + away), (139 * sin(b), 97 * cos(b) + away)], RED)
        oval(d, 116 * sin(a), 81 * cos(a), 13, 9, WINE)
        oval(d, 116 * sin(a), 81 * cos(a), 11, 7.5, BRICK)
        d.stamp(116 * sin(a), 81 * cos(a), ("r.r .r. r.r .r.", ".r. rrr .r. .r.", "rr. .r. .rr .r.")[k % 3], r=CORAL)
    oval(d, 0, 0, 30, 21, WINE)
    oval(d, 0, 0, 26, 18, BRICK)
    oval(d, 0, 0, 15, 12, WINE)
    oval(d, 0, 0, 5, 11, CORAL)


def carpet(d):
    """Red once, and long."""
    fill(d, -46, -330, 92, 660, BRICK)
    frame(d, -46, -330, 92, 660, AMBER, 3)
    frame(d, -37, -321, 74, 642, WINE, 5)
    for y in range(-290, 320, 58):
        d.slab([(0, y - 24), (20, y), (0, y + 24), (-20, y)], (WINE,) * 4, crease=False)
        d.slab([(0, y - 12), (10, y), (0, y + 12), (-10, y)], (AMBER,) * 4, crease=False)
    for x in range(-45, 46, 5):
        fill(d, x, -337, 2, 7, CREAM)
        fill(d, x, 330, 2, 7, CREAM)


def drain(d):
    """It breathes."""
    oval(d, 0, 0, 44, 31, STONE)
    oval(d, 0, 0, 38, 26, INK)
    for x in range(-32, 33, 11):
        half = int(25 * (1 - (x / 38) ** 2) ** 0.5)
        fill(d, x - 2, -half, 4, 2 * half, SLATE)
        fill(d, x - 2, -half, 1, 2 * half, FOG)


def cobweb(d):
    for k in range(9):
        d.line([(0, 0), (66 * cos(pi * k / 16), 66 * sin(pi * k / 16))], WHITE)
    for radius in (16, 29, 43, 58):
        d.line(
            [
                (
                    radius * (0.93 + 0.07 * (k % 2)) * cos(pi * k / 16),
                    radius * (0.93 + 0.07 * (k % 2)) * sin(pi * k / 16),
                )
                for k in range(9)
            ],
            WHITE,
        )


def cracks(d):
    d.line([(-34, 12), (-16, 5), (-6, 14), (12, 0), (32, 6)], INK)
    d.line([(-6, 14), (0, 30)], INK)
    d.line([(12, 0), (9, -20), (16, -28)], INK)


def book(d):
    """Open at the page that he should have read first."""
    d.slab([(-31, -19), (31, -19), (31, 19), (-31, 19)], CRIMSON, bevel=2)
    d.slab([(-28, -16), (-1, -17), (-1, 17), (-28, 18)], HIDE, tone=3)
    d.slab([(28, -16), (1, -17), (1, 17), (28, 18)], HIDE, tone=3)
    for k in range(7):
        d.line([(-24, 12 - 4 * k), (-6 - 5 * (k % 3), 12 - 4 * k)], CLAY)
    d.ball(14, 0, 8, 8, CRIMSON)
    d.ball(14, 0, 4, 4, HIDE, tone=3)


def key(d):
    d.ball(-17, 0, 9, 9, GOLD)
    d.hole(-17, 0, 4, 4)
    d.limb([(-8, 0), (22, 0)], 2, 2, GOLD)
    d.box(14, -9, 4, 8, GOLD)
    d.box(20, -11, 4, 10, GOLD)


def candles(d):
    for x, y, high in ((-7, 0, 5), (3, 3, 8), (10, -2, 3)):
        d.ball(x, y, 5, 3, HIDE, tone=1)
        d.limb([(x, y), (x, y + high)], 2.6, 2.4, HIDE)
        d.dot(x, y + high + 3, AMBER)


def floor(ground, at):
    for row, y in enumerate(range(0, ground.height, 60)):  # flagstones, each as big as a bed for one of us
        x = -int(80 * chance(row, 1))
        while x < ground.width:
            wide = 62 + int(50 * chance(row, x))
            flag = mixed(FLAGS, pick((BRICK, SLATE, TAN, FOG), row, x), 0.22 * chance(row, x, 2))
            ground.fill(x, y, wide, 60, flag)
            ground.fill(x, y + 58, wide, 2, mixed(flag, CREAM, 0.2))
            ground.fill(x, y, wide, 2, mixed(flag, INK, 0.62))
            ground.fill(x + wide - 2, y, 2, 60, mixed(flag, INK, 0.62))
            for k in range(4):
                place = x + int((wide - 14) * chance(row, x, k, 5)), y + 6 + int(46 * chance(row, x, k, 6))
                ground.fill(*place, 3 + 4 * (k % 2), 2, mixed(flag, INK, 0.2))
            x += wide
    start = at(11, 8)
    ground.lay(turned(carpet, 0), at(11, 8)[0], at(11, 8)[1] - 20, 0.42)
    ground.lay(magic_circle, *start, 0.75)
    for thing, column, row, turn, strength in (
        (drain, 15.6, 8.8, 0, 0.85),
        (drain, 3, 4.8, 0, 0.85),
        (book, 7.5, 7.4, 14, 0.85),
        (book, 14.3, 13, -20, 0.85),
        (key, 14.2, 5.4, 40, 0.85),
        (key, 8, 3.6, -30, 0.85),
        (cracks, 9.4, 9.5, 0, 0.6),
        (cracks, 13.2, 7.2, 140, 0.6),
        (cracks, 19.6, 8, 60, 0.6),
        (cracks, 3, 12.6, 10, 0.6),
        (cobweb, 7.0, 6.0, -40, 0.3),
        (cobweb, 19, 4, 200, 0.3),
        (cobweb, 1, 9, 30, 0.3),
    ):
        ground.lay(turned(thing, turn), *at(column, row), strength)


def back(ground, bottom, high):
    """Vaults, bricked up for a reason."""
    for row, y in enumerate(range(bottom, bottom + high, 13)):
        for x in range(-15 * (row % 2), ground.width, 30):
            stone = mixed(STONE, pick((CLAY, TAN, SLATE), row, x), 0.5)
            ground.fill(x, y, 30, 13, mixed(stone, INK, 0.6))
            ground.fill(x, y + 1, 29, 12, stone)
            ground.fill(x, y + 12, 29, 1, mixed(stone, CREAM, 0.3))
    for x in range(110, ground.width, 264):
        vault = Drawing()
        fill(vault, -50, 0, 100, 44, SLATE)
        vault.ball(0, 44, 50, 46, (SLATE,) * 4, crease=False)
        fill(vault, -42, 0, 84, 44, INK)
        vault.ball(0, 44, 42, 38, (INK,) * 4, crease=False)
        if x // 264 % 2:
            for k in (-24, 20):
                vault.stamp(k, 30, "ll..ll ll..ll", l=AMBER)
        ground.lay(vault, x, bottom + 1)
    ground.fill(0, bottom, ground.width, 1, INK)


def lights(ground, at):
    ground.lamp(*at(11, 8), 190, RED, 0.34)  # the circle still glows


ROOM = Room(
    plan=PLAN,
    floor=floor,
    lights=lights,
    back=back,
    night=(112, 84, 92),
    dim=BARK,
    edge=(INK, BARK, mixed(BARK, CLAY, 0.35), mixed(CLAY, STONE, 0.5)),
    furniture={"W": (wall, None), "B": (barrels, None), "S": (shelf, None), "K": (cauldron, "brew")},
    glows={"K": MOSS},
    round="K",
    lamp="torch",
    glow=mixed(ORANGE, AMBER, 0.3),
    small=(bones, cracks, bones, puddle(CRIMSON), candles),
    standing=(("spellbook", 13.2, 8.8, 26, 12),),
    clips={"spellbook": spellbook, "torch": torch, "brew": brew},
)
