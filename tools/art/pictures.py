"""Pictures that don't move: shadows under what stands, and the colour maps of hits and states."""

from math import cos, sin

from PIL import Image

from drawing import Drawing
from effects import disc, ring
from palette import *
from sheet import CONTENT, Sheet

SHADOWS = {"S": 7, "S2": 9, "MS": 11, "M": 13, "L": 18, "XL": 28}  # half their width

# A unit whose colours go through a map takes, for each brightness from dark to bright, the colour found there.
GRADIENTS = {
    "gradient-map": (WINE, BRICK, ORANGE, AMBER, LEMON, WHITE),  # haste
    "gradient-map1": (INK, DUSK, SLATE, STONE, FOG, MIST),  # whatever has none of its own
    "gradient-map2": (NIGHT, DUSK, BLUE, BLUE, SKY, WHITE),  # shield
    "gethit-gradient-map": (BRICK, RED, CORAL, CORAL, CREAM, WHITE),  # hit again and again
    "gethit-gradient-map3": (FOAM, WHITE),  # a first, hard hit
    "frozen-gradient-map": (DUSK, BLUE, SKY, SKY, MIST, WHITE),
}


def explosion():
    """What the player's creature leaves on the ground when it bursts, and what pulls its drops together again."""
    scorch, field, puddles = Drawing(), Drawing(), Drawing()
    disc(scorch, 46, faint(INK, 0.35), ragged=0.3)
    disc(field, 54, faint(MINT, 0.10))
    ring(field, 54, 1, faint(FOAM, 0.8))
    for k in range(12):
        ring(field, 48, 1, faint(MINT, 0.8), start=k / 12, part=0.04)
    for k in range(9):
        angle, far = 2.4 * k, 12 + 4 * k
        drop = Drawing()
        disc(drop, 3 + k % 4, faint(TEAL, 0.7))
        puddles.add(drop, round(far * cos(angle)), round(0.8 * far * sin(angle)))
    return {"scorch": scorch, "field": field, "puddles": puddles}


def glow():
    """The light of the player's creature on the floor: it shows where it is in a crowd."""
    d = Drawing()
    for k, radius in enumerate((34, 27, 20)):
        disc(d, radius, faint(MINT, 0.06 + 0.06 * k))
    return d


def draw():
    sheet = Sheet("Units/Player")
    for name, drawing in explosion().items():
        sheet.sprite(name, drawing)
    sheet.sprite("glow", glow())
    sheet.save()

    sheet = Sheet("Units/Shadows")
    for name, size in SHADOWS.items():
        d = Drawing()
        d.glow(0, 0, size * 0.86, size * 0.36, faint(INK, 0.55))
        d.glow(0, 0, size, size * 0.43, faint(INK, 0.3))
        sheet.sprite(name, d)
    sheet.save()

    for name, colours in GRADIENTS.items():
        picture = Image.new("RGBA", (256, 1))
        for x in range(256):
            at = x / 255 * (len(colours) - 1)
            lower, part = colours[int(at)], at % 1
            upper = colours[min(int(at) + 1, len(colours) - 1)]
            picture.putpixel((x, 0), tuple(round(a + (b - a) * part) for a, b in zip(lower, upper)))
        path = CONTENT / f"Gradients/{name}.png"
        path.parent.mkdir(parents=True, exist_ok=True)
        picture.save(path)
