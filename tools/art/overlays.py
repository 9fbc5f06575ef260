"""Clips that play in interfaces: markers and glows of the HUD, the machines of the shop and the menus. They fill the
rectangle of their image, so all frames of a clip keep one size."""

from math import cos, pi, sin

import pickups
from drawing import Drawing
from effects import blast, ring
from enemies import flame
from palette import *
from sheet import Sheet


def frames(count, paint, outlined=True):
    drawn = []
    for i in range(count):
        d = Drawing()
        paint(d, i / count)
        drawn.append(d.outlined() if outlined else d)
    return drawn


def shown(thing, size=1.0, y=-7):
    """A still thing, in the form of a clip's painter."""

    def paint(d, step):
        with d.moved(0, y * size, wide=size, high=size):
            thing(d)

    return paint


def beating(paint, strength=0.12):
    def painted(d, step):
        size = 1 + strength * sin(2 * pi * step)
        with d.moved(wide=size, high=size):
            paint(d, step)

    return painted


def appearing(paint):
    """Swells into its place."""

    def painted(d, step):
        size = (0.3, 0.8, 1.2, 0.92, 1.03, 1)[min(5, int(6 * step))]
        with d.moved(wide=size, high=size):
            paint(d, 0)

    return painted


def vanishing(paint):
    def painted(d, step):
        size = (1.1, 1.2, 0.8, 0.5, 0.25, 0.1)[min(5, int(6 * step))]
        with d.moved(wide=size, high=size):
            paint(d, 0)

    return painted


def sparkles(radius, ramp=GOLD, count=8, around=0):
    """Stars that fly out from behind, or from around a line of text that reaches so far to both sides."""

    def paint(d, step):
        for k in range(count):
            angle = 2 * pi * k / count + 0.3
            far = radius * (0.5 + 0.5 * step)
            star = ".l. lwl .l." if step < 0.6 else "l"
            d.stamp((around + far) * cos(angle), far * sin(angle), star, l=ramp[3], w=WHITE)

    return paint


def both(*paints):
    def painted(d, step):
        for paint in paints:
            paint(d, step)

    return painted


