"""Who fights for the player. They are of the same jelly as its creature, so nobody takes them for an enemy."""

from enemies import bumblebee, eyes
from motion import animate, body
from palette import *
from sheet import Sheet


def hatchling(d, pose):
    """Just out of the egg, with a piece of it still on its head."""
    with body(d, pose):
        d.ball(0, 5, 6.4, 5.4, JELLY)
        eyes(d, 2, 5.5, pose, gap=4, tall=2, angry=False)
        d.stamp(2, 2.4, "ii" if pose.reach < 0.5 else "iii wiw", i=ABYSS, w=WHITE)
        d.ball(-0.5, 8.6, 5.4, 3.6, BONE, above=0)
        d.stamp(-0.5, 8.4, "w.w.w.w.w.", w=WHITE)


def wisp(d, pose):
    """A small light that has risen from a grave."""
    with d.moved(0, 7 + 1.5 * pose.swing()), body(d, pose):
        for i in range(4):
            d.ball(-1.2 * i + pose.swing(0.2 * i), -3 * i + 3, 4 - 0.8 * i, 3.4 - 0.5 * i, JELLY, tone=1 + (i < 2))
        d.ball(0, 5, 6, 5.8, JELLY)
        d.ball(0.5, 5.4, 4, 3.8, JELLY, tone=3, crease=False)
        d.stamp(1.5, 6, "i..i i..i" if not pose.fear else "i..i", i=INK)
        d.stamp(1.5, 2.6, "ii ii" if pose.reach > 0 else "ii", i=ABYSS)


def bee(d, pose):
    """Wears the player's colour between its stripes: the hostile ones come by the thousand."""
    bumblebee(d, pose, JELLY)


CLASSES = {"PoringSmall": (hatchling, 12, JELLY), "Orb": (wisp, 16, JELLY), "BeeStinger": (bee, 12, JELLY)}


def draw():
    for name, (creature, height, blood) in CLASSES.items():
        sheet = Sheet(f"Transitions/{name}")
        animate(sheet, creature, height, blood)
        sheet.save()
