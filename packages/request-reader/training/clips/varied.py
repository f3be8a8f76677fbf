"""
The same messages of other clips: whoever writes "the goat one in square" would write it of wide clips as well
as of upright ones, and wherever it stands. The marked conversations hold only some of these.
"""

import numpy as np

from clips.told_of_stories import PLANNED, SHAPES
from clips.told_of_phrases import NEARNESS
from clips.told_of_words import POINTING, SHAPE_WORDS, TOLD_OF_WORD

PLACE = slice(0, 14)
THERE, GONE = slice(14, 17), slice(20, 23)
NEWEST, UPRIGHT_SHARE = 23, 35
NAMED_PLACE, SHAPE_THERE = slice(6, 10), 10
# Of clips by their places, and by which way round they are
OF_PLACES = set("next latter former final middle top bottom last".split())
OF_TURNING = set("turn turned round around sideways flip rotate other".split())
# Nobody has to ask for an upright clip.
IS_UNUSUAL = [False, True, True]
OFTEN, SELDOM = 0.6, 0.06


def fixed_shapes(example):
    """Those that the words speak of, or that something is to become"""
    there = example.of_stories[:, THERE] > 0
    is_there = there.any(1, keepdims=True)
    after = np.array([shapes for shapes, _, _ in example.outcomes], bool).reshape(-1, *there.shape)
    wanted = (after | (example.of_stories[:, PLANNED] > 0)) & ~there & is_there
    planned = (example.of_stories[:, PLANNED] > 0) & ~is_there
    named = {SHAPE_WORDS.get(word) for word in example.words}
    is_named = [shape in named for shape in SHAPES]
    return wanted.any((0, 1)) | is_named | (planned.any(0) & IS_UNUSUAL)


def with_other_shapes(example, chance):
    free = np.flatnonzero(~fixed_shapes(example))
    # Whoever writes first and names no shape wants upright clips.
    is_first = not example.of_stories[:, THERE].any() and not example.of_stories[:, PLANNED].any()
    if is_first or len(free) < 2 or OF_TURNING & example.words or example.of_words[..., SHAPE_THERE].any():
        return example
    order = np.arange(len(SHAPES))
    order[free] = chance.permutation(free)
    of_stories = example.of_stories.copy()
    for columns in (THERE, PLANNED, GONE):
        of_stories[:, columns] = of_stories[:, columns][:, order]
    there = of_stories[:, THERE]
    of_stories[:, UPRIGHT_SHARE] = there[:, 0].sum() / max(1, there.sum())
    outcomes = [
        (np.array(shapes).reshape(-1, len(SHAPES))[:, order].tolist(), *others)
        for shapes, *others in example.outcomes
    ]
    return example._replace(of_stories=of_stories, outcomes=outcomes)


def in_other_places(example, chance):
    if OF_PLACES & example.words or example.of_words[..., NAMED_PLACE].any():
        return example
    there = np.flatnonzero(example.of_stories[:, THERE].any(1))
    of_stories = example.of_stories.copy()
    of_stories[there, PLACE] = of_stories[chance.permutation(there), PLACE]
    return example._replace(of_stories=of_stories)


def with_other_newest(example, chance):
    if POINTING & example.words:
        return example
    there = example.of_stories[:, THERE].any(1)
    of_stories = example.of_stories.copy()
    of_stories[:, NEWEST] = there & (chance.random(len(there)) < chance.choice([0, 0.4, 1]))
    return example._replace(of_stories=of_stories)


def without_nearness(example):
    """As where nobody could look for phrases"""
    of_words = example.of_words.copy()
    of_words[..., TOLD_OF_WORD + NEARNESS :] = 0
    return example._replace(of_words=of_words)


def varied(example, chance):
    for change in (with_other_shapes, in_other_places, with_other_newest):
        if chance.random() < OFTEN:
            example = change(example, chance)
    return without_nearness(example) if chance.random() < SELDOM else example
