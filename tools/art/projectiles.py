"""What flies. Everything of the player's is bright and friendly; what hurts the player is violet or red with a hot core.
Each flies to the right: the program turns it."""

from math import cos, pi, sin

from drawing import Drawing
from palette import *
from sheet import Sheet


def burst(ramp, size, frames=6, pieces=7):
    """A flash, and bits that fly apart and melt away; for whatever breaks."""
    drawn = []
    for i in range(frames):
        done = i / (frames - 1)
        d = Drawing()
        if i < 2:
            d.ball(0, 0, size * (1 + 0.35 * i), size * (1 + 0.35 * i), ramp, tone=3)
        if i == 1:
            d.hole(0, 0, size * 0.9, size * 0.9)
        for k in range(pieces):
            if i:
                angle = 2 * pi * k / pieces + 0.5 * (k % 3)
                far = size * (1.1 + 1.1 * done**0.6) * (0.8 + 0.1 * ((k * 5) % 4))
                r = 0.4 * size * (1 - done) * (1 if k % 2 else 0.7) + 0.4
                d.ball(far * cos(angle), far * sin(angle), r, r, ramp, tone=3 if k % 3 else 2)
        drawn.append(d)
    return drawn


def pebble(d, step):
    with d.moved(turn=-360 * step):
        d.ball(0, 0, 6, 5, SNOW)
        d.ball(2.2, -1, 1.4, 1.2, SNOW, tone=1, crease=False)
        d.ball(-2.5, 1.2, 0.9, 0.9, SNOW, tone=1, crease=False)


def boomerang(d, step):
    with d.moved(turn=-360 * step):
        d.limb([(-7.5, -6), (0, 4.5), (7.5, -6)], 2.4, 2.2, FLAME)
        for x in (-5.6, 5.6):
            d.ball(x, -3.4, 1.5, 1.5, CRIMSON, tone=2, crease=False)
        d.ball(0, 3.4, 1.3, 1.3, BONE, tone=3, crease=False)


def icicle(d, step):
    d.slab([(-9, 0), (-5, -3.6), (4, -2.6), (11, 0), (4, 2.6), (-5, 3.6)], WATER)
    d.limb([(-5, 0.8), (6, 0.4)], 0.7, 0.5, WATER, tone=3, crease=False)
    glint = -6 + 14 * step
    d.stamp(glint, 0.5, ".w. www .w.", w=WHITE)


def seed(d, step):
    d.ball(0, 0, 5.2, 3.5, (MOSS, LEAF, LIME, LEMON))
    d.limb([(-4, 0), (-8, 1.6 * sin(2 * pi * step))], 0.9, 0.5, GRASS)
    d.stamp(1, 0.2, "iwiw", i=PINE, w=WHITE)


def fireball(d, step):
    for i in range(4):
        sway = sin(2 * pi * (step + i / 4))
        d.ball(-5 - 3.2 * i, 2.2 * sway, 4.6 - i, 4.2 - i, FLAME, tone=1)
    d.ball(0, 0, 7.6, 7, FLAME, tone=1)
    d.ball(0.8, 0.2, 6, 5.5, FLAME, tone=2, crease=False)
    d.ball(1.8 + 0.6 * sin(2 * pi * step), 0.6, 3.6, 3.2, FLAME, tone=3, crease=False)
    d.ball(2.6, 0.8, 1.5, 1.4, BONE, tone=3, crease=False)


def moon(d, step):
    d.ball(0, 0, 7.6, 7.6, (SLATE, TAN, CREAM, WHITE))
    for x, y, r in ((3, 2.4, 1.6), (-2.4, -2.6, 1.9), (3.2, -3.2, 1)):
        d.ball(x, y, r, r, HIDE, tone=2, crease=False)
    sparkle = 2 * pi * step
    d.stamp(9 * cos(sparkle), 9 * sin(sparkle), ".w. www .w.", w=LEMON)


def sting(d, step):
    d.slab([(-5, 0), (-3, -2), (7, 0), (-3, 2)], (BARK, ORANGE, AMBER, LEMON))
    d.ball(-4.5, 0, 2, 2, SHADOW)


def spore(d, step):
    throb = 0.5 * sin(2 * pi * step)
    for k in range(7):
        angle = 2 * pi * (k / 7 + 0.14 * step)
        d.ball(5.4 * cos(angle), 5.4 * sin(angle), 1.9, 1.9, GRAPE, tone=2)
    d.ball(0, 0, 5.4 + throb, 5.4 + throb, GRAPE)
    d.ball(-0.4, 0.4, 2.4 + throb, 2.4 + throb, BERRY, tone=3, crease=False)


# What the player's creatures are born with.


def spit(d, step):
    wobble = 0.12 * sin(2 * pi * step)
    d.limb([(-8, 0), (0, 0)], 0.6, 3.4, JELLY, tone=1)
    with d.moved(wide=1 + wobble, high=1 - wobble):
        d.ball(0, 0, 5.4, 5, JELLY)
        d.stamp(1.5, 1, "i.i", i=INK)


def snowball(d, step):
    with d.moved(turn=-360 * step):
        d.ball(0, 0, 7, 7, (BLUE, SKY, WHITE, WHITE))
        for x, y in ((3, 2), (-3, -3), (-1, 4)):
            d.ball(x, y, 1.3, 1.1, WATER, tone=2, crease=False)


def breath(d, step):
    for k in range(3):
        lick = 1.5 * sin(2 * pi * (step + k / 3))
        d.ball(-5 + 4.5 * k, lick, 5.5 - k, 5 - 0.8 * k, FLAME, tone=1 + k)
    d.ball(1.5, 0, 2, 1.8, BONE, tone=3, crease=False)


