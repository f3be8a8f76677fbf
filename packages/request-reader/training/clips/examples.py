"""All that the networks learn from: what they are told of each message, and what they have to find."""

from multiprocessing import get_context
from typing import NamedTuple

import numpy as np
import torch

from clips.any_stories import with_stories
from clips.conversations import FOLDER, messages_in
from clips.known_sentences import known_sentences, tells_lines
from clips.known_stories import known_stories, open_plan
from clips.outcomes import outcome_for
from clips.reading import reading_of
from clips.told_of_stories import TOLD_OF_STORY, told_of_stories
from clips.told_of_words import TOLD_OF_WORD, told_of_words


class Example(NamedTuple):
    # All that were written, in small letters
    words: set
    states: np.ndarray
    is_before: list
    acts: np.ndarray
    # By story and word, and by story
    of_words: np.ndarray
    of_stories: np.ndarray
    # All that are equally right
    outcomes: list


def example_of(message, clips, stories, outcomes):
    """Of a message that is written when so many clips are there"""
    before = [text for text, _ in message.before]
    words, states, is_before, acts = reading_of(message.text, before, clips)
    if stories:
        of_words = told_of_words(words, stories)
        of_stories = told_of_stories(stories, bool(before), open_plan(message) is not None)
    else:
        # The network sees one of which nothing is told.
        of_words = np.zeros((1, len(words), TOLD_OF_WORD), np.float32)
        of_stories = np.zeros((1, TOLD_OF_STORY), np.float32)
    written = {word.lower() for word in words}
    return Example(written, states.numpy(), is_before, acts.numpy(), of_words, of_stories, outcomes)


def of_clips(message):
    stories = known_stories(message)
    outcomes = [outcome_for(stories, outcome) for outcome in message.outcomes]
    right = [outcome for outcome in outcomes if outcome]
    return [example_of(message, len(message.clips), stories, right)] if right else []


def of_sentences(message):
    """One for each clip whose lines are told: the network knows of no other clip."""
    told = [story for story in known_stories(message) if tells_lines(story, message.outcomes[0])]
    return [example_of(message, 1, *known_sentences(message, story)) for story in told]


EXAMPLES = {"clips": of_clips, "sentences": of_sentences}


def examples_in(name, subject):
    torch.set_num_threads(1)
    messages = [with_stories(message) for message in messages_in(FOLDER / f"{name}.txt")]
    return [example for message in messages for example in EXAMPLES[subject](message)]


def all_examples(names, subject, cores):
    """Each file is read by a process of its own: most of the time goes into reading."""
    with get_context("fork").Pool(cores) as pool:
        parts = pool.starmap(examples_in, [(name, subject) for name in names], chunksize=1)
    return [example for some in parts for example in some]
