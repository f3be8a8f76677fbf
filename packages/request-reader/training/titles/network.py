"""The network. src/titles/titles-within.ts computes the same."""

import torch
from torch import nn

from titles.told_of_titles import TOLD_OF_TITLE
from words import VECTORS

SIZE = 96
# The word before a title, its first and its last one, and the one behind it
ROLES = 4


class TitlesNetwork(nn.Module):
    def __init__(self, dropout=0.3):
        super().__init__()
        self.known = nn.Linear(TOLD_OF_TITLE, SIZE)
        self.beside = nn.Linear(VECTORS.shape[1], ROLES * SIZE)
        self.inside = nn.Linear(VECTORS.shape[1], SIZE)
        self.worth = nn.Linear(SIZE, 1)
        self.dropout = nn.Dropout(dropout)

    def forward(self, told, vectors, places):
        """How well each stretch names the story; `places` are those of its first word and of the one behind it."""
        vectors = self.dropout(vectors)
        roles = self.beside(vectors).unflatten(1, (ROLES, SIZE))
        inside = torch.cat([torch.zeros(1, SIZE), self.inside(vectors).cumsum(0)])
        first, behind = places.T
        words = [first - 1, first, behind - 1, behind]
        states = self.known(told) + sum(roles[place, role] for role, place in enumerate(words))
        states = states + (inside[behind] - inside[first]) / (behind - first)[:, None]
        return self.worth(self.dropout(torch.relu(states)))[:, 0]
