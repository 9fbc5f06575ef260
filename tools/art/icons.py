"""Icons: skills, what kind a skill is, faces of units, states, cards, arrows, and the buttons of pads."""

from itertools import product
from math import pi, sin

import bosses
import doubles
import enemies
import grown
import innate
import helpers
import quib
import pickups
import young
from cards import SECRET, SIZE, SKILLS, placeholder, scaled
from drawing import Drawing
from motion import IDLE
from palette import *
from scenery import mixed
from sheet import Sheet

# The kinds of a skill: a sign of 7 by 7 and the colour of its badge.
TAGS = {
    "firearm": (STEEL, "....... wwwwwww wwwwww. ww.w... ww..... ww..... ......."),
    "directed": (EMBER, "...w... ...ww.. wwwwww. wwwwwww wwwwww. ...ww.. ...w..."),
    "homing": (CRIMSON, "..www.. .w...w. w..w..w w.www.w w..w..w .w...w. ..www.."),
    "ice": (WATER, "...w... .w.w.w. ..www.. wwwwwww ..www.. .w.w.w. ...w..."),
    "fire": (FLAME, "...w... ..ww... ..www.. .wwwww. .wwwww. .ww.ww. ..www.."),
    "aoe": (GOLD, "..www.. .w...w. w.....w w..w..w w.....w .w...w. ..www.."),
    "summon": (HIDE, "..www.. .wwwww. wwwwwww w.www.w ..w.w.. wwwwwww .wwwww."),
    "passive": (MOULD, "...w... ..www.. .wwwww. wwwwwww ...w... ...w... ..www.."),
    "curse": (GRAPE, ".wwwww. w.www.w wwwwwww .ww.ww. ..www.. ..w.w.. ......."),
    "dark": (SHADOW, "..www.. .www... www.... www.... www...w .wwwww. ..www.."),
    "food": (CRIMSON, "...w... ..w.... .ww.ww. wwwwwww wwwwwww .wwwww. ..w.w.."),
    "satelite": (BERRY, ".....ww ..wwww. .wwww.. .wwww.. .wwww.. wwww... ww....."),
    "chaos": (GRAPE, "w.....w .w.w.w. ..www.. .ww.ww. ..www.. .w.w.w. w.....w"),
    "shotgun": (STEEL, "....... wwwwwww ....... wwwwwww www.... ww..... ......."),
    "pierce": (TIN, "......w ....ww. ...www. w.www.. .www... ..w.... .w.w..."),
    "money": (GOLD, "...w... ..wwww. .w.w... ..www.. ...w.w. .wwww.. ...w..."),
    "boomerang": (EMBER, "...w... ..www.. ..www.. .ww.ww. .ww.ww. ww...ww ww...ww"),
    "electricity": (GOLD, "...www. ..www.. .www... .wwwww. ...ww.. ..ww... ..w...."),
    "random": (BERRY, ".wwwww. w.www.w wwwwwww www.www wwwwwww w.www.w .wwwww."),
    "evolution": (JELLY, "w.w.w.. w.w.w.w wwwwwww w...www wwwwww. .wwww.. .wwww.."),
}


def badge(ramp, sign, light=WHITE):
    d = Drawing()
    d.slab(
        [(-5, 6), (5, 6), (6, 5), (6, -5), (5, -6), (-5, -6), (-6, -5), (-6, 5)], (ramp[0], ramp[0], ramp[1], ramp[2])
    )
    d.stamp(0.5, 0.5, sign, w=light)
    return d


def greyed(colour):
    bright = 0.3 * colour[0] + 0.59 * colour[1] + 0.11 * colour[2]
    greys = (INK, NIGHT, DUSK, SLATE, STONE, FOG)
    return greys[min(5, int(bright / 256 * 6))][:3] + colour[3:]


