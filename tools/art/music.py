"""The music in content/Music. content/Audio.json says what plays when.

A piece has sections of some bars, A to C, and a form that tells their order. Chords are names of their notes; the melody
has a letter for each eighth: a to g are notes, capitals an octave higher, "-" holds the last one and "." is silent;
# and _ before a note raise and lower it by half a tone.

Who plays in which section of the form is written under it, with an x. So parts come and go: a piece begins with few and
ends with many, and no section sounds like the one before. Music for fights has a second layer, which joins in when the
room is full.
"""

import re
from array import array
from copy import copy
from functools import cache
from math import log10

from sheet import CONTENT
from synth import RATE, bell, loudness, louder, mixed, noise, pluck, room, save_music, tone, wood

SCALE = {"c": 0, "d": 2, "e": 4, "f": 5, "g": 7, "a": 9, "b": 11}
NOTE = re.compile("([#_]?)([a-gA-G])(-*)|[.]")
RINGING = 2.5  # seconds after the last bar
GROWTH = 3  # decibels from the first section to the last

# Decibels below the loudest possible, of a whole piece. In the menu nothing else is heard, and there people set the volume
# for fights that are full of other sounds.
MENU, FINALE, DUEL, FIGHT, CALM = -22.4, -23.0, -23.4, -24.9, -25.4


def melody(text):
    """(eighth at which it begins, pitch above the lowest c, eighths that it lasts) of each note."""
    at, found = 0, []
    for note in NOTE.finditer(text.replace(" ", "").replace("|", "")):
        letter = note[2]
        if letter:
            pitch = SCALE[letter.lower()] + 12 * letter.isupper() + {"": 0, "#": 1, "_": -1}[note[1]]
            found.append((at, pitch, 1 + len(note[3])))
        at += 1 + len(note[3] or "")
    return found, at


def voiced(chord):
    """The chord's notes, upwards from its root."""
    pitches = []
    for name in chord.split("+"):
        pitch = SCALE[name[-1]] + {"#": 1, "_": -1}.get(name[0], 0)
        pitches.append(pitch + 12 if pitches and pitch < pitches[0] else pitch)
    return pitches


def led(chords):
    """The same chords, each turned so that nobody who sings them has far to go, nor drifts away from the first."""
    made = [chords[0]]
    for chord in chords[1:]:
        turns = []
        for turn in range(len(chord)):
            for octave in (-12, 0):
                turns.append(sorted(pitch + octave + 12 * (i < turn) for i, pitch in enumerate(chord)))

        def way(turn):
            return sum(abs(a - b) for a, b in zip(turn, made[-1])) + abs(sum(turn) / len(turn) - 7) / 2

        made.append(min(turns, key=way))
    return made


def add(track, at, sound, volume=1.0):
    start = int(at * RATE)
    end = start + len(sound)
    track[start:end] = array("f", [heard + volume * value for heard, value in zip(track[start:end], sound)])


class Piece:
    """`beat` is the length of an eighth in seconds, `bar` how many make one; `sections` are pairs of chords and a
    melody, by their letter in the form. One that `loops` is played again and again without a pause."""

    def __init__(self, beat, bar, octave, form, loud=FIGHT, loops=False, **sections):
        self.beat, self.bar, self.octave, self.loud, self.loops = beat, bar, octave, loud, loops
        self.roots, self.places, self.notes = [], [], []
        for place, letter in enumerate(form):
            chords, tune = sections[letter]
            chords, (notes, eighths) = [voiced(chord) for chord in chords.split()], melody(tune)
            assert eighths == len(chords) * bar, f"{letter}: {eighths} eighths do not fill {len(chords)} bars"
            self.notes += [(at + len(self.roots) * bar, pitch, length) for at, pitch, length in notes]
            self.roots += chords
            self.places += [place] * len(chords)
        self.chords = led(self.roots)
        self.length = len(self.roots) * bar * beat
        self.clear()

    def clear(self):
        """Players sit left, right and in the middle of a room. Bass and drums are heard without it."""
        self.left, self.middle, self.right, self.dry = (
            array("f", bytes(4 * int((self.length + RINGING) * RATE))) for _ in range(4)
        )

    def layer(self):
        """The same piece for others, who are recorded by themselves."""
        other = copy(self)
        other.clear()
        return other

    def played(self, when):
        """The bars of these sections."""
        return [bar for bar, place in enumerate(self.places) if when[place] == "x"]

    def seats(self, instrument):
        """Where it sits, and where its echo comes from."""
        if instrument in (whistle, glass):
            return self.middle, self.left, self.right
        one, other = (self.left, self.right) if instrument in (strings, marimba, toy_piano) else (self.right, self.left)
        return one, other, one

    def lead(self, instrument, volume, when, echo=0.0, higher=0):
        seats, bars = self.seats(instrument), set(self.played(when))
        for at, pitch, length in self.notes:
            if at // self.bar not in bars:
                continue
            sound = instrument(12 * (self.octave + higher) + pitch, length * self.beat)
            accent = self.accent(at)
            for k, seat in enumerate(seats if echo else seats[:1]):
                add(seat, (at + 1.5 * k) * self.beat, sound, volume * accent * (1, echo, 0.5 * echo)[k])

    def accent(self, at):
        """A bar has one strong beat and some others."""
        at %= self.bar
        return 1 if at == 0 else 0.85 if at % (4 if self.bar == 8 else 3) == 0 else 0.7

    def second(self, instrument, volume, when, higher=0):
        """Sings along below the melody, on the next note of the chord that leaves room between them."""
        seat, bars = self.seats(instrument)[1], set(self.played(when))
        for at, pitch, length in self.notes:
            bar = at // self.bar
            if bar in bars and length > 1:
                below = max(note - 12 * k for note in self.roots[bar] for k in range(-1, 3) if note - 12 * k <= pitch - 3)
                sound = instrument(12 * (self.octave + higher) + below, length * self.beat)
                add(seat, at * self.beat, sound, volume * self.accent(at))

    def answer(self, instrument, volume, when, higher=1):
        """Three quick notes where the melody holds its breath at the end of a bar."""
        seat, begins = self.seats(instrument)[1], {at for at, *_ in self.notes}
        for bar in self.played(when):
            end = (bar + 1) * self.bar
            if begins.isdisjoint(range(end - 3, end)):
                for k, note in enumerate(self.chords[bar][-3:], -3):
                    sound = instrument(12 * (self.octave + higher) + note, self.beat)
                    add(seat, (end + k) * self.beat, sound, volume * (1.1 + k / 10))

    def bass(self, pattern, volume, when):
        """Digits are notes of the chord, 1 the root; 8 is its octave."""
        for bar in self.played(when):
            chord = self.roots[bar]
            for i, step in enumerate(pattern):
                if step != ".":
                    pitch = 36 + (chord[0] if step == "8" else chord[int(step) - 1])
                    pitch -= 12 * (pitch > 43) + 12 * (pitch > 55) - 12 * (step == "8")
                    add(self.dry, (bar * self.bar + i) * self.beat, low_string(pitch, self.beat * 1.9), volume)

    def arpeggio(self, pattern, octave, instrument, volume, when):
        seat = self.seats(instrument)[1]
        for bar in self.played(when):
            chord = self.chords[bar]
            for i, step in enumerate(pattern):
                if step != ".":
                    higher, note = divmod(int(step) - 1, len(chord))
                    pitch = 12 * (octave + higher) + chord[note]
                    add(seat, (bar * self.bar + i) * self.beat, instrument(pitch, self.beat * 3), volume)

    def pad(self, octave, volume, when):
        for bar in self.played(when):
            for note, seat in zip(self.chords[bar], (self.left, self.middle, self.right, self.middle)):
                add(seat, bar * self.bar * self.beat, organ(12 * octave + note, self.bar * self.beat * 1.15), volume)

    def drums(self, kick, snare, hat, when):
        """One letter an eighth, x where it is struck, o softly; patterns may be longer than a bar."""
        for pattern, sound, volume in ((kick, KICK, 0.3), (snare, SNARE, 0.2), (hat, HAT, 0.1)):
            for bar in self.played(when):
                for i in range(bar * self.bar, (bar + 1) * self.bar):
                    struck = pattern[i % len(pattern)]
                    if struck != ".":
                        add(self.dry, i * self.beat, sound, volume * (1 if struck == "x" else 0.5))

    def heard(self):
        """What reaches both ears."""
        played, ears = array("f", map(sum, zip(self.left, self.middle, self.right))), []
        for near, far, size in ((self.left, self.right, 0.031), (self.right, self.left, 0.0337)):
            parts = zip(self.dry, self.middle, near, far, room(played, size))
            ears.append(array("f", (d + m + 1.2 * n + 0.4 * f + 0.3 * a for d, m, n, f, a in parts)))
        faders = self.faders(ears)
        return [self.ended(self.faded(ear, faders)) for ear in ears]

    def faders(self, ears):
        """A volume for each section: thin ones come forward, and all grow towards the end."""
        count = self.places[-1] + 1
        length = int(self.length * RATE / count)
        levels = [10 * log10(sum(loudness(ear[i * length : (i + 1) * length]) for ear in ears)) for i in range(count)]
        wanted = [sum(levels) / count + GROWTH * (i / (count - 1) - 0.5) for i in range(count)]
        return [10 ** (0.7 * (want - level) / 20) for want, level in zip(wanted, levels)]

    def faded(self, sound, faders):
        """Each fader takes a quarter of a second to arrive."""
        length, moving, made = int(self.length * RATE / len(faders)), RATE // 4, array("f")
        for i, (before, volume) in enumerate(zip([faders[0], *faders], faders)):
            part = sound[i * length : (i + 1) * length if i + 1 < len(faders) else None]
            made.extend([value * (before + (volume - before) * k / moving) for k, value in enumerate(part[:moving])])
            made.extend(louder(part[moving:], volume))
        return made

    def ended(self, sound):
        """What still rings after the last bar is heard in the first one, or soon over."""
        end = round(self.length * RATE)
        body, rest = sound[:end], sound[end:]
        if self.loops:
            add(body, 0, rest)
            return body
        count = int(0.8 * RATE)
        return body + array("f", (value * (1 - i / count) for i, value in enumerate(rest[:count])))


