"""Pictures that don't move: shadows under what stands, and the colour maps of hits and states."""

from PIL import Image

from drawing import Drawing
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


def draw():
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
