"""
How near the words of a topic are to those of a story: "climate change" to "glacier", but not to "change of clothes".
`python -m clips.topics` learns it from the talks of packages/meaning, and from what people call the stories of films;
src/clips/words-near.ts computes the same.
"""

import argparse
import random
import re

import numpy as np
import torch
from torch import nn
from torch.nn import functional

from clips.conversations import FOLDER, messages_in
from clips.films import stories_of
from clips.train import KEPT
from meanings import MEANING  # noqa: F401
from saved import save
from talks import read_talks
from words import VECTORS, vector_of

WORD = re.compile(r"[\w'’]+")
KNOWN, SIZE, INNER = VECTORS.shape[1], 100, 32
KEPT_PART = 20
WISHES_AT_ONCE, FILMS_AT_ONCE = 32, 2
ROUNDS, RATE, STEPS_TO_FULL_RATE = 4, 2e-3, 30


class Nearness(nn.Module):
    """Words are compared one by one, and all of a topic with all of a story."""

    def __init__(self):
        super().__init__()
        self.asked, self.told = nn.Linear(KNOWN, 2 * SIZE), nn.Linear(KNOWN, 2 * SIZE)
        for layer in (self.asked, self.told):
            layer.weight.data = torch.eye(KNOWN, SIZE).repeat(1, 2).T + 0.01 * torch.randn(2 * SIZE, KNOWN)
            layer.bias.data.zero_()
        # How much each word counts, by itself and among all
        self.asked_inner, self.told_inner = nn.Linear(KNOWN, INNER), nn.Linear(KNOWN, INNER)
        self.asked_worth, self.told_worth = nn.Linear(INNER, 2), nn.Linear(INNER, 1)
        self.worth = nn.Parameter(torch.tensor([12.0, 9.0]))
        self.dropout = nn.Dropout(0.2)

    def forward(self, topics, stories):
        """Of each topic and each story; both are rows of words, filled up with nothing."""
        is_asked, is_told = topics.any(-1), stories.any(-1)
        alone, together = self.asked(self.dropout(topics)).split(SIZE, -1)
        own, whole = self.told(self.dropout(stories)).split(SIZE, -1)
        worth = self.asked_worth(functional.relu(self.asked_inner(topics))).masked_fill(~is_asked[..., None], -1e9)
        alike = torch.einsum("tad,sbd->tasb", *(functional.normalize(each, dim=-1) for each in (alone, own)))
        nearest = alike.masked_fill(~is_told, -1).amax(-1)
        by_word = (worth[..., 0].softmax(1)[..., None] * nearest).sum(1)
        shares = self.told_worth(functional.relu(self.told_inner(stories))).masked_fill(~is_told[..., None], -1e9).softmax(1)
        asked = functional.normalize((worth[..., 1:].softmax(1) * together).sum(1), dim=-1)
        told = functional.normalize((shares * whole).sum(1), dim=-1)
        return self.worth[0] * by_word + self.worth[1] * asked @ told.T


def rows_of(texts):
    found = [[vector for word in WORD.findall(text) if (vector := vector_of(word)) is not None] for text in texts]
    rows = torch.zeros(len(texts), max(1, *map(len, found)), KNOWN)
    for row, vectors in zip(rows, found):
        if vectors:
            row[: len(vectors)] = functional.normalize(torch.from_numpy(np.stack(vectors)), dim=1)
    return rows


class Film:
    def __init__(self, stories, topics, answers):
        self.stories, self.topics, self.answers = rows_of(stories), rows_of(topics), answers


def talks():
    for talk in read_talks():
        stories = [[] for _ in range(talk.answers.shape[1])]
        for text, story in zip(talk.sentences, talk.stories.tolist()):
            stories[story].append(text)
        yield Film([" ".join(story) for story in stories], talk.wishes, talk.answers)


def films():
    """What somebody has asked for, and got"""
    called = {}
    for path in sorted(FOLDER.glob("*.txt")):
        for message in messages_in(path) if path.stem not in KEPT else []:
            for clip in message.clips:
                if clip.topic:
                    called.setdefault(message.film, {}).setdefault(clip.topic, set()).add(clip.story)
    for film, topics in called.items():
        told = stories_of(film)
        answers = torch.tensor([[float(story in own) for story in told] for own in topics.values()])
        yield Film([*told.values()], [*topics], answers)


def unlikelihood(found, answers):
    return (found.logsumexp(1) - found.masked_fill(answers == 0, -1e9).logsumexp(1)).mean()


@torch.no_grad()
def judged(network, kept):
    network.eval()
    right = [film.answers.gather(1, network(film.topics, film.stories).argmax(1)[:, None]) for film in kept]
    network.train()
    return torch.cat(right).mean().item()


def learn(network, learnt, kept):
    optimiser = torch.optim.Adam(network.parameters())
    steps = ROUNDS * (len(learnt) // FILMS_AT_ONCE)
    for step in range(steps):
        at = step * FILMS_AT_ONCE % (len(learnt) // FILMS_AT_ONCE * FILMS_AT_ONCE)
        if at == 0:
            random.shuffle(learnt)
        optimiser.param_groups[0]["lr"] = RATE * min((step + 1) / STEPS_TO_FULL_RATE, 1 - step / steps)
        optimiser.zero_grad()
        for film in learnt[at : at + FILMS_AT_ONCE]:
            some = torch.randperm(len(film.topics))[:WISHES_AT_ONCE]
            (unlikelihood(network(film.topics[some], film.stories), film.answers[some]) / FILMS_AT_ONCE).backward()
        nn.utils.clip_grad_norm_(network.parameters(), 1)
        optimiser.step()
        if (step + 1) * ROUNDS % steps == 0:
            print(f"{judged(network, kept):.1%} of the topics of {len(kept)} others", flush=True)


if __name__ == "__main__":
    parser = argparse.ArgumentParser()
    parser.add_argument("--cores", type=int, default=1)
    options = parser.parse_args()
    torch.set_num_threads(options.cores)
    torch.set_flush_denormal(True)
    torch.manual_seed(1)
    random.seed(1)
    network, own = Nearness(), [*talks()]
    kept = own[::KEPT_PART]
    learn(network, [film for film in own if film not in kept] + [*films()], kept)
    save(network.eval().state_dict(), "topics")
