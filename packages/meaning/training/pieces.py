"""Parts a text into pieces as `../src/pieces.ts` does."""

import json
import re
import unicodedata

from shipped import SHIPPED

MOST_PIECES = 128
COST_OF_UNKNOWN = -20
UNKNOWN = 0


class Parting:
    def __init__(self):
        pieces = json.loads((SHIPPED / "vocab.json").read_text())
        self.pieces = {piece: (number, usual or 0) for number, (piece, usual) in enumerate(pieces)}
        self.longest = max(map(len, self.pieces))

    def __call__(self, text):
        whole = "▁" + re.sub(r"\s+", "▁", unicodedata.normalize("NFKC", text.lower()).strip())
        ways = [(0, 0, UNKNOWN)]
        for end in range(1, len(whole) + 1):
            best = (ways[end - 1][0] + COST_OF_UNKNOWN, end - 1, UNKNOWN)
            for start in range(max(0, end - self.longest), end):
                number, usual = self.pieces.get(whole[start:end], (UNKNOWN, -float("inf")))
                if ways[start][0] + usual > best[0]:
                    best = (ways[start][0] + usual, start, number)
            ways.append(best)
        numbers, end = [], len(whole)
        while end > 0:
            _, end, number = ways[end]
            # Neighbours that nobody knows are one.
            if number != UNKNOWN or numbers[-1:] != [UNKNOWN]:
                numbers.append(number)
        return numbers[::-1][:MOST_PIECES]