def banana(d, step):
    with d.moved(turn=-360 * step):
        d.limb([(-8, 4), (-4, -3), (4, -3), (8, 4)], 2.2, 2.2, (CLAY, AMBER, LEMON, WHITE))
        for x in (-8, 8):
            d.ball(x, 4.5, 1.4, 1.4, WOOD, tone=1)


def bubble(d, step):
    swell = 0.5 * sin(2 * pi * step)
    d.ball(0, 0, 7 + swell, 7 - swell, (VIOLET, PINK, PINK, WHITE), tone=1)
    d.ball(0, 0, 5.6 + swell, 5.6 - swell, BERRY, tone=2, crease=False)
    d.ball(-2, 2.2, 2, 1.5, BERRY, tone=3, crease=False)


def pip(d, step):
    with d.moved(turn=-360 * step):
        d.line([(1, 3), (3, 7)], MOSS)
        d.ball(0, 0, 4.6, 4.4, CRIMSON)
        d.dot(-1.5, 1.5, WHITE)


# address: what draws it, frames in its flight, frames per second, what it bursts into, how big
FLYING = {
    "pebble": (pebble, 8, 16, SNOW, 5),
    "boomerang": (boomerang, 8, 20, FLAME, 6),
    "icicle": (icicle, 6, 12, WATER, 6),
    "seed": (seed, 4, 12, (MOSS, LEAF, LIME, LEMON), 4),
    "fireball": (fireball, 6, 14, FLAME, 7),
    "moon": (moon, 8, 10, (SLATE, TAN, CREAM, WHITE), 7),
    "sting": (sting, 1, 10, GOLD, 4),
    "spore": (spore, 6, 12, GRAPE, 6),
    "spit": (spit, 6, 12, JELLY, 5),
    "snowball": (snowball, 8, 14, WATER, 6),
    "breath": (breath, 6, 16, FLAME, 5),
    "banana": (banana, 8, 20, GOLD, 6),
    "bubble": (bubble, 6, 10, BERRY, 6),
    "pip": (pip, 6, 18, CRIMSON, 4),
}


def warning_ray(sheet):
    """A tile of a line of light that runs from the source to the target; drawn over its whole length."""

    def tile(step, strength):
        d = Drawing()
        for column in range(-12, 12):
            on = (column - round(24 * step)) % 8 < 5
            for row in range(-strength, strength):
                edge = row in (-strength, strength - 1) and strength > 1
                d.pixels[column, row] = faint(RED, 0.55) if edge else CORAL if on else RED
        return d

    sheet.clip("start", [tile(0, 1), tile(0, 1), tile(0, 2)], 12)
    sheet.clip("channel", [tile(i / 6, 2) for i in range(6)], 12, loop=True)
    sheet.clip("end", [tile(0, 3), tile(0, 2), tile(0, 1)], 16)


ROCK = (WINE, BARK, CLAY, ORANGE)


def rock(d):
    d.ball(0, 0, 20, 19, ROCK)
    for x, y, r in ((-7, 5, 4), (6, -6, 5), (7, 8, 3), (-8, -8, 3)):
        d.ball(x, y, r, r * 0.9, ROCK, tone=1)
        d.ball(x + 0.7, y - 0.7, r * 0.6, r * 0.5, FLAME, tone=1, crease=False)


def meteor_sheet(sheet):
    """A burning rock, seen from above as it comes down."""
    falling = []
    for i in range(6):
        d = Drawing()
        for k in range(9):
            angle = 2.4 * k
            lick = 4 * sin(2 * pi * (i / 6 + k / 9))
            d.ball(14 * cos(angle), 14 * sin(angle) + 10 + lick, 11, 12, FLAME, tone=1)
            d.ball(10 * cos(angle), 10 * sin(angle) + 8 + lick, 9, 9, FLAME, tone=2, crease=False)
        rock(d)
        falling.append(d.outlined())
    sheet.clip("move", falling, 14, loop=True)

    # It hits at once; the rock then lies there and cools until it is gone.
    d = Drawing()
    rock(d)
    d = d.outlined()
    cooling = [d, d, *(d.recoloured(lambda colour, i=i: faint(darker(colour), 1 - i / 8)) for i in range(8))]
    sheet.clip("end", cooling, 10, events={"bounce": 0.04})


def wave_sheet(sheet):
    """The front of a shock wave: dust along the ground; the puffs it leaves are effects."""

    def drawn(step):
        d = Drawing()
        for k in range(5):
            lift = 1.2 * sin(2 * pi * (step + k / 5))
            d.ball(2 - 0.7 * (k - 2) ** 2, 4 * (k - 2), 3 + lift, 3 + lift, HIDE, tone=3 if k % 2 else 2)
        return d

    sheet.clip("move", [drawn(i / 6) for i in range(6)], 14, loop=True)


def draw():
    for name, (thing, count, speed, bits, size) in FLYING.items():
        sheet = Sheet(f"Projectiles/{name}")
        frames = []
        for i in range(count):
            d = Drawing()
            thing(d, i / count)
            frames.append(d.outlined())
        sheet.clip("move", frames, speed, loop=True)
        sheet.clip("end", burst(bits, size), 18)
        sheet.save()
    for name, fill in {"meteor": meteor_sheet, "wave": wave_sheet, "warning_ray": warning_ray}.items():
        sheet = Sheet(f"Projectiles/{name}")
        fill(sheet)
        sheet.save()
