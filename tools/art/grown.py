"""Common enemies who have grown into bosses. Each still has the look of the family, and something that nobody else has."""

from math import cos, pi, sin

from bosses import PLUSH, torn_bear, walking
from enemies import flame, mushroom, ostrich, specter, watcher
from motion import animate, body
from palette import *
from sheet import Sheet

FROST = (NIGHT, BLUE, SKY, WHITE)
ERMINE = (DUSK, MIST, WHITE, WHITE)


def shut(d, *eyes):
    """Eyes pressed together, for whom it hurts."""
    for x, y in eyes:
        d.stamp(x, y, "i...i .i.i. ..i.. .i.i. i...i", i=INK)


# Of each leg of the brood mother: where its foot stands, and its knee.
NEAR = ((-46, (-39, 38)), (-20, (-21, 33)), (10, (8, 24)), (38, (32, 24)))
FAR = ((-40, (-34, 56)), (-14, (-14, 56)), (38, (39, 53)), (54, (49, 44)))


def brood_mother(d, pose):
    """Everybody's mother. Knits all webs herself, and counts her young every evening."""
    strike, back = max(0, pose.reach), max(0, -pose.reach, 0.6 * pose.magic)

    def legs(near):
        for i, (foot, knee) in enumerate(NEAR if near else FAR):
            ahead, up = walking(pose, 0.5 * (i % 2) + 0.25 * near, 6)
            raised = (24 * back, 10 * strike) if near and i == 3 else (0, 0)
            foot = foot + ahead + raised[1], (0 if near else 10) + up + raised[0]
            knee = knee[0] + 0.4 * ahead, knee[1] + up + 0.4 * raised[0]
            root = 0.2 * knee[0] + 3, 25
            d.limb([root, knee], 3.4, 3, GRAPE, tone=None if near else 1)
            d.limb([knee, foot], 3, 0.9, GRAPE, tone=None if near else 1)
            for along in (0.3, 0.6):  # striped stockings
                x, y = (k + along * (f - k) for k, f in zip(knee, foot))
                d.ball(x, y, 2.9 - 1.4 * along, 1.7, (PLUM, BRICK, RED, CORAL), tone=2 if near else 1, crease=False)
            d.ball(*knee, 3.4, 3.4, GRAPE, tone=None if near else 1)

    legs(near=False)
    with body(d, pose):
        throb = 1 + 0.1 * pose.magic + 0.03 * pose.swing()
        with d.moved(-15, 41, wide=throb, high=throb):
            d.ball(0, 0, 25, 22, (PLUM, VIOLET, PINK, PINK))
            for i, (x, y, r) in enumerate(((-13, 4, 6), (-2, 10, 7), (-5, -7, 7), (10, 0, 6), (-16, -8, 4), (9, 13, 4.4), (7, -13, 4))):
                d.ball(x, y, r, r, (MOSS, LEAF, LIME, LEMON), inside=True)
                if r > 5:  # somebody looks out
                    d.stamp(x + 1.5 * pose.swing(0.3 * i), y, "i..i i..i", i=PINE)
        d.ball(8, 31, 14, 12, GRAPE)
    legs(near=True)
    with body(d, pose):
        with d.moved(
            23 + 7 * strike - 4 * back, 40 + 3 * back, 3 * pose.swing() - 10 * strike + 6 * back, wide=1.15, high=1.15
        ):
            d.ball(-6, 15, 8, 7, TIN)
            d.limb([(-17, 9), (4, 23)], 1, 0.7, GOLD)
            d.limb([(3, 9), (-13, 24)], 1, 0.7, GOLD)
            d.ball(4, 23.5, 2, 2, CRIMSON)
            d.ball(-13, 24.5, 2, 2, CRIMSON)
            for x in (0, 9):
                d.limb([(x, -7), (x + 2.5, -13), (x + 0.5 - 2 * strike, -18)], 2.8, 0.5, BONE)
            d.ball(1, 0, 14.5, 12, GRAPE)
            d.ball(-1, 2, 14, 11, TIN, above=0.3)
            d.limb([(-12, 5), (0, 8.5), (12, 6)], 0.6, 0.6, TIN, tone=1, crease=False, inside=True)
            if pose.fear:
                shut(d, (0, 0), (10, 0))
            else:
                for x in (-0.5, 10):  # half of her eyes need glasses
                    d.ball(x, -1, 5, 5, GOLD)
                    d.ball(x, -1, 3.8, 3.8, (MOSS, LEAF, LIME, LEMON), tone=3, crease=False)
                    d.ball(x + 1, -1.2, 1.5, 2.4, SHADOW, tone=1, crease=False)
                d.stamp(-8, 0, "ll ll", l=LIME)
                d.stamp(5, 6, "ll..ll ll..ll", l=LIME)


