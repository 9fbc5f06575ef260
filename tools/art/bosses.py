"""The bosses: big enough that each part moves for itself."""

from math import cos, pi, sin

from drawing import Drawing
from enemies import flame
from motion import Pose, animate, body
from palette import *
from sheet import Sheet

PLUSH = (BARK, CLAY, TAN, CREAM)
CHITIN = (INK, WINE, BRICK, RED)
ARMOUR = (INK, DUSK, STONE, MIST)


def walking(pose, offset, stride):
    """How far ahead and how high a foot is; still unless the pose walks."""
    if pose.lean < 0.05 or pose.reach:
        return 0, 0
    angle = 2 * pi * (pose.step + offset)
    return stride * cos(angle), 0.6 * stride * max(0, sin(angle))


def big_guy(d, pose, torn=False):
    """A bear somebody loved, then forgot, then wound up again. Jumps on what it doesn't like. Torn, it shows
    what is inside."""
    for side, offset in ((10, 0.5), (-10, 0.0)):
        ahead, up = walking(pose, offset, 5)
        d.ball(side + ahead, 5.5 + up, 9, 6, PLUSH)
        if not up:
            d.ball(side + ahead + 3.5, 4.4, 4, 2.6, PLUSH, tone=3)
    with body(d, pose):
        with d.moved(-21, 30, wide=0.35 + 0.65 * abs(cos(2 * pi * pose.step))):
            d.ball(0, 5, 4.6, 4.6, GOLD)
            d.ball(0, -5, 4.6, 4.6, GOLD)
            d.ball(0, 5, 1.6, 1.6, SHADOW, tone=1)
            d.ball(0, -5, 1.6, 1.6, SHADOW, tone=1)
        d.box(-22, 28.5, 8, 3, STEEL)
        wave = 3 * pose.swing() if pose.lean > 0.05 else pose.swing()
        raised = max(-pose.reach, pose.magic, 0)
        fist = 24 + 5 * max(0, pose.reach) - 6 * raised, 16 - 8 * max(0, pose.reach) + 42 * raised + wave
        if torn:  # a glove on a spring
            coil = [(14 + (fist[0] - 14) * k / 8 + 5 * (-1) ** k, 36 + (fist[1] - 36) * k / 8) for k in range(9)]
            for turn in zip(coil, coil[1:]):
                d.limb(turn, 1.6, 1.6, TIN)
            d.limb([(fist[0] - 3, fist[1] + 6), (fist[0] + 3, fist[1] + 6)], 4, 4, SNOW)
            d.ball(fist[0] + 2, fist[1] - 2, 11, 9.5, CRIMSON)
            d.ball(fist[0] - 3, fist[1] + 2, 4.4, 3.6, CRIMSON)
        else:
            d.limb([(13, 36), (24, 28 + 16 * raised), fist], 6.5, 7.5, PLUSH)
        d.ball(0, 22, 18.5, 17, PLUSH)
        d.ball(3, 19, 12, 11.5, (CLAY, TAN, CREAM, WHITE), tone=2)
        d.limb([(3, 9), (3.5, 29)], 0.5, 0.5, WOOD, tone=2, crease=False)
        for y in (11, 15, 19, 23, 27):
            d.limb([(1, y), (5.5, y)], 0.5, 0.5, WOOD, tone=1, crease=False)
        d.slab([(-14, 14), (-7, 12), (-6, 19), (-13, 21)], DENIM)
        d.stamp(-10, 16.5, "s...s ..... ..... s...s", s=MIST)
        with d.moved(1, 45, turn=4 * pose.swing() - 8 * pose.reach):
            for x in (-12, 12):
                d.ball(x, 12, 6, 6, PLUSH)
                d.ball(x + 0.5, 11.5, 3.2, 3.2, BERRY, tone=1)
            d.ball(0, 2, 16.5, 14, PLUSH)
            d.ball(4, -3.5, 8.5, 6.2, (CLAY, TAN, CREAM, WHITE))
            d.ball(6, 0.5, 3, 2.2, SHADOW)
            if pose.fear:
                for x in (-2.5, 11):
                    d.stamp(x, 5, "i...i .i.i. ..i.. .i.i. i...i", i=INK)
            else:
                d.ball(-2.5, 5.5, 3.6, 3.6, SHADOW)
                d.stamp(-2.5, 5.5, "m.m ... m.m", m=FOG)
                d.ball(11, 5.5, 3.4, 3.4, CRIMSON)
                d.stamp(11.5, 5.5, "l. .l", l=LEMON)
                d.limb([(-6.5, 10.5), (0, 9)], 1, 0.8, WOOD, tone=1)
                d.limb([(8, 9), (14, 10.5)], 0.8, 1, WOOD, tone=1)
            if torn:  # wheels in place of an ear and an eye
                for x, y, r in ((13, 13, 6.5), (11, 5, 5.5)):
                    for k in range(8):
                        angle = pi * k / 4 + 0.5 * pi * pose.step * (1 if y > 9 else -1)
                        d.limb([(x, y), (x + (r + 1.8) * cos(angle), y + (r + 1.8) * sin(angle))], 1.2, 1.2, STEEL, crease=False)
                    d.ball(x, y, r, r, TIN)
                d.ball(13, 13, 2.2, 2.2, SHADOW, tone=1)
                d.ball(11, 5, 3.4, 3.4, SHADOW, tone=1)
                d.ball(11, 5, 2.2, 2.2, CRIMSON, tone=1 if pose.fear else 3, crease=False)
                for x, y in ((4, 13), (3, 9), (5, -1)):
                    d.ball(x, y, 2.2, 2, SNOW)  # its filling
            if raised > 0.5 or pose.reach > 0.3:
                d.ball(5, -6, 5, 3.4, CRIMSON, tone=1)
                d.stamp(5, -4.2, "w.w.w.w", w=WHITE)
            else:
                d.limb([(1, -5.5), (5, -7), (10, -5)], 0.6, 0.6, WOOD, tone=1, crease=False)
        d.slab([(-6, 36), (1, 33), (8, 36), (8, 29), (1, 32), (-6, 29)], CRIMSON)
        d.ball(1, 32.5, 2.4, 2.4, CRIMSON)
        near = fist[0] - 38 + 8 * max(0, pose.reach), fist[1] - 1 - 2 * wave
        d.limb([(-14, 35), (-22 + 4 * raised, 27 + 18 * raised), near], 7, 8, PLUSH)


