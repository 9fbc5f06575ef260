"""The laboratory on the day of the exam: desks in place of toys, and a paper on the floor that nobody has passed yet."""

from laboratory import aquarium, books, family, hopscotch
from scenery import *
from tilemap import Room

# A letter is 3 by 3 tiles. Furniture doesn't touch other furniture.
# o start, x where enemies may come from, s supplies, ? a surprise, l a lamp
PLAN = """
x..........x..........x
..BB...l.......l...AA..
.......................
.......................
..TT..TT..TTT..TT..TT..
.......................
.......................
..TT..TT.......TT..TT..
....s......o......?....
.......................
..TT..TT.......TT..TT..
.......................
.......................
..TT..TT..TTT..TT..TT..
.......................
...l.......s.......l...
x..........x..........x
"""
START = 11, 8


def desk(d, wide, deep, seed):
    """For two. What is cut into its top has been the right answer once."""
    for x in (5, wide - 11):
        d.box(x, 0, 6, 22, STEEL, crease=False)
    d.box(14, 4, wide - 28, 13, WOOD, bevel=2)
    for x in (wide * 0.28, wide * 0.72):  # satchels
        d.box(x - 12, 2, 24, 18, pick((CRIMSON, DENIM, GRASS, GRAPE), seed, x), bevel=2)
        d.box(x - 3, 8, 6, 5, GOLD)
    d.box(0, 20, wide, FRONT - 20, HIDE, bevel=2, crease=False)
    fill(d, 0, FRONT, wide, deep - 2, TAN)
    fill(d, 0, FRONT, wide, 2, CREAM)
    frame(d, 0, FRONT, wide, deep - 2, CLAY)
    for k, x in enumerate((wide * 0.25, wide * 0.73)):
        with d.moved(x, FRONT + deep * 0.45, turn=16 * chance(seed, k) - 8):
            d.slab([(-17, -6), (17, -6), (17, 6), (-17, 6)], SNOW, tone=2)
            for y in (-3, 0, 3):
                d.line([(-13, y), (4 + 8 * chance(seed, k, y), y)], BLUE)
        if chance(seed, k, 3) > 0.4:
            d.ball(x + 24, FRONT + deep * 0.6, 4, 4.4, CRIMSON)
            d.dot(x + 25, FRONT + deep * 0.6 + 6, LEAF)
        else:
            d.limb([(x + 20, FRONT + 4), (x + 29, FRONT + 10)], 1.2, 0.8, GOLD)


SIGNS = {
    "2": [(0, 19), (4, 24), (10, 23), (12, 17), (0, 0), (13, 0)],
    "5": [(12, 24), (1, 24), (0, 14), (8, 15), (12, 8), (8, 1), (0, 1)],
    "+": [(0, 11), (12, 11), (6, 11), (6, 17), (6, 5)],
    "=": [(0, 14), (12, 14), (12, 7), (0, 7)],
    "0": [(6, 24), (1, 18), (0, 8), (5, 0), (11, 6), (12, 17), (6, 24)],
    "/": [(0, 0), (12, 25)],
    "1": [(1, 18), (7, 24), (7, 0)],
}


def written(d, text, x, y, size, colour, thick=1.4):
    with d.moved(x, y, wide=size, high=size):
        for k, sign in enumerate(text):
            if sign in SIGNS:
                d.limb([(u + 19 * k, v) for u, v in SIGNS[sign]], thick, thick, (colour,) * 4, crease=False)


def paper(d):
    """The exam. Every run begins on it, and it has been marked already."""
    with d.moved(turn=5):
        d.slab([(-158, -110), (158, -110), (158, 88), (136, 110), (-158, 110)], (FOG, MIST, WHITE, WHITE), tone=2)
        d.slab([(136, 110), (136, 88), (158, 88)], (FOG, FOG, MIST, MIST), tone=1)
        for y in range(-96, 100, 16):
            fill_line = [(-156, y), (156, y)]
            d.line(fill_line, SKY)
        d.limb([(-124, -108), (-124, 108)], 0.8, 0.8, CRIMSON, tone=3, crease=False)
        written(d, "2+2=5", -100, 22, 1.9, INK)
        written(d, "5+0=1", -100, -62, 1.9, INK)
        for y in (46, -38):  # in red, with feeling
            d.limb([(74, y - 18), (112, y + 20)], 3, 2.4, (RED,) * 4, crease=False)
            d.limb([(112, y - 18), (74, y + 20)], 3, 2.4, (RED,) * 4, crease=False)
        written(d, "0/10", 66, -100, 1.1, RED, 2.2)
        d.line([(90 + 50 * cos(k / 6), -88 + 17 * sin(k / 6)) for k in range(39)], RED)


