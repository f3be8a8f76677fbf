"""Learns by which of its words people call a story."""

import random

import numpy as np
import torch

from titles.network import CallingNetwork
from titles.told_of_titles import rarity_of, vectors_of
from titles.told_of_words import sayings_in, told_of_word

BATCH, ROUNDS, RATE = 16, 10, 3e-3
# Of stories that were called less often, nobody knows it.
FEWEST = 4
# What is said ten times as often counts five times as much.
POWER = 0.7


class Words:
    """All words that a story may be called by"""

    def __init__(self, sentences, called=None):
        sayings = sayings_in(sentences)
        self.order = {stem: at for at, stem in enumerate(sayings)}
        forms = [[sentences[at].places[word] for at, word in said] for said in sayings.values()]
        places = [next((place for place in known if place >= 0), -1) for known in forms]
        told = [
            told_of_word(said, sentences, rarity_of(place)) for said, place in zip(sayings.values(), places)
        ]
        known = np.concatenate([vectors_of(np.array(places)), np.array(told, np.float32)], 1) if told else None
        self.known = torch.from_numpy(known) if told else torch.zeros(0, CallingNetwork.ENTRY)
        counts = torch.tensor([float((called or {}).get(stem, 0)) for stem in sayings])
        self.is_known = counts.sum() >= FEWEST
        self.shares = counts**POWER / (counts**POWER).sum().clamp(min=1)

    def loss(self, network):
        return -(self.shares * network(self.known).log_softmax(0)).sum()

    @torch.no_grad()
    def calling(self, network):
        """How surely each word calls the story, beside the surest one of all"""
        if not self.order:
            return {}
        worths = network(self.known)
        return dict(zip(self.order, (worths - worths.max()).exp().tolist()))


def learnt(stories):
    chance, network = random.Random(1), CallingNetwork()
    stories = [story for story in stories if story.is_known]
    optimiser = torch.optim.AdamW(network.parameters(), RATE, weight_decay=0.05)
    steps = ROUNDS * -(-len(stories) // BATCH)
    schedule = torch.optim.lr_scheduler.OneCycleLR(optimiser, RATE, total_steps=steps)
    for _ in range(ROUNDS):
        chance.shuffle(stories)
        for at in range(0, len(stories), BATCH):
            some = stories[at : at + BATCH]
            optimiser.zero_grad()
            (sum(story.loss(network) for story in some) / len(some)).backward()
            optimiser.step()
            schedule.step()
    return network.eval()
