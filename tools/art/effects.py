"""What flashes, burns and bubbles for a moment: blows, spells, states of a unit, and the marks on the ground that warn of
what is about to land there. Radii are those of the rules, in pixels, so a player can trust what he sees."""

from math import atan2, cos, pi, sin

from drawing import Drawing
from enemies import flame
from palette import *
from sheet import Sheet


def ring(d, radius, thick, colour, start=0.0, part=1.0, taper=False):
    """An arc of a circle round (0, 0); `start` and `part` in turns against the clock, `taper` thins it towards its end."""
    reach = int(radius + thick) + 1
    for row in range(-reach, reach):
        for column in range(-reach, reach):
            x, y = column + 0.5, row + 0.5
            far = (x * x + y * y) ** 0.5
            if abs(far - radius) > thick:
                continue
            turn = (_turn(x, y) - start) % 1
            if turn <= part and (not taper or abs(far - radius) <= thick * (1 - turn / part) ** 0.5):
                d.pixels[column, row] = colour


def _turn(x, y):
    return atan2(y, x) / (2 * pi)


def disc(d, radius, colour, ragged=0.0):
    """`ragged` is how far its rim strays, in parts of the radius."""
    reach = int(radius * (1 + ragged)) + 1
    for row in range(-reach, reach):
        for column in range(-reach, reach):
            x, y = column + 0.5, row + 0.5
            rim = radius
            if ragged:
                angle = atan2(y, x)
                rim *= 1 - ragged * (0.5 + 0.3 * sin(5 * angle + 1) + 0.2 * sin(9 * angle))
            if x * x + y * y <= rim * rim:
                d.pixels[column, row] = colour


def frames(count, paint):
    """`paint(d, step)` for steps from 0 to just below 1."""
    drawn = []
    for i in range(count):
        d = Drawing()
        paint(d, i / count)
        drawn.append(d)
    return drawn


# States of a unit, drawn round its middle.


def burn(d, step):
    for k, (x, size) in enumerate(((-5, 2), (5, 1.8), (0, 2.8))):
        flame(d, x, 2 + (k == 2), size * (0.85 + 0.2 * sin(2 * pi * (step + k / 3))), step + 0.4 * k)


def stun(d, step):
    for k in range(3):
        angle = 2 * pi * (step + k / 3)
        far = sin(angle) > 0
        d.stamp(9 * cos(angle), 26 + 3 * sin(angle), "l" if far else ".l. lwl .l.", l=AMBER if far else LEMON, w=WHITE)


def shield(d, step):
    bubble = Drawing()
    disc(bubble, 17, faint(SKY, 0.22))
    ring(bubble, 16.5, 0.8, faint(SKY, 0.85))
    ring(bubble, 14, 0.9, WHITE, start=0.30 + 0.02 * sin(2 * pi * step), part=0.12)
    ring(bubble, 14, 0.7, faint(WHITE, 0.7), start=0.80 + 0.02 * sin(2 * pi * step), part=0.06)
    d.add(bubble, 0, 10)


def shield_blink(d, step):
    flash = Drawing()
    disc(flash, 17 + 4 * step, faint(WHITE, 0.7 * (1 - step)))
    ring(flash, 17 + 6 * step, 1.6 * (1 - step) + 0.5, WHITE if step < 0.5 else SKY)
    d.add(flash, 0, 10)


# Marks on the ground.

SWING = 0.4  # seconds that the clip "cast" lasts
FALL = 0.9  # seconds that a meteorite needs from the height where it begins


def warning(radius, seconds, way=0):
    """Two clips: it fills from the middle for as long as the attack is prepared, and goes on while the arm swings and
    while what it has thrown is on its way. When it is full, the blow lands."""
    rest = SWING + way
    whole, speed = seconds + rest, 15

    def part(start, length, rim, strength):
        def paint(d, step):
            disc(d, radius, faint(BRICK, 0.40))
            disc(d, radius * (0.15 + 0.85 * (start + length * step) / whole), faint(RED, strength))
            ring(d, radius - 1, 1, rim)
            for k in range(12):
                ring(d, radius - 4, 1, CORAL, start=k / 12 + 0.25 * (start + length * step) / whole, part=0.03)

        return round(length * speed), speed, paint, False

    return [("run", *part(0, seconds, RED, 0.55)), ("out", *part(seconds, rest, CORAL, 0.8))]


