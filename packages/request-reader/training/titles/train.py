"""Trains the network that names clips: `python -m titles.train`. See README.md."""

import argparse
import random

import torch
from torch.nn.functional import softplus

from saved import save
from titles.called import all_called
from titles.calling import POWER, Words, learnt
from titles.marked import all_chosen, all_judged
from titles.network import TitlesNetwork
from titles.told_of_titles import Story

BATCH = 16
# Every so many films, and judged stories, are kept to judge by.
KEPT_PART = 10
# How much of the likelihood belongs to each title that somebody liked, from the best one on
CHOSEN = [0.6, 0.4]
JUDGED = [1, 0.6, 0.35]
# What it costs that a title which a story must not have comes near to its best ones
COST_OF_BAD = 3
BEST = 3
# In each later round, judged stories are seen so many times, beside so many others.
TIMES, OTHERS = 4, 1500
# As calling.py weighs how often a word is used
A_THIRD = (1 / 3) ** POWER


class Example:
    def __init__(self, said, liked, parts, called=None, fair=(), bad=()):
        self.story, self.parts = Story(said), parts
        self.vectors = torch.from_numpy(self.story.vectors())
        spans = self.story.spans
        starts = [self.story.starts[at] for at, *_ in spans]
        self.places = torch.tensor(
            [(start + first, start + behind) for start, (_, first, behind) in zip(starts, spans)]
        )
        self.words = Words(self.story.sentences, called)
        at = {span: place for place, span in enumerate(spans)}
        self.liked, self.fair, self.bad = ([at[span] for span in some if span in at] for some in (liked, fair, bad))
        self.liked = self.liked[: len(parts)]

    def tell(self, calling):
        self.told = torch.from_numpy(self.story.told_with(self.words.calling(calling)))

    def loss(self, worths):
        parts = torch.tensor(self.parts[: len(self.liked)])
        parts = parts / parts.sum()
        loss = -(parts * worths.log_softmax(0)[self.liked]).sum()
        if not self.bad:
            return loss
        seen = worths[[*self.liked, *self.fair, *self.bad]].log_softmax(0)
        best = worths[self.liked[:BEST]].mean()
        cost = COST_OF_BAD * softplus(worths[self.bad] - best + 1).mean()
        return loss / 2 - (parts * seen[: len(self.liked)]).sum() + cost

    def holds_call(self, place):
        """Whether it holds a word that calls the story at least a third as often as any other"""
        shares = self.words.shares
        own = [shares[self.words.order[stem]] for stem in self.story.stems()[place] if stem]
        return max(own, default=0) >= shares.max() * A_THIRD


def worths_of(network, examples):
    """Those of all stretches of several stories, which is many times as fast as one story after the other"""
    start, places = 0, []
    for example in examples:
        places.append(example.places + start)
        start += len(example.vectors)
    worths = network(
        torch.cat([example.told for example in examples]),
        torch.cat([example.vectors for example in examples]),
        torch.cat(places),
    )
    return worths.split([len(example.told) for example in examples])


@torch.no_grad()
def judged(network, chosen, marked):
    network.eval()
    found = [worths_of(network, [example])[0].argmax().item() for example in chosen]
    calls = [example.holds_call(place) for place, example in zip(found, chosen) if example.words.is_known]
    best = bad = 0
    for example in marked:
        seen = [*example.liked, *example.fair, *example.bad]
        place = seen[worths_of(network, [example])[0][seen].argmax().item()]
        best, bad = best + (place in example.liked[:2]), bad + (place in example.bad)
    network.train()
    return (
        f"just one of those chosen {sum(place in own.liked for place, own in zip(found, chosen)) / len(found):.3f}, "
        f"with a word that people call it by {sum(calls) / len(calls):.3f}, "
        f"of the judged ones one of the best two {best / len(marked):.3f}, a bad one {bad / len(marked):.3f}"
    )


def learn(network, rounds, stories_of_round, rates):
    groups = [{"params": [], "lr": rate} for rate in rates]
    for name, values in network.named_parameters():
        groups[name.startswith("plain")]["params"].append(values)
    optimiser = torch.optim.AdamW(groups, weight_decay=0.05)
    steps = rounds * -(-len(stories_of_round()) // BATCH)
    schedule = torch.optim.lr_scheduler.OneCycleLR(optimiser, rates, total_steps=steps)
    for _ in range(rounds):
        stories = stories_of_round()
        for at in range(0, len(stories), BATCH):
            some = stories[at : at + BATCH]
            optimiser.zero_grad()
            worths = worths_of(network, some)
            (sum(example.loss(own) for example, own in zip(some, worths)) / len(some)).backward()
            optimiser.step()
            schedule.step()
        yield


def train(options):
    torch.set_num_threads(options.cores)
    torch.manual_seed(1)
    chance = random.Random(1)
    stories, called = all_chosen(), all_called()
    films = sorted({film for (film, _), *_ in stories})
    chance.shuffle(films)
    kept = {*films[::KEPT_PART]} if not options.all else set()
    chosen = [(key[0], Example(said, liked, CHOSEN, called.get(key))) for key, said, liked in stories]
    marked = [Example(said, best, JUDGED, None, fair, bad) for said, best, fair, bad in all_judged()]
    to_judge = [example for film, example in chosen if film in kept and example.liked]
    to_learn = [example for film, example in chosen if film not in kept and example.liked]
    marked = [example for example in marked if example.liked]
    marked_kept = marked[::KEPT_PART] if not options.all else []
    marked = [example for example in marked if example not in marked_kept]
    calling, network = learnt([example.words for example in to_learn]), TitlesNetwork()
    for example in [*to_learn, *to_judge, *marked, *marked_kept]:
        example.tell(calling)

    def of_chosen():
        return chance.sample(to_learn, len(to_learn))

    def of_all():
        some = marked * TIMES + chance.sample(to_learn, min(OTHERS, len(to_learn)))
        return chance.sample(some, len(some))

    rounds = [*options.rounds]
    for count, stories_of_round, rates in zip(rounds, (of_chosen, of_all), ([3e-3, 3e-3], [2e-3, 5e-2])):
        for _ in learn(network, count, stories_of_round, rates):
            print(judged(network, to_judge, marked_kept) if to_judge else "learnt", flush=True)
    save(network.state_dict() | calling.state_dict(), "titles")


if __name__ == "__main__":
    parser = argparse.ArgumentParser()
    parser.add_argument("--rounds", type=int, nargs=2, default=[6, 4], help="of the chosen ones, and of all")
    parser.add_argument("--all", action="store_true", help="keep no films to judge by")
    parser.add_argument("--cores", type=int, default=4)
    train(parser.parse_args())
