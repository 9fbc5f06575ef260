"""The music in content/Music. content/Audio.json says what plays when.

A piece has sections of some bars, A to C, and a form that tells their order. Chords are names of their notes; the melody
has a letter for each eighth: a to g are notes, capitals an octave higher, "-" holds the last one and "." is silent;
# and _ before a note raise and lower it by half a tone.

Who plays in which section of the form is written under it, with an x. So parts come and go, and nobody hears the same
two minutes again and again. Music for fights has a second layer, which joins in when the room is full.
"""

import re
from copy import copy
from functools import cache

from sheet import CONTENT
from synth import RATE, bell, mixed, noise, pluck, save, tone, wood

SCALE = {"c": 0, "d": 2, "e": 4, "f": 5, "g": 7, "a": 9, "b": 11}
NOTE = re.compile("([#_]?)([a-gA-G])(-*)|[.]")
RINGING = 2.5  # seconds after the last bar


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


def add(track, at, sound, volume=1.0):
    start = int(at * RATE)
    end = start + len(sound)
    track[start:end] = [heard + volume * value for heard, value in zip(track[start:end], sound)]


class Piece:
    """`beat` is the length of an eighth in seconds, `bar` how many make one; `sections` are pairs of chords and a
    melody, by their letter in the form."""

    def __init__(self, beat, bar, octave, form, **sections):
        self.beat, self.bar, self.octave = beat, bar, octave
        self.chords, self.places, self.notes = [], [], []
        for place, letter in enumerate(form):
            chords, tune = sections[letter]
            chords, (notes, eighths) = [voiced(chord) for chord in chords.split()], melody(tune)
            assert eighths == len(chords) * bar, f"{letter}: {eighths} eighths do not fill {len(chords)} bars"
            self.notes += [(at + len(self.chords) * bar, pitch, length) for at, pitch, length in notes]
            self.chords += chords
            self.places += [place] * len(chords)
        self.track = [0.0] * int((len(self.chords) * bar * beat + RINGING) * RATE)

    def layer(self):
        """The same piece for others, who are recorded by themselves."""
        other = copy(self)
        other.track = [0.0] * len(self.track)
        return other

    def played(self, when):
        """The bars of these sections, with their chords."""
        for bar, chord in enumerate(self.chords):
            if when[self.places[bar]] == "x":
                yield bar, chord

    def lead(self, instrument, volume, when, echo=0.0, higher=0):
        bars = {bar for bar, _ in self.played(when)}
        for at, pitch, length in self.notes:
            if at // self.bar not in bars:
                continue
            sound = instrument(12 * (self.octave + higher) + pitch, length * self.beat)
            add(self.track, at * self.beat, sound, volume)
            if echo:
                add(self.track, (at + 1.5) * self.beat, sound, volume * echo)
                add(self.track, (at + 3) * self.beat, sound, volume * echo * 0.5)

    def bass(self, pattern, volume, when):
        """Digits are notes of the chord, 1 the root; 8 is its octave."""
        for bar, chord in self.played(when):
            for i, step in enumerate(pattern):
                if step != ".":
                    pitch = 36 + (chord[0] if step == "8" else chord[int(step) - 1])
                    pitch -= 12 * (pitch > 43) + 12 * (pitch > 55) - 12 * (step == "8")
                    add(self.track, (bar * self.bar + i) * self.beat, low_string(pitch, self.beat * 1.9), volume)

    def arpeggio(self, pattern, octave, instrument, volume, when):
        for bar, chord in self.played(when):
            for i, step in enumerate(pattern):
                if step != ".":
                    higher, note = divmod(int(step) - 1, len(chord))
                    pitch = 12 * (octave + higher) + chord[note]
                    add(self.track, (bar * self.bar + i) * self.beat, instrument(pitch, self.beat * 3), volume)

    def pad(self, octave, volume, when):
        for bar, chord in self.played(when):
            for note in chord:
                add(self.track, bar * self.bar * self.beat, organ(12 * octave + note, self.bar * self.beat * 1.15), volume)

    def drums(self, kick, snare, hat, when):
        """One letter an eighth, x where it is struck, o softly; patterns may be longer than a bar."""
        for pattern, sound, volume in ((kick, KICK, 0.3), (snare, SNARE, 0.2), (hat, HAT, 0.1)):
            for bar, _ in self.played(when):
                for i in range(bar * self.bar, (bar + 1) * self.bar):
                    struck = pattern[i % len(pattern)]
                    if struck != ".":
                        add(self.track, i * self.beat, sound, volume * (1 if struck == "x" else 0.5))


