"""The floor of a map as one big picture.

Everything on it is drawn as it looks by day. Then it becomes night: `lit` dims the room, and only what lies under a
lamp or a window shows its colours. So floors stay calm below those who fight on them, whatever lies there.

x points right and y up, in pixels from the lower left corner, as in drawings.
"""

from math import ceil, floor

from PIL import Image, ImageChops, ImageDraw, ImageFilter

from drawing import Drawing
from palette import INK

STEP = 12  # of brightness; between two of them pixels alternate
# The order in which the pixels of a square of four by four become bright.
BAYER = (0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5)


def picture_of(drawing, strength=1.0):
    """The drawing as an image, and its left and upper edge."""
    columns, rows = [p[0] for p in drawing.pixels], [p[1] for p in drawing.pixels]
    left, top = min(columns), max(rows)
    image = Image.new("RGBA", (max(columns) - left + 1, top - min(rows) + 1))
    put = image.load()
    for (x, y), (red, green, blue, alpha) in drawing.pixels.items():
        put[x - left, top - y] = red, green, blue, round(alpha * strength)
    return image, left, top


class Ground:
    def __init__(self, width, height, colour):
        self.width, self.height = width, height
        self.picture = Image.new("RGB", (width, height), colour[:3])
        self.shadows = Image.new("L", (width, height), 255)
        self.lights = []  # (how bright it is where, colour)

    def fill(self, x, y, width, height, colour):
        """A rectangle; x and y may be outside."""
        box = x, self.height - y - height, x + width - 1, self.height - y - 1
        ImageDraw.Draw(self.picture).rectangle(box, fill=colour[:3])

    def area(self, points, colour):
        ImageDraw.Draw(self.picture).polygon([(x, self.height - y) for x, y in points], fill=colour[:3])

    def band(self, points, wide, colour):
        """Along the points, with round bends."""
        line = [(x, self.height - y) for x, y in points]
        ImageDraw.Draw(self.picture).line(line, fill=colour[:3], width=round(wide), joint="curve")

    def lay(self, thing, x, y, strength=1.0):
        """A drawing, or what draws one, with its (0, 0) at this place; what is worn is less than fully strong."""
        if callable(thing):
            d = Drawing()
            thing(d)
            thing = d
        image, left, top = picture_of(thing, strength)
        self.picture.paste(image, (round(x) + left, self.height - 1 - round(y) - top), image)

    # Light

    def shadow(self, points, strength=0.5, blur=3):
        """Of something that stands there: its outline on the floor."""
        corners = [(x, self.height - y) for x, y in points]
        margin = 4 * blur + 2
        left, top = (max(0, floor(min(corner[k] for corner in corners)) - margin) for k in (0, 1))
        right = min(self.width, ceil(max(x for x, _ in corners)) + margin)
        bottom = min(self.height, ceil(max(y for _, y in corners)) + margin)
        mask = Image.new("L", (right - left, bottom - top), 0)
        ImageDraw.Draw(mask).polygon([(x - left, y - top) for x, y in corners], fill=round(255 * strength))
        place = left, top, right, bottom
        dimmed = ImageChops.subtract(self.shadows.crop(place), mask.filter(ImageFilter.GaussianBlur(blur)))
        self.shadows.paste(dimmed, place)

    def lamp(self, x, y, radius, colour, strength=1.0):
        """A pool of light, rounder than wide as the floor is seen aslant."""
        far = 180  # in the gradient, at the middle of its edges
        pool = Image.radial_gradient("L").resize((2 * radius, round(1.5 * radius)))
        pool = pool.point([round(strength * 255 * max(0, 1 - v / far) ** 1.35) for v in range(256)])
        mask = Image.new("L", (self.width, self.height), 0)
        mask.paste(pool, (round(x) - radius, self.height - round(y) - pool.height // 2))
        self.lights.append((mask, colour))

    def window(self, x, y, colour, panes=(2, 2), size=(70, 52), slant=0.5, strength=0.5):
        """The moon through a window: bright panes that lean to the right."""
        wide, high = size
        mask = Image.new("L", (self.width, self.height), 0)
        for column in range(panes[0]):
            for row in range(panes[1]):
                left, bottom = column * (wide + 8), row * (high + 7)
                corners = ((left, bottom), (left + wide, bottom), (left + wide, bottom + high), (left, bottom + high))
                points = [(x + u + slant * v, self.height - y - v) for u, v in corners]
                ImageDraw.Draw(mask).polygon(points, fill=round(255 * strength / STEP) * STEP)
        self.lights.append((mask.filter(ImageFilter.GaussianBlur(1.6)), colour))

    def lit(self, night, aside, above):
        """The room with only its lights on. `night` is how the floor's colours come through in the dark. Towards its
        rim it becomes darker; what lies `aside` and `above`, outside of it, sinks into the dark."""
        light = Image.new("RGB", self.picture.size, night[:3])
        inside = self._room(aside + 60, above + 50, 40, 140)
        light = ImageChops.multiply(light, Image.merge("RGB", [self._stepped(inside)] * 3))
        for mask, colour in self.lights:
            mask = self._stepped(mask)
            light = ImageChops.add(
                light, Image.merge("RGB", [mask.point([v * c // 255 for v in range(256)]) for c in colour[:3]])
            )
        light = ImageChops.multiply(light, Image.merge("RGB", [self._stepped(self.shadows)] * 3))
        dark = Image.new("RGB", self.picture.size, INK[:3])
        return Image.composite(
            ImageChops.multiply(self.picture, light), dark, self._stepped(self._room(aside // 3, above // 2, 34, 0))
        )

    def _room(self, aside, above, blur, outside):
        """Where one is so far from the picture's edges, in soft steps."""
        mask = Image.new("L", self.picture.size, outside)
        ImageDraw.Draw(mask).rectangle((aside, above, self.width - aside, self.height - above), fill=255)
        return mask.filter(ImageFilter.GaussianBlur(blur))

    def _stepped(self, mask):
        """In few steps of brightness."""
        square = Image.new("L", (4, 4))
        square.putdata([order * STEP // 16 for order in BAYER])
        pattern = Image.new("L", mask.size)
        for x in range(0, mask.width, 4):
            pattern.paste(square, (x, 0))
        row = pattern.crop((0, 0, mask.width, 4))
        for y in range(0, mask.height, 4):
            pattern.paste(row, (0, y))
        return ImageChops.add(mask, pattern).point([min(255, v // STEP * STEP) for v in range(256)])
