"""The player's creature: a body of jelly in eight directions, two faces, what is inside it, and the things it wears for
each kind of skill it carries. Every layer is drawn for itself and laid over the others by the program."""

from math import cos, pi, radians, sin

from drawing import Drawing
from enemies import flame
from motion import ATTACK, CAST, CAST_RECOVERY, DEATH, IDLE, RECOVERY, RUN, Pose, body, stain
from palette import *
from sheet import Sheet

# The end of a clip's name, and where the creature looks: degrees from the right against the clock.
DIRECTIONS = {"-T": 90, "-TR": 45, "": 0, "-BR": -45, "-B": -90, "-BL": -135, "-L": 180, "-TL": 135}


def jelly(d, pose, heading):
    """A drop that has settled; its tip trails behind."""
    ahead, away = cos(radians(heading)), sin(radians(heading))
    drag = 1 if pose.lean > 0.05 else 0
    sway = pose.swing() * (0.8 + drag)
    matt = (ABYSS, TEAL, MINT, MINT)
    with leaning(d, pose, heading):
        tip = -0.5 - 5 * drag * ahead + sway, 20 - drag * away
        d.limb([(0, 12), (-1 - 2.5 * drag * ahead, 17), tip], 4.8, 1, matt)
        d.ball(0, 4.6, 11.4, 4.8, matt)
        d.ball(0, 8, 10.6, 8.4, matt, crease=False)
        d.limb([(-7, 3), (0, 1), (7.5, 3.2), (9, 6)], 0.75, 0.6, JELLY, tone=2, crease=False, inside=True)
        d.ball(-4.2, 11.6, 4, 2.6, JELLY, turn=38, tone=3, crease=False, inside=True)
        d.stamp(-5, 13, ".ww ww.", w=WHITE)
        d.dot(-7.5, 9, FOAM)


def leaning(d, pose, heading):
    """The creature leans where it goes; towards and away from us that shows as stretching."""
    sideways = Pose(squash=pose.squash, lean=pose.lean * cos(radians(heading)))
    return body(d, sideways)


def bubbles(d, pose, heading):
    """Rise inside of the jelly for ever."""
    with leaning(d, pose, heading):
        for x, start, colour in ((5, 0.0, FOAM), (-6, 0.4, MINT), (1, 0.7, MINT)):
            rise = (pose.step + start) % 1
            d.dot(x + 0.5 + sin(2 * pi * rise), 3 + 9 * rise, colour)


EYES = {  # the left one; the right one is its mirror image but for the light in it
    "open": ".ii. iwii iiii iiii .ii.",
    "shut": ".... .... i..i .ii. ....",
    "sad": "...b .bb. .ii. iwii iiii",
    "hurt": "i..i .ii. .ii. i..i ....",
}


def features(mood, eyes):
    """Eyes at their distances from the middle, and if there are two, cheeks and a mouth."""
    d = Drawing()
    for at in eyes:
        left_light = mood in ("open", "sad") and at > 0
        d.stamp(at, 0, EYES[mood], mirrored=at > 0, w=INK if left_light else WHITE, i=INK, b=ABYSS)
        if left_light:
            d.dot(at - 0.5, 1 if mood == "open" else -1, WHITE)
    if len(eyes) == 2:
        for cheek in (eyes[0] - 3, eyes[1] + 3):
            d.stamp(cheek, -3, "pp", p=PINK)
        d.stamp(sum(eyes) / 2, -4, ".ii. i..i" if mood == "sad" else "i..i .ii.", i=ABYSS)
    return d


def face(d, pose, heading, sad=False):
    ahead, away = cos(radians(heading)), sin(radians(heading))
    if away > 0.9:
        return  # we see its back
    mood = "hurt" if pose.fear else "sad" if sad else "shut" if pose == IDLE[4] else "open"
    with leaning(d, pose, heading):
        if away > 0.5:  # half turned away: one eye is left, near the rim
            d.add(features(mood, [0]), *d.at(7.5 * ahead, 9.5))
        else:
            d.add(features(mood, [-4, 4] if abs(ahead) < 0.9 else [-3, 3]), *d.at(4 * ahead, 8))


# What it wears. Each is drawn round its own place; `kick` is 1 while the creature shoots.


def _barrel(d, heading, kick, width, ramp):
    ahead, away = cos(radians(heading)), 0.7 * sin(radians(heading))
    length = 6.5 - 2.5 * kick
    d.limb([(0, 0), (ahead * length, away * length)], width, width, ramp)
    d.ball(ahead * length, away * length, width + 0.3, width + 0.3, GOLD)
    d.ball(ahead * (length + 0.6), away * (length + 0.6), width * 0.55, width * 0.55, SHADOW, tone=1, crease=False)
    if kick:
        d.ball(ahead * (length + 4), away * (length + 4), 2.4, 2.4, FLAME, tone=3)


