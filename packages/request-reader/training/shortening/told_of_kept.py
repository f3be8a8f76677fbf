"""What is known of each sentence that a clip still shows: src/shortening/told-of-kept.ts computes the same."""

import numpy as np

from clips.said_words import directions_in, stems_in
from clips.told_of_sentences import GOING_ON, NAMED_WITHIN, REFERRING, SHORT, plain_words, share_said

TOLD_OF_KEPT = 29
MOST_LINKS = 3


class Story:
    """The sentences of a story, with what stays the same whichever of them are shown"""

    def __init__(self, said):
        self.words = [plain_words(text) for text in said]
        self.stems = [stems_in(text) for text in said]
        self.directions = np.stack([directions_in(text) for text in said])
        self.refers = [any(word in REFERRING for word in words[:NAMED_WITHIN]) for words in self.words]
        self.goes_on = [bool(words) and words[0] in GOING_ON for words in self.words]
        self.first_said = {}
        for at, stems in enumerate(self.stems):
            for stem in stems:
                self.first_said.setdefault(stem, at)


def told_of_one(story, kept, place):
    at, last = kept[place], len(story.words) - 1
    words, stems = story.words[at], story.stems[at]
    before = kept[place - 1] if place > 0 else None
    behind = kept[place + 1] if place + 1 < len(kept) else None
    said_before = set().union(*(story.stems[other] for other in kept[:place]))
    said_behind = set().union(*(story.stems[other] for other in kept[place + 1 :]))
    # What later ones speak of is first said here, or was said where nobody hears it any more.
    opened = (stems - said_before) & said_behind
    lost = [stem for stem in stems if story.first_said[stem] not in kept]
    likeness = story.directions[kept] @ story.directions[at]
    return [
        place == 0,
        place == len(kept) - 1,
        place == 1,
        place == len(kept) - 2,
        at == 0,
        at == last,
        at / max(1, last),
        len(kept) / 10,
        len(words) / 20,
        len(words) < SHORT,
        story.refers[at],
        story.goes_on[at],
        "?" in words,
        any(word.isdigit() for word in words),
        share_said(stems, said_before),
        share_said(stems, said_behind),
        min(len(opened), MOST_LINKS) / MOST_LINKS,
        len(stems) / 10,
        min(len(lost), MOST_LINKS) / MOST_LINKS,
        behind is not None and story.refers[behind],
        behind is not None and story.goes_on[behind],
        behind is not None and behind != at + 1,
        before is not None and before != at - 1,
        share_said(stems, story.stems[behind]) if behind is not None else 0,
        share_said(stems, story.stems[before]) if before is not None else 0,
        before is not None and "?" in story.words[before],
        likeness[place + 1] if behind is not None else 0,
        likeness[place - 1] if before is not None else 0,
        likeness.mean(),
    ]


def told_of_kept(story, kept):
    """By the sentences that are kept: what is known of each among the others, and where its words lie"""
    told = np.array([told_of_one(story, kept, place) for place in range(len(kept))], np.float32)
    return np.concatenate([told, story.directions[kept]], 1)
