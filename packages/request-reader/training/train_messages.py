"""Trains a network on the marked messages, with one core: see README.md."""

import argparse
import random
import time
from pathlib import Path

import torch
from torch import nn

from marked_messages import ACTS, MARKS, read_blocks, topics_by_length, value_of, varied
from message_network import MessageNetwork, batch_of

BATCH = 32
SORTED_STEPS = 10
ACT_WEIGHT = 2
RATES = {"new": 1.5e-3, "further": 1e-3}
KEPT_SHARE = 0.08


def figures_of(words, marks):
    """What counts for the plan: each marked figure, and which other marks there are."""
    figures = [(word, mark) for word, mark in zip(words, marks) if mark in "nmltbgk" and value_of(word)]
    return figures, set(marks) & set("fzrwx")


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
                told = {act for act, score in zip(ACTS, by_act[row]) if score > 0}
                told = told or {ACTS[int(by_act[row].argmax())]}
                is_right = told == set(acts), figures_of(words, found) == figures_of(words, marks)
                right = [sum(pair) for pair in zip(right, (*is_right, all(is_right)))]
    network.train()
    return " ".join(f"{each / len(messages):.3f}" for each in right)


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
    torch.set_num_threads(1)
    torch.set_flush_denormal(True)
    torch.manual_seed(options.seed)
    chance = random.Random(options.seed)
    blocks = read_blocks(Path(__file__).parent / "messages")
    random.Random(1).shuffle(blocks)
    kept = 0 if options.all else int(len(blocks) * KEPT_SHARE)
    to_judge, messages = sum(blocks[:kept], []), sum(blocks[kept:], [])
    topics = topics_by_length(messages)
    network = MessageNetwork()
    if options.further:
        network.load(options.name)
    else:
        network.trunk.load(options.name.removeprefix("messages-"))
    rate = RATES["further" if options.further else "new"]
    optimiser = torch.optim.AdamW(network.parameters(), rate, weight_decay=0.01)
    count = options.rounds * len(steps_of(messages, random.Random(0))) + 1
    schedule = torch.optim.lr_scheduler.OneCycleLR(optimiser, rate, total_steps=count, pct_start=0.15)
    by_word = nn.CrossEntropyLoss(ignore_index=-100, label_smoothing=0.02)
    by_message = nn.BCEWithLogitsLoss()
    for turn in range(options.rounds):
        started, losses = time.time(), []
        for step in steps_of(messages, chance):
            entries, marks, acts = batch_of([varied(message, topics, chance) for message in step])
            found, told = network(*entries)
            loss = by_word(found.reshape(-1, len(MARKS)), marks.view(-1))
            loss = loss + ACT_WEIGHT * by_message(told, acts)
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