def cold_fridge(d, pose):
    """Has not been defrosted since the wedding."""
    raised = max(-pose.reach, pose.magic, 0)
    strike = max(0, pose.reach)
    waddle = 5 * pose.swing() if pose.lean > 0.05 and not pose.reach else 0
    for side, offset in ((11, 0.5), (-11, 0.0)):
        ahead, up = walking(pose, offset, 5)
        d.ball(side + 0.6 * ahead, 4 + up, 8, 4.6, STEEL)
    with d.moved(turn=waddle), body(d, pose):
        far = 32 + 10 * strike - 4 * raised, 25 + 24 * raised
        d.limb([(20, 36), (30, 30 + 10 * raised), far], 3.6, 4, STEEL)
        d.ball(*far, 6.6, 6.2, FROST)
        d.slab([(-20, 6), (20, 6), (23, 9), (23, 64), (19, 69), (-19, 69), (-23, 64), (-23, 9)], FROST, bevel=3)
        # The freezer's door is its upper jaw.
        gape = 7 * max(pose.magic, 0.7 * strike, 0.4 * (-pose.reach))
        d.box(-21, 36 - gape, 42, 5 + gape, SHADOW, tone=1)
        if gape > 2:
            d.ball(2, 38 - gape / 2, 12, gape * 0.45, FROST, tone=3, crease=False)
        for k in range(7):
            x, long = -20 + 6 * k, (9, 6, 11, 7, 10, 6, 8)[k]
            d.slab([(x, 42), (x + 5, 42), (x + 2.5, 42 - long)], SNOW, crease=False)
        for k in range(6):
            x = -17 + 6 * k
            d.slab([(x, 36 - gape), (x + 4, 36 - gape), (x + 2, 39.5 - gape)], SNOW, crease=False)
        d.box(-18, 12, 3, 16, TIN)
        d.box(-18, 49, 3, 11, TIN)
        for x, y in ((13, 13), (8, 21), (16, 24)):  # flowers of ice
            d.stamp(x, y, "..w.. w.w.w .www. w.w.w ..w..", w=WHITE)
        if pose.fear:
            shut(d, (-2, 54), (13, 54))
        else:
            for x in (-3, 13):
                d.ball(x, 54, 5.6, 5.6, SNOW, tone=2)
                d.ball(x + 1.6, 53.4, 2.6, 3.4, DENIM, tone=1, crease=False)
                d.dot(x + 2.5, 55, WHITE)
            d.limb([(-10, 62), (2, 58.5)], 1.5, 1.2, DENIM, tone=1, crease=False)
            d.limb([(8, 58.5), (19, 62)], 1.2, 1.5, DENIM, tone=1, crease=False)
        for x, y, r in ((-15, 69, 8), (13, 69, 8), (-2, 72, 10), (20, 67, 4.5), (-21, 66, 4.5)):
            d.ball(x, y, r, r * 0.62, SNOW)  # a cap of snow
        d.ball(1, 80, 4, 3.6, CRIMSON)  # and a cherry from the ice cream
        d.limb([(1, 83), (4, 88)], 0.7, 0.6, WOOD)
        near = -27 + 14 * strike, 22 + 26 * raised
        d.limb([(-21, 36), (-31, 30 + 10 * raised), near], 3.8, 4.2, STEEL)
        d.ball(*near, 7.4, 7, FROST)


