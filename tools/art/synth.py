"""Sounds out of nothing. A sound is a list of samples from -1 to 1; makers return one, and `mixed` lays several over each
other at their times. Music has two of them, for the left and the right ear.

Pitches are MIDI numbers (60 is the middle C, 12 make an octave), times are seconds.
"""

import ctypes
import ctypes.util
from array import array
from functools import cache
from math import exp, sin, tau
from random import Random

RATE = 22050


def hertz(pitch):
    return 440 * 2 ** ((pitch - 69) / 12)


def _edge(x, step):
    """What rounds a jump from -1 to 1 at phase 0. Sharp ones whistle: their overtones go beyond what the rate can hold."""
    if x < step:
        x /= step
        return x * (2 - x) - 1
    if x > 1 - step:
        x = (x - 1) / step
        return x * (2 + x) + 1
    return 0.0


def _pulse(width):
    """Up for this share of its time, and as much above the middle as below."""

    def wave(x, step):
        x %= 1
        return 0.6 * ((2 if x < width else 0) - 2 * width + _edge(x, step) - _edge((x - width) % 1, step))

    return wave


# By the phase and what it grows by with each sample.
WAVES = {
    "sine": lambda x, _: sin(tau * x),
    "triangle": lambda x, _: 4 * abs(x % 1 - 0.5) - 1,
    "square": _pulse(0.5),
    "pulse": _pulse(0.22),
    "organ": lambda x, _: 0.6 * sin(tau * x) + 0.3 * sin(2 * tau * x) + 0.15 * sin(4 * tau * x),
}


def _envelope(i, count, attack, fall):
    """Swells for `attack` seconds, then fades: the larger `fall`, the sooner."""
    return min(1, i / (attack * RATE + 1)) * (1 - i / count) ** fall


def tone(pitch, length, to=None, wave="sine", volume=0.5, attack=0.004, fall=2, wobble=0.0, wobbles=6):
    """One wave, sliding to another pitch, or wobbling by so many half tones so many times a second."""
    shape, count = WAVES[wave], int(length * RATE)
    slide = ((pitch if to is None else to) - pitch) / count
    phase, made = 0.0, []
    for i in range(count):
        bend = wobble * sin(tau * wobbles * i / RATE) if wobble else 0
        step = hertz(pitch + slide * i + bend) / RATE
        phase += step
        made.append(volume * shape(phase, step) * _envelope(i, count, attack, fall))
    return made


_chance = Random(1)


def another_take(seed):
    """From now on noise is another one: the same sound made again is a little different, as it is with real things."""
    _chance.seed(seed)


def noise(length, low, high=None, volume=0.5, attack=0.002, fall=2, seed=None):
    """Wind, sand, sparks: noise below a pitch that slides from `low` to `high`."""
    chance, count = Random(_chance.random() if seed is None else seed), int(length * RATE)
    high = low if high is None else high
    once = twice = 0.0
    made = []
    for i in range(count):
        openness = 1 - exp(-tau * hertz(low + (high - low) * i / count) / RATE)
        once += openness * (chance.uniform(-1, 1) - once)
        twice += openness * (once - twice)
        made.append(volume * 2.2 * twice * _envelope(i, count, attack, fall))
    return made


@cache
def _string(pitch, length, softness, seed):
    """Noise that runs round and loses its edges. A round takes whole samples, half a one for the loss, and the rest in a
    filter that only delays: without that, high strings are out of tune by half a tone."""
    chance = Random(seed)
    round_trip = RATE / hertz(pitch) - 0.5
    period = max(2, int(round_trip - 0.1))
    rest = round_trip - period
    back = (1 - rest) / (1 + rest)
    string = [chance.uniform(-1, 1) for _ in range(period)]
    for _ in range(softness):
        string = [(a + b) / 2 for a, b in zip(string, string[1:] + string[:1])]
    middle = sum(string) / period
    string = [value - middle for value in string]
    made, before, entered, left = [], 0.0, 0.0, 0.0
    for i in range(int(length * RATE)):
        at = i % period
        value = string[at]
        made.append(value)
        softer = 0.4985 * (value + before)
        before = value
        left = back * (softer - left) + entered
        entered = softer
        string[at] = left
    return tuple(made)


