"""Several messages at once, filled up to the longest one and to the most stories."""

import numpy as np
import torch

from clips.outcomes import MOST_COMING
from clips.told_of_stories import SHAPES, SHOWN

UNKNOWN = -1
# Each new size takes time to prepare for: there are only these many more words, and stories.
MORE_WORDS, MORE_STORIES = 8, 4


def filled(arrays, steps, value=0.0):
    """Arrays of different sizes as one; `steps` tells which sizes there are"""
    longest = np.max([array.shape for array in arrays], 0)
    whole = np.full((len(arrays), *(-(-longest // steps) * steps)), value, np.float32)
    for row, array in enumerate(arrays):
        whole[(row, *map(slice, array.shape))] = array
    return torch.from_numpy(whole)


def batch_of(examples):
    """What the network is told"""
    return (
        filled([example.states for example in examples], (MORE_WORDS, 1)),
        filled([np.array(example.is_before) for example in examples], (MORE_WORDS,)).long(),
        filled([example.of_words for example in examples], (MORE_STORIES, MORE_WORDS, 1)),
        filled([example.of_stories for example in examples], (MORE_STORIES, 1)),
        filled([example.acts for example in examples], (1,)),
        filled([np.ones(len(example.is_before)) for example in examples], (MORE_WORDS,)),
        filled([np.ones(len(example.of_stories)) for example in examples], (MORE_STORIES,)),
    )


def coming_in(example):
    """How many stories come that no clip has shown before, whether they are named or not"""
    shapes, _, added = example.outcomes[0]
    if added == UNKNOWN:
        return UNKNOWN
    is_new = ~example.of_stories[:, SHOWN].any(1)
    return min(added + int(np.array(shapes)[is_new].any(1).sum()), MOST_COMING)


def outcomes_of(examples):
    """What it has to find: the first of all that are equally right"""
    shapes, extents, added = zip(*(example.outcomes[0] for example in examples))
    shapes = [np.array(each, np.float32).reshape(-1, len(SHAPES)) for each in shapes]
    extents = [np.array(each) for each in extents]
    return (
        filled(shapes, (MORE_STORIES, 1), UNKNOWN),
        filled(extents, (MORE_STORIES,), UNKNOWN).long(),
        torch.tensor(added),
        torch.tensor([coming_in(example) for example in examples]),
    )
