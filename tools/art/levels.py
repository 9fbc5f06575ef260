#!/usr/bin/python3
"""Plays the beginning of every level and puts a picture of each side by side, row by row: docs/levels.png.

    tools/art/levels.py [out.png]
"""

import json
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path
from tempfile import TemporaryDirectory

from PIL import Image

ROOT = Path(__file__).resolve().parents[2]
ACROSS, WIDTH, HEIGHT = 3, 320, 180


def names():
    for row in json.loads((ROOT / "content/Database/Level.json").read_text()):
        yield from (one[0] for one in row["each"]) if "each" in row else [row["name"]]


def picture(level):
    """As soon as the first enemies have come."""
    with TemporaryDirectory() as folder:
        script = Path(folder) / "script.txt"
        lines = ["0 seed 42", "0 profile fresh", "0 window 640 360", "0 frames 50", f"0.5 level {level}", "0.6 protect"]
        script.write_text("\n".join([*lines, "13 screenshot level.png", "13.1 quit"]))
        subprocess.run([ROOT / "tools/drive", script], cwd=folder, check=True, stdout=subprocess.DEVNULL)
        return Image.open(Path(folder) / "level.png").convert("RGB").resize((WIDTH, HEIGHT), Image.Resampling.LANCZOS)


if __name__ == "__main__":
    with ThreadPoolExecutor(3) as players:
        pictures = list(players.map(picture, names()))
    sheet = Image.new("RGB", (ACROSS * WIDTH, -(-len(pictures) // ACROSS) * HEIGHT))
    for k, one in enumerate(pictures):
        sheet.paste(one, (k % ACROSS * WIDTH, k // ACROSS * HEIGHT))
    sheet.quantize(256, dither=Image.Dither.NONE).save(sys.argv[1] if len(sys.argv) > 1 else ROOT / "docs/levels.png", optimize=True)
