"""Several processes that learn as one: each has messages of its own, and all take the same steps."""

import os
import tempfile

import torch
from torch import distributed, multiprocessing


def _run(rank, count, meeting, work, options):
    # The library's own threads gain nothing with networks of this size.
    torch.set_num_threads(1)
    os.environ.setdefault("GLOO_SOCKET_IFNAME", "lo")
    distributed.init_process_group("gloo", f"file://{meeting}", rank=rank, world_size=count)
    work(options)


def together(count, work, options):
    with tempfile.TemporaryDirectory() as folder:
        multiprocessing.spawn(_run, (count, f"{folder}/meeting", work, options), count)


def is_first():
    return distributed.get_rank() == 0


def own_of(messages):
    """The part that this process learns from."""
    return messages[distributed.get_rank() :: distributed.get_world_size()]


def share_slopes(network):
    parameters = [*network.parameters()]
    slopes = torch.cat([each.grad.flatten() for each in parameters])
    distributed.all_reduce(slopes)
    slopes /= distributed.get_world_size()
    for each, own in zip(parameters, slopes.split([each.numel() for each in parameters])):
        each.grad.copy_(own.view_as(each))
