"""Requests with marks, and the many ways in which people might have typed them."""

import random
import re
from pathlib import Path

PARTS = ["none", "wanted", "unwanted", "count"]
MANNERS = ["none", "length", "other", "some"]
FORMS = ["clips", "summary", "teaser", "edit", "nothing", "unsaid"]
MARKS = {
    "w": "wanted",
    "x": "unwanted",
    "n": "count",
    "s": "some",
    "l": "length",
    "o": "other",
}
MARK = re.compile(r"\{([wxnslo]):([^{}]+)\}")
TOPICS = ("wanted", "unwanted", "some")
# src/tokens.ts parts texts in the same way.
TOKEN = re.compile(r"[^\W\d_]+(?:['’][^\W\d_]+)*|\d+(?:[.,:]\d+)*|[^\w\s]")

# What the application itself shows and sends has to be read without fail.
WEIGHTS = {"application": 12, "replies-of-the-application": 12, "other-languages": 12}
SINGLE = {"a", "an", "one", "1", "single", "a single", "one single"}
NUMBERS = "two three four five six seven eight nine ten twelve".split()


class Request:
    """
    A text with its marked passages, each as (start, end, mark). Whether it wants a single clip is
    None where that is unknown; the older requests don't tell how the videos are to be.
    """

    def __init__(self, form, text, passages, is_single, has_manners):
        self.form, self.text, self.passages = form, text, passages
        self.is_single, self.has_manners = is_single, has_manners

    def with_text(self, text, passages):
        return Request(self.form, text, passages, self.is_single, self.has_manners)

    def tokens(self):
        """The words, each with the mark that it has."""
        words, marks = [], []
        for match in TOKEN.finditer(self.text):
            mark = "none"
            for start, end, name in self.passages:
                if match.start() < end and match.end() > start:
                    mark = name
            words.append(match.group())
            marks.append(mark)
        return words, marks


def part_of(mark):
    """What only some clips are to show is wanted as well."""
    return "wanted" if mark == "some" else mark if mark in PARTS else "none"


def manner_of(mark):
    return mark if mark in MANNERS else "none"


def is_single(form, counts):
    """Whether one clip is wanted, which `clip` says without a number."""
    if counts:
        return len(counts) == 1 and counts[0] in SINGLE
    return None if form == "clips" else form == "clip"


def read_line(line, has_manners):
    form, marked = line.split(" | ", 1)
    text, passages, at = "", [], 0
    for match in MARK.finditer(marked):
        text += marked[at : match.start()]
        passages.append((len(text), len(text) + len(match[2]), MARKS[match[1]]))
        text += match[2]
        at = match.end()
    text += marked[at:]
    counts = [text[start:end].lower() for start, end, mark in passages if mark == "count"]
    single = is_single(form, counts) if form in ("clip", "clips") else None
    if has_manners and form == "clips":
        single = bool(single)
    form = "clips" if form == "clip" else form
    # "One video" says what it is to be, and not how many.
    if form not in ("clips", "unsaid") and len(counts) == 1 and counts[0] in SINGLE:
        passages = [passage for passage in passages if passage[2] != "count"]
    return Request(form, text, passages, single, has_manners)


def read_requests(folder):
    """Those in the folder `whole` tell everything, also how the videos are to be."""
    requests = []
    for path in sorted(Path(folder).rglob("*.txt")):
        lines = path.read_text("utf8").splitlines()
        has_manners = path.parent.name == "whole"
        read = [read_line(line, has_manners) for line in lines if " | " in line]
        requests += read * WEIGHTS.get(path.stem, 2 if has_manners else 1)
    return requests


def topics_by_length(requests):
    """All marked topics, by their number of words: one may stand for another of its length."""
    topics = {}
    for request in requests:
        for start, end, mark in request.passages:
            if mark in TOPICS:
                topic = request.text[start:end]
                topics.setdefault(min(len(topic.split()), 4), []).append(topic)
    return topics


def with_other_topics(request, topics, chance):
    text, passages, at = "", [], 0
    for start, end, mark in request.passages:
        text += request.text[at:start]
        said = request.text[start:end]
        if mark == "count" and chance.random() < 0.5:
            if said.isdigit():
                said = str(chance.choice([2, 3, 4, 5, 6, 7, 8, 10, 12]))
            elif said.lower() in NUMBERS:
                said = chance.choice(NUMBERS)
        elif mark in TOPICS and chance.random() < 0.6:
            said = chance.choice(topics[min(len(said.split()), 4)])
        passages.append((len(text), len(text) + len(said), mark))
        text += said
        at = end
    return request.with_text(text + request.text[at:], passages)


def with_slip(word, chance):
    at = chance.randrange(1, len(word) - 1)
    return chance.choice(
        [
            word[:at] + word[at + 1 :],
            word[:at] + word[at + 1] + word[at] + word[at + 2 :],
            word[: at + 1] + word[at:],
        ]
    )


def varied(request, topics, chance):
    """The words and their marks as somebody else might have typed them."""
    if chance.random() < 0.6:
        request = with_other_topics(request, topics, chance)
    words, marks = request.tokens()
    # The application joins lines by these signs.
    joint = chance.choice([";", ";", "•", "⏎"])
    words = [joint if word == "⏎" else word for word in words]
    if chance.random() < 0.35:
        words = [word.lower() for word in words]
    if chance.random() < 0.2:
        kept = [at for at, word in enumerate(words) if word not in ",.;:!⏎"]
        words, marks = [words[at] for at in kept], [marks[at] for at in kept]
    if words and chance.random() < 0.25:
        at = chance.randrange(len(words))
        if len(words[at]) > 4 and words[at].isalpha():
            words[at] = with_slip(words[at], chance)
    return words, marks, request
