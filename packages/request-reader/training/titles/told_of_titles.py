"""What is known of each stretch of words that may be a title: src/titles/told-of-titles.ts computes the same."""

import math

import numpy as np

from titles.marked import WORD
from titles.whole_phrases import is_whole, may_begin, may_end
from titles.word_kinds import TOLD_OF_KINDS, told_of_kinds
from words import VECTORS, VECTOR_STEP, WORDS, plain, stem_of

FEWEST_WORDS, MOST_WORDS, MOST_LETTERS = 2, 11, 56
TOLD_OF_SPAN, TOLD_OF_CALLING = 20, 3
TOLD_OF_TITLE = TOLD_OF_SPAN + TOLD_OF_CALLING + TOLD_OF_KINDS
# So surely a story may be called by words that nobody would think of.
LEAST_CALLING = 0.2
MARKS = ",;:.!?…–—"
SIGNS = MARKS + "\"'“”()"


def bare(word):
    return word.strip(SIGNS)


def vector_place(word):
    """Among the vectors, or none"""
    own = plain(word)
    return WORDS.get(own, WORDS.get(own.split("'")[0], -1))


def rarity_of(place):
    return math.log(place + 2) / 11 if place >= 0 else 1.0


def vectors_of(places):
    vectors = VECTORS[places].astype(np.float32) * VECTOR_STEP
    vectors[places < 0] = 0
    return vectors


class SaidSentence:
    def __init__(self, text):
        self.words = WORD.findall(text)
        self.bare = [bare(word) for word in self.words]
        self.places = [vector_place(word) for word in self.bare]
        self.stems = [stem_of(word) for word in self.bare]
        self.is_marked = [word[-1] in MARKS for word in self.words]
        self.is_asking = text.rstrip().endswith("?")


def told_of_one(sentences, at, first, behind, said_in):
    own = sentences[at]
    last = behind - 1
    stems = [stem for stem in own.stems[first:behind] if stem]
    rarities = [rarity_of(own.places[word]) for word in range(first, behind) if own.stems[word]]
    letters = sum(len(word) + 1 for word in own.words[first:behind]) - 1
    count = behind - first
    return [
        first == 0,
        behind == len(own.words),
        first > 0 and own.is_marked[first - 1],
        own.is_marked[last],
        count / 10,
        letters / 50,
        letters > 42,
        len(stems) / 5,
        len(stems) / count,
        max(rarities, default=0),
        sum(rarities) / 5,
        min(3, sum(said_in[stem] > 1 for stem in {*stems})) / 3,
        any(word[:1].isupper() for word in own.bare[max(1, first) : behind] if word[:2] not in ("I", "I'")),
        any(word[:1].isdigit() for word in own.bare[first:behind]),
        sum(own.is_marked[first:last]) / 2,
        at == 0,
        at == len(sentences) - 1,
        at / max(1, len(sentences) - 1),
        own.is_asking,
        len(own.words) / 20,
    ]


class Story:
    """All stretches that may be its title: by sentence, and by their first word and the one behind them"""

    def __init__(self, said):
        self.sentences = sentences = [SaidSentence(text) for text in said]
        said_in = {}
        for sentence in sentences:
            for stem in {*sentence.stems}:
                said_in[stem] = said_in.get(stem, 0) + 1
        self.spans, told = [], []
        for at, own in enumerate(sentences):
            for first in range(len(own.words)):
                if not may_begin(own, first):
                    continue
                for behind in range(first + FEWEST_WORDS, min(first + MOST_WORDS, len(own.words)) + 1):
                    if sum(len(word) + 1 for word in own.words[first:behind]) - 1 > MOST_LETTERS:
                        break
                    if not may_end(own, behind - 1) or not is_whole(own, first, behind):
                        continue
                    # "The idea to sell bicycles?" asks nothing, and "How did you get" neither.
                    is_opening = first == 0 or own.is_marked[first - 1]
                    if own.is_asking and is_opening != own.is_marked[behind - 1]:
                        continue
                    self.spans.append((at, first, behind))
                    told.append(told_of_one(sentences, at, first, behind, said_in))
        self.told = np.array(told, np.float32).reshape(-1, TOLD_OF_SPAN)
        # Where the words of all sentences lie, each sentence behind an empty place and before one
        places, self.starts = [], []
        for sentence in sentences:
            places.append(-1)
            self.starts.append(len(places))
            places += sentence.places
        places.append(-1)
        self.places = np.array(places)

    def told_with(self, calling):
        """Beside all else, how surely people call the story by the likeliest word of each stretch, and by all of them"""
        called = []
        for stems in self.stems():
            own = [calling.get(stem, 0) for stem in stems if stem]
            most = max(own, default=0)
            called.append((most, sum(own), math.log(most + LEAST_CALLING)))
        called = np.array(called, np.float32).reshape(-1, TOLD_OF_CALLING)
        return np.concatenate([self.told, called, told_of_kinds(self.sentences, self.spans)], 1)

    def vectors(self):
        return vectors_of(self.places)

    def stems(self):
        """Those in each stretch"""
        return [self.sentences[at].stems[first:behind] for at, first, behind in self.spans]