KICK = tone(46, 0.16, to=24, volume=0.9)
SNARE = mixed((0, noise(0.11, 112, 95, 0.6)), (0, tone(58, 0.07, to=48, volume=0.4)))
HAT = noise(0.035, 132, volume=0.5)


@cache
def low_string(pitch, length):
    return tone(pitch, length, wave="triangle", fall=1.3)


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
def strings(pitch, length):
    return pluck(pitch, 0.9, 0.7, softness=3)


@cache
def reed(pitch, length):
    return tone(pitch, length * 1.1, wave="pulse", volume=0.3, attack=0.03, fall=0.7, wobble=0.12, wobbles=5.5)


@cache
def whistle(pitch, length):
    return tone(pitch, length * 1.15, volume=0.4, attack=0.05, fall=0.5, wobble=0.18, wobbles=5)


# Fights


def laboratory():
    """A music box that won't stop, over a sneaking bass."""
    piece = Piece(
        0.19, 8, 6, "AABACBABCA",
        A=("a+c+e a+c+e f+a+c g+b+d a+c+e a+c+e d+f+a e+#g+b",
           "a-Ce..C- | b-a-e--- | f-aC..D- | C-b-g--- | a-Ce..E- | D-C-a--- | f-a-D-C- | b-#g-e---"),
        B=("f+a+c g+b+d c+e+g a+c+e d+f+a f+a+c e+#g+b e+#g+b",
           "C-C-D-C- | b---g--- | E-E-D-E- | C---a--- | F-E-D-C- | a-C-F--- | E-D-b-#g- | b---e..."),
        C=("c+e+g g+b+d a+c+e e+g+b f+a+c c+e+g f+a+c e+#g+b",
           "E---D-C- | D---b--- | C---b-a- | b-----.. | a---C-F- | E---C--- | D-C-a-C- | b---#g---"),
    )  # fmt: skip
    #                                           AABACBABCA
    piece.lead(music_box, 0.5,                 ".xxx..x..x", echo=0.35)
    piece.lead(strings, 0.6,                   "....xx..x.", echo=0.3, higher=-1)
    piece.lead(whistle, 0.25,                  ".......xx.", echo=0.3)
    piece.bass("1..1.3.2", 0.5,                "xxxx.xxx.x")
    piece.bass("1.......", 0.5,                "....x...x.")
    piece.arpeggio("..2.4.2.", 4, strings, .36, ".xx..xx..x")
    piece.arpeggio("4.3.2.3.", 5, music_box, .2, "x...x...x.")
    piece.pad(4, 0.12,                         "xxxxxxxxxx")
    piece.drums("x.......", "........", "..o...o.", ".xxx.xxx.x")
    crowd = piece.layer()
    crowd.drums("..x...x.", "....x...", "x.x.x.xo", "xxxxxxxxxx")
    crowd.arpeggio("1.1.1.1.", 3, strings, 0.4, "xxxxxxxxxx")
    crowd.lead(marimba, 0.3,                   "..xx..xx.x", higher=-1)
    return piece, crowd