def embers(d, step):
    disc(d, 20, faint(WINE, 0.6), ragged=0.15)
    for k in range(14):
        angle, far = 2.4 * k, 16 * ((k * 5 % 14 + 1) / 15) ** 0.5
        glow = sin(2 * pi * (step + k / 5))
        r = 1.8 + 0.8 * glow
        d.ball(far * cos(angle), far * sin(angle), r, r * 0.8, FLAME, tone=3 if glow > 0.5 else 2 if glow > -0.4 else 1)


def lava(d, step):
    for radius, colour in ((26, WINE), (24.5, RED), (23, BRICK)):
        disc(d, radius, colour, ragged=0.16)
    for k in range(9):
        angle, far = 2.4 * k, 16 * ((k * 4 % 9 + 0.5) / 9) ** 0.5
        grown = (step + k / 4) % 1
        r = 1 + 3.6 * grown
        x, y = far * cos(angle), far * sin(angle)
        d.ball(x, y, r, r * 0.8, EMBER, tone=1 if grown < 0.8 else 2, crease=False)
        if grown < 0.8:
            d.ball(x - 0.4, y + 0.4, r * 0.6, r * 0.5, EMBER, tone=3 if k % 3 == 0 else 2, crease=False)


def ground_fire(d, step):
    disc(d, 15, faint(WINE, 0.55), ragged=0.2)
    for k in range(7):
        angle, far = 2.4 * k, 11 * (k / 6) ** 0.5
        x, y = far * cos(angle), far * sin(angle)
        flame(d, x, y - 2, 2.2 + 0.6 * sin(2 * pi * (step + k / 7)), step + k / 3)


# Blows and spells.


def puff(d, step):
    for k in range(8):
        angle = 2 * pi * k / 8 + 0.3
        far, r = 6 + 13 * step**0.6, 5.5 * (1 - step) + 0.6
        d.ball(far * cos(angle), far * sin(angle) * 0.8 + 3 * step, r, r, HIDE, tone=3 if k % 2 else 2)


def shards(d, step):
    for k in range(9):
        angle = 2 * pi * k / 9
        far = 4 + 20 * step**0.6
        with d.moved(far * cos(angle), far * sin(angle), turn=angle * 180 / pi):
            size = 6 * (1 - 0.8 * step)
            d.slab([(-size, 0), (0, size * 0.4), (size, 0), (0, -size * 0.4)], WATER)


def level_up(d, step):
    for k in range(10):
        rise = (step * 1.2 + k / 10) % 1
        angle = 2.4 * k + 4 * step
        d.stamp(13 * cos(angle), 4 + 30 * rise, ".l. lwl .l." if k % 3 == 0 and rise < 0.7 else "l", l=LEMON, w=WHITE)
    ring_at = Drawing()
    ring(ring_at, 8 + 16 * step, 2.2 * (1 - step) + 0.4, LEMON if step < 0.6 else AMBER)
    d.add(ring_at, 0, 6)
    arrow = 12 + 18 * step
    if step < 0.85:
        d.slab(
            [
                (0, arrow + 8),
                (6, arrow + 2),
                (2, arrow + 2),
                (2, arrow - 4),
                (-2, arrow - 4),
                (-2, arrow + 2),
                (-6, arrow + 2),
            ],
            GOLD,
        )


def claw(d, step):
    """Three claws sweep once round."""
    swept = min(1, 0.2 + step * 1.4)  # there at once, since it hurts at once
    head, tail = 0.15 - 1.15 * swept, min(0.6, 0.9 * swept) * min(1, (1.1 - step) / 0.4)
    for radius, colour, thick in ((42, FOAM, 3), (34, WHITE, 3.4), (26.5, MINT, 2.6)):
        if tail > 0.02:
            ring(d, radius, thick + 1, TEAL, start=head, part=tail, taper=True)
            ring(d, radius, thick, colour, start=head + 0.01, part=tail, taper=True)


