"""Trains the network on the marked requests with all cores: see README.md."""

import argparse
import random
import time
from pathlib import Path

import torch
import torch.distributed as together
import torch.multiprocessing as processes
from torch import nn

from marked_requests import (
    FORMS,
    MANNERS,
    PARTS,
    manner_of,
    part_of,
    read_requests,
    topics_by_length,
    varied,
)
from network import Network, entries_of

BATCH = 16
IGNORED = -100
FORM_WEIGHT = 0.2
MANNER_WEIGHT = 0.5
LEARNING_RATE = 4e-3
LATER_LEARNING_RATE = 1.5e-3
SORTED_STEPS = 20


def steps_of(requests, size, chance):
    """Requests of like lengths meet in one step, so that no process waits for another."""
    order = requests[:]
    chance.shuffle(order)
    steps = []
    for start in range(0, len(order), size * SORTED_STEPS):
        alike = sorted(
            order[start : start + size * SORTED_STEPS], key=lambda request: len(request.text)
        )
        steps += [alike[at : at + size] for at in range(0, len(alike) - size + 1, size)]
    chance.shuffle(steps)
    return steps


def entropy_of(found, known, smoothing):
    """None of what is unknown counts."""
    return nn.functional.cross_entropy(
        found.reshape(known.numel(), -1),
        known.view(-1),
        ignore_index=IGNORED,
        label_smoothing=smoothing,
        reduction="sum",
    ) / max(1, int((known != IGNORED).sum()))


def loss_of(network, batch):
    *entries, lengths = entries_of([words for words, _, _ in batch])
    longest = int(lengths.max())
    parts = torch.full((len(batch), longest), IGNORED)
    manners = torch.full((len(batch), longest), IGNORED)
    for row, (_, marks, request) in enumerate(batch):
        parts[row, : len(marks)] = torch.tensor([PARTS.index(part_of(mark)) for mark in marks])
        if request.has_manners:
            named = [MANNERS.index(manner_of(mark)) for mark in marks]
            manners[row, : len(marks)] = torch.tensor(named)
    requests = [request for _, _, request in batch]
    forms = torch.tensor([FORMS.index(request.form) for request in requests])
    single = torch.tensor(
        [IGNORED if each.is_single is None else int(each.is_single) for each in requests]
    )
    kept = (torch.rand(parts.shape) > 0.05).float()[..., None]
    by_part, by_manner, by_form, by_single = network(*entries, lengths, kept=kept)
    return (
        entropy_of(by_part, parts, 0.02)
        + MANNER_WEIGHT * entropy_of(by_manner, manners, 0.02)
        + FORM_WEIGHT * (entropy_of(by_form, forms, 0.05) + entropy_of(by_single, single, 0.05))
    )


def share_gradients(parameters, count):
    """All processes go on with the mean of what each has found."""
    gradients = torch.cat([parameter.grad.view(-1) for parameter in parameters])
    together.all_reduce(gradients)
    gradients /= count
    gradients *= min(1.0, 1 / (float(gradients.norm()) + 1e-6))
    at = 0
    for parameter in parameters:
        end = at + parameter.numel()
        parameter.grad = gradients[at:end].view_as(parameter).clone()
        at = end


def work(rank, count, options):
    torch.set_num_threads(1)
    address = f"tcp://127.0.0.1:{options.port}"
    together.init_process_group("gloo", init_method=address, rank=rank, world_size=count)
    requests = read_requests(Path(__file__).parent / "requests")
    topics = topics_by_length(requests)
    common, own = random.Random(options.seed), random.Random(options.seed * 100 + rank + 1)
    torch.manual_seed(options.seed)
    network = Network()
    if options.further:
        network.load(options.name)
    rate = LATER_LEARNING_RATE if options.further else LEARNING_RATE
    parameters = list(network.parameters())
    optimiser = torch.optim.AdamW(parameters, rate, weight_decay=0.01)
    rounds = len(steps_of(requests, BATCH * count, random.Random(0)))
    schedule = torch.optim.lr_scheduler.OneCycleLR(
        optimiser, rate, total_steps=options.rounds * rounds + 1, pct_start=0.12
    )
    for turn in range(options.rounds):
        started, sum_of_losses = time.time(), 0.0
        steps = steps_of(requests, BATCH * count, common)
        for step in steps:
            batch = [varied(request, topics, own) for request in step[rank::count]]
            loss = loss_of(network, [said for said in batch if said[0]])
            optimiser.zero_grad()
            loss.backward()
            share_gradients(parameters, count)
            optimiser.step()
            schedule.step()
            sum_of_losses += loss.item()
        if rank == 0:
            seconds = round(time.time() - started)
            print(f"{turn + 1}: {sum_of_losses / len(steps):.4f}, {seconds} s", flush=True)
            network.save(options.name)


if __name__ == "__main__":
    parser = argparse.ArgumentParser()
    parser.add_argument("name", help="of the network, as src/network.ts knows it")
    parser.add_argument("--seed", type=int, default=1)
    parser.add_argument("--rounds", type=int, default=10)
    parser.add_argument("--further", action="store_true", help="go on from the saved network")
    parser.add_argument("--processes", type=int, default=8)
    parser.add_argument("--port", type=int, default=29600)
    given = parser.parse_args()
    processes.spawn(work, args=(given.processes, given), nprocs=given.processes)
