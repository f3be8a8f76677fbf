"""
Which kinds of stories words ask for: "heart-warming", "stuff that went wrong", but not "the ring mishap", which is one
story. `python -m clips.wanted_kinds` learns it from `wanted_kinds.txt`, and from all that people want to see of films;
src/clips/wanted-kinds.ts computes the same.
"""

import itertools
import random
import re
from pathlib import Path

import numpy as np
import torch
from torch import nn
from torch.nn import functional

from marked_lines import TOKEN
from saved import save
from words import VECTORS, vector_of

LINES = Path(__file__).parent.parent / "lines"
FILE = Path(__file__).with_suffix(".txt")
KINDS = ["funny", "sad", "touching", "useful", "exciting", "mishap", "beginning", "customer"]
# Each word is seen between its neighbours.
SEEN = 3
DETECTORS = 128
KNOWN = VECTORS.shape[1] + 1
AS_ASKED = [*["{}"] * 8, "the {}", "the {}", "the {} one", "something {}", "{} ones", "{} stories", "{} moments", "the {} bits", "{} stuff", "a {} story"]
HOLDING = {*"a an the this that some any most more very really and or to of you me us people ones moments stories story bits stuff".split()}
# What stands for itself: "the puppet", "the soup disaster"
THINGS = Path(__file__).parent / "things.txt"
OF_THINGS = "disaster mishap fail accident drama mistake trick rescue tragedy joke adventure customer guest".split()
NAMING = ["the {}", "my {}", "the {}", *(f"the {{}} {thing}" for thing in OF_THINGS)]
REFUSED = ["no {}", "nothing {}", "not too {}", "less {}", "without {}", "isn't {}", "not {}", "too {}"]
SURE = 0.5
# "Craziest" and "sadder" are hardly ever written.
MORE_OR_MOST = [("i(er|est)$", "y"), (r"(.)\1(er|est)$", r"\1"), ("(er|est)$", "")]
ROUNDS = 4
OTHERS_AT_ONCE, OWN_AT_ONCE = 300, 300
WORTH_OF_OTHERS = 1.0


def tokens_of(phrase):
    return [token.lower() for token in TOKEN.findall(phrase.replace("-", " "))]


def asking_phrases():
    for line in FILE.read_text("utf8").splitlines():
        kinds, phrases = line.split(": ", 1)
        marks = np.array([kind in kinds.split() for kind in KINDS], np.float32)
        for phrase in phrases.split(" ; "):
            yield phrase, marks


def other_phrases(asking):
    """What people want to see; nobody can tell whether one that only has words of the others asks for a kind."""
    words = {word for phrase, marks in asking if marks.any() for word in tokens_of(phrase)}
    texts = [path.read_text("utf8") for path in sorted(LINES.rglob("*.txt"))]
    found = {phrase for text in texts for phrase in re.findall(r"\{[wo]:([^}]*)\}", text)}
    known = words | {word + "s" for word in words} | {word.removesuffix("s") for word in words}
    things = [thing for thing in THINGS.read_text("utf8").split() if thing not in known]
    named = [phrase.format(thing) for thing, phrase in zip(things, itertools.cycle(NAMING))]
    return [*sorted(phrase for phrase in found if not {*tokens_of(phrase)} <= words), *things, *named]


def told_of(phrase):
    rows = np.zeros((max(1, len(tokens_of(phrase))), KNOWN), np.float32)
    for row, word in zip(rows, tokens_of(phrase)):
        plain = [re.sub(ending, own, word) for ending, own in MORE_OR_MOST]
        vector = next((found for each in [word, *plain] if (found := vector_of(each)) is not None), None)
        if vector is None:
            row[-1] = 1
        else:
            row[:-1] = vector
    return rows


class Reader(nn.Module):
    def __init__(self):
        super().__init__()
        self.seen = nn.Conv1d(KNOWN, DETECTORS, SEEN, padding=SEEN // 2)
        self.kinds = nn.Linear(DETECTORS, len(KINDS))

    def forward(self, phrases):
        longest = max(len(phrase) for phrase in phrases)
        rows = np.zeros((len(phrases), longest, KNOWN), np.float32)
        taken = torch.zeros(len(phrases), 1, longest)
        for row, mark, phrase in zip(rows, taken, phrases):
            row[: len(phrase)] = phrase
            mark[0, : len(phrase)] = 1
        found = functional.relu(self.seen(torch.from_numpy(rows).transpose(1, 2))) * taken
        return self.kinds(functional.dropout(found.amax(2), 0.1, self.training))


def as_asked(phrase, marks, asking, chance):
    if chance.random() < 0.15:
        return chance.choice(REFUSED).format(phrase), np.zeros_like(marks)
    if len(phrase.split()) < 3 and not phrase.endswith("s"):
        phrase = chance.choice(AS_ASKED).format(phrase)
    if chance.random() < 0.15:
        other, others = chance.choice(asking)
        phrase, marks = f"{phrase} {chance.choice(['and', 'or', 'but'])} {other}", np.maximum(marks, others)
    return phrase, marks


def learn(asking, others, chance):
    reader = Reader()
    told = [told_of(phrase) for phrase in others]
    steps = ROUNDS * len(others) // OTHERS_AT_ONCE
    optimizer = torch.optim.AdamW(reader.parameters(), 3e-3, weight_decay=0.01)
    pace = torch.optim.lr_scheduler.OneCycleLR(optimizer, 3e-3, total_steps=steps)
    for _ in range(steps):
        own = [as_asked(*chance.choice(asking), asking, chance) for _ in range(OWN_AT_ONCE)]
        phrases = [told_of(phrase) for phrase, _ in own] + chance.sample(told, OTHERS_AT_ONCE)
        wanted = torch.zeros(len(phrases), len(KINDS))
        wanted[:OWN_AT_ONCE] = torch.from_numpy(np.stack([marks for _, marks in own]))
        cost = functional.binary_cross_entropy_with_logits(reader(phrases), wanted, reduction="none").sum(1)
        cost[OWN_AT_ONCE:] *= WORTH_OF_OTHERS
        optimizer.zero_grad()
        cost.mean().backward()
        optimizer.step()
        pace.step()
    return reader.eval()


def judge(asking, others, chance):
    """Of each sixth phrase, whether the others tell its kind"""
    held = asking[::6]
    reader = learn([each for each in asking if each not in held], others[: -len(others) // 20], chance)
    with torch.no_grad():
        found = reader([told_of(phrase) for phrase, _ in held]).numpy() > SURE
        wrong = reader([told_of(phrase) for phrase in others[-len(others) // 20 :]]).numpy().max(1) > SURE
    right = [own.any() == marks.any() and (own <= (marks > 0)).all() for own, (_, marks) in zip(found, held)]
    missed = [phrase for (phrase, _), own in zip(held, right) if not own]
    taken = [phrase for phrase, own in zip(others[-len(others) // 20 :], wrong) if own]
    print(f"{np.mean(right):.2f} of {len(held)} are told, {len(taken)} of {len(wrong)} others are taken for one")
    print("missed:", " ; ".join(missed), "\ntaken:", " ; ".join(taken))


if __name__ == "__main__":
    import sys

    torch.manual_seed(1)
    torch.set_flush_denormal(True)
    chance = random.Random(1)
    asking = [*asking_phrases()]
    others = other_phrases(asking)
    chance.shuffle(others)
    if "--judge" in sys.argv:
        judge(asking, others, chance)
    else:
        save({key: value.detach().flatten(1) if value.ndim > 1 else value.detach() for key, value in learn(asking, others, chance).state_dict().items()}, "wanted-kinds")
