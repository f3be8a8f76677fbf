"""The networks. src/titles/titles-within.ts and calling.ts compute the same."""

import torch
from torch import nn

from titles.told_of_titles import TOLD_OF_TITLE
from titles.told_of_words import TOLD_OF_WORD
from words import VECTORS

ENTRY_SIZE, SIZE = 64, 96
# The word before a title, its first and its last one, and the one behind it
ROLES = 4
MANY_WORDS = 4


class TitlesNetwork(nn.Module):
    def __init__(self, dropout=0.3):
        super().__init__()
        self.known = nn.Linear(TOLD_OF_TITLE, SIZE)
        self.word = nn.Linear(VECTORS.shape[1], ENTRY_SIZE)
        self.beside = nn.Linear(ENTRY_SIZE, ROLES * SIZE)
        self.inside = nn.Linear(ENTRY_SIZE, 2 * SIZE)
        self.worth = nn.Linear(SIZE, 1)
        # What counts whatever the words mean
        self.plain = nn.Linear(TOLD_OF_TITLE, 1)
        self.dropout = nn.Dropout(dropout)

    def forward(self, told, vectors, places):
        """How well each stretch names the story; `places` are those of its first word and of the one behind it."""
        entries = self.dropout(torch.relu(self.word(self.dropout(vectors))))
        roles = self.beside(entries).split(SIZE, 1)
        up_to = torch.cat([torch.zeros(1, 2 * SIZE), self.inside(entries).cumsum(0)])
        first, behind = places.T
        # Picking rows by their places, `roles[place]` would learn many times as slowly.
        sums = up_to.index_select(0, behind) - up_to.index_select(0, first)
        mean, whole = sums.split(SIZE, 1)
        states = self.known(told) + mean / (behind - first)[:, None] + whole / MANY_WORDS
        for role, place in zip(roles, (first - 1, first, behind - 1, behind)):
            states = states + role.index_select(0, place)
        return (self.worth(self.dropout(torch.relu(states))) + self.plain(told))[:, 0]


class CallingNetwork(nn.Module):
    """How surely people call a story by each of its words"""

    ENTRY = VECTORS.shape[1] + TOLD_OF_WORD

    def __init__(self, dropout=0.3):
        super().__init__()
        self.thing = nn.Linear(self.ENTRY, ENTRY_SIZE)
        self.called = nn.Linear(ENTRY_SIZE, 1)
        self.dropout = nn.Dropout(dropout)

    def forward(self, known):
        return self.called(self.dropout(torch.relu(self.thing(known))))[:, 0]