def torn_bear(d, pose):
    big_guy(d, pose, torn=True)


def scorpotaur(d, pose):
    """Half a warrior, half the thing under the stone."""
    for near in (False, True):
        for i, x in enumerate((-18, -9, 0, 9)):
            ahead, up = walking(pose, 0.5 * (i % 2) + 0.25 * near, 4)
            ground = 0.8 if near else 5
            foot = x * 1.5 + ahead - 3, ground + up
            knee = x * 1.35 - 1, 11 + ground * 0.5 + up
            d.limb([(x * 0.8, 9), knee, foot], 2.6, 1, CRIMSON if near else CHITIN)
    with body(d, pose):
        # The tail rises over the head; it draws back before it stings.
        strike, back = max(0, pose.reach), max(0, -pose.reach, 0.8 * pose.magic)
        sway = 1.5 * pose.swing()
        tail = [(-18, 13), (-31, 21), (-35 - 3 * back, 37), (-28 - 4 * back + 8 * strike, 54 + sway),
                (-13 - 8 * back + 22 * strike, 63 - 6 * strike + sway), (0 - 9 * back + 30 * strike, 58 - 18 * strike + sway)]  # fmt: skip
        for (x0, y0), (x1, y1) in zip(tail, tail[1:]):
            d.limb([(x0, y0), ((x0 + x1) / 2, (y0 + y1) / 2), (x1, y1)], 5, 4, CHITIN)
        x, y = tail[-1]
        d.ball(x, y, 5.6, 5.2, FLAME)
        d.limb([(x + 3, y - 1), (x + 9, y - 3), (x + 11, y - 9)], 2.4, 0.5, FLAME)
        d.ball(-8, 14, 19, 9, CHITIN)
        for x in (-20, -13, -6):
            d.limb([(x, 5), (x + 3, 14), (x, 23)], 0.7, 0.7, CHITIN, tone=1, crease=False, inside=True)
        # The warrior.
        claw = 22 + 9 * strike - 6 * back, 25 + 12 * pose.magic
        _claw(d, (14, 36), claw, CRIMSON, pose)
        d.slab([(1, 14), (17, 14), (20, 36), (16, 41), (2, 41), (-2, 36)], HIDE, bevel=2)
        d.limb([(2, 27), (17, 27)], 0.6, 0.6, HIDE, tone=1, crease=False, inside=True)
        d.limb([(9.5, 20), (9.5, 38)], 0.6, 0.6, HIDE, tone=1, crease=False, inside=True)
        d.slab([(0, 14), (18, 14), (16.5, 19.5), (1.5, 19.5)], GOLD, bevel=1)
        d.ball(10, 48, 7.6, 7.8, HIDE)
        d.ball(9.5, 50, 8.4, 7, CHITIN, above=-0.15)
        d.limb([(3, 53), (0, 59), (4, 63)], 2, 0.5, BONE)
        d.limb([(16, 53), (20, 58), (18, 63)], 2, 0.5, BONE)
        if pose.fear:
            d.stamp(12.5, 46.5, "i.i.i.i .i...i. i.i.i.i", i=INK)
        else:
            d.stamp(12.5, 46.5, "ll..ll lr..lr", l=LEMON, r=ORANGE)
        d.stamp(12.5, 42.5, "iwiiwi", i=WINE, w=WHITE)
        _claw(d, (0, 36), (claw[0] - 15, claw[1] - 6), CRIMSON, pose)


