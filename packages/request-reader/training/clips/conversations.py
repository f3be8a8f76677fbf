"""The marked conversations: which clips there were, what somebody wrote, and which there should be then."""

import re
from pathlib import Path
from typing import NamedTuple

FOLDER = Path(__file__).parent / "conversations"
NOTHING_CHANGES, NOBODY_CAN_TELL = "same", "ask"
ANY_STORY = "?"
CLIP = re.compile(r'(\d+)([ws]?)(?:([:/])([\d,-]+))?(?: "([^"]+)")?')
CUT_LATER = "/"
WANTED = re.compile(r"(\d+)([ws]?)(?:([<>])|@(\d+)|:(.*))?")
ANOTHER_LENGTH = "length"


class Clip(NamedTuple):
    story: int
    shape: str
    topic: str = ""
    # The lines that it shows since it was cut; or only that its length was changed
    cut: tuple | str | None = None
    # It was made of only these lines.
    is_made_so: bool = False


class Wanted(NamedTuple):
    """A clip that there should be; `extent` tells what becomes of its length and its lines."""

    story: int | str
    shape: str = ""
    extent: tuple | str | None = None


class Message(NamedTuple):
    """`before` holds the messages that an open plan has come from, each with its outcome."""

    text: str
    film: str
    clips: list
    gone: list
    # The stories of the clips that came, or were changed, last
    newest: set
    before: list
    # All that are equally right
    outcomes: list


def lines_in(text):
    """`31-33,35`"""
    ranges = [part.partition("-") for part in text.split(",")]
    return tuple(line for first, _, last in ranges for line in range(int(first), int(last or first) + 1))


def clip_of(story, shape, sign, lines, topic):
    return Clip(int(story), shape, topic, lines_in(lines) if lines else None, bool(lines) and sign != CUT_LATER)


def wanted_in(text):
    if text == ANY_STORY:
        return Wanted(ANY_STORY)
    story, shape, longer_or_shorter, seconds, lines = WANTED.fullmatch(text).groups()
    extent = longer_or_shorter or (seconds and ("@", int(seconds))) or (lines and lines_in(lines))
    return Wanted(int(story), shape, extent or None)


def outcome_of(text):
    return text if text in (NOTHING_CHANGES, NOBODY_CAN_TELL) else [wanted_in(each) for each in text.split()]


def is_plan(outcome):
    return not isinstance(outcome, str)


def carried_out(clips, outcome):
    """The clips that are there then, and the stories of those that are new or changed."""
    left, after, newest = [*clips], [], set()
    for story, shape, extent in outcome:
        if story == ANY_STORY:
            continue
        of_story = [clip for clip in left if clip.story == story]
        as_it_is = [clip for clip in of_story if clip.shape == shape and extent is None]
        own = next(iter(as_it_is + of_story), None)
        if own:
            left.remove(own)
        if not own or own.shape != shape or extent is not None:
            newest.add(story)
        clip = (own or Clip(story, shape))._replace(shape=shape)
        if extent is not None:
            is_cut = isinstance(extent, tuple) and extent[0] != "@"
            clip = clip._replace(cut=extent if is_cut else ANOTHER_LENGTH, is_made_so=False)
        after.append(clip)
    return after, newest


def messages_in(path):
    messages, film, clips, gone, newest, before = [], None, [], [], set(), []
    for line in path.read_text("utf8").splitlines():
        sign, _, text = line.strip().partition(" ")
        if sign == "film":
            film = text.strip()
        elif sign == "==":
            clips = [clip_of(*parts) for parts in CLIP.findall(text)]
            gone, newest, before = [], set(), []
        elif sign in (">", ">>", "--"):
            kind, written = sign, text
        elif sign == "=":
            outcomes = [outcome_of(each.strip()) for each in text.split("|")]
            before = before if kind == ">>" else []
            messages.append(Message(written, film, clips, gone, newest, before, outcomes))
            before = [*before, (written, outcomes[0])]
            if kind == "--" and is_plan(outcomes[0]):
                after, newest = carried_out(clips, outcomes[0])
                kept = [(clip.story, clip.shape, clip.cut) for clip in after]
                gone = gone + [clip for clip in clips if (clip.story, clip.shape, clip.cut) not in kept]
                clips, before = after, []
        elif sign == "!":
            before[-1] = (written, outcome_of(text.strip()))
    return messages