KICK = mixed((0, tone(46, 0.16, to=24, volume=0.9)), (0, noise(0.035, 108, 84, 0.5, seed=1)))  # small speakers hear the click
SNARE = mixed((0, noise(0.11, 112, 95, 0.6, seed=1)), (0, tone(58, 0.07, to=48, volume=0.4)))
HAT = noise(0.035, 132, volume=0.5, seed=1)


@cache
def low_string(pitch, length):
    """With a soft octave, for speakers that leave out the rest."""
    return mixed(
        (0, tone(pitch, length, wave="triangle", fall=1.3)),
        (0, tone(pitch + 12, length, wave="pulse", volume=0.24, attack=0.01, fall=1.6)),
    )


@cache
def organ(pitch, length):
    return tone(pitch, length, wave="organ", attack=0.25 * length, fall=0.6, wobble=0.06, wobbles=4)


@cache
def music_box(pitch, length):
    return bell(pitch, min(1.2, 0.5 + length), 0.35)


@cache
def marimba(pitch, length):
    return wood(pitch, 0.35, 0.6)


@cache
def toy_piano(pitch, length):
    """Hammers on little rods."""
    return mixed((0, bell(pitch, 0.5, 0.22)), (0, wood(pitch, 0.3, 0.35)))


@cache
def strings(pitch, length):
    return pluck(pitch, 0.9, 0.7, softness=3)


@cache
def reed(pitch, length):
    return tone(pitch, length * 1.1, wave="pulse", volume=0.3, attack=0.03, fall=0.7, wobble=0.12, wobbles=5.5)


@cache
def squeezebox(pitch, length):
    """Two reeds that nobody has tuned to each other."""
    voices = (tone(pitch + off, length * 1.05, wave="square", volume=0.17, attack=0.04, fall=0.5) for off in (-0.07, 0.08))
    return mixed(*((0, voice) for voice in voices))


@cache
def whistle(pitch, length):
    return tone(pitch, length * 1.15, volume=0.4, attack=0.05, fall=0.5, wobble=0.18, wobbles=5)


@cache
def glass(pitch, length):
    """A wet finger on a rim."""
    rim = {"attack": 0.12, "fall": 0.5, "wobble": 0.08, "wobbles": 3.5}
    return mixed((0, tone(pitch, length * 1.3, volume=0.4, **rim)), (0, tone(pitch + 12, length * 1.2, volume=0.1, **rim)))


@cache
def wings(pitch, length):
    return tone(pitch, length, wave="pulse", volume=0.24, attack=0.03, fall=0.6, wobble=0.35, wobbles=27)


# Fights


def laboratory():
    """A music box that won't stop, over a sneaking bass."""
    piece = Piece(
        0.19, 8, 6, "ABACBA",
        A=("a+c+e a+c+e f+a+c g+b+d a+c+e a+c+e d+f+a e+#g+b",
           "a-Ce..C- | b-a-e--- | f-aC..D- | C-b-g--- | a-Ce..E- | D-C-a--- | f-a-D-C- | b-#g-e---"),
        B=("f+a+c g+b+d c+e+g a+c+e d+f+a f+a+c e+#g+b e+#g+b",
           "C-C-D-C- | b---g--- | E-E-D-E- | C---a--- | F-E-D-C- | a-C-F--- | E-D-b-#g- | b---e..."),
        C=("c+e+g g+b+d a+c+e e+g+b f+a+c c+e+g f+a+c e+#g+b",
           "E---D-C- | D---b--- | C---b-a- | b-----.. | a---C-F- | E---C--- | D-C-a-C- | b---#g---"),
    )  # fmt: skip
    #                                           ABACBA
    piece.lead(music_box, 0.5,                 "xxx..x", echo=0.35)
    piece.lead(strings, 0.6,                   "...xx.", echo=0.3, higher=-1)
    piece.lead(whistle, 0.25,                  ".....x", echo=0.3)
    piece.second(strings, 0.45,                "..x..x", higher=-1)
    piece.answer(toy_piano, 0.3,               "....xx", higher=-1)
    piece.bass("1..1.3.2", 0.5,                ".xx.xx")
    piece.bass("1.......", 0.5,                "x..x..")
    piece.arpeggio("..2.4.2.", 4, strings, .36, ".x..xx")
    piece.arpeggio("4.3.2.3.", 5, music_box, .2, "...xx.")
    piece.pad(4, 0.12,                         "xxxxxx")
    piece.drums("x.......", "........", "..o...o.", ".xx.xx")
    piece.drums("....x...", "....o..o", "........", ".x..xx")
    crowd = piece.layer()
    crowd.drums("..x...x.", "....x...", "x.x.x.xo", "xxxxxx")
    crowd.arpeggio("1.1.1.1.", 4, strings, 0.4, "xxxxxx")
    crowd.lead(marimba, 0.3,                   ".xx.xx")
    return piece, crowd


