"""Teaches the encoder which stories answer a wish: see README.md."""

import argparse
import random
import time

import numpy as np
import torch
from torch import nn
from torch.nn import functional

from encoder import Encoder
from likeness import SHARPNESS, by_story
from saving import save
from talks import read_talks

TALKS_AT_ONCE = 4
WISHES_OF_TALK = 32
RATE = 3e-4
STEPS_TO_FULL_RATE = 15
# So likely is a story that answers a wish, and so much less likely each other one.
USUAL_LIKENESS, SPREAD = 0.7, 1 / 8
WORTH_OF_TRUTH = 3
KEPT_PARTS = 20


def loss_of(talk, answers, wishes, absent, sentences):
    """How unlikely the right stories are among all, and how likely each is that tells nothing of it."""
    found = by_story(talk, sentences, wishes)
    scores = SHARPNESS * found
    among = scores.logsumexp(1) - scores.masked_fill(answers == 0, -1e9).logsumexp(1)
    every = torch.cat([found, by_story(talk, sentences, absent)])
    truth = functional.pad(answers, (0, 0, 0, len(absent)))
    told = functional.binary_cross_entropy_with_logits((every - USUAL_LIKENESS) / SPREAD, truth)
    return among.mean() + WORTH_OF_TRUTH * told


def loss_of_some(talks, encoder):
    chosen = [torch.randperm(len(talk.wishes))[:WISHES_OF_TALK] for talk in talks]
    texts = [
        [[talk.wishes[at] for at in places], talk.absent, talk.sentences]
        for talk, places in zip(talks, chosen)
    ]
    parts = [part for talk in texts for part in talk]
    found = iter(encoder(sum(parts, [])).split([len(part) for part in parts]))
    losses = [
        loss_of(talk, talk.answers[places], next(found), next(found), next(found))
        for talk, places in zip(talks, chosen)
    ]
    return sum(losses) / len(losses)


@torch.no_grad()
def judged(talks, encoder):
    """Of how many wishes the likeliest story answers it: of those with one such story, and of others."""
    encoder.eval()
    right = {True: [], False: []}
    for talk in talks:
        found = encoder(talk.sentences + talk.wishes).split([len(talk.sentences), len(talk.wishes)])
        best = by_story(talk, *found).argmax(1)
        for answers, story in zip(talk.answers, best):
            right[bool(answers.sum() == 1)].append(answers[story].item())
    encoder.train()
    return ", ".join(f"{np.mean(own):.1%}" for own in right.values())


def learn(talks, encoder, rounds, kept):
    chance = random.Random(1)
    optimiser = torch.optim.Adam(encoder.parameters())
    steps, step, started = rounds * (len(talks) // TALKS_AT_ONCE), 0, time.time()
    for _ in range(rounds):
        order = chance.sample(talks, len(talks))
        for at in range(0, len(order) - TALKS_AT_ONCE + 1, TALKS_AT_ONCE):
            step += 1
            pace = min(step / STEPS_TO_FULL_RATE, 1 - (step - 1) / steps)
            optimiser.param_groups[0]["lr"] = RATE * pace
            optimiser.zero_grad()
            loss_of_some(order[at : at + TALKS_AT_ONCE], encoder).backward()
            nn.utils.clip_grad_norm_(encoder.parameters(), 1)
            optimiser.step()
            if step % 50 == 0:
                print(f"{step} of {steps}: {judged(kept, encoder)}, {time.time() - started:.0f} s", flush=True)
                save(encoder, "learnt")


if __name__ == "__main__":
    parser = argparse.ArgumentParser()
    parser.add_argument("--rounds", type=int, default=2)
    parser.add_argument("--cores", type=int, default=4)
    options = parser.parse_args()
    torch.set_num_threads(options.cores)
    torch.set_flush_denormal(True)
    torch.manual_seed(1)
    talks = read_talks()
    kept = talks[::KEPT_PARTS]
    others = [talk for at, talk in enumerate(talks) if at % KEPT_PARTS > 0]
    encoder = Encoder()
    print(f"{len(talks)} talks, before: {judged(kept, encoder)}", flush=True)
    learn(others, encoder, options.rounds, kept)
    print(f"kept out: {judged(kept, encoder)}", flush=True)
    save(encoder, "learnt")
