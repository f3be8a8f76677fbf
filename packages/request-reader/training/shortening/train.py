"""Trains the network that tells which sentence of a clip is missed least: see README.md."""

import argparse
import random

import numpy as np
import torch

from saved import save
from shortening.network import ShorteningNetwork
from shortening.orders import all_orders
from shortening.told_of_kept import Story, told_of_kept

BATCH = 64
# Every so many films are kept to judge by.
KEPT_PART = 10


def steps_of(said, groups):
    """What is known each time one goes, and which may: those that go together do so in any order."""
    story, kept = Story(said), [*range(len(said))]
    for group in groups:
        left = {*group}
        while left:
            yield told_of_kept(story, kept), [float(at in left) for at in kept]
            gone = left.pop()
            kept = [at for at in kept if at != gone]


def batch_of(steps):
    longest = max(len(right) for _, right in steps)
    told = np.zeros((len(steps), longest, steps[0][0].shape[1]), np.float32)
    is_there, may_go = np.zeros((2, len(steps), longest), np.float32)
    for row, (own, right) in enumerate(steps):
        told[row, : len(own)], is_there[row, : len(own)], may_go[row, : len(own)] = own, 1, right
    return map(torch.from_numpy, (told, is_there, may_go))


def loss_of(scores, may_go):
    return (scores.logsumexp(1) - scores.masked_fill(may_go == 0, -1e9).logsumexp(1)).mean()


@torch.no_grad()
def judged(network, steps):
    network.eval()
    told, is_there, may_go = batch_of(steps)
    scores = network(told, is_there)
    network.train()
    share = may_go.gather(1, scores.argmax(1, keepdim=True)).mean().item()
    return f"{share:.1%} of the sentences that go first are right, {loss_of(scores, may_go).item():.3f}"


def train(options):
    torch.manual_seed(1)
    chance = random.Random(1)
    films = sorted({film for film, *_ in all_orders()})
    kept = set() if options.all else {*films[::KEPT_PART]}
    to_learn, to_judge = [], []
    for film, *order in all_orders():
        (to_judge if film in kept else to_learn).extend(steps_of(*order))
    network = ShorteningNetwork(to_learn[0][0].shape[1])
    optimiser = torch.optim.AdamW(network.parameters(), options.rate, weight_decay=0.05)
    count = options.rounds * (len(to_learn) // BATCH + 1)
    schedule = torch.optim.lr_scheduler.OneCycleLR(optimiser, options.rate, total_steps=count)
    for turn in range(options.rounds):
        chance.shuffle(to_learn)
        for start in range(0, len(to_learn), BATCH):
            told, is_there, may_go = batch_of(to_learn[start : start + BATCH])
            loss = loss_of(network(told, is_there), may_go)
            optimiser.zero_grad()
            loss.backward()
            optimiser.step()
            schedule.step()
        print(f"{turn + 1}: {judged(network, to_judge) if to_judge else loss.item()}", flush=True)
    values = network.state_dict().items()
    save({key: value.flatten(1) if value.ndim == 3 else value for key, value in values}, "shortening")


if __name__ == "__main__":
    parser = argparse.ArgumentParser()
    parser.add_argument("--rounds", type=int, default=12)
    parser.add_argument("--rate", type=float, default=2e-3)
    parser.add_argument("--all", action="store_true", help="keep no films to judge by")
    train(parser.parse_args())
