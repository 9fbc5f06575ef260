"""The board of the endless mode: plates for its rows, medals for the best three, and the signs on its buttons."""

from drawing import Drawing
from hud import sign
from palette import *
from sheet import Sheet

# Rim, light, floor and shade of a plate.
PLATES = {
    "row": (INK, SLATE, DUSK, NIGHT),
    "gold": (BARK, LEMON, ORANGE, CLAY),
    "silver": (NIGHT, MIST, STONE, SLATE),
    "bronze": (BARK, TAN, CLAY, BARK),
}
OWN_RIM = AMBER  # of the player's own plates
MEDALS = {"gold": GOLD, "silver": BONE, "bronze": HIDE}
UP = "...w... ..www.. .wwwww. wwwwwww ..www.. ..www.. ..www.."


def plate(rim, light, floor, shade):
    """18 pixels high, cut at the corners; a row of any width is made of it."""
    d = Drawing()
    wide, high = 16, 18
    for column in range(wide):
        for row in range(high):
            colour = floor
            if column in (0, wide - 1) or row in (0, high - 1):
                colour = rim
            elif row == 1:
                colour = light
            elif row == high - 2:
                colour = shade
            d.pixels[column - wide // 2, high // 2 - 1 - row] = colour
    for column in (-wide // 2, wide // 2 - 1):
        for row in (-high // 2, high // 2 - 1):
            d.pixels.pop((column, row))
    return d


def medal(ramp):
    """On two ribbons, with the light from the upper left."""
    d = Drawing()
    for x, lean in ((-3, -1), (2, 1)):
        for step in range(5):
            for width in range(2):
                d.pixels[x + width + (lean if step > 2 else 0), -3 - step] = (RED, BRICK)[width]
    d.ball(0, 1, 5, 5, ramp)
    return d.outlined(INK)


def face():
    """Of somebody without a picture."""
    d = Drawing()
    d.ball(0, 3, 5, 5, STEEL)
    d.slab([(-9, -8), (-7, -4), (-3, -2.5), (3, -2.5), (7, -4), (9, -8)], STEEL)
    return d.outlined(INK)


def draw():
    sheet = Sheet("UI/Leaderboard")
    for name, colours in PLATES.items():
        sheet.sprite(name, plate(*colours), border=(4, 4, 4, 4))
        sheet.sprite(f"{name}-own", plate(OWN_RIM, *colours[1:]), border=(4, 4, 4, 4))
    for name, ramp in MEDALS.items():
        sheet.sprite(f"medal-{name}", medal(ramp))
    sheet.sprite("face", face())
    sheet.sprite("up", sign(UP))
    sheet.sprite("down", sign(" ".join(reversed(UP.split()))))
    sheet.sprite("info", sign(".ww. .ww. .... www. .ww. .ww. .ww. wwww"))
    sheet.save()