def star_pupil(d, pose):
    """First in every class, as he will tell you. Has outgrown his coat, his desk and his teachers."""
    strike, back = max(0, pose.reach), max(0, -pose.reach)
    raised = max(back, pose.magic)
    rushing = pose.lean > 0.3 and not pose.reach
    for side, offset in ((5, 0.5), (-5, 0.0)):
        ahead, up = walking(pose, offset, 7)
        d.limb([(side, 22), (side + 0.5 * ahead + 2, 13 + up), (side + ahead, 4 + up)], 2.6, 2.2, DENIM)
        d.limb([(side + 0.8 * ahead + 0.3, 9 + up), (side + ahead, 5 + up)], 2.4, 2.4, SNOW, tone=2)
        d.ball(side + ahead + 2.5, 2.8 + up, 5.6, 3, CRIMSON)
    with body(d, pose):
        sway = pose.swing() * (2 if pose.lean > 0.05 else 0.8)
        far = 19 + 11 * strike - 7 * back, 30 + 22 * raised
        # A satchel full of what he should not have taken home.
        d.slab([(-20, 24), (-8, 22), (-8, 44), (-20, 43)], WOOD, bevel=2)
        for x, ramp, high in ((-18, GRASS, 50), (-12, BERRY, 53)):
            d.limb([(x, 42), (x, high)], 2.2, 1.6, ramp)
            d.ball(x, high + 1.6, 1.6, 1.2, WOOD)
        d.limb([(7, 40), (15, 34 + 10 * raised), far], 3, 2.6, SNOW)
        d.slab([(-10 - sway, 10), (-3, 12), (1 - sway, 9), (6, 12), (11 - sway, 10), (9, 43), (-9, 43)], SNOW, bevel=2)
        d.slab([(-2, 43), (7, 43), (3, 31)], GRASS, bevel=1)
        d.limb([(2.5, 42), (3, 33)], 1.4, 1.8, CRIMSON)
        d.limb([(3, 31), (2 - 0.5 * sway, 12)], 0.5, 0.5, SNOW, tone=1, crease=False)
        with d.moved(-4, 30, turn=8 * pose.swing()):  # the medal of which there is but one
            points = [((6.6 if k % 2 == 0 else 2.9) * sin(pi * k / 5), (6.6 if k % 2 == 0 else 2.9) * cos(pi * k / 5)) for k in range(10)]
            d.slab(points, GOLD, bevel=1)
        with d.moved(2 + 2 * strike, 54, turn=4 * pose.swing() - 8 * strike + 6 * back - 10 * rushing):
            for x, y in ((-11, -1), (-12, 5), (-9, -6), (11, 6)):
                d.ball(x, y, 4.6, 4, EMBER)
            d.ball(0, 0, 11.5, 11, HIDE)
            d.ball(-1, 4, 12, 8, EMBER, above=0.1)
            for x in (-2.5, 7.5):
                d.ball(x, 0, 5.4, 5.4, STEEL)
                d.ball(x, 0, 3.9, 3.9, GRASS, tone=1 if pose.fear else 3, crease=False)
                if not pose.fear:
                    d.ball(x + 1, -0.4, 1.3, 2, SHADOW, tone=1, crease=False)
            if strike or pose.magic > 0.3:
                d.ball(4, -7.5, 4, 2.4, CRIMSON, tone=1)
                d.stamp(4, -6.4, "wwwww", w=WHITE)
            else:
                d.limb([(0, -6.6), (4, -7.8), (8, -6)], 0.6, 0.6, WOOD, tone=1, crease=False)
                d.stamp(3.5, -8, "ww", w=WHITE)
            d.slab([(-9, 8), (9, 8), (8, 13), (-8, 13)], SHADOW, bevel=1)
            d.slab([(-17, 14), (0, 9.5), (17, 14), (0, 19)], SHADOW, bevel=1)
            d.limb([(0, 14.5), (-13, 13), (-15 - sway, 4)], 0.7, 0.7, GOLD, crease=False)
            d.ball(-15 - sway, 2, 1.8, 3, GOLD)
        near = far[0] - 25 + 6 * strike, far[1] - 3 + 3 * raised
        if pose.reach < 0.5:
            d.limb([(far[0] + 1, far[1] + 8), (far[0] + 1, far[1] + 13)], 2.2, 2.4, WATER)
            d.ball(far[0] + 1, far[1] + 5, 6, 5.4, BERRY)
            d.ball(far[0] - 0.5, far[1] + 6.5, 1.6, 1.4, BERRY, tone=3, crease=False)
        d.ball(*far, 2.8, 2.6, HIDE)
        d.limb([(-8, 40), (-14 + 3 * strike, 33 + 8 * raised), near], 3.2, 2.8, SNOW)
        d.ball(*near, 2.8, 2.8, HIDE)


