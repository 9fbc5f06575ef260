"""Pictures made of lit shapes.

x points right and y up, in pixels from the pivot, which is where a thing touches the ground. Light falls from the top
left. Shapes are painted one over the other, back to front, each in the three tones of its ramp; where one lies on
another, the lower one gets a crease. `outlined` then puts the line round the whole figure.

    d = Drawing()
    d.ball(0, 6, 7, 6, CRIMSON)              # a tomato
    with d.moved(0, 12, turn=15):            # everything in here is moved, turned and stretched together
        d.stamp(0, 0, "lgl\\n.g.", l=LEAF, g=MOSS)
    sheet.sprite("tomato", d.outlined())
"""

from contextlib import contextmanager
from math import ceil, cos, floor, hypot, radians, sin, sqrt

from palette import DARKER, LINES

LIGHT = (-0.55, 0.62, 0.56)
BRIGHT, DIM = 0.80, 0.10  # how much light a pixel needs for the bright tone, and for the middle one
IDENTITY = (1.0, 0.0, 0.0, 1.0, 0.0, 0.0)


def _combined(m, n):
    """First n, then m; (a, b, c, d, x, y) maps (u, v) to (a u + b v + x, c u + d v + y)."""
    a, b, c, d, x, y = m
    e, f, g, h, u, v = n
    return a * e + b * g, a * f + b * h, c * e + d * g, c * f + d * h, a * u + b * v + x, c * u + d * v + y


def _placed(x, y, turn, wide, high, lean=0.0):
    turned, upright = sin(radians(turn)), cos(radians(turn))
    return wide * upright, high * (lean * upright - turned), wide * turned, high * (lean * turned + upright), x, y


def _tone(nx, ny, r2):
    """The tone of a round surface: 1 shade, 2 base, 3 light; (nx, ny) points outwards, r2 is 1 at the rim."""
    length = hypot(nx, ny) or 1
    r = sqrt(min(r2, 1))
    light = (LIGHT[0] * nx + LIGHT[1] * ny) * r / length + LIGHT[2] * sqrt(max(0, 1 - r2))
    return 3 if light > BRIGHT else 2 if light > DIM else 1