def _claw(d, shoulder, hand, ramp, pose):
    elbow = (shoulder[0] + hand[0]) / 2 + 1, min(shoulder[1], hand[1]) - 2
    d.limb([shoulder, elbow, hand], 3.4, 2.8, ramp)
    open_ = 20 * max(0.3, -pose.reach, pose.magic)
    for turn, size in ((open_, 1.0), (-open_, 0.8)):
        with d.moved(*hand, turn=turn):
            d.limb([(1, 0), (7, 3 * size if turn > 0 else -3), (14, 0)], 3.8 * size, 0.8, ramp)


def death_knight(d, pose):
    """Black iron, violet fire, and a sword as long as itself."""
    wind = pose.swing() * (3 if pose.lean > 0.05 else 1)
    with body(d, pose):
        d.slab(
            [(-9, 50), (4, 50), (6, 12), (-6 - wind, 4), (-16 - wind, 7), (-24 - 2 * wind, 3), (-18, 30)],
            GRAPE,
            bevel=2,
        )
        d.limb([(-12, 42), (-17 - wind, 9)], 0.8, 0.8, GRAPE, tone=1, crease=False, inside=True)
    for side, offset in ((7, 0.5), (-6, 0.0)):
        ahead, up = walking(pose, offset, 6)
        d.limb([(side * 0.8, 20), (side + 0.5 * ahead + 1, 12 + up), (side + ahead, 5 + up)], 5, 4.2, ARMOUR)
        d.ball(side + ahead + 2, 3 + up, 7, 3.6, ARMOUR)
        d.ball(side + 0.5 * ahead + 2, 13 + up, 3.4, 3.2, STEEL)
    with body(d, pose):
        strike, back = max(0, pose.reach), max(0, -pose.reach)
        charging = pose.lean > 0.3 and not pose.reach
        hand = 15 + 9 * strike - 9 * back, 26 + 20 * back + 22 * pose.magic
        angle = 72 + 50 * back - 92 * strike + 18 * pose.magic - 70 * charging
        with d.moved(*hand, turn=angle):
            d.slab([(5, -3.4), (38, -3), (45, 0.5), (38, 3.6), (5, 3.4)], TIN, bevel=2)
            d.limb([(8, 0), (36, 0.3)], 0.7, 0.7, BERRY, tone=2 if strike or pose.magic else 1, crease=False)
            d.limb([(-7, 0), (5, 0)], 1.5, 1.5, WOOD)
            d.limb([(4.5, -7), (4.5, 7)], 2, 2, GOLD)
            d.ball(-8, 0, 2.4, 2.4, BERRY)
        d.slab([(-10, 18), (11, 18), (14, 42), (8, 48), (-7, 48), (-13, 42)], ARMOUR, bevel=2)
        d.slab([(-8, 18), (9, 18), (6, 10), (1, 14), (-5, 10)], IRON)
        d.box(-10, 19, 21, 3, GOLD)
        d.slab([(1, 44), (8, 37), (1, 27), (-5, 37)], GRAPE, bevel=1)
        d.stamp(2, 36, ".p. ppp .p.", p=PINK)
        d.limb([(14, 42), (18 - 3 * back, 32 + 6 * back), hand], 4.4, 3.8, ARMOUR)
        d.ball(*hand, 3.8, 3.6, STEEL)
        d.ball(13, 44, 8, 6.6, STEEL)
        d.limb([(16, 48), (21, 55)], 2.4, 0.5, BONE)
        with d.moved(2, 55, turn=-6 * strike + 5 * back):
            d.limb([(-6, 6), (-13, 10), (-13, 20)], 3.2, 0.6, BONE)
            d.limb([(7, 6), (14, 10), (14.5, 20)], 3.2, 0.6, BONE)
            d.ball(0.5, 2, 9.5, 10, ARMOUR)
            d.slab([(-3, 3.5), (11, 3.5), (10, -7), (5, -10), (-1, -7)], STEEL, bevel=1)
            d.slab([(-1.5, 4), (10.5, 4), (10, 0), (5, -1.5), (0, 0)], SHADOW, tone=1)
            if pose.fear:
                d.stamp(5, 1.5, "v...v", v=VIOLET)
            else:
                d.stamp(5, 1.8, "pp....pp .wp..pw.", p=PINK, w=WHITE)
            for x in (2.5, 5, 7.5):
                d.limb([(x, -3.5), (x, -6.5)], 0.5, 0.5, SHADOW, tone=1, crease=False)
        d.ball(-11, 43, 9, 7.4, STEEL)
        d.limb([(-14, 47), (-21, 55)], 2.8, 0.5, BONE)
        d.limb([(-13, 38), (-17, 29), (-12 + 6 * strike, 24 + 20 * pose.magic)], 4.4, 3.8, ARMOUR)
        if pose.magic:
            flame(d, -12, 28 + 20 * pose.magic, 2 + 3 * pose.magic, pose.step, BERRY)