def bar_glow(colour, width=80, height=8):
    """A light that runs along a bar."""

    def paint(d, step):
        for column in range(-width // 2, width // 2):
            near = max(0, 1 - abs((column + width / 2) / width - step) * 4)
            for row in range(-height // 2, height // 2):
                d.pixels[column, row] = faint(colour, 0.25 + 0.6 * near)

    return paint


def pulse(colour, width=80, height=8):
    def paint(d, step):
        strength = 0.25 + 0.25 * sin(2 * pi * step)
        for column in range(-width // 2, width // 2):
            for row in range(-height // 2, height // 2):
                d.pixels[column, row] = faint(colour, strength)

    return paint


def clasp(away):
    """Holds the left end of a bar; `away` is how far off it still is."""

    def paint(d, step):
        with d.moved(-5 * away(step), 0):
            d.slab([(5, 9), (-1, 8), (-4, 4), (-4, -4), (-1, -8), (5, -9), (5, -6), (1, -4), (1, 4), (5, 6)], WATER)

    return paint


def card_glow(ramp, size):
    """Sparks that run round a card."""

    def paint(d, step):
        half = size // 2 - 1
        for k in range(4 * size):
            side, at = divmod(k, size)
            x, y = [(at - half, half), (half, half - at), (half - at, -half), (-half, at - half)][side]
            bright = (k / size / 4 * 4 - 4 * step) % 1
            d.pixels[x, y] = ramp[3] if bright > 0.8 else faint(ramp[2], 0.3 + 0.6 * bright)

    return paint


def auto_aim(d, automatic, turn=0.0):
    ring(d, 8, 1.1, MINT if automatic else FOG)
    with d.moved(turn=90 * turn):
        for x, y in ((-1, 6), (-1, -10), (6, -1), (-10, -1)):
            d.box(x, y, *((2, 4) if abs(y) > 2 else (4, 2)), JELLY if automatic else TIN, crease=False)
    d.ball(0, 0, 3, 3, CRIMSON if automatic else TIN)


def aim_switch(start, end):
    """From one way of aiming to another; each is (automatic, how far turned)."""

    def paint(d, step):
        auto_aim(d, (start if step < 0.5 else end)[0], start[1] + (end[1] - start[1]) * step)

    return paint


def fire(size, gap):
    """Flames side by side at the lower edge, 64 pixels of a row that goes on without a seam."""

    def paint(d, step):
        flames = Drawing()
        for k in range(64 // gap):
            high = size * (0.8 + 0.25 * (k * 3 % 4) / 3 + 0.12 * sin(2 * pi * (step + k / 3)))
            flame(flames, gap * (k + 0.5) - 32, -20, high, step + 0.37 * k)
        for (x, y), colour in flames.outlined().pixels.items():
            if y >= -20:
                d.pixels[(x + 32) % 64 - 32, y] = colour

    return paint


def star_row(count):
    def paint(d, step):
        for k in range(count):
            if step * (count + 1) > k:
                high = 18 + 4 * sin(pi * min(1, step * (count + 1) - k)) - abs(k - (count - 1) / 2) * 2
                d.stamp(
                    9 * (k - (count - 1) / 2), high, "...l... ..lwl.. lllwlll .lllll. ..lll.. .ll.ll.", l=LEMON, w=WHITE
                )

    return paint


def gift(d, step):
    """The goose's present."""
    with d.moved(0, -14, wide=1.8, high=1.8):
        d.box(-7, 0, 14, 9, GRAPE)
        d.box(-8, 8, 16, 3.5, GRAPE)
        d.box(-1.5, 0, 3, 11, GOLD, tone=2)
        for side in (-1, 1):
            d.ball(3 * side, 13, 2.6, 1.8, GOLD, turn=25 * side)
        d.stamp(0, 5, "..w.. .www. wwwww ..w.. ..w..", w=LEMON)


def bin_with(lid, eaten=0.0):
    """The bin that buys skills back; `lid` is how far it is open."""

    def paint(d, step):
        d.slab([(-9, 5), (9, 5), (7, -11), (-7, -11)], STEEL, bevel=2)
        for x in (-4, 0, 4):
            d.limb([(x, 2), (x * 0.85, -8)], 0.7, 0.7, STEEL, tone=1, crease=False)
        opened = lid(step)
        with d.moved(-9, 6, turn=55 * opened):
            d.box(-1, 0, 20, 3, TIN)
            d.box(7, 3, 4, 2, TIN)
        if eaten and step < 0.6:
            d.ball(0, 14 - 20 * step, 4, 4, GOLD)

    return paint


def grabber(high, grip=0.0):
    """The claw that lifts creatures out of their box; `high` is how far it is up."""

    def paint(d, step):
        y = 30 * high(step)
        d.box(-1.5, y, 3, 48 - y, STEEL)
        d.ball(0, y, 6, 4, TIN)
        for side in (-1, 1):
            d.limb([(4 * side, y), ((11 - 3 * grip) * side, y - 8), ((6 - 4 * grip) * side, y - 17)], 1.6, 1, TIN)

    return paint


def pointing(turn):
    def paint(d, step):
        with d.moved(turn=turn):
            with d.moved(2.5 * sin(2 * pi * step)):
                d.slab([(-9, 3), (0, 3), (0, 8), (10, 0), (0, -8), (0, -3), (-9, -3)], GOLD, bevel=1)

    return paint


def marching(colour, width, height):
    """A dashed frame whose dashes walk."""

    def paint(d, step):
        w, h = width // 2, height // 2
        edge = [(x, h - 1) for x in range(-w, w)] + [(w - 1, y) for y in range(h - 1, -h, -1)]
        edge += [(x, -h) for x in range(w - 1, -w, -1)] + [(-w, y) for y in range(-h, h)]
        for k, (x, y) in enumerate(edge):
            if (k + 8 * step) % 8 < 5:
                d.pixels[x, y] = colour
                d.pixels[x - (x > 0) + (x < 0), y - (y > 0) + (y < 0)] = colour

    return paint


def skull(d):
    d.box(-4.5, -8, 9, 6, BONE)
    d.ball(0, 1, 7.5, 6.2, BONE)
    for side in (-1, 1):
        d.ball(side * 3.2, 0, 2.3, 2.4, SHADOW, tone=0, crease=False)
        d.dot(side * 3.2, 0, RED)
    d.stamp(0, -5.5, "i.i.i i.i.i i.i.i", i=SLATE)


def last_boss(d):
    """Stands for any of them."""
    d.slab([(-6.5, 4), (-8, 11.5), (-3.5, 8), (0, 12), (3.5, 8), (8, 11.5), (6.5, 4)], GOLD)
    skull(d)


def mini_boss(d):
    """Whoever comes before the last one."""
    for side in (-1, 1):
        d.limb([(side * 5, 4), (side * 9, 5.5), (side * 9, 11)], 2.3, 0.5, CRIMSON)
    skull(d)


MARKERS = {
    "boss": shown(last_boss, 0.72, -1.5),
    "mini-boss": shown(mini_boss, 0.72, -1),
    "currency": shown(pickups.coins, 0.8),
    "explosion": shown(pickups.explosive),
    "heal": shown(pickups.health),
    "high-speed": shown(pickups.speed),
    "shield": shown(pickups.shield),
    "shop-drop": shown(pickups.shop_drop, 0.8),
    "shop-levelup": shown(pickups.shop_levelup, 0.8),
    "goose": shown(pickups.goose, 0.85),
    "flower": shown(pickups.flower, 0.9),
    "telephone": shown(pickups.phone, 0.8),
    "treasure": shown(pickups.treasure, 0.9),
}

MANUAL, AUTOMATIC = (False, 0), (True, 1)
AIM = {
    "auto-manual": (AUTOMATIC, MANUAL),
    "manual-auto": (MANUAL, AUTOMATIC),
    "manual-default-active": ((False, -0.3), MANUAL),
    "manual-active-default": (MANUAL, (False, -0.3)),
    "auto-default-active": ((True, 0.7), AUTOMATIC),
    "auto-active-default": (AUTOMATIC, (True, 0.7)),
}

CALL = "AnimationEventCallback"  # a frame the program waits for

# address: size of the frames, and the clips: name, frames, frames per second, what paints it, and if it has them: whether
# it loops, its events.
SETS = {
    "HUD/Markers": (20, [(name, 8, 10, beating(paint), True) for name, paint in MARKERS.items()]),
    "HUD/MiniBoss": (
        32,
        [
            ("filled", 6, 10, beating(shown(mini_boss, 1.1, -1), 0.06), True),
            ("death", 8, 14, both(vanishing(shown(mini_boss, 1.1, -1)), sparkles(15))),
        ],
    ),
    "HUD/Statuses/Shield": (18, [("end", 6, 14, vanishing(shown(pickups.shield)))]),
    "HUD/Statuses/Speed": (18, [("end", 6, 14, vanishing(shown(pickups.speed)))]),
    "HUD/PlayerHPBar": (
        (80, 8),
        [
            ("hp-bar-max", 8, 20, bar_glow(WHITE)),
            ("hp-bar-low", 8, 12, pulse(RED), True),
            ("hp-bar-plus-top", 8, 20, bar_glow(LIME)),
            ("hp-bar-low-plus-top", 8, 20, bar_glow(CORAL)),
            ("hp-bar-shield", 10, 10, bar_glow(SKY), True),
            ("hp-bar-shield-plus", 8, 20, bar_glow(WHITE)),
        ],
    ),
    "HUD/ShieldSide": (
        (14, 24),
        [
            ("shield-start", 5, 24, clasp(lambda step: 1 - step)),
            ("shield", 1, 10, clasp(lambda step: 0), True),
            ("shield-end", 5, 24, clasp(lambda step: step)),
        ],
    ),
    "HUD/BossTimer": (40, [("boss-timer", 10, 16, sparkles(19, GOLD, 12))]),
    "HUD/CardGlow": (
        36,
        [
            ("lvl1-stuck-big-idle", 8, 12, card_glow(WATER, 36), True),
            ("lvl2-stuck-big-idle", 8, 12, card_glow(GOLD, 36), True),
            ("lvl1-stuck-small-idle", 8, 12, card_glow(WATER, 28), True),
            ("lvl2-stuck-small-idle", 8, 12, card_glow(GOLD, 28), True),
            ("upgrade", 8, 16, sparkles(16)),
        ],
    ),
    "HUD/GooseBox": (
        72,
        [
            ("in", 6, 12, appearing(gift)),
            ("idle", 8, 10, beating(gift, 0.04), True),
            ("1-star", 10, 12, both(gift, star_row(1))),
            ("3-stars", 14, 12, both(gift, star_row(3))),
            ("5-stars", 18, 12, both(gift, star_row(5))),
            *((f"{name}-out", 8, 14, both(vanishing(gift), sparkles(30)), False, {CALL: 0.3})
              for name in ("1-star", "3-stars", "5-stars")),
        ],
    ),
    "HUD/GooseGlow": (
        96,
        [(name, 8, 12, sparkles(44, GOLD, count), name == "idle")
         for name, count in (("in", 8), ("idle", 8), ("1-star", 8), ("3-stars", 12), ("5-stars", 16),
                             ("1-star-out", 8), ("3-stars-out", 12), ("5-stars-out", 16))],
    ),
    "UI/ShopBlink": (48, [("run", 8, 18, sparkles(22, SNOW, 12))]),
    "UI/SellEffect": (32, [("run", 8, 16, sparkles(15, GOLD, 6))]),
    "UI/Fires": ((64, 40), [("big", 8, 12, fire(11, 16), True), ("small", 8, 12, fire(5, 8), True)]),
    "UI/Arrow": (24, [("idle", 8, 12, pointing(0), True)]),
    "UI/ProbabilityEffect": ((252, 40), [("idle", 8, 16, sparkles(17, BERRY, 20, 104), False, {CALL: 0.06})]),
    "UI/SecretSkill": (32, [("skill", 10, 16, sparkles(15, JELLY, 10), False, {CALL: 0.3})]),
    "UI/Bin": (
        40,
        [
            ("in", 6, 14, appearing(bin_with(lambda step: 0))),
            ("wait", 1, 10, bin_with(lambda step: 0), True),
            ("loop", 8, 10, bin_with(lambda step: 0.5 + 0.15 * sin(2 * pi * step)), True),
            ("destruction", 8, 14, bin_with(lambda step: 1 - step, eaten=1)),
            ("out", 6, 14, vanishing(bin_with(lambda step: 0))),
        ],
    ),
    "UI/Claw": (
        (40, 96),
        [
            ("idle", 1, 10, grabber(lambda step: 1), True),
            ("in", 6, 14, grabber(lambda step: 1 - step)),
            ("run", 12, 14, grabber(lambda step: 0.06 * sin(2 * pi * step), 1), False,
             {CALL: 0.1, **{f"run_icon_{k}": 0.2 + 0.1 * k for k in range(6)}}),
            ("out", 6, 14, grabber(lambda step: step)),
        ],
    ),
    "Tutorial/Arrows": (
        24,
        [(f"arrow-{name}", 8, 12, pointing(turn), True)
         for name, turn in (("right", 0), ("up", 90), ("left", 180), ("down", 270))],
    ),
    "Tutorial/Frames": (
        (48, 48),
        [(name, 8, 12, marching(colour, 48, 48), True)
         for name, colour in (("buy", LEMON), ("coins", AMBER), ("filter", SKY), ("upgrade", LIME))],
    ),
    "Spl": (None, [(f"spl{i + 1}", 10, 16, blast(radius, ramp))
                   for i, (radius, ramp) in enumerate(((19, FLAME), (12, EMBER), (16, GRAPE)))]),
}  # fmt: skip


for device in ("AutoAim", "AutoAimTouch", "AutoAimController"):
    SETS[f"HUD/{device}"] = 24, [(name, 6, 14, aim_switch(*ends)) for name, ends in AIM.items()]


def draw():
    for address, (size, clips) in SETS.items():
        sheet = Sheet(f"Effects/{address}")
        for name, count, speed, paint, *rest in clips:
            loop, events = (*rest, *(False, None)[len(rest) :])
            thick = address.startswith(("HUD/PlayerHPBar", "HUD/CardGlow", "Tutorial/Frames", "UI/Fires"))
            drawn = frames(count, paint, outlined=not thick)
            box = (size, size) if isinstance(size, int) else size
            sheet.clip(name, drawn, speed, loop, events, box, (8, 8, 8, 8) if address == "Tutorial/Frames" else None)
        sheet.save()
