"""
Which words tell of which topic: `associations.txt` holds what people say who speak of something without naming it.
Those that are said of the same things get directions that lie close together.
"""

import math
from collections import Counter
from pathlib import Path

import numpy as np
import torch
from torch.nn import functional

from saved import save
from topics.stems import learn_stems, stems_in
from words import MODEL

LISTS = Path(__file__).parent / "associations.txt"
SIZE, ROUNDS = 128, 6
# The surest words stand first.
WORTH_OF_NEXT = 0.95
LEAST_SUM = 0.1


def read_lists():
    lists = {}
    lines = [line.split(": ") for line in LISTS.read_text("utf8").splitlines()]
    learn_stems([text for line in lines for text in line])
    for topic, told in lines:
        stem = stems_in(topic)[0]
        lists.setdefault(stem, {}).update(dict.fromkeys(each for each in stems_in(told) if each != stem))
    return {topic: [*words] for topic, words in lists.items()}


def pairs_in(lists, usual):
    """How much two stems have to do with one another"""
    pairs = {(topic, topic): 1.0 for topic in lists}
    for topic, told in lists.items():
        for at, stem in enumerate(told):
            worth = WORTH_OF_NEXT**at * math.log(len(lists) / usual[stem]) / math.log(len(lists))
            for pair in ((topic, stem), (stem, topic)):
                pairs[pair] = pairs.get(pair, 0) + worth
    return pairs


def directions():
    """Each stem with its direction"""
    lists = read_lists()
    usual = Counter(stem for told in lists.values() for stem in told)
    # What is said of only one thing is near to nothing else.
    lists = {topic: [stem for stem in told if usual[stem] > 1 or stem in lists] for topic, told in lists.items()}
    pairs = pairs_in(lists, usual)
    places = {stem: at for at, stem in enumerate(dict.fromkeys(stem for stem, _ in pairs))}
    at = torch.tensor([[places[one], places[other]] for one, other in pairs]).T
    worths = torch.tensor([*pairs.values()])
    sums = torch.zeros(len(places)).index_add(0, at[0], worths).clamp(min=LEAST_SUM)
    table = torch.sparse_coo_tensor(at, worths / (sums[at[0]] * sums[at[1]]).sqrt(), [len(places)] * 2)
    torch.manual_seed(1)
    found, sizes, _ = torch.svd_lowrank(table.coalesce(), q=SIZE, niter=ROUNDS)
    return places, functional.normalize(found * sizes.sqrt(), dim=1).numpy().astype(np.float32)


def save_associations():
    places, table = directions()
    (MODEL / "associations.txt").write_text("".join(f"{stem}\n" for stem in places), "utf8")
    save({"directions.weight": torch.from_numpy(table)}, "associations")
