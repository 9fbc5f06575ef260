"""What the player's creatures are born with: the things they throw, and the icons of these skills."""

from math import cos, pi, sin

import helpers
import quib
from motion import IDLE
from palette import *


def spit(d, step):
    wobble = 0.12 * sin(2 * pi * step)
    d.limb([(-8, 0), (0, 0)], 0.6, 3.4, JELLY, tone=1)
    with d.moved(wide=1 + wobble, high=1 - wobble):
        d.ball(0, 0, 5.4, 5, JELLY)
        d.stamp(1.5, 1, "i.i", i=INK)


def slushball(d, step):
    with d.moved(turn=-360 * step):
        d.ball(0, 0, 7, 7, (BLUE, SKY, WHITE, WHITE))
        for x, y in ((3, 2), (-3, -3), (-1, 4)):
            d.ball(x, y, 1.3, 1.1, WATER, tone=2, crease=False)


def breath(d, step):
    for k in range(3):
        lick = 1.5 * sin(2 * pi * (step + k / 3))
        d.ball(-5 + 4.5 * k, lick, 5.5 - k, 5 - 0.8 * k, FLAME, tone=1 + k)
    d.ball(1.5, 0, 2, 1.8, BONE, tone=3, crease=False)


def frisbee(d, step):
    tilt = 0.5 + 0.12 * sin(2 * pi * step)
    d.ball(0, 0, 9, 9 * tilt, BERRY)
    d.ball(0, 0.6, 5.5, 5.5 * tilt, GOLD, tone=2)
    angle = 2 * pi * step
    d.dot(7 * cos(angle), 7 * tilt * sin(angle), WHITE)


def bubble(d, step):
    swell = 0.5 * sin(2 * pi * step)
    d.ball(0, 0, 7 + swell, 7 - swell, (VIOLET, PINK, PINK, WHITE), tone=1)
    d.ball(0, 0, 5.6 + swell, 5.6 - swell, BERRY, tone=2, crease=False)
    d.ball(-2, 2.2, 2, 1.5, BERRY, tone=3, crease=False)


PIT = (BARK, TAN, CREAM, WHITE)


def pit(d, step):
    """All that is left of a cherry."""
    with d.moved(turn=-360 * step):
        d.ball(0, 0, 5.2, 3.8, PIT)
        d.limb([(-4.6, -0.4), (0, 0.4), (4.6, -0.4)], 0.5, 0.5, PIT, tone=1, crease=False, inside=True)


# As in projectiles.py: what draws it, frames in its flight, frames per second, what it bursts into, how big.
THROWN = {
    "spit": (spit, 6, 12, JELLY, 5),
    "slushball": (slushball, 8, 14, WATER, 6),
    "breath": (breath, 6, 16, FLAME, 5),
    "frisbee": (frisbee, 6, 18, BERRY, 6),
    "bubble": (bubble, 6, 10, BERRY, 6),
    "cherry": (pit, 6, 18, PIT, 4),
}


def thrown(thing, size, turn=0):
    def paint(d):
        with d.moved(turn=turn, wide=size, high=size):
            thing(d, 0)

    return paint


def slush(d):
    """To go."""
    for x, y, r in ((-4, 3, 4), (4, 3, 4), (0, 6, 4.6)):
        d.ball(x, y, r, r, (BLUE, SKY, WHITE, WHITE))
    d.slab([(-8, 2), (8, 2), (0.8, -11), (-0.8, -11)], SNOW, tone=2)
    d.slab([(-8, 2), (-3, 2), (-0.3, -11), (-0.8, -11)], CRIMSON, tone=2, crease=False)
    d.slab([(2, 2), (6, 2), (0.6, -11), (0, -11)], CRIMSON, tone=2, crease=False)


def hot_mouth(d):
    """Wide open, and something comes out."""
    d.ball(-5, 0, 6.4, 8, BERRY, tone=2)
    d.ball(-4.5, 0, 4.6, 6.2, SHADOW, tone=0)
    d.stamp(-5, 5, "wwwwww .ww.ww", w=WHITE)
    d.stamp(-5, -4.5, ".ww.ww wwwwww", w=WHITE)
    for tone, size in ((1, 1), (2, 0.7), (3, 0.4)):
        d.limb([(-4, -1), (4, 0)], 1.8 * size, 4.6 * size, FLAME, tone=tone, crease=tone == 1)
        for x, y in ((11, 6), (11.5, 0), (10, -5)):
            d.limb([(4, 0.4 * y), (4 + (x - 4) * size, y * size)], 2.6 * size, 0.4, FLAME, tone=tone, crease=False)


def static(d):
    d.ball(0, 0, 7, 7, GOLD)
    for k in range(5):
        angle = 2 * pi * k / 5 + 0.3
        x, y = cos(angle), sin(angle)
        d.line([(6 * x, 6 * y), (8 * x - 2 * y, 8 * y + 2 * x), (11 * x, 11 * y)], LEMON)
    d.stamp(0, 0, "..ww. .ww.. wwww. ..ww. .ww..", w=WHITE)


def little_bees(d):
    for x, y, size in ((-5, -3, 0.75), (4, -12, 0.75), (5, 2, 0.6)):
        with d.moved(x, y - 6 * size, wide=size, high=size):
            helpers.bee(d, IDLE[0])


def headbutt(d):
    """The creature, horn first."""
    with d.moved(-3, -9, wide=0.72, high=0.72, lean=0.3):
        quib.jelly(d, IDLE[0], 0)
        d.pixels = quib.in_colours(CREATURES["Ramona"], d).pixels
        d.stamp(4, 6, "wi.wi ii.ii ii.ii", w=WHITE, i=INK)
    d.limb([(2, 2), (11, 8)], 2.6, 0.5, BONE)
    for y in (-7, -2, 3):
        d.line([(-12, y), (-9, y)], WHITE)


def cherries(d):
    for x, y in ((-5, -4), (5, -5)):
        d.line([(x, y), (2, 9)], MOSS)
        d.ball(x, y, 5.4, 5.2, CRIMSON)
        d.stamp(x - 2, y + 2, "ww w.", w=WHITE)
    d.ball(5, 8.5, 4, 1.8, GRASS, turn=20)


ICONS = {
    "spit": thrown(spit, 1.6, 25),
    "slushball": slush,
    "breath": hot_mouth,
    "frisbee": thrown(frisbee, 1.2, 20),
    "bubbles": thrown(bubble, 1.4),
    "static": static,
    "little-bees": little_bees,
    "headbutt": headbutt,
    "cherries": cherries,
}
