#!/usr/bin/python3
"""Measures what nobody hears while writing programs that make sounds.

    tools/art/listen.py                      every group of content/Audio.json, as loud as it plays
    tools/art/listen.py mix.wav              a run that tools/drive has recorded with `record mix.wav`
    tools/art/listen.py out.png A.wav B.ogg  draws spectrograms

Loudness is that of the loudest twentieth of a second in decibels below the loudest possible, without what small speakers
leave out. The columns of bars are octaves, from 125 Hz to 8 kHz, and show where in the spectrum a sound lies.
"""

import json
import sys
from cmath import exp as turn
from collections import Counter, defaultdict
from functools import cache
from math import cos, log2, log10, tau
from pathlib import Path

from PIL import Image, ImageDraw

from sheet import CONTENT
from synth import audible, load

OCTAVES = [125 * 2**k for k in range(7)]
WINDOW = 1024


def decibels(value):
    return 20 * log10(max(value, 1e-5))


def strength(sound):
    return (sum(value * value for value in sound) / max(1, len(sound))) ** 0.5


def loudest(sound, rate, window=0.05):
    window = min(len(sound), int(window * rate))
    return max(strength(sound[i : i + window]) for i in range(0, max(1, len(sound) - window + 1), max(1, window // 2)))


# --- Spectra


@cache
def _turns(count):
    return [turn(-1j * tau * k / count) for k in range(count // 2)]


def _fourier(values):
    count = len(values)
    if count == 1:
        return values
    even, odd = _fourier(values[::2]), _fourier(values[1::2])
    odd = [t * value for t, value in zip(_turns(count), odd)]
    return [a + b for a, b in zip(even, odd)] + [a - b for a, b in zip(even, odd)]


@cache
def _hill(count):
    return [0.5 - 0.5 * cos(tau * i / count) for i in range(count)]


def spectrum(sound, start):
    part = sound[start : start + WINDOW]
    part = part + [0.0] * (WINDOW - len(part))
    return [abs(value) for value in _fourier([a * b for a, b in zip(part, _hill(WINDOW))])[: WINDOW // 2]]


def spectra(sound, step=WINDOW // 2):
    return [spectrum(sound, start) for start in range(0, max(1, len(sound) - WINDOW // 2), step)]


def octaves(sound, rate):
    """How much of a sound lies in each octave, all of them together 1."""
    found = [0.0] * len(OCTAVES)
    for one in spectra(sound):
        for i, value in enumerate(one[1:], 1):
            octave = round(log2(i * rate / WINDOW / OCTAVES[0]))
            if 0 <= octave < len(found):
                found[octave] += value * value
    return [value / max(sum(found), 1e-12) for value in found]


def bars(shares):
    return "".join(" ▁▂▃▄▅▆▇█"[min(8, round(8 * share**0.5))] for share in shares)


# --- The groups


def attack(sound, rate):
    """Milliseconds until half of the greatest height."""
    most = max(map(abs, sound)) / 2
    return 1000 * next(i for i, value in enumerate(sound) if abs(value) >= most) / rate


def groups():
    written = json.loads((CONTENT / "Audio.json").read_text())["groups"]
    return {
        name: group | {"files": [f"Sounds/{name}-{take + 1}" for take in range(group.get("takes", 0))] or [f"Sounds/{name}"]}
        for name, group in written.items()
    }


def describe_groups():
    print(f"{'':26}{'bus':11}takes  length  attack  loud  peak  click  {'125 … 8k':9}")
    rows = []
    for name, group in groups().items():
        takes = [load(CONTENT / f"{file}.wav") for file in group["files"]]
        sound, rate = takes[0]
        volume = group.get("volume", 1)
        ending = max(max(abs(take[0]), abs(take[-1])) for take, _ in takes) * volume  # a sound must not break off
        loudness = decibels(volume * loudest(audible(sound, rate=rate), rate))
        rows.append((group["bus"], -loudness, f"{name:26}{group['bus']:11}{len(takes):5}{len(sound) / rate:8.2f}"
            f"{attack(sound, rate):8.0f}{loudness:6.0f}{decibels(volume * max(map(abs, sound))):6.0f}"
            f"{'  yes  ' if ending > 0.02 else '       '}  {bars(octaves(sound, rate))}"))  # fmt: skip
    for *_, row in sorted(rows):
        print(row)


# --- A run


def describe_run(path):
    sound, rate = load(path)
    heard, seconds = audible(sound, rate=rate), len(sound) / rate
    each = sorted(decibels(strength(heard[i : i + rate])) for i in range(0, len(heard) - rate + 1, rate))
    print(f"{seconds:.0f} s: loudness {each[0]:.0f} at its calmest, {each[len(each) // 2]:.0f} mostly, {each[-1]:.0f} at"
          f" most; peak {decibels(max(map(abs, sound))):.1f}; {sum(abs(value) > 1 for value in sound)} samples"
          f" too loud; {bars(octaves(sound[:: max(1, rate // 22050)][: 22050 * 60], 22050))}\n")  # fmt: skip

    starts = defaultdict(list)
    for line in path.with_suffix(".tsv").read_text().splitlines():
        time, name, take, *_ = line.split("\t")
        starts[name].append((float(time), take))
    print(f"{'':34}a minute  most in 1 s  same take again  stands out by")
    for name, plays in sorted(starts.items(), key=lambda entry: -len(entry[1])):
        again = sum(a[1] == b[1] for a, b in zip(plays, plays[1:])) / max(1, len(plays) - 1)
        busiest = max(Counter(int(time) for time, _ in plays).values())
        rises = sorted(_rise(heard, rate, time) for time, _ in plays)
        print(f"{name:34}{60 * len(plays) / seconds:8.1f}{busiest:13}{100 * again:15.0f} %{rises[len(rises) // 2]:13.0f} dB")


def _rise(heard, rate, time, window=0.15):
    """By how much it is louder after a moment than before."""
    start, window = int(time * rate), int(window * rate)
    return decibels(strength(heard[start : start + window])) - decibels(strength(heard[max(0, start - window) : start]))


# --- Pictures

HEIGHT = 96  # pixels, twelve an octave


def picture(path):
    """Time to the right, pitch upwards from 62 Hz, bright where it is loud."""
    sound, rate = load(path)
    step = max(WINDOW // 4, len(sound) // 900)
    columns = spectra(sound, step)
    made = Image.new("RGB", (max(60, len(columns)), HEIGHT + 12), "#17122b")
    for x, column in enumerate(columns):
        for y in range(HEIGHT):
            frequency = 62 * 2 ** (y / 12)
            at = frequency * WINDOW / rate
            if at >= len(column) - 1:
                break
            value = max(column[int(at)], column[int(at) + 1])
            light = max(0.0, min(1.0, (decibels(value / WINDOW * 4) + 75) / 65))
            made.putpixel((x, HEIGHT - 1 - y), (int(255 * light**0.8), int(235 * light**1.6), int(90 + 60 * light)))
    ImageDraw.Draw(made).text((1, HEIGHT), path.stem, "#ffffff")
    return made


def draw(out, paths):
    made, x, y = [], 0, 0
    for one in map(picture, paths):
        if x + one.width > 1000 and x:
            x, y = 0, y + one.height + 2
        made.append((one, x, y))
        x += one.width + 4
    whole = Image.new("RGB", (max(x + one.width for one, x, _ in made), y + HEIGHT + 12), "#000000")
    for one, x, y in made:
        whole.paste(one, (x, y))
    whole.save(out)


if __name__ == "__main__":
    paths = [Path(argument) for argument in sys.argv[1:]]
    if not paths:
        describe_groups()
    elif paths[0].suffix == ".png":
        draw(paths[0], paths[1:])
    else:
        describe_run(paths[0])
