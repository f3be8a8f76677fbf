"""What nn.LSTM computes when it reads both ways, in less than half the time: most of its numbers are of half the size."""

import torch
from torch import nn

HALF = torch.bfloat16
WAYS = ["", "_reverse"]


@torch.compile(dynamic=True)
def one_further(by_word, by_state, bias, cell):
    """The gates at a word, the cell behind it, and the state that is told of it."""
    enters, keeps, value, tells = (by_word.float() + by_state.float() + bias).chunk(4, -1)
    enters, keeps, value, tells = enters.sigmoid(), keeps.sigmoid(), value.tanh(), tells.sigmoid()
    cell = keeps * cell + enters * value
    return torch.cat([enters, keeps, value, tells], -1).to(HALF), cell, (tells * cell.tanh()).to(HALF)


@torch.compile(dynamic=True)
def one_back(gates, cell, cell_before, state_slope, later_slope, cell_slope):
    """The slopes of what went into the gates at a word, and of the cell before it."""
    enters, keeps, value, tells = gates.float().chunk(4, -1)
    told = cell.tanh()
    state_slope = state_slope.float() + later_slope.float()
    cell_slope = cell_slope + state_slope * tells * (1 - told * told)
    slopes = [
        cell_slope * value * enters * (1 - enters),
        cell_slope * cell_before * keeps * (1 - keeps),
        cell_slope * enters * (1 - value * value),
        state_slope * told * tells * (1 - tells),
    ]
    return torch.cat(slopes, -1).to(HALF), cell_slope * keeps


class Layer(torch.autograd.Function):
    """
    Reads both ways at once. `words` are ordered by way, place and text; whatever doesn't need the
    word before is computed for all words together.
    """

    @staticmethod
    def forward(context, words, word_weights, state_weights, bias):
        ways, places, texts, _ = words.shape
        size = state_weights.shape[1]
        word_weights, state_weights = word_weights.to(HALF), state_weights.to(HALF)
        by_word = torch.bmm(words.flatten(1, 2), word_weights).unflatten(1, (places, texts))
        gates = torch.empty_like(by_word)
        # The first ones stand before any word.
        cells = torch.zeros(ways, places + 1, texts, size)
        states = torch.zeros(ways, places + 1, texts, size, dtype=HALF)
        for at in range(places):
            by_state = torch.bmm(states[:, at], state_weights)
            gates[:, at], cells[:, at + 1], states[:, at + 1] = one_further(
                by_word[:, at], by_state, bias, cells[:, at]
            )
        context.save_for_backward(words, word_weights, state_weights, gates, cells, states)
        return states[:, 1:]

    @staticmethod
    def backward(context, state_slopes):
        words, word_weights, state_weights, gates, cells, states = context.saved_tensors
        slopes = torch.empty_like(gates)
        to_state = state_weights.transpose(1, 2).contiguous()
        later_slope, cell_slope = torch.zeros_like(states[:, 0]), torch.zeros_like(cells[:, 0])
        for at in reversed(range(gates.shape[1])):
            slopes[:, at], cell_slope = one_back(
                gates[:, at], cells[:, at + 1], cells[:, at], state_slopes[:, at], later_slope, cell_slope
            )
            later_slope = torch.bmm(slopes[:, at], to_state)
        slopes = slopes.flatten(1, 2)
        ones = torch.ones(len(slopes), 1, slopes.shape[1], dtype=HALF)
        return (
            torch.bmm(slopes, word_weights.transpose(1, 2)).view_as(words),
            torch.bmm(words.flatten(1, 2).transpose(1, 2), slopes).float(),
            torch.bmm(states[:, :-1].flatten(1, 2).transpose(1, 2), slopes).float(),
            torch.bmm(ones, slopes).float(),
        )


class Memory(nn.LSTM):
    def forward(self, words, lengths):
        """`words` are ordered by text and place."""
        words = words.to(HALF).transpose(0, 1)
        places = torch.arange(len(words))[:, None]
        # The way back begins at the last word of each text, so that what fills it up stays last.
        places_back = torch.where(places < lengths, lengths - 1 - places, places)[..., None]
        for layer in range(self.num_layers):
            if layer > 0:
                words = nn.functional.dropout(words, self.dropout, self.training)
            there, back = Layer.apply(
                torch.stack([words, words.gather(0, places_back.expand_as(words))]),
                self.of_both_ways(f"weight_ih_l{layer}").transpose(1, 2),
                self.of_both_ways(f"weight_hh_l{layer}").transpose(1, 2),
                (self.of_both_ways(f"bias_ih_l{layer}") + self.of_both_ways(f"bias_hh_l{layer}"))[:, None],
            )
            words = torch.cat([there, back.gather(0, places_back.expand_as(back))], -1)
        return words.transpose(0, 1).float()

    def of_both_ways(self, name):
        return torch.stack([getattr(self, name + way) for way in WAYS])
