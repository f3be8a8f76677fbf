"""The network, and what it is told of each word. src/network.ts computes the same."""

import json
from pathlib import Path

import numpy as np
import torch
from torch import nn
from torch.nn.utils.rnn import pack_padded_sequence, pad_packed_sequence

from marked_requests import FORMS, MANNERS, PARTS

MODEL = Path(__file__).parent.parent / "model"
PIECES = 4096
PIECE_SIZE = 64
SHAPES = 5
ENTRY_SIZE = 160
STATE_SIZE = 192
VECTOR_STEP = 1 / 24

WORDS = {word: at for at, word in enumerate((MODEL / "words.txt").read_text("utf8").split("\n")[:-1])}
VECTORS = np.fromfile(MODEL / "vectors.bin", np.int8).reshape(len(WORDS), -1)


def plain(word):
    return word.lower().replace("’", "'")


def vector_of(word):
    place = WORDS.get(plain(word), WORDS.get(plain(word).split("'")[0]))
    return None if place is None else VECTORS[place].astype(np.float32) * VECTOR_STEP


def hash_of(text):
    value = 2166136261
    for letter in text:
        value = ((value ^ ord(letter)) * 16777619) & 0xFFFFFFFF
    return value % PIECES


def pieces_of(word):
    letters = f"<{plain(word)}>"
    return [hash_of(letters)] + [hash_of(letters[at : at + 3]) for at in range(len(letters) - 2)]


def shape_of(word, is_known):
    return [word.isdigit(), word[0].isupper(), not word[0].isalnum(), word in ".!?;⏎", is_known]


def entries_of(texts):
    """What is known of the words of several texts, filled up to the longest."""
    longest = max(len(words) for words in texts)
    vectors = np.zeros((len(texts), longest, VECTORS.shape[1]), np.float32)
    shapes = np.zeros((len(texts), longest, SHAPES), np.float32)
    pieces, starts = [], []
    for row, words in enumerate(texts):
        for at in range(longest):
            starts.append(len(pieces))
            if at >= len(words):
                pieces.append(0)
                continue
            vector = vector_of(words[at])
            if vector is not None:
                vectors[row, at] = vector
            shapes[row, at] = shape_of(words[at], vector is not None)
            pieces += pieces_of(words[at])
    lengths = torch.tensor([len(words) for words in texts])
    return tuple(map(torch.tensor, (vectors, shapes, pieces, starts))) + (lengths,)


class Network(nn.Module):
    def __init__(self, dropout=0.4):
        super().__init__()
        self.pieces = nn.EmbeddingBag(PIECES, PIECE_SIZE, mode="mean")
        self.entry = nn.Linear(VECTORS.shape[1] + PIECE_SIZE + SHAPES, ENTRY_SIZE)
        self.memory = nn.LSTM(
            ENTRY_SIZE, STATE_SIZE, 2, bidirectional=True, dropout=dropout, batch_first=True
        )
        self.part = nn.Linear(2 * STATE_SIZE, len(PARTS))
        self.manner = nn.Linear(2 * STATE_SIZE, len(MANNERS))
        self.form = nn.Linear(2 * STATE_SIZE, len(FORMS))
        self.single = nn.Linear(2 * STATE_SIZE, 2)
        self.dropout = nn.Dropout(dropout)

    def forward(self, vectors, shapes, pieces, starts, lengths, kept=None):
        rows, longest, _ = vectors.shape
        named = self.pieces(pieces, starts).view(rows, longest, -1)
        entries = torch.cat([vectors, named, shapes], -1)
        if kept is not None:
            entries = entries * kept
        entries = self.dropout(torch.tanh(self.entry(entries)))
        packed = pack_padded_sequence(entries, lengths, batch_first=True, enforce_sorted=False)
        states, _ = pad_packed_sequence(
            self.memory(packed)[0], batch_first=True, total_length=longest
        )
        is_word = (torch.arange(longest)[None] < lengths[:, None])[..., None]
        highest = states.masked_fill(~is_word, -9).max(1)[0]
        states, highest = self.dropout(states), self.dropout(highest)
        return self.part(states), self.manner(states), self.form(highest), self.single(highest)

    def load(self, name):
        shapes = json.loads((MODEL / f"{name}.json").read_text())
        numbers, at, values = np.fromfile(MODEL / f"{name}.bin", "<f2"), 0, {}
        for key, shape in shapes.items():
            size = int(np.prod(shape))
            values[key] = torch.tensor(numbers[at : at + size].astype(np.float32)).view(shape)
            at += size
        self.load_state_dict(values)

    def save(self, name):
        shapes = {key: list(value.shape) for key, value in self.state_dict().items()}
        numbers = [value.numpy().astype("<f2").tobytes() for value in self.state_dict().values()]
        (MODEL / f"{name}.json").write_text(json.dumps(shapes, indent=2) + "\n")
        (MODEL / f"{name}.bin").write_bytes(b"".join(numbers))