def greenhouse():
    """Something between a waltz and a lullaby for plants."""
    piece = Piece(
        0.2, 6, 5, "ABACBACB",
        A=("g+b+d e+g+b c+e+g d+#f+a g+b+d b+d+#f c+e+g d+#f+a",
           "b--D-- | b--g-- | e-g-C- | b--a-- | b--D-- | #F--D-- | E-D-C- | a-----"),
        B=("e+g+b b+d+#f c+e+g g+b+d a+c+e d+#f+a g+b+d g+b+d",
           "g-b-E- | D--b-- | C-b-a- | b--g-- | a-b-C- | b--a-- | g----- | g-...."),
        C=("e+g+b e+g+b a+c+e a+c+e d+#f+a d+#f+a g+b+d d+#f+a",
           "E--g-b | E----- | C--a-E | C----- | D--#F-a | D-C-b- | g--b-- | a-----"),
    )  # fmt: skip
    #                                        ABACBACB
    piece.lead(marimba, 0.55,               "xxx.xx.x", echo=0.3)
    piece.lead(music_box, 0.45,             "...x.xx.", echo=0.3, higher=1)
    piece.lead(whistle, 0.22,               ".......x", higher=1)
    piece.second(strings, 0.4,              "..x.x.xx")
    piece.answer(music_box, 0.25,           ".x.xx.xx")
    piece.bass("1.....", 0.5,               "xxxxx...")
    piece.bass("1...3.", 0.5,               ".....xxx")
    piece.arpeggio("..2.3.", 4, strings, .4, ".xx.xx.x")
    piece.arpeggio("123432", 4, strings, .3, "...x..x.")
    piece.pad(4, 0.12,                      "xxxxxxxx")
    piece.drums("x.....", "......", "..o.o.", "..x.xx.x")
    piece.drums("......", "....o.", "....o.", "....xxxx")
    crowd = piece.layer()
    crowd.drums("x..x..", "....x.", "x.xxxo", "xxxxxxxx")
    crowd.arpeggio("1.2.3.", 5, marimba, .4, "xxxxxxxx")
    crowd.bass("..1.3.", 0.2,               "xxxxxxxx")
    return piece, crowd


def cellar():
    """Marches downstairs and does not look back."""
    piece = Piece(
        0.165, 8, 5, "AABACBA",
        A=("d+f+a d+f+a _b+d+f a+#c+e d+f+a g+_b+d a+#c+e d+f+a",
           "d-d-f-a- | a---g-f- | f-f-_b-D- | #C---a--- | d-d-f-a- | _b---a-g- | a-g-e-#c- | d-------"),
        B=("g+_b+d d+f+a g+_b+d d+f+a _b+d+f c+e+g a+#c+e a+#c+e",
           "g-_b-D--- | D-C-a--- | g-_b-D-E- | F---D--- | D-_b-f-_b- | C-g-e-g- | #c-e-a-#C- | E---a..."),
        C=("_b+d+f f+a+c g+_b+d d+f+a _b+d+f f+a+c g+_b+d a+#c+e",
           "D---_b--- | C---a--- | _b-a-g-_b- | a------- | D-D-F-D- | C-a-f-a- | g-_b-D-g- | #C---E---"),
    )  # fmt: skip
    #                                           AABACBA
    piece.lead(reed, 0.75,                     "xxx.xxx", echo=0.25)
    piece.lead(strings, 0.7,                   "...x..x", echo=0.35)
    piece.lead(music_box, 0.3,                 "..x.x.x", higher=1)
    piece.second(strings, 0.5,                 "....xxx")
    piece.answer(marimba, 0.35,                ".x.x.xx", higher=0)
    piece.bass("1.1.8.1.", 0.4,                ".xxxxxx")
    piece.bass("1...3...", 0.4,                "x......")
    piece.arpeggio("1.3.2.3.", 5, strings, .36, "..x.x.x")
    piece.pad(4, 0.12,                         "xxxxxxx")
    piece.drums("x.....x.", "........", "x.o.x.o.", ".xxxxxx")
    piece.drums("........", "....o...", "........", "..x.x.x")
    crowd = piece.layer()
    crowd.drums("x...x.x.", "..x...x.", "xoxoxoxo", "xxxxxxx")
    crowd.arpeggio("1.....3.", 4, reed, 0.35,  "xxxxxxx")
    return piece, crowd


def bathroom():
    """Drops that have learnt to count."""
    piece = Piece(
        0.17, 8, 6, "AABCABA",
        A=("f+a+c f+a+c d+f+a d+f+a _b+d+f _b+d+f c+e+g c+e+g",
           "f.a.C.a. | F.C.a... | d.f.a.f. | D.a.f... | _b.D.F.D. | D._b.f... | c.e.g.e. | C.g.e..."),
        B=("_b+d+f c+e+g a+c+e d+f+a g+_b+d c+e+g f+a+c c+e+g",
           "D-C-_b-D- | E---C--- | C-E-C-a- | D---a--- | _b-D-_b-g- | E-C-g-e- | f-a-C-F- | E---C---"),
        C=("d+f+a a+c+e _b+d+f f+a+c g+_b+d d+f+a _b+d+f c+e+g",
           "a------- | C---E--- | D---_b--- | a-----f- | g---_b--- | a---D--- | F---D--- | E---C---"),
    )  # fmt: skip
    #                                           AABCABA
    piece.lead(marimba, 0.6,                   "xxx.xxx", echo=0.4)
    piece.lead(whistle, 0.22,                  "...xx.x", echo=0.3, higher=-1)
    piece.lead(music_box, 0.3,                 "....xxx", echo=0.3)
    piece.second(strings, 0.4,                 "..x..xx", higher=-1)
    piece.answer(toy_piano, 0.25,              ".x..x.x", higher=-1)
    piece.bass("1...3...", 0.5,                "x..x...")
    piece.bass("1..1..2.", 0.5,                ".xx.xxx")
    piece.arpeggio("..3..2..", 5, marimba, .3, ".xx.xx.")
    piece.arpeggio("1.2.3.4.", 5, strings, .25, "...x.xx")
    piece.pad(4, 0.1,                          "x..xxxx")
    piece.drums("x.....o.", "........", "..x...x.", ".xx.xxx")
    piece.drums("........", "....o..o", "........", "....xxx")
    crowd = piece.layer()
    crowd.drums("x..x..x.", "....x..o", "xxoxxxox", "xxxxxxx")
    crowd.bass("..8...8.", 0.18,               "xxxxxxx")
    crowd.arpeggio("1.3.2.3.", 5, marimba, .35, "xxxxxxx")
    return piece, crowd


