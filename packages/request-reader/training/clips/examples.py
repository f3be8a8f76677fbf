"""All that the network learns from: what it is told of each message, and what it has to find."""

from multiprocessing import get_context
from typing import NamedTuple

import numpy as np
import torch

from clips.any_stories import with_stories
from clips.conversations import FOLDER, messages_in
from clips.known_stories import known_stories, open_plan
from clips.outcomes import outcome_for
from clips.reading import reading_of
from clips.told_of_stories import TOLD_OF_STORY, told_of_stories
from clips.told_of_words import TOLD_OF_WORD, told_of_words


class Example(NamedTuple):
    states: np.ndarray
    is_before: list
    acts: np.ndarray
    # By story and word, and by story
    of_words: np.ndarray
    of_stories: np.ndarray
    # All that are equally right
    outcomes: list


def example_of(message):
    message = with_stories(message)
    stories = known_stories(message)
    before = [text for text, _ in message.before]
    words, states, is_before, acts = reading_of(message.text, before, len(message.clips))
    if stories:
        of_words = told_of_words(words, stories)
        of_stories = told_of_stories(stories, bool(before), open_plan(message) is not None)
    else:
        # The network sees one of which nothing is told.
        of_words = np.zeros((1, len(words), TOLD_OF_WORD), np.float32)
        of_stories = np.zeros((1, TOLD_OF_STORY), np.float32)
    outcomes = [outcome_for(stories, outcome) for outcome in message.outcomes]
    right = [outcome for outcome in outcomes if outcome]
    return Example(states.numpy(), is_before, acts.numpy(), of_words, of_stories, right)


def examples_in(name):
    torch.set_num_threads(1)
    examples = [example_of(message) for message in messages_in(FOLDER / f"{name}.txt")]
    return [example for example in examples if example.outcomes]


def all_examples(names, cores):
    """Each file is read by a process of its own: most of the time goes into reading."""
    with get_context("fork").Pool(cores) as pool:
        return [example for some in pool.map(examples_in, names, chunksize=1) for example in some]
