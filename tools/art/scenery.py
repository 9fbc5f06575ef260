"""Brushes for maps: what floors, furniture and small things of all rooms have in common.

Furniture is painted with (0, 0) at its left foot. It shows its front, which is FRONT high, and above that its top, as
deep as there is room. Small things lie flat on the floor, round (0, 0).
"""

from hashlib import blake2b
from math import cos, pi, sin

from drawing import Drawing
from effects import disc, ring
from enemies import flame
from palette import *

TILE = 24
FRONT = 40


def chance(*place):
    """Always the same number from 0 to 1 for the same place."""
    text = repr([int(part) for part in place])
    return int.from_bytes(blake2b(text.encode(), digest_size=4).digest(), "big") / 2**32


def pick(choices, *place):
    return choices[int(len(choices) * chance(*place))]


def fill(d, x, y, width, height, colour):
    for row in range(int(y), int(y + height)):
        for column in range(int(x), int(x + width)):
            d.pixels[column, row] = colour


def frame(d, x, y, width, height, colour, thick=1):
    fill(d, x, y, width, thick, colour)
    fill(d, x, y + height - thick, width, thick, colour)
    fill(d, x, y, thick, height, colour)
    fill(d, x + width - thick, y, thick, height, colour)


def mixed(under, over, strength):
    """A colour between two."""
    return tuple(round(a + (b - a) * strength) for a, b in zip(under[:3], over[:3])) + (under[3],)


def veil(d, colour, strength):
    """Lays a thin colour over all that is there."""
    return d.recoloured(lambda under: mixed(under, colour, strength))


def oval(d, x, y, rx, ry, colour):
    for row in range(int(y - ry), int(y + ry) + 1):
        for column in range(int(x - rx), int(x + rx) + 1):
            if ((column + 0.5 - x) / rx) ** 2 + ((row + 0.5 - y) / ry) ** 2 <= 1:
                d.pixels[column, row] = colour


def curve(points, steps=8):
    """A soft line through all points."""
    ends = [points[0], *points, points[-1]]
    found = []
    for (x0, y0), (x1, y1), (x2, y2), (x3, y3) in zip(ends, ends[1:], ends[2:], ends[3:]):
        for k in range(steps):
            t = k / steps
            weights = (
                -0.5 * t + t**2 - 0.5 * t**3,
                1 - 2.5 * t**2 + 1.5 * t**3,
                0.5 * t + 2 * t**2 - 1.5 * t**3,
                -0.5 * t**2 + 0.5 * t**3,
            )
            found.append(
                (
                    sum(w * x for w, x in zip(weights, (x0, x1, x2, x3))),
                    sum(w * y for w, y in zip(weights, (y0, y1, y2, y3))),
                )
            )
    return [*found, points[-1]]


# Small things


def cable(points, ramp=(INK, INK, DUSK, SLATE)):
    """From one thing to another, with a plug at its end."""

    def paint(d):
        d.limb(curve(points), 1.5, 1.5, ramp)
        d.ball(*points[-1], 3.6, 3, ramp)

    return paint


def marbles(d):
    for x, y, ramp in ((-9, 4, WATER), (3, -5, CRIMSON), (12, 7, GOLD)):
        d.ball(x, y, 5, 4.8, ramp)
        d.limb([(x - 3, y - 1), (x, y), (x + 3, y - 2)], 1, 1, ramp, tone=3, crease=False)


def pencil(d):
    """As long as the player's creature could walk in two seconds."""
    d.slab([(-62, -4), (48, -4), (48, 4), (-62, 4)], GOLD, bevel=2)
    d.slab([(48, -4), (62, 0), (48, 4)], HIDE)
    d.slab([(57, -1.5), (62, 0), (57, 1.5)], SHADOW)
    d.slab([(-70, -4), (-62, -4), (-62, 4), (-70, 4)], TIN)
    d.ball(-71, 0, 4, 4, BERRY)


def crayon(ramp):
    def paint(d):
        d.slab([(-16, -3.5), (12, -3.5), (12, 3.5), (-16, 3.5)], ramp)
        d.slab([(12, -2.5), (19, -0.8), (19, 0.8), (12, 2.5)], ramp)
        d.limb([(-9, -3), (-9, 3)], 0.6, 0.6, SHADOW, tone=1, crease=False)
        d.limb([(7, -3), (7, 3)], 0.6, 0.6, SHADOW, tone=1, crease=False)

    return paint


def domino(d):
    d.slab([(-5, -10), (5, -10), (5, 10), (-5, 10)], BONE)
    d.line([(-4, 0), (4, 0)], SLATE)
    for x, y in ((-2.5, 6.5), (2.5, 3.5), (0, -5), (-2.5, -2.5), (2.5, -7.5)):
        d.dot(x, y, INK)


def cube(ramp):
    def paint(d):
        d.slab([(-8, -8), (8, -8), (8, 8), (-8, 8)], ramp, bevel=2)
        d.ball(0, 0, 3.6, 3.6, ramp, tone=1, crease=False)

    return paint


def button(ramp):
    def paint(d):
        d.ball(0, 0, 6, 5.4, ramp)
        for x, y in ((-1.5, 1.5), (1.5, 1.5), (-1.5, -1.5), (1.5, -1.5)):
            d.dot(x, y, INK)

    return paint


def puddle(ramp, size=18):
    def paint(d):
        disc(d, size, ramp[1], ragged=0.28)
        inner = Drawing()
        disc(inner, size * 0.72, ramp[2], ragged=0.35)
        d.add(inner, -1, 1)
        ring(d, size * 0.5, 0.8, ramp[3], start=0.27, part=0.16)

    return paint


def bones(d):
    d.limb([(-7, -3), (6, 3)], 1.4, 1.4, BONE, tone=2)
    for x, y in ((-8, -2), (-7, -5), (7, 5), (8, 2)):
        d.ball(x, y, 2, 2, BONE)


def turned(thing, degrees):
    def paint(d):
        with d.moved(turn=degrees):
            thing(d)

    return paint
