"""The music in content/Music: one piece for each map, made to go round and round.

A piece is written as bars. Chords are names of their notes; the melody has a letter for each eighth: a to g are notes,
capitals an octave higher, "-" holds the last one and "." is silent; # and b stand before their note.
"""

import re

from sheet import CONTENT
from synth import RATE, bell, mixed, noise, pluck, save, tone, wood

SCALE = {"c": 0, "d": 2, "e": 4, "f": 5, "g": 7, "a": 9, "b": 11}
ALL = (1, 2, 3, 4)
NOTE = re.compile("([#_]?)([a-gA-G])(-*)|[.]")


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
    for i, value in enumerate(sound, start):
        track[i % len(track)] += volume * value  # what rings on at the end is heard at the beginning


class Piece:
    """`beat` is the length of an eighth; `bar` how many make one. Whoever doesn't play all the time gets the quarters of
    the piece in which they do, from 1 to 4."""

    def __init__(self, beat, bar, chords, octave, tune):
        self.beat, self.bar = beat, bar
        self.chords = [voiced(chord) for chord in chords.split()]
        self.notes, eighths = melody(tune)
        assert eighths == len(self.chords) * bar, f"{eighths} eighths do not fill {len(self.chords)} bars"
        self.octave = octave
        self.track = [0.0] * int(eighths * beat * RATE)

    def played(self, quarters):
        """The bars of these quarters, with their chords."""
        for bar, chord in enumerate(self.chords):
            if 1 + 4 * bar // len(self.chords) in quarters:
                yield bar, chord

    def lead(self, instrument, volume, echo=0.0, quarters=ALL, higher=0):
        bars = {bar for bar, _ in self.played(quarters)}
        for at, pitch, length in self.notes:
            if at // self.bar not in bars:
                continue
            sound = instrument(12 * (self.octave + higher) + pitch, length * self.beat)
            add(self.track, at * self.beat, sound, volume)
            if echo:
                add(self.track, (at + 1.5) * self.beat, sound, volume * echo)
                add(self.track, (at + 3) * self.beat, sound, volume * echo * 0.5)

    def bass(self, pattern, volume, quarters=ALL):
        """Digits are notes of the chord, 1 the root; 8 is its octave."""
        for bar, chord in self.played(quarters):
            for i, step in enumerate(pattern):
                if step != ".":
                    pitch = 36 + (chord[0] if step == "8" else chord[int(step) - 1])
                    pitch -= 12 * (pitch > 43) + 12 * (pitch > 55) - 12 * (step == "8")
                    sound = tone(pitch, self.beat * 1.9, wave="triangle", fall=1.3)
                    add(self.track, (bar * self.bar + i) * self.beat, sound, volume)

    def arpeggio(self, pattern, octave, instrument, volume, quarters=ALL):
        for bar, chord in self.played(quarters):
            for i, step in enumerate(pattern):
                if step != ".":
                    higher, note = divmod(int(step) - 1, len(chord))
                    pitch = 12 * (octave + higher) + chord[note]
                    add(self.track, (bar * self.bar + i) * self.beat, instrument(pitch, self.beat * 3), volume)

    def pad(self, octave, volume, quarters=ALL):
        for bar, chord in self.played(quarters):
            for note in chord:
                length = self.bar * self.beat * 1.15
                sound = tone(
                    12 * octave + note, length, wave="organ", attack=0.25 * length, fall=0.6, wobble=0.06, wobbles=4
                )
                add(self.track, bar * self.bar * self.beat, sound, volume)

    def drums(self, kick, snare, hat, quarters=ALL):
        """One letter an eighth, x where it is struck, o softly; patterns may be longer than a bar."""
        sounds = (
            (kick, tone(46, 0.16, to=24, volume=0.9), 0.3),
            (snare, mixed((0, noise(0.11, 112, 95, 0.6)), (0, tone(58, 0.07, to=48, volume=0.4))), 0.2),
            (hat, noise(0.035, 132, volume=0.5), 0.1),
        )
        for pattern, sound, volume in sounds:
            for bar, _ in self.played(quarters):
                for i in range(bar * self.bar, (bar + 1) * self.bar):
                    struck = pattern[i % len(pattern)]
                    if struck != ".":
                        add(self.track, i * self.beat, sound, volume * (1 if struck == "x" else 0.5))


def music_box(pitch, length):
    return bell(pitch, min(1.2, 0.5 + length), 0.35)


def marimba(pitch, length):
    return wood(pitch, 0.35, 0.6)


def strings(pitch, length):
    return pluck(pitch, 0.9, 0.7, softness=3)


def reed(pitch, length):
    return tone(pitch, length * 1.1, wave="pulse", volume=0.3, attack=0.03, fall=0.7, wobble=0.12, wobbles=5.5)


