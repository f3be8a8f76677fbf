"""In which order an editor leaves out the sentences of stories: see README.md."""

import re
from pathlib import Path

from clips.films import lines_of

FOLDER = Path(__file__).parent / "orders"
STEP = re.compile(r"\([^)]*\)|\d+")


def orders_in(path):
    """Of each story its film, what is said in it, and the places of the sentences that go together, in turn"""
    film = None
    for line in path.read_text("utf8").splitlines():
        head, _, steps = line.strip().partition(":")
        if line.startswith("film "):
            film = line[5:].strip()
        elif steps:
            said = lines_of(film)[int(head)]
            places = {number: at for at, number in enumerate(said)}
            groups = [[places[int(each)] for each in re.findall(r"\d+", step)] for step in STEP.findall(steps)]
            yield film, [*said.values()], groups


def all_orders():
    return [order for path in sorted(FOLDER.glob("*.txt")) for order in orders_in(path)]
