"""The maps, in the map editor's form. A plan shows a map from above, one letter for 3 by 3 tiles; themes say what floor,
walls and things on the ground look like there. Tiles are cut out of what was painted, equal ones once.

The program raises the walls: of a block's picture it shows 40 pixels from the fourteenth up as its face, the rest as its
top, all a tile lower than the tiles stand. So a block is at least three tiles high, and blocks don't touch.
"""

import json
from dataclasses import dataclass, field
from functools import cache
from hashlib import blake2b
from math import cos, pi, sin

from PIL import Image

from drawing import Drawing
from effects import disc, ring
from enemies import flame
from palette import *
from sheet import CONTENT, Sheet

TILE = 24
CELL = 3  # tiles a letter of a plan
FACE, LIP = 14, 54  # where a wall's face begins and ends, in pixels from the bottom of its block


def chance(*place):
    """Always the same number from 0 to 1 for the same place."""
    text = repr([int(part) for part in place])
    return int.from_bytes(blake2b(text.encode(), digest_size=4).digest(), "big") / 2**32


def fill(d, x, y, width, height, colour):
    for row in range(y, y + height):
        for column in range(x, x + width):
            d.pixels[column, row] = colour


def veil(d, colour, strength):
    """Lays a thin colour over all that is there."""

    def mixed(under):
        return tuple(round(a + (b - a) * strength) for a, b in zip(under[:3], colour[:3])) + (under[3],)

    return d.recoloured(mixed)


# Floors are painted two tiles wide and high; `kind` from 0 to 1 picks a variety.


@cache
def lab_floor(kind):
    d = Drawing()
    fill(d, 0, 0, 48, 48, DUSK)
    d = veil(d, NIGHT, 0.25 * (kind * 7 % 1) ** 2)
    seam = veil(d, NIGHT, 0.7).pixels[0, 0]
    light = veil(d, SLATE, 0.3).pixels[0, 0]
    fill(d, 0, 0, 48, 1, seam)
    fill(d, 47, 0, 1, 48, seam)
    fill(d, 0, 47, 47, 1, light)
    fill(d, 0, 1, 1, 47, light)
    if kind > 0.55:
        for x, y in ((4, 43), (42, 43), (4, 4), (42, 4)):
            fill(d, x, y, 2, 2, seam)
    if 0.2 < kind < 0.32:
        for k in range(5):
            fill(d, 12 + 5 * k, 20, 3, 9, seam)
    return d


@cache
def garden_floor(kind):
    d = Drawing()
    fill(d, 0, 0, 48, 48, PINE)
    moss, dark, light = (veil(d, c, part).pixels[0, 0] for c, part in ((MOSS, 0.3), (INK, 0.4), (MOSS, 0.13)))
    for k in range(3):  # patches of moss
        x, y, r = 48 * chance(k, kind * 99, 1), 48 * chance(k, kind * 99, 2), 5 + 7 * chance(k, kind * 99, 3)
        patch = Drawing()
        disc(patch, r, light, ragged=0.3)
        d.pixels.update({((i + int(x)) % 48, (j + int(y)) % 48): colour for (i, j), colour in patch.pixels.items()})
    for k in range(14):
        x, y = 48 * chance(k, kind * 99), 48 * chance(k, kind * 99, 7)
        for i, high in enumerate((2, 4, 3)):
            for row in range(high):
                d.pixels[int(x + 2 * i) % 48, int(y + row) % 48] = moss if k % 3 else dark
    return d


@cache
def cellar_floor(kind):
    d = Drawing()
    fill(d, 0, 0, 48, 48, BARK)
    seam, light = veil(d, INK, 0.6).pixels[0, 0], veil(d, CLAY, 0.16).pixels[0, 0]
    stones = [(0, 0, 28, 22), (28, 0, 20, 30), (0, 22, 16, 26), (16, 22, 12, 26), (28, 30, 20, 18)]
    for k, (x, y, width, height) in enumerate(stones):
        stone = Drawing()
        fill(stone, x, y, width, height, BARK)
        d.add(veil(stone, INK if k % 2 else WINE, 0.35 * chance(k, kind * 99)))
        fill(d, x, y, width, 1, seam)
        fill(d, x + width - 1, y, 1, height, seam)
        fill(d, x + 1, y + height - 1, width - 2, 1, light)
    return d


