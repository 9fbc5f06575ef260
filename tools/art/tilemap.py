"""Makes maps in the map editor's form out of rooms. Ground and walls are painted whole and cut into tiles.

The program gives walls their height: it shows 40 pixels from the fourteenth up as their front and the rest as their
top, a tile lower than they stand in the file, and needs three rows of tiles for each.
"""

import json
from dataclasses import dataclass, field, replace
from math import cos, pi, sin

from PIL import Image

import beyond
from drawing import Drawing
from ground import Ground, picture_of
from palette import WHITE
from scenery import FRONT, TILE, chance, turned, veil
from sheet import CONTENT

CELL = 3  # tiles a letter of a plan
SIGNS = ".oxs?l"  # floor, start, where enemies come from, supplies, a surprise, a lamp
COLUMNS = 60  # of tiles in their picture
ASIDE, ABOVE = 8, 5  # tiles round the room that one sees but cannot enter
RIM = 14  # pixels that one keeps from the room's edge
BELOW = 14  # pixels under a wall's front
RISE = 8  # pixels of the room that the low wall in front of it covers
FOOT = 10  # how much lower than its tiles a wall stands
LAMP = 16, 10  # pixels that one takes
WATCHERS = 4  # kinds of eyes
DAYLIGHT = 218, 212, 204  # what the sun leaves of the floor's colours: whoever fights there is brighter still
SUN = 120, 104, 72
BEHIND = 32  # pixels of its tiles that one can walk into from behind: nobody gets lost there


@dataclass
class Room:
    plan: str  # a letter is 3 by 3 tiles
    floor: object  # paints the ground as it is by day
    lights: object  # all but lamps
    night: tuple  # what the dark leaves of the floor's colours
    dim: tuple  # the colour that furniture has in the dark
    back: object  # paints the wall behind the room: back(ground, bottom, high)
    edge: tuple  # ramp of the low wall on the other sides
    furniture: dict  # letter → what paints it, and the clip that plays on its front, if any
    lamp: str  # clip of what stands at each "l"
    glow: tuple  # the colour that lamps throw on the floor
    small: tuple  # things that lie about
    clips: dict  # name → what paints it at a step from 0 to 1
    standing: tuple = ()  # other things that move: (clip, column, row, width, depth)
    water: tuple = ()  # ovals that only those who fly can cross: (column, row, half its width, half its height)
    shores: tuple = ()  # other water: the corners of each, as (column, row)
    glows: dict = field(default_factory=dict)  # letters of furniture that shines → its colour
    round: str = ""  # letters of furniture that stands on a round foot
    beyond: tuple = beyond.TOYS  # what lies outside
    is_day: bool = False  # the lamps are off, and things show their own colours

    def by_day(self, **changes):
        """The same room in the morning."""
        return replace(self, night=DAYLIGHT, is_day=True, **changes)

    def shown(self, drawing):
        """A thing in the room's light."""
        return veil(drawing, self.dim, 0.06 if self.is_day else 0.3)


def oval(x, y, rx, ry):
    """Its corners; twelve are enough to slide along."""
    return [(round(x + rx * cos(pi * k / 6)), round(y + ry * sin(pi * k / 6))) for k in range(12)]


