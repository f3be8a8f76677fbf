"""The stories of a film, of which somebody may speak: src/clips/known-story.ts tells the same of them."""

from clips.conversations import ANY_STORY, Wanted, is_plan
from clips.films import lines_of, stories_of
from clips.kinds import kinds_of


def said_by(clips, film, number):
    part = next((clip.cut for clip in clips if clip.is_made_so), None)
    if not part:
        return stories_of(film)[number]
    return " ".join(line for lines in lines_of(film).values() for at, line in lines.items() if at in part)


class KnownStory:
    """A story that a clip shows, or did, or is planned to, or that nobody has a clip of yet"""

    def __init__(self, number, message, plan):
        planned = [clip for clip in plan if clip.story == number]
        self.number = number
        self.lines = [*lines_of(message.film)[number]]
        self.kinds = kinds_of(message.film)[number]
        self.there = [clip for clip in message.clips if clip.story == number]
        self.said = said_by(self.there, message.film, number)
        self.planned = [clip.shape for clip in planned]
        self.gone = [clip.shape for clip in message.gone if clip.story == number]
        self.planned_extent = next((clip.extent for clip in reversed(planned) if clip.extent), None)
        self.topic = " ".join(clip.topic for clip in self.there)
        self.is_newest = number in message.newest
        self.is_cut = any(clip.cut and not clip.is_made_so for clip in self.there)
        # Those that went have no place among the clips, nor have those that nobody has seen.
        self.has_place = bool(self.there or self.planned)


def open_plan(message):
    """The clips that it leads to; nothing where there is none"""
    return next((outcome for _, outcome in reversed(message.before) if is_plan(outcome)), None)


def known_stories(message):
    """Those that are there, then those that are only planned, then those that went, and all others last"""
    plan = open_plan(message)
    if plan is None:
        plan = [Wanted(clip.story, clip.shape) for clip in message.clips]
    shown = [clip.story for clip in [*message.clips, *plan, *message.gone] if clip.story != ANY_STORY]
    numbers = dict.fromkeys([*shown, *stories_of(message.film)])
    return [KnownStory(number, message, plan) for number in numbers]