def vakar(d, pose, broken=False):
    """Who makes the toys, behind a porcelain smile. When it breaks, what is under it is not made of porcelain."""
    wind = pose.swing() * (2.5 if pose.lean > 0.05 else 1)
    strike, back = max(0, pose.reach), max(0, -pose.reach)
    raised = max(back, pose.magic)
    for side, offset in ((5, 0.5), (-5, 0.0)):
        ahead, up = walking(pose, offset, 6)
        d.limb([(side, 20), (side + 0.5 * ahead, 11 + up), (side + ahead, 4 + up)], 2.6, 2.2, SHADOW)
        d.ball(side + ahead + 2, 2.4 + up, 5, 2.6, (INK, NIGHT, SLATE, FOG))
    with body(d, pose):
        if broken:  # arms of a machine, grown out of its back
            for side in (-1, 1):
                for k, high in enumerate((66, 44)):
                    reach = 26 + 5 * k + 6 * strike, high + 10 * raised - 14 * strike + wind * side
                    elbow = side * (reach[0] - 7), reach[1] + 12
                    d.limb([(0, 44), elbow, (side * reach[0], reach[1])], 1.8, 1.4, STEEL)
                    d.limb([(side * reach[0], reach[1]), (side * (reach[0] + 3), reach[1] - 9)], 2, 0.5, BONE)
                    d.ball(*elbow, 2.6, 2.6, GOLD)
        coat = (INK, WINE, BRICK, RED)
        hem = [(-13 - wind, 5), (-8, 9), (-3 - wind, 4), (2, 9), (7 - wind, 5), (12, 10)]
        d.slab([(-9, 46), (-10, 26), *hem, (9, 26), (9, 46)], coat, bevel=2)
        d.slab([(0, 44), (7, 44), (6, 22), (2, 18)], SNOW, tone=1)
        for y in (24, 30, 36):
            d.ball(4, y, 1.2, 1.2, GOLD)
        far = 20 + 11 * strike - 8 * back, 28 + 24 * raised - 4 * strike
        d.limb([(8, 43), (17 - 6 * back, 35 + 8 * raised), far], 3.6, 2.8, coat)
        d.ball(*far, 3.4, 3.2, SNOW)
        # The cross from which his puppets hang.
        with d.moved(far[0] + 1, far[1] + 3, turn=20 - 50 * strike):
            d.limb([(-9, 0), (11, 0)], 1.3, 1.3, WOOD)
            d.limb([(1, -5), (1, 6)], 1.2, 1.2, WOOD)
        for k in (-7, 2, 10):
            d.line([(far[0] + k, far[1] + 2), (far[0] + 0.7 * k + 2 * wind, far[1] - 18)], faint(MIST, 0.6))
        with d.moved(1, 55, turn=4 * pose.swing() - 10 * strike + 6 * back):
            for x, y, r in ((-8, 1, 5), (-9, -5, 4), (9, 2, 4), (-5, 6, 5)):
                d.ball(x, y, r, r * 0.9, BONE)  # hair that was never combed
            d.ball(1, 0, 8.4, 9.4, SNOW)
            if broken:
                d.slab([(3, 10), (10, 5), (10, -6), (5, -3), (7, 1), (2, 4)], GRAPE, tone=1, crease=False)
                flame(d, 7, 1, 2, pose.step, BERRY)
            for x in (-1.5, 5.5):
                d.ball(x, 1.5, 2.9, 2.9, GOLD, tone=1)
                d.ball(x, 1.5, 1.9, 1.9, SHADOW if pose.fear else GRASS, tone=1 if pose.fear else 3, crease=False)
            open_ = 2.4 if pose.magic > 0.1 or strike else 0.8
            d.ball(2, -4.5, 4, open_, CRIMSON, tone=1, crease=False)
            d.limb([(-1, -4.2), (5, -4.2)], 0.5, 0.5, SNOW, tone=3, crease=False)
            if not broken:
                d.limb([(-9, 8), (11, 8)], 1.5, 1.5, SHADOW)
                d.slab([(-6, 8), (8, 8), (9, 23), (-7, 23)], SHADOW, bevel=2)
                d.slab([(-6, 9), (8, 9), (8, 12), (-6, 12)], CRIMSON)
        near = far[0] - 30 + 12 * strike, far[1] - 6 + 4 * wind * 0.3
        d.limb([(-9, 42), (-16 + 4 * strike, 33 + 8 * raised), near], 3.8, 3, coat)
        d.ball(*near, 3.6, 3.4, SNOW)


