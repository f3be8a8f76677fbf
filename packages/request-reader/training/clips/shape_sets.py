"""All shapes that the clips of a story may have together: src/clips/known-story.ts counts them in the same order."""

import torch

from clips.told_of_stories import SHAPES

# Each as a row that tells which shapes it holds; the first one holds none.
SHAPE_SETS = torch.tensor([[number >> at & 1 for at in range(len(SHAPES))] for number in range(2 ** len(SHAPES))]).float()


def number_of(shapes):
    return sum(bool(is_there) << at for at, is_there in enumerate(shapes))