# Faces that don't sit on top of the figure, or are too big for an icon: their middle, and their size in the icon.
HEADS = {
    "FridgeMan": (0, 26, 0.72),
    "BigGuy": (2, 49, 0.6),
    "Scorpotaur": (10, 50, 0.9),
    "DeathKnight": (4, 58, 0.75),
    "Vakar": (2, 60, 0.7),
    "Vakar2": (2, 56, 0.8),
    "SpiderSummoner": (1, 9, 0.8),
    "Ostrich": (5, 24, 1),
    "CatBot": (27, 42, 0.6),
    "Mower": (20, 27, 0.55),
    "HereticTower": (1, 63, 0.65),
    "Tank": (3, 15, 0.8),
    "Novice": (1, 17, 0.95),
    "RewoundBear": (4, 50, 0.6),
    "BroodMother": (26, 41, 0.6),
    "ColdFridge": (3, 52, 0.5),
    "StarPupil": (3, 57, 0.62),
    "TinGeneral": (7, 50, 0.5),
    "QueenBee": (11, 57, 0.65),
    "OldFridge": (2, 34, 0.65),
    "VakarsDouble": (2, 60, 0.7),
    "IceLady": (3, 58, 0.48),
    "NightCat": (4, 53, 0.5),
    "Vakar3": (1, 66, 0.8),
    "Vakar4": (1, 64, 0.7),
    "Vakar5": (1, 68, 0.6),
    "WholeClass": (0, 59, 0.68),
    "Floodlight": (6, 37, 0.65),
    "Racer": (11, 44, 0.8),
    "Puffball": (1, 20, 0.55),
    "Poltergeist": (2, 21, 0.78),
    "NightOwl": (-2, 25, 0.88),
}


def face(name, creature):
    """The head of a unit, cut out of its idle picture; small units are shown whole."""
    x, y, size = HEADS.get(name, (0, 0, 1))
    d = Drawing()
    with d.moved(-x * size, -y * size, wide=size, high=size):
        creature(d, IDLE[0])
    d = d.outlined()
    return cut_out(d) if name in HEADS else cut_out(d, *middle(d))


