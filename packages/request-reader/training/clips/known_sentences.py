"""The sentences that a clip shows, or may show: src/clips/sentences-after.ts tells the same of them."""

from clips.batches import UNKNOWN
from clips.conversations import Clip, is_plan
from clips.films import lines_of
from clips.kinds import KINDS
from clips.known_stories import open_plan
from clips.outcomes import extent_of, is_of_lines
from clips.told_of_stories import among_shapes

# So many stand before a story, and behind it.
BESIDE = 3
UPRIGHT = ""


class KnownSentence:
    """It is told of like a story that has an upright clip wherever it is shown."""

    topic, planned_extent, is_newest, is_cut = "", None, False, False
    kinds = [0.0] * KINDS

    def __init__(self, line, said, is_there, is_planned, was_there):
        self.lines = [line]
        self.said = said
        self.there = [Clip(said, UPRIGHT)] * is_there
        self.planned = [UPRIGHT] * is_planned
        self.gone = [UPRIGHT] * (was_there and not is_there)
        self.has_place = is_there or is_planned


def lines_shown(clips, whole):
    return {line for clip in clips for line in (clip.cut if is_of_lines(clip.cut) else whole)}


def lines_after(wanted, there, whole):
    """Without a word of its lines or its length, a clip shows the whole story."""
    extents = [clip.extent for clip in wanted if clip.extent]
    if not extents:
        return {*whole} if wanted else set()
    return next(({*extent} for extent in extents if is_of_lines(extent)), there or {*whole})


def tells_lines(story, outcome):
    wanted = [clip for clip in outcome if clip.story == story.number] if is_plan(outcome) else []
    return any(is_of_lines(clip.extent) for clip in wanted) or extent_of(story, wanted) == "before"


def known_sentences(message, story):
    """Those that somebody may speak of, and for each outcome that tells it, which are shown then"""
    stories = lines_of(message.film)
    whole = stories[story.number]
    there = lines_shown(story.there, whole)
    gone = lines_shown([clip for clip in message.gone if clip.story == story.number], whole)

    def lines_by(outcome):
        return lines_after([clip for clip in outcome if clip.story == story.number], there, whole)

    plan = open_plan(message)
    # Of a story that comes only now, all would be shown.
    planned = (there if plan is None else lines_by(plan)) or {*whole}
    near = range(min(whole) - BESIDE, max(whole) + BESIDE + 1)
    said = {line: text for lines in stories.values() for line, text in lines.items() if line in near}
    sentences = [
        KnownSentence(line, text, line in there, line in planned, line in gone) for line, text in said.items()
    ]
    right = [lines_by(outcome) for outcome in message.outcomes if tells_lines(story, outcome)]
    shapes = [[among_shapes([UPRIGHT] * (line in shown)) for line in said] for shown in right]
    return sentences, [(each, [UNKNOWN] * len(said), UNKNOWN) for each in shapes]
