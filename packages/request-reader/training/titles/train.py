"""Trains the network that names clips: `python -m titles.train`. See README.md."""

import argparse
import random

import torch

from saved import save
from titles.called import all_called
from titles.calling import POWER, Words, learnt
from titles.marked import all_chosen
from titles.network import TitlesNetwork
from titles.told_of_titles import Story

BATCH = 16
# Every so many films are kept to judge by.
KEPT_PART = 10
# How much of the likelihood belongs to the title that somebody liked second best
SECOND = 0.4
# What it counts that a title holds a word that people call the story by: src/titles/titles-within.ts, too
WORTH_OF_CALLING = 1.5
# As calling.py weighs how often a word is used
A_THIRD = (1 / 3) ** POWER


class Example:
    def __init__(self, said, chosen, called):
        story = Story(said)
        self.told, self.vectors = torch.from_numpy(story.told), torch.from_numpy(story.vectors())
        starts = [story.starts[at] for at, *_ in story.spans]
        self.places = torch.tensor(
            [(start + first, start + behind) for start, (_, first, behind) in zip(starts, story.spans)]
        )
        self.spans = story.spans
        places = {span: at for at, span in enumerate(story.spans)}
        self.words, self.stems = Words(story.sentences, called), story.stems()
        self.right = [places[span] for span in chosen if span in places]

    def loss(self, network):
        shares = network(self.told, self.vectors, self.places).log_softmax(0)
        best, *others = self.right
        second = shares[others[0]] if others else shares[best]
        return -((1 - SECOND) * shares[best] + SECOND * second)

    @torch.no_grad()
    def found(self, network, calling):
        worths = network(self.told, self.vectors, self.places)
        worths += WORTH_OF_CALLING * self.words.calling(calling, self.stems)
        return worths.argmax().item()

    def holds_call(self, place):
        """Whether it holds a word that calls the story at least a third as often as any other"""
        shares = self.words.shares
        own = [shares[self.words.order[stem]] for stem in self.stems[place] if stem]
        return max(own, default=0) >= shares.max() * A_THIRD


def shared(one, other):
    """How much of two stretches is the same"""
    if one[0] != other[0]:
        return 0.0
    same = max(0, min(one[2], other[2]) - max(one[1], other[1]))
    return same / (max(one[2], other[2]) - min(one[1], other[1]))


def judged(network, calling, examples):
    network.eval()
    found = [example.found(network, calling) for example in examples]
    network.train()
    likest = [
        max(shared(example.spans[place], example.spans[right]) for right in example.right)
        for place, example in zip(found, examples)
    ]
    calls = [example.holds_call(place) for place, example in zip(found, examples) if example.words.is_known]
    return (
        f"just one of those chosen {sum(each == 1 for each in likest) / len(likest):.3f}, "
        f"half of it {sum(each >= 0.5 for each in likest) / len(likest):.3f}, "
        f"with a word that people call it by {sum(calls) / len(calls):.3f}"
    )


def train(options):
    torch.set_num_threads(options.cores)
    torch.manual_seed(1)
    chance = random.Random(1)
    stories, called = all_chosen(), all_called()
    films = sorted({film for (film, _), *_ in stories})
    chance.shuffle(films)
    kept = {*films[::KEPT_PART]} if not options.all else set()
    examples = [(story[0], Example(said, chosen, called.get(story))) for story, said, chosen in stories]
    to_judge = [example for film, example in examples if film in kept and example.right]
    to_learn = [example for film, example in examples if film not in kept and example.right]
    calling, network = learnt([example.words for example in to_learn]), TitlesNetwork()
    optimiser = torch.optim.AdamW(network.parameters(), options.rate, weight_decay=0.05)
    steps = options.rounds * (len(to_learn) // BATCH + 1)
    schedule = torch.optim.lr_scheduler.OneCycleLR(optimiser, options.rate, total_steps=steps)
    for turn in range(options.rounds):
        chance.shuffle(to_learn)
        for at in range(0, len(to_learn), BATCH):
            some = to_learn[at : at + BATCH]
            loss = sum(example.loss(network) for example in some) / len(some)
            optimiser.zero_grad()
            loss.backward()
            optimiser.step()
            schedule.step()
        print(turn + 1, f"{loss.item():.3f}", judged(network, calling, to_judge) if to_judge else "", flush=True)
    save(network.state_dict() | calling.state_dict(), "titles")


if __name__ == "__main__":
    parser = argparse.ArgumentParser()
    parser.add_argument("--rounds", type=int, default=8)
    parser.add_argument("--rate", type=float, default=3e-3)
    parser.add_argument("--all", action="store_true", help="keep no films to judge by")
    parser.add_argument("--cores", type=int, default=4)
    train(parser.parse_args())
