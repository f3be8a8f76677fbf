"""What is known of each sentence beside the others, whatever a message says: src/clips/told-of-sentences.ts computes the same."""

import numpy as np

from clips.said_words import stems_in
from marked_lines import TOKEN

TOLD_OF_SENTENCE = 12
# They mean somebody or something that was named before.
REFERRING = set("he she it they him her them that this those these his its their there then".split())
GOING_ON = set("and but so because then or".split())
NAMED_WITHIN = 4
SHORT, USUAL = 4, 20


def plain_words(text):
    return [word.lower().replace("’", "'").split("'")[0] for word in TOKEN.findall(text)]


def share_said(stems, others):
    return len(stems & others) / len(stems) if stems else 0.0


def told_of_sentences(said, whole):
    """`said` holds the sentences by their lines, and `whole` the lines of their story."""
    words = [plain_words(text) for text in said.values()]
    stems = [stems_in(text) for text in said.values()]
    first, last = min(whole), max(whole)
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
            ]
        )
    return np.array(rows, np.float32)
