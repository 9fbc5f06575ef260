"""Floors, walls, and what lies and stands about in the maps.

Of a wall the program shows 40 pixels from the fourteenth up as its face, and the rest as its top.
"""

from functools import cache
from hashlib import blake2b
from math import cos, pi, sin

from drawing import Drawing
from effects import disc, ring
from enemies import flame
from palette import *

TILE = 24
FACE, LIP = 14, 54  # where a wall's face begins and ends, in pixels from its bottom


def chance(*place):
    """Always the same number from 0 to 1 for the same place."""
    text = repr([int(part) for part in place])
    return int.from_bytes(blake2b(text.encode(), digest_size=4).digest(), "big") / 2**32


def fill(d, x, y, width, height, colour):
    for row in range(y, y + height):
        for column in range(x, x + width):
            d.pixels[column, row] = colour


def veil(d, colour, strength):
    """Lays a thin colour over all that is there."""

    def mixed(under):
        return tuple(round(a + (b - a) * strength) for a, b in zip(under[:3], colour[:3])) + (under[3],)

    return d.recoloured(mixed)


# Floors are painted two tiles wide and high; `kind` from 0 to 1 picks a variety.


@cache
def lab_floor(kind):
    d = Drawing()
    fill(d, 0, 0, 48, 48, DUSK)
    d = veil(d, NIGHT, 0.25 * (kind * 7 % 1) ** 2)
    seam = veil(d, NIGHT, 0.7).pixels[0, 0]
    light = veil(d, SLATE, 0.3).pixels[0, 0]
    fill(d, 0, 0, 48, 1, seam)
    fill(d, 47, 0, 1, 48, seam)
    fill(d, 0, 47, 47, 1, light)
    fill(d, 0, 1, 1, 47, light)
    if kind > 0.55:
        for x, y in ((4, 43), (42, 43), (4, 4), (42, 4)):
            fill(d, x, y, 2, 2, seam)
    if 0.2 < kind < 0.32:
        for k in range(5):
            fill(d, 12 + 5 * k, 20, 3, 9, seam)
    return d


@cache
def garden_floor(kind):
    d = Drawing()
    fill(d, 0, 0, 48, 48, PINE)
    moss, dark, light = (veil(d, c, part).pixels[0, 0] for c, part in ((MOSS, 0.3), (INK, 0.4), (MOSS, 0.13)))
    for k in range(3):  # patches of moss
        x, y, r = 48 * chance(k, kind * 99, 1), 48 * chance(k, kind * 99, 2), 5 + 7 * chance(k, kind * 99, 3)
        patch = Drawing()
        disc(patch, r, light, ragged=0.3)
        d.pixels.update({((i + int(x)) % 48, (j + int(y)) % 48): colour for (i, j), colour in patch.pixels.items()})
    for k in range(14):
        x, y = 48 * chance(k, kind * 99), 48 * chance(k, kind * 99, 7)
        for i, high in enumerate((2, 4, 3)):
            for row in range(high):
                d.pixels[int(x + 2 * i) % 48, int(y + row) % 48] = moss if k % 3 else dark
    return d


@cache
def cellar_floor(kind):
    d = Drawing()
    fill(d, 0, 0, 48, 48, BARK)
    seam, light = veil(d, INK, 0.6).pixels[0, 0], veil(d, CLAY, 0.16).pixels[0, 0]
    stones = [(0, 0, 28, 22), (28, 0, 20, 30), (0, 22, 16, 26), (16, 22, 12, 26), (28, 30, 20, 18)]
    for k, (x, y, width, height) in enumerate(stones):
        stone = Drawing()
        fill(stone, x, y, width, height, BARK)
        d.add(veil(stone, INK if k % 2 else WINE, 0.35 * chance(k, kind * 99)))
        fill(d, x, y, width, 1, seam)
        fill(d, x + width - 1, y, 1, height, seam)
        fill(d, x + 1, y + height - 1, width - 2, 1, light)
    return d


# Walls are painted one tile wide: the face up to LIP, the top up to `height`. `left`, `right` and `back` say where the
# block ends.