def vakar_broken(d, pose):
    vakar(d, pose, broken=True)


def vakar_lying(d, pose, push=0.0):
    """Run down, on his nose. The key in his back turns with the pose; with `push` the arms of the machine lift him."""
    high = 15 * push
    coat = (INK, WINE, BRICK, RED)

    def arm(root, elbow, tip):
        d.limb([root, elbow, tip], 1.8, 1.4, STEEL)
        d.limb([tip, (tip[0] + (4 if tip[0] > root[0] else -4), tip[1] - 5)], 2, 0.5, BONE)
        d.ball(*elbow, 2.6, 2.6, GOLD)

    arm((9, 14 + high), (22, 27 + 1.2 * high), (35, 21))
    arm((1, 14 + high), (-12, 28 + 1.2 * high), (-26, 22))
    for y in (10, 5):
        d.limb([(-14, y + 0.6 * high), (-24, y), (-34, y)], 2.8, 2.4, SHADOW)
        d.ball(-37, y + 1, 2.8, 4.4, (INK, NIGHT, SLATE, FOG))
    d.limb([(11, 14 + high), (21, 18 + 0.4 * high), (30, 17)], 3.6, 2.8, coat)
    d.ball(32, 17, 3.4, 3, SNOW)
    with d.moved(0, high, turn=10 * push):
        tails = [(-20, 3), (-25, 6), (-19, 9), (-25, 12), (-18, 15)]
        d.slab([(-8, 1), *tails, (-4, 18), (10, 18), (15, 13), (15, 4), (9, 1)], coat, bevel=2)
        d.line([(-19, 9), (3, 10)], INK)
        for x, y, r in ((22, 16, 5), (17, 13, 5), (19, 6, 5), (25, 3, 4)):
            d.ball(x, y, r, r * 0.9, BONE)
        d.ball(24, 9, 8.4, 8, SNOW)
        d.ball(20, 11, 7, 6.4, BONE)
        d.ball(31, 9, 2.2, 2.9, GOLD, tone=1)
        d.ball(31.4, 9, 1.2, 1.9, SHADOW if push < 0.5 else GRASS, tone=1 if push < 0.5 else 3, crease=False)
        d.limb([(-2, 13), (-2, 22)], 1.5, 1.5, STEEL)
        with d.moved(-2, 26, wide=0.25 + 0.75 * abs(cos(pi * pose.step))):
            for x in (-5, 5):
                d.ball(x, 0, 4.8, 4.4, GOLD)
                d.ball(x, 0, 1.7, 1.6, SHADOW, tone=1)
    near = 24, 0
    d.limb([(9, 4 + high), (17, 1 + 0.4 * high), near], 3.8, 3, coat)
    with d.moved(33, -2, turn=12):  # the cross from which his puppets hang
        d.limb([(-8, 0), (10, 0)], 1.3, 1.3, WOOD)
        d.limb([(1, -5), (1, 5)], 1.2, 1.2, WOOD)
    d.ball(*near, 3.6, 3.2, SNOW)
    arm((6, 6 + high), (20, 3 + 1.1 * high), (37, -7))
    arm((-3, 6 + high), (-15, 3 + 1.1 * high), (-29, -6))


