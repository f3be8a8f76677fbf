"""What a network is told of several messages, and what it may find in them."""

import torch

from marked_lines import ACTS, FIRST, FORMS, LATEST, MARKS, OLDER_QUESTIONS
from words import END, KNOWN, entries_of, known_of

UNKNOWN = -1

# What a word may count for, where a line tells less than the latest ones do.
LOOSER = {
    "without-plans": {"s": "s/e", "o": "o/e"},
    "requests": {"none": "none/f/z/s/e", "n": "n/s/e", "l": "l/t/b/none", "o": "o/e/f/z/none"},
}


def marks_of(mark, kind):
    return LOOSER.get(kind, {}).get(mark, mark)


def acts_of_request(form, *single):
    """A request tells its form, and nothing of looks and questions."""
    told = torch.full((len(ACTS),), float(UNKNOWN))
    for act in ["change", "more", "others", "tool", *FORMS, *FIRST]:
        told[ACTS.index(act)] = 0
    told[ACTS.index("order")] = {"nothing": 0, "unsaid": UNKNOWN}.get(form, 1)
    for act in [*single, *([form] if form in ("summary", "teaser", "edit", "unsaid") else [])]:
        told[ACTS.index(act)] = 1
    return told


def acts_of(message):
    if message.kind == "requests":
        return acts_of_request(*message.acts)
    told = torch.zeros(len(ACTS))
    told[[ACTS.index(act) for act in message.acts]] = 1
    if message.kind == "first":
        return told
    if message.present.state == "none":
        told[[ACTS.index(act) for act in FIRST]] = UNKNOWN
    if message.kind == "planned":
        return told
    told[[ACTS.index(act) for act in LATEST]] = UNKNOWN
    is_question = bool(set(message.acts) & {"ask", "price", "place", "state"})
    for act in OLDER_QUESTIONS:
        # The latest lines part these more finely.
        if is_question and (act not in message.acts or act == "able"):
            told[ACTS.index(act)] = UNKNOWN
    return told


def batch_of(messages):
    plans = [
        message.plan and (message.plan[0] + [END], message.plan[1] + ["none"])
        for message in messages
    ]
    texts = [(plan[0] if plan else []) + message.words for plan, message in zip(plans, messages)]
    *entries, lengths = entries_of(texts)
    known = torch.zeros(len(messages), int(lengths.max()), KNOWN)
    marks = torch.zeros(*known.shape[:2], len(MARKS))
    opens = torch.full(known.shape[:2], float(UNKNOWN))
    for row, (message, plan, words) in enumerate(zip(messages, plans, texts)):
        of_plan = len(plan[0]) if plan else 0
        known[row, : len(words)] = torch.tensor(known_of(words, message.present, of_plan))
        for at, mark in enumerate(plan[1] if plan else []):
            marks[row, at, [MARKS.index(each) for each in mark.split("/")]] = 1
        for at, mark in enumerate(message.marks):
            allowed = marks_of(mark, message.kind).split("/")
            marks[row, of_plan + at, [MARKS.index(each) for each in allowed]] = 1
        if message.opens:
            opens[row, of_plan : len(words)] = torch.tensor(message.opens, dtype=torch.float)
    acts = torch.stack([acts_of(message) for message in messages])
    return (*entries, lengths, known), marks, acts, opens
