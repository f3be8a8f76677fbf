"""What is known of each story, whatever the words are: src/clips/told-of-stories.ts computes the same."""

import numpy as np

from clips.kinds import KINDS
from clips.said_words import stems_in

SHAPES = ["", "w", "s"]
PLACES = 7
TOLD_OF_STORY = 40 + KINDS
# Where it tells in which shapes a story is planned
PLANNED = slice(17, 20)
# Nothing here where no clip has ever shown it
SHOWN = slice(14, 23)
# Two places are left empty.
EMPTY = 0


def among_places(place):
    """All behind the first ones count as one."""
    return [at == min(place, PLACES - 1) for at in range(PLACES)]


def among_shapes(shapes):
    return [shape in shapes for shape in SHAPES]


def told_of_stories(stories, is_following, has_plan):
    placed = [story for story in stories if story.has_place]
    there = [story for story in stories if story.there]
    shapes = [clip.shape for story in there for clip in story.there]
    lengths = [len(story.said.split()) for story in there]
    rows = []
    for story in stories:
        place = placed.index(story) if story.has_place else -1
        place_from_end = len(placed) - 1 - place if story.has_place else -1
        own_shapes = [clip.shape for clip in story.there]
        length = len(story.said.split()) if story.there and len(there) > 1 else None
        rows.append(
            [
                *among_places(place),
                *among_places(place_from_end),
                *among_shapes(own_shapes),
                *among_shapes(story.planned),
                *among_shapes(story.gone),
                story.is_newest,
                bool(story.planned_extent) or sorted(story.planned) != sorted(own_shapes),
                bool(story.planned_extent),
                is_following,
                has_plan,
                len(there) / 5,
                EMPTY,
                (len(placed) - len(there)) / 3,
                not there,
                story.has_place and not story.there,
                story.is_cut,
                not story.has_place,
                shapes.count("") / max(1, len(shapes)),
                bool(stems_in(story.topic)),
                length == max(lengths, default=0),
                length == min(lengths, default=0),
                EMPTY,
                *story.kinds,
            ]
        )
    return np.array(rows, np.float32).reshape(-1, TOLD_OF_STORY)