def plane(d):
    """It was meant for somebody in the first row."""
    d.slab([(-22, 12), (26, 0), (-14, 2)], SNOW, tone=2)
    d.slab([(-22, -12), (26, 0), (-14, -2)], SNOW, tone=1)
    d.line([(-14, 0), (25, 0)], FOG)


def chalk(d):
    d.limb([(-9, -2), (8, 3)], 2.4, 2.4, BONE)


def crumpled(d):
    d.ball(0, 0, 8, 7, BONE)
    d.line([(-5, 2), (0, -2), (4, 3)], FOG)


def floor(ground, at):
    for row, y in enumerate(range(0, ground.height, 48)):  # linoleum, and what shoes have done to it
        for column, x in enumerate(range(0, ground.width, 48)):
            tile = mixed(mixed(TEAL, FOG, 0.55), mixed(CREAM, FOG, 0.4), 0.85 * ((row + column) % 2))
            tile = mixed(tile, STONE, 0.25 + 0.2 * chance(row, column))
            ground.fill(x, y, 48, 48, tile)
            ground.fill(x, y, 48, 1, mixed(tile, INK, 0.35))
            ground.fill(x, y, 1, 48, mixed(tile, INK, 0.35))
            if chance(row, column, 1) < 0.2:
                ground.fill(x + 8, y + int(40 * chance(row, column, 2)), 26, 2, mixed(tile, INK, 0.25))
    ground.lay(paper, *at(*START), 0.72)
    for thing, column, row, turn, strength in (
        (plane, 7.5, 7.4, 30, 0.9), (plane, 15.4, 8.4, 200, 0.9), (plane, 11, 11.4, 80, 0.9), (pencil, 14.6, 6.8, -24, 0.85),
        (pencil, 6.6, 9.4, 70, 0.85), (family, 15.6, 4.6, 6, 0.6), (hopscotch, 11, 3.4, 90, 0.6), (plane, 17, 12, 10, 0.9),
    ):  # fmt: skip
        ground.lay(turned(thing, turn), *at(column, row), strength)


def back(ground, bottom, high):
    """Blackboards. He has written the same sentence on them a hundred times."""
    wall = mixed(CREAM, STONE, 0.45)
    ground.fill(0, bottom, ground.width, high, wall)
    ground.fill(0, bottom, ground.width, 26, mixed(TEAL, STONE, 0.5))
    ground.fill(0, bottom + 26, ground.width, 3, CLAY)

    def board(d):
        d.box(-150, 0, 300, 76, WOOD, bevel=3)
        fill(d, -144, 6, 288, 64, mixed(PINE, MOSS, 0.5))
        written(d, "2+2=5", -130, 30, 1.3, WHITE, 0.9)
        for y in (14, 22, 46, 56):
            for x in range(8, 130, 17):
                d.line([(x, y), (x + 4, y + 3), (x + 8, y), (x + 12, y + 2)], MIST)

    for part in (0.22, 0.5, 0.78):
        ground.lay(board, ground.width * part, bottom + 34)
    ground.fill(0, bottom, ground.width, 1, INK)


def lights(ground, at):
    for column, row in ((2.5, 6.4), (9, 4.2), (15.6, 6.4), (5.6, 11.4), (13, 11.8)):
        ground.window(*at(column, row), mixed(TEAL, SKY, 0.5), panes=(3, 1), size=(54, 70), slant=-0.7, strength=0.4)
    ground.lamp(*at(*START), 230, mixed(CREAM, AMBER, 0.3), 0.3)


def globe(d, step):
    """Turns towards whoever has not been asked yet."""
    d.ball(0, 2, 8, 3, WOOD)
    d.limb([(0, 3), (0, 11)], 1.6, 1.4, GOLD)
    d.ball(0, 21, 10, 10, (NIGHT, BLUE, SKY, WHITE))
    for k in range(3):
        angle = 2 * pi * (step + k / 3)
        if cos(angle) > -0.2:
            d.ball(8 * sin(angle), 22 - 4 * (k - 1), 1.5 + 3 * max(0, cos(angle)), 4, GRASS, inside=True, crease=False)
    d.limb([(-8, 12), (-12, 21), (-7, 31)], 1, 1, GOLD)


ROOM = Room(
    plan=PLAN,
    floor=floor,
    lights=lights,
    back=back,
    night=(104, 122, 140),
    dim=PINE,
    edge=(INK, PINE, mixed(TEAL, STONE, 0.5), FOG),
    furniture={"B": (books, None), "T": (desk, None), "A": (aquarium, "bubbles")},
    glows={"A": TEAL},
    lamp="globe",
    glow=mixed(AMBER, CREAM, 0.4),
    small=(chalk, crumpled, crayon(WATER), crumpled, crayon(CRIMSON), chalk, cube(GOLD)),
    clips={"globe": globe},
)