def _rim(d, height, left, right, back, line, light):
    """Edges of a flat top."""
    fill(d, 0, LIP, TILE, 1, line)
    fill(d, 0, LIP + 1, TILE, 2, light)
    if back:
        fill(d, 0, height - 2, TILE, 2, light)
        fill(d, 0, height - 1, TILE, 1, line)
    for ends, outer, inner in ((left, 0, 1), (right, TILE - 1, TILE - 3)):
        if ends:
            fill(d, inner, LIP + 1, 2, height - LIP - 2, light)
            fill(d, outer, 0, 1, height, line)


@cache
def toy_wall(height, left, right, back, kind):
    """Building blocks with letters, as high as a bookcase."""
    d = Drawing()
    fill(d, 0, 0, TILE, height, SLATE)
    for row, y in enumerate((FACE, FACE + 20)):
        ramp = [(INK, DUSK, SLATE, STONE), (INK, PLUM, SLATE, STONE), (INK, ABYSS, SLATE, STONE)][
            int(3 * chance(kind * 99, row))
        ]
        d.box(0, y, TILE, 20, ramp, bevel=2, crease=False)
        d.box(5, y + 4, 14, 12, (INK, ramp[1], ramp[1], ramp[1]), crease=False)
        signs = [
            ".w. w.w www w.w w.w",
            "ww. w.w ww. w.w ww.",
            ".ww w.. w.. w.. .ww",
            "..w.. .www. wwwww .w.w.",
            ".www. w...w w...w .www.",
        ]
        d.stamp(12, y + 10, signs[int(5 * chance(kind * 99, row, 3))], w=STONE)
    _rim(d, height, left, right, back, NIGHT, STONE)
    x, thing = 3 + int(5 * chance(kind * 99, 6)), int(9 * chance(kind * 99, 5))
    for y in (3 * TILE + 3,) if height > 4 * TILE else ():  # left lying on top: boxes, jars, books
        if thing < 3:
            d.box(x, y, 12, 11, (INK, DUSK, (PLUM, ABYSS, STONE)[thing], STONE))
        elif thing < 5:
            d.ball(x + 7, y + 6, 6, 6, (INK, ABYSS, TEAL, MINT), tone=1)
            d.ball(x + 5.5, y + 7, 2, 2, JELLY, tone=2, crease=False)
        elif thing == 5:
            d.box(x, y + 1, 15, 5, (INK, WINE, BRICK, BRICK))
            d.box(x + 1, y + 6, 12, 5, (INK, NIGHT, DUSK, STONE))
    return d


@cache
def hedge_wall(height, left, right, back, kind):
    """Plants in wooden boxes."""
    d = Drawing()
    fill(d, 0, 0, TILE, LIP, BARK)
    for y in range(0, LIP, 9):
        d.box(0, y, TILE, 9, (INK, BARK, CLAY if y % 2 else BARK, CLAY), crease=False, bevel=0)
        fill(d, 0, y, TILE, 1, INK)
        fill(d, 0, y + 8, TILE, 1, CLAY)
        d.dot(3 + 18 * chance(y, kind * 99), y + 4, CLAY if y % 2 == 0 else BARK)
    for ends, x in ((left, 0), (right, 20)):
        if ends:
            d.box(x, 0, 4, LIP, (INK, BARK, CLAY, TAN))
    fill(d, 0, LIP - 6, TILE, height - LIP + 6, ABYSS)
    leaves = int((height - LIP) / 4) + 5
    for k in range(2 * leaves):  # each second one grows over the tile's edge, and is the same in all neighbours
        same = k % 2 == 0
        x = 0 if same else 5 + 14 * chance(k, kind * 99)
        y = LIP - 4 + (height - LIP) * chance(k, 0 if same else kind * 99, 3)
        r = 3.2 + 1.8 * chance(k, 9)
        tone = 3 if k % 5 == 0 else 2 if k % 3 else 1
        for shift in (0, TILE) if same else (0,):
            d.ball(x + shift, min(y, height - r) if back else y, r, r * 0.9, MOULD, tone=tone)
    if chance(kind * 99, 5) > 0.5:
        x, y = 6 + 10 * chance(kind * 99, 6), LIP + 6
        d.stamp(x, y, ".p. pyp .p.", p=PINK, y=AMBER)
    d.pixels = {(x, y): colour for (x, y), colour in d.pixels.items() if 0 <= x < TILE and 0 <= y < height}
    for ends, x in ((left, 0), (right, TILE - 1)):
        if ends:
            fill(d, x, 0, 1, height, PINE)
    return d


