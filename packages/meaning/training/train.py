"""Teaches the encoder which sentences tell a topic: see README.md."""

import argparse
import json
import random
from pathlib import Path

import numpy as np
import torch

from encoder import LowerHalf, UpperHalf
from marked_talks import read_talks
from shipped import read_weights

MODEL = Path(__file__).parents[1] / "model"
TALKS_AT_ONCE = 4
RATE = 2e-4
STEPS_TO_FULL_RATE = 10
# How sharply the likeliest sentences stand out
SHARPNESS = 20
# Most has to be learnt from the other stories of a talk, and some from other talks.
SHARE_OF_OTHER_TALKS = 0.3
# Of the sentences before and after
SHARES_OF_BESIDE = (0.3, 0.15)
MOST_STEPS = 127


def directions_of(talks, lower, upper):
    sentences = [sentence for talk in talks for sentence in talk.sentences]
    topics = [topic for talk in talks for topic in talk.topics]
    return upper(lower(sentences + topics)).split([len(sentences), len(topics)])


def loss_of(talks, lower, upper):
    """How unlikely the sentences of the right stories are among those of their talk, and of all."""
    sentences, topics = directions_of(talks, lower, upper)
    likeness = SHARPNESS * topics @ sentences.T
    is_about = torch.block_diag(*(talk.is_about for talk in talks)) > 0
    is_own = torch.block_diag(*(torch.ones_like(talk.is_about) for talk in talks)) > 0

    def among(which):
        return likeness.masked_fill(~which, -torch.inf).logsumexp(1)

    right = among(is_about)
    own, all_talks = among(is_own) - right, likeness.logsumexp(1) - right
    return own.mean().lerp(all_talks.mean(), SHARE_OF_OTHER_TALKS)


def with_beside(likeness):
    count = likeness.shape[1]
    total, weights = likeness.clone(), torch.ones(count)
    for apart, share in enumerate(SHARES_OF_BESIDE, 1):
        total[:, apart:] += share * likeness[:, :-apart]
        total[:, :-apart] += share * likeness[:, apart:]
        weights[apart:] += share
        weights[:-apart] += share
    return total / weights


@torch.no_grad()
def judged(talks, lower, upper):
    """Of how many topics the likeliest sentence is in the right story."""
    right = []
    for talk in talks:
        sentences, topics = directions_of([talk], lower, upper)
        best = with_beside(topics @ sentences.T).argmax(1, keepdim=True)
        right.append(talk.is_about.gather(1, best))
    return torch.cat(right).float().mean().item()


def learn(talks, lower, upper, rounds):
    chance = random.Random(1)
    optimiser = torch.optim.Adam(upper.parameters())
    steps = rounds * -(-len(talks) // TALKS_AT_ONCE)
    step = 0
    for _ in range(rounds):
        order = chance.sample(talks, len(talks))
        for at in range(0, len(order), TALKS_AT_ONCE):
            step += 1
            optimiser.param_groups[0]["lr"] = RATE * min(
                step / STEPS_TO_FULL_RATE, 1 - (step - 1) / steps
            )
            optimiser.zero_grad()
            loss_of(order[at : at + TALKS_AT_ONCE], lower, upper).backward()
            torch.nn.utils.clip_grad_norm_(upper.parameters(), 1)
            optimiser.step()


def save(upper):
    """What has changed of each matrix, in whole steps."""
    (shipped, places), learnt = read_weights(), dict(upper.named_parameters())
    described, changes = [], []
    for own, name in upper.names.items():
        change = learnt[own].detach() - shipped[name].squeeze()
        step = change.abs().max().item() / MOST_STEPS
        described.append({"at": places[name], "count": change.numel(), "step": step})
        changes.append((change / step).round().numpy().astype(np.int8).flatten())
    np.concatenate(changes).tofile(MODEL / "learnt.bin")
    (MODEL / "learnt.json").write_text(json.dumps(described, indent=2) + "\n")


if __name__ == "__main__":
    parser = argparse.ArgumentParser()
    parser.add_argument("--rounds", type=int, default=3)
    parser.add_argument("--kept", type=int, default=0, help="which fifth of the talks is kept out")
    options = parser.parse_args()
    torch.set_num_threads(1)
    torch.set_flush_denormal(True)
    talks = read_talks()
    kept = talks[options.kept :: 5]
    others = [talk for at, talk in enumerate(talks) if at % 5 != options.kept]
    lower, upper = LowerHalf(), UpperHalf()
    print(f"kept out, before: {judged(kept, lower, upper):.1%}", flush=True)
    learn(others, lower, upper, options.rounds)
    print(f"kept out, after: {judged(kept, lower, upper):.1%}", flush=True)
    # What others have learnt is only there to compare.
    if options.kept == 0:
        save(upper)
