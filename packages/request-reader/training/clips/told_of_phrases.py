"""What phrases have to do with each story: src/clips/told-of-phrases.ts computes the same."""

import numpy as np

from clips.nearness import nearness_of
from clips.said_words import stems_in

# How much of a phrase is said, and how near it is to what is said
TOLD_OF_PHRASE = 8
NEARNESS = 4
STEP = 4


def beside_others(values):
    """Of each story, and how much more than of any other one"""
    others = [np.delete(values, at).max(initial=-np.inf) for at in range(len(values))]
    return np.stack([values, np.where(np.isfinite(others), values - others, 0)], 1)


def share_said(phrase, stories):
    """How much of a phrase each story says: what the fewest of them say counts most."""
    said = np.array([[stem in stems_in(story.said) for stem in sorted(stems_in(phrase))] for story in stories], float)
    weights = 1 / said.sum(0).clip(1)
    return said @ weights / weights.sum()


def told_of_phrases(count, kinds, film, stories):
    """By story and word, of each kind of phrase"""
    told = np.zeros((len(stories), count, TOLD_OF_PHRASE), np.float32)
    for kind, phrases in enumerate(kinds):
        for first, behind, text in phrases:
            of_lines = nearness_of(text, film)
            near = np.array([of_lines[story.lines].max() for story in stories]) / STEP
            for at, values in ((0, share_said(text, stories)), (NEARNESS, near)):
                told[:, first:behind, at + 2 * kind : at + 2 * kind + 2] = beside_others(values)[:, None]
    return told