def winding():
    """He falls on his nose; the key slows down, stops, and hardly stirs at rest. Wound up again, he gets to his feet."""

    def lying(turn, push=0.0):
        d = Drawing()
        vakar_lying(d, Pose(step=turn), push)
        return d.outlined()

    def tilted(turn, **pose):
        d = Drawing()
        with d.moved(turn=turn):
            vakar(d, Pose(**pose), broken=True)
        return d.outlined()

    turns = [0, 0.3, 0.55, 0.75, 0.9, 1, 1.08, 1.08, 1.14, 1.14, 1.14] + [1.17] * 13
    pushes = [0, 0, 0.1, 0, 0.15, 0.4, 0.7, 1]
    return {
        "fall": [tilted(turn, fear=1) for turn in (4, 0, -12, -32, -60)] + [lying(0, 0.3), lying(0), lying(0, 0.12)],
        "run-down": [lying(turn) for turn in turns],
        "rest": [lying(1.17 + turn) for turn in [0] * 20 + [0.05, 0.1, 0.1, 0.05] + [0] * 16],
        "rise": [lying(1.17 + 0.27 * i, push) for i, push in enumerate(pushes)]
        + [tilted(-48, magic=0.6), tilted(-20, magic=1), tilted(6, magic=1, squash=-0.06), tilted(0, magic=0.6, squash=0.06)],
    }


def cat_bot(d, pose):
    """A tin cat that was meant to catch mice. There are no mice any more."""
    strike, back = max(0, pose.reach), max(0, -pose.reach)
    leaping = pose.lean > 0.3 and not pose.reach
    for near, ramp in ((False, IRON), (True, TIN)):
        for x, offset in ((-19, 0.0), (14, 0.5)):
            ahead, up = walking(pose, offset + 0.25 * near, 7)
            if leaping:
                ahead, up = (16 if x > 0 else -12), 5
            ground = 0 if near else 4
            foot = x + ahead + (10 * strike if near and x > 0 else 0), 3 + ground + up + (10 * back if near and x > 0 else 0)
            d.limb([(x, 22), (x - 3, 13 + ground), foot], 5, 3, ramp)
            d.ball(foot[0] + 2, foot[1], 5.5, 3.4, ramp)
            if near:
                for k in (3, 6, 9):
                    d.limb([(foot[0] + k - 1, foot[1] - 1), (foot[0] + k + 1, foot[1] - 3)], 0.8, 0.4, SNOW, crease=False)
    with body(d, pose):
        sway = 5 * pose.swing()
        tail = [(-25, 26), (-36, 32), (-38 + sway, 44), (-31 + sway, 54)]
        d.limb(tail, 4, 2.2, TIN)
        for x, y in tail[1:]:
            d.ball(x, y, 3.4, 3.4, GOLD)
        d.limb([(-21, 25), (15, 26)], 12, 11, TIN)
        for x in (-16, -4, 8):  # plates and their rivets
            d.limb([(x, 14), (x + 2, 25), (x, 36)], 0.7, 0.7, TIN, tone=1, crease=False, inside=True)
            for y in (18, 32):
                d.dot(x + 4, y, SLATE)
        with d.moved(-6, 38, wide=0.3 + 0.7 * abs(cos(2 * pi * pose.step))):
            d.ball(-5, 7, 4.6, 4.6, GOLD)
            d.ball(5, 7, 4.6, 4.6, GOLD)
        d.box(-7.5, 36, 3, 6, STEEL)
        with d.moved(25 + 5 * strike - 4 * back, 36 + 3 * back, turn=6 * pose.swing() - 12 * strike + 8 * pose.magic):
            d.slab([(-13, 7), (-11, 24), (-1, 13)], TIN, bevel=2)
            d.slab([(3, 13), (12, 24), (14, 7)], TIN, bevel=2)
            d.slab([(-10, 11), (-9.5, 19), (-4, 13)], BERRY, tone=1, crease=False)
            d.slab([(6, 13), (10.5, 19), (12, 11)], BERRY, tone=1, crease=False)
            d.ball(0, 2, 15, 12.5, TIN)
            d.ball(4, -4, 9, 5.6, BONE)
            d.stamp(6, -0.8, "rrr .r.", r=RED)
            for x in (-4, 9):
                if pose.fear:
                    d.stamp(x, 4.5, "i...i .i.i. ..i.. .i.i. i...i", i=INK)
                else:
                    d.ball(x, 4.5, 4.2, 4.4, SHADOW)
                    d.ball(x, 4.5, 3, 3.2, GRASS if not pose.magic else CRIMSON, tone=3)
                    d.limb([(x, 2.5), (x, 6.5)], 0.8, 0.8, SHADOW, tone=1, crease=False)
            if strike > 0.3 or pose.magic > 0.4:
                d.ball(5, -6, 5, 3.2, CRIMSON, tone=1)
                d.stamp(5, -4.4, "w.w.w.w", w=WHITE)
            for side in (-1, 1):
                for k in (-1, 1):
                    d.line([(5 + 6 * side, -4 + k), (5 + 17 * side, -4 + 4 * k)], FOG)
        d.limb([(15, 25), (30, 27)], 2.6, 2.4, CRIMSON)
        d.ball(24, 23, 4, 4, GOLD)


