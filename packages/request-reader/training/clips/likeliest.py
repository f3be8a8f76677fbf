"""Which stories there are then: src/clips/likeliest.ts finds the same."""

import torch

from clips.shape_sets import SHAPE_SETS
from clips.told_of_stories import SHOWN


def likeliest(shapes, added, coming, of_stories):
    """
    In which shapes each story is there, and how many of any other come. Of the stories that no clip has
    shown there are as many as are likely to come, whether each of them is likely or not.
    """
    likeliest_sets = shapes.argmax(-1)
    new = (~torch.from_numpy(of_stories[:, SHOWN].any(1))).nonzero()[:, 0]
    best, sets = shapes[new, 1:].max(-1)
    scores, order = (best - shapes[new, 0]).sort(descending=True)
    worths = torch.cat([torch.zeros(1), scores.cumsum(0)])
    added, coming = added.log_softmax(-1), coming.log_softmax(-1)
    ways = [
        (added[others] + coming[min(others + named, len(coming) - 1)] + worth, others, named)
        for others in range(len(added))
        for named, worth in enumerate(worths)
    ]
    _, others, named = max(ways)
    for place, at in enumerate(order):
        likeliest_sets[new[at]] = sets[at] + 1 if place < named else 0
    return SHAPE_SETS[likeliest_sets].bool(), others
