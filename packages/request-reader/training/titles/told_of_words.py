"""What is known of each word that a story may be called by: src/titles/told-of-words.ts computes the same."""

import math

DETERMINERS = {*"a an the my our his her their your this that".split()}
TOLD_OF_WORD = 13


def told_of_word(sayings, sentences, rarity):
    """`sayings` are the places where it is said: a sentence, and a word in that"""
    count, size = len(sayings), len(sentences)
    first, last = sayings[0][0], sayings[-1][0]

    def part(holds):
        return sum(holds(sentences[at], word) for at, word in sayings) / count

    return [
        math.log(count),
        count > 1,
        len({at for at, _ in sayings}) / size,
        first / size,
        last / size,
        (last - first) / size,
        first == 0,
        last == size - 1,
        part(lambda own, word: word > 0 and own.bare[word - 1].lower() in DETERMINERS),
        part(lambda own, word: own.is_marked[word] or word == len(own.words) - 1),
        part(lambda own, word: word > 0 and own.bare[word][:1].isupper()),
        part(lambda own, word: word > 0 and own.stems[word - 1] is not None),
        rarity,
    ]


def sayings_in(sentences):
    """Where each stem is said, in the order of the first time"""
    sayings = {}
    for at, own in enumerate(sentences):
        for word, stem in enumerate(own.stems):
            if stem:
                sayings.setdefault(stem, []).append((at, word))
    return sayings