def library():
    """Somebody turns pages that nobody has written."""
    piece = Piece(
        0.19, 6, 5, "ABACBACA",
        A=("e+g+b e+g+b c+e+g b+#d+#f e+g+b a+c+e b+#d+#f b+#d+#f",
           "e--g-b | E----b | C--b-g | #F----- | E--b-g | a--C-E | #D--b-#f | b-----"),
        B=("g+b+d d+#f+a c+e+g g+b+d a+c+e e+g+b #f+a+c b+#d+#f",
           "D--b-D | a--#f-a | g--e-C | b----- | C--a-E | b--g-E | C--a-#f | #D-----"),
        C=("c+e+g d+#f+a b+d+#f e+g+b c+e+g a+c+e b+#d+#f b+#d+#f",
           "g----- | a----- | b----- | g--e-- | E----- | C----- | b--#d-- | #f-----"),
    )  # fmt: skip
    #                                        ABACBACA
    piece.lead(strings, 0.65,               "x.xxxx.x", echo=0.35)
    piece.lead(reed, 0.4,                   ".x..xxxx", echo=0.25)
    piece.lead(music_box, 0.3,              "..x..x.x", echo=0.4, higher=1)
    piece.second(strings, 0.4,              ".x....xx")
    piece.answer(music_box, 0.22,           "..x.xxxx")
    piece.bass("1...3.", 0.5,               ".xxxxxxx")
    piece.bass("1.....", 0.5,               "x.......")
    piece.arpeggio("..3.2.", 4, strings, .36, ".xx.xx.x")
    piece.arpeggio("4321..", 5, music_box, .2, "...x..x.")
    piece.pad(4, 0.12,                      "xxxxxxxx")
    piece.drums("x.....", "......", "....o.", "..x.xxxx")
    piece.drums("......", "...o..", "..o...", "....xxxx")
    crowd = piece.layer()
    crowd.drums("x...x.", "..x..o", "x.xxox", "xxxxxxxx")
    crowd.arpeggio("121312", 5, strings, .3, "xxxxxxxx")
    return piece, crowd


def playroom():
    """A tin train, round and round the carpet."""
    piece = Piece(
        0.17, 8, 5, "ABCABCA",
        A=("_b+d+f _b+d+f g+_b+d g+_b+d _e+g+_b _e+g+_b f+a+c f+a+c",
           "f-_b-D-_b- | f-f-D--- | g-_b-D-_b- | g-g-D--- | _e-g-_b-g- | _E-D-_b-g- | a-C-F-C- | a-f-...."),
        B=("g+_b+d c+_e+g f+a+c _b+d+f _e+g+_b c+_e+g f+a+c f+a+c",
           "D--C_b-g- | _E--DC--- | C--_ba-f- | D------- | _E-_E-G-_E- | C-C-_E-C- | a-_b-C-_E- | C---F---"),
        C=("_e+g+_b _b+d+f c+_e+g g+_b+d _e+g+_b _b+d+f f+a+c f+a+c",
           "G---_E--- | F---D--- | _E---C--- | D---_b--- | G-F-_E-G- | F-D-_b--- | a---C--- | F---...."),
    )  # fmt: skip
    #                                           ABCABCA
    piece.lead(toy_piano, 0.7,                 "xx.x.xx", echo=0.25)
    piece.lead(whistle, 0.25,                  "..x.xxx", echo=0.25)
    piece.lead(squeezebox, 0.5,                ".x.xx.x")
    piece.second(marimba, 0.45,                "...xxxx")
    piece.answer(music_box, 0.25,              ".x.xx.x")
    piece.bass("1.3.1.3.", 0.42,               "xx.xxxx")
    piece.bass("1.......", 0.5,                "..x....")
    piece.arpeggio("..2...3.", 5, strings, .36, ".x.xxxx")
    piece.arpeggio("1.2.3.4.", 5, strings, .25, "..x..x.")
    piece.pad(4, 0.1,                          "xxxxxxx")
    piece.drums("x.......", "........", "o.ooo.oo", "xx.xxxx")
    piece.drums("....x...", "....o.oo", "........", "...xxxx")
    crowd = piece.layer()
    crowd.drums("x...x...", "..x...xo", "xoxxxoxx", "xxxxxxx")
    crowd.arpeggio("1.3.1.3.", 5, toy_piano, .35, "xxxxxxx")
    return piece, crowd


def garden():
    """A jig for crickets, who are taller than you."""
    piece = Piece(
        0.165, 6, 5, "ABACBCACA",
        A=("a+#c+e a+#c+e g+b+d a+#c+e d+#f+a a+#c+e g+b+d a+#c+e",
           "a-b#C-E | #F-E#C-a | b-ab-D | #C--a-- | #F-ED-#F | E-#CE-- | D-bg-b | a-----"),
        B=("d+#f+a a+#c+e b+d+#f #f+a+#c d+#f+a a+#c+e g+b+d e+g+b",
           "A--#F-D | E--#C-a | D--b-D | #C--a-- | A-G#F-D | E-#Ca-#C | D-Eb-g | E--b--"),
        C=("#f+a+#c #f+a+#c g+b+d g+b+d a+#c+e a+#c+e e+g+b e+g+b",
           "#C----- | a--#F-- | D----- | b--G-- | E----- | #C--A-- | G--E-- | b-----"),
    )  # fmt: skip
    #                                        ABACBCACA
    piece.lead(whistle, 0.32,               "x.x.x.x.x", echo=0.2)
    piece.lead(strings, 0.7,                ".xxx.xxxx", echo=0.3)
    piece.lead(squeezebox, 0.45,            "....xxxxx")
    piece.second(marimba, 0.4,              "..x.x.xxx")
    piece.answer(toy_piano, 0.3,            ".x.xx..xx", higher=0)
    piece.bass("1..3..", 0.5,               ".xx.x.x.x")
    piece.bass("1.....", 0.5,               "x..x.x.x.")
    piece.arpeggio("1.21.3", 4, strings, .3, "..x.x.x.x")
    piece.arpeggio("..3..2", 5, marimba, .3, "xx.x.x.xx")
    piece.pad(4, 0.1,                       "xxxxxxxxx")
    piece.drums("x.....", "......", "o.oo.o", ".xx.x.x.x")
    piece.drums("...x..", "...o.o", "......", "....x.xxx")
    crowd = piece.layer()
    crowd.drums("x..x..", "..x..x", "x.xx.x", "xxxxxxxxx")
    crowd.arpeggio("1.32.3", 5, strings, .35, "xxxxxxxxx")
    return piece, crowd


def theatre():
    """The puppets dance a tango, each with a knife behind the back."""
    piece = Piece(
        0.18, 8, 5, "ABCABCA",
        A=("f+_a+c f+_a+c _b+_d+f _b+_d+f c+e+g c+e+g f+_a+c c+e+g",
           "C--_a-f-C | C---_a--- | _D--_b-f-_D | _D---_b--- | E--C-g-E | G-F-E-_D- | C-_a-f-_a- | g---C---"),
        B=("_d+f+_a _d+f+_a _a+c+_e _a+c+_e _b+_d+f f+_a+c g+_b+_d c+e+g",
           "F-F-_A-F- | _D------- | _E-_E-_A-_E- | C------- | _D-C-_b-_D- | C-_b-_a-C- | _b-_a-g-_b- | C---E---"),
        C=("f+_a+c _d+f+_a _b+_d+f c+e+g f+_a+c _d+f+_a c+e+g c+e+g",
           "F------- | _A---F--- | _D---F--- | E---C--- | F-G-_A-G- | F-_E-_D-F- | E-G-E-C- | g---...."),
    )  # fmt: skip
    #                                           ABCABCA
    piece.lead(squeezebox, 0.65,               "x..xx.x", echo=0.2)
    piece.lead(strings, 0.75,                  ".xxx.xx", echo=0.3)
    piece.lead(whistle, 0.25,                  "...x.xx", echo=0.25)
    piece.second(strings, 0.5,                 "....xxx")
    piece.answer(marimba, 0.4,                 ".x.xx.x", higher=0)
    piece.bass("1..1.3.8", 0.5,                "xx.xx.x")
    piece.bass("1...3...", 0.5,                "..x..x.")
    piece.arpeggio("..23..32", 5, strings, .36, ".x.xxxx")
    piece.arpeggio("3.2.1.2.", 5, music_box, .2, "..x..xx")
    piece.pad(4, 0.13,                         "xxxxxxx")
    piece.drums("x..x....", "......o.", "x...x...", "xx.xx.x")
    piece.drums("....x...", "...o..oo", "..o...o.", "...xxxx")
    crowd = piece.layer()
    crowd.drums("x..xx...", "...x..x.", "x.xxx.xo", "xxxxxxx")
    crowd.arpeggio("1..2..3.", 5, squeezebox, .3, "xxxxxxx")
    return piece, crowd


