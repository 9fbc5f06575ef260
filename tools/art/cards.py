"""What the cards, the secret skills and the upgrades show: 24 by 24 pixels, to be told apart at 18."""

from math import cos, pi, sin

import quib
import pickups
import projectiles
from motion import IDLE
from palette import *

SIZE = 24


def scaled(thing, size, x=0, y=0, turn=0):
    """Something that is drawn elsewhere, at another size."""

    def paint(d):
        with d.moved(x, y, turn=turn, wide=size, high=size):
            thing(d)

    return paint


def flying(thing, size=1.3, turn=35, step=0.3):
    return scaled(lambda d: thing(d, step), size, turn=turn)


def placeholder(d):
    d.stamp(0, 0, ".wwww. ww..ww ....ww ...ww. ..ww.. ...... ..ww.. ..ww..", w=FOG)


def claw(d):
    for x in (-6, 0, 6):
        d.limb([(x - 3, -9), (x + 0.5, 0), (x + 4, 9)], 0.6, 2, JELLY, tone=3)


def sugar_rush(d):
    d.ball(0, 0, 6, 6, BERRY)
    for side in (-1, 1):
        d.slab([(side * 5, 0), (side * 11, 5), (side * 10, 0), (side * 11, -5)], BERRY)
    d.limb([(-3, -4), (0, 0), (3, 4)], 1.1, 1.1, SNOW, tone=3, crease=False, inside=True)


def pepper(d):
    """A mill, and what comes out of it."""
    with d.moved(2, 2, turn=-28):
        d.ball(0, 9, 2, 2, GOLD)
        d.ball(0, 5.5, 4.4, 3.4, HIDE)
        d.slab([(-2.6, 3), (2.6, 3), (4.8, -6), (-4.8, -6)], HIDE, bevel=2)
        d.limb([(-4.6, -5), (4.6, -5)], 1, 1, GOLD)
    for x, y in ((-9, -3), (-5, -8), (-10, -9)):
        d.ball(x, y, 2.2, 2.2, projectiles.CORN)


def thick_skin(d):
    d.slab([(-8, 8), (0, 11), (8, 8), (7, -3), (0, -10), (-7, -3)], JELLY, bevel=2)
    d.slab([(-4, 4), (0, 6), (4, 4), (3, -2), (0, -5), (-3, -2)], JELLY, tone=3)


def sharp_teeth(d):
    d.slab([(-10, 9), (10, 9), (10, 4), (-10, 4)], BERRY)
    d.slab([(-10, -9), (10, -9), (10, -4), (-10, -4)], BERRY)
    for x in (-9, -3, 3):
        d.slab([(x, 5), (x + 6, 5), (x + 3, -1)], SNOW)
        d.slab([(x, -5), (x + 6, -5), (x + 3, 1)], SNOW)


def beehive(d):
    for y, width in ((-7, 5), (-3, 8), (1, 8.5), (5, 7), (8.5, 4)):
        d.ball(0, y, width, 2.9, GOLD)
    d.ball(0, -3, 2.6, 2.6, SHADOW, tone=1)


def lightning(d):
    d.slab([(3, 11), (-7, 0), (-1, 0), (-4, -11), (8, 3), (1, 3), (7, 11)], GOLD, bevel=1)


def _small_quib(d, x, y, size):
    with d.moved(x, y, wide=size, high=size):
        quib.jelly(d, IDLE[0], -90)
        d.stamp(0, 8, "i..i i..i", i=INK)


def twins(d):
    _small_quib(d, 5, 0, 0.55)
    _small_quib(d, -5, -9, 0.62)


def stomp(d):
    d.slab([(-4, 11), (4, 11), (4, 0), (9, -2), (9, -6), (-4, -6)], HIDE, bevel=2)
    d.limb([(-4, -6), (9, -6)], 1, 1, WOOD)
    for x in (-10, -7, 11):
        d.limb([(x, -10), (x * 1.08, -7)], 0.8, 0.6, SNOW)
    d.limb([(-8, -10), (9, -10)], 0.9, 0.9, SNOW)


def ram(d):
    d.ball(2, 0, 6, 7, SNOW)
    d.limb([(2, 6), (-6, 8), (-9, 2), (-6, -3), (-3, 0)], 2.4, 1, GOLD)
    d.stamp(4, 1, "i i", i=INK)
    d.ball(6, -4, 2.6, 2, HIDE)


def moons(d):
    d.ball(0, 0, 8.5, 8.5, (SLATE, TAN, CREAM, WHITE))
    d.hole(4.5, 3, 7, 7)
    d.ball(6, 4, 2.4, 2.4, (SLATE, TAN, CREAM, WHITE))


def quick_paws(d):
    d.ball(1, -3, 5.6, 4.8, HIDE)
    for x, y in ((-6, 1), (-2, 5.5), (4, 5.5), (8, 1)):
        d.ball(x + 0.5, y, 2.3, 2.7, HIDE)
    for y in (-8, -5):
        d.line([(-11, y), (-7, y)], WHITE)


