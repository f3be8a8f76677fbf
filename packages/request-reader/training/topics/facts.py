"""What each word of a topic has to do with each story of a talk: src/topics/word-facts.ts finds the same."""

import functools
import math

import numpy as np

from topics.associations import directions
from topics.stems import common_stems, stems_in

OPENING_SENTENCES = 2
LEAST_WEIGHT, WEIGHT_OF_UNSAID = 0.02, 0.8
MOST_WORDS, RELATED_WORDS = 10, 6
FACTS = 10

associations = functools.cache(directions)


def direction_of(stem):
    places, table = associations()
    return table[places[stem]] if stem in places else None


class Story:
    """The stems of a story: how often each is said, which it begins with, and which follow one another"""

    def __init__(self, sentences):
        told = [stems_in(text) for text in sentences]
        self.said = {}
        for stem in sum(told, []):
            self.said[stem] = self.said.get(stem, 0) + 1
        self.opening = {*sum(told[:OPENING_SENTENCES], [])}
        self.pairs = {pair for own in told for pair in zip(own, own[1:])}


def weights_of(stories):
    """The fewer stories say a word, the better it tells which one is meant."""
    said_in = {}
    for story in stories:
        for stem in story.said:
            said_in[stem] = said_in.get(stem, 0) + 1
    most = math.log(max(2, len(stories)))
    return {stem: max(LEAST_WEIGHT, math.log(len(stories) / count) / most) for stem, count in said_in.items()}


class Told:
    """The stories of a talk, and what tells them apart"""

    def __init__(self, stories):
        self.stories = [Story(sentences) for sentences in stories]
        self.weights = weights_of(self.stories)
        self.related = functools.cache(self.related_to)
        known = [[stem for stem in story.said if direction_of(stem) is not None] for story in self.stories]
        self.directions = [
            np.stack([self.weights[stem] * direction_of(stem) for stem in own] or [0 * associations()[1][0]])
            for own in known
        ]

    def related_to(self, stem):
        """How near the nearest words of each story are: the nearest, the next one, and some together"""
        direction = direction_of(stem)
        if direction is None or stem in common_stems():
            return np.zeros((len(self.stories), 3), np.float32)
        near = [np.sort(own @ direction)[::-1][:RELATED_WORDS] for own in self.directions]
        return np.stack([[own[0], own[1] if len(own) > 1 else 0, own.sum()] for own in near])

    def said(self, stem, neighbours):
        weight = self.weights.get(stem)
        if weight is None:
            return np.zeros((len(self.stories), 4), np.float32)
        return np.array([
            [
                weight * (stem in story.said),
                weight * (stem in story.opening),
                weight * (story.said.get(stem, 0) > 1),
                any(pair in story.pairs for pair in neighbours),
            ]
            for story in self.stories
        ])

    def facts_of(self, topic):
        """Of its words, by stories; with their stems"""
        stems = stems_in(topic)
        if len(stems) > MOST_WORDS:
            stems = [stem for stem in stems if stem not in common_stems()][:MOST_WORDS]
        rows = []
        for at, stem in enumerate(stems):
            neighbours = [*zip(stems[at - 1 : at], [stem]), *zip([stem], stems[at + 1 : at + 2])]
            common = [self.weights.get(stem, WEIGHT_OF_UNSAID), stem not in self.weights, stem in common_stems()]
            shared = np.tile(np.array(common, np.float32), (len(self.stories), 1))
            rows.append(np.concatenate([self.said(stem, neighbours), self.related(stem), shared], 1))
        return np.array(rows, np.float32).reshape(-1, len(self.stories), FACTS), stems
