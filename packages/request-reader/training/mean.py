"""Puts the mean of two networks in the place of the saved one: `python3 mean.py first OLDER_MODEL_FOLDER 0.6`."""

import argparse
from pathlib import Path

from saved import save, saved
from words import MODEL

if __name__ == "__main__":
    parser = argparse.ArgumentParser()
    parser.add_argument("name")
    parser.add_argument("older", type=Path, help="the folder with the network that it went on from")
    parser.add_argument("share", type=float, help="how much the later one counts")
    options = parser.parse_args()
    later, older = saved(options.name), saved(options.name, options.older)
    save({key: older[key].lerp(later[key], options.share) for key in later}, options.name)
