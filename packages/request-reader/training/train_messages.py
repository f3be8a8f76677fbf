"""Trains a network on the marked messages, with two cores: see README.md."""

import argparse
import random
import time
from pathlib import Path

import torch
from torch import nn

from marked_messages import ACTS, MARKS, read_blocks, topics_by_length, value_of, varied
from message_network import UNKNOWN, MessageNetwork, batch_of

BATCH = 32
SORTED_STEPS = 10
ACT_WEIGHT = 0.2
RATES = {"new": 1.5e-3, "further": 1e-3}
KEPT_SHARE = 0.05
# Of the lines that don't know all marks, each round sees some.
OLDER_SHARE = 0.2
SMOOTHING = 0.02


def figures_of(words, marks):
    """What counts for the plan: each marked figure, and which other marks there are."""
    figures = [(word, mark) for word, mark in zip(words, marks) if mark in "nmltbgk" and value_of(word)]
    return figures, set(marks) & set("fzrwx")


def told_by(found, marks):
    """The marks that were found, by the first name of each that is right."""
    names = [mark.split("/") for mark in marks]
    return [each[0] if mark in each else mark for mark, each in zip(found, names)]


def judged(network, messages):
    """The shares whose acts, whose marks, and whose both are right."""
    network.eval()
    right = [0, 0, 0]
    with torch.no_grad():
        for at in range(0, len(messages), 50):
            some = messages[at : at + 50]
            by_mark, by_act = network(*batch_of(some)[0])
            for row, (_, acts, words, marks) in enumerate(some):
                found = [MARKS[mark] for mark in by_mark[row, : len(words)].argmax(-1).tolist()]
                found, marks = told_by(found, marks), told_by(marks, marks)
                told = {act for act, score in zip(ACTS, by_act[row]) if score > 0}
                told = told or {ACTS[int(by_act[row].argmax())]}
                is_right = told == set(acts), figures_of(words, found) == figures_of(words, marks)
                right = [sum(pair) for pair in zip(right, (*is_right, all(is_right)))]
    network.train()
    return " ".join(f"{each / len(messages):.3f}" for each in right)


def loss_by_word(scores, marks):
    """How far the network is from any of the marks that a word may have."""
    is_word = marks.any(-1)
    likelihoods = scores[is_word].log_softmax(-1)
    right = likelihoods.masked_fill(marks[is_word] == 0, -1e4).logsumexp(-1)
    return -((1 - SMOOTHING) * right + SMOOTHING * likelihoods.mean(-1)).mean()


def steps_of(messages, chance):
    """Messages of like lengths meet in one step."""
    order, steps = messages[:], []
    chance.shuffle(order)
    for start in range(0, len(order), BATCH * SORTED_STEPS):
        alike = sorted(order[start : start + BATCH * SORTED_STEPS], key=lambda each: len(each[2]))
        steps += [alike[at : at + BATCH] for at in range(0, len(alike), BATCH)]
    chance.shuffle(steps)
    return steps


def train(options):
    torch.set_num_threads(2)
    torch.set_flush_denormal(True)
    torch.manual_seed(options.seed)
    chance = random.Random(options.seed)
    folder = Path(__file__).parent / "messages"
    older = sum(read_blocks(folder, False), [])
    blocks = read_blocks(folder / "whole", True)
    random.Random(1).shuffle(blocks)
    kept = 0 if options.all else int(len(blocks) * KEPT_SHARE)
    to_judge, messages = sum(blocks[:kept], []), sum(blocks[kept:], [])
    topics = topics_by_length(messages + older)
    network = MessageNetwork()
    if options.further:
        network.load(options.name)
    else:
        network.trunk.load(options.name.removeprefix("messages-"))
    rate = RATES["further" if options.further else "new"]
    optimiser = torch.optim.AdamW(network.parameters(), rate, weight_decay=0.01)
    of_older = int(len(older) * OLDER_SHARE)
    count = options.rounds * len(steps_of(messages + older[:of_older], random.Random(0))) + 1
    schedule = torch.optim.lr_scheduler.OneCycleLR(optimiser, rate, total_steps=count, pct_start=0.15)
    by_message = nn.BCEWithLogitsLoss(reduction="sum")
    for turn in range(options.rounds):
        started, losses = time.time(), []
        for step in steps_of(messages + chance.sample(older, of_older), chance):
            entries, marks, acts = batch_of([varied(message, topics, chance) for message in step])
            found, told = network(*entries)
            loss = loss_by_word(found, marks)
            is_known = acts != UNKNOWN
            loss = loss + ACT_WEIGHT * by_message(told[is_known], acts[is_known]) / len(step)
            optimiser.zero_grad()
            loss.backward()
            nn.utils.clip_grad_norm_(network.parameters(), 1.0)
            optimiser.step()
            schedule.step()
            losses.append(loss.item())
        network.save(options.name)
        shares = judged(network, to_judge) if to_judge else "none kept"
        seconds = round(time.time() - started)
        print(f"{turn + 1}: {sum(losses) / len(losses):.4f}, {shares}, {seconds} s", flush=True)


if __name__ == "__main__":
    parser = argparse.ArgumentParser()
    parser.add_argument("name", help="of the network, as src/messages knows it")
    parser.add_argument("--seed", type=int, default=1)
    parser.add_argument("--rounds", type=int, default=10)
    parser.add_argument("--further", action="store_true", help="go on from the saved network")
    parser.add_argument("--all", action="store_true", help="keep no messages to judge by")
    train(parser.parse_args())
