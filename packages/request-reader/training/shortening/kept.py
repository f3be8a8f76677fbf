"""Trains the network that tells which sentences tell a story in less time: see README.md."""

import argparse
import json
import random
from pathlib import Path

import numpy as np
import torch
from torch import nn
from torch.nn import functional

from saved import save

SIZE, TOGETHER = 48, 32
# Each sentence is seen with the one before it and the one behind it.
SEEN = 3
BATCH = 16
# What is needed says less of a clip than what somebody has left of it.
WORTH_OF_NEEDS = 0.3
# Most sentences make sense without most others.
USUALLY = -2.0
# Every so many stories are kept to judge by.
KEPT_PART = 8


class KeptNetwork(nn.Module):
    """src/shortening/worth-of-kept.ts computes the same."""

    def __init__(self, known, words, signs, dropout=0.3):
        super().__init__()
        self.known, self.words = nn.Linear(known, SIZE), nn.Linear(words, SIZE)
        self.near = nn.Conv1d(SIZE, SIZE, SEEN, padding=SEEN // 2)
        self.worth = nn.Linear(SIZE, 3)
        self.later, self.earlier = nn.Linear(SIZE, TOGETHER), nn.Linear(SIZE, TOGETHER)
        self.signs = nn.Linear(signs, TOGETHER)
        self.linked = nn.Linear(TOGETHER + signs, 4)
        self.dropout = nn.Dropout(dropout)
        with torch.no_grad():
            self.linked.bias[:3] = USUALLY

    def forward(self, known, words, signs):
        """Of each sentence its worth, also as the first and as the last one; and what each has to do with each earlier one"""
        own = torch.relu(self.known(known) + self.words(self.dropout(words)))
        near = self.near(self.dropout(own).transpose(1, 2)).transpose(1, 2)
        states = self.dropout(own + torch.relu(near))
        later, earlier = self.later(states)[:, :, None], self.earlier(states)[:, None]
        together = torch.relu(later + earlier + self.signs(signs))
        return self.worth(states), self.linked(torch.cat([self.dropout(together), signs], -1))


def ways_of(count):
    """Of all ways to keep some sentences: which are kept, the first and the last one, and which follow one another"""
    kept = np.arange(1, 2**count)[:, None] >> np.arange(count) & 1
    places = np.arange(count)
    first = places == kept.argmax(1)[:, None]
    last = places == count - 1 - kept[:, ::-1].argmax(1)[:, None]
    behind = np.zeros((len(kept), count, count))
    for later in range(count):
        for earlier in range(later):
            between = kept[:, earlier + 1 : later].sum(1) == 0
            behind[:, later, earlier] = kept[:, later] * kept[:, earlier] * between
    return tuple(torch.tensor(each, dtype=torch.float32) for each in (kept, first, last, behind))


def worths_of(ways, worth, linked):
    """How well each way tells the story"""
    kept, first, last, behind = ways
    is_earlier = torch.ones(linked.shape[1:3]).tril(-1)
    needs, wants = (functional.softplus(linked[..., at]) * is_earlier for at in (1, 2))
    lacks = (kept @ needs + kept @ wants.transpose(1, 2)) * (1 - kept)
    follows = torch.einsum("wij,bij->bw", behind, linked[..., 3])
    return worth[..., 0] @ kept.T + worth[..., 1] @ first.T + worth[..., 2] @ last.T + follows - lacks.sum(2)


def examples_in(stories):
    """One for each length, with what fits into it and what somebody would keep"""
    for story in stories:
        count = len(story["known"])
        signs = np.zeros((count, count, len(story["links"][0]["signs"])), np.float32)
        needed = np.zeros((count, count), np.float32)
        for link in story["links"]:
            signs[link["place"], link["earlier"]] = link["signs"]
            needed[link["place"], link["earlier"]] = link["isNeeded"]
        told = [np.array(story["known"], np.float32), np.array(story["words"], np.float32), signs, needed]
        for choice in story["choices"]:
            fits, good = np.zeros((2, 2**count - 1), bool)
            fits[np.array(choice["fitting"]) - 1], good[np.array(choice["good"]) - 1] = True, True
            yield count, [*told, fits, good]


def batches_of(examples, chance):
    """Those of stories with as many sentences are read together."""
    by_count = {}
    for count, example in chance.sample(examples, len(examples)):
        by_count.setdefault(count, []).append(example)
    batches = [
        (count, [torch.from_numpy(np.stack(part)) for part in zip(*own[start : start + BATCH])])
        for count, own in by_count.items()
        for start in range(0, len(own), BATCH)
    ]
    return chance.sample(batches, len(batches))


def loss_of(network, ways, known, words, signs, needed, fits, good):
    worth, linked = network(known, words, signs)
    worths = worths_of(ways, worth, linked)
    choice = worths.masked_fill(~fits, -1e9).logsumexp(1) - worths.masked_fill(~good, -1e9).logsumexp(1)
    told = functional.binary_cross_entropy_with_logits(linked[..., 0], needed, reduction="none").tril(-1)
    return choice.sum() + WORTH_OF_NEEDS * told.sum() / known.shape[1]


@torch.no_grad()
def judged(network, examples, ways):
    """Of how many lengths the best way is one that somebody would choose"""
    network.eval()
    right = []
    for count, (known, words, signs, _, fits, good) in batches_of(examples, random.Random(1)):
        best = worths_of(ways[count], *network(known, words, signs)).masked_fill(~fits, -1e9).argmax(1, True)
        right += good.gather(1, best).flatten().tolist()
    network.train()
    return f"{np.mean(right):.1%} of {len(right)} are just as somebody would have them"


def trained(to_learn, ways, options):
    _, (known, words, signs, *_) = to_learn[0]
    network = KeptNetwork(known.shape[1], words.shape[1], signs.shape[2])
    chance = random.Random(torch.initial_seed())
    optimiser = torch.optim.AdamW(network.parameters(), options.rate, weight_decay=0.05)
    steps = options.rounds * len(batches_of(to_learn, chance))
    schedule = torch.optim.lr_scheduler.OneCycleLR(optimiser, options.rate, total_steps=steps + 1)
    for _ in range(options.rounds):
        for count, parts in batches_of(to_learn, chance):
            loss = loss_of(network, ways[count], *parts) / BATCH
            optimiser.zero_grad()
            loss.backward()
            optimiser.step()
            schedule.step()
    return network


def beside(values):
    """Several layers, each of which hears only its own network"""
    if values[0].ndim == 1:
        return torch.cat(values)
    if values[0].ndim == 2:
        return torch.block_diag(*values)
    return torch.stack([torch.block_diag(*taps) for taps in zip(*(each.unbind(2) for each in values))], 2)


def joined(networks):
    """One network that finds the mean of what several find"""
    saved = [network.state_dict() for network in networks]
    values = {}
    for key in saved[0]:
        own = [each[key] for each in saved]
        if key.endswith("bias") and key.startswith(("worth", "linked")):
            values[key] = torch.stack(own).mean(0)
        elif key == "worth.weight":
            values[key] = torch.cat(own, 1) / len(own)
        elif key == "linked.weight":
            together, signs = zip(*(each.split([TOGETHER, each.shape[1] - TOGETHER], 1) for each in own))
            values[key] = torch.cat([*together, torch.stack(signs).sum(0)], 1) / len(own)
        elif key in ("known.weight", "words.weight", "signs.weight"):
            values[key] = torch.cat(own)
        else:
            values[key] = beside(own)
    return values


def train(options):
    stories = json.loads(options.told.read_text())
    to_judge = [] if options.all else [*examples_in(stories[::KEPT_PART])]
    to_learn = [*examples_in(stories if options.all else [each for at, each in enumerate(stories) if at % KEPT_PART])]
    ways = {count: ways_of(count) for count in {count for count, _ in to_learn + to_judge}}
    networks = []
    for seed in range(options.networks):
        torch.manual_seed(seed)
        networks.append(trained(to_learn, ways, options))
        print(f"{seed + 1}: {judged(networks[-1], to_judge or to_learn, ways)}", flush=True)
    values = joined(networks).items()
    save({key: value.flatten(1) if value.ndim == 3 else value for key, value in values}, "kept")


if __name__ == "__main__":
    parser = argparse.ArgumentParser()
    parser.add_argument("told", type=Path, help="what judged/shorter-stories/learn.ts has written")
    parser.add_argument("--networks", type=int, default=3)
    parser.add_argument("--rounds", type=int, default=6)
    parser.add_argument("--rate", type=float, default=2e-3)
    parser.add_argument("--all", action="store_true", help="keep no stories to judge by")
    train(parser.parse_args())
