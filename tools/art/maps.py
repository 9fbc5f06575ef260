"""The three maps, each from the room that its own file describes, and all that moves in them."""

import cellar
import greenhouse
import laboratory
from drawing import Drawing
from palette import faint
from scenery import veil
from sheet import Sheet
from tilemap import Map

ROOMS = {"Laboratory": laboratory.ROOM, "Greenhouse": greenhouse.ROOM, "Cellar": cellar.ROOM}


def draw():
    sheet = Sheet("Maps/Obstacles")
    for name, room in ROOMS.items():
        Map(room).save(name)
        fronts = [clip for _, clip in room.furniture.values()]  # these are part of a picture
        for clip, paint in room.clips.items():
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
                    frames.append(d)
                else:
                    frames.append(veil(d.outlined(), room.dim, 0.3))
            sheet.clip(clip, frames, 10, loop=True)
    sheet.save()
