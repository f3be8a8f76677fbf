"""
What kind of story each one is, by its words, too: who wants funny ones gets them by that. `python -m clips.said_kinds`
learns it from `kinds.txt`; src/clips/kinds.ts computes the same.
"""

import functools

import numpy as np
import torch

from clips.films import lines_of
from clips.kinds import rated_stories
from marked_lines import TOKEN
from meanings import direction_of
from saved import save
from words import place_of

DIRECTIONS = 512
# The most frequent ones
WORDS = 8000
# How much a weight costs that isn't needed, of a direction and of a word
RIDGE = np.repeat([1.5, 25.0], [DIRECTIONS, WORDS])


def told_of(line):
    """Where a sentence lies, and which words are said in it"""
    said = np.zeros(WORDS, np.float32)
    places = [place_of(word) for word in TOKEN.findall(line)]
    said[[place for place in places if place is not None and place < WORDS]] = 1
    return np.concatenate([direction_of(line), said])


@functools.cache
def told_of_stories(film):
    """Of each story what its sentences tell on average, as seen from all of the film"""
    stories = {story: [told_of(line) for line in lines.values()] for story, lines in lines_of(film).items()}
    of_film = np.mean([told for own in stories.values() for told in own], 0)
    return {story: np.mean(own, 0) - of_film for story, own in stories.items()}


def learn():
    rated = [each for each in rated_stories() if each[1] in lines_of(each[0])]
    told = np.stack([told_of_stories(film)[story] for film, story, _ in rated])
    figures = np.array([figures for *_, figures in rated], np.float32)
    films = np.array([film for film, *_ in rated])
    for film in {*films}:
        figures[films == film] -= figures[films == film].mean(0)
    # There are more words than stories.
    cheap = told / RIDGE
    weights = (cheap.T @ np.linalg.solve(cheap @ told.T + np.eye(len(told)), figures)).T
    # Each kind differs as much from story to story as any other one.
    weights /= (told @ weights.T).std(0)[:, None]
    save({"weight": torch.tensor(weights, dtype=torch.float)}, "said-kinds")


if __name__ == "__main__":
    learn()
