"""The sounds in content/Sounds. What is heard again and again has four takes that differ a little, "tock-1" to "tock-4";
content/Audio.json says which groups play them, how loud, and how many at once. The more often a sound is heard, the
shorter and softer it is.

The world is one of toys: wood, glass, rubber and bells for what the player does, growls and rattles for the others.
"""

from functools import partial
from random import Random

from sheet import CONTENT
from synth import another_take, bell, echoed, louder, mixed, noise, pluck, run, save, tone, wood

# Heard again and again; each takes how far it is off pitch.


def tock(off):
    return mixed((0, wood(79 + off, 0.09)), (0, noise(0.03, 110, volume=0.25)))


def thwack(off):
    return mixed((0, wood(62 + off, 0.14)), (0, noise(0.06, 100, 70, 0.5)))


def glass(off):
    return mixed((0, bell(98 + off, 0.22)), (0.02, bell(103 + off, 0.16, 0.25)), (0, noise(0.04, 125, volume=0.2)))


def pop(off):
    return tone(70 + off, 0.07, to=88 + off, volume=0.5, fall=1.2)


def whoomp(off):
    return mixed((0, noise(0.28, 92 + off, 50, 0.7, fall=1.6)), (0, tone(50 + off, 0.22, to=30, volume=0.6)))


def bong(off):
    return mixed((0, bell(67 + off, 0.4, 0.4)), (0, tone(55 + off, 0.2, volume=0.4)))


def thud(off):
    return mixed((0, tone(47 + off, 0.2, to=26, volume=0.9)), (0, noise(0.08, 80, 50, 0.5)))


def stab(off):
    return mixed((0, noise(0.05, 125, 95, 0.5)), (0.01, tone(84 + off, 0.06, to=60, wave="triangle", volume=0.3)))


def squish(off):
    return mixed(
        (0, tone(58 + off, 0.12, to=40, wave="triangle", volume=0.5, wobble=3, wobbles=38)),
        (0, noise(0.13, 84 + off, 60, 0.6, attack=0.01)),
    )


def flick(off):
    return mixed((0, noise(0.07, 90 + off, 115, 0.25, attack=0.03)), (0, tone(74 + off, 0.06, to=80, volume=0.2)))


def whirl(off):
    return mixed(*((0.07 * k, noise(0.09, 85 + off + 3 * k, 105, 0.35, attack=0.04, fall=1)) for k in range(3)))


def frost(off):
    return mixed(
        (0, bell(91 + off, 0.18, 0.3)), (0.03, bell(98 + off, 0.2, 0.25)), (0, noise(0.1, 118, 126, 0.12, 0.04))
    )


def ignite(off):
    return mixed(
        (0, noise(0.15, 72 + off, 98, 0.5, attack=0.03, fall=1.4)), (0, tone(46 + off, 0.13, to=58, volume=0.25))
    )


def slash(off):
    return mixed(*((0.035 * k, noise(0.1, 118 + off - 4 * k, 84, 0.4, attack=0.015)) for k in range(3)))


def groan(off):
    return tone(45 + off, 0.42, to=33 + off, wave="organ", volume=0.6, attack=0.03, fall=1.2, wobble=0.8, wobbles=17)


def clank(off):
    return mixed((0, bell(62 + off, 0.2, 0.4)), (0.04, bell(55 + off, 0.17, 0.35)), (0, noise(0.07, 95, 70, 0.5)))


def squawk(off):
    cry = tone(78 + off, 0.12, to=84 + off, wave="pulse", volume=0.3, wobble=1.5, wobbles=30)
    return mixed((0, cry), (0.1, tone(82 + off, 0.16, to=66 + off, wave="pulse", volume=0.3, wobble=1.5, wobbles=30)))


def chirp(off):
    return mixed((0, tone(92 + off, 0.06, to=99, volume=0.35)), (0.06, tone(97 + off, 0.12, to=80, volume=0.35)))


