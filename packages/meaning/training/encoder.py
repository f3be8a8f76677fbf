"""The sentence encoder, whose upper half learns."""

import torch
from torch import nn
from torch.nn import functional

from pieces import Parting
from shipped import name_of, read_weights

HEADS = 4
TEXTS_AT_ONCE = 48


def in_rows(texts):
    """Texts of several lengths, and which places of their rows are taken."""
    rows = nn.utils.rnn.pad_sequence(texts, batch_first=True)
    lengths = torch.tensor([len(text) for text in texts])
    return rows, torch.arange(rows.shape[1]) < lengths[:, None]


class Layer(nn.Module):
    def __init__(self, weights, number):
        super().__init__()
        own = f"Layer_{number}/TransformerLayer/"
        norm = "layer_prepostprocess/layer_norm/layer_norm_"
        self.names = {
            "attend": name_of(weights, own, "qkv_transform_single/kernel"),
            "gather": name_of(weights, own, "output_transform_single/kernel"),
            "widen": name_of(weights, own, "conv1/Tensordot/Reshape_1"),
            "narrow": name_of(weights, own, "conv2/Tensordot/Reshape_1"),
        }
        for name, shipped in self.names.items():
            setattr(self, name, nn.Parameter(weights[shipped].squeeze()))
        fixed = {
            "attend_bias": "qkv_transform_single/bias",
            "gather_bias": "output_transform_single/bias",
            "widen_bias": "conv1/bias",
            "narrow_bias": "conv2/bias",
            "scale": f"TransformerLayer/{norm}scale",
            "shift": f"TransformerLayer/{norm}bias",
            "inner_scale": f"FFN/{norm}scale",
            "inner_shift": f"FFN/{norm}bias",
        }
        if number == 0:
            fixed |= {"enlarge": "dense/kernel", "enlarge_bias": "dense/bias"}
        for name, part in fixed.items():
            self.register_buffer(name, weights[name_of(weights, own, part)])

    def forward(self, rows, is_taken):
        normed = functional.layer_norm(rows, rows.shape[-1:], self.scale, self.shift)
        parts = (normed @ self.attend + self.attend_bias).chunk(3, -1)
        heads = [part.unflatten(-1, (HEADS, -1)).transpose(1, 2) for part in parts]
        heard = functional.scaled_dot_product_attention(*heads, is_taken[:, None, None])
        if hasattr(self, "enlarge"):
            rows = rows @ self.enlarge + self.enlarge_bias
        rows = rows + heard.transpose(1, 2).flatten(-2) @ self.gather + self.gather_bias
        normed = functional.layer_norm(rows, rows.shape[-1:], self.inner_scale, self.inner_shift)
        wide = functional.relu(normed @ self.widen + self.widen_bias)
        return rows + wide @ self.narrow + self.narrow_bias


class LowerHalf:
    """Reads each text once: it stays as it is."""

    def __init__(self):
        weights, _ = read_weights()
        self.part = Parting()
        self.pieces = weights[name_of(weights, "Embeddings_en")]
        self.paces = weights[name_of(weights, "TimingSignal/ExpandDims_1")]
        self.layer = Layer(weights, 0)
        self.known = {}

    def __call__(self, texts):
        new = sorted({text for text in texts if text not in self.known}, key=len)
        for at in range(0, len(new), TEXTS_AT_ONCE):
            self.read(new[at : at + TEXTS_AT_ONCE])
        return [self.known[text] for text in texts]

    @torch.no_grad()
    def read(self, texts):
        rows, is_taken = in_rows([self.pieces[self.part(text)] for text in texts])
        turns = torch.arange(rows.shape[1])[:, None] * self.paces
        read = self.layer(2 * rows + torch.cat([turns.sin(), turns.cos()], -1), is_taken)
        for text, row, taken in zip(texts, read, is_taken):
            self.known[text] = row[taken]


class UpperHalf(nn.Module):
    def __init__(self):
        super().__init__()
        weights, _ = read_weights()
        self.layer = Layer(weights, 1)
        head = name_of(weights, "tanh_layer_0/weights")
        self.head = nn.Parameter(weights[head])
        self.register_buffer("head_bias", weights[name_of(weights, "tanh_layer_0/bias")])
        self.names = {f"layer.{own}": name for own, name in self.layer.names.items()}
        self.names["head"] = head

    def forward(self, texts):
        """The directions of texts that the lower half has read."""
        order = sorted(range(len(texts)), key=lambda at: len(texts[at]))
        found = []
        for at in range(0, len(order), TEXTS_AT_ONCE):
            rows, is_taken = in_rows([texts[place] for place in order[at : at + TEXTS_AT_ONCE]])
            read = self.layer(rows, is_taken) * is_taken[..., None]
            mean = read.sum(1) / is_taken.sum(1, keepdim=True)
            found.append(torch.tanh(mean @ self.head + self.head_bias))
        places = torch.tensor(order).argsort()
        return functional.normalize(torch.cat(found).float()[places], dim=-1)