class Map:
    def __init__(self, room):
        self.room = room
        self.cells = room.plan.split()
        assert len({len(line) for line in self.cells}) == 1, "the plan's lines are not equally long"
        unknown = set("".join(self.cells)) - set(room.furniture) - set(SIGNS)
        assert not unknown, f"the plan has {', '.join(sorted(unknown))}, but no furniture of this letter"
        self.width = len(self.cells[0]) * CELL + 2 * ASIDE
        self.height = len(self.cells) * CELL + 2 * ABOVE
        assert max(self.width, self.height) * TILE <= 2048, "the smallest phones cannot show it"
        self.tiles = {}  # what is on a tile → its number, from 1
        self.next_id = 1

    def tile(self, picture):
        return self.tiles.setdefault(picture.tobytes(), len(self.tiles) + 1)

    def cut(self, picture, layer, column, row):
        """Puts the picture's tiles into the layer; its upper left one comes to this place."""
        for y in range(0, picture.height, TILE):
            for x in range(0, picture.width, TILE):
                layer[row + y // TILE][column + x // TILE] = self.tile(picture.crop((x, y, x + TILE, y + TILE)))

    def empty(self):
        return [[0] * self.width for _ in range(self.height)]

    def find(self, letters):
        return [(x, y) for y, line in enumerate(self.cells) for x, letter in enumerate(line) if letter in letters]

    def at(self, x, y):
        """The middle of a cell, in pixels from the lower left corner."""
        return ((x + 0.5) * CELL + ASIDE) * TILE, (self.height - ABOVE - (y + 0.5) * CELL) * TILE

    def places(self, cells):
        return [tuple(map(round, self.at(*cell))) for cell in cells]

    def blocks(self):
        """Furniture, as rectangles in tiles: (letter, left, top, width, height)."""
        for letter in self.room.furniture:
            left = set(self.find(letter))
            while left:
                x, y = min(left, key=lambda cell: (cell[1], cell[0]))
                wide = next(i for i in range(1, 99) if (x + i, y) not in left)
                high = next(i for i in range(1, 99) if (x, y + i) not in left)
                block = {(x + i, y + j) for i in range(wide) for j in range(high)}
                assert block <= left, f"the {letter} at {x}, {y} is no rectangle"
                left -= block
                yield letter, x * CELL + ASIDE, y * CELL + ABOVE, wide * CELL, high * CELL

    def lamps(self):
        """Their middles. In the outermost cells they stand right at the wall: nobody squeezes past behind them."""
        wide, high = LAMP
        left, right = ASIDE * TILE + RIM + wide / 2, (self.width - ASIDE) * TILE - RIM - wide / 2
        front = ABOVE * TILE + RIM + high / 2
        for x, y in self.find("l"):
            column, row = self.at(x, y)
            yield {0: left, len(self.cells[0]) - 1: right}.get(x, column), front if y == len(self.cells) - 1 else row

    # Layers

    def ground(self):
        ground = Ground(self.width * TILE, self.height * TILE, WHITE)
        self.room.floor(ground, self.at)
        self.scatter(ground)
        self.room.lights(ground, self.at)
        if self.room.is_day:  # what the moon did, the sun does now
            ground.lights = [(mask, SUN) for mask, _ in ground.lights]
        for x, y in self.lamps():
            ground.lamp(x, y, 165, self.room.glow, 0.12 if self.room.is_day else 0.62)
        for block in self.blocks():
            self.shade(ground, *block)
        left, top = ASIDE * TILE, ABOVE * TILE
        foot = ground.height - top - FOOT  # of the wall behind
        self.room.back(ground, foot, ground.height - foot)
        ground.shadow([(0, foot), (ground.width, foot), (ground.width, foot - 16), (0, foot - 16)], 0.5, 6)
        picture = ground.lit(self.room.night, left, top)
        self.surround(picture)
        self.edge(picture, left, top)
        layer = self.empty()
        self.cut(picture.convert("RGBA"), layer, 0, 0)
        return layer

    def surround(self, picture):
        """Beside the room and in front of it; behind it is its wall."""
        behind = picture.crop((0, 0, picture.width, ABOVE * TILE + FOOT))
        left, right, front = ASIDE * TILE, picture.width - ASIDE * TILE, picture.height - ABOVE * TILE
        columns = [*range(left - beyond.SIZE, -beyond.SIZE, -beyond.SIZE), *range(right, picture.width, beyond.SIZE)]
        places = [(x, y) for x in columns for y in range(front - beyond.SIZE, ABOVE * TILE - beyond.SIZE, -beyond.SIZE)]
        ahead = range(front, picture.height, beyond.SIZE)
        places += [(x, y) for y in ahead for x in (*columns, *range(left, right, beyond.SIZE))]
        for x, y in places:
            away = max(left - beyond.SIZE - x, x - right, y - front) // beyond.SIZE
            picture.paste(beyond.square(self.room.beyond, x // beyond.SIZE, y // beyond.SIZE, away), (x, y))
        picture.paste(behind)

    def scatter(self, ground):
        """Small things lie about in a quarter of the free cells."""
        for x, y in self.find("."):
            if 0 < x < len(self.cells[0]) - 1 and 0 < y < len(self.cells) - 1 and chance(x, y, 5) < 0.28:
                thing = self.room.small[int(len(self.room.small) * chance(x, y, 4))]
                place = self.at(x + 0.9 * (chance(x, y, 6) - 0.5), y + 0.9 * (chance(x, y, 7) - 0.5))
                ground.lay(turned(thing, 360 * chance(x, y, 8)), *place, 0.8)

    def shade(self, ground, letter, left, top, width, height):
        """What furniture does to the floor: shadows to its right and at its feet, and light if it has any."""
        x, end = left * TILE, (left + width) * TILE
        foot, back = (self.height - top - height) * TILE - FOOT, (self.height - top) * TILE - 44
        if letter in self.room.glows:
            ground.lamp((x + end) / 2, foot - 10, end - x, self.room.glows[letter], 0.6)
        if letter in self.room.round:
            wide = (end - x) / 2
            ground.shadow(oval(x + wide + 14, foot + wide / 2 - 6, wide, wide / 2), 0.3)
            return ground.shadow(oval(x + wide, foot + wide / 2 - 6, wide + 3, wide / 2), 0.2, 4)
        ground.shadow([(x, foot), (end, foot), (end + 26, foot - 16), (end + 26, back - 16), (end, back)], 0.5)
        ground.shadow([(x - 3, foot - 5), (end + 3, foot - 5), (end, back), (x, back)], 0.45, 4)

    def edge(self, picture, left, top):
        """A low wall at the sides and in front."""
        line, shade, base, light = (colour[:3] for colour in self.room.edge)
        right, bottom = picture.width - left, picture.height - top
        for x in (left - 8, right - 6):
            for from_left, wide, colour in ((0, 14, line), (1, 12, base), (1, 2, light), (11, 2, shade)):
                picture.paste(colour, (x + from_left, top + 10, x + from_left + wide, bottom))
        for from_top, high, colour in ((0, 34, line), (1, 10, base), (1, 2, light), (12, 21, shade)):
            y = bottom - RISE + from_top
            picture.paste(colour, (left - 8, y, right + 8, y + high))

    def walls(self):
        layer = self.empty()
        for letter, left, top, width, height in self.blocks():
            d = Drawing()
            self.room.furniture[letter][0](d, width * TILE, height * TILE - BELOW - FRONT, left + 100 * top)
            shown, x, y = picture_of(self.room.shown(d))
            assert y < height * TILE - BELOW, f"a {letter} is {y - height * TILE + BELOW + 1} pixels too high for its place"
            picture = Image.new("RGBA", (width * TILE, height * TILE))
            picture.paste(shown, (x, picture.height - BELOW - 1 - y))
            if top + height == self.height - ABOVE:
                hidden = picture.height - BELOW - FOOT - RISE  # by the low wall
                picture.paste((0, 0, 0, 0), (0, hidden, picture.width, picture.height))
            self.cut(picture, layer, left, top)
        return layer

    # The file

    def object(self, x, y, kind="", name="", properties=None, **shape):
        self.next_id += 1
        made = {"id": self.next_id - 1, "name": name, "type": kind, "x": x, "y": y, "rotation": 0, "visible": True}
        made |= {"width": 0, "height": 0} | shape
        if properties:
            kinds = {bool: "bool", str: "string"}
            made["properties"] = [{"name": n, "type": kinds[type(v)], "value": v} for n, v in properties.items()]
        return made

    @staticmethod
    def corners(points):
        return [{"x": x, "y": y} for x, y in points]

    def live(self, x, y, clip, **shape):
        """Something that moves; with a shape it stands in the way."""
        blocks = {} if shape else {"_blockUnits": "None"}
        return self.object(
            x, y, "Obstacle", clip, {"_isAnimated": True, "_animationName": clip} | blocks, **shape or {"point": True}
        )

    def watchers(self):
        """Eyes in the dark, where nobody can go. They are as high as what they belong to."""
        right, top = (self.width - ASIDE) * TILE, (self.height - ABOVE) * TILE
        places = [(x, y) for y in range(90, top, 150) for x in (85, right + 95)]
        places += [(x, 40) for x in range(ASIDE * TILE + 60, right, 210)]
        for k, (x, y) in enumerate(places):
            if chance(k, x) < 0.75:
                aside, above = 90 * (chance(k, 1) - 0.5), 30 * (chance(k, 2) - 0.5)
                yield self.live(round(x + aside), round(self.height * TILE - y - above), f"watcher-{1 + k % WATCHERS}")

    def objects(self):
        """What the program looks for. Starts and pickups stand where it expects them: it takes these offsets off."""
        high = self.height * TILE
        misc, pickups, spawns, obstacles = [], [], [], []
        for x, y in (self.at(*cell) for cell in self.find("o")):
            misc.append(self.object(x - 240, high - y + 135, name="start", point=True))
        for letter, kind in (("s", "Supplies"), ("?", "Surprise")):
            for x, y in (self.at(*cell) for cell in self.find(letter)):
                pickups.append(self.object(x - TILE / 2, high - y + 19, kind, width=TILE, height=TILE))
        for x, y in (self.at(*cell) for cell in self.find("x")):
            spawns.append(self.object(x, high - y, "SpawnPoint", point=True))
        for x, y in self.lamps():
            wide, deep = LAMP
            obstacles.append(self.live(x - wide / 2, high - y - deep / 2, self.room.lamp, width=wide, height=deep))
        obstacles += self.watchers()
        for clip, column, row, wide, deep in self.room.standing:
            x, y = map(round, self.at(column, row))
            obstacles.append(self.live(x - wide / 2, high - y - deep / 2, clip, width=wide, height=deep))
        waters = [(self.at(column, row), oval(0, 0, rx, ry)) for column, row, rx, ry in self.room.water]
        waters += [((0, high), [(x, high - y) for x, y in self.places(shore)]) for shore in self.room.shores]
        for (x, y), shore in waters:
            shore = self.corners(shore)
            obstacles.append(self.object(x, high - y, "Obstacle", "water", {"_blockUnits": "Ground"}, polygon=shore))
        inside = {
            "width": (self.width - 2 * ASIDE) * TILE - 2 * RIM,
            "height": (self.height - 2 * ABOVE) * TILE - 2 * RIM,
        }
        obstacles.append(self.object(ASIDE * TILE + RIM, ABOVE * TILE + RIM, "Border", **inside))
        for letter, left, top, width, height in self.blocks():
            behind = BEHIND if top > ABOVE else 0  # nobody slips past a wall that begins at the room's own
            place = left * TILE, top * TILE + behind
            wide, deep = width * TILE, height * TILE + FOOT - behind
            if letter in self.room.round:
                foot = self.corners(oval(wide / 2, deep / 2, wide / 2, deep / 2))
                obstacles.append(self.object(*place, "Obstacle", polygon=foot))
            else:
                obstacles.append(self.object(*place, "Obstacle", width=wide, height=deep))
            if clip := self.room.furniture[letter][1]:
                obstacles.append(self.live(left * TILE, (top + height) * TILE + FOOT + 1, clip))
        return {"pickups": pickups, "misc": misc, "spawns": spawns, "obstacles": obstacles}

    def layers(self):
        for name, rows in (("ground", self.ground()), ("walls", self.walls())):
            data = [number for row in rows for number in row]
            layer = {"name": name, "type": "tilelayer", "width": self.width, "height": self.height}
            yield layer | ({"visible": False} if name == "walls" else {}) | {"data": data}
        for name, objects in self.objects().items():
            yield {"name": name, "type": "objectgroup", "objects": objects}

    def tileset(self, name):
        """Saves the picture of all tiles, and describes it."""
        rows = -(-len(self.tiles) // COLUMNS)
        picture = Image.new("RGBA", (COLUMNS * TILE, rows * TILE))
        for number, pixels in enumerate(self.tiles):
            place = number % COLUMNS * TILE, number // COLUMNS * TILE
            picture.paste(Image.frombytes("RGBA", (TILE, TILE), pixels), place)
        path = CONTENT / f"Maps/Tiles/{name}.png"
        path.parent.mkdir(parents=True, exist_ok=True)
        picture.save(path, optimize=True)
        described = {"firstgid": 1, "name": name, "image": f"Tiles/{name}.png", "columns": COLUMNS, "margin": 0}
        described |= {"imagewidth": picture.width, "imageheight": picture.height, "spacing": 0}
        return described | {"tilewidth": TILE, "tileheight": TILE, "tilecount": COLUMNS * rows}

    def save(self, name):
        common = {"x": 0, "y": 0, "opacity": 1, "visible": True}
        layers = [{"id": i} | common | layer for i, layer in enumerate(self.layers(), 2)]
        grid = {"id": 1, "name": "Grid", "type": "group"} | common | {"layers": layers}
        whole = {"type": "map", "version": "1.10", "orientation": "orthogonal", "renderorder": "right-down"}
        whole |= {"infinite": False, "width": self.width, "height": self.height, "tilewidth": TILE, "tileheight": TILE}
        borders = (("borderWidth", (ASIDE + 1) * TILE), ("borderHeight", (ABOVE + 1) * TILE))
        whole["properties"] = [{"name": side, "type": "int", "value": value} for side, value in borders]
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