# Walls are painted one tile wide: the face up to LIP, the top up to `height`. `left`, `right` and `back` say where the
# block ends.


def _rim(d, height, left, right, back, line, light):
    """Edges of a flat top."""
    fill(d, 0, LIP, TILE, 1, line)
    fill(d, 0, LIP + 1, TILE, 2, light)
    if back:
        fill(d, 0, height - 2, TILE, 2, light)
        fill(d, 0, height - 1, TILE, 1, line)
    for ends, outer, inner in ((left, 0, 1), (right, TILE - 1, TILE - 3)):
        if ends:
            fill(d, inner, LIP + 1, 2, height - LIP - 2, light)
            fill(d, outer, 0, 1, height, line)


@cache
def toy_wall(height, left, right, back, kind):
    """Building blocks with letters, as high as a bookcase."""
    d = Drawing()
    fill(d, 0, 0, TILE, height, SLATE)
    for row, y in enumerate((FACE, FACE + 20)):
        ramp = [(INK, DUSK, SLATE, STONE), (INK, PLUM, SLATE, STONE), (INK, ABYSS, SLATE, STONE)][
            int(3 * chance(kind * 99, row))
        ]
        d.box(0, y, TILE, 20, ramp, bevel=2, crease=False)
        d.box(5, y + 4, 14, 12, (INK, ramp[1], ramp[1], ramp[1]), crease=False)
        signs = [
            ".w. w.w www w.w w.w",
            "ww. w.w ww. w.w ww.",
            ".ww w.. w.. w.. .ww",
            "..w.. .www. wwwww .w.w.",
            ".www. w...w w...w .www.",
        ]
        d.stamp(12, y + 10, signs[int(5 * chance(kind * 99, row, 3))], w=STONE)
    _rim(d, height, left, right, back, NIGHT, STONE)
    x, thing = 3 + int(5 * chance(kind * 99, 6)), int(9 * chance(kind * 99, 5))
    for y in (3 * TILE + 3,) if height > 4 * TILE else ():  # left lying on top: boxes, jars, books
        if thing < 3:
            d.box(x, y, 12, 11, (INK, DUSK, (PLUM, ABYSS, STONE)[thing], STONE))
        elif thing < 5:
            d.ball(x + 7, y + 6, 6, 6, (INK, ABYSS, TEAL, MINT), tone=1)
            d.ball(x + 5.5, y + 7, 2, 2, JELLY, tone=2, crease=False)
        elif thing == 5:
            d.box(x, y + 1, 15, 5, (INK, WINE, BRICK, BRICK))
            d.box(x + 1, y + 6, 12, 5, (INK, NIGHT, DUSK, STONE))
    return d


@cache
def hedge_wall(height, left, right, back, kind):
    """Plants in wooden boxes."""
    d = Drawing()
    fill(d, 0, 0, TILE, LIP, BARK)
    for y in range(0, LIP, 9):
        d.box(0, y, TILE, 9, (INK, BARK, CLAY if y % 2 else BARK, CLAY), crease=False, bevel=0)
        fill(d, 0, y, TILE, 1, INK)
        fill(d, 0, y + 8, TILE, 1, CLAY)
        d.dot(3 + 18 * chance(y, kind * 99), y + 4, CLAY if y % 2 == 0 else BARK)
    for ends, x in ((left, 0), (right, 20)):
        if ends:
            d.box(x, 0, 4, LIP, (INK, BARK, CLAY, TAN))
    fill(d, 0, LIP - 6, TILE, height - LIP + 6, ABYSS)
    for k in range(int((height - LIP) / 3) + 5):
        x, y = TILE * chance(k, kind * 99), LIP - 4 + (height - LIP) * chance(k, kind * 99, 3)
        r = 3.2 + 2.4 * chance(k, 9)
        for shift in (-TILE, 0, TILE):
            d.ball(
                x + shift,
                min(y, height - r if back else y),
                r,
                r * 0.9,
                MOULD,
                tone=3 if k % 5 == 0 else 2 if k % 2 else 1,
            )
    if chance(kind * 99, 5) > 0.5:
        x, y = 6 + 10 * chance(kind * 99, 6), LIP + 6
        d.stamp(x, y, ".p. pyp .p.", p=PINK, y=AMBER)
    d.pixels = {(x, y): colour for (x, y), colour in d.pixels.items() if 0 <= x < TILE and 0 <= y < height}
    for ends, x in ((left, 0), (right, TILE - 1)):
        if ends:
            fill(d, x, 0, 1, height, PINE)
    return d


