"""Puts the mean of two networks in the place of the saved one: `python3 mean.py first OLDER_MODEL_FOLDER 0.6`."""

import argparse
from pathlib import Path

import numpy as np

from words import MODEL

if __name__ == "__main__":
    parser = argparse.ArgumentParser()
    parser.add_argument("name")
    parser.add_argument("older", type=Path, help="the folder with the network that it went on from")
    parser.add_argument("share", type=float, help="how much the later one counts")
    options = parser.parse_args()
    later, older = (
        np.fromfile(folder / f"{options.name}.bin", "<f2").astype(np.float32)
        for folder in (MODEL, options.older)
    )
    mean = options.share * later + (1 - options.share) * older
    mean.astype("<f2").tofile(MODEL / f"{options.name}.bin")
