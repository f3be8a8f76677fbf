"""What the network is told of each word. src/trunk.ts, src/messages/present.ts and echoes.ts compute the same."""

import functools
import math
import re
from pathlib import Path

import numpy as np
import torch

from marked_lines import STATES, Present

MODEL = Path(__file__).parent.parent / "model"
PIECES = 4096
PIECE_SIZE = 192
SHAPES = 5
VECTOR_STEP = 1 / 24

WORDS = {word: at for at, word in enumerate((MODEL / "words.txt").read_text("utf8").split("\n")[:-1])}
VECTORS = np.fromfile(MODEL / "vectors.bin", np.int8).reshape(len(WORDS), -1)


def plain(word):
    return word.lower().replace("’", "'")


@functools.cache
def vector_of(word):
    place = WORDS.get(plain(word), WORDS.get(plain(word).split("'")[0]))
    return None if place is None else VECTORS[place].astype(np.float32) * VECTOR_STEP


def hash_of(text):
    value = 2166136261
    for letter in text:
        value = ((value ^ ord(letter)) * 16777619) & 0xFFFFFFFF
    return value % PIECES


@functools.cache
def pieces_of(word):
    letters = f"<{plain(word)}>"
    return [hash_of(letters)] + [hash_of(letters[at : at + 3]) for at in range(len(letters) - 2)]


def shape_of(word, is_known):
    return [word.isdigit(), word[0].isupper(), not word[0].isalnum(), word in ".!?;⏎", is_known]


def entries_of(texts):
    """What is known of the words of several texts, filled up to the longest."""
    longest = max(len(words) for words in texts)
    vectors = np.zeros((len(texts), longest, VECTORS.shape[1]), np.float32)
    shapes = np.zeros((len(texts), longest, SHAPES), np.float32)
    pieces, starts = [], []
    for row, words in enumerate(texts):
        for at in range(longest):
            starts.append(len(pieces))
            if at >= len(words):
                pieces.append(0)
                continue
            vector = vector_of(words[at])
            if vector is not None:
                vectors[row, at] = vector
            shapes[row, at] = shape_of(words[at], vector is not None)
            pieces += pieces_of(words[at])
    lengths = torch.tensor([len(words) for words in texts])
    return tuple(map(torch.tensor, (vectors, shapes, pieces, starts))) + (lengths,)


NUMBERS = "one two three four five six seven eight nine ten eleven twelve"
VALUES = {word: value + 1 for value, word in enumerate(NUMBERS.split())}
VALUES |= dict(a=1, an=1, another=1, single=1, both=2, couple=2, pair=2, half=0.5, dozen=12)
VALUES |= dict(fifteen=15, twenty=20, thirty=30, forty=40, fifty=50, sixty=60, ninety=90)
FORMS = ["clips", "summary", "teaser", "edit"]
NEAR = 0.9
# Between the pieces of a plan, and behind the last one
PARTING, END = ";", "⏎"


@functools.cache
def value_of(word):
    plain = word.lower().replace(",", ".")
    return VALUES.get(plain) or (float(plain) if re.fullmatch(r"\d+(\.\d+)?", plain) else None)


# These tell nothing of a topic.
COMMON = {*(MODEL / "common.txt").read_text("utf8").split()}
STEM = 4


@functools.cache
def stem_of(word):
    """The same for "swings" and "swing"; nothing for words that tell no topic."""
    own = plain(word).split("'")[0]
    if own in COMMON or not own[:1].isalpha() or value_of(own):
        return None
    return (own[:-1] if len(own) > 3 and own.endswith("s") else own)[:STEM]


def echoes_in(words, of_plan):
    """
    Whether a word stands on both sides, in the plan and in the message; of a plan's words also
    whether their piece is spoken of, and whether another one is.
    """
    stems = [stem_of(word) for word in words]
    sides = {*stems[:of_plan]} & {*stems[of_plan:]} - {None}
    said = [float(stem in sides) for stem in stems]
    pieces, start = [], 0
    for at in range(of_plan):
        if words[at] in (PARTING, END):
            pieces.append((start, at + 1, max(said[start : at + 1])))
            start = at + 1
    together = sum(is_said for _, _, is_said in pieces)
    rows = [[is_said, 0.0, 0.0] for is_said in said]
    for start, end, is_said in pieces:
        for at in range(start, end):
            rows[at][1:] = [is_said, float(together > is_said)]
    return rows


def apart(value, figure):
    return max(-2, min(2, math.log(value / figure) / 2)) if figure else 0


def known_of(words, present, of_plan=0):
    """
    How each figure compares with those of what there is: "45" is near 30 seconds and far from 2
    clips. The first words are those of the plan.
    """
    seconds, count = present.seconds, present.count
    common = [float(present.state == each) for each in STATES]
    common += [float(present.form == each) for each in FORMS]
    common += [math.log(count) / 3, math.log(seconds) / 6 if seconds else 0, float(not seconds)]
    rows = []
    for at, (word, echoes) in enumerate(zip(words, echoes_in(words, of_plan))):
        value, is_of_plan = value_of(word), float(at < of_plan)
        if not value:
            rows.append([*common, 0, 0, 0, 0, 0, is_of_plan, *echoes])
            continue
        is_near = bool(seconds) and abs(math.log(value / seconds)) < NEAR
        figures = [1, math.log(value) / 5, apart(value, seconds), apart(value, count), is_near]
        rows.append([*common, *figures, is_of_plan, *echoes])
    return rows


KNOWN = len(known_of(["a"], Present("none"))[0])
