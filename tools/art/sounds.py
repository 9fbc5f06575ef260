"""Makes the sounds in content/Sounds and the music in content/Music, from notes and noise.

    tools/art/sounds.py [name ...]

A sound is a sum of voices: a wave that slides from one pitch to another, under an envelope. Pitches are MIDI numbers
(69 is 440 Hz), times are seconds. Music is written as bars of notes, one letter an eighth.
"""

import ctypes
import ctypes.util
import math
import pathlib
import random
import re
import sys

RATE = 22050
CONTENT = pathlib.Path(__file__).resolve().parents[2] / "content"


def hertz(pitch):
    return 440 * 2 ** ((pitch - 69) / 12)


WAVES = {
    "square": lambda x: 1 if x % 1 < 0.5 else -1,
    "pulse": lambda x: 1 if x % 1 < 0.2 else -1,
    "triangle": lambda x: 4 * abs(x % 1 - 0.5) - 1,
    "saw": lambda x: 2 * (x % 1) - 1,
    "sine": lambda x: math.sin(2 * math.pi * x),
}


def voice(wave, start, end=None, length=0.2, at=0, volume=0.5, attack=0.005, wobble=0, curve=2):
    """One wave or noise. It swells for `attack` seconds and then fades out; the larger `curve`, the sooner. A sound is a
    list of such voices, each with the time it begins."""
    end = start if end is None else end
    chance = random.Random(f"{wave}{start}{end}{length}")
    samples = []
    phase = noise = 0.0
    for i in range(int(length * RATE)):
        part = i / (length * RATE)
        step = hertz(start + (end - start) * part + wobble * math.sin(i / RATE * 40)) / RATE
        if wave == "noise":  # a new level at each period
            if int(phase + step) > int(phase):
                noise = chance.uniform(-1, 1)
            value = noise
        else:
            value = WAVES[wave](phase)
        phase += step
        loudness = min(i / RATE / attack, 1) * (1 - part) ** curve
        samples.append(value * loudness * volume)
    return [(at, samples)]


def notes(pitches, wave="square", step=0.07, length=0.16, volume=0.35):
    return [part for i, pitch in enumerate(pitches) for part in voice(wave, pitch, None, length, i * step, volume)]


def talk(pitch, wave, syllables):
    """Someone speaking, as far as anybody can tell."""
    chance = random.Random(pitch)
    return [part for i in range(syllables) for part in
            voice(wave, pitch + chance.randint(-4, 4), pitch + chance.randint(-6, 2), 0.11, i * 0.1, 0.35, 0.01)]


SOUNDS = {
    "click_sound": lambda: voice("square", 84, 79, 0.05, volume=0.3),
    "shop_buy": lambda: notes([76, 83]),
    "shop_buy_lvl_2": lambda: notes([76, 83, 88]),
    "shop_buy_lvl_3": lambda: notes([76, 83, 88, 95]),
    "shop_sell": lambda: notes([83, 76, 71], "pulse"),
    "shop_upgrade": lambda: notes([67, 71, 74, 79], step=0.06),
    "shop_reopen": lambda: voice("noise", 90, 100, 0.15, volume=0.2) + notes([72, 79], "triangle"),
    "reroll": lambda: notes([72, 77, 74, 79, 76], "pulse", 0.04, 0.06),
    "secret_skill": lambda: notes([64, 67, 70, 73, 76, 79], "triangle", 0.08, 0.4, 0.4),
    "secret_skill_upgrade": lambda: notes([67, 70, 73, 76, 79, 82, 85], "triangle", 0.07, 0.4, 0.4),
    "rewards_overlay": lambda: notes([60, 64, 67, 72, 76], "square", 0.09, 0.4, 0.25),
    "rewards_experience": lambda: notes([88, 91], "triangle", 0.04, 0.08),
    "rewards_pb_intersection": lambda: notes([79, 84, 88], "triangle", 0.06, 0.2),
    "rewards_pb_second": lambda: voice("triangle", 91, length=0.06),
    "game_won": lambda: notes([60, 64, 67, 72, 67, 72, 76], "square", 0.13, 0.3, 0.25) + voice("triangle", 48, length=1.2, volume=0.4, curve=1),
    "game_lost": lambda: notes([67, 63, 60, 55], "square", 0.22, 0.4, 0.25) + voice("triangle", 43, 31, 1.2, volume=0.4, curve=1),
    "speedup": lambda: voice("square", 64, 88, 0.25, volume=0.3),
    "shieldup": lambda: voice("triangle", 55, 67, 0.4) + voice("triangle", 62, 74, 0.4, 0.05),
    "hit": lambda: voice("noise", 95, 60, 0.12) + voice("square", 55, 40, 0.1, volume=0.3),
    "explosion": lambda: voice("noise", 80, 40, 0.7, volume=0.6) + voice("triangle", 45, 20, 0.5),
    "vakar-explosion": lambda: voice("noise", 75, 30, 1.4, volume=0.6) + voice("triangle", 40, 15, 1),
    "vakar1_drop": lambda: voice("triangle", 70, 30, 0.5) + voice("noise", 60, 35, 0.6, 0.4, 0.6),
    "vakar2_transform": lambda: voice("saw", 30, 60, 1.2, volume=0.3, wobble=2, curve=1) + voice("noise", 50, 90, 1.2, volume=0.2),
    "vakar1_talk": lambda: talk(43, "saw", 6),
    "vakar3_talk": lambda: talk(36, "saw", 7),
    "goose_talk": lambda: talk(74, "pulse", 5),
    "goose_spawn": lambda: voice("pulse", 60, 78, 0.2) + voice("pulse", 76, 70, 0.2, 0.2),
    "goose_despawn": lambda: voice("pulse", 78, 50, 0.4),
    "goose_creepy": lambda: voice("pulse", 50, 44, 1.2, wobble=1, curve=1) + voice("sine", 38, 37, 1.2, curve=1),
}