class Drawing:
    def __init__(self):
        self.pixels = {}  # (column, row upwards) → colour
        self._matrix = IDENTITY

    @contextmanager
    def moved(self, x=0, y=0, turn=0, wide=1, high=1, lean=0):
        """Degrees against the clock; `lean` shifts what is one higher by so much to the right."""
        outer = self._matrix
        self._matrix = _combined(outer, _placed(x, y, turn, wide, high, lean))
        yield self
        self._matrix = outer

    def ball(self, x, y, rx, ry, ramp, turn=0, tone=None, crease=True, inside=False, above=-1.0):
        """`above` cuts off what lies lower in the ball: 0 leaves the upper half."""
        matrix = _combined(self._matrix, _placed(x, y, turn, rx, ry))

        def shade(u, v):
            r2 = u * u + v * v
            return (u, v, r2) if r2 <= 1 and v >= above else None

        self._paint(matrix, (-1, -1, 1, 1), shade, ramp, tone, crease, inside)

    def limb(self, points, start, end, ramp, tone=None, crease=True, inside=False):
        """A round tube through the points, `start` thick (as a radius) at the first and `end` at the last."""
        joints = len(points) - 1
        segments = []
        for i, ((x0, y0), (x1, y1)) in enumerate(zip(points, points[1:])):
            r0, r1 = start + (end - start) * i / joints, start + (end - start) * (i + 1) / joints
            segments.append((x0, y0, x1 - x0, y1 - y0, max((x1 - x0) ** 2 + (y1 - y0) ** 2, 1e-9), r0, r1 - r0))

        def shade(u, v):
            best = None
            for x, y, dx, dy, length2, r, growth in segments:
                along = min(1, max(0, ((u - x) * dx + (v - y) * dy) / length2))
                ox, oy, radius = u - x - along * dx, v - y - along * dy, r + along * growth
                r2 = (ox * ox + oy * oy) / (radius * radius or 1e-9)
                if r2 <= 1 and (best is None or r2 < best[2]):
                    best = ox, oy, r2
            return best

        thick = max(start, end)
        xs, ys = [p[0] for p in points], [p[1] for p in points]
        box = min(xs) - thick, min(ys) - thick, max(xs) + thick, max(ys) + thick
        self._paint(self._matrix, box, shade, ramp, tone, crease, inside)

    def slab(self, points, ramp, tone=None, crease=True, inside=False, bevel=1):
        """A flat piece with the given corners; its upper left edges catch the light."""
        edges = list(zip(points, points[1:] + points[:1]))
        level, crossings = None, []  # where edges cross the row that is being asked for

        def shade(u, v):
            nonlocal level, crossings
            if v != level:
                level = v
                crossings = [x0 + (v - y0) * (x1 - x0) / (y1 - y0) for (x0, y0), (x1, y1) in edges if (y0 > v) != (y1 > v)]
            within = False
            for x in crossings:
                if u < x:
                    within = not within
            return (0, 0, 0) if within else None

        xs, ys = [p[0] for p in points], [p[1] for p in points]
        mask = self._covered(self._matrix, (min(xs), min(ys), max(xs), max(ys)), shade)
        tones = dict.fromkeys(mask, 2 if tone is None else tone)
        if tone is None and bevel:
            for column, row in mask:
                if any((column + i, row - i) not in mask for i in range(1, bevel + 1)):
                    tones[column, row] = 1
                if any((column - i, row) not in mask or (column, row + i) not in mask for i in range(1, bevel + 1)):
                    tones[column, row] = 3
                if (column, row - 1) not in mask or (column + 1, row) not in mask:
                    tones[column, row] = 1
        self._lay(tones, ramp, crease, inside)

    def box(self, x, y, width, height, ramp, **options):
        """A slab from its lower left corner."""
        self.slab([(x, y), (x + width, y), (x + width, y + height), (x, y + height)], ramp, **options)

    def line(self, points, colour):
        """One pixel thin."""
        a, b, c, d, x, y = self._matrix
        points = [(a * u + b * v + x, c * u + d * v + y) for u, v in points]
        for (x0, y0), (x1, y1) in zip(points, points[1:]):
            steps = max(1, ceil(max(abs(x1 - x0), abs(y1 - y0))))
            for i in range(steps + 1):
                self.pixels[floor(x0 + (x1 - x0) * i / steps), floor(y0 + (y1 - y0) * i / steps)] = colour

    def stamp(self, x, y, rows, /, mirrored=False, **colours):
        """Pixels by hand: a letter is a colour, a dot leaves what is there. (x, y) is the middle of the picture; it
        moves with the drawing but is never turned or stretched."""
        rows = rows.split()
        a, b, c, d, tx, ty = self._matrix
        left = round(a * x + b * y + tx - len(rows[0]) / 2)
        top = round(c * x + d * y + ty + len(rows) / 2) - 1
        for j, row in enumerate(rows):
            for i, letter in enumerate(reversed(row) if mirrored else row):
                if letter != ".":
                    self.pixels[left + i, top - j] = colours[letter]

    def at(self, x, y):
        """Where a point lies in the picture, in whole pixels."""
        a, b, c, d, tx, ty = self._matrix
        return round(a * x + b * y + tx), round(c * x + d * y + ty)

    def dot(self, x, y, colour):
        self.stamp(x, y, "o", o=colour)

    def glow(self, x, y, rx, ry, colour):
        """A veil behind what is there."""
        matrix = _combined(self._matrix, _placed(x, y, 0, rx, ry))
        disc = self._covered(matrix, (-1, -1, 1, 1), lambda u, v: u * u + v * v <= 1)
        self.pixels = {**dict.fromkeys(disc, colour), **self.pixels}

    def hole(self, x, y, rx, ry):
        matrix = _combined(self._matrix, _placed(x, y, 0, rx, ry))
        for place in self._covered(matrix, (-1, -1, 1, 1), lambda u, v: u * u + v * v <= 1):
            self.pixels.pop(place, None)

    def add(self, other, x=0, y=0):
        for (column, row), colour in other.pixels.items():
            self.pixels[column + x, row + y] = colour
        return self

    def cut(self, other):
        """Takes away what the other drawing covers."""
        self.pixels = {place: colour for place, colour in self.pixels.items() if place not in other.pixels}
        return self

    def within(self, other):
        """Keeps only what lies on the other drawing."""
        self.pixels = {place: colour for place, colour in self.pixels.items() if place in other.pixels}
        return self

    def recoloured(self, change):
        made = Drawing()
        made.pixels = {place: change(colour) for place, colour in self.pixels.items()}
        return made

    def mirrored(self):
        made = Drawing()
        made.pixels = {(-1 - column, row): colour for (column, row), colour in self.pixels.items()}
        return made

    def outlined(self, colour=None):
        """With a line of one pixel round it, in the dark tint of what it goes round."""
        line = {}
        for (column, row), inner in self.pixels.items():
            if inner[3] < 255:
                continue
            for place in ((column, row - 1), (column + 1, row), (column - 1, row), (column, row + 1)):
                if self.pixels.get(place, (0, 0, 0, 0))[3] < 255:
                    line.setdefault(place, colour or LINES.get(inner, inner))
        made = Drawing()
        made.pixels = {**self.pixels, **line}
        return made

    def _covered(self, matrix, box, shade):
        """Pixel → what `shade` says of its middle in the shape's own coordinates, where it says anything."""
        a, b, c, d, x, y = matrix
        area = a * d - b * c
        if abs(area) < 1e-9:
            return {}
        left, bottom, right, top = box
        corners = [(a * u + b * v + x, c * u + d * v + y) for u in (left, right) for v in (bottom, top)]
        columns = range(floor(min(p[0] for p in corners)), ceil(max(p[0] for p in corners)) + 1)
        rows = range(floor(min(p[1] for p in corners)), ceil(max(p[1] for p in corners)) + 1)
        found = {}
        for row in rows:
            for column in columns:
                px, py = column + 0.5 - x, row + 0.5 - y
                answer = shade((d * px - b * py) / area, (a * py - c * px) / area)
                if answer:
                    found[column, row] = answer
        return found

    def _paint(self, matrix, box, shade, ramp, tone, crease, inside):
        a, b, c, d, _, _ = matrix
        area = a * d - b * c
        covered = self._covered(matrix, box, shade)
        if tone is not None:
            tones = dict.fromkeys(covered, tone)
        else:  # a surface's direction maps with the inverse transpose
            tones = {
                place: _tone((d * nx - c * ny) / area, (a * ny - b * nx) / area, r2)
                for place, (nx, ny, r2) in covered.items()
            }
        self._lay(tones, ramp, crease, inside)

    def _lay(self, tones, ramp, crease, inside):
        if isinstance(ramp[0], int):
            raise TypeError("shapes are painted with a ramp such as GRASS, not with a single colour")
        pixels = self.pixels
        if inside:
            tones = {place: tone for place, tone in tones.items() if place in pixels}
        if crease:
            rim = {
                place
                for column, row in tones
                for place in ((column, row - 1), (column + 1, row), (column - 1, row), (column, row + 1))
                if place in pixels and place not in tones
            }
            for place in rim:
                pixels[place] = DARKER.get(pixels[place], pixels[place])
        for place, tone in tones.items():
            pixels[place] = ramp[tone]