def lightning(d, step):
    if step < 0.7:
        points = [(2 * ((k * 7 + round(step * 10)) % 5) - 4 if 0 < k < 9 else 0, 10 * k) for k in range(10)]
        width = 2.6 * (1 - step)
        d.limb(points, width, width + 0.8, GOLD, tone=3)
        d.limb(points, width * 0.5, width * 0.6, BONE, tone=3, crease=False)
        d.limb([points[4], (10, 32), (13, 24)], width * 0.5, 0.4, GOLD, tone=3)
        d.limb([points[6], (-9, 52), (-13, 46)], width * 0.5, 0.4, GOLD, tone=3)
    flash = Drawing()
    ring(flash, 5 + 12 * step, 2.5 * (1 - step) + 0.4, LEMON if step < 0.5 else AMBER)
    d.add(flash)
    for k in range(7):
        angle = 2 * pi * k / 7
        d.dot((6 + 16 * step) * cos(angle), (6 + 16 * step) * sin(angle) + 6 * step, WHITE)


def blast(radius, ramp, smoke=STEEL):
    """A ball of fire that tears open and leaves smoke."""

    def paint(d, step):
        grown = radius * (0.5 + 0.5 * min(1, step * 2.4) ** 0.6)
        if step < 0.6:
            for size, tone in ((0.72, 1), (0.58, 2), (0.42, 3)):
                for k in range(9):
                    angle = 2.4 * k + 0.6 * tone
                    r = grown * (0.20 + 0.05 * (k * 5 % 4)) * (1.2 - 0.6 * step)
                    far = grown * size
                    d.ball(far * cos(angle), far * sin(angle), r, r, ramp, tone=tone, crease=False)
                d.ball(0, 0, grown * size, grown * size, ramp, tone=tone, crease=False)
            for k in range(5):
                torn = grown * 2.1 * (step - 0.18)
                if torn > 4:
                    d.hole(
                        0.25 * grown * cos(2.4 * k),
                        0.25 * grown * sin(2.4 * k),
                        torn * (0.7 + 0.1 * k),
                        torn * (0.7 + 0.1 * k),
                    )
        if step > 0.35:
            for k in range(12):
                angle = 2.4 * k
                far = radius * (0.5 + 0.035 * (k * 5 % 12)) * (0.7 + 0.4 * step)
                r = radius * 0.17 * (1.2 - step) * (0.6 + 0.2 * (k % 3))
                d.ball(far * cos(angle), far * sin(angle) + 12 * (step - 0.35), r, r, smoke, tone=1 if k % 2 else 2)

    return paint


def summon(d, step):
    glow = Drawing()
    ring(glow, 15 * min(1, 0.4 + 2 * step), 1.2, PINK if step < 0.7 else VIOLET)
    ring(glow, 10 * min(1, 0.4 + 2 * step), 0.7, VIOLET)
    d.add(glow)
    for k in range(8):
        angle = 2 * pi * (k / 8 + 0.3 * step)
        high = 26 * ((step + k / 8) % 1)
        d.ball(14 * cos(angle), 8 * sin(angle) + high, 1.5 * (1 - step) + 0.5, 2.2 * (1 - step) + 0.6, BERRY, tone=2)


def splash(d, step):
    for k in range(9):
        angle = pi * (k + 0.5) / 9
        far, r = 16 * step**0.6, 3 * (1 - step) + 0.5
        d.ball(far * cos(angle), far * sin(angle) * 1.2 - 12 * step * step, r, r, JELLY, tone=3 if k % 2 else 2)


def confetti(colour, turned):
    def paint(d, step):
        with d.moved(turn=turned + 30 * sin(2 * pi * step), high=max(0.25, abs(cos(2 * pi * step)))):
            d.box(-2, -1.5, 4, 3, colour, bevel=0)

    return paint