@cache
def stone_wall(height, left, right, back, kind):
    d = Drawing()
    fill(d, 0, 0, TILE, height, DUSK)
    for row, y in enumerate(range(FACE - 10, LIP, 10)):
        for x in (-12, 0, 12) if row % 2 else (-6, 6, 18):
            bright = chance(kind * 99, row, x)
            brick = Drawing()
            brick.box(x, y, 12, 10, (INK, NIGHT, SLATE if bright > 0.35 else DUSK, STONE if bright > 0.75 else SLATE))
            d.pixels.update({p: colour for p, colour in brick.pixels.items() if 0 <= p[0] < TILE and p[1] < LIP})
    for y in range(LIP + 6, height - 2, 16):  # slabs
        fill(d, 0, y, TILE, 1, NIGHT)
        fill(d, int(20 * chance(kind * 99, y)), y, 1, min(16, height - y), NIGHT)
    _rim(d, height, left, right, back, INK, SLATE)
    return d


# What lies about. Landmarks are big and stand round the start, so that one knows where one is.


def railway(d):
    """A toy train has run here in circles."""
    for k in range(84):
        angle = 2 * pi * k / 84
        x, y = 270 * cos(angle), 180 * sin(angle)
        d.limb([(x * 0.965, y * 0.95), (x * 1.035, y * 1.05)], 2, 2, (INK, NIGHT, NIGHT, NIGHT), crease=False)
    for scale in (0.98, 1.02):
        points = [(270 * scale * cos(2 * pi * k / 120), 180 * scale * sin(2 * pi * k / 120)) for k in range(121)]
        d.line(points, STONE)
        d.line([(x, y - 1) for x, y in points], SLATE)
    for k, colour in enumerate((PLUM, NIGHT, ABYSS, NIGHT, PLUM, SLATE)):
        disc(d, 64 - 10 * k, colour)
    for k in range(20):
        ring(d, 57, 1, SLATE, start=k / 20, part=0.025)


def round_place(d):
    for k in range(70):  # a path that winds from side to side
        x = 14 * (k - 35)
        y = 60 * sin(x / 130) + 7 * (k % 2)
        if abs(x) > 74:
            d.ball(x, y, 6.5 + k % 3, 5 + k % 2, (INK, PINE, ABYSS, SLATE), tone=2 if k % 4 else 1)
    disc(d, 70, PINE)
    for far, count, size in ((62, 30, 6), (47, 22, 6), (32, 15, 6), (17, 8, 6), (0, 1, 9)):
        for k in range(count):  # a round place of stones, with moss between them
            angle = 2 * pi * (k + far % 2 / 2) / count
            tone = 2 if chance(far, k) > 0.3 else 1
            stone = (INK, ABYSS, SLATE, STONE) if far in (47, 0) else (INK, PINE, ABYSS, SLATE)
            d.ball(far * cos(angle), far * sin(angle), size, size, stone, tone=tone, crease=False)
    for k in range(24):
        angle = 2 * pi * k / 24
        d.stamp(73 * cos(angle), 73 * sin(angle), ".c. cbc .c. .g.", c=(VIOLET, CLAY, BRICK)[k % 3], b=TAN, g=MOSS)


def magic_circle(d):
    for radius, thick, colour in ((124, 1.6, BRICK), (117, 0.7, BRICK)):
        ring(d, radius, thick, colour)
    for k in range(7):
        a, b = 2 * pi * k / 7 + 0.2, 2 * pi * (k + 3) / 7 + 0.2
        d.line([(115 * sin(a), 115 * cos(a)), (115 * sin(b), 115 * cos(b))], BRICK)
        d.ball(100 * sin(a), 100 * cos(a), 8, 8, (INK, WINE, BRICK, RED), tone=1)
        d.stamp(100 * sin(a), 100 * cos(a), ("r.r .r. r.r", ".r. rrr .r.", "rr. .r. .rr")[k % 3], r=BRICK)


