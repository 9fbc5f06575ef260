"""What follows a run: the pipe through which the creature swims from reward to reward, and the light behind new skills."""

from math import atan2, cos, hypot, pi

from drawing import Drawing
from effects import disc
from icons import LOCK
from palette import *
from sheet import Sheet


def pipe():
    """Glass between two rims of steel. Drawn sliced: the middle columns are all the same."""
    d = Drawing()
    for row in range(-16, 16):
        high = abs(row + 0.5)
        colour = INK if high > 15 else (STONE if row > 0 else SLATE) if high > 13 else INK if high > 12 else NIGHT
        if 9 < row < 12:
            colour = DUSK
        for column in range(-12, 12):
            d.pixels[column, row] = colour
    for left in (-12, 9):  # where it leaves the wall
        d.box(left, -16, 3, 32, TIN, crease=False)
    return d


def juice():
    """Fills the pipe up to where the creature is."""
    d = Drawing()
    for row in range(-12, 12):
        colour = FOAM if row == 11 else MINT if row > 5 else TEAL if row > -8 else ABYSS
        for column in range(-8, 8):
            d.pixels[column, row] = colour
    for row, inset in ((11, 4), (10, 2), (9, 1), (-12, 3), (-11, 1)):
        for column in range(8 - inset, 8):
            d.pixels.pop((column, row))
    return d


def distance(pipes, colours):
    """What stands behind the track: 160 pixels of pipes on the wall, which go on without a seam. Each pipe is its left
    side, its width and where its joints are."""
    rim, glass, shine = colours
    d = Drawing()
    for left, width, joints in pipes:
        for row in range(-90, 90):
            is_joint = any(0 <= row - joint < 8 for joint in joints)
            for column in range(left - 2 * is_joint, left + width + 2 * is_joint):
                inner = column - left
                d.pixels[column, row] = (rim if is_joint or inner in (0, width - 1) else shine if inner == 2 else glass)
    return d


def valve(is_open):
    """Sits round the pipe where a reward waits; its lamp tells whether somebody has come by."""
    d = Drawing()
    ramp = GOLD if is_open else STEEL
    d.box(-9, -20, 18, 40, ramp)
    d.box(-6, -17, 12, 34, ramp, tone=1, crease=False)
    for y in (-18, 17):
        for x in (-7, 6):
            d.dot(x + 0.5, y + 0.5, ramp[0])
    if is_open:
        d.ball(0, 0, 6, 6, JELLY)
        d.stamp(0, 0, "......w .....ww w...ww. ww.ww.. .www... ..w....", w=WHITE)
    else:
        d.ball(0, 0, 6.5, 6.5, SHADOW)
        d.stamp(0, 0, LOCK, w=FOG)
    return d.outlined()


def holder():
    """Carries a reward's cards over its valve."""
    d = Drawing()
    d.box(-2, 0, 4, 8, STEEL)
    return d.outlined()


def secret():
    d = Drawing()
    d.stamp(0, 0, ".www. wwwww ww.ww ...ww ..www ..ww. ..ww. ..... ..ww. ..ww.", w=AMBER)
    return d.outlined(INK)


def coin():
    d = Drawing()
    d.ball(0, 0, 7, 7, GOLD)
    d.stamp(0, 0, ".ww. w... w... .ww.", w=BARK)
    return d.outlined()


RAYS = 8
TURNS = 8  # frames until each ray stands where the next one did


def rays(step):
    """Turn slowly behind a card, in the colour of its quality."""
    d = Drawing()
    for row in range(-56, 56):
        for column in range(-56, 56):
            x, y = column + 0.5, row + 0.5
            far = hypot(x, y)
            if far < 55 and cos(RAYS * atan2(y, x) + 2 * pi * step) > 0.1:
                d.pixels[column, row] = faint(WHITE, 0.55 if far < 30 else 0.4 if far < 42 else 0.22)
    return d


def flash():
    d = Drawing()
    disc(d, 30, faint(WHITE, 0.5))
    disc(d, 24, WHITE)
    return d


def draw():
    sheet = Sheet("UI/Results")
    sheet.sprite("pipe", pipe(), border=(4, 15, 4, 15))
    sheet.sprite("juice", juice(), border=(2, 11, 6, 11))
    sheet.sprite("far", distance([(-70, 9, (20, -60)), (-28, 15, (50, -30)), (38, 7, (-5,))], (DUSK, NIGHT, DUSK)), (160, 180))
    sheet.sprite("near", distance([(-52, 20, (-10, 64)), (20, 12, (30, -76))], (SLATE, NIGHT, DUSK)), (160, 180))
    sheet.sprite("valve-closed", valve(False))
    sheet.sprite("valve-open", valve(True))
    sheet.sprite("holder", holder())
    sheet.sprite("secret", secret(), (24, 24))
    sheet.sprite("coin", coin())
    for i in range(TURNS):
        sheet.sprite(f"rays-{i}", rays(i / TURNS))
    sheet.sprite("flash", flash())
    sheet.save()
