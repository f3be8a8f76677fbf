"""The networks. src/clips/network.ts computes the same."""

import torch
from torch import nn
from torch.nn import functional

from clips.outcomes import EXTENTS, MOST_ADDED, MOST_COMING
from clips.told_of_stories import PLANNED, TOLD_OF_STORY
from clips.told_of_phrases import TOLD_OF_PHRASE
from clips.told_of_sentences import TOLD_OF_SENTENCE
from clips.told_of_words import TOLD_OF_WORD
from clips.shape_sets import SHAPE_SETS
from saved import save, saved

WORD_SIZE, STORY_SIZE, SIDE_SIZE, ACTS_SIZE = 128, 48, 8, 48
STATE_SIZE = 160
OUTCOME_SIZE, ADDED_SIZE = 224, 128
# Of a word and a story
TOLD_OF_BOTH = TOLD_OF_WORD + TOLD_OF_PHRASE
# What may be said of one sentence alone, such as that a clip ends there
POINTERS = 16
SENTENCE_SIZE = 128
# Each word is seen with the two before it and the two behind it.
SEEN = 5
# What is planned stays so unless the words speak against it.
AS_PLANNED = 2


class Forgetting(nn.Module):
    """Leaves out the same numbers of all words, or of all stories, of a message while it learns"""

    def __init__(self, share):
        super().__init__()
        self.share = share

    def forward(self, states, of_all):
        if not self.training:
            return states
        sizes = [1 if at == of_all else size for at, size in enumerate(states.shape)]
        is_left = torch.rand(sizes) > self.share
        return states * (is_left / (1 - self.share)).to(states.dtype)


