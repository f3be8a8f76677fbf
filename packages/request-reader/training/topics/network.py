"""How likely each story of a talk is meant by a topic: src/topics/story-odds.ts computes the same."""

import torch
from torch import nn
from torch.nn import functional

from likeness import SHARPNESS
from topics.associations import SIZE
from topics.facts import FACTS

# The first facts speak for a story, and the others tell how much.
SPEAKING = 7
WORD, INNER = 16, 48
EDGES = 2


class Nearness(nn.Module):
    """Adds up what each word of a topic, and all of it together, speak for each story."""

    def __init__(self):
        super().__init__()
        self.word = nn.Linear(SIZE, WORD)
        self.inner, self.outer = nn.Linear(FACTS + WORD + EDGES, INNER), nn.Linear(INNER, 1)
        self.outer.weight.data *= 0.1
        self.speaking = nn.Parameter(torch.tensor([1.0, 0.3, 0.3, 0.3, 1.0, 0.3, 0.1]))
        self.whole = nn.Parameter(torch.tensor([0.6]))
        # An introduction names much that is told later, and the last words look back.
        self.less = nn.Parameter(torch.tensor([0.4, 0.2]))
        self.usual = nn.Parameter(torch.tensor([-0.5, 0.0, 0.3]))
        self.dropout = nn.Dropout(0.1)

    def forward(self, likenesses, words, edges):
        """
        Of each topic and each story. `words` holds the facts of all words, their directions, and which topic each
        is of; `edges` tells which story is the first one, the last one, and how long each is.
        """
        facts, directions, topics = words
        worth = 1 - edges[:, :EDGES] @ self.less
        own = self.word(directions)[:, None].expand(-1, len(edges), -1)
        places = edges[None, :, :EDGES].expand(len(facts), -1, -1)
        inner = functional.relu(self.inner(torch.cat([facts, own, places], -1)))
        spoken = self.outer(self.dropout(inner))[..., 0] + worth * (facts[..., :SPEAKING] @ self.speaking)
        odds = SHARPNESS * self.whole * likenesses * worth + edges @ self.usual
        return odds.index_add(0, topics, spoken)


def edges_of(stories):
    """Of stories told by the place of each sentence"""
    lengths = torch.bincount(stories).float()
    edges = torch.zeros(len(lengths), EDGES + 1)
    edges[0, 0], edges[-1, 1], edges[:, EDGES] = 1, 1, (1 + lengths).log()
    return edges
