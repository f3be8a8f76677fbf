"""What the encoder has learnt beside what it comes with."""

import json
from pathlib import Path

import numpy as np

from shipped import read_weights

MODEL = Path(__file__).parents[1] / "model"
MOST_STEPS = 127


def save(encoder, name):
    """What has changed of each matrix, in whole steps."""
    (shipped, places), learnt = read_weights(), dict(encoder.named_parameters())
    described, changes = [], []
    for own, whole in encoder.names.items():
        change = learnt[own].detach() - shipped[whole].squeeze()
        step = change.abs().max().item() / MOST_STEPS
        described.append({"at": places[whole], "count": change.numel(), "step": step})
        changes.append((change / step).round().numpy().astype(np.int8).flatten())
    np.concatenate(changes).tofile(MODEL / f"{name}.bin")
    (MODEL / f"{name}.json").write_text(json.dumps(described, indent=2) + "\n")
