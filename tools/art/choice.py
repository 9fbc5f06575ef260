"""What stands around before a run: the stage for the creature, and the wire of lamps that the levels are."""

from math import cos, pi, sin

from drawing import Drawing
from effects import disc
from palette import *
from sheet import Sheet


def station(lit):
    """A toy roundabout without horses; bulbs run round its rim."""
    d = Drawing()
    d.ball(0, -9, 58, 15, IRON, tone=1)
    d.slab([(-58, -9), (58, -9), (58, 0), (-58, 0)], WOOD)
    d.ball(0, -9, 58, 15, WOOD, tone=2, crease=False)
    d.ball(0, 0, 58, 15, GOLD if lit else STEEL, tone=1, crease=False)
    d.ball(0, 1, 54, 13, (INK, TEAL, TEAL, MINT) if lit else SHADOW, tone=2, crease=False)
    d.ball(0, 1, 44, 10, (INK, MINT, MINT, FOAM) if lit else SHADOW, tone=1, crease=False)
    d.ball(0, 1, 30, 6.5, (INK, FOAM, FOAM, FOAM) if lit else SHADOW, tone=2, crease=False)
    for k in range(11):
        angle = pi * (1 + (k + 0.5) / 11)
        x, y = 57 * cos(angle), 14.5 * sin(angle) - 5
        d.ball(x, y, 2.2, 2.2, GOLD if lit else IRON, tone=(3 if k % 2 else 2) if lit else 1)
    return d.outlined(INK)


def beam():
    """Light from above, thinner the higher it is."""
    d = Drawing()
    for row in range(0, 150):
        half = 24 + 0.24 * (150 - row)
        for column in range(-60, 60):
            inside = half - abs(column + 0.5)
            if inside > 0:
                strength = 0.16 if inside > 8 else 0.09
                d.pixels[column, row] = faint(FOAM, strength * (0.45 + 0.55 * (1 - row / 150)))
    return d


def bulb(glass, spark=None, hot=False):
    """Hangs from the wire by a socket."""
    d = Drawing()
    d.box(-3, 5, 6, 5, GOLD if hot else IRON)
    d.ball(0, -1, 6.5, 7, glass)
    if spark:
        d.stamp(0, -1.5, "s...s .s.s. .s.s. ..s..", s=spark)
    return d.outlined(WHITE if hot else INK)


LAMPS = {
    "completed": ((ABYSS, TEAL, MINT, FOAM), WHITE),
    "next": ((BARK, ORANGE, AMBER, LEMON), WHITE),
    "locked": ((INK, NIGHT, DUSK, SLATE), STONE),
}


def wire():
    """A tile between two lamps."""
    d = Drawing()
    for column in range(-11, 11):
        sag = round(2.4 * cos(pi * column / 22))
        d.pixels[column, -sag] = INK
        d.pixels[column, 1 - sag] = SLATE
    return d


def wreath(ramp):
    d = Drawing()
    for side in (-1, 1):
        for k in range(7):
            angle = -pi / 2 + side * (0.3 + 0.38 * k)
            x, y = 13 * cos(angle), 13 * sin(angle)
            with d.moved(x, y, turn=(angle * 180 / pi) + side * 60):
                d.ball(0, 0, 4.4, 1.9, ramp, tone=3 if k % 2 else 2)
    return d.outlined()


def chosen():
    """Goes round the chosen tab."""
    d = Drawing()
    for side in (-1, 1):
        d.slab([(side * 3.5, -4), (0, 0), (-side * 3.5, -4)], FLAME)
    return d.outlined(INK)


def draw():
    sheet = Sheet("UI/Choice")
    sheet.sprite("station", station(True))
    sheet.sprite("station-locked", station(False))
    sheet.sprite("beam", beam())
    for name, (glass, spark) in LAMPS.items():
        sheet.sprite(f"lamp-{name}", bulb(glass, spark), size=(18, 22))
        sheet.sprite(f"lamp-{name}-hover", bulb(glass, spark, hot=True), size=(18, 22))
    sheet.sprite("wire", wire(), size=(22, 8))
    sheet.sprite("chosen", chosen())
    for name, ramp in {"gold": GOLD, "silver": BONE, "bronze": HIDE, "plain": STEEL}.items():
        sheet.sprite(f"wreath-{name}", wreath(ramp))
    sheet.save()

    halo = Sheet("Effects/UI/LampHalo")
    for name, colour, flicker in (("completed", MINT, 0), ("next", AMBER, 1)):
        frames = []
        for i in range(8):
            d = Drawing()
            swell = flicker * (1.6 * sin(2 * pi * i / 8))
            disc(d, 15 + swell, faint(colour, 0.14))
            disc(d, 10.5 + swell, faint(colour, 0.24))
            frames.append(d)
        halo.clip(name, frames if flicker else frames[:1], 8, loop=True, size=(36, 36))
    halo.save()
