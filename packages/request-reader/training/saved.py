"""How a network is kept: src/trunk.ts reads the same."""

import json

import numpy as np
import torch

from words import MODEL

HIGHEST = 127


def in_whole_numbers(matrix):
    """Each row behind the steps of all."""
    steps = np.abs(matrix).max(1, keepdims=True) / HIGHEST
    steps[steps == 0] = 1
    return steps.astype("<f4").tobytes() + np.round(matrix / steps).astype(np.int8).tobytes()


def save(values, name):
    shapes = ",\n".join(f'  "{key}": {list(value.shape)}' for key, value in values.items())
    numbers = [value.numpy().astype("<f4") for value in values.values()]
    parts = [each.tobytes() if each.ndim == 1 else in_whole_numbers(each) for each in numbers]
    (MODEL / f"{name}.json").write_text(f"{{\n{shapes}\n}}\n")
    (MODEL / f"{name}.bin").write_bytes(b"".join(parts))


def saved(name, folder=MODEL):
    shapes = json.loads((folder / f"{name}.json").read_text())
    kept = (folder / f"{name}.bin").read_bytes()
    values, at = {}, 0
    for key, shape in shapes.items():
        numbers = np.frombuffer(kept, "<f4", shape[0], at)
        at += numbers.nbytes
        if len(shape) > 1:
            whole = np.frombuffer(kept, np.int8, shape[0] * shape[1], at).reshape(shape)
            at += whole.nbytes
            numbers = whole * numbers[:, None]
        values[key] = torch.tensor(numbers)
    return values
