#!/usr/bin/python3
"""Draws every picture of the game anew into content/, and makes its sounds and music; with names of families, only those.
Maps and pieces of music can be named after theirs; "moving" are the lamps, engines and fountains of all maps.

    tools/art/draw.py [bosses enemies …]
    tools/art/draw.py maps Hive moving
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


def parts(family):
    """Maps and music take longest: each of them is a job of its own."""
    if family == "maps":
        return import_module(family).PARTS
    return [piece.__name__ for piece in import_module(family).PIECES] if family == "music" else []


def jobs(words):
    """Families, with their parts where only some are wanted."""
    known = set(words) & set(FAMILIES)
    for family in FAMILIES:
        if family in known or not words:
            wanted = [part for part in parts(family) if part in words]
            known.update(wanted)
            yield from [(family, part) for part in wanted or parts(family)] or [(family,)]
    if unknown := set(words) - known:
        sys.exit(f"There is no {', '.join(sorted(unknown))} here. There are {', '.join(FAMILIES)}.")


def draw(job):
    family, *part = job
    import_module(family).draw(*part)
    return " ".join(job)


if __name__ == "__main__":
    wanted = list(jobs(sys.argv[1:]))
    with Pool(3) as workers:
        for job in workers.imap_unordered(draw, wanted, chunksize=1):
            print(job)