def meteorite(d):
    for k, (x, y) in enumerate(((8, 9), (5, 5.5), (2, 2))):
        d.ball(x, y, 3 + k, 3 + k, FLAME, tone=1 + k // 2)
    d.ball(-3, -3, 6.5, 6.5, (WINE, BARK, CLAY, ORANGE))
    d.ball(-5, -2, 1.6, 1.4, WOOD, tone=1)
    d.ball(-1, -5.5, 1.9, 1.6, WOOD, tone=1)


def lava_burst(d):
    d.slab([(-10, -9), (10, -9), (4, 1), (-4, 1)], (INK, WINE, CLAY, TAN), bevel=2)
    d.limb([(0, 0), (-1, 6)], 2.4, 3, FLAME)
    for x, y in ((-7, 6), (6, 7), (-4, 10), (4, 11)):
        d.ball(x, y, 1.8, 1.8, EMBER, tone=3)
    d.limb([(2, 0), (4, -7)], 1.2, 1.4, FLAME, tone=2)


def ghost(d):
    d.ball(0, 2, 7.4, 8, SNOW)
    d.slab(
        [(-7.4, 2), (7.4, 2), (7.4, -9), (4, -6), (1.5, -9), (-1.5, -6), (-4, -9), (-7.4, -7)],
        SNOW,
        tone=2,
        crease=False,
    )
    d.stamp(1, 2.5, "i..i i..i i..i", i=SLATE)
    d.stamp(1, -1.5, "ii", i=SLATE)


def chain_reaction(d):
    """Three bombs, one fuse."""
    d.limb([(-7, -1), (-5, 4), (0, 3), (1, 0), (4, 6), (8, 4), (9, 9)], 0.8, 0.8, HIDE, tone=3)
    for x, y, r in ((-6.5, -5, 4.2), (1, -4, 3.8), (7.5, -1, 3.4)):
        d.ball(x, y, r, r, STEEL, tone=1)
        d.ball(x - 0.3, y + 0.4, r - 0.8, r - 0.8, IRON, crease=False)
        d.stamp(x - 1, y + 1.5, "ww w.", w=MIST)
    d.ball(9, 9.5, 2.4, 2.4, FLAME, tone=2)
    d.ball(9, 9.5, 1.2, 1.2, FLAME, tone=3, crease=False)


def dragon(d):
    d.limb([(-10, -8), (-5, -4), (0, -2)], 2, 4, CRIMSON)
    d.ball(1, 3, 6.5, 5.6, CRIMSON)
    d.ball(6.5, 0.5, 4.4, 3.4, CRIMSON)
    for x in (-3, 0.5):
        d.limb([(x, 7), (x - 2.5, 11.5)], 1.4, 0.4, GOLD)
    d.stamp(3.5, 4.5, "li li", l=LEMON, i=INK)
    d.stamp(8, -2.5, "w.w.w", w=WHITE)


def blizzard(d):
    for k in range(3):
        angle = pi * (k / 3 + 1 / 6)
        x, y = 10 * cos(angle), 10 * sin(angle)
        d.limb([(-x, -y), (x, y)], 1.2, 1.2, WATER, tone=3 if k else 2)
    for k in range(6):
        angle = pi * (k / 3 + 1 / 6)
        for side in (-0.35, 0.35):
            x, y = 6 * cos(angle), 6 * sin(angle)
            d.limb(
                [(x, y), (x + 3.5 * cos(angle + 2 * side), y + 3.5 * sin(angle + 2 * side))], 0.7, 0.7, WATER, tone=3
            )


def gun(d):
    d.limb([(-9, 4), (5, 4)], 3.2, 2.6, CRIMSON)
    d.limb([(-5, 2), (-7, -8)], 2.6, 2.8, WOOD)
    d.limb([(-1, 0), (0, -3), (-4, -4)], 0.8, 0.8, IRON)
    d.slab([(6, 1), (11, 1.6), (11, 6.4), (6, 7)], HIDE)


def frying_pan(d):
    d.limb([(3, 3), (11, 11)], 1.7, 2, WOOD)
    d.ball(-2, -2, 9, 8.6, IRON)
    d.ball(-2, -2, 7, 6.6, SHADOW, tone=1, crease=False)
    d.ball(-2.5, -2, 5, 4, SNOW, tone=2)
    d.ball(-2, -2, 2.2, 2, GOLD)


def fireflies(d):
    for x, y, size in ((-2, -2, 1), (7, 7, 0.55)):
        with d.moved(x, y, turn=35, wide=size, high=size):
            for side in (-1, 1):
                d.ball(1, side * 5, 3.4, 2.6, SNOW, tone=2)
            d.limb([(2, 0), (7, 0)], 2.8, 2.4, SHADOW)
            d.ball(-3.5, 0, 5.4, 4.4, (MOSS, LIME, LEMON, WHITE))


def lunch_box(d):
    d.limb([(-4, 4), (-4, 9), (4, 9), (4, 4)], 1.2, 1.2, IRON)
    d.slab([(-10, 5), (10, 5), (10, -9), (-10, -9)], CRIMSON, bevel=2)
    d.box(-10, -2, 20, 1.5, SNOW, tone=2)
    d.stamp(0, -1, "gggg gwwg", g=AMBER, w=LEMON)


def clover(d):
    d.limb([(0, 0), (2, -6), (1, -11)], 1, 1, GRASS, tone=1)
    for x, y in ((-4.4, 4.4), (4.4, 4.4), (-4.4, -2.6), (4.4, -2.6)):
        d.ball(x, y + 1, 4.6, 4.4, GRASS)
    d.ball(0, 1.8, 1.4, 1.4, GRASS, tone=3)


def spyglass(d):
    """Three brass tubes, one in the other, and an eye at the end."""
    with d.moved(0, 0, turn=22):
        d.slab([(-11, -2), (-5, -2), (-5, 2), (-11, 2)], GOLD)
        d.slab([(-5, -3.2), (1, -3.2), (1, 3.2), (-5, 3.2)], GOLD)
        d.slab([(1, -4.4), (8, -5.6), (8, 5.6), (1, 4.4)], GOLD)
        for x, high in ((-11, 2.8), (-5, 3.8), (1, 5)):
            d.limb([(x, -high), (x, high)], 0.7, 0.7, WOOD, tone=2, crease=False)
        d.ball(8.5, 0, 2.4, 6, GOLD, tone=1)
        d.ball(8.8, 0, 1.7, 4.8, WATER, tone=2, crease=False)
    d.stamp(7, 5, "w w", w=WHITE)


def piggy_bank(d):
    for x in (-5, 4):
        d.box(x - 1.5, -9, 4, 5, BERRY, tone=1)
    d.ball(-1, -1, 9, 7, BERRY)
    d.ball(8, -1, 2.8, 3, BERRY)
    d.stamp(8.5, -1, "i.i", i=PLUM)
    d.slab([(1, 5), (5, 5), (5, 10)], BERRY)
    d.stamp(4, 2, "i i", i=INK)
    d.ball(-2, 9, 3.4, 3.4, GOLD)
    d.stamp(-2, 5.6, "pppppp", p=PLUM)


def soda(d):
    d.slab([(-6, 7), (6, 7), (6, -10), (-6, -10)], CRIMSON, bevel=2)
    d.box(-6, 6, 12, 2.5, STEEL)
    d.limb([(-6, -4), (0, 0), (6, 1)], 1.6, 1.6, SNOW, tone=2, crease=False, inside=True)
    for x, y in ((-3, 10.5), (3, 11), (7, 10)):
        d.ball(x, y, 1.5, 1.5, SNOW)


def egg(d):
    d.ball(0, -1, 7.4, 9, SNOW)
    d.slab([(-8, 1), (-4, 3), (-1, -1), (3, 3), (5, 0), (8, 2), (8, -3), (-8, -3)], JELLY, tone=2, inside=True)
    d.stamp(1, -0.5, "i..i i..i", i=INK)


def hot_sauce(d):
    d.slab([(-2.5, 6), (2.5, 6), (5.5, 2), (5.5, -10), (-5.5, -10), (-5.5, 2)], CRIMSON, bevel=2)
    d.box(-2.5, 6, 5, 4.5, GRASS)
    d.box(-5, -7, 10, 7, BONE, tone=3)
    d.slab([(0, -0.5), (3, -4), (1.5, -6.5), (-1.5, -6.5), (-3, -4)], FLAME, tone=2)


def boxing_glove(d):
    d.box(-10, -6, 6, 9, SNOW)
    d.ball(2, 0, 8.4, 7.6, CRIMSON)
    d.ball(0, 5.5, 4.6, 3.4, CRIMSON)
    d.limb([(6, -2), (8.5, 1)], 0.7, 0.7, CRIMSON, tone=3, crease=False)


def needle(d):
    d.limb([(-10, -10), (8, 8)], 0.7, 2, STEEL)
    d.hole(7, 7, 1.3, 1.3)
    d.limb([(7, 7), (3, 10), (-4, 8), (-8, 11)], 0.8, 0.8, CRIMSON)
    d.limb([(7, 7), (10, 1), (5, -4), (9, -9)], 0.8, 0.8, CRIMSON)


def wool_socks(d):
    for x, y, ramp in ((3, 1, BERRY), (-3, -1, WATER)):
        d.limb([(x, y + 7), (x, y - 4), (x + 5, y - 7)], 3.2, 3, ramp)
        d.box(x - 3.4, y + 5, 7, 3, SNOW)
    d.slab([(-7, 10), (-11, 5), (-8.5, 5), (-10, 1), (-5, 6), (-7.5, 6)], GOLD, tone=3)


def dice(d):
    with d.moved(turn=-12):
        d.slab([(-8, 8), (8, 8), (8, -8), (-8, -8)], SNOW, bevel=2)
        for x, y in ((-4.5, 4.5), (4.5, 4.5), (0, 0), (-4.5, -4.5), (4.5, -4.5)):
            d.ball(x, y, 1.6, 1.6, CRIMSON, tone=2, crease=False)


def tip_jar(d):
    d.slab([(-7, 6), (7, 6), (8, 2), (8, -10), (-8, -10), (-8, 2)], (DUSK, SLATE, SKY, WHITE), bevel=2)
    for x, y in ((-4, -7), (1, -7), (5, -6), (-2, -3.5), (3, -3)):
        d.ball(x, y, 2.8, 2.2, GOLD)
    d.box(-7, 6, 14, 2.5, STEEL)
    d.ball(2, 10, 2.6, 2.6, GOLD)


def left_hand(d):
    for x, high in ((-5, 7), (-1.5, 10), (2, 9.5), (5.5, 7)):
        d.limb([(x * 0.8, 0), (x, high)], 2, 1.7, HIDE)
    d.limb([(4, -4), (10, 1)], 2.2, 1.8, HIDE)
    d.ball(0, -2.5, 6.4, 5.8, HIDE)
    d.box(-5, -11, 10, 4, CRIMSON)


def garlic(d):
    d.limb([(0, 3), (1, 11)], 2, 1, BONE)
    bulb = [(0, 7), (4, 2), (9, -3), (7, -9), (0, -11), (-7, -9), (-9, -3), (-4, 2)]
    d.slab(bulb, (SLATE, FOG, MIST, WHITE), bevel=2)
    for side in (-1, 1):
        d.limb([(side * 1, 4), (side * 4, -3), (side * 2.5, -10)], 0.5, 0.5, GRAPE, tone=3, crease=False)


def winter_coat(d):
    for side in (-1, 1):
        d.limb([(side * 5, 4), (side * 9, -5)], 2.8, 2.4, DENIM)
    d.slab([(-6, 6), (6, 6), (7, -10), (-7, -10)], DENIM, bevel=2)
    d.limb([(-5, 7), (0, 5), (5, 7)], 2.6, 2.6, SNOW)
    d.limb([(0, 4), (0, -10)], 0.9, 0.9, SNOW, tone=2)
    d.limb([(-7, -9.5), (7, -9.5)], 1.4, 1.4, SNOW)


def popcorn(d):
    for x, y in ((-5, 5), (0, 7), (5, 5), (-3, 9), (3, 10)):
        scaled(lambda d: projectiles.popcorn(d, 0), 0.8, x, y)(d)
    d.slab([(-8, 3), (8, 3), (5.5, -11), (-5.5, -11)], SNOW, bevel=1)
    for x in (-5.5, 0, 5.5):
        d.slab([(x - 1.5, 3), (x + 1.5, 3), (x * 0.7 + 1, -11), (x * 0.7 - 1, -11)], CRIMSON, tone=2, crease=False)


def vampire_teeth(d):
    d.limb([(-9, 5), (0, 8), (9, 5)], 2.6, 2.6, CRIMSON)
    for x, long in ((-6.5, 9), (-2.2, 4), (2.2, 4), (6.5, 9)):
        d.slab([(x - 2, 5), (x + 2, 5), (x + 0.3, 5 - long), (x - 0.3, 5 - long)], SNOW)
    d.ball(6.5, -8, 1.6, 2.2, CRIMSON, tone=2)


def evil_eye(d):
    d.slab([(-11, 0), (-5, 6), (0, 7.5), (5, 6), (11, 0), (5, -6), (0, -7.5), (-5, -6)], SNOW)
    d.ball(0, 0, 5.6, 5.8, GRAPE)
    d.ball(0, 0, 1.6, 4.6, SHADOW, tone=0)
    d.dot(-2, 3, WHITE)


def gunpowder(d):
    for y, width in ((-8, 6.5), (-3.5, 8), (1, 6.5)):
        d.ball(0, y, width, 3.2, WOOD)
    d.box(-7.5, -7, 15, 1.8, STEEL)
    d.box(-7.5, -1, 15, 1.8, STEEL)
    d.limb([(0, 3), (1, 7), (5, 8)], 0.9, 0.9, HIDE)
    d.ball(7.5, 9, 2.4, 2.4, FLAME)


def battery(d):
    d.box(-2.5, 8, 5, 3, STEEL)
    d.slab([(-6, 8), (6, 8), (6, -10), (-6, -10)], GRASS, bevel=2)
    d.box(-6, 3, 12, 5, SHADOW, tone=1)
    d.slab([(1.5, 2), (-3.5, -4), (-0.5, -4), (-1.5, -9), (3.5, -2.5), (0.5, -2.5)], GOLD, tone=3)


def lucky_coin(d):
    d.ball(0, 0, 9.6, 9.6, GOLD)
    d.ball(0, 0, 7, 7, GOLD, tone=2)
    with d.moved(wide=0.55, high=0.55):
        clover(d)


def allowance(d):
    d.slab([(-6, 3), (6, 3), (9, -5), (7, -10), (-7, -10), (-9, -5)], HIDE, bevel=2)
    d.slab([(-5, 9), (5, 9), (4, 3), (-4, 3)], HIDE)
    d.limb([(-5, 4), (5, 4)], 1.2, 1.2, CRIMSON)
    d.stamp(0, -4, "..w... .wwww. w.w... .wwww. ...w.w wwwww. ...w..", w=BARK)


def bowling_ball(d):
    d.slab([(5, 11), (9, 11), (9.5, 5), (11, 0), (9, -8), (5, -8), (3, 0), (4.5, 5)], SNOW)
    d.box(4.4, 5, 5.2, 1.6, CRIMSON)
    scaled(lambda d: projectiles.bowling_ball(d, 0), 0.78, -3, -2)(d)


def sprinkler(d):
    d.limb([(0, -10), (0, 0)], 1.8, 1.8, STEEL)
    d.limb([(-5, 1), (5, 1)], 2, 2, GRASS)
    for side in (-1, 1):
        for x, y in ((7, 4), (9, 8), (10, 2), (5, 8)):
            d.ball(side * x, y, 1.4, 1.6, WATER, tone=3 if x % 2 else 2)
    d.box(-5, -11, 10, 2.5, GRASS)


def disco_ball(d):
    d.limb([(0, 6), (0, 11)], 0.7, 0.7, STEEL)
    d.ball(0, -1, 8.6, 8.6, STEEL)
    colours = (SKY, WHITE, PINK, LEMON, FOAM)
    for i, y in enumerate((4, 0, -4)):
        for k, x in enumerate((-5, -1.5, 2, 5.5)):
            if x * x + (y + 0.0) ** 2 < 52:
                d.stamp(x, y - 1, "cc cc", c=colours[(i * 2 + k) % 5])


def hiccups(d):
    _small_quib(d, -3, -9, 0.75)
    for x, y, r in ((6, 1, 1.6), (8, 5, 2.2), (5, 9, 2.8)):
        d.ball(x, y, r, r, WATER, tone=3)
        d.ball(x, y, r - 1.1, r - 1.1, WATER, tone=2, crease=False)


def energy_bar(d):
    with d.moved(turn=35):
        d.box(-2, -3.5, 12, 7, (BARK, BARK, CLAY, TAN))
        d.box(-11, -4.5, 13, 9, GOLD)
        d.slab([(2, 4.5), (3.5, 2), (2, 0), (3.5, -2), (2, -4.5)], GOLD, tone=3)
        d.slab([(-3, 4), (-8, 0), (-5, 0), (-7, -4), (-1.5, 1), (-4.5, 1)], CRIMSON, tone=2)


def royal_jelly(d):
    d.slab([(-7, 4), (7, 4), (8, 0), (7, -10), (-7, -10), (-8, 0)], GOLD, bevel=2)
    d.box(-5, -7, 10, 6, BONE, tone=3)
    d.stamp(0, -4, "i.i.i. iiiiii", i=ORANGE)
    d.box(-7, 3, 14, 2, WOOD)
    d.slab([(-6, 5), (-7, 11), (-3, 8), (0, 11.5), (3, 8), (7, 11), (6, 5)], GOLD)


def underdog(d):
    d.ball(0, -1, 8, 7.4, HIDE)
    for side in (-1, 1):
        d.limb([(side * 6, 4), (side * 9.5, -3)], 2.2, 2.8, WOOD)
    d.ball(0, -4, 4, 3.2, SNOW)
    d.stamp(0, -2.5, "iiii .ii.", i=INK)
    for x in (-3.5, 3.5):
        d.stamp(x, 1.5, "wi ii", w=WHITE, i=INK)
    d.stamp(0, 9, "c..c..c cc.c.cc ccccccc", c=AMBER)


def temper(d):
    d.ball(0, -3, 8, 7.5, CRIMSON)
    for x, y, r in ((-4, 6, 2.4), (0, 8, 3.2), (4, 6, 2.4)):
        d.ball(x, y, r, r * 1.2, FLAME, tone=2 if x else 3)
    d.stamp(-3.5, -1, "i... wii. wii.", i=INK, w=WHITE)
    d.stamp(3.5, -1, "...i .iiw .iiw", i=INK, w=WHITE)
    d.stamp(0, -6.5, ".iiii. i....i", i=WINE)


def rings(d):
    d.ball(0, 0, 6.4, 6.4, BERRY)
    d.limb([(-11, -5), (-5, -4), (5, 2), (11, 5.5)], 1.5, 1.5, GOLD)
    d.limb([(-11, -5), (-9, -1), (-6.5, 1)], 1.3, 0.8, GOLD, tone=1)
    d.limb([(11, 5.5), (9, 1), (6.5, -1)], 1.3, 0.8, GOLD, tone=1)


def laser(d):
    d.limb([(-10, -10), (-3, -3)], 3, 3, IRON)
    d.limb([(-2.5, -2.5), (-1, -1)], 2, 2, STEEL)
    d.limb([(1, 1), (11, 11)], 1.9, 1.9, GRASS, tone=2)
    d.limb([(1, 1), (11, 11)], 0.8, 0.8, SNOW, tone=2, crease=False)
    d.stamp(-6, -5, "ll ll", l=LIME)


def fireworks(d):
    for k in range(10):
        angle = 2 * pi * k / 10
        ramp = (CRIMSON, GOLD, WATER, BERRY, GRASS)[k % 5]
        far = 9.5 if k % 2 else 6
        d.limb([(3 * cos(angle), 2 + 3 * sin(angle)), (far * cos(angle), 2 + far * sin(angle))], 0.6, 1.4, ramp, tone=2)
    d.ball(0, 2, 2, 2, GOLD, tone=3)
    d.limb([(0, -3), (-2, -11)], 0.5, 0.8, HIDE, tone=2)


def phoenix_feather(d):
    d.slab([(8, 11), (10, 5), (6, -1), (0, -6), (-5, -7), (-5, -1), (-1, 5), (4, 9)], FLAME, bevel=2)
    d.limb([(7, 8), (0, -1), (-10, -11)], 0.7, 1, BONE, tone=3)
    d.ball(5, 5, 2.2, 2.2, CRIMSON, tone=2)
    d.ball(5, 5, 1, 1, GOLD, tone=3, crease=False)


def gravestone(d):
    d.slab([(-7, -8), (-7, 4), (-4, 9), (4, 9), (7, 4), (7, -8)], STEEL, bevel=2)
    d.stamp(0, 2, "..ii.. ..ii.. iiiiii ..ii.. ..ii.. ..ii..", i=DUSK)
    d.ball(0, -10, 11, 3, GRASS)
    for x in (-6, 5):
        d.limb([(x, -9), (x - 1, -5)], 0.7, 0.5, GRASS)


def genie_lamp(d):
    d.limb([(8, 0), (11, 5), (7, 9), (9, 12)], 2, 1, BERRY)
    d.limb([(3, -3), (10, 1)], 3, 1.4, GOLD)
    d.limb([(-6, 0), (-11, -2), (-6, -6)], 1, 1, GOLD)
    d.ball(-1, -3.5, 7, 4.6, GOLD)
    d.ball(-1, 2, 2.6, 1.6, GOLD)
    d.ball(-1, 4, 1.2, 1.2, CRIMSON)
    d.box(-4.5, -10.5, 7, 2.5, GOLD)


def deep_freeze(d):
    d.slab([(-9, 7), (5, 7), (5, -8), (-9, -8)], WATER, bevel=2)
    d.slab([(-9, 7), (-5, 11), (9, 11), (5, 7)], WATER, tone=3)
    d.slab([(5, 7), (9, 11), (9, -4), (5, -8)], WATER, tone=1)
    d.ball(-2, -2, 4, 4.6, GRASS, tone=2, crease=False)
    d.stamp(-1.5, -1, "i..i", i=PINE)
    d.stamp(-6.5, 4, "ww w.", w=WHITE)


def deep_pockets(d):
    d.slab([(-9, 8), (9, 8), (9, -4), (5, -10), (-5, -10), (-9, -4)], DENIM, bevel=2)
    d.box(-9, 5, 18, 3, DENIM, tone=3)
    for x in (-6, 0, 6):
        d.slab([(x - 2.5, 11), (x + 2.5, 11), (x + 2.5, 5.5), (x - 2.5, 5.5)], (CRIMSON, GOLD, GRASS)[(x + 6) // 6])
    d.stamp(0, -2, "a.a.a.a.a.a", a=AMBER)


def trophy(d):
    for side in (-1, 1):
        d.limb([(side * 5, 7), (side * 10, 6), (side * 9, 1), (side * 4, -1)], 1.1, 1.1, GOLD)
    d.slab([(-6.5, 10), (6.5, 10), (5, 0), (1.5, -4), (-1.5, -4), (-5, 0)], GOLD, bevel=2)
    d.box(-1.5, -7, 3, 4, GOLD)
    d.box(-6, -11, 12, 4, WOOD)
    d.stamp(0, 5, "..w.. wwwww .www. .w.w.", w=WHITE)


# Secret skills.


def cork_storm(d):
    for k, y in enumerate((5, 0, -5)):
        d.limb([(-10, y), (0, y)], 1.9, 1.9, IRON)
        scaled(lambda d: projectiles.cork(d, 0), 0.8, 6 + 2 * (k % 2), y)(d)
    d.box(-11, -8, 5, 16, CRIMSON)


def earthquake(d):
    d.slab([(-11, 4), (11, 4), (11, -9), (-11, -9)], (BARK, CLAY, TAN, CREAM), bevel=2)
    d.box(-11, 2, 22, 3, GRASS)
    d.slab([(-3, 5), (3, 5), (0, 1), (4, -2), (0, -9), (-2, -9), (0, -3), (-4, 0)], SHADOW, tone=0)
    for x, y in ((-6, 9), (0, 8), (6, 10)):
        d.ball(x, y, 1.7, 1.5, HIDE)


def alpha(d):
    _small_quib(d, -6, -10, 0.45)
    _small_quib(d, 6, -10, 0.45)
    _small_quib(d, 0, -6, 0.66)
    d.stamp(0, 9.5, "c..c..c cc.c.cc ccccccc", c=AMBER)


def solar_system(d):
    d.ball(0, 0, 5.4, 5.4, GOLD)
    for x, y, r, ramp in ((8, 6, 3, WATER), (-7, 8, 2.4, CRIMSON), (-9, -4, 2.8, GRASS), (4, -9, 3.2, BERRY)):
        d.ball(x, y, r, r, ramp)


def pandemonium(d):
    for k, ramp in enumerate((CRIMSON, GOLD, GRASS, WATER, BERRY)):
        angle = 2 * pi * k / 5 + 0.3
        x, y = 7.4 * cos(angle), 7.4 * sin(angle)
        d.limb([(0.35 * x, 0.35 * y), (0.8 * x, 0.8 * y)], 0.5, 0.9, ramp, tone=3)
        d.ball(x, y, 3, 3, ramp)
    d.stamp(0, 0, "w..w .ww. .ww. w..w", w=WHITE)


def confetti_cannon(d):
    d.limb([(-9, -8), (0, 0)], 3, 4.6, BERRY)
    d.limb([(-7, -3), (-3, -8)], 0.9, 0.9, GOLD, tone=3, crease=False, inside=True)
    for k, (x, y) in enumerate(((4, 8), (8, 4), (9, 10), (1, 10), (10, 0), (5, 4))):
        d.stamp(x, y, "cc cc", c=(RED, LEMON, LIME, SKY, PINK, WHITE)[k])


def gold_rain(d):
    d.ball(0, 6, 9, 4, STEEL)
    d.ball(-4, 7, 4, 4, STEEL)
    d.ball(3, 8, 4.6, 4, STEEL)
    for x, y in ((-6, -2), (1, -1), (7, -3), (-3, -8), (4, -9)):
        d.ball(x, y, 2.6, 2.8, GOLD)


def windmill(d):
    """Four vanes turn before their tower."""
    d.slab([(-3.5, 2), (3.5, 2), (5, -11), (-5, -11)], CRIMSON)
    for k in range(4):
        with d.moved(0, 1.5, turn=90 * k + 30):
            d.slab([(0, 2.5), (4.6, 2.5), (4.6, 10.5), (0, 10.5)], SNOW)
            d.limb([(0, 0), (0, 10.5)], 0.8, 0.8, WOOD, tone=2, crease=False)
    d.ball(0, 1.5, 1.8, 1.8, CRIMSON)


def thunderstorm(d):
    for x, y, r in ((-5, 5, 5), (5, 5, 5), (0, 7, 5.6)):
        d.ball(x, y, r, r * 0.8, IRON)
    for x in (-6, 1, 7):
        with d.moved(x):
            d.slab([(1, 2), (-3, -5), (-0.5, -5), (-2, -11), (3, -3), (0.5, -3), (3, 2)], GOLD, tone=3)


def jackpot(d):
    d.slab([(-10, 8), (10, 8), (10, -9), (-10, -9)], CRIMSON, bevel=2)
    for x in (-6, 0, 6):
        d.box(x - 2.5, -3, 5, 7, SNOW, tone=3)
        d.stamp(x, 0.5, "ccc ..c .c. .c.", c=BRICK)
    d.box(-6, -7, 12, 2, GOLD)
    d.ball(0, 10, 2, 2, GOLD)


def arcade(d):
    """A machine of the time when a creature was eight pixels wide."""
    d.slab([(-8, 11), (8, 11), (8, 7), (6.5, 6), (6.5, -1), (9, -4), (9, -11), (-9, -11), (-9, -4), (-6.5, -1), (-6.5, 6), (-8, 7)], BERRY, bevel=1)
    d.box(-6, 7, 12, 3, GOLD)
    d.box(-5, -1, 10, 7, SHADOW, tone=0)
    d.stamp(0, 2.5, "..mm.. .mmmm. mimmim mmmmmm", m=MINT, i=INK)
    d.limb([(-4, -5), (-4, -3)], 0.6, 0.6, SNOW, crease=False)
    d.ball(-4, -2.5, 1.4, 1.4, CRIMSON)
    d.stamp(3.5, -4.5, "l.s", l=LEMON, s=SKY)


def up(thing, size=1.0, y=-6):
    """Something that grows for good."""

    def paint(d):
        scaled(thing, size, -3, y)(d)
        d.slab([(7, 11), (11.5, 5.5), (8.5, 5.5), (8.5, 0), (5.5, 0), (5.5, 5.5), (2.5, 5.5)], GRASS)

    return paint


def _tag(d):
    d.slab([(-8, 4), (0, 11), (7, 4), (7, -4), (0, 0 - 9), (-8, -4)], GOLD)
    d.hole(0, 6, 1.4, 1.4)
    d.stamp(-0.5, -1, "w..w ..w. .w.. w..w", w=BRICK)


def _sword(d):
    d.limb([(-4, 0), (5, 11)], 1.7, 0.8, SNOW)
    d.limb([(-5.5, 4), (-0.5, -0.5)], 1, 1, GOLD)
    d.limb([(-7, -3), (-4, 0)], 1.2, 1.2, WOOD)


def _star(d):
    points = []
    for k in range(10):
        far = 8 if k % 2 == 0 else 3.6
        points.append((far * sin(2 * pi * k / 10), 6 + far * cos(2 * pi * k / 10)))
    d.slab(points, GOLD)


def _book(d):
    d.slab([(-5, -1), (6, -1), (6, 1), (-5, 1)], BONE)
    d.slab([(-7, -2), (6, -2), (6, 0), (-5, 0), (-5, 2), (6, 2), (6, 13), (-5, 13), (-7, 11)], GRAPE)
    d.stamp(1, 8, ".ww. w..w ...w ..w. .... ..w.", w=WHITE)


def _thorns(d):
    for k in range(8):
        with d.moved(turn=45 * k):
            d.slab([(4, 2.4), (10, 0), (4, -2.4)], GRASS)
    d.ball(0, 0, 5.6, 5.6, GRASS)


def _clock(d):
    d.ball(0, 5, 8, 8, CRIMSON)
    d.ball(0, 5, 6, 6, SNOW)
    d.limb([(0, 5), (0, 9)], 0.7, 0.7, SHADOW, crease=False)
    d.limb([(0, 5), (3, 4)], 0.7, 0.7, SHADOW, crease=False)


SKILLS = {
    "placeholder": placeholder,
    "pebble": flying(projectiles.pebble, 1.45, 20, 0),
    "boomerang": flying(projectiles.boomerang, 1.1, 0, 0.1),
    "claw": claw,
    "gun": gun,
    "snowball": flying(projectiles.snowball, 1.3, 30, 0),
    "match": flying(projectiles.match, 1.25, 50, 0),
    "frying-pan": frying_pan,
    "banana": flying(projectiles.banana, 1.15, 20, 0),
    "fireflies": fireflies,
    "sugar-rush": sugar_rush,
    "lunch-box": lunch_box,
    "clover": clover,
    "spyglass": spyglass,
    "piggy-bank": piggy_bank,
    "icicle": flying(projectiles.icicle, 1.05, 45, 0.6),
    "pepper": pepper,
    "soda": soda,
    "rubber-ball": flying(projectiles.rubber_ball, 1.45, 25, 0),
    "snow-globe": flying(projectiles.snow_globe, 1.25, 0, 0),
    "egg": egg,
    "thick-skin": thick_skin,
    "sharp-teeth": sharp_teeth,
    "hot-sauce": hot_sauce,
    "boxing-glove": boxing_glove,
    "needle": needle,
    "wool-socks": wool_socks,
    "dice": dice,
    "tip-jar": tip_jar,
    "fireball": flying(projectiles.fireball, 0.95, -35),
    "beehive": beehive,
    "lightning": lightning,
    "twins": twins,
    "left-hand": left_hand,
    "garlic": garlic,
    "winter-coat": winter_coat,
    "popcorn": popcorn,
    "vampire-teeth": vampire_teeth,
    "evil-eye": evil_eye,
    "gunpowder": gunpowder,
    "battery": battery,
    "lucky-coin": lucky_coin,
    "allowance": allowance,
    "stomp": stomp,
    "ram": ram,
    "moons": moons,
    "bowling-ball": bowling_ball,
    "sprinkler": sprinkler,
    "disco-ball": disco_ball,
    "scythe": flying(projectiles.scythe, 0.78, 10, 0),
    "quick-paws": quick_paws,
    "hiccups": hiccups,
    "energy-bar": energy_bar,
    "royal-jelly": royal_jelly,
    "underdog": underdog,
    "temper": temper,
    "rings": rings,
    "meteorite": meteorite,
    "lava-burst": lava_burst,
    "laser": laser,
    "fireworks": fireworks,
    "tornado": flying(projectiles.tornado, 0.75, 0, 0),
    "comet": flying(projectiles.comet, 0.85, -140, 0),
    "ghost": ghost,
    "chain-reaction": chain_reaction,
    "phoenix-feather": phoenix_feather,
    "gravestone": gravestone,
    "genie-lamp": genie_lamp,
    "deep-freeze": deep_freeze,
    "deep-pockets": deep_pockets,
    "trophy": trophy,
    "arcade": arcade,
    "up-health": up(pickups.health),
    "up-armor": up(pickups.shield),
    "up-speed": up(pickups.speed),
    "up-damage": up(_sword),
    "up-coins": up(_star),
    "up-experience": up(_book),
    "up-discount": up(_tag, 0.8, 0),
    "up-drops": up(pickups.treasure, 0.9),
    "up-thorns": up(scaled(_thorns, 0.9, 0, 6)),
    "up-slots": up(scaled(deep_pockets, 0.8, 0, 6)),
    "up-rebirth": up(scaled(phoenix_feather, 0.85, 0, 6)),
    "up-talent": up(lambda d: _small_quib(d, 0, 3, 0.8)),
    "up-haste": up(_clock, 0.9),
    "up-luck": up(scaled(clover, 0.85, 0, 6)),
    "up-finale": up(scaled(fireworks, 0.85, 0, 6)),
}
SECRET = {
    "cork-storm": cork_storm,
    "blizzard": blizzard,
    "dragon": dragon,
    "earthquake": earthquake,
    "alpha": alpha,
    "black-hole": flying(projectiles.black_hole, 0.48, 0, 0),
    "pie": flying(projectiles.pie, 1.1, 0, 0),
    "solar-system": solar_system,
    "pandemonium": pandemonium,
    "confetti-cannon": confetti_cannon,
    "lance": flying(projectiles.lance, 0.62, 45, 0),
    "gold-rain": gold_rain,
    "windmill": windmill,
    "thunderstorm": thunderstorm,
    "jackpot": jackpot,
}
