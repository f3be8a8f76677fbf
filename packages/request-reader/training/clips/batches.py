"""Several messages at once, filled up to the longest one and to the most stories."""

import numpy as np
import torch

from clips.outcomes import MOST_COMING
from clips.shape_sets import number_of
from clips.told_of_stories import SHOWN

UNKNOWN = -1
# Of what is equally right
MOST_RIGHT = 4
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


def coming_in(example, outcome):
    """How many stories come that no clip has shown before, whether they are named or not"""
    shapes, _, added = outcome
    if added == UNKNOWN:
        return UNKNOWN
    is_new = ~example.of_stories[:, SHOWN].any(1)
    return min(added + int(np.array(shapes)[is_new].any(1).sum()), MOST_COMING)


def outcomes_of(examples):
    """What it has to find: by example and by all that is equally right, filled up with the last one of these"""
    most = min(MOST_RIGHT, max(len(example.outcomes) for example in examples))
    right = [(example, example.outcomes[min(at, len(example.outcomes) - 1)]) for example in examples for at in range(most)]
    shapes = [np.array([number_of(each) for each in outcome[0]]) for _, outcome in right]
    extents = [np.array(outcome[1]) for _, outcome in right]

    def by_example(values):
        return values.unflatten(0, (len(examples), most))

    return (
        by_example(filled(shapes, (MORE_STORIES,), UNKNOWN).long()),
        by_example(filled(extents, (MORE_STORIES,), UNKNOWN).long()),
        by_example(torch.tensor([outcome[2] for _, outcome in right])),
        by_example(torch.tensor([coming_in(*each) for each in right])),
    )
