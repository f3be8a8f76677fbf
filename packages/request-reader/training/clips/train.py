"""Trains one of the networks on the marked conversations: see README.md."""

import argparse
import random
import time

import numpy as np
import torch
from torch import nn
from torch.nn import functional

from clips.batches import UNKNOWN, batch_of, outcomes_of
from clips.conversations import FOLDER
from clips.examples import all_examples
from clips.judging import in_half, judged_clips, judged_sentences
from clips.network import ClipsNetwork, SentencesNetwork
from clips.varied import varied

SUBJECTS = {
    "clips": (ClipsNetwork, judged_clips, varied),
    "sentences": (SentencesNetwork, judged_sentences, lambda example, _: example),
}
# These conversations are kept to judge by.
KEPT = ["e", "f"]
# How often a round sees each message of these; all others once
TIMES = {"plain": 0.4, "longer": 0.4, "lengthened": 3}
BATCH = 48
SORTED_STEPS = 12
EXTENT_WEIGHT = 0.5


def loss_of(network, examples):
    with in_half():
        found = network(*batch_of(examples))
    shapes, extents, added, coming = (scores.float() for scores in found)
    right_shapes, right_extents, right_added, right_coming = outcomes_of(examples)
    is_known = right_shapes != UNKNOWN
    by_shape = functional.binary_cross_entropy_with_logits(
        shapes[is_known], right_shapes[is_known], reduction="sum"
    )
    by_extent = functional.cross_entropy(
        extents.flatten(0, 1), right_extents.flatten(), ignore_index=UNKNOWN, reduction="sum"
    )
    by_number = sum(
        functional.cross_entropy(scores, right, ignore_index=UNKNOWN, reduction="sum")
        for scores, right in ((added, right_added), (coming, right_coming))
    )
    return (by_shape + EXTENT_WEIGHT * by_extent + by_number) / len(examples)


def steps_of(examples, chance):
    """Messages of like lengths meet in one step."""
    order, steps = examples[:], []
    chance.shuffle(order)
    for start in range(0, len(order), BATCH * SORTED_STEPS):
        alike = sorted(order[start : start + BATCH * SORTED_STEPS], key=lambda each: len(each.is_before))
        steps += [alike[at : at + BATCH] for at in range(0, len(alike), BATCH)]
    chance.shuffle(steps)
    return steps


def of_round(by_name, chance):
    """All that one round sees"""
    seen = []
    for name, examples in by_name.items():
        whole, part = divmod(TIMES.get(name, 1), 1)
        seen += examples * int(whole) + chance.sample(examples, int(part * len(examples)))
    return seen


def train(options):
    kept = [] if options.all else KEPT
    names = [path.stem for path in sorted(FOLDER.glob("*.txt")) if path.stem not in kept]
    to_learn = all_examples(names, options.subject, options.cores)
    to_judge = [each for some in all_examples(kept, options.subject, options.cores).values() for each in some]
    torch.set_num_threads(options.cores)
    torch.manual_seed(options.seed)
    chance, dice = random.Random(options.seed), np.random.default_rng(options.seed)
    first = next(each for some in to_learn.values() for each in some)
    new_network, judged, as_told = SUBJECTS[options.subject]
    network = new_network(first.states.shape[1], len(first.acts))
    if options.further:
        network.load(options.subject)
    optimiser = torch.optim.AdamW(network.parameters(), options.rate, weight_decay=0.03)
    count = options.rounds * (len(of_round(to_learn, chance)) // BATCH + 2)
    schedule = torch.optim.lr_scheduler.OneCycleLR(optimiser, options.rate, total_steps=count, pct_start=0.15)
    for turn in range(options.rounds):
        started, losses = time.time(), []
        for examples in steps_of([as_told(example, dice) for example in of_round(to_learn, chance)], chance):
            loss = loss_of(network, examples)
            optimiser.zero_grad()
            loss.backward()
            nn.utils.clip_grad_norm_(network.parameters(), 1.0)
            optimiser.step()
            schedule.step()
            losses.append(loss.item())
        shares = judged(network, to_judge) if to_judge else "nothing to judge by"
        seconds = round(time.time() - started)
        print(f"{turn + 1}: {sum(losses) / len(losses):.4f}, {shares}, {seconds} s", flush=True)
    network.save(options.subject)


if __name__ == "__main__":
    parser = argparse.ArgumentParser()
    parser.add_argument("subject", choices=SUBJECTS)
    parser.add_argument("--seed", type=int, default=1)
    parser.add_argument("--rounds", type=int, default=14)
    parser.add_argument("--rate", type=float, default=2e-3)
    parser.add_argument("--further", action="store_true", help="go on from the saved network")
    parser.add_argument("--all", action="store_true", help="keep no messages to judge by")
    parser.add_argument("--cores", type=int, default=4)
    train(parser.parse_args())