def hall():
    """Knights whose armour has forgotten which side it was on."""
    piece = Piece(
        0.175, 8, 5, "ABCABCA",
        A=("a+c+e a+c+e g+b+d a+c+e c+e+g g+b+d d+#f+a a+c+e",
           "a---E--- | C-b-a-C- | b---D--- | C-b-a--- | E-E-G-E- | D-D-b-g- | a-#F-D-#F- | E-------"),
        B=("f+a+c g+b+d a+c+e a+c+e f+a+c g+b+d e+g+b e+g+b",
           "F--EF-A- | D--CD-G- | E---C--- | a-C-E-A- | F--EF-C- | D--CD-b- | g-b-E-b- | G---E---"),
        C=("d+#f+a a+c+e d+#f+a a+c+e g+b+d a+c+e g+b+d e+g+b",
           "#F------- | E------- | D---#F--- | E---C--- | b-D-G-D- | C-E-A-E- | D---b--- | g---b---"),
    )  # fmt: skip
    #                                           ABCABCA
    piece.lead(reed, 0.7,                      "x..xxxx", echo=0.3)
    piece.lead(organ, 0.4,                     ".xx.xxx")
    piece.lead(strings, 0.7,                   "..xx..x", echo=0.35)
    piece.second(reed, 0.4,                    "...x.xx")
    piece.answer(strings, 0.4,                 ".xx.x.x", higher=0)
    piece.bass("1.....1.", 0.5,                "x.x..x.")
    piece.bass("1.1181.1", 0.42,               ".x.xx.x")
    piece.arpeggio("1.3.1.3.", 4, strings, .36, ".x.xxxx")
    piece.pad(3, 0.11,                         "xxxxxxx")
    piece.pad(4, 0.11,                         "..x.xxx")
    piece.drums("x.....x.", "........", "........", "x.x..x.")
    piece.drums("x..x..x.", "..o...o.", "x.x.x.x.", ".x.xx.x")
    piece.drums("........", "......xo", "........", "...xxxx")
    crowd = piece.layer()
    crowd.drums("x.xx..x.", "..x...xx", "xoxoxoxo", "xxxxxxx")
    crowd.arpeggio("1...3.2.", 5, strings, .4, "xxxxxxx")
    return piece, crowd


def harvest():
    """A machine that knows one word, and the field that has to hear it."""
    piece = Piece(
        0.16, 8, 5, "ABCABCA",
        A=("e+#g+b e+#g+b f+a+c e+#g+b e+#g+b d+f+a f+a+c e+#g+b",
           "e-e-#g-b- | b---#g--- | f-f-a-C- | b------- | E-E-D-b- | D-C-a-f- | a-C-F-C- | b---#g---"),
        B=("a+c+e a+c+e d+f+a d+f+a g+b+d c+e+g f+a+c e+#g+b",
           "C-E-A-E- | C---a--- | D-F-A-F- | D---a--- | b-D-G-D- | C-E-G-E- | a-C-F-C- | b-#g-e---"),
        C=("f+a+c f+a+c e+#g+b e+#g+b f+a+c g+b+d a+c+e e+#g+b",
           "F------- | A---F--- | E------- | #G---E--- | F-E-F-C- | D-C-D-b- | C-b-C-a- | #G---E---"),
    )  # fmt: skip
    #                                           ABCABCA
    piece.lead(strings, 0.75,                  "xx.x.xx", echo=0.25)
    piece.lead(reed, 0.6,                      "..x.xxx", echo=0.2)
    piece.lead(marimba, 0.45,                  ".x.xx.x", higher=1)
    piece.second(squeezebox, 0.35,             "...x.xx")
    piece.answer(toy_piano, 0.3,               ".xx.x.x", higher=0)
    piece.bass("11..11.8", 0.42,               "xx.xx.x")
    piece.bass("1...1...", 0.5,                "..x..x.")
    piece.arpeggio("..1.3.1.", 5, marimba, .36, ".x.xxxx")
    piece.pad(4, 0.12,                         "xxxxxxx")
    piece.drums("xx..x...", "........", "....x...", "xx.xx.x")
    piece.drums("........", "..o...o.", "o.o.o.o.", "..xxxxx")
    piece.drums("x.......", ".......o", "........", "..x.xxx")
    crowd = piece.layer()
    crowd.drums("xx..xx..", "..x...x.", "xxxoxxxo", "xxxxxxx")
    crowd.arpeggio("1.1.2.1.", 5, reed, 0.3,   "xxxxxxx")
    return piece, crowd


def hive():
    """A thousand workers and a single opinion."""
    piece = Piece(
        0.14, 6, 5, "ABACBCBACBA",
        A=("b+d+#f b+d+#f #f+#a+#c #f+#a+#c b+d+#f e+g+b #f+#a+#c b+d+#f",
           "b#abD#CD | #F--D-- | #Cb#CEDE | #C--#a-- | b#abD#CD | EDEG#FG | #FE#F#a#C- | b-----"),
        B=("g+b+d a+#c+e d+#f+a b+d+#f g+b+d a+#c+e #f+#a+#c #f+#a+#c",
           "D--b-D | E--#C-E | #F--D-- | #F--b-- | G-#FG-D | A-GA-E | #F-E#F-#C | #a--#C--"),
        C=("e+g+b b+d+#f e+g+b b+d+#f c+e+g g+b+d #f+#a+#c #f+#a+#c",
           "G----- | #F--D-- | G----- | #F--b-- | E--C-- | D--b-- | #C----- | #a--#C--"),
    )  # fmt: skip
    #                                        ABACBCBACBA
    piece.lead(wings, 0.7,                  "x.xxxx.xxxx")
    piece.lead(strings, 0.7,                ".xx.x.xx.xx", echo=0.25)
    piece.lead(toy_piano, 0.4,              "......x.x.x", higher=1)
    piece.second(wings, 0.4,                ".x...xx.xxx")
    piece.answer(strings, 0.4,              "..x.x..x.xx", higher=0)
    piece.bass("1..1..", 0.5,               "xxx.x.xxxxx")
    piece.bass("1.....", 0.5,               "...x.x.....")
    piece.arpeggio("123232", 5, strings, .25, ".xx.x.xx.xx")
    piece.arpeggio("1.3...", 5, music_box, .2, "...x.x..x.x")
    piece.pad(4, 0.11,                      "xxxxxxxxxxx")
    piece.drums("x.....", "......", "o.oo.o", "xxx.x.xx.xx")
    piece.drums("...x..", "...o..", "......", "..x...xxxxx")
    crowd = piece.layer()
    crowd.drums("x..x..", "...x.o", "xoxxox", "xxxxxxxxxxx")
    crowd.arpeggio("1.2.3.", 5, wings, .3,  "xxxxxxxxxxx")
    return piece, crowd


