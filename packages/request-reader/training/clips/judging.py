"""How many messages lead to just the clips that are right."""

import torch

from clips.batches import batch_of

BATCH = 64
JUDGED = ["all", "clips", "stories", "added", "extents"]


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


@torch.no_grad()
def judged(network, examples):
    network.eval()
    right = [0] * len(JUDGED)
    examples = sorted(examples, key=lambda example: len(example.is_before))
    for start in range(0, len(examples), BATCH):
        some = examples[start : start + BATCH]
        shapes, extents, added = network(*batch_of(some))
        for example, *found in zip(some, shapes > 0, extents.argmax(-1), added.argmax(-1)):
            best = max(is_right(outcome, *found) for outcome in example.outcomes)
            right = [sum(pair) for pair in zip(right, best)]
    network.train()
    return ", ".join(f"{name} {each / len(examples):.3f}" for name, each in zip(JUDGED, right))
