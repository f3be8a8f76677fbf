"""Later messages with marks, what there was when they were written, and how others might have typed them."""

import math
import re
from pathlib import Path

from marked_requests import TOKEN, with_slip

# The order counts: src/messages knows the same.
MARKS = ["none", *"nmltbgkfzrpwxso"]
ACTS = "change more others tool order go price place state ask chat".split()
FORMS = ["clips", "summary", "teaser", "edit"]
ACTS += ["summary", "teaser", "edit", "clips"]
ACTS += "upright wide square fast professional tight slow back".split()
ACTS += "words captions given title frame cut delete join sequence sound ways".split()
QUESTIONS = "again later private best post able half".split()
ACTS += QUESTIONS
# Lines outside of `whole` don't know the last two marks, nor kinds of questions: these may be either.
EITHER = {"none": "none/o", "n": "n/s"}
STATES = ["none", "plan", "made"]
MARK = re.compile(r"\{([a-z]):([^{}]+)\}")
TOPICS = "wx"

NUMBERS = "one two three four five six seven eight nine ten eleven twelve"
VALUES = {word: value + 1 for value, word in enumerate(NUMBERS.split())}
VALUES |= dict(a=1, an=1, another=1, single=1, both=2, couple=2, pair=2, half=0.5, dozen=12)
VALUES |= dict(fifteen=15, twenty=20, thirty=30, forty=40, fifty=50, sixty=60, ninety=90)
NEAR = 0.9


class Present:
    """What there is: `plan 3 clips 30 s`, `made summary 200 s`, `none`."""

    def __init__(self, text):
        self.state, *others = text.split()
        self.form = next(("clips" if word == "clip" else word for word in others if word[0].isalpha() and word != "s"), None)
        numbers = [float(word) for word in others if word[0].isdigit()]
        self.count = numbers[0] if self.form == "clips" and numbers else 1
        self.seconds = numbers[-1] if numbers and others[-1] == "s" else None


def read_line(line, is_whole):
    """What there is, what the message does, its words, and what each of them counts for."""
    present, acts, marked = line.split(" | ", 2)
    text, passages, at = "", [], 0
    for match in MARK.finditer(marked):
        text += marked[at : match.start()]
        passages.append((len(text), len(text) + len(match[2]), match[1]))
        text, at = text + match[2], match.end()
    text += marked[at:]
    words, marks = [], []
    for match in TOKEN.finditer(text):
        inside = [mark for start, end, mark in passages if match.start() < end and match.end() > start]
        words.append(match.group())
        mark = inside[0] if inside else "none"
        marks.append(mark if is_whole else EITHER.get(mark, mark))
    return Present(present), acts.split("+"), words, marks


def read_blocks(folder, is_whole, size=25):
    """Neighbouring lines can tell one story: whoever keeps some to judge by keeps whole blocks."""
    blocks = []
    for path in sorted(Path(folder).glob("*.txt")):
        lines = [line for line in path.read_text("utf8").splitlines() if line.count(" | ") >= 2]
        messages = [message for message in (read_line(line, is_whole) for line in lines) if message[2]]
        blocks += [messages[at : at + size] for at in range(0, len(messages), size)]
    return blocks


def value_of(word):
    plain = word.lower().replace(",", ".")
    return VALUES.get(plain) or (float(plain) if re.fullmatch(r"\d+(\.\d+)?", plain) else None)


def apart(value, figure):
    return max(-2, min(2, math.log(value / figure) / 2)) if figure else 0


def known_of(words, present):
    """How each figure compares with those of what there is: "45" is near 30 seconds and far from 2 clips."""
    seconds, count = present.seconds, present.count
    common = [float(present.state == each) for each in STATES]
    common += [float(present.form == each) for each in FORMS]
    common += [math.log(count) / 3, math.log(seconds) / 6 if seconds else 0, float(not seconds)]
    rows = []
    for word in words:
        value = value_of(word)
        if not value:
            rows.append([*common, 0, 0, 0, 0, 0])
            continue
        is_near = bool(seconds) and abs(math.log(value / seconds)) < NEAR
        rows.append(
            [*common, 1, math.log(value) / 5, apart(value, seconds), apart(value, count), is_near]
        )
    return rows


def topics_by_length(messages):
    """All marked topics, by their number of words: one may stand for another of its length."""
    topics = {}
    for _, _, words, marks in messages:
        for start, end in passages_in(marks):
            topics.setdefault(end - start, []).append(words[start:end])
    return topics


def passages_in(marks):
    start = 0
    for at in range(1, len(marks) + 1):
        if at == len(marks) or marks[at] != marks[start]:
            if marks[start] in TOPICS:
                yield start, at
            start = at


def varied(message, topics, chance):
    """The same message as somebody else might have typed it."""
    present, acts, words, marks = message
    words, marks = [*words], [*marks]
    for start, end in passages_in(marks):
        if chance.random() < 0.35:
            words[start:end] = chance.choice(topics[end - start])
    if chance.random() < 0.3:
        words = [word.lower() for word in words]
    if chance.random() < 0.2:
        kept = [at for at, word in enumerate(words) if word not in ",.;:!"] or range(len(words))
        words, marks = [words[at] for at in kept], [marks[at] for at in kept]
    at = chance.randrange(len(words))
    if chance.random() < 0.2 and len(words[at]) > 4 and words[at].isalpha():
        words[at] = with_slip(words[at], chance)
    return present, acts, words, marks