def classroom():
    """A canon that everybody has had to learn by heart."""
    piece = Piece(
        0.16, 8, 5, "ABACBCA",
        A=("c+e+g g+b+d a+c+e e+g+b f+a+c c+e+g d+f+a g+b+d",
           "cdefgeC- | b-gab-D- | CbagaCE- | b-efg-b- | agfefaC- | g-efgeC- | fgabC-D- | b---g---"),
        B=("a+c+e e+#g+b a+c+e d+f+a g+b+d c+e+g f+a+c g+b+d",
           "E-E-CbCa | #g-b-E--- | A-G-E-C- | D-F-A-F- | G-F-D-b- | E-D-C-g- | a-C-F-E- | D---b---"),
        C=("f+a+c g+b+d e+g+b a+c+e d+f+a g+b+d c+e+g g+b+d",
           "A---F--- | G---D--- | G---E--- | E---C--- | F-E-D-a- | D-C-b-g- | C------- | b---D---"),
    )  # fmt: skip
    #                                           ABACBCA
    piece.lead(toy_piano, 0.7,                 "x.xx.xx", echo=0.2)
    piece.lead(reed, 0.55,                     ".xx.xxx", echo=0.25)
    piece.lead(strings, 0.6,                   "...xx.x", echo=0.3)
    piece.second(marimba, 0.45,                ".xx..xx")
    piece.answer(strings, 0.4,                 "..x.x.x", higher=0)
    piece.bass("1...3...", 0.5,                "x..x.x.")
    piece.bass("1.3.8.3.", 0.42,               ".xx.x.x")
    piece.arpeggio("1.2.3.2.", 5, strings, .3, ".xx.xxx")
    piece.pad(4, 0.11,                         "xxxxxxx")
    piece.drums("x...x...", "........", "..o...o.", ".xx.x.x")
    piece.drums("........", "..o...oo", "o...o...", "..x.xxx")
    crowd = piece.layer()
    crowd.drums("x..x..x.", "..x...x.", "xxxxxoxo", "xxxxxxx")
    crowd.arpeggio("1.3.2.3.", 5, toy_piano, .35, "xxxxxxx")
    return piece, crowd


def rehearsal():
    """Everybody plays what they played when you met, all at once and in one key."""
    piece = Piece(
        0.16, 8, 5, "ABCBACA",
        A=("d+f+a d+f+a _b+d+f c+e+g d+f+a d+f+a g+_b+d a+#c+e",
           "D-Fa..F- | D-E-a--- | _b-DF..D- | E-D-C--- | D-Fa..A- | F-E-D--- | _b-D-G-F- | E-#C-a---"),
        B=("d+f+a d+f+a _b+d+f a+#c+e d+f+a g+_b+d a+#c+e d+f+a",
           "D-D-F-A- | A---G-F- | F-F-D-_b- | #C---E--- | D-D-F-A- | G---D-_b- | E-#C-a-#C- | D-------"),
        C=("f+a+c _b+d+f c+e+g f+a+c d+f+a _b+d+f c+e+g a+#c+e",
           "C---A--- | F-D-_b--- | E-G-E-C- | F------- | A-G-F-D- | _b-D-F--- | G-E-C-g- | a---#C---"),
    )  # fmt: skip
    #                                           ABCBACA
    piece.lead(music_box, 0.5,                 "x...x.x", echo=0.3)
    piece.lead(reed, 0.65,                     ".xxx.xx", echo=0.2)
    piece.lead(whistle, 0.28,                  "..x..xx", echo=0.25)
    piece.lead(strings, 0.6,                   "...xx.x", echo=0.3)
    piece.second(squeezebox, 0.35,             ".x.xxxx")
    piece.answer(marimba, 0.4,                 "...x..x", higher=0)
    piece.bass("1.1.8.1.", 0.42,               ".x.xx.x")
    piece.bass("1..1..3.", 0.5,                "x.x..x.")
    piece.arpeggio("1.3.2.3.", 5, strings, .34, ".x.xxxx")
    piece.pad(4, 0.12,                         "xxxxxxx")
    piece.drums("x..x..x.", "........", "x.x.x.x.", "xx.xx.x")
    piece.drums("........", "..o...o.", ".o.o.o.o", ".x.xxxx")
    piece.drums("........", "...o...x", "........", ".....xx")
    crowd = piece.layer()
    crowd.drums("x.x.x.x.", "..x...xx", "xoxxxoxx", "xxxxxxx")
    crowd.arpeggio("1.2.3.2.", 5, marimba, .4, "xxxxxxx")
    return piece, crowd


def workshop():
    """Behind the last door somebody winds, files and hums a tune that is not finished."""
    piece = Piece(
        0.18, 8, 5, "ABCABCA",
        A=("g+_b+d g+_b+d _e+g+_b d+#f+a g+_b+d c+_e+g d+#f+a g+_b+d",
           "g---_b--- | D---..G- | _E---G--- | #F---a--- | g-_b-D--- | C-_E-G--- | #F-D-a--- | g-----.."),
        B=("c+_e+g g+_b+d f+a+c _b+d+f c+_e+g g+_b+d a+c+_e d+#f+a",
           "_E-D-C-g- | _b-D-G--- | F-_E-C-a- | _b-D-F--- | G-_E-C-_E- | D-_b-g-_b- | C-_E-a-C- | D---#F---"),
        C=("_e+g+_b f+a+c g+_b+d g+_b+d _e+g+_b f+a+c d+#f+a d+#f+a",
           "G------- | A---F--- | _B---G--- | D------- | G-F-_E-_b- | C-F-A-F- | #F---D--- | a---...."),
    )  # fmt: skip
    #                                           ABCABCA
    piece.lead(organ, 0.45,                    "x.xx.xx")
    piece.lead(toy_piano, 0.6,                 ".x..xxx", echo=0.35)
    piece.lead(strings, 0.65,                  "..xxx.x", echo=0.35)
    piece.second(reed, 0.4,                    "...x.xx")
    piece.answer(music_box, 0.25,              ".x.xxxx")
    piece.bass("1.......", 0.55,               "x.x....")
    piece.bass("1.1.3.1.", 0.45,               ".x.xxxx")
    piece.arpeggio("1.2.1.3.", 5, marimba, .36, "xx.xx.x")
    piece.arpeggio("12321232", 5, strings, .22, "..x..xx")
    piece.pad(3, 0.1,                          "xxxxxxx")
    piece.pad(4, 0.1,                          "..x..xx")
    piece.drums("........", "........", "x.o.x.o.", "xxxxxxx")
    piece.drums("x.....x.", "......o.", "........", ".x.xxxx")
    piece.drums("........", "..o...oo", ".o.o.o.o", "...xxxx")
    crowd = piece.layer()
    crowd.drums("x...x.x.", "..x...x.", "xxoxxxox", "xxxxxxx")
    crowd.arpeggio("1.3.2.3.", 5, strings, .4, "xxxxxxx")
    return piece, crowd


