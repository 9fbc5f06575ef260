"""The name of the game, and the room behind the menus."""

from math import cos, pi, sin

import novice
from bosses import BOSSES
from drawing import Drawing
from effects import disc
from enemies import CLASSES
from laboratory import bricks
from scenery import chance, fill, veil
from motion import IDLE
from palette import *
from sheet import Sheet

WIDTH, HEIGHT = 640, 360
THICK = 10


def arc(x, y, rx, ry, start, end, steps=18):
    """Points on an ellipse, from one angle to another in turns."""
    angles = [2 * pi * (start + (end - start) * k / steps) for k in range(steps + 1)]
    return [(x + rx * cos(a), y + ry * sin(a)) for a in angles]


# Letters as strokes, 60 pixels high.
LETTERS = {
    "Q": (62, [arc(24, 30, 21, 23, 0, 1), [(32, 18), (47, 2)]]),
    "u": (50, [[(10, 40), (10, 20), *arc(24, 20, 14, 14, 0.5, 1), (38, 40)], [(38, 20), (39, 6)]]),
    "i": (22, [[(9, 38), (9, 7)]]),
    "b": (50, [[(9, 58), (9, 8)], arc(24, 21, 15, 15, 0, 1)]),
}


def logo():
    d = Drawing()
    x = 0
    matt = (ABYSS, TEAL, MINT, MINT)
    for letter in "Quib":
        width, strokes = LETTERS[letter]
        with d.moved(x, 0):
            for stroke in strokes:
                d.limb(stroke, THICK, THICK, matt, crease=False)
            for stroke in strokes:  # light runs along the upper left of each tube
                shine = [(a - 3.5, b + 3.5) for a, b in stroke]
                d.limb(shine, 1.6, 1.6, JELLY, tone=3, crease=False)
            if letter == "i":
                d.ball(9, 58, 9, 8, matt)
                d.add(novice.features("open", [-4, 4]), *d.at(10, 58))
        x += width + 6
    for drop, far in ((20, 10), (96, 7), (140, 9)):  # it drips
        d.limb([(drop, -2), (drop, -4 - far)], 4, 2.6, matt, crease=False)
    return d.outlined(ABYSS).outlined(INK).outlined(INK)


def shelf(d, y, seed):
    """Toys nobody has taken home, in the dark."""
    things = [*CLASSES.values(), *BOSSES.values()]
    x = 18
    while x < WIDTH - 10:
        creature, height, *_ = things[int(len(things) * chance(x, seed))]
        if height < 50:
            toy = Drawing()
            with toy.moved(x, y + 6):
                creature(toy, IDLE[0])
            d.add(veil(toy, INK, 0.62))
        x += 34 + int(30 * chance(x, seed, 2))
    fill(d, 0, y, WIDTH, 2, SLATE)
    fill(d, 0, y - 5, WIDTH, 5, DUSK)
    fill(d, 0, y - 6, WIDTH, 1, INK)


def room():
    d = Drawing()
    fill(d, 0, 0, WIDTH, HEIGHT, NIGHT)
    for column in range(0, WIDTH, 40):
        fill(d, column, 0, 1, HEIGHT, INK)
    for k, radius in enumerate((230, 170, 110)):  # a lamp over the table
        light = Drawing()
        disc(light, radius, (NIGHT, DUSK, SLATE)[k])
        d.add(veil(light, NIGHT, (0.75, 0.6, 0.72)[k]), WIDTH // 2, 190)
    for k, y in enumerate((250, 178, 106)):
        shelf(d, y, k)
    wall = Drawing()
    bricks(wall, WIDTH + 8, 18, 5)
    d.add(veil(wall, INK, 0.35))
    d.pixels = {(x, y): colour for (x, y), colour in d.pixels.items() if 0 <= x < WIDTH and 0 <= y < HEIGHT}
    return d


def draw():
    sheet = Sheet("UI/Title")
    sheet.sprite("logo", logo())
    sheet.sprite("room", room())
    sheet.save()
