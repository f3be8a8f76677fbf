"""How many messages lead to just the clips, and the sentences, that are right."""

import torch

from clips.batches import batch_of
from clips.told_of_stories import PLANNED

BATCH = 64


@torch.no_grad()
def all_found(network, examples):
    """Each example with the shapes, the extents and the number of others that the network finds"""
    network.eval()
    examples = sorted(examples, key=lambda example: len(example.is_before))
    for start in range(0, len(examples), BATCH):
        some = examples[start : start + BATCH]
        shapes, extents, added = network(*batch_of(some))
        yield from zip(some, shapes > 0, extents.argmax(-1), added.argmax(-1))
    network.train()


def shares_of(judged, names):
    """How many of those that are judged are right, by each name"""
    return ", ".join(f"{name} {sum(right) / len(right):.3f}" for name, right in zip(names, zip(*judged)))


def is_right(outcome, shapes, extents, added):
    """
    Everything; which clips there are, whatever becomes of their lengths; of these only the stories
    that are known, and only how many others come; and the lengths
    """
    right_shapes, right_extents, right_added = outcome
    is_shape = shapes[: len(right_shapes)].tolist() == right_shapes
    is_extent = extents[: len(right_extents)].tolist() == right_extents
    is_added = int(added) == right_added
    return is_shape and is_added and is_extent, is_shape and is_added, is_shape, is_added, is_extent


def judged_clips(network, examples):
    judged = [
        max(is_right(outcome, *found) for outcome in example.outcomes)
        for example, *found in all_found(network, examples)
    ]
    return shares_of(judged, ["all", "clips", "stories", "added", "extents"])


def judged_sentences(network, examples):
    """How many clips that are to change show just the right sentences, and the share of these in each"""
    judged = []
    for example, shapes, *_ in all_found(network, examples):
        is_shown = shapes[: len(example.of_stories), 0]
        right = [torch.tensor(outcome[0])[:, 0] for outcome in example.outcomes]
        if right[0].tolist() != example.of_stories[:, PLANNED.start].astype(bool).tolist():
            share = max((is_shown == each).float().mean().item() for each in right)
            judged.append([share == 1, share])
    return shares_of(judged, ["all", "sentences"])
