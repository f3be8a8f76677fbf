"""The same message as somebody else might have typed it."""

from marked_lines import TOPICS
from words import PARTING, stem_of


def passages_in(marks):
    start = 0
    for at in range(1, len(marks) + 1):
        if at == len(marks) or marks[at] != marks[start]:
            if marks[start] in TOPICS:
                yield start, at
            start = at


def topics_by_length(messages):
    """All marked topics, by their number of words: one may stand for another of its length."""
    topics = {}
    for message in messages:
        for start, end in passages_in(message.marks):
            topics.setdefault(end - start, []).append(message.words[start:end])
    return topics


# As people type on a phone
SHORT = dict(you="u", your="ur", are="r", please="pls", thanks="thx", because="cuz", want="wanna")
SHORT |= dict(seconds="secs", minutes="mins", minute="min", video="vid", videos="vids", tomorrow="tmrw")
SHORT |= {"and": "n", "i'm": "im", "don't": "dont", "can't": "cant", "it's": "its", "that's": "thats"}
# Many languages have none.
ARTICLES = {"the", "a", "an"}


def in_short(words, chance):
    return [SHORT.get(word.lower(), word) if chance.random() < 0.6 else word for word in words]


def only(kept, words, marks, opens):
    """A further order begins with what is left of it."""
    if not kept:
        return words, marks, opens
    starts = [0, *(at + 1 for at in kept)]
    left = opens and [any(opens[start : at + 1]) for start, at in zip(starts, kept)]
    return [words[at] for at in kept], [marks[at] for at in kept], left


def with_slip(word, chance):
    at = chance.randrange(1, len(word) - 1)
    return chance.choice(
        [
            word[:at] + word[at + 1 :],
            word[:at] + word[at + 1] + word[at] + word[at + 2 :],
            word[: at + 1] + word[at:],
        ]
    )


def in_other_order(plan, chance):
    """What a plan is about first is struck no more often than what comes last."""
    words, marks = plan
    pieces, start = [], 0
    for end in [at for at, word in enumerate(words) if word == PARTING] + [len(words)]:
        pieces.append((words[start:end], marks[start:end]))
        start = end + 1
    chance.shuffle(pieces)
    ordered = ([], [])
    for piece in pieces:
        parting = ([PARTING], ["none"]) if ordered[0] else ([], [])
        for kept, between, own in zip(ordered, parting, piece):
            kept += between + own
    return ordered


def place_of(passage, words):
    """Where the same words stand one behind the other."""
    same = [word.lower() for word in passage]
    places = range(len(words) - len(same) + 1)
    return next((at for at in places if [word.lower() for word in words[at : at + len(same)]] == same), None)


def varied(message, topics, chance):
    words, marks, opens = [*message.words], [*message.marks], message.opens
    plan = message.plan and in_other_order(message.plan, chance)
    planned = {stem_of(word) for word in plan[0]} - {None} if plan else set()
    for start, end in passages_in(marks):
        if chance.random() < 0.35:
            old, new = words[start:end], chance.choice(topics[end - start])
            if not planned & {stem_of(word) for word in old}:
                words[start:end] = new
                continue
            # Whoever speaks of what is planned has to go on doing so.
            place = place_of(old, plan[0])
            if place is not None:
                words[start:end] = plan[0][place : place + end - start] = new
    if chance.random() < 0.3:
        words = [word.lower() for word in words]
    if chance.random() < 0.2:
        kept = [at for at, word in enumerate(words) if word not in ",.;:!"]
        words, marks, opens = only(kept, words, marks, opens)
    if chance.random() < 0.1:
        words = in_short(words, chance)
    if chance.random() < 0.06:
        # But not "two clips a day", where the word counts
        kept = [at for at, word in enumerate(words) if word not in ARTICLES or marks[at] in "nmse"]
        words, marks, opens = only(kept, words, marks, opens)
    at = chance.randrange(len(words))
    if chance.random() < 0.2 and len(words[at]) > 4 and words[at].isalpha():
        words[at] = with_slip(words[at], chance)
    return message.copy(words=words, marks=marks, opens=opens, plan=plan)
