"""
What kind of story each one is: people ask for something funny, for what teaches them something, and for nothing
sad. `python -m clips.kinds` learns it from `kinds.txt`; src/clips/kinds.ts computes the same.
"""

import functools
import re
from pathlib import Path

import numpy as np
import torch

from clips.films import lines_of
from meanings import direction_of
from saved import save, saved

# Funny, sad, touching, useful, exciting, and what makes people want to come
KINDS = 6
FILE = Path(__file__).parent / "kinds.txt"
# How much a weight costs that isn't needed
RIDGE = 1.0


def rated_stories():
    """From 0 to 3, how much of each kind a story is"""
    film = None
    for line in FILE.read_text("utf8").splitlines():
        if line.startswith("film "):
            film = line[5:]
        elif rated := re.fullmatch(r"(\d+) (\d{6})", line):
            yield film, int(rated[1]), [int(figure) for figure in rated[2]]


@functools.cache
def meanings_of(film):
    """Of each story where its sentences lie on average, as seen from all of the film"""
    stories = {story: [direction_of(line) for line in lines.values()] for story, lines in lines_of(film).items()}
    of_film = np.mean([direction for directions in stories.values() for direction in directions], 0)
    return {story: np.mean(directions, 0) - of_film for story, directions in stories.items()}


def learn():
    rated = [each for each in rated_stories() if each[1] in lines_of(each[0])]
    told = np.stack([meanings_of(film)[story] for film, story, _ in rated])
    figures = np.array([figures for *_, figures in rated], np.float32)
    figures -= figures.mean(0)
    weights = np.linalg.solve(told.T @ told + RIDGE * np.eye(told.shape[1]), told.T @ figures).T
    # Each kind differs as much from story to story as any other one.
    weights /= (told @ weights.T).std(0)[:, None]
    save({"weight": torch.tensor(weights, dtype=torch.float)}, "kinds")


@functools.cache
def weights():
    return saved("kinds")["weight"].numpy()


@functools.cache
def kinds_of(film):
    return {story: weights() @ meaning for story, meaning in meanings_of(film).items()}


if __name__ == "__main__":
    learn()