def winter():
    """It has been snowing since before anybody counted."""
    piece = Piece(
        0.175, 6, 5, "ABACBCACB",
        A=("#f+a+#c #f+a+#c d+#f+a a+#c+e #f+a+#c b+d+#f e+#g+b #f+a+#c",
           "#f--a-#C | #F--#C-a | D--a-D | #C----- | #f--a-#C | D--#F-D | E--b-#g | #F-----"),
        B=("d+#f+a e+#g+b #c+f+#g #f+a+#c d+#f+a e+#g+b a+#c+e #c+f+#g",
           "A--#F-D | #G--E-b | #G--F-#C | A--#F-- | A-#G#F-D | #G-#FE-b | E--#C-a | #C--F--"),
        C=("b+d+#f #f+a+#c b+d+#f #f+a+#c d+#f+a a+#c+e e+#g+b #c+f+#g",
           "D--#F-- | #C----- | D--b-- | a----- | #F--D-- | E--#C-- | #G--E-- | F--#G--"),
    )  # fmt: skip
    #                                        ABACBCACB
    piece.lead(glass, 0.45,                 "x.x..xxxx", echo=0.3)
    piece.lead(music_box, 0.45,             ".xxxx.x.x", echo=0.35)
    piece.lead(strings, 0.65,               "....xxxxx", echo=0.3)
    piece.second(strings, 0.45,             ".xx.x.x.x")
    piece.answer(toy_piano, 0.28,           "..x..xxxx", higher=0)
    piece.bass("1..1.3", 0.5,               ".xx.x.x.x")
    piece.bass("1.....", 0.5,               "x..x.x.x.")
    piece.arpeggio("123234", 4, strings, .3, "..x.x.x.x")
    piece.arpeggio("3.2.1.", 5, music_box, .2, ".x.x.x.xx")
    piece.pad(4, 0.13,                      "xxxxxxxxx")
    piece.drums("x.....", "......", "..o..o", ".xx.x.x.x")
    piece.drums("...x..", "...o..", "o..o.o", "....x.xxx")
    crowd = piece.layer()
    crowd.drums("x..x.x", "...x..", "x.xxxo", "xxxxxxxxx")
    crowd.arpeggio("1.2.3.", 5, toy_piano, .35, "xxxxxxxxx")
    return piece, crowd


# Bosses


def duel():
    """Two steps forward, none back."""
    piece = Piece(
        0.15, 8, 5, "AABACBABCABA", loud=DUEL, loops=True,
        A=("c+_e+g c+_e+g _a+c+_e g+b+d c+_e+g f+_a+c g+b+d g+b+d",
           "c-c-_e-g- | C---g--- | _a-g-_e-c- | d---g--- | c-_e-g-C- | f-_a-C-F- | _E-D-C-b- | D---g---"),
        B=("_a+c+_e _b+d+f c+_e+g c+_e+g _a+c+_e _b+d+f g+b+d g+b+d",
           "C-C-_E-C- | D-D-F-D- | _E---C--- | g-----.. | C-_E-_a-C- | D-F-_b-D- | b-D-G-D- | b---g---"),
        C=("c+_e+g c+_e+g _d+f+_a c+_e+g c+_e+g c+_e+g _d+f+_a g+b+d",
           "c....... | ..c._e.c. | _d---f--- | _e---c--- | g....... | ..g._a.g. | f---_d--- | g-------"),
    )  # fmt: skip
    #                                           AABACBABCABA
    piece.lead(reed, 0.8,                      "xxxx.xxx.xxx", echo=0.2)
    piece.lead(strings, 0.7,                   "...xx.x.xxxx", echo=0.35)
    piece.lead(whistle, 0.25,                  "..x..x.x..xx", higher=1)
    piece.second(squeezebox, 0.4,              "..x..x.xx.xx")
    piece.answer(strings, 0.4,                 ".x.x..xx.x.x", higher=0)
    piece.bass("1.118.1.", 0.45,               ".xxx.xxxxxxx")
    piece.bass("1..1..1.", 0.5,                "x...x.......")
    piece.arpeggio("1.3.2.3.", 4, strings, .4, ".xxx.xxx.xxx")
    piece.pad(4, 0.14,                         "xxxxxxxxxxxx")
    piece.drums("x..xx...", "....x..o", "x.x.x.x.", ".xxx.xxxxxxx")
    piece.drums("x..x..x.", "........", "........", "x...x.......")
    piece.drums("......x.", "..o...o.", ".o.o.o.o", ".....x.x.xxx")
    return (piece,)


def finale():
    """The one who has made all the toys sits down at the organ."""
    piece = Piece(
        0.155, 8, 5, "AABCABBCAABA", loud=FINALE, loops=True,
        A=("g+_b+d d+#f+a _e+g+_b d+#f+a g+_b+d c+_e+g d+#f+a d+#f+a",
           "g-_b-D-G- | #F---D--- | _E-D-C-_b- | a---#f--- | g-_b-D-_b- | C-_E-G-_E- | D-C-_b-a- | D-------"),
        B=("_e+g+_b f+a+c d+f+a g+_b+d _e+g+_b c+_e+g a+c+_e d+#f+a",
           "_b---_E--- | C---F--- | D-F-D-a- | _b-----.. | G-F-_E-D- | _E-D-C-_b- | C-a-C-_E- | D---#F---"),
        C=("g+_b+d _a+c+_e g+_b+d _a+c+_e _b+d+f _b+d+f d+#f+a d+#f+a",
           "D------- | _E------- | D------- | C------- | F---D--- | _b---F--- | #F---D--- | a---#f---"),
    )  # fmt: skip
    #                                         AABCABBCAABA
    piece.lead(organ, 0.5,                   "xx.xx.xxxxxx")
    piece.lead(reed, 0.7,                    "..x..xx..xxx", echo=0.2)
    piece.lead(music_box, 0.35,              ".x..x.x.x.xx", echo=0.3, higher=1)
    piece.second(strings, 0.5,               "..x.x.xx.xxx")
    piece.answer(squeezebox, 0.35,           ".x...x.xx.xx", higher=0)
    piece.bass("1.1.8.11", 0.45,             ".xx.xxx.xxxx")
    piece.bass("1.......", 0.6,              "x..x...x....")
    piece.arpeggio("12321232", 5, strings, .25, ".xx.xxx.xxxx")
    piece.pad(3, 0.12,                       "xxxxxxxxxxxx")
    piece.pad(4, 0.12,                       "...x...x.xxx")
    piece.drums("x.x.x.xx", "..x...x.", "xoxoxoxo", ".xx.xxx.xxxx")
    piece.drums("x.......", "......x.", "........", "x..x...x....")
    piece.drums("........", "...o...x", "........", "......x..xxx")
    return (piece,)


# Between fights


def lullaby():
    """A room at night, and all the toys are still in their boxes."""
    piece = Piece(
        0.25, 6, 6, "ABACBACA", loud=MENU,
        A=("c+e+g a+c+e f+a+c g+b+d c+e+g e+g+b f+a+c g+b+d",
           "g--E-- | C----- | a--C-a | g----- | g--E-C | b--g-- | a-b-C- | D-----"),
        B=("a+c+e e+g+b f+a+c c+e+g d+f+a g+b+d c+e+g g+b+d",
           "C--b-a | b--g-- | a--f-a | g----- | F--E-D | D--b-- | C----- | ......"),
        C=("f+a+c g+b+d e+g+b a+c+e d+f+a g+b+d c+e+g c+e+g",
           "a----- | b----- | g--b-- | C----- | D--F-- | E-D-b- | C----- | ......"),
    )  # fmt: skip
    #                                         ABACBACA
    piece.lead(music_box, 0.5,               "xxxxx.xx", echo=0.4)
    piece.lead(whistle, 0.22,                "...x.xxx", echo=0.3, higher=-1)
    piece.second(strings, 0.4,               "..x.xxxx", higher=-1)
    piece.answer(toy_piano, 0.2,             "...x.x.x", higher=-1)
    piece.bass("1.....", 0.4,                ".xxxxxxx")
    piece.arpeggio("1.2.3.", 4, strings, .35, ".xx.xx.x")
    piece.arpeggio("..3.2.", 5, music_box, .15, "...x..xx")
    piece.pad(4, 0.12,                       "xxxxxxxx")
    return (piece,)


