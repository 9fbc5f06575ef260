"""The maps, each from the room that its own file describes, and all that moves in them."""

import bathroom
import bedroom
import brook
import cellar
import classroom
import flood
import garden
import greenhouse
import hall
import harvest
import hive
import laboratory
import library
import playhouse
import readingroom
import theatre
import twobeds
import webs
import winter
from drawing import Drawing
from palette import *
from scenery import veil
from sheet import Sheet
from tilemap import WATCHERS, Map

ROOMS = {
    "Laboratory": laboratory.ROOM,
    "LaboratoryDay": playhouse.ROOM,
    "Greenhouse": greenhouse.ROOM,
    "GreenhouseDay": webs.ROOM,
    "Cellar": cellar.ROOM,
    "Bedroom": twobeds.ROOM,
    "BedroomDay": bedroom.ROOM.by_day(back=laboratory.morning),
    "Garden": brook.ROOM,
    "GardenDay": garden.ROOM.by_day(),
    "Library": library.ROOM,
    "LibraryDay": readingroom.ROOM,
    "Bathroom": flood.ROOM,
    "BathroomDay": bathroom.ROOM.by_day(),
    "Theatre": theatre.ROOM,
    "Rehearsal": theatre.REHEARSAL,
    "Finale": theatre.FINALE,
    "Hall": hall.ROOM,
    "Harvest": harvest.ROOM,
    "Hive": hive.ROOM,
    "Classroom": classroom.ROOM,
    "Winter": winter.ROOM,
}


def watcher(sheet, kind):
    """Two eyes that blink now and then, no two kinds at the same time."""
    colour, apart, size = ((AMBER, 5, 2), (CORAL, 7, 2), (LIME, 4, 1), (AMBER, 9, 3))[kind]
    frames = []
    for i in range(23 + 3 * kind):
        d = Drawing()
        for x in (0, apart):
            d.pixels.update({(x + column, 14 + row): colour for column in range(size) for row in range(size)})
        frames.append(Drawing() if i in (5 * kind + 2, 5 * kind + 4) else veil(d, INK, 0.35))
    sheet.clip(f"watcher-{kind + 1}", frames, 5, loop=True)


def things():
    sheet = Sheet("Maps/Obstacles")
    for kind in range(WATCHERS):
        watcher(sheet, kind)
    fronts = {clip for room in ROOMS.values() for _, clip in room.furniture.values()}  # these are part of a picture
    for room in ROOMS.values():
        for clip, paint in room.clips.items() if not room.is_day else ():
            frames = []
            for i in range(16):
                d = Drawing()
                paint(d, i / 16)
                if clip == room.lamp:
                    lamp = d.outlined()
                    lamp.glow(0, 24, 13, 13, faint(room.glow, 0.3))
                    lamp.glow(0, 24, 21, 21, faint(room.glow, 0.14))
                    frames.append(lamp)
                elif clip in fronts:
                    frames.append(Drawing().add(d, 0, 1))  # it stands a pixel before what it is part of
                else:
                    frames.append(room.shown(d.outlined()))
            sheet.clip(clip, frames, 10, loop=True)
    sheet.save()


PARTS = [*ROOMS, "moving"]


def draw(part):
    """A map, or all that moves in any."""
    if part == "moving":
        things()
    else:
        Map(ROOMS[part]).save(part)
