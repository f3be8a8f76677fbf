"""The films that people speak of: what is said in each of their stories, line by line."""

import functools
import re
from pathlib import Path

FOLDER = Path(__file__).parent / "films"


@functools.cache
def stories_of(film):
    """What is said in each story, by its number."""
    stories = {}
    for line in (FOLDER / film).read_text("utf8").splitlines():
        if start := re.match(r"STORY (\d+)", line):
            lines = stories[int(start[1])] = []
        elif said := re.match(r"\d+  (.*)", line):
            lines.append(said[1].strip())
    return {story: " ".join(lines) for story, lines in stories.items()}