def tin_general(d, pose):
    """A hundred toy battles, and never a scratch. He tells of each of them, through his gun."""
    strike, back = max(0, pose.reach), max(0, -pose.reach)
    kick = 5 * strike + 3 * back
    with body(d, pose):
        d.slab([(-34, 3), (30, 3), (37, 11), (32, 21), (-35, 21), (-40, 12)], SHADOW, bevel=2)
        for k in range(5):
            x = -27 + 13.4 * k
            d.ball(x, 10.5, 7, 7, STEEL)
            d.ball(x, 10.5, 3.4, 3.4, GOLD)
            angle = -2 * pi * pose.step + k
            d.limb([(x, 10.5), (x + 5 * cos(angle), 10.5 + 5 * sin(angle))], 0.9, 0.9, SHADOW, tone=1, crease=False)
        for k in range(11):  # links of the track, running
            x = -34 + 6.4 * ((k + 2 * pose.step) % 11)
            d.limb([(x, 2.6), (x + 2.5, 2.6)], 0.9, 0.9, STEEL, tone=2, crease=False)
        with d.moved(-37, 34, wide=0.3 + 0.7 * abs(cos(2 * pi * pose.step))):
            d.ball(0, 6, 5.6, 5.6, GOLD)
            d.ball(0, -6, 5.6, 5.6, GOLD)
            d.ball(0, 6, 2, 2, SHADOW, tone=1)
            d.ball(0, -6, 2, 2, SHADOW, tone=1)
        d.box(-37, 32.5, 8, 3, STEEL)
        d.slab([(-37, 19), (34, 19), (29, 35), (-31, 35)], GRASS, bevel=3)
        d.limb([(-33, 23), (31, 23)], 1, 1, GOLD, tone=2, crease=False)
        for x, ramp in ((-22, CRIMSON), (-13, WATER), (-4, BERRY)):  # medals
            d.box(x - 2, 28, 4, 5, ramp, crease=False)
            d.ball(x, 26.5, 3, 3, GOLD)
        with d.moved(2 - kick, 35, turn=14 * pose.magic + 3 * back):
            d.limb([(12, 8), (41, 11)], 4.2, 4.6, MOULD)
            d.limb([(18, 8.6), (21, 8.9)], 5, 5, GOLD)
            d.limb([(40, 11), (44, 11.4)], 6.4, 6.8, GRASS)
            d.ball(46.5, 11.6, 3, 5, SHADOW, tone=1, crease=False)
            if strike > 0.8:
                flame(d, 52, 8, 4, pose.step)
            d.ball(0, 0, 20, 24, GRASS, above=0)
            if pose.fear:
                shut(d, (0, 14), (11, 14))
            else:
                for x in (0, 11):
                    d.ball(x, 14, 4.6, 4.6, SNOW, tone=2)
                    d.ball(x + 1.4, 13.4, 2, 2.8, SHADOW, tone=1, crease=False)
            for side in (-1, 1):  # a moustache that has been waxed
                d.limb([(6, 7), (6 + 7 * side, 5), (6 + 13 * side, 10 + pose.swing())], 3, 0.8, EMBER)
            d.ball(7, 9.5, 2.8, 2.4, GRASS)
            d.slab([(-22, 20), (-16, 18), (4, 21), (20, 18), (25, 21), (14, 31), (2, 35), (-12, 31)], DENIM, bevel=2)
            d.limb([(-20, 20), (3, 22.6), (23, 20.4)], 1, 1, GOLD, tone=2, crease=False)
            d.ball(3, 28, 3.6, 3.6, CRIMSON)
            d.ball(3, 28, 1.6, 1.6, GOLD, crease=False)
            sway = 2 * pose.swing(0.2)
            d.limb([(2, 34), (-4, 42), (-13 + sway, 43)], 2, 3.6, CRIMSON)


