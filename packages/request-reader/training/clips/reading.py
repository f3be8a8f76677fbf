"""What the reader makes of a message behind those before it: src/clips/conversation.ts computes the same."""

import functools
from typing import NamedTuple

import torch

from batches import batch_of
from clips.phrases import phrases_in
from marked_lines import MARKS, TOKEN, Message, Present
from network import Network
from words import value_of

# Of a message, of one before it, and of these
MOST_WORDS, MOST_WORDS_BEFORE, MOST_BEFORE = 90, 50, 2
# Behind each message but the last one
PARTING = "|"
HIGHEST_FIGURE = 9


class Reading(NamedTuple):
    words: list
    # Of each word, half as exact as others: there are many of them
    states: torch.Tensor
    is_before: list
    # What the message does, and the figures in it
    acts: torch.Tensor
    # By their kinds
    phrases: list


@functools.cache
def reader():
    network = Network()
    network.load("reader")
    return network.eval()


def figures_in(words, marks):
    """How many clips, further ones and parts of them are named, and how many things: src/clips/figures.ts"""

    def values_of(mark):
        values = [value_of(word) for word, own in zip(words, marks) if own == mark]
        return [int(value) for value in values if value and value >= 1]

    things = sum(mark == "w" and before != "w" for before, mark in zip(["none", *marks], marks))
    figures = [*values_of("n")[-1:], 0][0], sum(values_of("m")), sum(values_of("s")), things
    return [min(figure, HIGHEST_FIGURE) == at for figure in figures for at in range(HIGHEST_FIGURE + 1)]


@functools.cache
def read_text(text, clips, most_words):
    """What is written when so many clips are there"""
    words = TOKEN.findall(text)[:most_words] or ["."]
    present = Present(f"made {clips} clips 28 s" if clips else "none")
    entries = batch_of([Message("planned", present, None, ["chat"], words, ["none"] * len(words))])[0]
    with torch.no_grad():
        states = reader().read(*entries)
        by_mark, by_act, _ = reader().told_by(states, *entries[-2:])
    marks = [MARKS[mark] for mark in by_mark[0].argmax(-1).tolist()]
    acts = torch.cat([by_act[0].sigmoid(), torch.tensor(figures_in(words, marks), dtype=torch.float)])
    phrases = phrases_in(words, by_mark[0].argmax(-1).tolist())
    return words, torch.cat([states[0], by_mark[0].softmax(-1)], -1).half(), acts, phrases


def reading_of(text, before, clips):
    words, states, phrases = [], [], [[], []]

    def add(own, own_states, own_phrases):
        for all_, some in zip(phrases, own_phrases):
            all_ += [(first + len(words), behind + len(words), said) for first, behind, said in some]
        words.extend(own)
        states.append(own_states)

    for earlier in before[-MOST_BEFORE:]:
        own, own_states, _, own_phrases = read_text(earlier, clips, MOST_WORDS_BEFORE)
        add(own, own_states, own_phrases)
        add([PARTING], torch.zeros_like(own_states[:1]), [[], []])
    count_before = len(words)
    own, own_states, acts, own_phrases = read_text(text, clips, MOST_WORDS)
    add(own, own_states, own_phrases)
    is_before = [at < count_before for at in range(len(words))]
    return Reading(words, torch.cat(states), is_before, acts, phrases)