def mower(d, pose):
    """Nobody has switched it off in years. It eats in straight lines, and rears up before each of them."""
    strike, raised = max(0, pose.reach), max(0, -pose.reach, pose.magic)
    shake = 1.2 * sin(8 * pi * pose.step)
    turn = 2 * pi * pose.step

    def wheel(x, y, r, ramp):
        d.ball(x, y, r, r, SHADOW)
        d.ball(x, y, r * 0.6, r * 0.6, ramp)
        for k in range(3):
            angle = -turn + 2 * pi * k / 3
            d.limb([(x, y), (x + 0.5 * r * cos(angle), y + 0.5 * r * sin(angle))], 1, 1, STEEL, crease=False)

    def eyes():
        for x in (14, 26):
            if pose.fear:
                d.stamp(x, 33, "i...i .i.i. ..i.. .i.i. i...i", i=INK)
            else:
                d.ball(x, 33, 5, 4.6, GOLD, tone=3)
                d.ball(x + 1.5, 32.5, 1.9, 2.4, SHADOW, tone=1, crease=False)
                d.slab([(x - 5, 39), (x + 5, 36 if x < 20 else 39), (x + 5, 34.5 if x < 20 else 37), (x - 5, 37 if x < 20 else 34.5)], CRIMSON, tone=1)

    hind = -9, 12
    with d.moved(*hind, turn=14 * raised), d.moved(-hind[0], -hind[1]):
        wheel(-17, 17, 13, GOLD)
        wheel(22, 12, 8, GOLD)
        with d.moved(0, shake), body(d, pose):
            d.limb([(-20, 34), (-28, 44), (-28, 56)], 2, 1.8, STEEL)
            for k in range(3):  # smoke
                rise = (pose.step + k / 3) % 1
                d.ball(-29 - 5 * rise, 59 + 14 * rise, 2.5 + 3 * rise, 2.2 + 2.6 * rise, STEEL, tone=2 if rise < 0.5 else 1)
            if raised > 0.1:  # the hood is up, and one sees how hot it is in there
                d.slab([(-26, 17), (30, 17), (34, 25), (32, 29), (-10, 31), (-26, 33)], CRIMSON, bevel=3)
                d.slab([(-6, 30), (31, 29), (28, 29 + 9 * raised), (-6, 32)], FLAME, tone=1)
                d.slab([(2, 30), (26, 29), (24, 29 + 5 * raised)], FLAME, tone=3, crease=False)
                with d.moved(-8, 31, turn=20 * raised), d.moved(8, -31):
                    d.slab([(-9, 30), (33, 29), (30, 38), (-6, 40)], CRIMSON, bevel=3)
                    eyes()
            else:
                d.slab([(-26, 17), (30, 17), (34, 25), (30, 38), (-6, 40), (-10, 33), (-26, 33)], CRIMSON, bevel=3)
                eyes()
            d.slab([(-25, 33), (-11, 33), (-12, 38), (-19, 40), (-21, 54), (-27, 54)], WOOD, bevel=2)
            d.limb([(-5, 39), (-12, 50)], 1.3, 1.3, STEEL)
            d.limb([(-17, 48), (-7, 53)], 1.7, 1.7, SHADOW)
            d.limb([(-22, 29), (6, 29)], 0.8, 0.8, SNOW, tone=2, crease=False)
            open_ = 7 * raised + 3 * strike
            d.slab([(2, 25), (40, 25), (44, 18), (40, 9 - open_), (4, 9 - open_)], SHADOW, bevel=1)
            for k in range(5):
                x = 6 + 7.4 * k
                d.slab([(x, 25), (x + 7, 25), (x + 3.5, 17.5)], SNOW, crease=False)
                d.slab([(x, 9 - open_), (x + 7, 9 - open_), (x + 3.5, 15 - open_)], SNOW, crease=False)
            if open_ > 2:
                d.limb([(10, 14 - open_ / 2), (34, 14 - open_ / 2 + 3 * sin(4 * turn))], 2, 2, TIN)
        wheel(*hind, 12, GOLD)
        wheel(31, 7, 7, GOLD)


