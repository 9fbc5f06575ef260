"""Makes maps in the map editor's form out of a plan and a theme. Tiles are cut out of what was painted, equal ones once.

The program draws raised walls a tile lower than their tiles stand, and needs three rows of tiles for each.
"""

import json
from dataclasses import dataclass, field

from PIL import Image

from drawing import Drawing
from effects import disc
from palette import INK, faint
from scenery import TILE, chance, fill
from sheet import CONTENT

CELL = 3  # tiles a letter of a plan


@dataclass
class Theme:
    floor: object
    edge: tuple  # ramp of the floor's rim, beyond which nothing is
    wall: object
    lamp: object
    light: tuple  # the colour that lamps throw on the floor
    landmark: object  # what lies round the start
    things: list  # what else lies about: (painter, how many of a hundred cells have one)


@dataclass
class Map:
    plan: str
    theme: Theme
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
        for row in range(1, self.height + 1, 2):
            for column in range(0, self.width, 2):
                self.put(layer, self.theme.floor(int(6 * chance(column, row)) / 6), column, row)
        line, shade, base, light = self.theme.edge
        sides = {0: [(0, 6, INK), (6, 2, base)], self.width - 1: [(18, 6, INK), (16, 2, base)]}
        near = [(0, 4, INK), (4, 2, line), (6, 8, shade), (14, 2, light)]  # shows how thick the floor is
        ends = {0: [(18, 6, INK), (16, 2, base)], self.height - 1: near}
        for column, stripes in sides.items():
            for row in range(self.height):
                self.stripe(layer, column, row, [(x, 0, width, TILE, colour) for x, width, colour in stripes])
        for row, stripes in ends.items():
            for column in range(self.width):
                self.stripe(layer, column, row, [(0, y, TILE, height, colour) for y, height, colour in stripes])
            for column in sides:  # nothing is left of the corners
                self.stripe(layer, column, row, [(sides[column][0][0], 0, 6, TILE, INK)])
        return layer

    def stripe(self, layer, column, row, rectangles):
        d = Drawing()
        d.pixels = dict(self.painted[layer[row][column] - 1])
        for rectangle in rectangles:
            fill(d, *rectangle)
        layer[row][column] = self.tile(d.pixels)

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
                    with thing.moved(turn=360 * chance(x, y, 8)):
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

    # The file

    def object(self, x, y, kind="", name="", **shape):
        self.next_id += 1
        made = {"id": self.next_id - 1, "name": name, "type": kind, "x": x, "y": y, "rotation": 0, "visible": True}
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

    def layers(self):
        tall = sum(height * TILE for *_, height in self.blocks())  # of the picture that all walls are copied into
        atlas = {"tex_width": 1024, "tex_height": 1024 if tall <= 1024 else 2048}
        properties = [{"name": name, "type": "int", "value": value} for name, value in atlas.items()]
        for name, rows in (("ground", self.ground()), ("decor", self.decor()), ("walls", self.walls())):
            data = [number for row in rows for number in row]
            layer = {"name": name, "type": "tilelayer", "width": self.width, "height": self.height}
            yield layer | ({"visible": False, "properties": properties} if name == "walls" else {}) | {"data": data}
        for name, objects in self.objects().items():
            yield {"name": name, "type": "objectgroup", "objects": objects}

    def tileset(self, name):
        """Saves the picture of all tiles, and describes it."""
        columns = 20
        rows = -(-len(self.painted) // columns)
        picture = Image.new("RGBA", (columns * TILE, rows * TILE))
        for number, pixels in enumerate(self.painted):
            left, top = number % columns * TILE, number // columns * TILE
            for (x, y), colour in pixels:
                picture.putpixel((left + x, top + TILE - 1 - y), colour)
        path = CONTENT / f"Maps/Tiles/{name}.png"
        path.parent.mkdir(parents=True, exist_ok=True)
        picture.save(path, optimize=True)
        described = {"firstgid": 1, "name": name, "image": f"Tiles/{name}.png", "columns": columns, "margin": 0}
        described |= {"imagewidth": picture.width, "imageheight": picture.height, "spacing": 0}
        return described | {"tilewidth": TILE, "tileheight": TILE, "tilecount": columns * rows}

    def save(self, name):
        common = {"x": 0, "y": 0, "opacity": 1, "visible": True}
        layers = [{"id": i} | common | layer for i, layer in enumerate(self.layers(), 2)]
        grid = {"id": 1, "name": "Grid", "type": "group"} | common | {"layers": layers}
        whole = {"type": "map", "version": "1.10", "orientation": "orthogonal", "renderorder": "right-down"}
        whole |= {"infinite": False, "width": self.width, "height": self.height, "tilewidth": TILE, "tileheight": TILE}
        whole |= {"nextlayerid": len(layers) + 2, "nextobjectid": self.next_id, "backgroundcolor": "#17122b"}
        whole |= {"tilesets": [self.tileset(name)], "layers": [grid]}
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
