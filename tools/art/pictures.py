"""Pictures that don't move: shadows under what stands, and the colour maps of hits and states."""

from PIL import Image

from drawing import Drawing
from effects import disc, frames, ring
from palette import *
from sheet import CONTENT, Sheet

SHADOWS = {"S": 7, "S2": 9, "MS": 11, "M": 13, "L": 18, "XL": 28}  # half their width

# A unit whose colours go through a map takes, for each brightness from dark to bright, the colour found there.
GRADIENTS = {
    "gradient-map": (WINE, BRICK, ORANGE, AMBER, LEMON, WHITE),  # haste
    "gradient-map1": (INK, DUSK, SLATE, STONE, FOG, MIST),  # whatever has none of its own
    "gradient-map2": tuple(faint(colour, 0.3) for colour in (STONE, FOG, MIST, WHITE)),  # too much of a ghost to be hit
    "gethit-gradient-map": (BRICK, RED, CORAL, CORAL, CREAM, WHITE),  # hit again and again
    "gethit-gradient-map3": (FOAM, WHITE),  # a first, hard hit
    "frozen-gradient-map": (DUSK, BLUE, SKY, SKY, MIST, WHITE),
}


def explosion(sheet):
    """What is seen when the player's creature bursts, and what pulls its drops together again."""
    shock = Drawing()  # as wide as the blast reaches
    for inner, colour in ((18, faint(MINT, 0.25)), (10, faint(FOAM, 0.5)), (4, WHITE)):
        ring(shock, 130 - inner / 2, inner / 2, colour)
    sheet.sprite("shock", shock)

    def closing(d, step):
        far = 62 * (1 - 0.75 * step)
        disc(d, far, faint(MINT, 0.08 + 0.08 * step))
        ring(d, far, 0.6, faint(MINT, 0.7 * (1 - step * step)))
        for k in range(9):
            ring(d, far - 5, 1.2, faint(FOAM, 0.7 - 0.4 * step), start=k / 9 + 0.35 * step, part=0.07, taper=True)

    sheet.clip("field", frames(12, closing), 14)

    def twinkle(d, step):
        reach = (1, 2, 3, 2, 1)[int(5 * step)]
        for side in range(-reach, reach + 1):
            for place in ((side, 0), (0, side)):
                d.pixels[place] = WHITE if abs(side) < reach else LEMON

    sheet.clip("twinkle", frames(5, twinkle), 12)


def specks(sheet):
    """What the player's creature spreads around it."""
    for name, rows in (("whiff", ".ll.. lwllm lllmm .mm.."), ("flake", "..s.. s.w.s .www. s.w.s ..s..")):
        d = Drawing()
        d.stamp(0, 0, rows, l=LIME, m=LEAF, w=WHITE, s=SKY)
        sheet.sprite(name, d)


def glow():
    """The light of the player's creature on the floor: it shows where it is in a crowd."""
    d = Drawing()
    for k, radius in enumerate((22, 29, 36)):
        d.glow(0, 2, radius, 0.72 * radius, faint(MINT, 0.18 - 0.06 * k))
    return d


def halo():
    """The rim of that light. It shines above all who stand in front of the creature, the tallest boss too, and seems to
    go round behind its back."""
    d = Drawing()
    for thick, colour in ((1, faint(FOAM, 0.65)), (2, faint(MINT, 0.35)), (3, faint(ABYSS, 0.25))):
        band = Drawing()
        band.glow(0, 2, 25 + thick, 18 + thick, colour)
        band.hole(0, 2, 26 - thick, 19 - thick)
        d.pixels = {**band.pixels, **d.pixels}
    d.pixels = {(x, y): colour for (x, y), colour in d.pixels.items() if y < 2 or abs(x + 0.5) > 14}
    return d


def draw():
    sheet = Sheet("Units/Player")
    explosion(sheet)
    specks(sheet)
    sheet.sprite("glow", glow())
    sheet.sprite("halo", halo())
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