def gun(d, heading, step, kick):
    _barrel(d, heading, kick, 1.9, STEEL)


def shotgun(d, heading, step, kick):
    with d.moved(0, 1.8):
        _barrel(d, heading, kick, 1.5, IRON)
    with d.moved(0, -1):
        _barrel(d, heading, kick, 1.5, IRON)


def direct(d, heading, step, kick):
    with d.moved(turn=heading * 0.8, high=0.8):
        ahead = 2 * kick
        d.slab(
            [
                (-4 + ahead, -1),
                (1 + ahead, -1),
                (1 + ahead, -3.5),
                (6 + ahead, 0),
                (1 + ahead, 3.5),
                (1 + ahead, 1),
                (-4 + ahead, 1),
            ],
            EMBER,
        )


def random(d, heading, step, kick):
    with d.moved(turn=12 + 40 * kick):
        d.box(-3.5, -3, 7, 6.5, BONE)
    d.stamp(0, 0, "r..r .... .r.. r..r", r=RED)


def homing(d, heading, step, kick):
    tip = 3 * cos(radians(heading)) * (1 + kick), 6 - kick
    d.limb([(0, -2), (0, 3), tip], 0.7, 0.7, IRON)
    d.ball(tip[0], tip[1] + 1, 2.2 + kick * 0.6, 2.2 + kick * 0.6, CRIMSON)


def aoe(d, heading, step, kick):
    for i in range(14):
        angle = 2 * pi * (i / 14 + step / 7)
        d.ball(12.5 * cos(angle), 5 * sin(angle), 1.1, 1.1, GOLD, tone=3 if i % 2 else 2)


def ice(d, heading, step, kick):
    for x, turn, size in ((-3, 25, 5), (3, -25, 5), (0, 0, 8)):
        with d.moved(x, -2, turn=turn):
            d.slab([(-1.8, 0), (1.8, 0), (1.8, size - 2), (0, size), (-1.8, size - 2)], WATER)


def fire(d, heading, step, kick):
    flame(d, 0, 0, 3, step)


def boomerang(d, heading, step, kick):
    with d.moved(turn=90 * kick):
        d.limb([(-4, -3.5), (0, 3), (4.5, -3)], 1.5, 1.3, EMBER)
        d.dot(0, 3, LEMON)


def electric(d, heading, step, kick):
    for side in (-1, 1):
        d.limb([(side * 2, -2), (side * 4.5, 5)], 0.8, 0.8, STEEL)
        d.ball(side * 4.8, 6, 1.7, 1.7, GOLD)
    jolt = 2 if int(step * 8) % 2 else 0
    d.line([(-3, 6 + jolt), (-1, 7 - jolt), (1, 5 + jolt), (3, 7)], LEMON)


def darkness(d, heading, step, kick):
    for side in (-1, 1):
        d.limb([(side * 4.5, -2), (side * 7, 2), (side * 5.5, 5.5)], 2, 0.5, GRAPE)


def summon(d, heading, step, kick):
    d.ball(0, 0, 3.4, 4.2, HIDE)
    d.stamp(0, 0, "t... ...t .t..", t=TEAL)


def satellite(d, heading, step, kick):
    d.ball(0, 0, 2.8, 2.8, BERRY)
    d.limb([(-4.5, -1.2), (4.5, 1.2)], 0.6, 0.6, GOLD)


def food(d, heading, step, kick):
    d.line([(0, 0), (1, 4), (3, 6)], MOSS)
    d.ball(0, 0, 2.9, 2.8, CRIMSON)
    d.stamp(4, 6, "ll. .ll", l=LEAF)


def piercing(d, heading, step, kick):
    ahead, away = cos(radians(heading)), 0.5 * sin(radians(heading))
    length = 7 + 2 * kick
    d.limb([(0, 0), (ahead * length, away * length + 4)], 2, 0.4, BONE)


def finance(d, heading, step, kick):
    d.limb([(-4.5, -1), (4.5, -1)], 1, 1, SHADOW)
    d.box(-3, -0.5, 6, 6, SHADOW)
    d.box(-3, 0, 6, 1.5, GOLD, tone=2)


# tag: what draws it, where it sits (degrees from where the creature looks, how far out, how high), whether it shoots
TAGS = {
    "direct": (direct, 0, 0, 21, True),
    "gun": (gun, -55, 9, 7, True),
    "shotgun": (shotgun, -55, 9, 7, True),
    "random": (random, 130, 5, 16, True),
    "homing": (homing, 180, 4, 16, True),
    "aoe": (aoe, None, 0, 4, False),
    "ice": (ice, 180, 8, 10, False),
    "fire": (fire, 180, 3, 18, False),
    "boomerang": (boomerang, 180, 9, 9, True),
    "electric": (electric, 0, 0, 15, False),
    "darkness": (darkness, 0, 0, 14, False),
    "summon": (summon, 145, 10, 5, False),
    "satellite": (satellite, None, 15, 12, False),
    "food": (food, 60, 3, 16, False),
    "piercing": (piercing, 0, 6, 12, True),
    "finance": (finance, -60, 3, 17, False),
}


