"""The 32 colours of the game, and how they go together.

A ramp is what a surface is painted with: (line, shade, base, light), dark to bright. Shadows lean towards violet and
lights towards yellow, so that things of different colour seem to stand in the same room.
"""


def _rgb(text):
    return tuple(int(text[i : i + 2], 16) for i in (0, 2, 4)) + (255,)


# Greys, from the deepest corner of the laboratory to a spark.
INK, NIGHT, DUSK, SLATE = _rgb("17122b"), _rgb("241f40"), _rgb("332d55"), _rgb("4b4672")
STONE, FOG, MIST, WHITE = _rgb("6e6c94"), _rgb("9aa0c0"), _rgb("cbd5e3"), _rgb("fffdf2")
# The player, and whatever helps the player.
ABYSS, TEAL, MINT, FOAM = _rgb("15394e"), _rgb("1f9094"), _rgb("53e0b0"), _rgb("c6ffd6")
WINE, BRICK, RED, CORAL = _rgb("43173c"), _rgb("98284c"), _rgb("e2494f"), _rgb("ff946e")
ORANGE, AMBER, LEMON = _rgb("e8722e"), _rgb("ffb730"), _rgb("fff283")
BARK, CLAY, TAN, CREAM = _rgb("38213a"), _rgb("87504c"), _rgb("cd8f62"), _rgb("f8d6a6")
PINE, MOSS, LEAF, LIME = _rgb("132d3b"), _rgb("37744a"), _rgb("74b446"), _rgb("cbe85e")
BLUE, SKY = _rgb("3f72d6"), _rgb("80ccf7")
PLUM, VIOLET, PINK = _rgb("4b2673"), _rgb("8e4dc4"), _rgb("ea8bdb")

JELLY = (ABYSS, TEAL, MINT, FOAM)
CRIMSON = (WINE, BRICK, RED, CORAL)
EMBER = (WINE, RED, ORANGE, AMBER)
FLAME = (BRICK, ORANGE, AMBER, LEMON)
GOLD = (BARK, ORANGE, AMBER, LEMON)
WOOD = (BARK, BARK, CLAY, TAN)
HIDE = (BARK, CLAY, TAN, CREAM)
WARM = (BARK, CLAY, ORANGE, AMBER)  # between dust and fire
GRASS = (PINE, MOSS, LEAF, LIME)
MOULD = (PINE, ABYSS, MOSS, LEAF)
WATER = (DUSK, BLUE, SKY, WHITE)
DENIM = (NIGHT, DUSK, BLUE, SKY)
GRAPE = (INK, PLUM, VIOLET, PINK)
BERRY = (PLUM, VIOLET, PINK, WHITE)
SHADOW = (INK, NIGHT, DUSK, SLATE)
IRON = (INK, DUSK, SLATE, STONE)
STEEL = (NIGHT, SLATE, STONE, FOG)
TIN = (DUSK, STONE, FOG, MIST)
BONE = (DUSK, FOG, MIST, WHITE)
SNOW = (DUSK, MIST, WHITE, WHITE)

# The player's creatures. They differ in lightness or in their lower side, too, for those who can't tell red from green.
CREATURES = {
    "Quib": JELLY,
    "Flurry": (DUSK, SKY, MIST, WHITE),
    "Auntie": GOLD,
    "Roo": (BARK, CREAM, CLAY, TAN),
    "Pippin": GRASS,
    "Cinder": (INK, ORANGE, STONE, AMBER),
    "Jolt": (BARK, AMBER, LEMON, WHITE),
    "Bubbles": BERRY,
    "Ramona": GRAPE,
}

# The next darker colour of each: for creases where parts meet, and for the line round a figure.
DARKER = {
    WHITE: MIST, MIST: FOG, FOG: STONE, STONE: SLATE, SLATE: DUSK, DUSK: NIGHT, NIGHT: INK, INK: INK,
    FOAM: MINT, MINT: TEAL, TEAL: ABYSS, ABYSS: PINE, PINE: INK,
    CORAL: RED, RED: BRICK, BRICK: WINE, WINE: INK,
    LEMON: AMBER, AMBER: ORANGE, ORANGE: BRICK,
    CREAM: TAN, TAN: CLAY, CLAY: BARK, BARK: INK,
    LIME: LEAF, LEAF: MOSS, MOSS: ABYSS,
    SKY: BLUE, BLUE: DUSK,
    PINK: VIOLET, VIOLET: PLUM, PLUM: NIGHT,
}  # fmt: skip

LINES = {
    **dict.fromkeys((WHITE, MIST, FOG), DUSK), **dict.fromkeys((STONE, SLATE, DUSK, NIGHT, INK), INK),
    **dict.fromkeys((FOAM, MINT, TEAL), ABYSS), **dict.fromkeys((ABYSS, PINE), INK),
    **dict.fromkeys((CORAL, RED, BRICK, ORANGE), WINE), WINE: INK, **dict.fromkeys((LEMON, AMBER), BARK),
    **dict.fromkeys((CREAM, TAN, CLAY), BARK), BARK: INK, **dict.fromkeys((LIME, LEAF, MOSS), PINE),
    **dict.fromkeys((SKY, BLUE), NIGHT), **dict.fromkeys((PINK, VIOLET), WINE), PLUM: INK,
}  # fmt: skip


def faint(colour, opacity):
    """The colour as a veil; opacity from 0 to 1."""
    return colour[:3] + (round(255 * opacity),)


def darker(colour, steps=1):
    for _ in range(steps):
        colour = DARKER.get(colour, colour)
    return colour
