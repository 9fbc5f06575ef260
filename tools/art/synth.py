"""Sounds out of nothing. A sound is a list of samples from -1 to 1; makers return one, and `mixed` lays several over each
other at their times.

Pitches are MIDI numbers (60 is the middle C, 12 make an octave), times are seconds.
"""

import ctypes
import ctypes.util
from functools import cache
from math import exp, sin, tau
from random import Random

RATE = 22050


def hertz(pitch):
    return 440 * 2 ** ((pitch - 69) / 12)


WAVES = {
    "sine": lambda x: sin(tau * x),
    "triangle": lambda x: 4 * abs(x % 1 - 0.5) - 1,
    "square": lambda x: 0.6 if x % 1 < 0.5 else -0.6,
    "pulse": lambda x: 0.94 if x % 1 < 0.22 else -0.26,  # as much above the middle as below
    "organ": lambda x: 0.6 * sin(tau * x) + 0.3 * sin(2 * tau * x) + 0.15 * sin(4 * tau * x),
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
        phase += hertz(pitch + slide * i + bend) / RATE
        made.append(volume * shape(phase) * _envelope(i, count, attack, fall))
    return made


def noise(length, low, high=None, volume=0.5, attack=0.002, fall=2, seed=1):
    """Wind, sand, sparks: noise below a pitch that slides from `low` to `high`."""
    chance, count = Random(seed), int(length * RATE)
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
    chance = Random(seed)
    period = max(2, round(RATE / hertz(pitch)))
    string = [chance.uniform(-1, 1) for _ in range(period)]
    for _ in range(softness):
        string = [(a + b) / 2 for a, b in zip(string, string[1:] + string[:1])]
    middle = sum(string) / period
    string = [value - middle for value in string]
    made = []
    for i in range(int(length * RATE)):
        at = i % period
        made.append(string[at])
        string[at] = 0.4985 * (string[at] + string[(at + 1) % period])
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


def audible(sound, lowest=160, rate=RATE):
    """The sound as ears and small speakers take it: the deeper below the lowest pitch, in hertz, the softer."""
    openness, deep, made = 1 - exp(-tau * lowest / rate), 0.0, []
    for value in sound:
        deep += openness * (value - deep)
        made.append(value - deep)
    return made


def _evenness(sound, window, loudness, peak=0.95):
    """What to multiply a sound by, for its loudest stretch of so many seconds to be as loud as in all others: so the
    volumes in Audio.json are comparable."""
    window, heard = min(int(window * RATE), len(sound)), audible(sound)
    loudest = max(sum(value * value for value in heard[i : i + window]) for i in range(0, len(sound), window // 2))
    return min(loudness / (loudest / window) ** 0.5, peak / max(map(abs, sound)))


def save(path, sound, scale=None):
    """WAV or OGG by the file's ending; an OGG is music. Returns the scale, for others that must keep their proportion to
    this one."""
    if scale is None:
        scale = _evenness(sound, 8, 0.06) if path.suffix == ".ogg" else _evenness(sound, 0.05, 0.2)
    sound = louder(sound, scale)
    library, writer, _ = _opened(path, 0x20, _Info(0, RATE, 1, {".wav": 0x010002, ".ogg": 0x200060}[path.suffix]))
    block = 4096  # encoders choke on long ones
    for start in range(0, len(sound), block):
        part = sound[start : start + block]
        library.sf_write_float(writer, (ctypes.c_float * len(part))(*part), ctypes.c_int64(len(part)))
    library.sf_close(writer)
    if path.suffix == ".ogg":
        path.write_bytes(_numbered(path.read_bytes()))
    return scale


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
