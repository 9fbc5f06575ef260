"""How everything alive moves: clips as rows of key poses, which each creature fills with its own body.

An attack gathers itself, lunges, and lands on the first frame of its recovery: that is the moment it hurts. Numbers are
parts of the full movement, so a spider and a giant share one timing.
"""

from contextlib import contextmanager
from dataclasses import dataclass, replace
from math import cos, pi, sin

from drawing import Drawing
from palette import EMBER, GOLD, SNOW, darker, faint


@dataclass(frozen=True)
class Pose:
    step: float = 0.0  # place in the cycle of the legs or wings, 0 to 1
    squash: float = 0.0  # wider and lower; below 0 taller and thinner
    lean: float = 0.0  # forwards
    lift: float = 0.0  # off the ground, in parts of its height
    reach: float = 0.0  # of a blow: -1 drawn back, 1 landed
    magic: float = 0.0  # of a spell: 1 is the moment it goes off
    fear: float = 0.0  # being pushed or dying: eyes shut
    flat: float = 0.0  # dying: 1 is a stain on the ground

    def swing(self, offset=0.0):
        """-1 to 1 and back during a cycle."""
        return sin(2 * pi * (self.step + offset))


def _cycle(frames, **amounts):
    """A loop in which each amount is a pair: its middle and how far it swings, twice a cycle."""
    poses = []
    for i in range(frames):
        step = i / frames
        values = {name: middle + swing * sin(4 * pi * step) for name, (middle, swing) in amounts.items()}
        poses.append(Pose(step=step, **values))
    return poses