def greenhouse():
    """Something between a waltz and a lullaby for plants."""
    piece = Piece(
        0.2, 6, 5, "ABACABCBACAB",
        A=("g+b+d e+g+b c+e+g d+#f+a g+b+d b+d+#f c+e+g d+#f+a",
           "b--D-- | b--g-- | e-g-C- | b--a-- | b--D-- | #F--D-- | E-D-C- | a-----"),
        B=("e+g+b b+d+#f c+e+g g+b+d a+c+e d+#f+a g+b+d g+b+d",
           "g-b-E- | D--b-- | C-b-a- | b--g-- | a-b-C- | b--a-- | g----- | g-...."),
        C=("e+g+b e+g+b a+c+e a+c+e d+#f+a d+#f+a g+b+d d+#f+a",
           "E--g-b | E----- | C--a-E | C----- | D--#F-a | D-C-b- | g--b-- | a-----"),
    )  # fmt: skip
    #                                        ABACABCBACAB
    piece.lead(marimba, 0.55,               "xx..xx.x..xx", echo=0.3)
    piece.lead(music_box, 0.45,             "..xx..x.xx..", echo=0.3, higher=1)
    piece.lead(whistle, 0.22,               "......xx..x.", higher=1)
    piece.bass("1.....", 0.5,               "xxxxxx.xxxxx")
    piece.arpeggio("..2.3.", 4, strings, .4, "xx.xxx.x.xxx")
    piece.arpeggio("123432", 4, strings, .3, "..x...x.x...")
    piece.pad(4, 0.12,                      "xxxxxxxxxxxx")
    piece.drums("x.....", "......", "..o.o.", "xx.x.x.xx.xx")
    crowd = piece.layer()
    crowd.drums("x..x..", "....x.", "x.xxxo", "xxxxxxxxxxxx")
    crowd.arpeggio("1.2.3.", 4, marimba, .4, "xxxxxxxxxxxx")
    crowd.bass("..1.3.", 0.4,               "xxxxxxxxxxxx")
    return piece, crowd


def cellar():
    """Marches downstairs and does not look back."""
    piece = Piece(
        0.165, 8, 5, "AABACCBABACA",
        A=("d+f+a d+f+a _b+d+f a+#c+e d+f+a g+_b+d a+#c+e d+f+a",
           "d-d-f-a- | a---g-f- | f-f-_b-D- | #C---a--- | d-d-f-a- | _b---a-g- | a-g-e-#c- | d-------"),
        B=("g+_b+d d+f+a g+_b+d d+f+a _b+d+f c+e+g a+#c+e a+#c+e",
           "g-_b-D--- | D-C-a--- | g-_b-D-E- | F---D--- | D-_b-f-_b- | C-g-e-g- | #c-e-a-#C- | E---a..."),
        C=("_b+d+f f+a+c g+_b+d d+f+a _b+d+f f+a+c g+_b+d a+#c+e",
           "D---_b--- | C---a--- | _b-a-g-_b- | a------- | D-D-F-D- | C-a-f-a- | g-_b-D-g- | #C---E---"),
    )  # fmt: skip
    #                                           AABACCBABACA
    piece.lead(reed, 0.75,                     ".xx..xx.x..x", echo=0.25)
    piece.lead(strings, 0.7,                   "...xx..x.xx.", echo=0.35)
    piece.lead(music_box, 0.3,                 "..x..x..x..x", higher=1)
    piece.bass("1.1.8.1.", 0.4,                "xxxx.xxxxx.x")
    piece.bass("1...3...", 0.4,                "....x.....x.")
    piece.arpeggio("1.3.2.3.", 5, strings, .36, ".xx..xx.x..x")
    piece.pad(4, 0.12,                         "xxxxxxxxxxxx")
    piece.drums("x.....x.", "........", "x.o.x.o.", "xxxx.xxxxx.x")
    crowd = piece.layer()
    crowd.drums("x...x.x.", "..x...x.", "xoxoxoxo", "xxxxxxxxxxxx")
    crowd.arpeggio("1.....3.", 3, reed, 0.35,  "xxxxxxxxxxxx")
    return piece, crowd