def parade():
    """Tin soldiers who have nowhere to go, in step."""
    piece = Piece(
        0.205, 8, 5, "ABACBACA", loud=MENU,
        A=("d+#f+a g+b+d a+#c+e d+#f+a b+d+#f g+b+d a+#c+e d+#f+a",
           "a---#F--- | D-b-g--- | #C-E-#C-a- | D------- | #F-E-D-b- | g-b-D--- | E-#C-a-g- | #f-------"),
        B=("g+b+d d+#f+a e+g+b a+#c+e g+b+d d+#f+a e+g+b a+#c+e",
           "b-b-D-b- | a---#f--- | g-g-b-g- | a------- | b-D-G-D- | #F-D-a--- | G-E-b-g- | #C---E---"),
        C=("b+d+#f #f+a+#c g+b+d d+#f+a e+g+b b+d+#f g+b+d a+#c+e",
           "D------- | #C---a--- | b---g--- | a-----.. | G---E--- | #F---D--- | b---D--- | #C---a---"),
    )  # fmt: skip
    #                                         ABACBACA
    piece.lead(whistle, 0.3,                 "x.xxxx.x", echo=0.25, higher=1)
    piece.lead(marimba, 0.5,                 ".xx.x.xx", echo=0.3)
    piece.lead(strings, 0.5,                 "...x.xxx", echo=0.3)
    piece.second(strings, 0.4,               "..x.x.xx")
    piece.answer(toy_piano, 0.25,            ".x...x.x", higher=0)
    piece.bass("1...3...", 0.45,             "xxx.xxxx")
    piece.arpeggio("..2...3.", 4, strings, .4, ".xx.xx.x")
    piece.arpeggio("4.3.2.1.", 5, music_box, .18, "...x..xx")
    piece.pad(4, 0.1,                        "...xxxxx")
    piece.drums("........", "o...o.oo", "........", "..x.xxxx")
    return (piece,)


def counter():
    """A shopkeeper hums, and counts your coins twice."""
    piece = Piece(
        0.22, 8, 5, "ABABACBA", loud=CALM, loops=True,
        A=("f+a+c+e d+f+a+c g+_b+d+f c+e+g+_b f+a+c+e d+f+a+c c+e+g+_b f+a+c+e",
           "a--C--a- | f-----.. | _b--a--g- | e-----.. | a--C--E- | D-C-a--- | _b-a-g-e- | f-----.."),
        B=("_b+d+f+a c+e+g+_b a+c+e+g d+#f+a+c g+_b+d+f c+e+g+_b f+a+c+e c+e+g+_b",
           "D--_b--D- | C--_b--g- | C--a--E- | D---#F--- | _b--D--F- | E-C-_b-g- | a-----f- | g-----.."),
        C=("d+f+a+c g+_b+d+f c+e+g+_b f+a+c+e _b+d+f+a g+_b+d+f a+#c+e+g a+#c+e+g",
           "F--D--a- | _b-----.. | E--C--g- | a-----.. | D--_b--f- | g---_b--- | a---#C--- | E-----.."),
    )  # fmt: skip
    #                                         ABABACBA
    piece.lead(whistle, 0.28,                "x..xx.xx", echo=0.2, higher=1)
    piece.lead(marimba, 0.5,                 ".xx..xxx", echo=0.25)
    piece.second(strings, 0.4,               "..xx.xxx")
    piece.answer(toy_piano, 0.2,             ".x.xx.xx", higher=0)
    piece.bass("1..3..4.", 0.45,             "xxxxxxxx")
    piece.arpeggio("..3..4..", 4, strings, .4, ".x.xx.xx")
    piece.arpeggio("...4..3.", 5, music_box, .15, "..x..x.x")
    piece.pad(4, 0.08,                       ".x.x.xxx")
    piece.drums("x.....o.", "....o...", "..o..oo.", "..xxxxxx")
    return (piece,)


def morning():
    """Whoever is still standing counts the buttons on the floor."""
    piece = Piece(
        0.24, 8, 5, "ABAB", loud=CALM, loops=True,
        A=("g+b+d e+g+b c+e+g d+#f+a g+b+d e+g+b c+e+g d+#f+a",
           "D---b-g- | b------- | g---E-D- | a------- | D---G-D- | E---b--- | C-b-a-g- | a-------"),
        B=("c+e+g g+b+d a+c+e e+g+b c+e+g g+b+d a+c+e d+#f+a",
           "E---C--- | D---b--- | C-b-a-C- | b------- | G-E-C--- | D-b-g--- | a-C-E-C- | D-------"),
    )  # fmt: skip
    #                                         ABAB
    piece.lead(strings, 0.6,                 "x.xx", echo=0.35)
    piece.lead(music_box, 0.4,               ".xxx", echo=0.35, higher=1)
    piece.second(strings, 0.4,               "..xx")
    piece.answer(toy_piano, 0.2,             ".x.x", higher=0)
    piece.bass("1.......", 0.45,             "xxxx")
    piece.arpeggio("..2.3.4.", 4, strings, .3, ".xxx")
    piece.pad(4, 0.12,                       "xxxx")
    return (piece,)


def curtain():
    """All whom you have met take a bow, to the organ's tune from the last fight. In a major key it was a good one."""
    piece = Piece(
        0.165, 8, 5, "ABAABA", loud=CALM, loops=True,
        A=("g+b+d d+#f+a c+e+g d+#f+a g+b+d c+e+g d+#f+a g+b+d",
           "g-b-D-G- | #F---D--- | E-D-C-b- | a---#f--- | g-b-D-b- | C-E-G-E- | D-C-b-a- | G-----.."),
        B=("c+e+g g+b+d a+c+e e+g+b c+e+g g+b+d a+#c+e d+#f+a",
           "E-E-G-E- | D---b--- | C-C-E-C- | b-----.. | E-E-G-E- | D-G-D-b- | a-#C-E-#C- | D---#F---"),
    )  # fmt: skip
    #                                         ABAABA
    piece.lead(whistle, 0.3,                 "x.x.xx", echo=0.2, higher=1)
    piece.lead(marimba, 0.5,                 ".xxx.x", echo=0.25)
    piece.lead(strings, 0.7,                 ".x.xxx", echo=0.3)
    piece.lead(music_box, 0.3,               "...x.x", echo=0.3, higher=1)
    piece.second(squeezebox, 0.35,           "..xxxx")
    piece.answer(toy_piano, 0.25,            ".x.xxx", higher=0)
    piece.bass("1...3...", 0.5,              "xxxxxx")
    piece.arpeggio("..2...3.", 4, strings, .5, ".xxxxx")
    piece.arpeggio("..4...2.", 5, marimba, .2, "...xxx")
    piece.pad(4, 0.1,                        "..xxxx")
    piece.drums("x...x...", "........", "..x...x.", ".xxxxx")
    piece.drums("........", "..o...oo", "........", "..x.xx")
    return (piece,)


PIECES = [laboratory, greenhouse, cellar, bathroom, library, playroom, garden, theatre, hall, harvest, hive, classroom]
PIECES += [rehearsal, workshop, winter, duel, finale, lullaby, parade, counter, morning, curtain]


def draw(name):
    """A piece and its layer, which together are as loud as the music of bosses."""
    folder = CONTENT / "Music"
    folder.mkdir(exist_ok=True)
    piece, *layers = {maker.__name__: maker for maker in PIECES}[name]()
    power = 10 ** (piece.loud / 10)
    save_music(folder / f"{name}.ogg", *scaled(piece.heard(), power))
    for layer in layers:
        crowd = array("f", ((a + b) / 2 for a, b in zip(*layer.heard())))
        save_music(folder / f"{name}-crowd.ogg", *scaled([crowd], 10 ** (DUEL / 10) - power))


def scaled(ears, power):
    volume = (power / sum(map(loudness, ears))) ** 0.5
    return [array("f", louder(ear, volume)) for ear in ears]
