#!/usr/bin/python3
"""Draws every picture of the game anew into content/, and makes its sounds and music; with names of families, only those.

    tools/art/draw.py [bosses enemies …]
"""

import sys
from importlib import import_module
from multiprocessing import Pool

FAMILIES = [
    "bosses",
    "quib",
    "choice",
    "effects",
    "enemies",
    "finale",
    "helpers",
    "projectiles",
    "pickups",
    "icons",
    "hud",
    "leaderboard",
    "overlays",
    "grown",
    "young",
    "doubles",
    "goose",
    "pictures",
    "maps",
    "title",
    "results",
    "sounds",
    "music",
]


def family(name):
    import_module(name).draw()
    return name


if __name__ == "__main__":
    with Pool(3) as workers:
        for name in workers.imap_unordered(family, sys.argv[1:] or FAMILIES, chunksize=1):
            print(name)