def laboratory():
    """A music box that won't stop, over a sneaking bass."""
    a = "a+c+e a+c+e f+a+c g+b+d a+c+e a+c+e d+f+a e+#g+b "
    b = "f+a+c g+b+d c+e+g a+c+e d+f+a f+a+c e+#g+b e+#g+b "
    first = "a-Ce..C- | b-a-e--- | f-aC..D- | C-b-g--- | a-Ce..E- | D-C-a--- | f-a-D-C- | b-#g-e--- |"
    second = "C-C-D-C- | b---g--- | E-E-D-E- | C---a--- | F-E-D-C- | a-C-F--- | E-D-b-#g- | b---e... |"
    piece = Piece(0.19, 8, (a + b) * 2, 6, (first + second) * 2)
    piece.lead(music_box, 0.5, echo=0.35, quarters=(1, 2, 4))
    piece.lead(strings, 0.6, echo=0.3, quarters=(3,), higher=-1)
    piece.lead(marimba, 0.3, quarters=(4,), higher=-1)
    piece.bass("1..1.3.2", 0.5, quarters=(1, 2, 4))
    piece.bass("1.......", 0.5, quarters=(3,))
    piece.arpeggio("..2.4.2.", 4, strings, 0.36, quarters=(1, 2, 4))
    piece.arpeggio("4.3.2.3.", 5, music_box, 0.2, quarters=(3,))
    piece.pad(4, 0.12)
    piece.drums("x..o..x.", "....x...", "x.x.x.xo", quarters=(2, 4))
    piece.drums("x.......", "........", "..o...o.", quarters=(1, 3))
    return piece.track


def greenhouse():
    """Something between a waltz and a lullaby for plants."""
    a = "g+b+d e+g+b c+e+g d+#f+a g+b+d b+d+#f c+e+g d+#f+a "
    b = "e+g+b b+d+#f c+e+g g+b+d a+c+e d+#f+a g+b+d g+b+d "
    first = "b--D-- | b--g-- | e-g-C- | b--a-- | b--D-- | #F--D-- | E-D-C- | a----- |"
    second = "g-b-E- | D--b-- | C-b-a- | b--g-- | a-b-C- | b--a-- | g----- | g-.... |"
    piece = Piece(0.21, 6, (a + b) * 2, 5, (first + second) * 2)
    piece.lead(marimba, 0.55, echo=0.3, quarters=(1, 2, 4))
    piece.lead(music_box, 0.45, echo=0.3, quarters=(3, 4), higher=1)
    piece.bass("1.....", 0.5)
    piece.arpeggio("..2.3.", 4, strings, 0.4, quarters=(1, 2))
    piece.arpeggio("1.2.3.", 4, marimba, 0.3, quarters=(3,))
    piece.arpeggio("123432", 4, strings, 0.34, quarters=(4,))
    piece.pad(4, 0.12)
    piece.drums("x.....", "......", "..o.o.", quarters=(1, 2))
    piece.drums("x.....", "....o.", "..x.xo", quarters=(4,))
    return piece.track


def cellar():
    """Marches downstairs and does not look back."""
    a = "d+f+a d+f+a _b+d+f a+#c+e d+f+a g+_b+d a+#c+e d+f+a "
    b = "g+_b+d d+f+a g+_b+d d+f+a _b+d+f c+e+g a+#c+e a+#c+e "
    first = "d-d-f-a- | a---g-f- | f-f-_b-D- | #C---a--- | d-d-f-a- | _b---a-g- | a-g-e-#c- | d------- |"
    second = "g-_b-D--- | D-C-a--- | g-_b-D-E- | F---D--- | D-_b-f-_b- | C-g-e-g- | #c-e-a-#C- | E---a... |"
    piece = Piece(0.165, 8, (a + b) * 2, 5, (first + second) * 2)
    piece.lead(reed, 0.75, echo=0.25, quarters=(1, 2, 4))
    piece.lead(strings, 0.7, echo=0.35, quarters=(3,))
    piece.lead(music_box, 0.3, quarters=(4,), higher=1)
    piece.bass("1.1.8.1.", 0.4)
    piece.arpeggio("1.3.2.3.", 5, strings, 0.36, quarters=(1, 2, 4))
    piece.arpeggio("1.....3.", 3, reed, 0.3, quarters=(3,))
    piece.pad(4, 0.12)
    piece.drums("x...x.x.", "..x...x.", "xoxoxoxo", quarters=(2, 4))
    piece.drums("x.....x.", "........", "x.o.x.o.", quarters=(1,))
    piece.drums("x.x.....", "......ox", "........", quarters=(3,))
    return piece.track


def draw():
    (CONTENT / "Music").mkdir(exist_ok=True)
    for piece in (laboratory, greenhouse, cellar):
        save(CONTENT / "Music" / f"{piece.__name__}.ogg", piece())