@cache
def stone_wall(height, left, right, back, kind):
    d = Drawing()
    fill(d, 0, 0, TILE, height, DUSK)
    for row, y in enumerate(range(FACE - 10, LIP, 10)):
        for x in (-12, 0, 12) if row % 2 else (-6, 6, 18):
            bright = chance(kind * 99, row, x)
            brick = Drawing()
            brick.box(x, y, 12, 10, (INK, NIGHT, SLATE if bright > 0.35 else DUSK, STONE if bright > 0.75 else SLATE))
            d.pixels.update({p: colour for p, colour in brick.pixels.items() if 0 <= p[0] < TILE and p[1] < LIP})
    for y in range(LIP + 6, height - 2, 16):  # slabs
        fill(d, 0, y, TILE, 1, NIGHT)
        fill(d, int(20 * chance(kind * 99, y)), y, 1, min(16, height - y), NIGHT)
    _rim(d, height, left, right, back, INK, SLATE)
    return d


# What lies about. Landmarks are big and stand round the start, so that one knows where one is.


def railway(d):
    """A toy train has run here in circles."""
    for k in range(84):
        angle = 2 * pi * k / 84
        x, y = 270 * cos(angle), 180 * sin(angle)
        d.limb([(x * 0.965, y * 0.95), (x * 1.035, y * 1.05)], 2, 2, (INK, NIGHT, NIGHT, NIGHT), crease=False)
    for scale in (0.98, 1.02):
        points = [(270 * scale * cos(2 * pi * k / 120), 180 * scale * sin(2 * pi * k / 120)) for k in range(121)]
        d.line(points, STONE)
        d.line([(x, y - 1) for x, y in points], SLATE)
    for k, colour in enumerate((PLUM, NIGHT, ABYSS, NIGHT, PLUM, SLATE)):
        disc(d, 64 - 10 * k, colour)
    for k in range(20):
        ring(d, 57, 1, SLATE, start=k / 20, part=0.025)


def round_place(d):
    for k in range(70):  # a path that winds from side to side
        x = 14 * (k - 35)
        y = 60 * sin(x / 130) + 7 * (k % 2)
        if abs(x) > 74:
            d.ball(x, y, 6.5 + k % 3, 5 + k % 2, (INK, PINE, ABYSS, SLATE), tone=2 if k % 4 else 1)
    disc(d, 70, PINE)
    for far, count, size in ((62, 30, 6), (47, 22, 6), (32, 15, 6), (17, 8, 6), (0, 1, 9)):
        for k in range(count):  # a round place of stones, with moss between them
            angle = 2 * pi * (k + far % 2 / 2) / count
            tone = 2 if far in (47, 0) or chance(far, k) > 0.3 else 1
            stone = (INK, ABYSS, SLATE, STONE) if far in (47, 0) else (INK, PINE, ABYSS, SLATE)
            d.ball(far * cos(angle), far * sin(angle), size, size, stone, tone=tone, crease=False)
    for k in range(24):
        angle = 2 * pi * k / 24
        d.stamp(73 * cos(angle), 73 * sin(angle), ".c. cbc .c. .g.", c=(VIOLET, CLAY, BRICK)[k % 3], b=TAN, g=MOSS)


def magic_circle(d):
    for radius, thick, colour in ((124, 1.6, BRICK), (117, 0.7, BRICK)):
        ring(d, radius, thick, colour)
    for k in range(7):
        a, b = 2 * pi * k / 7 + 0.2, 2 * pi * (k + 3) / 7 + 0.2
        d.line([(115 * sin(a), 115 * cos(a)), (115 * sin(b), 115 * cos(b))], BRICK)
        d.ball(100 * sin(a), 100 * cos(a), 8, 8, (INK, WINE, BRICK, RED), tone=1)
        d.stamp(100 * sin(a), 100 * cos(a), ("r.r .r. r.r", ".r. rrr .r.", "rr. .r. .rr")[k % 3], r=BRICK)


