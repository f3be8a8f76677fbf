"""Plans of any story: what stands for it is one that nobody speaks of."""

from clips.conversations import ANY_STORY, Wanted, is_plan
from clips.films import stories_of


def unspoken_of(message):
    outcomes = [*(outcome for _, outcome in message.before), *message.outcomes]
    spoken_of = {clip.story for clip in [*message.clips, *message.gone]}
    spoken_of |= {clip.story for outcome in outcomes if is_plan(outcome) for clip in outcome}
    return [story for story in stories_of(message.film) if story not in spoken_of]


def with_chosen(outcome, chosen, free, chance):
    """A plan that tells which stories it chose: those of the plan before it, then free ones"""
    left, clips = [*chosen], []
    for clip in outcome:
        if clip.story == ANY_STORY and not left and free:
            left = [free.pop(chance % len(free))]
            chosen += left
        clips.append(Wanted(left.pop(0)) if clip.story == ANY_STORY and left else clip)
    return clips


def with_planned(outcome, planned):
    """Who still wants any story wants the one that is planned."""
    left = [*planned]
    return [clip._replace(story=left.pop(0)) if clip.story == ANY_STORY and left else clip for clip in outcome]


def with_stories(message):
    free, chosen, before = unspoken_of(message), [], []
    for text, outcome in message.before:
        if is_plan(outcome):
            outcome = with_chosen(outcome, chosen, free, 7 * len(message.text))
        before.append((text, outcome))
    plan = before[-1][1] if before and is_plan(before[-1][1]) else []
    planned = [story for story in chosen if any(clip.story == story for clip in plan)]
    outcomes = [with_planned(each, planned) if is_plan(each) else each for each in message.outcomes]
    return message._replace(before=before, outcomes=outcomes)
