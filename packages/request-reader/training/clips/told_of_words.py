"""What each word has to do with each story: src/clips/told-of-words.ts computes the same."""

import numpy as np

from clips.said_words import likeness_to, said_words, stems_in
from words import stem_of

TOLD_OF_WORD = 12
ORDINALS = "first second third fourth fifth sixth seventh eighth".split()
LAST = {"last", "final"}
SHAPE_WORDS = dict.fromkeys("upright vertical tall portrait narrow".split(), "")
SHAPE_WORDS |= dict.fromkeys("wide widescreen horizontal landscape".split(), "w")
SHAPE_WORDS |= dict.fromkeys("square squares".split(), "s")


def place_named_by(word):
    """`3` as well as `third`; 0 where it names none"""
    if word in ORDINALS:
        return ORDINALS.index(word) + 1
    return int(word) if word.isdigit() and len(word) < 3 else 0


def meant(is_this, is_any):
    """Whether this story is meant, and whether another one is"""
    return [is_this, is_any and not is_this]


def told_of_word(word, stories, said, topics):
    plain, stem = word.lower(), stem_of(word)
    is_said = [stem in stems for stems, _ in said]
    is_asked = [stem in topic for topic in topics]
    likeness = [likeness_to(directions, word) for _, directions in said]
    placed = [story for story in stories if story.has_place]
    named, is_last = place_named_by(plain), plain in LAST and bool(placed)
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
                *meant(0 < named == place, 0 < named <= len(placed)),
                *meant(is_last and place == len(placed), is_last),
                *meant(has_shape, plain in SHAPE_WORDS),
            ]
        )
    return rows


def told_of_words(words, stories):
    """By story and word"""
    said = [said_words(story.said) for story in stories]
    topics = [stems_in(story.topic) for story in stories]
    told = [told_of_word(word, stories, said, topics) for word in words]
    return np.array(told, np.float32).reshape(len(words), -1, TOLD_OF_WORD).transpose(1, 0, 2)
