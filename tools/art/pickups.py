"""What lies about to be taken: bright, round, hopping, with a glint that calls the eye."""

from math import cos, pi, sin

from drawing import Drawing
from palette import *
from projectiles import burst
from sheet import Sheet


def health(d):
    d.ball(-3.2, 8.5, 4, 4, CRIMSON)
    d.ball(3.2, 8.5, 4, 4, CRIMSON, crease=False)
    d.slab([(-7, 7.5), (7, 7.5), (0, 0)], CRIMSON, tone=2, crease=False)
    d.slab([(7, 7.5), (3.5, 7.5), (-1, 1), (0, 0)], CRIMSON, tone=1, crease=False)
    d.stamp(-3.5, 9.5, ".ww ww. w..", w=WHITE)


def speed(d):
    d.slab([(1, 14), (-6, 6), (-1, 6), (-3, 0), (6, 8), (1, 8), (4, 14)], GOLD)
    d.line([(0.5, 12.5), (-3, 7.5)], WHITE)


def shield(d):
    d.slab([(-6.5, 12), (0, 14), (6.5, 12), (6, 5), (0, 0), (-6, 5)], TIN)
    d.slab([(-4.5, 10.5), (0, 12), (4.5, 10.5), (4, 6), (0, 2.5), (-4, 6)], WATER)
    d.stamp(-1.5, 9, "ww w.", w=WHITE)


def explosive(d):
    d.ball(0, 5.5, 6, 5.6, (INK, SLATE, STONE, FOG))
    d.limb([(-5, 5), (0, 4), (5, 5)], 1, 1, CRIMSON, tone=2, crease=False, inside=True)
    d.stamp(-2.5, 8, ".ww w..", w=MIST)
    d.box(-2, 10, 4, 2.5, STEEL)
    d.line([(0, 12.5), (2, 14.5), (4, 14)], TAN)
    d.ball(5, 14.5, 1.9, 1.9, FLAME)
    d.dot(5, 14.5, WHITE)


def _coin(d, x, y):
    d.ball(x, y, 4.9, 5, GOLD, tone=0)
    d.ball(x, y, 3.9, 4, GOLD)
    d.limb([(x + 0.2, y + 1.5), (x + 0.2, y - 1.5)], 0.6, 0.6, GOLD, tone=1, crease=False)


def coins(d):
    _coin(d, 3.5, 4)
    _coin(d, -3, 4.5)
    _coin(d, 0.5, 9)


def treasure(d):
    d.box(-8, 0, 16, 7, WOOD)
    d.slab([(-8, 7), (8, 7), (7, 12), (-7, 12)], WOOD)
    for x in (-7, 5):
        d.box(x, 0, 2, 11, GOLD)
    d.limb([(-7, 7), (7, 7)], 0.8, 0.8, GOLD, tone=3)
    d.ball(0, 6.4, 2, 2.2, GOLD)
    d.dot(0, 6, INK)


def flower(d):
    d.limb([(0, 0), (0.5, 7)], 0.8, 0.8, GRASS)
    d.ball(-3, 3, 2.6, 1.4, GRASS, turn=-25)
    for i in range(5):
        angle = 2 * pi * (i / 5 + 0.05)
        d.ball(0.5 + 3.6 * cos(angle), 10.5 + 3.4 * sin(angle), 2.5, 2.4, BERRY)
    d.ball(0.5, 10.5, 2, 2, GOLD, tone=3)


def phone(d):
    d.slab([(-7, 0), (7, 0), (5, 7), (-5, 7)], CRIMSON)
    d.ball(0, 3.5, 2.8, 2.4, BONE)
    d.dot(0, 3.5, SLATE)
    d.limb([(-6, 8), (-3, 10.5), (3, 10.5), (6, 8)], 1.9, 1.9, CRIMSON)