def fizzle(off):
    return mixed(
        (0, noise(0.22, 115 + off, 70, 0.5, fall=1.5)), (0, tone(60 + off, 0.15, to=36, wave="triangle", volume=0.3))
    )


def ouch(off):
    return mixed(
        (0, tone(76 + off, 0.16, to=62 + off, wave="triangle", volume=0.6, wobble=1, wobbles=24)),
        (0, noise(0.05, 95, 70, 0.4)),
    )


def zap(off):
    return mixed(
        (0, tone(88 + off, 0.09, to=64, wave="pulse", volume=0.25, wobble=4, wobbles=45)), (0, noise(0.05, 126, 110, 0.3))
    )


def drip(off):
    return tone(84 + off, 0.06, to=96 + off, volume=0.35, fall=1.3)


def splash(off):
    """Water that meets something."""
    drops = (tone(p + off, 0.05, to=p + 13 + off, volume=0.3, fall=1.3) for p in (70, 76))
    return mixed((0, noise(0.09, 102 + off, 76, 0.45, attack=0.004)), *((0.015 + 0.025 * k, drop) for k, drop in enumerate(drops)))


def rustle(off):
    """A handful of paper."""
    return mixed(*((0.022 * k, noise(0.04, 108 + off + 3 * (k % 2), 122, 0.35, attack=0.01)) for k in range(3)))


def buzz(off):
    return tone(69 + off, 0.2, to=74 + off, wave="pulse", volume=0.3, attack=0.03, fall=1, wobble=1.2, wobbles=26)


def thunder(off):
    crack = mixed((0, noise(0.08, 130 + off, 100, 0.9)), (0.03 + 0.01 * off, noise(0.1, 120 + off, 80, 0.8)))
    return mixed(
        (0, crack), (0.06, noise(0.9, 84 + 2 * off, 45, 0.9, fall=1.6)), (0, tone(40 + off, 0.5, to=24, volume=0.5))
    )


def conjure(off):
    return echoed(run(bell, [p + off for p in (70, 73, 76, 82)], 0.07, length=0.4, volume=0.3), 0.13)


def quake(off=0.0):
    return mixed((0, thud(-4 + off)), (0.05, noise(0.7, 62 + off, 40, 1, fall=1.3)), (0.12 + 0.01 * off, thud(-7)))


def rush(off=0.0):
    return mixed(
        (0, noise(0.6, 62 + off, 105 + off, 0.6, attack=0.3, fall=0.8)),
        (0, tone(42 + off, 0.5, to=60 + off, wave="triangle", volume=0.3, fall=1)),
    )


def falling(off=0.0):
    return tone(96 + off, 0.9, to=62 + 2 * off, volume=0.4, attack=0.03, fall=0.7, wobble=0.3, wobbles=9 + off)


def takeoff(off):
    """A rocket leaves its bottle."""
    cry = tone(74 + off, 0.45, to=97 + off, volume=0.25, attack=0.06, fall=0.8, wobble=0.5, wobbles=19)
    return mixed((0, noise(0.08, 112, 95, 0.5)), (0.01, noise(0.5, 84 + off, 120, 0.45, attack=0.05, fall=1.1)), (0.03, cry))


def explosion(off=0.0):
    return mixed(
        (0, noise(0.08, 115 + off, 90, 0.9)),
        (0.01, noise(0.9, 88 + 2 * off, 42, 1, fall=1.7)),
        (0, tone(48 + off, 0.5, to=18, volume=0.9)),
    )


def eruption(off):
    """The ground opens, and spits."""
    spits = ((0.1, 3), (0.2 + 0.02 * off, -2), (0.32 - 0.02 * off, 1))
    return mixed((0, quake(off)), *((at, whoomp(pitch + off)) for at, pitch in spits))


def warning(off):
    return run(tone, [88 + off, 91 + off], 0.06, length=0.07, wave="triangle", volume=0.4)


def roar(off=0.0):
    voice = tone(41 + off, 1.0, to=32 - off, wave="organ", volume=0.6, attack=0.03, fall=0.9, wobble=1.6, wobbles=23 + 2 * off)
    return mixed((0, voice), (0, noise(1.0, 66 + off, 50, 0.8, attack=0.04, fall=1)))