def bathroom():
    """Drops that have learnt to count."""
    piece = Piece(
        0.17, 8, 6, "AABACBABCABA",
        A=("f+a+c f+a+c d+f+a d+f+a _b+d+f _b+d+f c+e+g c+e+g",
           "f.a.C.a. | F.C.a... | d.f.a.f. | D.a.f... | _b.D.F.D. | D._b.f... | c.e.g.e. | C.g.e..."),
        B=("_b+d+f c+e+g a+c+e d+f+a g+_b+d c+e+g f+a+c c+e+g",
           "D-C-_b-D- | E---C--- | C-E-C-a- | D---a--- | _b-D-_b-g- | E-C-g-e- | f-a-C-F- | E---C---"),
        C=("d+f+a a+c+e _b+d+f f+a+c g+_b+d d+f+a _b+d+f c+e+g",
           "a------- | C---E--- | D---_b--- | a-----f- | g---_b--- | a---D--- | F---D--- | E---C---"),
    )  # fmt: skip
    #                                           AABACBABCABA
    piece.lead(marimba, 0.5,                   ".xxx.xx..xx.", echo=0.4)
    piece.lead(whistle, 0.22,                  "....xx.xx...", echo=0.3, higher=-1)
    piece.lead(music_box, 0.3,                 "......x..xxx", echo=0.3)
    piece.bass("1...3...", 0.5,                "x...x...x..x")
    piece.bass("1..1..2.", 0.5,                ".xxx.xxx.xx.")
    piece.arpeggio("..3..2..", 5, marimba, .3, "x.xx.xx..xx.")
    piece.arpeggio("1.2.3.4.", 5, strings, .25, "....x..xx..x")
    piece.pad(4, 0.1,                          "x...x..xx..x")
    piece.drums("x.....o.", "........", "..x...x.", ".xxx.xxx.xx.")
    crowd = piece.layer()
    crowd.drums("x..x..x.", "....x..o", "xxoxxxox", "xxxxxxxxxxxx")
    crowd.bass("..8...8.", 0.35,               "xxxxxxxxxxxx")
    crowd.arpeggio("1.3.2.3.", 4, marimba, .35, "xxxxxxxxxxxx")
    return piece, crowd


def library():
    """Somebody turns pages that nobody has written."""
    piece = Piece(
        0.19, 6, 5, "ABACBACABCBA",
        A=("e+g+b e+g+b c+e+g b+#d+#f e+g+b a+c+e b+#d+#f b+#d+#f",
           "e--g-b | E----b | C--b-g | #F----- | E--b-g | a--C-E | #D--b-#f | b-----"),
        B=("g+b+d d+#f+a c+e+g g+b+d a+c+e e+g+b #f+a+c b+#d+#f",
           "D--b-D | a--#f-a | g--e-C | b----- | C--a-E | b--g-E | C--a-#f | #D-----"),
        C=("c+e+g d+#f+a b+d+#f e+g+b c+e+g a+c+e b+#d+#f b+#d+#f",
           "g----- | a----- | b----- | g--e-- | E----- | C----- | b--#d-- | #f-----"),
    )  # fmt: skip
    #                                        ABACBACABCBA
    piece.lead(strings, 0.65,               "x.x.xx.x..xx", echo=0.35)
    piece.lead(reed, 0.4,                   ".x.x..x.xxx.", echo=0.25)
    piece.lead(music_box, 0.3,              "..x..x.x...x", echo=0.4, higher=1)
    piece.bass("1...3.", 0.5,               "xxxxxx.xx.xx")
    piece.arpeggio("..3.2.", 4, strings, .36, "xxx.xx.xx.xx")
    piece.arpeggio("4321..", 5, music_box, .2, "...x..x..x..")
    piece.pad(4, 0.12,                      "xxxxxxxxxxxx")
    piece.drums("x.....", "......", "....o.", "xxx.xx.xx.xx")
    crowd = piece.layer()
    crowd.drums("x...x.", "..x..o", "x.xxox", "xxxxxxxxxxxx")
    crowd.arpeggio("121312", 4, strings, .3, "xxxxxxxxxxxx")
    return piece, crowd


# Bosses