def middle(d):
    """Of what an icon shows: all of a small figure, and of a larger one the upper right, where its face is."""
    return [max((min(axis) + max(axis) + 1) // 2, max(axis) + 1 - SIZE // 2) for axis in zip(*d.pixels)]


def cut_out(d, x=0, y=0):
    """As much as an icon shows, (x, y) in its middle."""
    half = SIZE // 2
    whole = {(i - x, j - y): colour for (i, j), colour in d.pixels.items()}
    d.pixels = {(i, j): colour for (i, j), colour in whole.items() if -half <= i < half and -half <= j < half}
    return d


def hyphenated(name):
    return "".join(f"-{c.lower()}" if c.isupper() and i else c.lower() for i, c in enumerate(name))


# Cards by quality, from the plainest to the finest.
QUALITIES = {"d": STEEL, "c": GRASS, "b": WATER, "a": GRAPE, "s": GOLD}
CARD = (32, 32)


def card(ramp, floor=DUSK, rim=2, inner=None):
    d = Drawing()
    w, h = CARD[0] / 2, CARD[1] / 2
    d.slab(
        [(-w + 2, h), (w - 2, h), (w, h - 2), (w, -h + 2), (w - 2, -h), (-w + 2, -h), (-w, -h + 2), (-w, h - 2)],
        ramp,
        tone=0,
    )
    d.slab(
        [
            (-w + 2, h - 1),
            (w - 2, h - 1),
            (w - 1, h - 2),
            (w - 1, -h + 2),
            (w - 2, -h + 1),
            (-w + 2, -h + 1),
            (-w + 1, -h + 2),
            (-w + 1, h - 2),
        ],
        ramp,
        crease=False,
    )
    d.box(-w + 1 + rim, -h + 1 + rim, CARD[0] - 2 - 2 * rim, CARD[1] - 2 - 2 * rim, (floor,) * 4, crease=False)
    if inner:
        d.stamp(0, 0, inner, w=ramp[2])
    return d


LOCK = "..wwww.. .w....w. .w....w. wwwwwwww wwwwwwww www..www wwwwwwww wwwwwwww"
DIGITS = {
    1: ".w. ww. .w. .w. www", 2: "ww. ..w .w. w.. www", 3: "ww. ..w .w. ..w ww.", 4: "w.w w.w www ..w ..w",
    5: "www w.. ww. ..w ww.", 6: ".ww w.. ww. w.w .w.", 7: "www ..w .w. .w. .w.", 8: ".w. w.w .w. w.w .w.",
    9: ".w. w.w .ww ..w ww.", 0: ".w. w.w w.w w.w .w.",
}  # fmt: skip


def number(value, colour=WHITE):
    d = Drawing()
    digits = [int(c) for c in str(value)]
    for i, digit in enumerate(digits):
        d.stamp(4 * i - 2 * (len(digits) - 1), 0, DIGITS[digit], w=colour)
    return d


# What players can call their decks by, in the order of the names in the languages.
DECKS = [
    TAGS["fire"][1], TAGS["ice"][1], TAGS["electricity"][1], TAGS["curse"][1], TAGS["dark"][1], TAGS["food"][1],
    "...w... ...w... wwwwwww .wwwww. ..www.. .ww.ww. .w...w.", ".ww.ww. wwwwwww wwwwwww wwwwwww .wwwww. ..www.. ...w...",
    TAGS["pierce"][1], TAGS["money"][1], TAGS["boomerang"][1], TAGS["random"][1], TAGS["satelite"][1], TAGS["homing"][1],
    "....... ..www.. .w...w. w..w..w .w...w. ..www.. .......", "....... w..w..w w..w..w wwwwwww wwwwwww .wwwww. .......",
    "..w.w.. w.w.w.w w.....w ..www.. .wwwww. .ww.ww. .......", TAGS["passive"][1],
    ".www... w...w.. w...w.. .www... ..w.... ..www.. ..ww...", "..www.. .ww.ww. ....ww. ...ww.. ...w... ....... ...w...",
]  # fmt: skip
PLUS = "..w.. ..w.. wwwww ..w.. ..w.."

# The wallpaper behind each of the five decks: what is printed on it, in which colour, and the paper.
WALLPAPERS = [
    (DECKS[6], STONE, NIGHT), (TAGS["ice"][1], SKY, mixed(NIGHT, BLUE, 0.2)), (TAGS["fire"][1], CORAL, WINE),
    (TAGS["dark"][1], PINK, mixed(NIGHT, PLUM, 0.6)), (TAGS["passive"][1], LIME, mixed(PINE, MOSS, 0.2)),
]  # fmt: skip


def wallpaper(sign, print_, paper):
    """A tile with two signs, drawn so faintly that cards stay easy to read on it."""
    d = Drawing()
    size = 36
    d.pixels = {(x, y): paper for x in range(size) for y in range(size)}
    for x, y in ((9, 9), (27, 27)):
        d.stamp(x, y, sign, w=mixed(paper, print_, 0.2))
    return d


def stamped(rows, colour=WHITE):
    d = Drawing()
    d.stamp(0, 0, rows, w=colour)
    return d


def cards(sheet):
    for letter, ramp in QUALITIES.items():
        states = {
            "active": card(ramp),
            "hover": card((ramp[0], ramp[2], ramp[3], WHITE), SLATE),
            "pressed": card((INK, ramp[0], ramp[1], ramp[2]), NIGHT, rim=3),
            "disabled": card(ramp, NIGHT).recoloured(greyed),
            "selected": card((WHITE, ramp[2], ramp[3], WHITE), SLATE, rim=3),
            "locked": card((INK, INK, ramp[0], ramp[1]), NIGHT, inner=LOCK),
            "hidden": card((INK, NIGHT, DUSK, SLATE), NIGHT),
            "lockeddb-selected": card((WHITE, ramp[0], ramp[1], ramp[2]), NIGHT, inner=LOCK),
            "addeddb-selected": card((WHITE, TEAL, MINT, FOAM), DUSK),
            "addeddb-pressed": card((INK, ABYSS, TEAL, MINT), NIGHT, rim=3),
        }
        for state, drawing in states.items():
            sheet.sprite(f"{letter}-card-holder-{state}", drawing, CARD)
    for level in (2, 4, 6, 8):
        drawing = card(IRON, NIGHT, inner=LOCK).add(number(level, AMBER), 9, -9)
        sheet.sprite(f"locked-{level}-active", drawing, CARD)


ARROWS = {"T": 90, "TL": 135, "L": 180, "BL": 225, "B": 270, "BR": 315, "R": 0, "TR": 45}
ARROW_COLOURS = {"blue": WATER, "green": GRASS, "grey": TIN, "orange": FLAME, "pink": CRIMSON, "magenta": BERRY}

# The buttons of pads: place of the button, and what stands on it for each family.
BUTTONS = {
    "action-bottom-row-1": {"XBOX": (GRASS, "A"), "Switch": (TIN, "B"), "PS": (WATER, "x"), "SteamDeck": (TIN, "A")},
    "action-bottom-row-2": {"XBOX": (CRIMSON, "B"), "Switch": (TIN, "A"), "PS": (CRIMSON, "o"), "SteamDeck": (TIN, "B")},
    "action-top-row-1": {"XBOX": (WATER, "X"), "Switch": (TIN, "Y"), "PS": (BERRY, "s"), "SteamDeck": (TIN, "X")},
    "action-top-row-2": {"XBOX": (GOLD, "Y"), "Switch": (TIN, "X"), "PS": (GRASS, "t"), "SteamDeck": (TIN, "Y")},
    "d-pad-up": "up", "d-pad-down": "down", "d-pad-left": "left", "d-pad-right": "right",
    "left-shoulder-1": "L", "right-shoulder-1": "R", "center-1": "-", "center-2": "+",
}  # fmt: skip
SIGNS = {
    "A": ".w. w.w www w.w w.w", "B": "ww. w.w ww. w.w ww.", "X": "w.w w.w .w. w.w w.w", "Y": "w.w w.w .w. .w. .w.",
    "x": "w...w .w.w. ..w.. .w.w. w...w", "o": ".www. w...w w...w w...w .www.", "s": "wwwww w...w w...w w...w wwwww",
    "t": "..w.. .w.w. .w.w. w...w wwwww", "L": "w.. w.. w.. w.. www", "R": "ww. w.w ww. w.w w.w",
    "-": "...... wwwwww ......", "+": "wwwwww ...... wwwwww ...... wwwwww",
}  # fmt: skip


def button(kind, family, held):
    d = Drawing()
    what = BUTTONS[kind]
    if isinstance(what, dict):
        ramp, sign = what[family]
        d.ball(0, 0, 7, 7, STEEL if not held else IRON)
        d.stamp(0, 0, SIGNS[sign], w=ramp[1 if held else 3])
    elif kind.startswith("d-pad"):
        turn = {"up": 0, "left": 90, "down": 180, "right": 270}[what]
        d.box(-2.5, -7, 5, 14, IRON)
        d.box(-7, -2.5, 14, 5, IRON)
        with d.moved(turn=turn):
            d.box(-2.5, 2, 5, 5, TIN if not held else STEEL)
    else:
        d.slab([(-8, -4), (8, -4), (8, 2), (5, 5), (-5, 5), (-8, 2)], STEEL if not held else IRON)
        d.stamp(0, 0, SIGNS[what], w=FOG if held else WHITE)
    return d.outlined()


def all_of(address, drawings, size, **options):
    sheet = Sheet(f"Icons/{address}")
    for name, drawing in drawings.items():
        sheet.sprite(name, drawing, size, **options)
    sheet.save()


def drawn(paint):
    d = Drawing()
    paint(d)
    return d.outlined()


def endless(d):
    eight = [(8.5 * sin(pi * i / 16), 4.5 * sin(pi * i / 8)) for i in range(33)]
    d.limb(eight, 1.7, 1.7, GOLD)


def draw():
    skill, tag, small = (SIZE, SIZE), (13, 13), (18, 18)
    secret = {name: drawn(paint) for name, paint in SECRET.items()}
    all_of("Skills", {name: drawn(paint) for name, paint in (SKILLS | innate.ICONS).items()} | secret, skill)
    all_of("SecretSkills", secret, skill)

    badges = {name: badge(ramp, sign) for name, (ramp, sign) in TAGS.items()}
    grey = {name: drawing.recoloured(greyed) for name, drawing in badges.items()}
    chosen = {name: badge((ramp[1], ramp[2], ramp[3], WHITE), sign) for name, (ramp, sign) in TAGS.items()}
    lock = badge(SHADOW, ".www... .w.w... wwwww.. ww.ww.. wwwww.. ....... .......", FOG)
    all_of("Tags", badges, tag)
    states = {"default": badges, "selected": chosen, "disabled": grey}
    named = {f"{state}-{name}": d for state, group in states.items() for name, d in group.items()}
    all_of("TooltipTags", badges | named, tag)
    states = {"activated": badges | {"locked-tag": lock}, "unactive": grey | {"locked-tag": lock}}
    named = {f"{state}-{name}": d for state, group in states.items() for name, d in group.items()}
    all_of("Decbuilder/SecretPanel/tags", named, tag)

    units = enemies.CLASSES | bosses.BOSSES | helpers.CLASSES
    own = grown.GROWN | grown.HALF_GROWN | doubles.DOUBLES | doubles.COUSINS | young.YOUNG
    faces = {hyphenated(name): face(name, creature) for name, (creature, *_) in units.items()}
    faces |= {name: face(name, creature) for name, (creature, *_) in own.items()}
    faces |= {name: cut_out(quib.dressed(name), y=14) for name in CREATURES}
    faces["ava-placeholder"] = drawn(placeholder)
    faces["endless"] = drawn(endless)
    all_of("Avatars", faces, skill)
    all_of(
        "Statuses",
        {"shield": drawn(scaled(pickups.shield, 1, 0, -7)), "speed": drawn(scaled(pickups.speed, 1, 0, -7))},
        small,
    )

    for address in ("CardHolders", "DisabledCardHolders", "DeckBuilderCardHolders"):
        sheet = Sheet(f"Icons/{address}")
        cards(sheet)
        sheet.save()
    holders = {}
    for design, rim in enumerate((2, 3, 4), 1):
        holders[f"holder-{design}-default"] = card(IRON, NIGHT, rim)
        holders[f"holder-{design}-hover-enough-cards"] = card(JELLY, DUSK, rim)
        holders[f"holder-{design}-hover-locked"] = card(STEEL, NIGHT, rim)
        holders[f"holder-{design}-hover-unlocked"] = card(GOLD, DUSK, rim)
    all_of("Decbuilder/SecretPanel/holders", holders, CARD)
    decks = {f"icons-deck-names-white-{i}": stamped(rows) for i, rows in enumerate(DECKS, 1)}
    wanted = {f"{letter}-wanted": stamped(PLUS, ramp[2]) for letter, ramp in QUALITIES.items()}
    all_of("Deckbuilder/Decks", decks | wanted | {"free": stamped("...", WHITE)}, (9, 9))
    papers = Sheet("UI/Decks")
    for i, paper in enumerate(WALLPAPERS, 1):
        papers.sprite(f"wallpaper-{i}", wallpaper(*paper))
    papers.save()

    arrows = {}  # round the icon that they belong to, whose middle is their pivot
    for name, turn in ARROWS.items():
        d = Drawing()
        with d.moved(turn=turn):
            d.slab([(13, 6), (25, 0), (13, -6), (16, 0)], WATER)
        arrows[f"{name}-0"] = d.outlined()
    all_of("HUD/Arrows", arrows, None)
    plate = Drawing()  # behind signs at the picture's edge, like those of the display: nothing that stands in the room
    half = 9
    for x, y in product(range(-half, half), repeat=2):
        rim = sum(edge in (-half, half - 1) for edge in (x, y))
        if rim < 2:
            plate.pixels[x, y] = FOG if rim else NIGHT
    all_of("HUD/MarkerPlate", {"square": plate}, None)
    swatches = {}
    for name, ramp in ARROW_COLOURS.items():
        swatches[name] = d = Drawing()
        d.pixels = {(x - 2, 0): colour for x, colour in enumerate((LINES[ramp[2]], *ramp[1:]))}
    all_of("HUD/ArrowColors", swatches, None)

    timer = {}
    for name, width in (("bg_timer", 30), ("bg_timer_boss", 64)):
        timer[name] = d = Drawing()
        d.box(-width / 2, -6, width, 12, IRON, crease=False)
        d.box(-width / 2 + 1, -5, width - 2, 10, SHADOW, tone=1, crease=False)
    all_of("HUD/TimerBlock/TextBackground", timer, None, border=(3, 3, 3, 3))

    for family in ("XBOX", "Switch", "PS", "SteamDeck"):
        sheet = Sheet(f"ControllerIcons/{family}")
        for kind in BUTTONS:
            for state, held in (("unactive", False), ("hold", True)):
                sheet.sprite(f"{state}-{kind}", button(kind, family, held), small)
                if family == "PS" and kind == "center-2":
                    sheet.sprite(f"{state}-{kind}-ps4", button(kind, family, held), small)
        sheet.save()
