"""What interfaces are built of: panels, buttons, bars, cursors and small signs. Those with a border are drawn sliced, at
any size."""

from drawing import Drawing
from effects import disc, ring
from icons import LOCK
from palette import *
from sheet import Sheet


def panel(ramp, floor, size=16, rim=2):
    """Chamfered, lit along its upper left; the floor is one colour, so that any size looks right."""
    d = Drawing()
    half = size / 2
    for inset, colours in ((0, (ramp[0],) * 4), (1, ramp), (1 + rim, (floor,) * 4)):
        far = half - inset
        cut = 1 if inset > 1 else 2
        corners = [(-far + cut, far), (far - cut, far), (far, far - cut), (far, -far + cut)]
        corners += [(far - cut, -far), (-far + cut, -far), (-far, -far + cut), (-far, far - cut)]
        d.slab(corners, colours, crease=False)
    return d


def mark():
    """Stands around what keys have chosen, where that has a look of its own already."""
    d = Drawing()
    for inset, colour in ((0, WHITE), (1, INK)):
        far = 8 - inset
        for along in range(-far, far):
            for side in (-far, far - 1):
                d.pixels[along, side] = d.pixels[side, along] = colour
    for corner in ((-8, -8), (-8, 7), (7, -8), (7, 7)):
        d.pixels.pop(corner)
    return d


def window():
    """A board of the laboratory, held by a screw in each corner."""
    d = panel(STEEL, NIGHT, size=32)
    for x in (-10, 10):
        for y in (-10, 10):
            d.stamp(x, y, ".ff. fssf fssf .ff.".replace("s", "f"), f=STONE)
            d.stamp(x, y, ".m.. m..d ..d. .d..", m=FOG, d=INK)
    return d


def tape():
    """A strip to write on, torn off by hand."""
    d = Drawing()
    for column in range(-9, 9):
        for row in range(-6, 7):
            if column in (-9, 8) and row % 2:
                continue
            d.pixels[column, row] = CREAM if row > -5 else TAN
    return d