def tag(name, pose, heading, kick=0):
    thing, bearing, out, high, _ = TAGS[name]
    d, behind = Drawing(), Drawing()
    angle = radians(heading + bearing) if bearing is not None else 2 * pi * pose.step
    away = sin(angle) * out
    with d.moved(0, pose.lift * 20), leaning(d, pose, heading), d.moved(cos(angle) * out, high + 0.35 * away):
        thing(d, heading, pose.step, kick)
    d = d.outlined()
    if name == "aoe" or away > 2:
        with behind.moved(0, pose.lift * 20):
            jelly(behind, pose, heading)
        front = {place: colour for place, colour in d.pixels.items() if name == "aoe" and place[1] < 4}
        d.cut(behind).pixels.update(front)
    return d


def layer(part):
    """A drawer of one layer's pictures, at any pose and heading."""

    def drawn(pose, heading):
        d = Drawing()
        with d.moved(0, pose.lift * 20):
            part(d, pose, heading)
        return d

    return drawn


def outer(pose, heading):
    return layer(jelly)(pose, heading).outlined()


def inner(part):
    """What is seen on the jelly, and nowhere else."""
    return lambda pose, heading: layer(part)(pose, heading).within(layer(jelly)(pose, heading))


def whole(pose):
    """Body and face in one, looking to the right."""
    if pose.flat:
        return stain(9, JELLY, pose.flat)
    return outer(pose, 0).add(inner(face)(pose, 0))


def drops(spread, height, size):
    """The creature in pieces: 12 drops round the place where it stood."""
    d = Drawing()
    for i in sorted(range(12), key=lambda i: -sin(i * 2.4)):
        far = spread * (0.55 + 0.45 * ((i * 7) % 12) / 11)
        r = size * (0.7 + 0.3 * (i % 3))
        d.ball(
            far * cos(i * 2.4), far * 0.7 * sin(i * 2.4) + height * (0.5 + 0.5 * (i % 2)) + r * 0.6, r, r * 0.85, JELLY
        )
    return d.outlined()


def explosion(sheet, name):
    """Swells, bursts, lies about in drops, and gathers itself again."""
    swelling = []
    for i in range(9):
        d = outer(Pose(step=i / 3, squash=0.12 * (-1) ** i + 0.03 * i), -90)
        swelling.append(d.recoloured(lambda colour: LIGHTER.get(colour, colour)) if i > 3 and i % 2 else d)
    burst = [drops(10 + 8 * i, 14 * sin(pi * (i + 1) / 6), 4.4 - 0.35 * i) for i in range(6)]
    sheet.clip(f"{name}-start", swelling + burst, 15, events={"begin_explosion": 0.55, "explosion_damage": 0.66})
    sheet.clip(f"{name}-collect-in", [drops(50 - 6 * i, 0, 2.6 + 0.25 * i) for i in range(8)], 12)
    rising = [Pose(squash=squash) for squash in (0.9, 0.5, -0.25, 0.18, -0.08, 0.03)]
    sheet.clip(f"{name}-collect-out", [outer(pose, -90) for pose in rising], 12)


LIGHTER = {TEAL: MINT, MINT: FOAM, FOAM: WHITE}


def draw():
    sheet = Sheet("Transitions/Novice")
    layers = {
        "blob": outer,
        "blob-bubbles": inner(bubbles),
        "face": inner(face),
        "sadface": inner(lambda d, pose, heading: face(d, pose, heading, sad=True)),
    }
    for name, (*_, shoots) in TAGS.items():
        layers[name] = lambda pose, heading, name=name: tag(name, pose, heading)
        if shoots:
            layers[f"{name}-shoot"] = lambda pose, heading, name=name: tag(name, pose, heading, kick=1)
    for name, drawn in layers.items():
        for suffix, heading in DIRECTIONS.items():
            sheet.clip(f"{name}-idle{suffix}", [drawn(pose, heading) for pose in IDLE], 8, loop=True)
            sheet.clip(f"{name}-run{suffix}", [drawn(pose, heading) for pose in RUN], 12, loop=True)
        if name != "blob" and not name.endswith("-shoot"):
            sheet.clip(f"{name}-death", [Drawing()], 12)  # gone: the body's own clip shows the end
    sheet.same("idle", "blob-idle")
    sheet.same("run", "blob-run")
    for name, poses, speed in (
        ("attack", ATTACK, 12),
        ("recovery", RECOVERY, 12),
        ("cast", CAST, 10),
        ("cast-recovery", CAST_RECOVERY, 12),
        ("death", DEATH, 12),
    ):
        sheet.clip(name, [whole(pose) for pose in poses], speed)
    explosion(sheet, "quib-explosion")
    sheet.save()
