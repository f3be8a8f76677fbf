"""What each word has to do with each story: src/clips/told-of-words.ts computes the same."""

import numpy as np

from clips.named_places import LAST, named_places
from clips.said_words import likeness_to, said_words, stems_in, times_said
from words import stem_of

TOLD_OF_WORD = 15
SHAPE_WORDS = dict.fromkeys("upright vertical tall portrait narrow".split(), "")
SHAPE_WORDS |= dict.fromkeys("wide widescreen horizontal landscape".split(), "w")
SHAPE_WORDS |= dict.fromkeys("square squares".split(), "s")
# They mean what came last, or all but that
POINTING = set(
    "new newest newer latest recent just it its it's this that those these they them same last now other others rest both"
    .split()
)


def meant(is_this, is_any):
    """Whether this story is meant, and whether another one is"""
    return [is_this, is_any and not is_this]


def told_of_word(word, named, stories, said, topics):
    """`named` holds the places that it names."""
    plain, stem = word.lower(), stem_of(word)
    is_said = [stem in stems for stems, _ in said]
    is_asked = [stem in topic for topic in topics]
    likeness = [likeness_to(directions, word) for _, directions in said]
    placed = [story for story in stories if story.has_place]
    is_last = plain in LAST and not named and bool(placed)
    is_pointing = plain in POINTING and any(story.is_newest for story in stories)
    times = [times_said(story.said)[stem] if stem else 0 for story in stories]
    rows = []
    for at, story in enumerate(stories):
        place = placed.index(story) + 1 if story.has_place else 0
        others = likeness[:at] + likeness[at + 1 :]
        has_shape = any(clip.shape == SHAPE_WORDS.get(plain) for clip in story.there)
        rows.append(
            [
                is_said[at] / max(1, sum(is_said)),
                any(is_said) and not is_said[at],
                *meant(is_asked[at], any(is_asked)),
                likeness[at],
                likeness[at] - max(others, default=0.0),
                *meant(place in named, bool(named)),
                *meant(is_last and place == len(placed), is_last),
                *meant(has_shape, plain in SHAPE_WORDS),
                *meant(is_pointing and story.is_newest, is_pointing),
                times[at] / max(1, sum(times)),
            ]
        )
    return rows


def told_of_words(words, stories):
    """By story and word"""
    said = [said_words(story.said) for story in stories]
    topics = [stems_in(story.topic) for story in stories]
    named = named_places(words, sum(story.has_place for story in stories))
    told = [told_of_word(word, places, stories, said, topics) for word, places in zip(words, named)]
    return np.array(told, np.float32).reshape(len(words), -1, TOLD_OF_WORD).transpose(1, 0, 2)
