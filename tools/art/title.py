"""The name of the game, and the room behind the menus."""

from math import cos, pi, sin

import quib
from drawing import Drawing
from enemies import CLASSES
from ground import Ground
from laboratory import bricks, night_sky, wallpaper, window
from motion import IDLE
from palette import *
from scenery import chance, mixed
from sheet import Sheet

# The room is larger than the smallest screen, which shows its lower middle.
WIDTH, HEIGHT = 960, 540
SIDE = (WIDTH - 640) // 2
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
                d.add(quib.features("open", [-4, 4]), *d.at(10, 58))
        x += width + 6
    for drop, far in ((20, 10), (96, 7), (140, 9)):  # it drips
        d.limb([(drop, -2), (drop, -4 - far)], 4, 2.6, matt, crease=False)
    return d.outlined(ABYSS).outlined(INK).outlined(INK)


def shelf(ground, x, y, wide, seed):
    """Toys nobody has taken home."""
    things = [creature for creature, height, *_ in CLASSES.values() if height < 30]
    for k, place in enumerate(range(x + 22, x + wide - 10, 40)):
        toy = Drawing()
        things[(seed + 4 * k) % len(things)](toy, IDLE[0])
        ground.lay(toy.outlined(), place + 8 * chance(place, seed), y + 6)
    ground.fill(x, y - 8, wide, 14, BARK)
    ground.fill(x, y - 5, wide, 10, CLAY)
    ground.fill(x, y + 4, wide, 2, TAN)


def room():
    """Where the levels are chosen: the moon looks in, and a lamp is still on. Its left side stays calm for the menu."""
    ground = Ground(WIDTH, HEIGHT, WHITE)
    wallpaper(ground, 0, HEIGHT)
    ground.lay(lambda d: window(d, night_sky), SIDE + 440, 176)
    shelf(ground, SIDE + 330, 316, 206, 1)
    for k, y in enumerate((250, 180, 110)):
        shelf(ground, SIDE + 548, y, 250, 3 * k)
        shelf(ground, -20, y, 150, 3 * k + 2)
    wall = Drawing()
    bricks(wall, WIDTH + 8, 18, 5)
    ground.lay(wall, 0, 0)
    ground.lamp(SIDE + 440, 200, 300, mixed(BLUE, SKY, 0.4), 0.6)
    ground.lamp(SIDE + 440, 40, 340, mixed(PINK, AMBER, 0.3), 0.35)
    picture = ground.lit((88, 80, 136), -90, -90)  # it goes on beyond the picture
    d = Drawing()
    d.pixels = {(x, HEIGHT - 1 - y): (*picture.getpixel((x, y)), 255) for x in range(WIDTH) for y in range(HEIGHT)}
    return d


def makers():
    """The sign of those who made the game: what winds up a toy."""
    d = Drawing()
    d.limb([(0, -34), (0, 4)], 4, 4, GOLD)
    for x in (-15, 15):
        d.ball(x, 14, 16, 14, GOLD)
    d.limb([(-15, 14), (15, 14)], 6, 6, GOLD, crease=False)
    for x in (-17, 17):
        d.hole(x, 14, 7, 5)
    for y in (-32, -24):
        d.box(3, y - 2, 8, 5, GOLD)
    return d.outlined().outlined(INK)


def draw():
    sheet = Sheet("UI/Title")
    sheet.sprite("logo", logo())
    sheet.sprite("makers", makers())
    sheet.sprite("room", room())
    sheet.save()