def duel():
    """Two steps forward, none back."""
    piece = Piece(
        0.15, 8, 5, "AABACBABCABA",
        A=("c+_e+g c+_e+g _a+c+_e g+b+d c+_e+g f+_a+c g+b+d g+b+d",
           "c-c-_e-g- | C---g--- | _a-g-_e-c- | d---g--- | c-_e-g-C- | f-_a-C-F- | _E-D-C-b- | D---g---"),
        B=("_a+c+_e _b+d+f c+_e+g c+_e+g _a+c+_e _b+d+f g+b+d g+b+d",
           "C-C-_E-C- | D-D-F-D- | _E---C--- | g-----.. | C-_E-_a-C- | D-F-_b-D- | b-D-G-D- | b---g---"),
        C=("c+_e+g c+_e+g _d+f+_a c+_e+g c+_e+g c+_e+g _d+f+_a g+b+d",
           "c....... | ..c._e.c. | _d---f--- | _e---c--- | g....... | ..g._a.g. | f---_d--- | g-------"),
    )  # fmt: skip
    #                                           AABACBABCABA
    piece.lead(reed, 0.8,                      ".xxx.xxx.xxx", echo=0.2)
    piece.lead(strings, 0.7,                   "x...x...x...", echo=0.35)
    piece.lead(whistle, 0.25,                  "..x..x.x..xx", higher=1)
    piece.bass("1.118.1.", 0.45,               "xxxx.xxx.xxx")
    piece.bass("1..1..1.", 0.5,                "....x...x...")
    piece.arpeggio("1.3.2.3.", 4, strings, .4, "xxxx.xxx.xxx")
    piece.pad(4, 0.14,                         "xxxxxxxxxxxx")
    piece.drums("x..xx...", "....x..o", "x.x.x.x.", "xxxx.xxx.xxx")
    piece.drums("x..x..x.", "........", "........", "....x...x...")
    return (piece,)


def finale():
    """The one who has made all the toys sits down at the organ."""
    piece = Piece(
        0.155, 8, 5, "AABCABBCAABA",
        A=("g+_b+d g+_b+d _e+g+_b d+#f+a g+_b+d c+_e+g d+#f+a d+#f+a",
           "g-_b-D-G- | #F---D--- | _E-D-C-_b- | a---#f--- | g-_b-D-_b- | C-_E-G-_E- | D-C-_b-a- | D-------"),
        B=("_e+g+_b f+a+c d+f+a g+_b+d _e+g+_b c+_e+g a+c+_e d+#f+a",
           "_b---_E--- | C---F--- | D-F-D-a- | _b-----.. | G-F-_E-D- | _E-D-C-_b- | C-a-C-_E- | D---#F---"),
        C=("g+_b+d _a+c+_e g+_b+d _a+c+_e _b+d+f _b+d+f d+#f+a d+#f+a",
           "D------- | _E------- | D------- | C------- | F---D--- | _b---F--- | #F---D--- | a---#f---"),
    )  # fmt: skip
    #                                         AABCABBCAABA
    piece.lead(organ, 0.5,                   "xx.xx..xx..x")
    piece.lead(reed, 0.7,                    "..x..xx..xxx", echo=0.2)
    piece.lead(music_box, 0.35,              ".x..x.x.x.x.", echo=0.3, higher=1)
    piece.bass("1.1.8.11", 0.45,             "xxx.xxx.xxxx")
    piece.bass("1.......", 0.6,              "...x...x....")
    piece.arpeggio("12321232", 5, strings, .25, ".xx.xxx.xxxx")
    piece.pad(3, 0.12,                       "xxxxxxxxxxxx")
    piece.pad(4, 0.12,                       "x..x...x...x")
    piece.drums("x.x.x.xx", "..x...x.", "xoxoxoxo", ".xx.xxx.xxxx")
    piece.drums("x.......", "......x.", "........", "x..x...x....")
    return (piece,)


# Between fights


