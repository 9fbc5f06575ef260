"""The stage on which the game ends: a curtain that closes from both sides, and what lies before it."""

from math import pi, sin

from drawing import Drawing
from palette import *
from scenery import mixed
from sheet import Sheet

FOLDS = 48  # pixels after which they repeat


def cloth(x):
    """Its colour in a column: deep folds, and light from the left."""
    fold = 0.5 + 0.5 * sin(2 * pi * x / 24 + 0.9 * sin(2 * pi * x / FOLDS))
    for height, colour in ((0.16, WINE), (0.34, mixed(WINE, BRICK, 0.5)), (0.68, BRICK), (0.9, mixed(BRICK, RED, 0.5))):
        if fold < height:
            return colour
    return RED


def curtain():
    """Drawn tiled: only its hem stands still."""
    d = Drawing()
    for x in range(FOLDS):
        colour = cloth(x)
        for y in range(14, 24):
            d.pixels[x, y] = colour
        for y in range(10, 14):
            d.pixels[x, y] = (ORANGE, AMBER, LEMON, ORANGE)[y - 10] if colour != WINE else BARK
        for y in range(2 + x % 2, 10):  # the fringe
            d.pixels[x, y] = BARK if x % 3 == 2 else ORANGE if colour == WINE or y < 5 else AMBER
    return d


def pelmet():
    """Hangs before it from above, in half circles."""
    d = Drawing()
    for x in range(FOLDS):
        hang = 9 * abs(sin(pi * x / 24)) ** 0.6
        for y in range(30):
            if y < 11 - hang:
                continue
            depth = y - (11 - hang)
            d.pixels[x, y] = LEMON if depth < 1 else AMBER if depth < 2 else ORANGE if depth < 3 else cloth(x + 9)
    return d


def boards():
    """The edge of the stage, seen from the first row."""
    d = Drawing()
    for x in range(FOLDS):
        for y in range(56):
            seam = (x + (24 if y > 44 else 0)) % FOLDS == 0
            if y < 30:  # the front, where the names pass by
                d.pixels[x, y] = TAN if y == 28 else INK if y == 29 else mixed(INK, BARK, 0.4 + y / 60)
            else:
                d.pixels[x, y] = BARK if seam else mixed(CLAY, TAN, 0.2 + 0.3 * (y - 30) / 26)
    d.ball(24, 29, 6, 5, GOLD)  # a footlight
    d.ball(24, 31, 3.6, 2.6, SNOW, tone=3, crease=False)
    return d


def spot():
    """Light on the boards, where the hero stands."""
    d = Drawing()
    for radius, strength in ((46, 0.25), (38, 0.4), (30, 0.6)):
        d.pixels |= {
            (x, y): faint(CREAM, strength)
            for x in range(-radius, radius)
            for y in range(-radius, radius)
            if ((x + 0.5) / radius) ** 2 + ((y + 0.5) / radius / 0.26) ** 2 <= 1
        }
    return d


def draw():
    sheet = Sheet("UI/FinalScenes/Stage")
    sheet.sprite("curtain", curtain(), border=(0, 12, 0, 0))
    sheet.sprite("pelmet", pelmet())
    sheet.sprite("boards", boards())
    sheet.sprite("spot", spot())
    sheet.save()