class ClipsNetwork(nn.Module):
    """`read_size` numbers tell what the reader makes of a word, and `acts_size` what a message does."""

    size_beside = 4 * STATE_SIZE

    def __init__(self, read_size, acts_size, dropout=0.35):
        super().__init__()
        self.words = nn.Linear(read_size, WORD_SIZE)
        self.story = nn.Linear(TOLD_OF_STORY, STORY_SIZE)
        # Whether a word was written before the message
        self.sides = nn.Embedding(2, SIDE_SIZE)
        self.entry = nn.Linear(WORD_SIZE + TOLD_OF_BOTH + STORY_SIZE + SIDE_SIZE, STATE_SIZE)
        self.phrases = nn.Conv1d(STATE_SIZE, STATE_SIZE, SEEN, padding=SEEN // 2)
        self.passages = nn.Conv1d(STATE_SIZE, STATE_SIZE, SEEN, padding=SEEN // 2)
        self.acts = nn.Linear(acts_size, ACTS_SIZE)
        said = 2 * STATE_SIZE
        self.outcome = nn.Linear(said + self.size_beside + TOLD_OF_STORY + ACTS_SIZE, OUTCOME_SIZE)
        self.shapes = nn.Linear(OUTCOME_SIZE, len(SHAPE_SETS))
        self.extent = nn.Linear(OUTCOME_SIZE, len(EXTENTS))
        self.others = nn.Linear(2 * said + TOLD_OF_STORY + acts_size, ADDED_SIZE)
        self.added = nn.Linear(ADDED_SIZE, MOST_ADDED + 1)
        self.coming = nn.Linear(ADDED_SIZE, MOST_COMING + 1)
        self.forgetting, self.dropout = Forgetting(dropout), nn.Dropout(dropout)

    def entered(self, words, of_words, known):
        """The same as one layer for all that is known of each word beside each story, in a part of the time"""
        sizes = [WORD_SIZE + SIDE_SIZE, TOLD_OF_BOTH, STORY_SIZE]
        of_word, of_both, of_story = self.entry.weight.split(sizes, 1)
        states = functional.linear(words, of_word, self.entry.bias)
        return (
            states[:, None]
            + functional.linear(of_words, of_both)
            + functional.linear(known, of_story)[:, :, None]
        )

    def said_of_each(self, words, of_words, of_stories, is_there):
        """What the words say of each story; `is_there` tells which words of which stories fill up nothing."""
        texts, stories, *_ = of_words.shape
        states = torch.relu(self.entered(words, of_words, self.story(of_stories))) * is_there[..., None]
        states, is_there = states.flatten(0, 1).transpose(1, 2), is_there.flatten(0, 1)[:, None]
        for layer in (self.phrases, self.passages):
            states = states + torch.relu(layer(self.forgetting(states, 2))) * is_there
        mean = states.sum(-1) / is_there.sum(-1).clamp(min=1)
        return self.dropout(torch.cat([states.max(-1)[0], mean], -1)).unflatten(0, (texts, stories))

    def told_beside(self, said, _, is_story):
        """What the words say of the others, and the most that they say of any"""
        others = (is_story.sum(1, keepdim=True) - 1).clamp(min=1)
        return [(said.sum(1, keepdim=True) - said) / others, said.max(1, keepdim=True)[0].expand_as(said)]

    def scored(self, outcome, *_):
        return self.shapes(outcome)

    def forward(self, states, is_before, of_words, told_of_stories, acts, is_word, is_story):
        """
        The scores of the shapes that each story has together, of its extents, of the number of clips of any story that
        come, and of the number of all stories that come
        """
        of_stories, besides = told_of_stories[..., :TOLD_OF_STORY], told_of_stories[..., TOLD_OF_STORY:]
        words = self.forgetting(torch.relu(self.words(states)), 1)
        words = torch.cat([words, self.sides(is_before).to(words.dtype)], -1)
        is_there = is_word[:, None] * is_story[..., None]
        is_story = is_story[..., None]
        said = self.said_of_each(words, of_words, of_stories, is_there) * is_story
        beside = self.told_beside(said, of_stories, is_story)
        done = torch.relu(self.acts(self.dropout(acts)))[:, None].expand(*said.shape[:2], -1)
        told = torch.cat([said, *beside, of_stories, done], -1)
        outcome = self.dropout(torch.relu(self.outcome(told)))
        as_planned = AS_PLANNED * (2 * of_stories[..., PLANNED] - 1) @ SHAPE_SETS.T.to(of_stories)
        shapes = self.scored(outcome, besides, is_story) + as_planned
        of_each = said.sum(1) / is_story.sum(1)
        of_all = torch.cat([of_each, said.max(1)[0], of_stories[:, 0], acts], -1)
        others = self.dropout(torch.relu(self.others(of_all)))
        return shapes, self.extent(outcome), self.added(others), self.coming(others)

    def load(self, name):
        """As much of a saved network as has the same sizes"""
        own = self.state_dict()
        for key, values in saved(name).items():
            if own[key].numel() == values.numel():
                own[key].copy_(values.view_as(own[key]))

    def save(self, name):
        """What is seen of several words at once lies side by side."""
        values = self.state_dict().items()
        save({key: value.flatten(1) if value.ndim == 3 else value for key, value in values}, name)


class SentencesNetwork(ClipsNetwork):
    """
    Its stories are the sentences of one clip, in their order: "end it there" is said of one, and
    means those behind it. Only their shapes are learnt.
    """

    size_beside = 3 * POINTERS

    def __init__(self, *sizes):
        super().__init__(*sizes)
        self.pointers = nn.Linear(2 * STATE_SIZE + TOLD_OF_STORY, POINTERS)
        self.sentence = nn.Linear(OUTCOME_SIZE + TOLD_OF_SENTENCE, SENTENCE_SIZE)
        self.near = nn.Conv1d(SENTENCE_SIZE, SENTENCE_SIZE, SEEN, padding=SEEN // 2)
        self.around = nn.Conv1d(SENTENCE_SIZE, SENTENCE_SIZE, SEEN, padding=SEEN // 2)
        self.shown = nn.Linear(SENTENCE_SIZE, len(SHAPE_SETS))
        # There are few examples: all but what tells of the others begins as the clips have learnt it.
        self.load("clips")

    def told_beside(self, said, of_stories, is_story):
        """
        How surely some things are said of each sentence and of no other one, of one before it, or of
        one behind it
        """
        scores = self.pointers(torch.cat([said, of_stories], -1))
        own = scores.masked_fill(is_story == 0, -1e4).softmax(1)
        up_to_own = own.cumsum(1)
        return [own, up_to_own - own, 1 - up_to_own]

    def scored(self, outcome, of_sentences, is_story):
        """Each beside those before and behind it: who wants the bit about the dog wants all of it."""
        states = torch.relu(self.sentence(torch.cat([outcome, of_sentences], -1))) * is_story
        states, is_there = states.transpose(1, 2), is_story.transpose(1, 2)
        for layer in (self.near, self.around):
            states = states + torch.relu(layer(self.forgetting(states, 2))) * is_there
        return self.shapes(outcome) + self.shown(self.dropout(states.transpose(1, 2)))