def button(cap, side, light, line=INK, sunk=0):
    """Stands three pixels high until it is pressed."""
    d = Drawing()
    wide, high = 24, 20
    for column in range(wide):
        for row in range(sunk, high):
            colour = cap
            if column in (0, wide - 1) or row in (sunk, high - 1):
                colour = line
            elif row == sunk + 1:
                colour = light
            elif row >= high - 4 + sunk:
                colour = side
            d.pixels[column - wide // 2, high // 2 - 1 - row] = colour
    for column in (-wide // 2, wide // 2 - 1):
        for row in (sunk, high - 1):
            d.pixels.pop((column, high // 2 - 1 - row))
    return d


def lamps():
    """One stands at the left of a button and burns while the hand is on it. The selected button has an arrow in its place,
    so that it is also told by its shape."""
    colours = {"off": (NIGHT, DUSK, STONE), "on": (ABYSS, AMBER, WHITE), "dead": (INK, NIGHT, NIGHT)}
    drawn = {f"lamp-{name}": Drawing() for name in colours}
    for d, (rim, glass, spark) in zip(drawn.values(), colours.values()):
        d.stamp(0.5, 0.5, ".ooo. osggo ogggo ogggo .ooo.", o=rim, g=glass, s=spark)
    drawn["arrow"] = arrow = Drawing()
    arrow.stamp(-0.5, 0.5, "ii..... iiii... iiiiii. iiiiiii iiiiii. iiii... ii.....", i=INK)
    return drawn


def bar(ramp):
    d = Drawing()
    d.box(-3, -3, 6, 6, ramp, crease=False, bevel=0)
    for column in range(-3, 3):
        d.pixels[column, 2] = ramp[3]
        d.pixels[column, -3] = ramp[1]
    return d


def small_bar():
    """Hangs over the heads of mini-bosses: a dark slot and what fills it."""
    slot, filling = Drawing(), Drawing()
    slot.box(-3, -2, 6, 5, (INK, INK, INK, INK), crease=False)
    slot.box(-2, -1, 4, 3, (NIGHT, NIGHT, NIGHT, NIGHT), crease=False)
    for corner in ((-3, 2), (2, 2), (-3, -2), (2, -2)):
        slot.pixels.pop(corner)
    for row, colour in enumerate(EMBER[1:], start=-1):
        filling.pixels[0, row] = colour
    return slot, filling


def pointer(colour=WHITE):
    d = Drawing()
    rows = "w...... ww..... www.... wwww... wwwww.. wwwwww. wwwwwww wwww... w.ww... ...ww.."
    for j, row in enumerate(rows.split()):
        for i, letter in enumerate(row):
            if letter == "w":
                d.pixels[i, -1 - j] = colour
    return d.outlined(INK)


def crosshair():
    d = Drawing()
    ring(d, 6.5, 0.8, MINT)
    for x, y in ((0, 8), (0, -9), (8, 0), (-9, 0)):
        d.box(x - (y != 0), y - (x != 0), 2, 2, JELLY, tone=3, crease=False)
    d.box(-1, -1, 2, 2, SNOW, tone=3, crease=False)
    return d.outlined(INK)


def stick():
    """What shows under a thumb on touch screens: the ring stays where the thumb came down, the knob follows it."""
    base, knob = Drawing(), Drawing()
    disc(base, 23.5, faint(NIGHT, 0.35))
    ring(base, 23, 1, faint(FOAM, 0.5))
    for k in range(4):
        ring(base, 18.5, 1.5, faint(FOAM, 0.5), start=k / 4 - 0.03, part=0.06)
    knob.ball(0, 0, 9, 9, (ABYSS, TEAL, MINT, FOAM))
    return {"stick-ring": base, "stick-knob": knob.outlined().recoloured(lambda colour: faint(colour, 0.8))}


def lever(is_on):
    """Lies to the right in a lit slot, or to the left in a dark one."""
    d = Drawing()
    floor, knob = (TEAL, WHITE) if is_on else (INK, FOG)
    wide, high = 20, 10
    for column in range(wide):
        for row in range(high):
            is_knob = column >= 10 if is_on else column < 10
            is_edge = column in (0, wide - 1) or row in (0, high - 1)
            colour = knob if is_knob and not is_edge else STONE if is_edge else floor
            if is_knob and row == high - 2:
                colour = MINT if is_on else SLATE
            d.pixels[column - wide // 2, high // 2 - 1 - row] = colour
    for column in (-wide // 2, wide // 2 - 1):
        for row in (-high // 2, high // 2 - 1):
            d.pixels.pop((column, row))
    return d


def knob():
    """Stands on the bar of a slider."""
    d = Drawing()
    d.stamp(0, 0, "www www www www www www www mmm", w=WHITE, m=MINT)
    return d.outlined(INK)


def sign(rows, colour=WHITE):
    d = Drawing()
    d.stamp(0, 0, rows, w=colour)
    return d.outlined(INK)


def news():
    """Sits on the corner of what the player hasn't looked at yet."""
    d = Drawing()
    d.stamp(0, 0, ".rrrrr. rrrwrrr rrrwrrr rrrwrrr rrrrrrr rrrwrrr .rrrrr.", r=RED, w=WHITE)
    return d.outlined(INK)


def clock():
    """For runs that only end when the player does."""
    d = Drawing()
    d.ball(0, 0, 9, 9, GOLD)
    disc(d, 6.5, WHITE)
    d.limb([(0, 0), (0, 5)], 0.8, 0.8, SHADOW, tone=0)
    d.limb([(0, 0), (3, -1)], 0.8, 0.8, SHADOW, tone=0)
    return d.outlined()


def coin():
    """Round and shaded, so that nobody reads it as another nought."""
    d = Drawing()
    d.ball(0, 0, 5, 5, GOLD)
    d.stamp(0, 0, ".l. lwl .l.", l=LEMON, w=WHITE)
    return d.outlined()


def skull():
    """Where a boss was."""
    d = Drawing()
    d.ball(0, 2, 9, 8, BONE)
    d.box(-5, -9, 10, 6, BONE, crease=False)
    d.stamp(0, 0, "iii..iii iii..iii iii..iii .i....i. ...ii... ........ i.i..i.i i.i..i.i", i=INK)
    return d.outlined()


def pain():
    """Strips that redden the edges of the screen, in steps like all other light."""
    strips = {name: Drawing() for name in ("left", "right", "top", "bottom")}
    for depth in range(28):
        colour = faint(RED, 0.75 * (1 - depth // 4 / 7) ** 1.6)
        for along in range(2):
            strips["left"].pixels[depth, along] = strips["right"].pixels[-depth, along] = colour
            strips["top"].pixels[along, -depth] = strips["bottom"].pixels[along, depth] = colour
    return strips


SMALL_SIGNS = {
    "close": ("w...w .w.w. ..w.. .w.w. w...w", WHITE),
    "check": ("......w .....ww w...ww. ww.ww.. .www... ..w....", MINT),
    "next": ("w... ww.. www. wwww www. ww.. w...", WHITE),
    "previous": ("...w ..ww .www wwww .www ..ww ...w", WHITE),
    "lock": (LOCK, FOG),
    "star": ("...w... ...w... wwwwwww .wwwww. ..www.. .ww.ww. .w...w.", LEMON),
    "star-empty": ("...w... ...w... wwwwwww .wwwww. ..www.. .ww.ww. .w...w.", SLATE),
    "cup": ("wwwwwww w.www.w w.www.w .wwwww. ...w... ..www.. .wwwww.", LEMON),
    "reroll": ("..www..w .w...www w....www w....... w.....w. .w...w.. ..www...", WHITE),
    "chat": (".wwwwwww. wwwwwwwww ww.w.w.ww wwwwwwwww .wwwwwww. ..ww..... ..w......", WHITE),
    "cart": ("ww....... .wwwwwwww .w.w.w.ww .wwwwwww. ..w...... ..wwwwww. ......... ..w....w.", WHITE),
    "letter": ("wwwwwwwww ww.....ww w.w...w.w w..w.w..w w...w...w w.......w wwwwwwwww", WHITE),
    "pause": ("ww.ww ww.ww ww.ww ww.ww ww.ww ww.ww", WHITE),
}


def draw():
    sheet = Sheet("UI/Kit")
    panels = {
        "panel": panel(STEEL, DUSK),
        "panel-dark": panel(IRON, NIGHT),
        "panel-bright": panel(JELLY, DUSK),
        "tooltip": panel((INK, STONE, FOG, MIST), INK, rim=1),
        "slot": panel((INK, SLATE, NIGHT, INK), NIGHT, rim=1),
        "mark": mark(),
        "bar-back": panel((INK, NIGHT, NIGHT, INK), NIGHT, size=10, rim=1),
    }
    for name, drawing in panels.items():
        sheet.sprite(name, drawing, border=(4, 4, 4, 4))
    sheet.sprite("window", window(), border=(10, 10, 10, 10))
    sheet.sprite("tape", tape(), border=(3, 3, 3, 3))
    states = {
        "normal": (SLATE, DUSK, STONE),
        "hover": (MINT, TEAL, FOAM),
        "pressed": (MINT, TEAL, MINT, INK, 2),
        "selected": (MINT, TEAL, FOAM, WHITE),
        "disabled": (DUSK, NIGHT, DUSK),
    }
    for name, look in states.items():
        sheet.sprite(f"button-{name}", button(*look), size=(24, 20), border=(4, 9, 4, 10))
    for name, drawing in lamps().items():
        sheet.sprite(name, drawing, size=(9, 10))
    bars = {"health": CRIMSON, "boss": EMBER, "experience": WATER, "shield": TIN, "time": GOLD, "plain": JELLY, "light": SNOW}
    for name, ramp in bars.items():
        sheet.sprite(f"bar-{name}", bar(ramp), border=(1, 1, 1, 1))
    slot, filling = small_bar()
    sheet.sprite("small-bar-back", slot, border=(2, 2, 2, 2))
    sheet.sprite("small-bar-boss", filling)
    sheet.sprite("cursor-default", pointer())
    sheet.sprite("cursor-pointer", pointer(MINT))
    sheet.sprite("cursor-crosshair", crosshair())
    for name, drawing in stick().items():
        sheet.sprite(name, drawing)
    sheet.sprite("lever-off", lever(False))
    sheet.sprite("lever-on", lever(True))
    sheet.sprite("slider-knob", knob())
    for side, strip in pain().items():
        sheet.sprite(f"pain-{side}", strip)
    sheet.sprite("new", news())
    sheet.sprite("clock", clock(), size=(24, 24))
    sheet.sprite("coin", coin(), size=(13, 13))
    sheet.sprite("skull", skull(), size=(24, 24))
    for name, (rows, colour) in SMALL_SIGNS.items():
        sheet.sprite(name, sign(rows, colour))
    sheet.save()
