"""The same message as somebody else might have typed it."""

from marked_lines import TOPICS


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


def with_slip(word, chance):
    at = chance.randrange(1, len(word) - 1)
    return chance.choice(
        [
            word[:at] + word[at + 1 :],
            word[:at] + word[at + 1] + word[at] + word[at + 2 :],
            word[: at + 1] + word[at:],
        ]
    )


def varied(message, topics, chance):
    words, marks = [*message.words], [*message.marks]
    known = {word.lower() for word in message.plan[0]} if message.plan else set()
    for start, end in passages_in(marks):
        if chance.random() < 0.35:
            old, new = words[start:end], chance.choice(topics[end - start])
            # Whoever speaks of what is planned has to go on doing so.
            if not {word.lower() for word in old if len(word) > 3} & known:
                words[start:end] = new
    if chance.random() < 0.3:
        words = [word.lower() for word in words]
    if chance.random() < 0.2:
        kept = [at for at, word in enumerate(words) if word not in ",.;:!"] or range(len(words))
        words, marks = [words[at] for at in kept], [marks[at] for at in kept]
    at = chance.randrange(len(words))
    if chance.random() < 0.2 and len(words[at]) > 4 and words[at].isalpha():
        words[at] = with_slip(words[at], chance)
    return message.copy(words=words, marks=marks)
