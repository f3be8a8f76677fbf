"""Trains one of the networks on the marked conversations: see README.md."""

import argparse
import math
import random
import time

import numpy as np
import torch
from torch import nn

from clips.batches import UNKNOWN, batch_of, outcomes_of
from clips.conversations import FOLDER
from clips.examples import Part, all_examples
from clips.judging import in_half, judged_clips, judged_sentences
from clips.network import ClipsNetwork, SentencesNetwork
from clips.varied import varied

SUBJECTS = {
    "clips": (ClipsNetwork, judged_clips, varied),
    "sentences": (SentencesNetwork, judged_sentences, lambda example, _: example),
}
# These conversations are kept to judge by; customers have written those in `u1` to `u6`, `u8` and `ub`.
KEPT = "e f u1 u2 u3 u4 u5 u6 u7 u8 u9 ua ub".split()
# So have they these.
REAL = "rq rr rt rv rw rx".split()
# Several wishes at once, and corrections of their plans
SEVERAL = "sa sb sc sd se sf sg sh si".split()
# How often a round sees each message of these; all others once
TIMES = {"plain": 0.4, "longer": 0.4, "lengthened": 3, "examples": 3} | dict.fromkeys(REAL, 3) | dict.fromkeys(SEVERAL, 2)
# So many of all messages that could want something else, too, are learnt with that as well.
JOINED = 0.7
BATCH = 48
SORTED_STEPS = 12
EXTENT_WEIGHT = 0.5


def missed(scores, right):
    """How unlikely each of all that are equally right is"""
    shares = scores.log_softmax(-1)[:, None].expand(*right.shape, -1)
    likely = shares.gather(-1, right.clamp(min=0)[..., None])[..., 0]
    return -(likely * (right != UNKNOWN)).flatten(2).sum(2) if right.ndim > 2 else -likely * (right != UNKNOWN)


def loss_of(network, examples):
    """Whatever is equally right may come, so it counts how likely any of it is."""
    with in_half():
        found = network(*batch_of(examples))
    shapes, extents, added, coming = (
        missed(scores.float(), right) for scores, right in zip(found, outcomes_of(examples))
    )
    loss = shapes + EXTENT_WEIGHT * extents + added + coming
    return -(-loss).logsumexp(1).mean() + math.log(loss.shape[1])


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


def parts_to_learn(names, options):
    """What is made up at a desk counts less than what sounds like customers."""
    joined = JOINED if options.subject == "clips" else 0
    return [Part(name, 1 if name in [*REAL, *SEVERAL] else options.share, joined) for name in names]


def train(options):
    kept = [] if options.all else KEPT
    names = [path.stem for path in sorted(FOLDER.glob("*.txt")) if path.stem not in kept]
    to_learn = all_examples(parts_to_learn(names, options), options.subject, options.cores)
    judging = all_examples([*map(Part, kept)], options.subject, options.cores)
    to_judge = [each for some in judging.values() for each in some]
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
    parser.add_argument("--share", type=float, default=1, help="learn from only so many of the older messages")
    parser.add_argument("--cores", type=int, default=4)
    train(parser.parse_args())