def cable(d):
    points = [(4 * k - 36 + 6 * sin(0.9 * k), 13 * sin(0.35 * k) + 3 * cos(0.8 * k)) for k in range(18)]
    d.limb(points, 1, 1, (INK, NIGHT, NIGHT, SLATE))
    d.ball(*points[-1], 2.8, 2.8, (INK, NIGHT, SLATE, STONE))


def marbles(d):
    for k, ramp in enumerate((PLUM, ABYSS, SLATE, PLUM, WINE)):
        angle, far = 2.4 * k, 5 + 4 * k
        d.ball(far * cos(angle), far * sin(angle), 2.6, 2.6, (INK, NIGHT, ramp, STONE))


def blocks(d):
    for x, y, turn, colour in ((-8, 0, 15, PLUM), (7, -5, -20, ABYSS), (2, 9, 40, SLATE)):
        with d.moved(x, y, turn=turn):
            d.box(-5, -5, 10, 10, (INK, NIGHT, colour, SLATE))


def chalk(d):
    """A sun that somebody small has drawn."""
    for k in range(24):
        a, b = 2 * pi * k / 24, 2 * pi * (k + 1) / 24
        d.line([(9 * cos(a), 9 * sin(a)), (9 * cos(b), 9 * sin(b))], SLATE)
        if k % 3 == 0:
            d.line([(12 * cos(a), 12 * sin(a)), (17 * cos(a), 17 * sin(a))], SLATE)
    d.line([(-4, -2), (-2, -4), (2, -4), (4, -2)], SLATE)
    for x in (-3, 3):
        d.line([(x, 2), (x, 3)], SLATE)


def puddle(colour, light):
    def paint(d):
        disc(d, 15, colour, ragged=0.25)
        ring(d, 9, 0.6, light, start=0.28, part=0.14)

    return paint


def flowers(d):
    for x, y, colour in ((-9, 3, VIOLET), (0, -5, BRICK), (8, 4, VIOLET), (3, 8, CLAY)):
        d.stamp(x, y, ".c. cbc .c. .g.", c=colour, b=TAN, g=MOSS)


def path_stones(d):
    for k in range(7):
        angle = 2.4 * k
        d.ball(5 * k**0.8 * cos(angle), 5 * k**0.8 * sin(angle), 4.6, 3.6, (INK, PINE, ABYSS, SLATE))


def bones(d):
    d.limb([(-7, -3), (6, 3)], 1.2, 1.2, STEEL, tone=2)
    for x, y in ((-8, -2), (-7, -5), (7, 5), (8, 2)):
        d.ball(x, y, 1.8, 1.8, STEEL)


def cracks(d):
    d.line([(-14, 5), (-6, 2), (-2, 6), (5, 0), (13, 3)], INK)
    d.line([(-2, 6), (0, 12)], INK)
    d.line([(5, 0), (4, -8)], INK)


# Lamps.


def torch(d, step):
    d.limb([(0, 0), (0, 12)], 1.6, 1.8, WOOD)
    d.ball(0, 12, 3, 1.8, IRON)
    flame(d, 0, 15, 3, step)


def lamp(d, step):
    d.slab([(-5, 0), (5, 0), (3, 5), (-3, 5)], STEEL)
    d.slab([(-3.5, 5), (3.5, 5), (2.5, 19), (-2.5, 19)], GRAPE, tone=1)
    for k in range(2):
        rise = (step + 0.5 * k) % 1
        d.ball(0, 7 + 10 * rise, 2, 2.4, BERRY, tone=2)
    d.slab([(-3, 19), (3, 19), (2, 22), (-2, 22)], STEEL)


def lantern(d, step):
    """Glow-worms in a jar."""
    d.limb([(0, 0), (0, 9)], 1, 1, WOOD)
    d.ball(0, 14, 4.6, 5, (INK, ABYSS, MOSS, LEAF), tone=1)
    for k in range(3):
        angle = 2 * pi * (step + k / 3)
        d.dot(2.5 * cos(angle), 14 + 3 * sin(2 * angle + k), LIME if k else LEMON)
    d.limb([(-3, 19), (3, 19)], 1, 1, WOOD)
