"""The films that people speak of: what is said in each of their stories, line by line."""

import functools
import re
from pathlib import Path

FOLDER = Path(__file__).parent / "films"


@functools.cache
def lines_of(film):
    """What is said in each line of each story, by their numbers."""
    stories = {}
    for line in (FOLDER / film).read_text("utf8").splitlines():
        if start := re.match(r"STORY (\d+)", line):
            lines = stories[int(start[1])] = {}
        elif said := re.match(r"(\d+)  (.*)", line):
            lines[int(said[1])] = said[2].strip()
    return stories


@functools.cache
def stories_of(film):
    """What is said in each story, by its number."""
    return {story: " ".join(lines.values()) for story, lines in lines_of(film).items()}