SCALE = {name: pitch for pitch, name in enumerate("c_d_ef_g_a_b")}


def line(text, wave, octave, eighth, volume):
    """Letters are notes, capitals an octave higher, "-" holds the last one, "." is silent."""
    sound = []
    for note in re.finditer("[a-gA-G]-*", text.replace(" ", "")):
        pitch = SCALE[note[0][0].lower()] + 12 * octave + 12 * note[0][0].isupper()
        sound += voice(wave, pitch, length=len(note[0]) * eighth, at=note.start() * eighth, volume=volume, curve=1)
    return sound


def tune(eighth, melody, bass, drums):
    sound = line(melody, "pulse", 5, eighth, 0.16) + line(bass, "triangle", 3, eighth, 0.4)
    for i in range(len(melody.replace(" ", ""))):
        hit = drums[i % len(drums)]
        if hit == "x":
            sound += voice("triangle", 45, 20, 0.12, i * eighth, 0.6)
        if hit == "s":
            sound += voice("noise", 100, 80, 0.08, i * eighth, 0.2)
    return sound


MUSIC = {
    "laboratory": lambda: tune(
        0.17,
        "a-C-E-D- C-b-a--- f-a-C-b- a-g-e--- a-C-E-D- C-D-E--- D-C-b-g- a-------"
        "....e-a- b-C-b-a- ....f-a- C-D-C-a- ....g-b- D-E-D-b- C-b-a-g- e-------" * 2,
        "a.a.a.a. e.e.e.e. f.f.f.f. c.c.c.c. a.a.a.a. a.a.a.a. g.g.g.g. a.a.a.a."
        "a.a.a.a. a.a.a.a. f.f.f.f. f.f.f.f. g.g.g.g. g.g.g.g. e.e.e.e. e.e.e.e." * 2,
        "x.s.x.ss"),
    "greenhouse": lambda: tune(
        0.2,
        "g---E--- D-b-g--- a---C--- b------- g---E--- D-E-G--- F-D-b-a- g-------"
        "b-D-b-g- a-C-a-f- g-b-g-e- d------- b-D-b-g- a-C-E--- D-b-a-b- g-------" * 2,
        "g...d... g...d... a...e... g...d... c...g... g...d... d...d... g...d..."
        "g...d... f...c... e...b... d...d... g...d... a...e... d...d... g...d..." * 2,
        "x...s...x..xs..."),
}


def save(file, sound, form):
    """Through libsndfile, which the program itself reads sounds with."""
    library = ctypes.CDLL(ctypes.util.find_library("sndfile") or "libsndfile.so.1")

    class Info(ctypes.Structure):
        _fields_ = [("frames", ctypes.c_int64)] + [(name, ctypes.c_int) for name in
                                                   ("samplerate", "channels", "format", "sections", "seekable")]

    info = Info(0, RATE, 1, form, 0, 0)
    library.sf_open.restype = ctypes.c_void_p
    writer = ctypes.c_void_p(library.sf_open(str(file).encode(), 0x20, ctypes.byref(info)))
    if not writer:
        sys.exit(f"{file} cannot be written")
    samples = [0.0] * max(int(at * RATE) + len(part) for at, part in sound)
    for at, part in sound:
        for i, value in enumerate(part, int(at * RATE)):
            samples[i] += value
    loudest = max(1, max(map(abs, samples)))
    block = 4096  # encoders choke on long ones
    for start in range(0, len(samples), block):
        part = [value / loudest * 0.95 for value in samples[start:start + block]]
        library.sf_write_float(writer, (ctypes.c_float * len(part))(*part), ctypes.c_int64(len(part)))
    library.sf_close(writer)


def main():
    wanted = sys.argv[1:]
    for folder, sounds, ending, form in (("Sounds", SOUNDS, "wav", 0x010002), ("Music", MUSIC, "ogg", 0x200060)):
        (CONTENT / folder).mkdir(exist_ok=True)
        for name, make in sounds.items():
            if not wanted or name in wanted:
                save(CONTENT / folder / f"{name}.{ending}", make(), form)


main()
