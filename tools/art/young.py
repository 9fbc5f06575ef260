"""The young of common enemies, who run beside them in crowds: the same look, but smaller."""

from bosses import death_knight
from enemies import CLASSES
from motion import animate
from palette import *
from sheet import Sheet


def small(creature, size):
    def drawn(d, pose):
        with d.moved(wide=size, high=size):
            creature(d, pose)

    return drawn


# name: whose child it is, and how large beside it
CHILDREN = {
    "Fledgling": ("SwoopBird", 0.85),
    "Chick": ("Ostrich", 0.75),
    "Sprout": ("Mushroom", 0.75),
    "Freshman": ("Novice", 0.85),
    "Acolyte": ("BurningMage", 0.8),
    "Shade": ("Specter", 0.8),
    "Icebox": ("FridgeMan", 0.6),
    "ToyTank": ("Tank", 0.7),
    "DeskLamp": ("Watcher", 0.8),
}
YOUNG = {"Squire": (small(death_knight, 0.42), 24, GRAPE, ())}
for name, (parent, size) in CHILDREN.items():
    creature, height, blood, _ = CLASSES[parent]
    YOUNG[name] = (small(creature, size), round(height * size), blood, ())


def draw():
    for name, (creature, height, blood, extras) in YOUNG.items():
        sheet = Sheet(f"Transitions/{name}")
        animate(sheet, creature, height, blood, extras)
        sheet.save()