# Bosses who look like common enemies


def shudder(off):
    """An old compressor, and the bottles that it shakes."""
    motor = tone(38 + off, 0.8, to=35 + off, wave="organ", volume=0.7, attack=0.05, fall=0.8, wobble=1.2, wobbles=14)
    return mixed((0, motor), *((0.07 * k, bell(91 + off + 3 * (k % 3), 0.12, 0.16)) for k in range(9)))


def hiss(off):
    breath = noise(0.75, 96 + off, 118, 0.7, attack=0.08, fall=0.9)
    return mixed((0, breath), *((0.05 * k, wood(66 + off + k % 2 * 5, 0.05, 0.35)) for k in range(10)))


def giggle(off):
    return run(partial(tone, to=76 + off, wave="triangle", fall=1), [83 + off, 86 + off] * 3 + [90 + off], 0.085, length=0.1)


def drone(off):
    wings = {"wave": "pulse", "attack": 0.06, "fall": 0.9, "wobble": 0.8, "wobbles": 34}
    return mixed((0, tone(45 + off, 0.8, to=50 + off, volume=0.5, **wings)), (0, tone(52 + off, 0.8, to=57 + off, volume=0.3, **wings)))


def bugle(off):
    return run(partial(tone, wave="pulse", fall=1), [67 + off, 67 + off, 72 + off, 76 + off], 0.11, length=0.16, volume=0.45)


def collapse():
    return mixed((0, roar()), (0.4, quake()), (0.75, quake()), (1.1, explosion()))


def boss_warning(off):
    """An octave above all that hits, so that it is heard through any of it."""
    off /= 2
    cry = mixed((0, tone(86 + off, 0.13, to=89 + off, wave="pulse", volume=0.4, fall=0.7)), (0, bell(98 + off, 0.25, 0.3)))
    return mixed(*((0.13 * k, cry) for k in range(3)))


def arrival():
    """Two steps of something large, under a chord that doesn't fit."""
    horns = (tone(p, 1.1, to=p - 1, wave="pulse", volume=0.3, attack=0.03, fall=1.3, wobble=0.3, wobbles=7) for p in (52, 58, 64))
    return mixed((0, thud(-3)), *((0, horn) for horn in horns), (0.32, thud(-6)), (0.32, bell(70, 0.8, 0.35)))


def whistle_down():
    return mixed((0, run(tone, [76, 72, 67, 60], 0.16, length=0.2, wave="triangle")), (0.66, squish(-6)))


def ring():
    trill = run(bell, [88, 92] * 6, 0.035, length=0.09, volume=0.3)
    return mixed((0, trill), (0.55, trill))


def honk(*pitches):
    return mixed(
        *(
            (0.16 * k, tone(p, 0.15, to=p - 3, wave="pulse", volume=0.45, wobble=0.7, wobbles=28))
            for k, p in enumerate(pitches)
        )
    )


def speech(pitch, wave, syllables):
    """Someone talks, as far as anybody can tell."""
    steps = [0, 4, 2, 7, 3, 5, -1, 2]
    return mixed(
        *((0.11 * k, tone(pitch + steps[k % 8], 0.12, to=pitch + steps[(k + 3) % 8] - 2, wave=wave, attack=0.015))
          for k in range(syllables))
    )  # fmt: skip


def fanfare(*pitches, step=0.1, hold=0.5):
    """A row of notes, and the last ones as a chord."""
    chord = mixed(*((0, pluck(p, hold + 0.4, 0.35)) for p in pitches[-3:]))
    return mixed((0, run(pluck, pitches, step, length=0.4)), (len(pitches) * step, chord))


TAKES = [tock, thwack, glass, pop, whoomp, bong, thud, stab, squish, flick, whirl, frost, ignite, slash]
TAKES += [groan, clank, squawk, chirp, fizzle, ouch, zap, drip, splash, rustle, thunder, conjure, roar, buzz]
TAKES += [quake, rush, falling, takeoff, explosion, eruption, warning, boss_warning]
TAKES += [shudder, hiss, giggle, drone, bugle]