def pluck(pitch, length, volume=0.5, softness=2, seed=1):
    """A string of a toy guitar; the softer, the rounder."""
    count = int(length * RATE)
    return [volume * value * _envelope(i, count, 0.002, 1) for i, value in enumerate(_string(pitch, length, softness, seed))]


def bell(pitch, length, volume=0.4):
    """Struck metal or glass: its overtones don't fit, and are gone first."""
    parts = ((1, 1, 2), (2.76, 0.5, 4), (5.4, 0.25, 7))
    return mixed(*((0, _partial(pitch, ratio, length, volume * loud, fall)) for ratio, loud, fall in parts))


def wood(pitch, length=0.16, volume=0.5):
    """A marimba's bar."""
    return mixed((0, _partial(pitch, 1, length, volume, 3)), (0, _partial(pitch, 3.9, length * 0.4, volume * 0.35, 4)))


def _partial(pitch, ratio, length, volume, fall):
    step, count = tau * hertz(pitch) * ratio / RATE, int(length * RATE)
    return [volume * sin(step * i) * _envelope(i, count, 0.002, fall) for i in range(count)]


def mixed(*parts):
    """Parts are (time, sound)."""
    made = [0.0] * max(int(at * RATE) + len(sound) for at, sound in parts)
    for at, sound in parts:
        start = int(at * RATE)
        for i, value in enumerate(sound, start):
            made[i] += value
    return made


def run(maker, pitches, step, **options):
    """The same instrument, one pitch after the other."""
    return mixed(*((i * step, maker(pitch, **options)) for i, pitch in enumerate(pitches)))


def echoed(sound, delay=0.11, strength=0.35, times=3):
    return mixed(*((k * delay, [value * strength**k for value in sound]) for k in range(times + 1)))


def louder(sound, volume):
    return [value * volume for value in sound]


def room(sound, size):
    """What a room answers, for a second or so: echoes that come back ever softer, duller and closer together. Two rooms
    whose size differs a little make a wide one. For arrays, as music is long."""
    answer = array("f", bytes(4 * len(sound)))
    for longer, back in ((1, 0.78), (1.17, 0.75), (1.31, 0.72), (1.47, 0.69)):
        answer = array("f", (a + 0.25 * b for a, b in zip(answer, _returning(sound, round(size * longer * RATE), back))))
    for part in (0.17, 0.057):
        answer = _scattered(answer, round(size * part * RATE))
    return answer


def _returning(sound, delay, back):
    made = array("f", bytes(4 * (delay + 1)))
    for start in range(0, len(sound), delay):
        older = made[-delay - 1 :]
        parts = zip(sound[start : start + delay], older, older[1:])
        made.extend([value + back * (0.35 * first + 0.65 * last) for value, first, last in parts])
    return made[delay + 1 :]


def _scattered(sound, delay, strength=0.6):
    silence = array("f", bytes(4 * delay))
    made, late = silence[:], silence + sound
    for start in range(0, len(sound), delay):
        parts = zip(sound[start : start + delay], late[start : start + delay], made[-delay:])
        made.extend([old - strength * value + strength * last for value, old, last in parts])
    return made[delay:]


def audible(sound, lowest=160, rate=RATE):
    """The sound as ears and small speakers take it: the deeper below the lowest pitch, in hertz, the softer."""
    openness, deep, made = 1 - exp(-tau * lowest / rate), 0.0, []
    for value in sound:
        deep += openness * (value - deep)
        made.append(value - deep)
    return made


