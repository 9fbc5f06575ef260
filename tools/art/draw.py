#!/usr/bin/python3
"""Draws every picture of the game anew into content/, and makes its sounds and music; with names of families, only those.
After "maps", names of maps draw only these.

    tools/art/draw.py [bosses enemies …]
    tools/art/draw.py maps Hive Garden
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


def family(name, *parts):
    import_module(name).draw(*parts)
    return " ".join([name, *parts])


def main(*names):
    if names[:1] == ("maps",) and names[1:]:
        return print(family(*names))
    if unknown := set(names) - set(FAMILIES):
        sys.exit(f"There is no family {', '.join(sorted(unknown))}; there are {', '.join(FAMILIES)}")
    with Pool(3) as workers:
        for name in workers.imap_unordered(family, names or FAMILIES, chunksize=1):
            print(name)


if __name__ == "__main__":
    main(*sys.argv[1:])
