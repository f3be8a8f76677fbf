"""Goes on from a network that reads first messages, and is told what there is beside every word."""

import json

import numpy as np
import torch
from torch import nn
from torch.nn.utils.rnn import pack_padded_sequence, pad_packed_sequence

from marked_messages import ACTS, MARKS, QUESTIONS, Present, known_of
from network import ENTRY_SIZE, MODEL, STATE_SIZE, Network, entries_of

KNOWN = len(known_of(["a"], Present("none"))[0])
UNKNOWN = -1
TRUNK = ("pieces", "entry", "memory")


class MessageNetwork(nn.Module):
    def __init__(self, dropout=0.4):
        super().__init__()
        self.trunk = Network(dropout)
        self.known = nn.Linear(KNOWN, ENTRY_SIZE)
        nn.init.zeros_(self.known.weight)
        nn.init.zeros_(self.known.bias)
        self.mark = nn.Linear(2 * STATE_SIZE + KNOWN, len(MARKS))
        self.act = nn.Linear(2 * STATE_SIZE + KNOWN, len(ACTS))
        self.dropout = nn.Dropout(dropout)

    def forward(self, vectors, shapes, pieces, starts, lengths, known):
        rows, longest, _ = vectors.shape
        named = self.trunk.pieces(pieces, starts).view(rows, longest, -1)
        entries = torch.cat([vectors, named, shapes], -1)
        entries = self.dropout(torch.tanh(self.trunk.entry(entries) + self.known(known)))
        packed = pack_padded_sequence(entries, lengths, batch_first=True, enforce_sorted=False)
        states, _ = pad_packed_sequence(
            self.trunk.memory(packed)[0], batch_first=True, total_length=longest
        )
        is_word = (torch.arange(longest)[None] < lengths[:, None])[..., None]
        highest = states.masked_fill(~is_word, -9).max(1)[0]
        return (
            self.mark(torch.cat([self.dropout(states), known], -1)),
            self.act(torch.cat([self.dropout(highest), known[:, 0]], -1)),
        )

    def values(self):
        """By the names that src/trunk.ts knows; the trunk's own heads are of no use here."""
        named = {name.removeprefix("trunk."): value for name, value in self.state_dict().items()}
        kept = (*TRUNK, "known", "mark", "act")
        return {name: value for name, value in named.items() if name.split(".")[0] in kept}

    def save(self, name):
        values = self.values()
        shapes = {key: list(value.shape) for key, value in values.items()}
        numbers = [value.numpy().astype("<f2").tobytes() for value in values.values()]
        (MODEL / f"{name}.json").write_text(json.dumps(shapes, indent=2) + "\n")
        (MODEL / f"{name}.bin").write_bytes(b"".join(numbers))

    def load(self, name):
        shapes = json.loads((MODEL / f"{name}.json").read_text())
        numbers, at, own = np.fromfile(MODEL / f"{name}.bin", "<f2"), 0, self.values()
        for key, shape in shapes.items():
            size = int(np.prod(shape))
            values = numbers[at : at + size].astype(np.float32)
            # Marks and acts that it hasn't learnt yet come last.
            own[key][: shape[0]].copy_(torch.tensor(values).view(shape))
            at += size


def batch_of(messages):
    """What the network is told of several messages, and what it may find in them."""
    *entries, lengths = entries_of([words for _, _, words, _ in messages])
    known = torch.zeros(len(messages), int(lengths.max()), KNOWN)
    marks = torch.zeros(*known.shape[:2], len(MARKS))
    acts = torch.zeros(len(messages), len(ACTS))
    for row, (present, told, words, marked) in enumerate(messages):
        known[row, : len(words)] = torch.tensor(known_of(words, present))
        for at, mark in enumerate(marked):
            marks[row, at, [MARKS.index(each) for each in mark.split("/")]] = 1
        acts[row, [ACTS.index(act) for act in told]] = 1
        if any("/" in mark for mark in marked) and set(told) & {"ask", "price", "place", "state"}:
            acts[row, -len(QUESTIONS) :] = UNKNOWN
    return (*entries, lengths, known), marks, acts