def cable(d):
    points = [(40 * (k / 12) - 20, 8 * sin(k * 0.9)) for k in range(13)]
    d.limb(points, 1, 1, (INK, NIGHT, NIGHT, SLATE))
    d.ball(22, points[-1][1], 2.5, 2, (INK, NIGHT, SLATE, STONE))


def chalk(d):
    for far in (5, 11):
        for k in range(5):
            a, b = 2 * pi * k / 5, 2 * pi * (k + 2) / 5
            d.line([(far * sin(a), far * cos(a)), (far * sin(b), far * cos(b))], SLATE)


def puddle(colour, light):
    def paint(d):
        disc(d, 15, colour, ragged=0.25)
        ring(d, 9, 0.6, light, start=0.28, part=0.14)

    return paint


def flowers(d):
    for x, y, colour in ((-9, 3, VIOLET), (0, -5, BRICK), (8, 4, VIOLET), (3, 8, CLAY)):
        d.stamp(x, y, ".c. cbc .c. .g.", c=colour, b=TAN, g=MOSS)


def path_stones(d):
    for k in range(7):
        angle = 2.4 * k
        d.ball(5 * k**0.8 * cos(angle), 5 * k**0.8 * sin(angle), 4.6, 3.6, (INK, PINE, ABYSS, SLATE))


def bones(d):
    d.limb([(-7, -3), (6, 3)], 1.2, 1.2, STEEL, tone=2)
    for x, y in ((-8, -2), (-7, -5), (7, 5), (8, 2)):
        d.ball(x, y, 1.8, 1.8, STEEL)


def cracks(d):
    d.line([(-14, 5), (-6, 2), (-2, 6), (5, 0), (13, 3)], INK)
    d.line([(-2, 6), (0, 12)], INK)
    d.line([(5, 0), (4, -8)], INK)


# Lamps.


def torch(d, step):
    d.limb([(0, 0), (0, 12)], 1.6, 1.8, WOOD)
    d.ball(0, 12, 3, 1.8, IRON)
    flame(d, 0, 15, 3, step)


def lamp(d, step):
    d.slab([(-5, 0), (5, 0), (3, 5), (-3, 5)], STEEL)
    d.slab([(-3.5, 5), (3.5, 5), (2.5, 19), (-2.5, 19)], GRAPE, tone=1)
    for k in range(2):
        rise = (step + 0.5 * k) % 1
        d.ball(0, 7 + 10 * rise, 2, 2.4, BERRY, tone=2)
    d.slab([(-3, 19), (3, 19), (2, 22), (-2, 22)], STEEL)


def lantern(d, step):
    """Glow-worms in a jar."""
    d.limb([(0, 0), (0, 9)], 1, 1, WOOD)
    d.ball(0, 14, 4.6, 5, (INK, ABYSS, MOSS, LEAF), tone=1)
    for k in range(3):
        angle = 2 * pi * (step + k / 3)
        d.dot(2.5 * cos(angle), 14 + 3 * sin(2 * angle + k), LIME if k else LEMON)
    d.limb([(-3, 19), (3, 19)], 1, 1, WOOD)


@dataclass
class Theme:
    floor: object
    wall: object
    edge: tuple  # ramp of the floor's rim, beyond which nothing is
    things: list  # what lies about: (painter, how many of a hundred cells have one)
    landmark: object  # what lies round the start
    lamp: object  # what stands in its light
    light: tuple  # the colour of their light


