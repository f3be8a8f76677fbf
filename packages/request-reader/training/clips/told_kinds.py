"""
What kind of story each one is, for whoever orders the funniest ones. `python -m clips.told_kinds` learns it from
`told_kinds.txt` and from `kinds.txt`; src/clips/told-kinds.ts computes the same.
"""

import re
from pathlib import Path

import numpy as np
import torch

from clips.films import lines_of
from clips.kinds import rated_stories
from marked_lines import TOKEN
from meanings import direction_of, find_directions
from saved import save
from words import place_of

TALKS = Path(__file__).parents[3] / "meaning/training/stories"
FILE = Path(__file__).with_suffix(".txt")
# Funny, sad, touching, useful, exciting, a mishap, a beginning, about a customer
LETTERS = "FSTUEMBC"
# Only the first ones are marked there.
KINDS_BEFORE = 5
WORTH_OF_MARKS = 4.0
# The most frequent ones
WORDS = 8000
# How much each counts: where the first sentence lies, and of each word how often it is said, whether it is, and
# whether a story begins with it
OPENING, SHARE, SAID, OPENED = 0.4, 0.25, 0.08, 0.1
RIDGE = 1.5


def said_in(line):
    said = np.zeros(WORDS, np.float32)
    places = [place_of(word) for word in TOKEN.findall(line)]
    said[[place for place in places if place is not None and place < WORDS]] = 1
    return said


def told_of(lines):
    said = np.stack([said_in(line) for line in lines])
    directions = [direction_of(line) for line in lines]
    words = [SHARE * said.mean(0), SAID * said.max(0), OPENED * said[0]]
    return np.concatenate([np.mean(directions, 0), OPENING * directions[0], *words])


def talks():
    """The stories of the talks from which the encoder has learnt, by their titles"""
    found = {}
    for path in sorted(TALKS.glob("*.txt")):
        for talk in path.read_text("utf8").split("== ")[1:]:
            title, told = talk.split("\n", 1)
            stories = re.split(r"(?:^[>*~-] .*\n?)+", told, flags=re.MULTILINE)
            found[title] = [story.strip().splitlines() for story in stories if story.strip()]
    return found


def marked_films():
    """Of each film its stories, and from 0 to 2 how much of each kind they are"""
    of_talks = talks()
    for line in FILE.read_text("utf8").splitlines():
        name, marks = line.rsplit(" | ", 1)
        form, name = name.split(" ", 1)
        stories = of_talks[name] if form == "talk" else [[*own.values()] for own in lines_of(name).values()]
        found = [dict(re.findall(r"(\D)(\d)", story)) for story in marks.split()]
        yield stories, np.array([[float(own.get(kind, 0)) for kind in LETTERS] for own in found], np.float32)


def rated_films():
    rated = {}
    for film, story, figures in rated_stories():
        if story in lines_of(film):
            rated.setdefault(film, []).append(([*lines_of(film)[story].values()], figures[:KINDS_BEFORE]))
    for stories in rated.values():
        told, figures = zip(*stories)
        yield told, np.array(figures, np.float32)


def solved(films):
    """The weights that tell most, where each is cheap that isn't needed: there are more words than stories."""
    told = np.concatenate([told * worth**0.5 for told, _, worth in films])
    wanted = np.concatenate([figures * worth**0.5 for _, figures, worth in films])
    return told.T @ np.linalg.solve(told @ told.T + RIDGE * np.eye(len(told), dtype=np.float32), wanted)


def learn():
    marked, rated = [*marked_films()], [*rated_films()]
    find_directions([line for stories, _ in [*marked, *rated] for story in stories for line in story])
    beside = lambda figures: figures - figures.mean(0)
    films = [
        (beside(np.stack([told_of(story) for story in stories]).astype(np.float32)), beside(figures), worth)
        for group, worth in ((marked, WORTH_OF_MARKS), (rated, 1.0))
        for stories, figures in group
    ]
    all_alike = [(told, figures[:, :KINDS_BEFORE], worth) for told, figures, worth in films]
    others = [(told, figures[:, KINDS_BEFORE:], worth) for told, figures, worth in films[: len(marked)]]
    weights = np.concatenate([solved(all_alike), solved(others)], 1).T
    # Each kind differs as much from story to story as any other one.
    weights /= (np.concatenate([told for told, *_ in films]) @ weights.T).std(0)[:, None]
    save({"weight": torch.tensor(weights, dtype=torch.float)}, "told-kinds")


if __name__ == "__main__":
    learn()
