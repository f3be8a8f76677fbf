"""How near a phrase is to each line of a film: packages/meaning/src/likeness.ts computes the same."""

import functools

import numpy as np

from clips.films import lines_of
from meanings import direction_of

SHARE_OF_THEME = 0.5
USUAL_LIKENESS, USUAL_SPREAD = 0.14, 0.06


@functools.cache
def talk_of(film):
    """Where each of its lines lies, where all of them do together, and how much of that is left in each"""
    talk = np.stack([direction_of(line) for lines in lines_of(film).values() for line in lines.values()])
    theme = talk.mean(0)
    theme /= np.linalg.norm(theme)
    return talk, theme, talk @ theme


@functools.cache
def nearness_of(phrase, film):
    """By the numbers of its lines, which count from 1"""
    talk, theme, of_theme = talk_of(film)
    topic = direction_of(phrase)
    length = np.sqrt(1 - (1 - (1 - SHARE_OF_THEME) ** 2) * of_theme**2)
    own = (talk @ topic - SHARE_OF_THEME * of_theme * (topic @ theme)) / length
    return np.array([0.0, *(own - USUAL_LIKENESS) / USUAL_SPREAD], np.float32)