def bang(d, step):
    """The pan lands: a star bursts, and smaller ones fly."""
    if step < 0.7:
        d.slab(_star(0, 8, 34 * (0.5 + 0.7 * step), 0.6), GOLD, tone=3 if step < 0.3 else 2)
        d.slab(_star(0, 8, 20 * (0.5 + 0.7 * step), 0.6), SNOW, tone=3, crease=False)
    for k in range(8):
        angle, far = 2 * pi * k / 8 + 0.2, 16 + 34 * step**0.6
        d.stamp(far * cos(angle), 8 + far * sin(angle) * 0.8, ".l. lwl .l." if step < 0.6 else "l", l=LEMON, w=WHITE)


def _star(x, y, size, inner, points=8):
    return [
        (x + size * far * cos(pi * k / points), y + size * far * sin(pi * k / points) * 0.8)
        for k, far in enumerate((1, inner) * points)
    ]


def quake(d, step):
    """The ground breaks up in rings."""
    for k, delay in enumerate((0, 0.15, 0.3)):
        grown = step - delay
        if 0 < grown < 0.7:
            for i in range(22):
                angle = 2 * pi * i / 22 + 0.3 * k
                far = 125 * (grown / 0.7) ** 0.7 - 12 * k
                r, lift = 7 * (1 - grown / 0.7) + 1, 5 * sin(pi * grown / 0.7)
                d.ball(far * cos(angle), far * sin(angle) * 0.75 + lift, r, r, HIDE, tone=3 if i % 2 else 2)


# Sets of their own: address, then (clip, frames, frames per second, what paints it, loops, its events).
SETS = {
    "Burn": [("loop", 6, 12, burn, True)],
    "StunEffect": [("loop", 12, 12, stun, True)],
    "Shield": [("loop", 8, 8, shield, True)],
    "ShieldBlink": [("run", 5, 18, shield_blink, False)],
    "BossAreaPre": warning(40, 0.8),
    "BossFallingPre": warning(40, 0.8, FALL),
    "BossWideareaPre": warning(80, 1.2),
    "SilencerAreaPre": [("loop", 10, 10, embers, True)],
    "Lava": [("loop", 12, 8, lava, True)],
    "FirestarterFire": [("loop", 8, 12, ground_fire, True)],
    "WaveTest": [("run", 7, 16, puff, False)],
    "Shards": [("run", 7, 16, shards, False)],
    "Simple": [
        ("level-up", 14, 16, level_up, False),
        ("claw", 8, 20, claw, False),
        ("lightning", 7, 18, lightning, False),
        ("fireball", 9, 18, blast(30, FLAME), False),
        ("explosion", 10, 18, blast(50, FLAME), False, {"AnimationEventCallback": 0.1}),  # it hurts
        ("lava-burst", 10, 16, blast(60, EMBER, CRIMSON), False, {"AnimationEventCallback": 0.15}),
        ("summon", 10, 14, summon, False),
        ("splash", 8, 18, splash, False),
        ("bang", 8, 20, bang, False),
        ("quake", 12, 16, quake, False, {"AnimationEventCallback": 0.1}),
    ],
    "UI/Confetti": [
        (f"confetti-{i}", 10, 14, confetti(ramp, 25 * i), True)
        for i, ramp in enumerate((CRIMSON, GOLD, JELLY, WATER, BERRY))
    ],
}


def draw():
    for address, clips in SETS.items():
        sheet = Sheet(f"Effects/{address}")
        for name, count, speed, paint, loops, *events in clips:
            sheet.clip(name, frames(count, paint), speed, loops, *events)
            if name == "loop":  # it melts away when it ends
                sheet.clip("out", fading(paint), 16)
        sheet.save()


def fading(paint):
    """The first picture, thinned out."""
    d = Drawing()
    paint(d, 0)
    thin = []
    for left in (0.75, 0.5, 0.25):
        thin.append(d.recoloured(lambda colour, left=left: faint(colour, colour[3] / 255 * left)))
    return thin