def lullaby():
    """A room at night, and all the toys are still in their boxes."""
    piece = Piece(
        0.25, 6, 6, "ABACBACA",
        A=("c+e+g a+c+e f+a+c g+b+d c+e+g e+g+b f+a+c g+b+d",
           "g--E-- | C----- | a--C-a | g----- | g--E-C | b--g-- | a-b-C- | D-----"),
        B=("a+c+e e+g+b f+a+c c+e+g d+f+a g+b+d c+e+g g+b+d",
           "C--b-a | b--g-- | a--f-a | g----- | F--E-D | D--b-- | C----- | ......"),
        C=("f+a+c g+b+d e+g+b a+c+e d+f+a g+b+d c+e+g c+e+g",
           "a----- | b----- | g--b-- | C----- | D--F-- | E-D-b- | C----- | ......"),
    )  # fmt: skip
    #                                         ABACBACA
    piece.lead(music_box, 0.5,               "xx.xx.xx", echo=0.4)
    piece.lead(whistle, 0.22,                "..x.xxx.", echo=0.3, higher=-1)
    piece.bass("1.....", 0.4,                ".xxxxxx.")
    piece.arpeggio("1.2.3.", 4, strings, .35, "xxx.xx.x")
    piece.arpeggio("..3.2.", 5, music_box, .15, "..x.x.x.")
    piece.pad(4, 0.12,                       "xxxxxxxx")
    return (piece,)


def parade():
    """Tin soldiers who have nowhere to go, in step."""
    piece = Piece(
        0.205, 8, 5, "ABACBACA",
        A=("d+#f+a g+b+d a+#c+e d+#f+a b+d+#f g+b+d a+#c+e d+#f+a",
           "a---#F--- | D-b-g--- | #C-E-#C-a- | D------- | #F-E-D-b- | g-b-D--- | E-#C-a-g- | #f-------"),
        B=("g+b+d d+#f+a e+g+b a+#c+e g+b+d d+#f+a e+g+b a+#c+e",
           "b-b-D-b- | a---#f--- | g-g-b-g- | a------- | b-D-G-D- | #F-D-a--- | G-E-b-g- | #C---E---"),
        C=("b+d+#f #f+a+#c g+b+d d+#f+a e+g+b b+d+#f g+b+d a+#c+e",
           "D------- | #C---a--- | b---g--- | a-----.. | G---E--- | #F---D--- | b---D--- | #C---a---"),
    )  # fmt: skip
    #                                         ABACBACA
    piece.lead(whistle, 0.3,                 "x.x.xx.x", echo=0.25, higher=1)
    piece.lead(marimba, 0.5,                 ".xx.x.x.", echo=0.3)
    piece.lead(strings, 0.5,                 "...x..xx", echo=0.3)
    piece.bass("1...3...", 0.45,             "xxx.xx.x")
    piece.arpeggio("..2...3.", 4, strings, .4, "xxx.xx.x")
    piece.arpeggio("4.3.2.1.", 5, music_box, .18, "...x..x.")
    piece.pad(4, 0.1,                        "...xx.xx")
    piece.drums("........", "o...o.oo", "........", "..x.xx.x")
    return (piece,)


def counter():
    """A shopkeeper hums, and counts your coins twice."""
    piece = Piece(
        0.22, 8, 5, "ABABACBA",
        A=("f+a+c+e d+f+a+c g+_b+d+f c+e+g+_b f+a+c+e d+f+a+c g+_b+d+f c+e+g+_b",
           "a--C--a- | f-----.. | _b--a--g- | e-----.. | a--C--E- | D-C-a--- | _b-a-g-e- | f-----.."),
        B=("_b+d+f+a c+e+g+_b a+c+e+g d+#f+a+c g+_b+d+f c+e+g+_b f+a+c+e c+e+g+_b",
           "D--_b--D- | C--_b--g- | C--a--E- | D---#F--- | _b--D--F- | E-C-_b-g- | a-----f- | g-----.."),
        C=("d+f+a+c g+_b+d+f c+e+g+_b f+a+c+e _b+d+f+a g+_b+d+f a+#c+e+g a+#c+e+g",
           "F--D--a- | _b-----.. | E--C--g- | a-----.. | D--_b--f- | g---_b--- | a---#C--- | E-----.."),
    )  # fmt: skip
    #                                         ABABACBA
    piece.lead(whistle, 0.28,                "x..xx..x", echo=0.2, higher=1)
    piece.lead(marimba, 0.5,                 ".xx..xx.", echo=0.25)
    piece.bass("1..3..4.", 0.45,             "xxxxxxxx")
    piece.arpeggio("..3..4..", 4, strings, .4, "xx.xx.xx")
    piece.arpeggio("...4..3.", 5, music_box, .15, "..x..x.x")
    piece.pad(4, 0.08,                       ".x.x.xx.")
    piece.drums("x.....o.", "....o...", "..o..oo.", ".xxxx.xx")
    return (piece,)


