"""What phrases have to do with each story: src/clips/told-of-phrases.ts computes the same."""

import numpy as np

from clips.nearness import nearness_of

TOLD_OF_PHRASE = 4
STEP = 4


def told_of_phrases(count, kinds, film, stories):
    """
    By story and word: of each kind of phrase how near it is to the story, and how much nearer than to
    any other one
    """
    told = np.zeros((len(stories), count, TOLD_OF_PHRASE), np.float32)
    for kind, phrases in enumerate(kinds):
        for first, behind, text in phrases:
            of_lines = nearness_of(text, film)
            near = np.array([of_lines[story.lines].max() for story in stories])
            others = [np.delete(near, at).max(initial=-np.inf) for at in range(len(near))]
            margins = np.where(np.isfinite(others), near - others, 0)
            told[:, first:behind, 2 * kind : 2 * kind + 2] = np.stack([near, margins], 1)[:, None] / STEP
    return told
