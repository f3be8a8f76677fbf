"""What is known of each sentence beside the others, and how much of it a message quotes: src/clips/told-of-sentences.ts computes the same."""

import numpy as np

from clips.said_words import stems_in
from marked_lines import TOKEN

TOLD_OF_SENTENCE = 14
# They mean somebody or something that was named before.
REFERRING = set("he she it they him her them that this those these his its their there then".split())
GOING_ON = set("and but so because then or".split())
NAMED_WITHIN = 4
SHORT, USUAL = 4, 20
# Fewer words that follow one another are said by chance.
FEWEST_QUOTED, MOST_QUOTED = 3, 6


def plain_words(text):
    return [word.lower().replace("’", "'").split("'")[0] for word in TOKEN.findall(text)]


def share_said(stems, others):
    return len(stems & others) / len(stems) if stems else 0.0


def written_words(text):
    """Nobody who quotes minds the signs: "dont buy a piano"."""
    return [word.lower().replace("’", "").replace("'", "") for word in TOKEN.findall(text) if word[0].isalnum()]


def quoted_in(written, words):
    """How many words of a sentence stand in a message one behind the other"""
    longest, lengths = 0, [0] * (len(words) + 1)
    for own in written:
        lengths = [0] + [lengths[at] + 1 if word == own else 0 for at, word in enumerate(words)]
        longest = max(longest, *lengths)
    return min(longest, MOST_QUOTED)


def told_of_sentences(text, said, whole):
    """`said` holds the sentences by their lines, and `whole` the lines of their story."""
    words = [plain_words(text) for text in said.values()]
    stems = [stems_in(text) for text in said.values()]
    first, last = min(whole), max(whole)
    written = written_words(text)
    quoted = [quoted_in(written, written_words(own)) for own in said.values()]
    most = max(FEWEST_QUOTED, *quoted)
    rows = []
    for at, line in enumerate(said):
        opening = words[at][:NAMED_WITHIN]
        before, behind = stems[at - 1] if at else set(), stems[at + 1] if at + 1 < len(stems) else set()
        rows.append(
            [
                line < first,
                line > last,
                line == first,
                line == last,
                any(word in REFERRING for word in opening),
                opening[:1] != [] and opening[0] in GOING_ON,
                "?" in words[at],
                len(words[at]) < SHORT,
                len(words[at]) / USUAL,
                share_said(stems[at], before),
                share_said(stems[at], behind),
                share_said(stems[at], set().union(*stems[:at], *stems[at + 1 :])),
                quoted[at] / MOST_QUOTED,
                quoted[at] == most,
            ]
        )
    return np.array(rows, np.float32)
