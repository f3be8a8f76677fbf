"""The network. src/trunk.ts and src/messages/network.ts compute the same."""

import torch
from torch import nn

from marked_lines import ACTS, MARKS
from memory import Memory
from saved import save, saved
from words import KNOWN, PIECE_SIZE, PIECES, SHAPES, VECTORS

ENTRY_SIZE = 480
STATE_SIZE = 576


class Network(nn.Module):
    def __init__(self, dropout=0.3):
        super().__init__()
        self.pieces = nn.EmbeddingBag(PIECES, PIECE_SIZE, mode="mean")
        self.entry = nn.Linear(VECTORS.shape[1] + PIECE_SIZE + SHAPES, ENTRY_SIZE)
        self.known = nn.Linear(KNOWN, ENTRY_SIZE)
        self.memory = Memory(ENTRY_SIZE, STATE_SIZE, 2, bidirectional=True, dropout=dropout)
        self.mark = nn.Linear(2 * STATE_SIZE + KNOWN, len(MARKS))
        self.act = nn.Linear(2 * STATE_SIZE + KNOWN, len(ACTS))
        self.opening = nn.Linear(2 * STATE_SIZE + KNOWN, 1)
        self.dropout = nn.Dropout(dropout)

    def forward(self, vectors, shapes, pieces, starts, lengths, known):
        rows, longest, _ = vectors.shape
        named = self.pieces(pieces, starts).view(rows, longest, -1)
        entries = self.entry(torch.cat([vectors, named, shapes], -1)) + self.known(known)
        states = self.memory(self.dropout(torch.tanh(entries)), lengths)
        is_word = (torch.arange(longest)[None] < lengths[:, None])[..., None]
        highest = states.masked_fill(~is_word, -9).max(1)[0]
        by_word = torch.cat([self.dropout(states), known], -1)
        return (
            self.mark(by_word),
            self.act(torch.cat([self.dropout(highest), known[:, 0]], -1)),
            self.opening(by_word).squeeze(-1),
        )

    def save(self, name):
        save(self.state_dict(), name)

    def load(self, name):
        own = self.state_dict()
        for key, values in saved(name).items():
            # Marks and acts that it hasn't learnt yet come last.
            own[key][tuple(slice(length) for length in values.shape)].copy_(values)
