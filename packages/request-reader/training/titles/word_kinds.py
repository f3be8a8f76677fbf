"""Of which kinds the words in and beside a title are: src/titles/word-kinds.ts computes the same."""

import json

import numpy as np

from words import MODEL, plain

KINDS = {kind: {*words.split()} for kind, words in json.loads((MODEL / "word-kinds.json").read_text()).items()}
TELLING = [*KINDS].index("telling")
FEW = 3
TOLD_OF_KINDS = 5 * len(KINDS) + 1


def kinds_of(word):
    own = plain(word)
    return [own in words or own.split("'")[0] in words for words in KINDS.values()]


def told_of_kinds(sentences, spans):
    """The word before each stretch, its first and its last one, the one behind it, and how many are in it"""
    kinds = [np.array([kinds_of(word) for word in own.bare], np.float32) for own in sentences]
    up_to = [np.concatenate([np.zeros((1, len(KINDS))), own.cumsum(0)]) for own in kinds]
    none, told = np.zeros(len(KINDS)), []
    for at, first, behind in spans:
        own, marked = kinds[at], sentences[at].is_marked
        before = none if first == 0 or marked[first - 1] else own[first - 1]
        following = none if behind == len(own) or marked[behind - 1] else own[behind]
        within = (up_to[at][behind] - up_to[at][first]) / FEW
        telling = up_to[at][-1][TELLING] / FEW
        told.append(np.concatenate([before, own[first], own[behind - 1], following, within, [telling]]))
    return np.array(told, np.float32).reshape(-1, TOLD_OF_KINDS)
