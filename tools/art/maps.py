"""The three maps, each from the room that its own file describes, and all that moves in them."""

import cellar
import greenhouse
import laboratory
from drawing import Drawing
from sheet import Sheet
from tilemap import Map

ROOMS = {"Laboratory": laboratory.ROOM, "Greenhouse": greenhouse.ROOM, "Cellar": cellar.ROOM}


def draw():
    sheet = Sheet("Maps/Obstacles")
    for name, room in ROOMS.items():
        Map(room).save(name)
        for clip, paint in room.clips.items():
            frames = []
            for i in range(16):
                d = Drawing()
                paint(d, i / 16)
                frames.append(d.outlined() if clip == room.lamp else d)
            sheet.clip(clip, frames, 10, loop=True)
    sheet.save()
