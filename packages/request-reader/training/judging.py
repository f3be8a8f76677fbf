"""How many messages a network reads exactly as they are marked."""

import torch

from batches import UNKNOWN, acts_of, batch_of, marks_of
from marked_lines import ACTS, MARKS, STRUCK
from words import value_of


def figures_of(words, marks):
    """What counts for the plan: each marked figure, and which other marks there are."""
    figures = [(word, mark) for word, mark in zip(words, marks) if mark in "nmltbgkse" and value_of(word)]
    return figures, set(marks) & set("fzrwx")


def told_by(found, allowed):
    """The marks that were found, by the first name of each that is right."""
    names = [marks.split("/") for marks in allowed]
    return [each[0] if mark in each else mark for mark, each in zip(found, names)]


def is_struck_right(found, plan):
    """Whether each piece of a plan is struck that has to be, and no other."""
    words, marks = plan
    ends = [at for at, word in enumerate(words) if word == ";"] + [len(words)]
    starts = [0, *(end + 1 for end in ends[:-1])]
    return all(
        (sum(mark == STRUCK for mark in found[start:end]) * 2 > end - start) == (marks[start] == STRUCK)
        for start, end in zip(starts, ends)
    )


def is_read_right(message, by_mark, by_act):
    """Whether its acts, its marks and its plan are."""
    of_plan = len(message.plan[0]) + 1 if message.plan else 0
    found = [MARKS[mark] for mark in by_mark.argmax(-1).tolist()]
    allowed = [marks_of(mark, message.kind) for mark in message.marks]
    told = by_act > 0
    if not told.any():
        told[by_act.argmax()] = True
    known = acts_of(message)
    own = told_by(found[of_plan : of_plan + len(message.words)], allowed)
    return (
        bool(((known == UNKNOWN) | (told == known)).all()),
        figures_of(message.words, own) == figures_of(message.words, told_by(message.marks, allowed)),
        not message.plan or is_struck_right(found, message.plan),
    )


def judged(network, messages):
    """The shares whose acts, whose marks, whose plan and whose everything is right."""
    network.eval()
    right = [0, 0, 0, 0]
    with torch.no_grad():
        for at in range(0, len(messages), 50):
            some = messages[at : at + 50]
            for message, by_mark, by_act, _ in zip(some, *network(*batch_of(some)[0])):
                is_right = is_read_right(message, by_mark, by_act)
                right = [sum(pair) for pair in zip(right, (*is_right, all(is_right)))]
    network.train()
    return " ".join(f"{each / len(messages):.3f}" for each in right)
