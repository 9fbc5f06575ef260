"""The three maps: where everything stands, and what each is made of. A letter is 3 by 3 tiles; walls are rectangles that
don't touch each other."""

from drawing import Drawing
from palette import *
from scenery import *
from sheet import Sheet
from tilemap import Map, Theme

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
        LABORATORY,
        Theme(
            floor=lab_floor,
            edge=(INK, NIGHT, SLATE, STONE),
            wall=toy_wall,
            lamp=lamp,
            light=PINK,
            landmark=railway,
            things=[(chalk, 5), (cable, 8), (marbles, 8), (blocks, 7), (puddle(ABYSS, TEAL), 4)],
        ),
    ),
    "Greenhouse": Map(
        GREENHOUSE,
        Theme(
            floor=garden_floor,
            edge=(INK, BARK, CLAY, TAN),
            wall=hedge_wall,
            lamp=lantern,
            light=LIME,
            landmark=round_place,
            things=[(flowers, 22), (path_stones, 8), (puddle(NIGHT, SLATE), 5)],
        ),
    ),
    "Cellar": Map(
        CELLAR,
        Theme(
            floor=cellar_floor,
            edge=(INK, NIGHT, DUSK, SLATE),
            wall=stone_wall,
            lamp=torch,
            light=ORANGE,
            landmark=magic_circle,
            things=[(bones, 8), (cracks, 16), (puddle(WINE, BRICK), 4)],
        ),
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
