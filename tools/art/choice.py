"""What stands around before a run: the stage for the creature, and the wire of lamps that the levels are."""

from math import cos, pi, sin

from drawing import Drawing
from effects import disc
from palette import *
from sheet import Sheet


def station(lit):
    """A toy roundabout without horses; bulbs run round its rim. Like the creature on it and the light above them it is
    shown three times as large as drawn."""
    d = Drawing()
    d.ball(0, -4, 21, 6, WOOD if lit else IRON, tone=1)
    d.ball(0, 0, 21, 6, GOLD if lit else STEEL, tone=1)
    d.ball(0, 0.4, 19, 5, JELLY if lit else SHADOW, tone=1, crease=False)
    d.ball(0, 0.4, 14, 3.4, JELLY if lit else SHADOW, tone=2, crease=False)
    for k in range(9):
        angle = pi * (1 + (k + 0.5) / 9)
        d.dot(20.5 * cos(angle), 6 * sin(angle) - 2, (LEMON if k % 2 else WHITE) if lit else SLATE)
    return d.outlined(INK)


def beam():
    """Light from above, thinner the higher it is; it ends where it meets the roundabout."""
    d = Drawing()
    for column in range(-20, 20):
        foot = round(-5 * (1 - ((column + 0.5) / 20) ** 2) ** 0.5)
        for row in range(foot, 81):
            inside = 20 - 0.16 * max(0, row) - abs(column + 0.5)
            if inside > 0:
                strength = 0.2 if inside > 3 else 0.11
                d.pixels[column, row] = faint(FOAM, strength * (1 - max(0, row) // 5 * 5 / 80))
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
