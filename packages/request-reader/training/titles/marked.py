"""What editors would call each story, in its own words: see README.md."""

import re
from pathlib import Path

from clips.films import lines_of

FOLDER = Path(__file__).parent / "chosen"
JUDGED = Path(__file__).parent / "judged.txt"
# As src/titles/told-of-titles.ts parts a sentence
WORD = re.compile(r"\S+")


def plain(word):
    return re.sub(r"[^\w]", "", word.lower())


def place_of(title, sentences):
    """The sentence, and where in it the title begins and ends"""
    words = [plain(word) for word in WORD.findall(title) if plain(word)]
    for at, sentence in enumerate(sentences):
        said = [plain(word) for word in WORD.findall(sentence)]
        for first in range(len(said) - len(words) + 1):
            if said[first : first + len(words)] == words:
                return at, first, first + len(words)
    return None


def chosen_in(path):
    film = None
    for line in path.read_text("utf8").splitlines():
        if line.startswith("film "):
            film = line[5:].strip()
        elif told := re.match(r"(\d+) (.+)", line):
            story = int(told[1])
            sentences = [*lines_of(film)[story].values()]
            places = [place_of(title, sentences) for title in told[2].split("|")]
            if any(places):
                yield (film, story), sentences, [place for place in places if place]


def judged_in(path):
    """Each story with its best titles, those that are no worse than others, and those that it must not have"""
    for story in path.read_text("utf8").split("\n\n"):
        lines = story.strip().splitlines()[1:]
        sentences = [line for line in lines if line[:2] not in ("+ ", ". ", "- ")]
        found = {sign: [place_of(line[2:], sentences) for line in lines if line[:2] == f"{sign} "] for sign in "+.-"}
        yield sentences, *([place for place in places if place] for places in found.values())


def all_judged():
    return [*judged_in(JUDGED)]


def all_chosen():
    return [story for path in sorted(FOLDER.glob("*.txt")) for story in chosen_in(path)]