def setting_off(steps=16):
    """Small feet that start to run, away from whoever listens."""
    times = [1.3 * (k / steps) ** 0.7 for k in range(steps)]
    return mixed(*((at, louder(wood(76 + 3 * (k % 2), 0.06), 1 - k / steps)) for k, at in enumerate(times)))


def applause(seconds=5, hands=45):
    """Soft paws, each in a time of its own."""
    chance, claps = Random(7), []
    for seed in range(hands):
        at, pitch, pause = chance.uniform(0, 0.7), chance.uniform(94, 108), chance.uniform(0.17, 0.26)
        clap = noise(0.05, pitch, pitch - 14, 0.35, seed=seed)
        end = seconds * chance.uniform(0.55, 1)
        while at < end:
            claps.append((at, louder(clap, 1 - 0.7 * at / seconds)))
            at += pause * chance.uniform(0.9, 1.1)
    return mixed(*claps)


ONCE = {
    "collapse": collapse,
    "boss-comes": arrival,
    "low-health": lambda: mixed(*((at, run(bell, [82, 76], 0.09, length=0.22)) for at in (0, 0.28))),
    "player-death": whistle_down,
    "victory": lambda: echoed(run(bell, [67, 72, 76, 79, 84, 88], 0.08, length=0.6, volume=0.3)),
    "level-up": lambda: echoed(run(bell, [72, 76, 79, 84], 0.07, length=0.5, volume=0.3)),
    "speedup": lambda: mixed((0, tone(64, 0.3, to=88, wave="triangle", fall=1)), (0.1, noise(0.25, 90, 120, 0.2, 0.1))),
    "phoenix": lambda: mixed(
        (0, noise(0.7, 70, 114, 0.6, attack=0.25, fall=1.2)), (0.12, echoed(run(bell, [71, 76, 80, 83, 88], 0.06, length=0.5)))
    ),
    "shieldup": lambda: mixed((0, bell(62, 0.7)), (0.06, bell(69, 0.7)), (0.12, bell(74, 0.8))),
    # Pickups: bells, an octave above the fight
    "drop-Health": lambda: run(bell, [88, 95], 0.08, length=0.35),
    "drop-Speed": lambda: run(wood, [84, 88, 91, 96, 100], 0.035, length=0.12),
    "drop-Shield": lambda: run(bell, [79, 86, 91], 0.07, length=0.4),
    "drop-Explosive": lambda: noise(0.5, 120, 128, 0.4, attack=0.02, fall=0.6),
    "drop-Coins": lambda: mixed((0, bell(95, 0.3)), (0.06, bell(100, 0.45))),
    "drop-Treasure": lambda: fanfare(79, 83, 86, 91, step=0.08),
    "drop-Flower": lambda: run(pluck, [84, 86, 88, 91, 93, 96], 0.045, length=0.5),
    "drop-Phone": ring,
    "drop-Goose": lambda: honk(78, 81),
    "drop-Shop LevelUp": lambda: run(bell, [91, 96, 100], 0.06, length=0.4),
    "drop-Shop Drop": lambda: run(wood, [88, 93, 97], 0.06),
    # The shop and the menus
    "hover": lambda: wood(79, 0.04, 0.3),
    "click_sound": lambda: mixed((0, wood(84, 0.05)), (0, noise(0.01, 120, volume=0.2))),
    "card_lift": lambda: mixed((0, noise(0.05, 100, 122, 0.3, attack=0.02)), (0.03, wood(88, 0.06, 0.35))),
    "card_put": lambda: mixed((0, wood(76, 0.09, 0.4)), (0, noise(0.03, 110, 95, 0.4))),
    "shop_buy": lambda: run(wood, [76, 83], 0.07),
    "shop_buy_lvl_2": lambda: run(wood, [76, 83, 88], 0.07),
    "shop_buy_lvl_3": lambda: mixed((0, run(wood, [76, 83, 88, 95], 0.07)), (0.21, bell(95, 0.6, 0.3))),
    "shop_sell": lambda: mixed((0, run(wood, [83, 76, 71], 0.07)), (0.2, bell(100, 0.3, 0.25))),
    "shop_upgrade": lambda: fanfare(67, 71, 74, 79, step=0.06, hold=0.3),
    "shop_reopen": lambda: mixed(
        (0, noise(0.2, 90, 118, 0.3, attack=0.1)), (0.1, run(bell, [72, 79], 0.08, length=0.4))
    ),
    "reroll": lambda: run(wood, [72, 77, 74, 79, 76, 81], 0.04, length=0.07),
    "secret_skill": lambda: echoed(run(bell, [64, 67, 70, 73, 76, 79], 0.09, length=0.6, volume=0.3), 0.18),
    "secret_skill_upgrade": lambda: echoed(run(bell, [67, 70, 73, 76, 79, 82, 85], 0.08, length=0.6, volume=0.3), 0.18),
    "rewards_overlay": lambda: fanfare(60, 64, 67, 72, 76),
    "rewards_experience": lambda: run(wood, [84, 86, 88, 89, 91, 93, 95, 96], 0.06, length=0.07),
    "rewards_coins": lambda: run(bell, [95, 100, 95, 100, 95, 100, 95, 100], 0.06, length=0.15),
    "rewards_pb_intersection": lambda: run(bell, [79, 84, 88], 0.06, length=0.4),
    "rewards_pb_second": setting_off,
    "game_won": lambda: fanfare(60, 64, 67, 72, 67, 72, 76, 79, step=0.13, hold=1.2),
    "game_lost": lambda: mixed(
        (0, run(pluck, [67, 63, 60, 55], 0.24, length=0.8)), (0.96, tone(43, 1.0, to=36, wave="organ"))
    ),
    "cheats_demake": lambda: run(tone, [84, 72, 79, 67, 74, 62], 0.06, length=0.08, wave="square"),
    # The goose and the maker
    "goose_talk": lambda: speech(72, "pulse", 5),
    "goose_spawn": lambda: honk(62, 70),
    "goose_despawn": lambda: honk(70, 62),
    "goose_creepy": lambda: tone(50, 1.4, to=43, wave="pulse", attack=0.2, fall=0.8, wobble=1, wobbles=4),
    "goose_prize1": lambda: fanfare(72, 76, 79, step=0.08),
    "goose_prize3": lambda: fanfare(72, 76, 79, 84, 88, step=0.08),
    "goose_prize5": lambda: fanfare(67, 72, 76, 79, 84, 88, 91, step=0.08, hold=1),
    "vakar1_drop": lambda: mixed((0, falling()), (0.8, quake())),
    "vakar1_talk": lambda: speech(45, "organ", 7),
    "vakar2_transform": lambda: mixed((0, rush()), (0.5, clank(-5)), (0.7, clank(-2)), (0.9, clank(2)), (1.1, roar())),
    "vakar3_talk": lambda: speech(38, "organ", 8),
    "vakar-winding": lambda: mixed(
        *((0.24 * turn + 0.03 * click, wood(84 + 2 * turn, 0.05)) for turn in range(3) for click in range(6))
    ),
    "applause": applause,
    "vakar-explosion": lambda: mixed((0, explosion()), (0.25, explosion()), (0.45, louder(explosion(), 1.3)), (0.5, quake())),
}


def write(name):
    takes = {take.__name__: take for take in TAKES}
    folder = CONTENT / "Sounds"
    folder.mkdir(exist_ok=True)
    another_take(name)
    if name in takes:
        for i, off in enumerate((0, -1.5, 1.2, -0.6), 1):
            save(folder / f"{name}-{i}.wav", takes[name](off))
    else:
        save(folder / f"{name}.wav", ONCE[name]())


def draw():
    for name in [*(take.__name__ for take in TAKES), *ONCE]:
        write(name)
