"""The places among clips that words name: src/clips/named-places.ts finds the same."""

from words import value_of

ORDINALS = "first second third fourth fifth sixth seventh eighth".split()
LAST = {"last", "final"}
THROUGH = {"to", "through", "-", "–"}


def place_named_by(word, count=0):
    """`3` as well as `third`, and `middle` of so many; 0 where it names none"""
    if word == "middle":
        return (count + 1) // 2 if count % 2 else 0
    if word in ORDINALS:
        return ORDINALS.index(word) + 1
    return int(word) if word.isdigit() and len(word) < 3 else 0


def span_named_by(word, following, end, count):
    """How many of these words name several places together, and the first and the last of these"""
    several = int(value_of(following) or 0)
    if following in THROUGH:
        return 3, place_named_by(word), place_named_by(end)
    if word == "first":
        return 2, 1, several
    return (2, count - several + 1, count) if word in LAST else (0, 0, 0)


def named_places(words, count):
    """
    Of each word the places, among so many, that it names: each of `first two`, `last 3` and `2 to 4`
    names them all.
    """
    words = [word.lower() for word in words]
    named = [{place_named_by(word, count)} & {*range(1, count + 1)} for word in words]
    for at, neighbours in enumerate(zip(words, [*words[1:], ""], [*words[2:], "", ""])):
        length, first, last = span_named_by(*neighbours, count)
        if 0 < first < last <= count:
            named[at : at + length] = [{*range(first, last + 1)}] * length
    return named