def queen_bee(d, pose):
    """She has never carried a thing in her life, but for her crown."""
    strike, back = max(0, pose.reach), max(0, -pose.reach)
    beat = 28 * pose.swing()
    with d.moved(0, 16 + 2 * pose.swing(0.25)), body(d, pose):
        for turn, size in ((38, 1.0), (66, 0.8)):
            with d.moved(-3, 30, turn=turn + beat - 20):
                d.ball(0, 15 * size, 6.5 * size, 16 * size, WATER, tone=2)
        # The sting comes out and draws back before it strikes, right under her.
        bare = max(strike, back)
        with d.moved(-7, 17, turn=-38 + 100 * strike - 24 * back + 3 * pose.swing()):
            d.limb([(0, -20), (0, -33 - 13 * bare)], 2.6 + bare, 0.4, STEEL)
            d.ball(0, -8, 12.5, 17, GOLD)
            for y in (-18, -11, -4, 3):
                d.limb([(-13, y + 1), (0, y - 1.6), (13, y + 1)], 1.7, 1.7, SHADOW, tone=1, crease=False, inside=True)
        for x in (4, 9):
            d.limb([(x, 18), (x + 6 + 3 * strike, 12), (x + 4 + 5 * strike, 6)], 1.4, 0.9, SHADOW)
        d.ball(1, 24, 11, 10, GOLD)
        for x, y in ((-8, 28), (-5, 22), (1, 19), (8, 20), (12, 25)):
            d.ball(x, y, 4.6, 4.4, ERMINE)
            d.stamp(x, y - 1, "i i", i=INK)
        with d.moved(8 + 3 * strike, 36, turn=4 * pose.swing() - 10 * strike + 8 * pose.magic):
            for x in (-4, 6):
                d.limb([(x, 9), (x + 3, 17), (x + 8, 19 + pose.swing())], 0.8, 0.7, SHADOW)
                d.ball(x + 8.5, 19 + pose.swing(), 1.8, 1.8, GOLD)
            d.ball(0, 0, 12, 10.5, GOLD)
            if pose.fear:
                shut(d, (-1, 1), (8, 1))
            else:
                for x in (-2, 8):
                    d.ball(x, 0.5, 3.8, 5, SHADOW, tone=1)
                    d.stamp(x + 0.5, 3, "pp pp", p=PINK)
                    d.limb([(x - 4, 4), (x + 4, 6 if x < 0 else 3.5)], 1, 1, GRAPE, tone=1, crease=False)
            d.ball(4, -6.5, 2.6, 1.3 + 1.5 * max(strike, pose.magic), CRIMSON, tone=2)
            d.slab([(-9, 8), (7, 8), (10, 18), (4, 13.5), (-1, 20), (-6, 13.5), (-12, 18)], FLAME, bevel=1)
            for x in (-6, -1, 4):
                d.ball(x, 10.5, 1.4, 1.4, CRIMSON, crease=False)
        with d.moved(-3, 30, turn=52 + beat):
            d.ball(0, 17, 7.5, 18, WATER, tone=3)
            d.limb([(0, 2), (0, 30)], 0.5, 0.5, WATER, tone=2, crease=False)
            d.limb([(0, 12), (5, 22)], 0.5, 0.5, WATER, tone=2, crease=False)


