"""The young of common enemies, who run beside them in crowds: most have the same look, but smaller."""

from enemies import CLASSES, feet, specter, swoop_bird
from grown import night_owl
from motion import animate, body
from palette import *
from sheet import Sheet


def small(creature, size):
    def drawn(d, pose):
        with d.moved(wide=size, high=size):
            creature(d, pose)

    return drawn


def repainted(creature, colours):
    def drawn(d, pose):
        creature(d, pose)
        d.pixels = {place: colours.get(colour, colour) for place, colour in d.pixels.items()}

    return drawn


def squire(d, pose):
    """Has grown into neither his pot nor his shield."""
    feet(d, pose, 2.8, STEEL, size=2)
    with body(d, pose):
        strike, back = max(0, pose.reach), max(0, -pose.reach)
        hand = 6 + 5 * strike - 4 * back, 9 + 5 * back + 7 * pose.magic
        with d.moved(*hand, turn=60 + 40 * back - 70 * strike):
            d.limb([(0, 0), (9, 0)], 1.3, 0.8, TIN)
        d.limb([(3, 9), hand], 1.7, 1.8, IRON)
        d.slab([(-5, 2), (5, 2), (5, 11), (-5, 11)], IRON)
        for side in (-1, 1):
            d.limb([(side * 5, 19), (side * 9, 20.5), (side * 9.5, 25)], 2, 0.5, HIDE)
        d.ball(0, 15.5, 7.4, 7, BONE)
        d.stamp(2, 15, "iiiiiiii ivppppvi ivvvvvvi iiiiiiii" if not pose.fear else "iiiiiiii", i=INK, v=VIOLET, p=PINK)
        d.ball(-3.5 + 4 * back, 6.5 + 2 * back, 4.4, 5, GRAPE)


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
YOUNG = {"Squire": (squire, 24, GRAPE, ()), "Owlet": (small(night_owl, 0.65), 20, WOOD, ())}
# The quick ones, in colours that none of their kin has.
YOUNG["Swift"] = (repainted(small(swoop_bird, 0.8), {DUSK: PLUM, BLUE: VIOLET, SKY: PINK}), 13, BERRY, ())
YOUNG["Gust"] = (repainted(small(specter, 0.75), {FOG: BLUE, MIST: SKY}), 17, WATER, ())
for name, (parent, size) in CHILDREN.items():
    creature, height, blood, _ = CLASSES[parent]
    YOUNG[name] = (small(creature, size), round(height * size), blood, ())


def draw():
    for name, (creature, height, blood, extras) in YOUNG.items():
        sheet = Sheet(f"Transitions/{name}")
        animate(sheet, creature, height, blood, extras)
        sheet.save()
