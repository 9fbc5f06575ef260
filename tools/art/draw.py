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


def parts(name):
    """Music takes longest: each piece is a job of its own."""
    return [(name, piece.__name__) for piece in import_module(name).PIECES] if name == "music" else [(name,)]


def draw(job):
    name, *piece = job
    import_module(name).draw(*piece)
    return " ".join(job)


if __name__ == "__main__":
    with Pool(3) as workers:
        jobs = [job for name in sys.argv[1:] or FAMILIES for job in parts(name)]
        for job in workers.imap_unordered(draw, jobs, chunksize=1):
            print(job)