def racer(d, pose):
    """Has won every race, as there was nobody else on the track."""
    with d.moved(wide=1.75, high=1.75):
        ostrich(d, pose)
    with body(d, pose):
        d.slab([(-11, 16), (5, 16), (6, 30), (-10, 30)], SNOW, bevel=1)  # the number of the first
        d.stamp(-2.5, 23, "..rr.. .rrr.. ..rr.. ..rr.. ..rr.. .rrrr.", r=RED)
        d.limb([(-13, 30), (8, 31)], 1, 1, CRIMSON)
        d.limb([(-13, 16), (8, 15)], 1, 1, CRIMSON)


def puffball(d, pose):
    """Ate the whole bed of mushrooms, and wears what was left of them."""
    with d.moved(wide=2.05, high=2.05):
        mushroom(d, pose)
    with body(d, pose):
        puff = 5 * pose.magic
        for x, y, size in ((-15, 33, 4.5), (-3, 43, 6), (12, 37, 5)):
            with d.moved(x, y + puff, turn=-1.6 * x + 5 * pose.swing()):
                d.limb([(0, -2), (0, 5)], 0.45 * size, 0.4 * size, BONE)
                d.ball(0, 5 + 0.5 * size, 1.25 * size, size, CRIMSON, above=0.1)
                d.ball(-1, 6 + 0.8 * size, 0.3 * size, 0.3 * size, SNOW, tone=3, crease=False)
        for side in (-1, 1):  # a moustache of roots
            d.limb([(5, 8), (5 + 6 * side, 6), (5 + 11 * side, 9 + pose.swing())], 2, 0.6, WOOD)


def floodlight(d, pose):
    """Lit up whole stadiums, until somebody there read in secret."""
    with d.moved(wide=1.9, high=1.9):
        watcher(d, pose)
    with body(d, pose):
        for x, y in ((-15, 6), (-9, 4), (9, 4), (15, 6)):  # stands on claws of its own
            d.limb([(0.5 * x, 8), (x, y + 3), (1.25 * x, 0)], 2.2, 1.2, SHADOW)
        for k in range(5):  # little lamps along its foot
            d.ball(-12 + 6 * k, 8, 2, 2, GOLD if (k + int(4 * pose.step)) % 2 else CRIMSON, tone=3)


def poltergeist(d, pose):
    """Died of a cliffhanger. Still carries the book, and runs into whoever might have the second volume."""
    with d.moved(wide=1.3, high=1.3):
        specter(d, pose)
    with d.moved(2 + 7 * max(0, pose.reach), 15 + 1.5 * pose.swing(0.2) + 6 * pose.magic, turn=6 * pose.swing()), body(d, pose):
        d.slab([(-8, -6), (8, -6), (8, 6), (-8, 6)], CRIMSON, bevel=1)
        d.slab([(-7, -5), (0, -4), (0, 6), (-7, 5)], SNOW, bevel=1)
        d.slab([(0, -4), (7, -5), (7, 5), (0, 6)], SNOW, bevel=1)
        for y in (-2, 0, 2):
            d.stamp(0, y, "iiii..iiii", i=STONE)