def goose(d):
    d.ball(0, 4.5, 7, 4.6, SNOW)
    d.limb([(-5, 6), (-8, 8.5)], 2, 0.8, SNOW)
    d.limb([(4, 6), (4.5, 12)], 2, 1.9, SNOW)
    d.ball(5, 13, 2.7, 2.5, SNOW)
    d.slab([(7, 12), (10.5, 12), (7, 14.5)], FLAME)
    d.stamp(5.5, 13.5, "i", i=INK)
    d.limb([(-3, 4.5), (1.5, 3.5)], 1.8, 1, SNOW, tone=2)


def _stall(d, cloth):
    """A counter under a striped awning: here one can buy something."""
    d.box(-7, 4, 14, 8, SHADOW, tone=1)
    for x in (-8, 7):
        d.box(x, 4, 1, 8, HIDE, tone=2, crease=False)
    d.box(-8, 0, 16, 5, WOOD)
    d.box(-9, 4, 18, 1, HIDE, tone=3, crease=False)
    for i, (left, right) in enumerate(((-9, -5), (-5, -2), (-2, 2), (2, 5), (5, 9))):
        ramp = SNOW if i % 2 else cloth
        d.slab([(left, 11), (right, 11), (0.8 * right, 16), (0.8 * left, 16)], ramp, tone=2, crease=False)
        d.box(left, 10, right - left, 1, ramp, tone=1, crease=False)


def shop_levelup(d):
    _stall(d, GRAPE)
    d.stamp(0, 7.5, "..l.. lllll .lll. .l.l.", l=LEMON)


def shop_drop(d):
    _stall(d, WATER)
    for x, fruit in ((-4, CRIMSON), (0, GOLD), (4, GRASS)):
        d.ball(x, 6, 1.6, 1.6, fruit, tone=2, crease=False)


DROPS = {
    "health": (health, CRIMSON),
    "speed": (speed, GOLD),
    "shield": (shield, WATER),
    "explosive": (explosive, FLAME),
    "coins": (coins, GOLD),
    "treasure": (treasure, GOLD),
    "flower": (flower, BERRY),
    "phone": (phone, CRIMSON),
    "goose": (goose, BONE),
    "shop-levelup": (shop_levelup, BERRY),
    "shop-drop": (shop_drop, WATER),
}


def lying(thing, height=0.0, wide=1.0, shadow=6.0):
    """In a light of its own: many things lie about, but this one is worth a detour."""
    d = Drawing()
    with d.moved(0, 2 + height, wide=wide, high=1 / wide):
        thing(d)
    d = d.outlined()
    d.glow(0, 0, shadow, shadow * 0.42, faint(INK, 0.45))
    d.glow(0, 1, 1.7 * shadow, 1.1 * shadow, faint(AMBER, 0.26))
    d.glow(0, 1, 2.4 * shadow, 1.6 * shadow, faint(AMBER, 0.12))
    return d


def glint(d, step):
    """A star that runs over the thing in the first half of the cycle."""
    if step < 0.5:
        size = sin(2 * pi * step)
        x, y = -5 + 20 * step, 14 - 8 * step
        d.stamp(x, y, ".w. www .w." if size > 0.6 else "w", w=WHITE)
    return d


def draw():
    for name, (thing, ramp) in DROPS.items():
        sheet = Sheet(f"Pickups/{name}")
        falling = [(22, 0.9), (15, 0.88), (6, 0.92), (0, 1.25), (3, 0.92), (4, 0.95), (0, 1.12), (0, 0.98)]
        sheet.clip("in", [lying(thing, height, wide, 7 - height / 6) for height, wide in falling], 16)
        idle = []
        for i in range(12):
            height = max(0, 2.4 * sin(2 * pi * i / 12))
            idle.append(glint(lying(thing, height, 1 + 0.03 * cos(4 * pi * i / 12), 7 - height / 3), i / 12))
        sheet.clip("idle", idle, 10, loop=True)
        taken = [lying(thing, 3, 0.8), lying(thing, 9, 0.62)]
        sheet.clip("out", taken + [Drawing().add(d, 0, 14) for d in burst(ramp, 6, pieces=8)], 18)
        sheet.save()
