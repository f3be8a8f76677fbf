"""Requests with marks, and the many ways in which people might have typed them."""

import random
import re
from pathlib import Path

PARTS = ["none", "wanted", "unwanted", "count"]
FORMS = ["clips", "summary", "teaser", "edit", "nothing", "unsaid"]
MARKS = {"w": "wanted", "x": "unwanted", "n": "count"}
MARK = re.compile(r"\{([wxn]):([^{}]+)\}")
# src/tokens.ts parts texts in the same way.
TOKEN = re.compile(r"[^\W\d_]+(?:['’][^\W\d_]+)*|\d+(?:[.,:]\d+)*|[^\w\s]")

# What the application itself shows and sends has to be read without fail.
WEIGHTS = {"application": 12, "replies-of-the-application": 12, "other-languages": 12}
SINGLE = {"a", "an", "one", "1", "single", "a single", "one single"}
NUMBERS = "two three four five six seven eight nine ten twelve".split()


class Request:
    """A text with its marked passages, each as (start, end, part)."""

    def __init__(self, form, text, passages):
        self.form, self.text, self.passages = form, text, passages

    def tokens(self):
        """The words with the part that each plays."""
        words, parts = [], []
        for match in TOKEN.finditer(self.text):
            part = "none"
            for start, end, name in self.passages:
                if match.start() < end and match.end() > start:
                    part = name
            words.append(match.group())
            parts.append(part)
        return words, parts


def read_line(line):
    form, marked = line.split(" | ", 1)
    text, passages, at = "", [], 0
    for match in MARK.finditer(marked):
        text += marked[at : match.start()]
        passages.append((len(text), len(text) + len(match[2]), MARKS[match[1]]))
        text += match[2]
        at = match.end()
    text += marked[at:]
    counts = [text[start:end].lower() for start, end, part in passages if part == "count"]
    # "One video" says what it is to be, and not how many.
    if form not in ("clips", "unsaid") and len(counts) == 1 and counts[0] in SINGLE:
        passages = [passage for passage in passages if passage[2] != "count"]
    return Request(form, text, passages)


def read_requests(folder):
    requests = []
    for path in sorted(Path(folder).glob("*.txt")):
        lines = path.read_text("utf8").splitlines()
        read = [read_line(line) for line in lines if " | " in line]
        requests += read * WEIGHTS.get(path.stem, 1)
    return requests


def topics_by_length(requests):
    """All marked topics, by their number of words: one may stand for another of its length."""
    topics = {}
    for request in requests:
        for start, end, part in request.passages:
            if part != "count":
                topic = request.text[start:end]
                topics.setdefault(min(len(topic.split()), 4), []).append(topic)
    return topics


def with_other_topics(request, topics, chance):
    text, passages, at = "", [], 0
    for start, end, part in request.passages:
        text += request.text[at:start]
        said = request.text[start:end]
        if part == "count" and chance.random() < 0.5:
            if said.isdigit():
                said = str(chance.choice([2, 3, 4, 5, 6, 7, 8, 10, 12]))
            elif said.lower() in NUMBERS:
                said = chance.choice(NUMBERS)
        elif part != "count" and chance.random() < 0.6:
            said = chance.choice(topics[min(len(said.split()), 4)])
        passages.append((len(text), len(text) + len(said), part))
        text += said
        at = end
    return Request(request.form, text + request.text[at:], passages)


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
    """The words and their parts as somebody else might have typed them."""
    if chance.random() < 0.6:
        request = with_other_topics(request, topics, chance)
    words, parts = request.tokens()
    # The application joins lines by these signs.
    joint = chance.choice([";", ";", "•", "⏎"])
    words = [joint if word == "⏎" else word for word in words]
    if chance.random() < 0.35:
        words = [word.lower() for word in words]
    if chance.random() < 0.2:
        kept = [at for at, word in enumerate(words) if word not in ",.;:!⏎"]
        words, parts = [words[at] for at in kept], [parts[at] for at in kept]
    if words and chance.random() < 0.25:
        at = chance.randrange(len(words))
        if len(words[at]) > 4 and words[at].isalpha():
            words[at] = with_slip(words[at], chance)
    return words, parts, request.form