def night_owl(d, pose):
    """Sleeps all day, and would like everybody else to."""
    beat = pose.swing(0.1) if not pose.reach else -pose.reach
    with d.moved(0, 12 + 1.5 * pose.swing(0.4)), body(d, pose):
        with d.moved(-3, 11, turn=35 - 40 * beat):
            d.slab([(-2, 0), (4, 0), (2, 9), (-3, 14), (-7, 15), (-6, 6)], WOOD)
        for x in (-3, 3):
            d.limb([(x, 1), (x + 1, -2.5)], 1.4, 0.8, FLAME)
        d.ball(0, 7, 8, 8, WOOD)
        d.ball(2, 5, 5.4, 5, BONE, tone=2, crease=False, inside=True)
        for y in (2, 5):
            d.stamp(2, y, "c.c.c", c=CLAY)
        for side in (-1, 1):
            d.limb([(1 + 5 * side, 15), (1 + 8 * side, 20)], 2.4, 0.5, WOOD)
        d.ball(1, 13.5, 8, 6, WOOD)
        for x in (-2, 5):
            d.ball(x, 13.5, 3.6, 3.6, GOLD, tone=3)
            if pose.fear:
                d.stamp(x, 13.5, "i.i .i. i.i", i=INK)
            else:
                d.ball(x + 0.5, 13.5, 1.5, 2.2, SHADOW, tone=1, crease=False)
        d.slab([(0, 12), (4, 12), (2.2, 8.5)], FLAME)
        with d.moved(-3, 9, turn=65 - 70 * beat):
            d.slab([(-3, -1), (3, -1), (3, 7), (0, 12), (-6, 14), (-5, 6)], WOOD, bevel=1)


def whole_class(d, pose):
    """The best of every year, in one coat. He has repeated them all, for the applause."""
    sway = 3 * pose.swing()
    with body(d, pose):
        d.slab([(-10, 44), (8, 44), (16 - sway, 8), (2 - sway, 5), (-14 - sway, 7), (-25 - 2 * sway, 12)], CRIMSON, bevel=2)
        d.limb([(-24 - 2 * sway, 12), (-12 - sway, 7), (2 - sway, 5)], 1.6, 1.6, GOLD)
    star_pupil(d, pose)
    with body(d, pose):
        for k, ramp in enumerate((GOLD, TIN, GOLD)):  # medals of all classes
            d.limb([(-6 + 5 * k, 34), (-6 + 5 * k, 29)], 1, 1, CRIMSON)
            d.ball(-6 + 5 * k, 26.5, 2.8, 2.8, ramp)
        for side in (-1, 1):  # laurels
            for k in range(4):
                with d.moved(2 + side * (13 - 0.8 * k), 50 + 5 * k, turn=-side * (50 - 12 * k)):
                    d.ball(0, 2, 1.8, 3.6, GOLD)


GROWN = {
    "RewoundBear": (torn_bear, 62, PLUSH, ("prepare", "charge")),
    "BroodMother": (brood_mother, 70, GRAPE, ("prepare",)),
    "ColdFridge": (cold_fridge, 76, WATER, ("prepare",)),
    "StarPupil": (star_pupil, 72, GRASS, ("prepare", "charge")),
    "TinGeneral": (tin_general, 72, STEEL, ("prepare",)),
    "QueenBee": (queen_bee, 66, GOLD, ("prepare",)),
    "WholeClass": (whole_class, 74, GRASS, ("prepare", "charge")),
}

# Those who come before the last boss, and who are not much larger than their class.
HALF_GROWN = {
    "Racer": (racer, 44, BERRY, ("prepare", "charge")),
    "Puffball": (puffball, 48, GRAPE, ()),
    "Floodlight": (floodlight, 50, GOLD, ("prepare",)),
    "Poltergeist": (poltergeist, 32, BONE, ("prepare", "charge")),
    "NightOwl": (night_owl, 30, WOOD, ()),
}


def draw():
    for name, (creature, height, blood, extras) in (GROWN | HALF_GROWN).items():
        sheet = Sheet(f"Transitions/{name}")
        animate(sheet, creature, height, blood, extras, softness=0.5 if name in GROWN else 1)
        sheet.save()