def loudness(sound):
    """Of the whole of a piece, as a power whose decibels are nearly those of broadcasters (LUFS): what is deep counts less,
    and what is high more. Add up those of both ears."""
    deep = dull = power = 0.0
    for value in sound:
        deep += 0.011 * (value - deep)
        dull += 0.38 * (value - dull)
        heard = value - deep + 0.585 * (value - dull)
        power += heard * heard
    return 0.81 * power / len(sound)


def _evenness(sound, window=0.05, loud=0.2, peak=0.95):
    """What to multiply a sound by, for its loudest twentieth of a second to be as loud as in all others: so the volumes in
    Audio.json are comparable."""
    window, heard = min(int(window * RATE), len(sound)), audible(sound)
    loudest = max(sum(value * value for value in heard[i : i + window]) for i in range(0, len(sound), window // 2))
    return min(loud / (loudest / window) ** 0.5, peak / max(map(abs, sound)))


def save(path, sound):
    _write(path, 0x010002, [louder(sound, _evenness(sound))])


def save_music(path, *ears):
    """An OGG, as loud as it is. Its quality, from 0 to 1, is a matter of size: each tenth more makes it larger by a sixth."""
    _write(path, 0x200060, ears, quality=0.1)
    path.write_bytes(_numbered(path.read_bytes()))


def _write(path, kind, channels, quality=None):
    library, writer, _ = _opened(path, 0x20, _Info(0, RATE, len(channels), kind))
    if quality is not None:
        library.sf_command(writer, 0x1300, ctypes.byref(ctypes.c_double(quality)), 8)
    block = 4096  # encoders choke on long ones
    for start in range(0, len(channels[0]), block):
        part = [value for frame in zip(*(channel[start : start + block] for channel in channels)) for value in frame]
        library.sf_writef_float(writer, (ctypes.c_float * len(part))(*part), ctypes.c_int64(len(part) // len(channels)))
    library.sf_close(writer)


def load(path):
    """The sound, its channels mixed into one, and its rate."""
    library, reader, info = _opened(path, 0x10, _Info())
    values = (ctypes.c_float * (info.frames * info.channels))()
    library.sf_readf_float(reader, values, ctypes.c_int64(info.frames))
    library.sf_close(reader)
    if info.channels == 1:
        return list(values), info.samplerate
    return [(left + right) / 2 for left, right in zip(values[::2], values[1::2])], info.samplerate


class _Info(ctypes.Structure):
    _fields_ = [("frames", ctypes.c_int64)]
    _fields_ += [(name, ctypes.c_int) for name in ("samplerate", "channels", "format", "sections", "seekable")]


def _opened(path, mode, info):
    """Through the library that the program itself reads sounds with."""
    library = ctypes.CDLL(ctypes.util.find_library("sndfile") or "libsndfile.so.1")
    library.sf_open.restype = ctypes.c_void_p
    handle = ctypes.c_void_p(library.sf_open(str(path).encode(), mode, ctypes.byref(info)))
    if not handle:
        raise OSError(f"{path} cannot be opened")
    return library, handle, info


def _numbered(ogg):
    """The library gives each file a number at random, on every page of it. With 1 for all of them, the same sound makes
    the same file."""
    pages, at = bytearray(ogg), 0
    while at < len(pages):
        segments = pages[at + 26]
        end = at + 27 + segments + sum(pages[at + 27 : at + 27 + segments])
        pages[at + 14 : at + 18] = (1).to_bytes(4, "little")
        pages[at + 22 : at + 26] = bytes(4)
        pages[at + 22 : at + 26] = _checksum(pages[at:end]).to_bytes(4, "little")
        at = end
    return bytes(pages)


@cache
def _remainder(byte):
    byte <<= 24
    for _ in range(8):
        byte = byte << 1 ^ (0x104C11DB7 if byte >> 31 else 0)
    return byte


def _checksum(page):
    rest = 0
    for byte in page:
        rest = (rest << 8 & 0xFFFFFFFF) ^ _remainder(rest >> 24 ^ byte)
    return rest