def clock_tower(d, pose):
    """It has struck thirteen once, and liked it. Never in a hurry, never late."""
    swing = pose.swing()
    raised = max(-pose.reach, pose.magic, 0)
    for side, offset in ((9, 0.5), (-9, 0.0)):
        ahead, up = walking(pose, offset, 5)
        d.ball(side + ahead + 1, 3.5 + up, 7, 4, GOLD)
        d.limb([(side, 12), (side + ahead, 5 + up)], 3, 2.6, WOOD)
    oak = (BARK, BARK, CLAY, TAN)
    with d.moved(turn=3 * swing if pose.lean > 0.05 and not pose.reach else 0), body(d, pose):
        far = 21 + 10 * max(0, pose.reach), 38 + 20 * raised
        d.limb([(14, 44), (22, 36 + 10 * raised), far], 2.4, 2, STEEL)
        d.limb([(far[0] - 2, far[1]), (far[0] + 12, far[1] + 8)], 1.8, 0.6, SHADOW)
        d.slab([(-17, 8), (17, 8), (17, 14), (14, 16), (14, 47), (-14, 47), (-14, 16), (-17, 14)], oak, bevel=3)
        d.slab([(-9, 17), (9, 17), (9, 44), (-9, 44)], SHADOW, bevel=1)
        with d.moved(0, 44, turn=22 * swing + 20 * pose.reach):
            d.limb([(0, 0), (0, -19)], 0.8, 0.8, GOLD, crease=False)
            d.ball(0, -20, 5, 5, GOLD)
            d.stamp(0, -20, "i.i ... iii", i=BARK)
        d.slab([(-19, 46), (19, 46), (19, 72), (12, 78), (0, 83), (-12, 78), (-19, 72)], oak, bevel=3)
        for x in (-17, 17):
            d.ball(x, 77, 3, 4.5, GOLD)
        d.ball(1, 61, 14, 13, GOLD)
        d.ball(1, 61, 12, 11, (TAN, CREAM, WHITE, WHITE), tone=2)
        for k in range(12):
            d.dot(1 + 10 * sin(pi * k / 6), 61 + 9.2 * cos(pi * k / 6), BARK)
        for x in (-3.5, 6.5):
            if pose.fear:
                d.stamp(x, 64, "i...i .i.i. ..i.. .i.i. i...i", i=INK)
            else:
                d.ball(x, 64, 2.6, 3, SHADOW)
                d.dot(x + 1, 65, LEMON if raised else WHITE)
        for turn, length in ((-120 - 70 * raised, 9), (130 + 70 * raised, 7)):  # its hands are its moustache
            with d.moved(1.5, 58.5, turn=turn + 4 * swing + 90):
                d.limb([(0, 0), (length, 0)], 1.4, 0.5, SHADOW, crease=False)
        if raised > 0.4 or pose.reach > 0.3:
            d.ball(1.5, 54, 3.6, 2.4, CRIMSON, tone=1, crease=False)
        near = -19 + 16 * max(0, pose.reach), 32 + 24 * raised
        d.limb([(-14, 44), (-23, 36 + 10 * raised), near], 2.6, 2.2, TIN)
        d.limb([(near[0] - 2, near[1]), (near[0] + 16, near[1] + 6)], 2, 0.6, SHADOW)


BOSSES = {
    "BigGuy": (big_guy, 62, PLUSH, ("prepare",)),
    "Scorpotaur": (scorpotaur, 64, CHITIN, ("prepare",)),
    "DeathKnight": (death_knight, 66, GRAPE, ("prepare", "charge")),
    "CatBot": (cat_bot, 56, STEEL, ("prepare", "charge")),
    "Mower": (mower, 56, CRIMSON, ("prepare", "charge")),
    "HereticTower": (clock_tower, 80, WOOD, ("prepare",)),
    "Vakar": (vakar, 78, CRIMSON, ("prepare", "charge", "talk")),
    "Vakar2": (vakar_broken, 70, GRAPE, ("prepare", "charge", "speak", "spawn")),
}


def draw():
    for name, (creature, height, blood, extras) in BOSSES.items():
        sheet = Sheet(f"Transitions/{name}")
        animate(sheet, creature, height, blood, extras, softness=0.5)
        sheet.save()
    sheet = Sheet("Transitions/VakarLying")
    for name, drawings in winding().items():
        sheet.clip(name, drawings, 10, name == "rest", {"vakar-winding": 0.1} if name == "rise" else None)
    sheet.save()