def morning():
    """Whoever is still standing counts the buttons on the floor."""
    piece = Piece(
        0.24, 8, 5, "ABAB",
        A=("g+b+d e+g+b c+e+g d+#f+a g+b+d e+g+b c+e+g d+#f+a",
           "D---b-g- | b------- | g---E-D- | a------- | D---G-D- | E---b--- | C-b-a-g- | a-------"),
        B=("c+e+g g+b+d a+c+e e+g+b c+e+g g+b+d a+c+e d+#f+a",
           "E---C--- | D---b--- | C-b-a-C- | b------- | G-E-C--- | D-b-g--- | a-C-E-C- | D-------"),
    )  # fmt: skip
    #                                         ABAB
    piece.lead(strings, 0.6,                 "x.xx", echo=0.35)
    piece.lead(music_box, 0.4,               ".xx.", echo=0.35, higher=1)
    piece.bass("1.......", 0.45,             "xxxx")
    piece.arpeggio("..2.3.4.", 4, strings, .3, ".xxx")
    piece.pad(4, 0.12,                       "xxxx")
    return (piece,)


def curtain():
    """All whom you have met take a bow, to the organ's tune from the last fight. In a major key it was a good one."""
    piece = Piece(
        0.165, 8, 5, "ABAABA",
        A=("g+b+d g+b+d c+e+g d+#f+a g+b+d c+e+g d+#f+a g+b+d",
           "g-b-D-G- | #F---D--- | E-D-C-b- | a---#f--- | g-b-D-b- | C-E-G-E- | D-C-b-a- | G-----.."),
        B=("c+e+g g+b+d a+c+e e+g+b c+e+g g+b+d a+#c+e d+#f+a",
           "E-E-G-E- | D---b--- | C-C-E-C- | b-----.. | E-E-G-E- | D-G-D-b- | a-#C-E-#C- | D---#F---"),
    )  # fmt: skip
    #                                         ABAABA
    piece.lead(whistle, 0.3,                 "x.x.xx", echo=0.2, higher=1)
    piece.lead(marimba, 0.5,                 ".xxx.x", echo=0.25)
    piece.lead(strings, 0.7,                 "xx.xx.", echo=0.3)
    piece.lead(music_box, 0.3,               "..xx.x", echo=0.3, higher=1)
    piece.bass("1...3...", 0.5,              "xxxxxx")
    piece.arpeggio("..2...3.", 4, strings, .5, "xxxxxx")
    piece.arpeggio("..4...2.", 5, marimba, .2, ".xxxxx")
    piece.pad(4, 0.1,                        "..xxxx")
    piece.drums("x...x...", "..o...oo", "..x...x.", "xxxxxx")
    return (piece,)


PIECES = [laboratory, greenhouse, cellar, bathroom, library, duel, finale, lullaby, parade, counter, morning, curtain]


def write(name):
    piece, *layers = {maker.__name__: maker for maker in PIECES}[name]()
    scale = save(CONTENT / "Music" / f"{name}.ogg", piece.track)
    for layer in layers:
        save(CONTENT / "Music" / f"{name}-crowd.ogg", layer.track, scale)


def draw():
    (CONTENT / "Music").mkdir(exist_ok=True)
    for maker in PIECES:
        write(maker.__name__)
