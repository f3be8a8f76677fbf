"""
Teaches which story of a talk is meant by a topic: see README.md. The sentence encoder learns along, and what it has
learnt for this is kept beside what it knows of all else.
"""

import argparse
import random
import time
from multiprocessing import Pool
from pathlib import Path

import numpy as np
import torch
from torch import nn

from clips.conversations import FOLDER, messages_in
from clips.films import lines_of
from meanings import MEANING  # noqa: F401
from encoder import Encoder
from likeness import by_story
from saved import save
from saving import save as save_encoder
from talks import Talk, read_talks
from topics.associations import SIZE, save_associations
from topics.facts import Told, direction_of
from topics.network import Nearness, edges_of
from topics.stems import learn_stems

TALKS_AT_ONCE, TOPICS_AT_ONCE = 4, 40
RATE, STEPS_TO_FULL_RATE, FASTER = 3e-4, 30, 5
ROUNDS = 2


def films():
    """What somebody has asked for, and got"""
    called = {}
    for path in sorted(FOLDER.glob("*.txt")):
        for message in messages_in(path):
            for clip in message.clips:
                if clip.topic:
                    called.setdefault(message.film, {}).setdefault(clip.topic, set()).add(clip.story)
    for film, topics in called.items():
        told = lines_of(film)
        answers = torch.tensor([[float(story in own) for story in told] for own in topics.values()])
        sentences = [line for lines in told.values() for line in lines.values()]
        stories = torch.tensor([at for at, lines in enumerate(told.values()) for _ in lines])
        yield Talk(sentences, stories, [*topics], answers, [])


def words_of(talk):
    """Of each wish, the facts of its words and their directions"""
    sentences, stories, wishes = talk
    parted = [[] for _ in range(max(stories) + 1)]
    for text, story in zip(sentences, stories):
        parted[story].append(text)
    told, nothing, found = Told(parted), np.zeros(SIZE, np.float32), []
    for wish in wishes:
        facts, stems = told.facts_of(wish)
        known = [direction_of(stem) for stem in stems]
        directions = np.array([nothing if each is None else each for each in known]).reshape(-1, SIZE)
        found.append((facts.astype(np.float16), directions.astype(np.float16)))
    return found


class Asked:
    """A talk, and what each word of what is asked for has to do with its stories"""

    def __init__(self, talk, words):
        self.talk, self.words, self.edges = talk, words, edges_of(talk.stories)

    def odds(self, network, directions, places):
        """How likely each story is meant by each of some topics"""
        sentences, wishes = directions
        own = [self.words[place] for place in places]
        of_topic = [at for at, (facts, _) in enumerate(own) for _ in facts]
        facts, known = (torch.from_numpy(np.concatenate(parts)).float() for parts in zip(*own))
        words = facts, known, torch.tensor(of_topic, dtype=torch.long)
        return network(by_story(self.talk, sentences, wishes), words, self.edges)


def read_all(talks, cores):
    texts = [text for talk in talks for text in talk.sentences + talk.wishes]
    learn_stems(texts)
    # Each process has them from this one.
    direction_of(texts[0])
    parts = [(talk.sentences, talk.stories.tolist(), talk.wishes) for talk in talks]
    with Pool(cores) as pool:
        return [Asked(*each) for each in zip(talks, pool.map(words_of, parts, 8))]


def loss_of_some(talks, encoder, network):
    chosen = [torch.randperm(len(each.talk.wishes))[:TOPICS_AT_ONCE].tolist() for each in talks]
    texts = [part for each, places in zip(talks, chosen) for part in (each.talk.sentences, [each.talk.wishes[at] for at in places])]
    found = iter(encoder(sum(texts, [])).split([len(part) for part in texts]))
    losses = []
    for each, places in zip(talks, chosen):
        odds, answers = each.odds(network, (next(found), next(found)), places), each.talk.answers[places]
        losses.append((odds.logsumexp(1) - odds.masked_fill(answers == 0, -1e9).logsumexp(1)).mean())
    return sum(losses) / len(losses)


@torch.no_grad()
def judged(talks, encoder, network):
    """Of how many topics the likeliest story is right"""
    encoder.eval(), network.eval()
    right = []
    for each in talks:
        talk = each.talk
        found = encoder(talk.sentences + talk.wishes).split([len(talk.sentences), len(talk.wishes)])
        best = each.odds(network, found, range(len(talk.wishes))).argmax(1)
        right += talk.answers.gather(1, best[:, None])[:, 0].tolist()
    encoder.train(), network.train()
    return sum(right) / max(1, len(right))


def learn(talks, kept, encoder, network, rounds):
    parts = [{"params": encoder.parameters(), "faster": 1}, {"params": network.parameters(), "faster": FASTER}]
    optimiser = torch.optim.Adam(parts)
    steps, step, started = rounds * (len(talks) // TALKS_AT_ONCE), 0, time.time()
    for _ in range(rounds):
        order = random.sample(talks, len(talks))
        for at in range(0, len(order) - TALKS_AT_ONCE + 1, TALKS_AT_ONCE):
            step += 1
            pace = RATE * min(step / STEPS_TO_FULL_RATE, 1 - (step - 1) / steps)
            for part in optimiser.param_groups:
                part["lr"] = part["faster"] * pace
            optimiser.zero_grad()
            loss_of_some(order[at : at + TALKS_AT_ONCE], encoder, network).backward()
            nn.utils.clip_grad_norm_([*encoder.parameters(), *network.parameters()], 1)
            optimiser.step()
            if step % 200 == 0 or step == steps:
                print(f"{step} of {steps}: {judged(kept, encoder, network):.1%}, {time.time() - started:.0f} s", flush=True)


if __name__ == "__main__":
    parser = argparse.ArgumentParser()
    parser.add_argument("--cores", type=int, default=4)
    parser.add_argument("--rounds", type=int, default=ROUNDS)
    parser.add_argument("--judge", help="a file of talks that it doesn't learn")
    options = parser.parse_args()
    torch.set_num_threads(1)
    judge = read_talks([Path(options.judge)]) if options.judge else []
    talks = read_all([*read_talks(), *films(), *judge], options.cores)
    torch.set_num_threads(options.cores)
    torch.set_flush_denormal(True)
    torch.manual_seed(1)
    random.seed(1)
    kept = talks[len(talks) - len(judge) :]
    encoder, network = Encoder(), Nearness()
    learn(talks[: len(talks) - len(judge)], kept, encoder, network, options.rounds)
    save_encoder(encoder, "topics")
    save(network.eval().state_dict(), "topics")
    save_associations()
