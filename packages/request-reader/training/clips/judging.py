"""How many messages lead to just the clips, and the sentences, that are right."""

import torch

from clips.batches import batch_of
from clips.likeliest import likeliest
from clips.told_of_stories import PLANNED

BATCH = 64


def in_half():
    """Numbers of half the size, which some processors multiply several times faster"""
    return torch.autocast("cpu", torch.bfloat16)


@torch.no_grad()
def all_found(network, examples):
    """Each example with the scores that the network finds"""
    network.eval()
    examples = sorted(examples, key=lambda example: len(example.is_before))
    for start in range(0, len(examples), BATCH):
        some = examples[start : start + BATCH]
        with in_half():
            found = network(*batch_of(some))
        yield from zip(some, *(scores.float() for scores in found))
    network.train()


def shares_of(judged, names):
    """How many of those that are judged are right, by each name"""
    return ", ".join(f"{name} {sum(right) / len(right):.3f}" for name, right in zip(names, zip(*judged)))


def is_right(outcome, shapes, extents, added):
    """
    Everything; which clips there are, whatever becomes of their lengths; of these only the stories,
    and only how many of any other come; and the lengths
    """
    right_shapes, right_extents, right_added = outcome
    is_shape = shapes.tolist() == right_shapes
    is_extent = all(own == right for own, right, shown in zip(extents, right_extents, right_shapes) if any(shown))
    is_added = added == right_added
    return is_shape and is_added and is_extent, is_shape and is_added, is_shape, is_added, is_extent


def judged_clips(network, examples):
    judged = []
    for example, shapes, extents, added, coming in all_found(network, examples):
        own = shapes[: len(example.of_stories)]
        found, others = likeliest(own, added, coming, example.of_stories)
        lengths = extents.argmax(-1).tolist()
        judged.append(max(is_right(outcome, found, lengths, others) for outcome in example.outcomes))
    return shares_of(judged, ["all", "clips", "stories", "added", "extents"])


def judged_sentences(network, examples):
    """How many clips that are to change show just the right sentences, and the share of these in each"""
    judged = []
    for example, shapes, *_ in all_found(network, examples):
        is_shown = shapes[: len(example.of_stories)].argmax(-1) % 2 == 1
        right = [torch.tensor(outcome[0])[:, 0] for outcome in example.outcomes]
        if right[0].tolist() != example.of_stories[:, PLANNED.start].astype(bool).tolist():
            share = max((is_shown == each).float().mean().item() for each in right)
            judged.append([share == 1, share])
    return shares_of(judged, ["all", "sentences"])
