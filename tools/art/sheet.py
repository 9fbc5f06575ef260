"""Sheets: a picture with the sprites and clips that stand on it, as the program loads them.

Equal pictures are kept once, and every sprite is cut to what is drawn; its pivot says where it belongs.
"""

import json
from pathlib import Path

from PIL import Image

CONTENT = Path(__file__).parents[2] / "content"
WIDTH = 512
GAP = 1  # between sprites, so that none bleeds into its neighbour when it is scaled


class Sheet:
    def __init__(self, address):
        self.address = address
        self.clips = {}
        self._sprites = {}  # name → (picture, pivot, border)
        self._frames = {}  # what is drawn → name of its sprite

    def sprite(self, name, drawing, size=None, border=None):
        """Of a `size`, it keeps its whole frame round (0, 0), empty or not. `border` is what stays unstretched: left,
        bottom, right, top."""
        pixels = drawing.pixels or {(0, 0): (0, 0, 0, 0)}
        if size:
            corners = ((-(size[0] // 2), -(size[1] // 2)), ((size[0] - 1) // 2, (size[1] - 1) // 2))
            pixels = dict.fromkeys(corners, (0, 0, 0, 0)) | pixels
        columns, rows = [p[0] for p in pixels], [p[1] for p in pixels]
        left, top = min(columns), max(rows)
        picture = Image.new("RGBA", (max(columns) - left + 1, top - min(rows) + 1))
        for (column, row), colour in pixels.items():
            picture.putpixel((column - left, top - row), colour)
        self._sprites[name] = picture, (-left, top + 1), border

    def clip(self, name, drawings, speed, loop=False, events=None, size=None, border=None):
        """`speed` in frames per second; `events` by the time they happen at, in seconds; `size` and `border` as for sprites."""
        self.clips[name] = clip = {"frames": [], "framesPerSecond": speed}
        for i, drawing in enumerate(drawings):
            drawn = frozenset(drawing.pixels.items()), size
            if drawn not in self._frames:
                self._frames[drawn] = f"{name}-{i}"
                self.sprite(f"{name}-{i}", drawing, size, border)
            clip["frames"].append(self._frames[drawn])
        if loop:
            clip["loop"] = True
        if events:
            clip["events"] = events

    def same(self, name, other):
        """A second name for a clip."""
        self.clips[name] = self.clips[other]

    def save(self):
        places, size = self._packed()
        picture = Image.new("RGBA", size)
        sprites = {}
        for name, (image, pivot, border) in self._sprites.items():
            picture.paste(image, places[name])
            sprites[name] = {"rectangle": [*places[name], *image.size], "pivot": list(pivot)}
            if border:
                sprites[name]["border"] = list(border)
        path = CONTENT / f"{self.address}.png"
        path.parent.mkdir(parents=True, exist_ok=True)
        picture.save(path, optimize=True)
        path.with_suffix(".json").write_text(_text({"sprites": sprites, "clips": self.clips}))

    def _packed(self):
        """Rows of sprites, the high ones first."""
        width = max([WIDTH] + [image.width for image, *_ in self._sprites.values()])
        places, x, y, high, used = {}, 0, 0, 0, 1
        for name, (image, *_) in sorted(self._sprites.items(), key=lambda item: -item[1][0].height):
            if x + image.width > width:
                x, y, high = 0, y + high + GAP, 0
            places[name] = x, y
            x += image.width + GAP
            high, used = max(high, image.height), max(used, x - GAP)
        return places, (used, max(1, y + high))


def _text(sheet):
    """One sprite and one clip a line, so that a change shows as what it is."""
    parts = []
    for kind, entries in sheet.items():
        if entries:
            lines = [f"    {json.dumps(name)}: {json.dumps(entry)}" for name, entry in entries.items()]
            parts.append(f'  "{kind}": {{\n' + ",\n".join(lines) + "\n  }")
    return "{\n" + ",\n".join(parts) + "\n}\n"
