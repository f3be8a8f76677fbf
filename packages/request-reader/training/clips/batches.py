"""Several messages at once, filled up to the longest one and to the most stories."""

import numpy as np
import torch

from clips.told_of_stories import SHAPES

UNKNOWN = -1


def filled(arrays, value=0.0):
    """Arrays of different sizes as one, which has a place for a story even where none is known"""
    sizes = np.max([array.shape for array in arrays], 0, initial=1)
    whole = np.full((len(arrays), *sizes), value, np.float32)
    for row, array in enumerate(arrays):
        whole[(row, *map(slice, array.shape))] = array
    return torch.from_numpy(whole)


def batch_of(examples):
    """What the network is told"""
    return (
        filled([example.states for example in examples]),
        filled([np.array(example.is_before) for example in examples]).long(),
        filled([example.of_words for example in examples]),
        filled([example.of_stories for example in examples]),
        filled([example.acts for example in examples]),
        filled([np.ones(len(example.is_before)) for example in examples]),
        filled([np.ones(len(example.of_stories)) for example in examples]),
    )


def outcomes_of(examples):
    """What it has to find: the first of all that are equally right"""
    shapes, extents, added = zip(*(example.outcomes[0] for example in examples))
    shapes = [np.array(each, np.float32).reshape(-1, len(SHAPES)) for each in shapes]
    return filled(shapes, UNKNOWN), filled([np.array(each) for each in extents], UNKNOWN).long(), torch.tensor(added)