IDLE = [Pose(step=i / 6, squash=0.05 * sin(2 * pi * i / 6)) for i in range(6)]
RUN = _cycle(8, squash=(0, 0.07), lift=(0.06, -0.06), lean=(0.12, 0))
CHARGE = _cycle(6, squash=(-0.04, 0.09), lift=(0.08, -0.08), lean=(0.4, 0))
PUSHED = [Pose(squash=-0.08, lean=-0.3, fear=1), Pose(squash=-0.02, lean=-0.36, fear=1)]
PREPARE = [Pose(step=i / 4, squash=0.14 + 0.03 * (i % 2), lean=-0.12, reach=-1, magic=0.3) for i in range(4)]
ATTACK = [
    Pose(squash=0.08, lean=-0.10, reach=-0.5),
    Pose(squash=0.16, lean=-0.20, reach=-1),
    Pose(squash=0.18, lean=-0.22, reach=-1),
    Pose(squash=-0.14, lean=0.25, lift=0.12, reach=0.4),
]
RECOVERY = [
    Pose(squash=-0.10, lean=0.40, reach=1),
    Pose(squash=0.14, lean=0.30, reach=0.9),
    Pose(squash=0.08, lean=0.10, reach=0.4),
    Pose(squash=-0.03, lean=0.0, reach=0.1),
]
CAST = [
    Pose(squash=0.10, magic=0.2),
    Pose(squash=0.16, lean=-0.08, magic=0.4),
    Pose(squash=0.16, lean=-0.10, magic=0.6),
    Pose(squash=-0.10, lift=0.10, magic=0.9),
]
CAST_RECOVERY = [
    Pose(squash=-0.16, lean=0.08, lift=0.16, magic=1),
    Pose(squash=-0.08, lean=0.05, lift=0.08, magic=0.8),
    Pose(squash=0.10, magic=0.4),
    Pose(squash=0.0, magic=0.1),
]
DEATH = [
    Pose(squash=-0.22, lean=-0.25, lift=0.10, fear=1),
    Pose(squash=-0.12, lean=-0.40, lift=0.16, fear=1),
    Pose(squash=0.25, lean=-0.20, fear=1),
    Pose(squash=0.60, fear=1),
    Pose(flat=0.5, fear=1),
    Pose(flat=0.8, fear=1),
    Pose(flat=1, fear=1),
]
# What is big shudders under one blast after the other before it falls, in time with the sound "collapse".
SHUDDER = [Pose(step=i / 8, squash=0.05 * (-1) ** i, lean=0.10 * (-1) ** (i // 2), fear=1) for i in range(8)]
BURST = DEATH[:2] + [Pose(flat=flat, fear=1) for flat in (0.4, 0.5, 0.6, 0.8, 1)]
BLASTS = ((-0.35, 0.75), (0.4, 0.35))  # where, in parts of the height; each lasts half of the shudder
TALK = [Pose(step=i / 12, squash=0.04 * sin(2 * pi * i / 6), magic=0.15 * (i % 2)) for i in range(12)]
SPAWN = DEATH[:1:-1] + [Pose(squash=0.3, magic=0.4), Pose(squash=-0.12, lift=0.08, magic=0.8), Pose(squash=0.1, magic=1)]
EXTRAS = {
    "prepare": (PREPARE, 12, True),
    "charge": (CHARGE, 16, True),
    "talk": (TALK, 8, False),
    "speak": (TALK, 8, False),
    "spawn": (SPAWN, 7, False),
}


@contextmanager
def body(d, pose):
    """Everything drawn in here squashes, stretches and leans with the pose."""
    wide = 1 + pose.squash
    with d.moved(wide=wide, high=1 / wide, lean=0.6 * pose.lean):
        yield


def stain(size, ramp, flat):
    """What is left on the ground: a dim splash that tells who fell here and hides nobody who walks over it."""
    d = Drawing()
    spread = 0.7 + 0.3 * flat
    d.ball(0, 0.5, size * spread, size * 0.42 * spread, ramp, tone=1)
    d.ball(-0.2 * size, 0.8, size * 0.5 * spread, size * 0.2 * spread, ramp, tone=2)
    for x, y, r in ((-1.25, -0.2, 0.14), (1.2, 0.35, 0.18), (0.75, -0.5, 0.12), (-0.9, 0.5, 0.12)):
        d.ball(x * size * flat, y * size * flat, max(0.9, r * size), max(0.6, r * size * 0.5), ramp, tone=1)
    fading = round(2 * flat) - 1
    return d.recoloured(lambda colour: faint(darker(colour, fading), 1 - 0.35 * flat))


def bits(d, size, ramp, age):
    """What flies off someone who bursts; `age` from 0 to 1."""
    for k in range(7):
        angle, speed = pi * (k + 0.5) / 7, 0.75 + 0.3 * (k * 3 % 4) / 3
        x = 1.25 * size * speed * cos(angle) * age**0.7
        y = size * (0.45 + 1.5 * speed * sin(angle) * age - 2 * age * age)
        r = max(0.8, 0.11 * size * (1.1 - 0.8 * age) * (0.8 + 0.2 * (k % 3)))
        if y > 0:
            d.ball(x, y, r, r, ramp, tone=3 if k % 2 else 2)


def blast(x, y, size, age):
    """A flash that tears open into sparks."""
    d, r = Drawing(), size * (0.55 + 0.45 * age**0.6)
    if age < 0.7:
        for part, ramp in ((1, EMBER), (0.78, GOLD), (0.55, SNOW)):
            for k in range(9):
                angle, far = 2.4 * k + 5 * part, 0.68 * r * part
                lump = r * part * (0.34 + 0.05 * (k * 5 % 3))
                d.ball(x + far * cos(angle), y + far * sin(angle), lump, lump, ramp, tone=3, crease=False)
            d.ball(x, y, 0.75 * r * part, 0.75 * r * part, ramp, tone=3, crease=False)
    if age > 0.3:
        for k in range(5):
            d.hole(x + 0.3 * r * cos(2.4 * k), y + 0.3 * r * sin(2.4 * k), 1.1 * r * age, 1.1 * r * age)
        for k in range(8):
            angle, spark = pi * k / 4 + 0.3 * (k % 3), 0.16 * size * (1.2 - age) * (0.7 + 0.2 * (k % 3))
            far = r * (0.95 + 0.45 * age) * (0.85 + 0.1 * (k * 3 % 4))
            d.ball(x + far * cos(angle), y + far * sin(angle), spark, spark, EMBER, tone=2 + k % 2, crease=False)
    return d


def animate(sheet, creature, height, blood, extras=(), softness=1.0):
    """All clips that a class of unit needs. `creature(d, pose)` draws it facing right, standing at (0, 0); `blood` is
    the ramp of the stain it leaves; what is big or hard is less soft, and bends less. Without `extras` it has only what
    nobody can do without."""

    def drawn(poses):
        frames = []
        for pose in poses:
            if pose.flat:
                frames.append(stain(height * 0.42, blood, pose.flat))
                continue
            d = Drawing()
            with d.moved(0, pose.lift * height * softness):
                creature(d, replace(pose, squash=pose.squash * softness))
            frames.append(d.outlined())
        return frames

    def dying():
        fall = drawn(DEATH if softness == 1 else BURST)
        for i, frame in enumerate(fall[2:-1]):  # then all have landed: the last frame may lie there for the whole run
            flying = Drawing()
            bits(flying, height, blood, 0.15 + 0.17 * i)
            frame.add(flying.outlined())
        if softness == 1:
            return fall
        shudder = drawn(SHUDDER)
        for i, frame in enumerate(shudder):
            x, y = BLASTS[i // 4]
            frame.add(blast(x * height, y * height, 0.3 * height, i % 4 / 4))
        for i, frame in enumerate(fall[:4]):
            frame.add(blast(0, 0.5 * height, height, i / 4))
        return shudder + shudder[:5] + fall  # the burst in time with the last boom of the sound "collapse"

    sheet.clip("idle", drawn(IDLE), 8, loop=True)
    sheet.clip("run", drawn(RUN), 12, loop=True)
    sheet.clip("attack", drawn(ATTACK), 12)
    sheet.clip("recovery", drawn(RECOVERY), 12)
    sheet.clip("cast", drawn(CAST), 10)
    sheet.clip("cast-recovery", drawn(CAST_RECOVERY), 12)
    sheet.clip("death", dying(), 12, events=None if softness == 1 else {"light": 0.05, "heavy": 1.1})
    if extras is None:
        return
    sheet.clip("pushed", drawn(PUSHED), 12, loop=True)
    for name in extras:
        poses, speed, loops = EXTRAS[name]
        sheet.clip(name, drawn(poses), speed, loops)
