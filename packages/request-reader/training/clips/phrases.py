"""The phrases of a message that are looked for in a film: src/clips/phrases.ts finds the same."""

from typing import NamedTuple

from words import stem_of

# Between two things that somebody tells
PARTING = {"and", "but", "or", "then"}


class Phrase(NamedTuple):
    """The first of its words, and the one behind them"""

    first: int
    behind: int
    text: str


def runs_of(words, keys):
    """Words that follow one another with the same key, where they tell anything"""
    phrases, first = [], 0
    for at in range(1, len(words) + 1):
        if at < len(words) and keys[at] == keys[first]:
            continue
        if keys[first] is not None and any(stem_of(word) for word in words[first:at]):
            phrases.append(Phrase(first, at, " ".join(words[first:at]).lower()))
        first = at
    return phrases


def phrases_in(words, marks):
    """What the reader marks as one thing, and all between two signs"""
    clause, clauses = 0, []
    for word in words:
        is_parting = word.lower() in PARTING or not any(letter.isalnum() for letter in word)
        clause += is_parting
        clauses.append(None if is_parting else clause)
    return runs_of(words, [mark or None for mark in marks]), runs_of(words, clauses)