@dataclass
class Map:
    theme: Theme
    plan: str
    tiles: dict = field(default_factory=dict)  # picture → number, from 1
    painted: list = field(default_factory=list)  # pictures in this order
    next_id: int = 1

    def __post_init__(self):
        self.cells = self.plan.split()
        self.width, self.height = len(self.cells[0]) * CELL, len(self.cells) * CELL

    def tile(self, pixels):
        """The number of a picture of one tile, 0 for an empty one; pixels by (column, row upwards)."""
        if not pixels:
            return 0
        key = frozenset(pixels.items())
        if key not in self.tiles:
            self.painted.append(key)
            self.tiles[key] = len(self.painted)
        return self.tiles[key]

    def put(self, layer, drawing, column, row):
        """Cuts a drawing into tiles; its (0, 0) comes to the lower left corner of the tile."""
        parts = {}
        for (x, y), colour in drawing.pixels.items():
            parts.setdefault((x // TILE, y // TILE), {})[x % TILE, y % TILE] = colour
        for (x, y), pixels in parts.items():
            at = column + x, row - y
            if 0 <= at[0] < self.width and 0 <= at[1] < self.height:
                layer[at[1]][at[0]] = self.tile(pixels)

    def find(self, letters):
        return [(x, y) for y, line in enumerate(self.cells) for x, letter in enumerate(line) if letter in letters]

    def blocks(self):
        """Rectangles of walls in tiles: (left, top, width, height)."""
        left = set(self.find("#"))
        found = []
        while left:
            x, y = min(left, key=lambda cell: (cell[1], cell[0]))
            wide = next(i for i in range(1, 99) if (x + i, y) not in left)
            high = next(i for i in range(1, 99) if (x, y + i) not in left)
            block = {(x + i, y + j) for i in range(wide) for j in range(high)}
            assert block <= left, f"the walls at {x}, {y} are no rectangle"
            left -= block
            found.append((x * CELL, y * CELL, wide * CELL, high * CELL))
        return found

    # Layers

    def empty(self):
        return [[0] * self.width for _ in range(self.height)]

    def ground(self):
        layer = self.empty()
        for row in range(1, self.height, 2):
            for column in range(0, self.width, 2):
                self.put(layer, self.theme.floor(int(6 * chance(column, row)) / 6), column, row)
        line, shade, base, light = self.theme.edge
        for column in range(self.width):
            for row, far, thick in ((0, TILE - 6, 2), (self.height - 1, 14, 3)):
                d = Drawing()
                d.pixels = dict(self.picture(layer[row][column]))
                if row:  # the near edge shows how thick the floor is
                    fill(d, 0, 0, TILE, 14, INK)
                    fill(d, 0, 4, TILE, 10, shade)
                    fill(d, 0, 4, TILE, 2, line)
                    fill(d, 0, 14, TILE, 2, light)
                else:
                    fill(d, 0, far, TILE, 6, INK)
                    fill(d, 0, far - 2, TILE, 2, base)
                layer[row][column] = self.tile(d.pixels)
        for row in range(self.height):
            for column, x, rim in ((0, 0, 6), (self.width - 1, TILE - 6, TILE - 8)):
                d = Drawing()
                d.pixels = dict(self.picture(layer[row][column]))
                if 0 < row < self.height - 1:
                    fill(d, rim, 0, 2, TILE, base)
                fill(d, x, 0, 6, TILE, INK)
                layer[row][column] = self.tile(d.pixels)
        return layer

    def decor(self):
        d = Drawing()
        for x, y in self.find("l"):
            for k, radius in enumerate((90, 64, 40)):
                pool = Drawing()
                disc(pool, radius, faint(self.theme.light, 0.05 + 0.05 * k), ragged=0.06)
                d.add(pool, *map(round, self.spot(x, y)))
        for x, y in self.find("o"):
            thing = Drawing()
            self.theme.landmark(thing)
            d.add(thing, *map(round, self.spot(x, y)))
        for x, y in self.find("."):
            inside = 0 < x < len(self.cells[0]) - 1 and 0 < y < len(self.cells) - 1
            roll = 100 * chance(x, y, 5) if inside else 100
            for paint, share in self.theme.things:
                if 0 <= roll < share:
                    thing = Drawing()
                    paint(thing)
                    left, bottom = self.spot(x + chance(x, y, 6) - 0.5, y + chance(x, y, 7) - 0.5)
                    d.add(thing, round(left), round(bottom))
                roll -= share
        for left, top, width, height in self.blocks():  # shadows at the feet of walls
            shade = Drawing()
            fill(shade, 0, 0, width * TILE, 12, faint(INK, 0.35))
            d.add(shade, left * TILE, (self.height - top - height) * TILE - 20)
        for x, y in self.find("l"):
            lamp = Drawing()
            self.theme.lamp(lamp, 0)
            lamp = lamp.outlined()
            lamp.glow(0, 0, 8, 3.4, faint(INK, 0.4))
            d.add(lamp, *map(round, self.spot(x, y)))
        layer = self.empty()
        self.put(layer, d, 0, self.height - 1)
        return layer

    def spot(self, x, y):
        """The middle of a cell, in pixels from the lower left corner."""
        return (x + 0.5) * CELL * TILE, (len(self.cells) - y - 0.5) * CELL * TILE

    def walls(self):
        layer = self.empty()
        for left, top, width, height in self.blocks():
            for i in range(width):
                for j in range(height):
                    back = j == height - 1
                    high = (min(j, 3) + (1 if back else 2)) * TILE
                    kind = int(9 * chance(left + i, top + max(0, j - 2))) / 9
                    picture = self.theme.wall(high, i == 0, i == width - 1, back, kind)
                    rows = range(min(j, 3) * TILE, min(j, 3) * TILE + TILE)
                    pixels = {(x, y - rows[0]): colour for (x, y), colour in picture.pixels.items() if y in rows}
                    layer[top + height - 1 - j][left + i] = self.tile(pixels)
        return layer

    def picture(self, number):
        return self.painted[number - 1]

    # The file

    def object(self, x, y, kind="", name="", **shape):
        made = {"id": self.next_id, "name": name, "type": kind, "x": x, "y": y, "rotation": 0, "visible": True}
        self.next_id += 1
        return made | {"width": 0, "height": 0} | shape

    def objects(self):
        """What the program looks for. Starts and pickups stand where it expects them: it takes these offsets off."""
        middle = self.width * TILE / 2, self.height * TILE / 2

        def ground(cell):
            return (cell[0] + 0.5) * CELL * TILE - middle[0], middle[1] - (cell[1] + 0.5) * CELL * TILE

        misc, pickups, spawns, obstacles = [], [], [], []
        for x, y in map(ground, self.find("o")):
            misc.append(self.object(x + middle[0] - 240, middle[1] + 135 - y, name="start", point=True))
        for letter, kind in (("s", "Supplies"), ("?", "Surprise")):
            for x, y in map(ground, self.find(letter)):
                place = x + middle[0] - TILE / 2, middle[1] + 19 - y
                pickups.append(self.object(*place, kind, width=TILE, height=TILE))
        for x, y in map(ground, self.find("x")):
            spawns.append(self.object(x + middle[0], middle[1] - y, "SpawnPoint", point=True))
        rim = 14
        size = {"width": self.width * TILE - 2 * rim, "height": self.height * TILE - 2 * rim - 6}
        obstacles.append(self.object(rim, rim, "Border", **size))
        for left, top, width, height in self.blocks():
            place = left * TILE, top * TILE + 44
            obstacles.append(self.object(*place, "Obstacle", width=width * TILE, height=height * TILE - 34))
        return {"pickups": pickups, "misc": misc, "spawns": spawns, "obstacles": obstacles}

    def save(self, name):
        tall = sum(height * TILE for *_, height in self.blocks())
        atlas = [{"name": "tex_width", "type": "int", "value": 1024}]
        atlas.append({"name": "tex_height", "type": "int", "value": 1024 if tall < 4000 else 2048})
        layers = []
        for layer, rows in (("ground", self.ground()), ("decor", self.decor()), ("walls", self.walls())):
            data = [number for row in rows for number in row]
            made = {"id": len(layers) + 1, "name": layer, "type": "tilelayer", "x": 0, "y": 0, "opacity": 1}
            made |= {"width": self.width, "height": self.height, "visible": layer != "walls", "data": data}
            layers.append(made | ({"properties": atlas} if layer == "walls" else {}))
        for layer, objects in self.objects().items():
            made = {"id": len(layers) + 1, "name": layer, "type": "objectgroup", "x": 0, "y": 0, "opacity": 1}
            layers.append(made | {"visible": True, "draworder": "topdown", "objects": objects})
        grid = {"id": len(layers) + 1, "name": "Grid", "type": "group", "x": 0, "y": 0, "opacity": 1, "visible": True}
        columns = 20
        rows = -(-len(self.tiles) // columns)
        picture = Image.new("RGBA", (columns * TILE, rows * TILE))
        for pixels, number in self.tiles.items():
            left, top = (number - 1) % columns * TILE, (number - 1) // columns * TILE
            for (x, y), colour in pixels:
                picture.putpixel((left + x, top + TILE - 1 - y), colour)
        path = CONTENT / f"Maps/Tiles/{name}.png"
        path.parent.mkdir(parents=True, exist_ok=True)
        picture.save(path, optimize=True)
        tileset = {"firstgid": 1, "name": name, "image": f"Tiles/{name}.png", "columns": columns, "margin": 0}
        tileset |= {"imagewidth": picture.width, "imageheight": picture.height, "spacing": 0}
        tileset |= {"tilewidth": TILE, "tileheight": TILE, "tilecount": columns * rows}
        whole = {"type": "map", "version": "1.10", "orientation": "orthogonal", "renderorder": "right-down"}
        whole |= {"infinite": False, "width": self.width, "height": self.height, "tilewidth": TILE, "tileheight": TILE}
        whole |= {"nextlayerid": len(layers) + 2, "nextobjectid": self.next_id, "backgroundcolor": "#17122b"}
        whole |= {"tilesets": [tileset], "layers": [grid | {"layers": layers}]}
        (CONTENT / f"Maps/{name}.tmj").write_text(_text(whole))


def _text(value, depth=0):
    """JSON with one entry a line down to layers; a layer's tiles and an object stay on lines of their own."""
    pad = "  " * (depth + 1)
    if isinstance(value, dict) and any(key in value for key in ("layers", "data", "objects")):
        lines = [f"{pad}{json.dumps(key)}: {_text(entry, depth + 1)}" for key, entry in value.items()]
        return "{\n" + ",\n".join(lines) + "\n" + "  " * depth + "}"
    if isinstance(value, list) and value and isinstance(value[0], dict):
        return "[\n" + ",\n".join(pad + _text(entry, depth + 1) for entry in value) + "\n" + "  " * depth + "]"
    return json.dumps(value)


# o start, # walls, s supplies, ? a surprise, x where enemies may come from, l a lamp, - left free
LABORATORY = """
.x..........x..........
....................x..
...##.......#.l..?.....
...##.l.s...#..........
............#...####...
.x.....................
......####..........s..
..?......-----.........
.........--o--.....x...
..l.#....-----......##.
....#...............##.
x...#.....s......l.....
..............####.....
......##.............x.
..x...##.l....?........
.........x.............
"""

GREENHOUSE = """
..x.........x........x.
....#####...#####......
..l....................
.x....s.......l..?.....
....#####...#####....l.
.....................x.
.........-----.........
x....l...--o--...s.....
.........-----.......x.
....#####...#####......
.................l.....
....?...............x..
.x..#####...#####......
..l.......s.........l..
...x...........x.......
"""

CELLAR = """
x.........x..........x.
..##.............##....
..##.l..#####...l##....
...............s.......
.....#..?........#.....
.....#...........#.....
..l......-----...#..x..
x........--o--.........
.......s.-----......l..
.....#...........#.....
.....#......s....#.....
..?..#............?....
.......l#####..l##.....
..##............##.....
..##................x..
..x........x...........
"""

MAPS = {
    "Laboratory": Map(
        Theme(
            lab_floor,
            toy_wall,
            (INK, NIGHT, SLATE, STONE),
            [(chalk, 7), (cable, 9), (puddle(ABYSS, TEAL), 5)],
            railway,
            lamp,
            PINK,
        ),
        LABORATORY,
    ),
    "Greenhouse": Map(
        Theme(
            garden_floor,
            hedge_wall,
            (INK, BARK, CLAY, TAN),
            [(flowers, 22), (path_stones, 8), (puddle(NIGHT, SLATE), 5)],
            round_place,
            lantern,
            LIME,
        ),
        GREENHOUSE,
    ),
    "Cellar": Map(
        Theme(
            cellar_floor,
            stone_wall,
            (INK, NIGHT, DUSK, SLATE),
            [(bones, 8), (cracks, 16), (puddle(WINE, BRICK), 4)],
            magic_circle,
            torch,
            ORANGE,
        ),
        CELLAR,
    ),
}


def draw():
    for name, made in MAPS.items():
        made.save(name)
    sheet = Sheet("Maps/Obstacles")
    for name, paint in (("torch", torch), ("lamp", lamp), ("lantern", lantern)):
        frames = []
        for i in range(8):
            d = Drawing()
            paint(d, i / 8)
            frames.append(d.outlined())
        sheet.clip(name, frames, 10, loop=True)
    sheet.save()
