"""Talks with the topics that somebody could ask for: see README.md."""

from dataclasses import dataclass
from pathlib import Path

import torch

TALKS = Path(__file__).parent / "talks"


@dataclass
class Talk:
    sentences: list[str]
    # Those that somebody speaks of
    topics: list[str]
    # For each topic, which sentences belong to its stories
    is_about: torch.Tensor


def read_talk(path):
    stories = [story.split("\n") for story in path.read_text().strip().split("\n\n")]
    numbers = [number for number, story in enumerate(stories, 1) for _ in story]
    topics, is_about = [], []
    for line in path.with_suffix(".topics").read_text().strip().split("\n"):
        topic, told = line.rsplit(" | ", 1)
        if told == "none":
            continue
        own = {int(number) for number in told.split(",")}
        topics.append(topic)
        is_about.append([number in own for number in numbers])
    return Talk(sum(stories, []), topics, torch.tensor(is_about))


def read_talks():
    return [read_talk(path) for path in sorted(TALKS.glob("*.txt"))]
