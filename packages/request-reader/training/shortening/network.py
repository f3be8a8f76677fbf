"""The network. src/shortening/least-missed.ts computes the same."""

import torch
from torch import nn

from shortening.told_of_kept import TOLD_OF_KEPT

SIZE = 96
# Each sentence is seen with the one before it and the one behind it.
SEEN = 3


class ShorteningNetwork(nn.Module):
    def __init__(self, told_size, dropout=0.3):
        super().__init__()
        self.known = nn.Linear(TOLD_OF_KEPT, SIZE)
        self.words = nn.Linear(told_size - TOLD_OF_KEPT, SIZE)
        self.near = nn.Conv1d(SIZE, SIZE, SEEN, padding=SEEN // 2)
        self.around = nn.Conv1d(SIZE, SIZE, SEEN, padding=SEEN // 2)
        self.dropped = nn.Linear(SIZE, 1)
        self.dropout = nn.Dropout(dropout)

    def forward(self, told, is_there):
        """How readily each sentence goes"""
        known, words = told[..., :TOLD_OF_KEPT], told[..., TOLD_OF_KEPT:]
        states = torch.relu(self.known(known) + self.words(self.dropout(words))) * is_there[..., None]
        states = states.transpose(1, 2)
        for layer in (self.near, self.around):
            states = states + torch.relu(layer(self.dropout(states))) * is_there[:, None]
        scores = self.dropped(self.dropout(states.transpose(1, 2)))[..., 0]
        return scores.masked_fill(is_there == 0, -1e9)
