"""Talks with what people would ask for of them: see README.md."""

from dataclasses import dataclass
from pathlib import Path

import torch

STORIES = Path(__file__).parent / "stories"
PARTING = " ; "


@dataclass
class Talk:
    sentences: list[str]
    # The story of each sentence
    stories: torch.Tensor
    wishes: list[str]
    # For each wish, which stories answer it
    answers: torch.Tensor
    # What isn't in it
    absent: list[str]


def read_talk(lines):
    stories, wishes, absent, story = [], [], [], []
    for line in lines:
        told = line[2:].strip()
        if line.startswith(">"):
            stories.append(story)
            wishes += [(wish, [len(stories)]) for wish in told.split(PARTING) if wish]
            story = []
        elif line.startswith("* "):
            wish, numbers = told.rsplit(" | ", 1)
            wishes.append((wish, [int(number) for number in numbers.split(",")]))
        elif line.startswith("- "):
            absent += told.split(PARTING)
        elif line and not line.startswith("~ "):
            story.append(line)
    answers = torch.zeros(len(wishes), len(stories))
    for row, (_, numbers) in enumerate(wishes):
        answers[row, [number - 1 for number in numbers]] = 1
    places = torch.tensor([place for place, own in enumerate(stories) for _ in own])
    return Talk(sum(stories, []), places, [wish for wish, _ in wishes], answers, absent)


def read_talks(paths=None):
    texts = [path.read_text("utf8") for path in paths or sorted(STORIES.glob("*.txt"))]
    talks = [talk for text in texts for talk in ("\n" + text).split("\n== ")[1:]]
    return [read_talk(talk.split("\n")[1:]) for talk in talks]
