"""The sentence encoder, of which all learns."""

import torch
from torch import nn
from torch.nn import functional

from pieces import Parting
from shipped import name_of, read_weights

HEADS = 4
TEXTS_AT_ONCE = 64
# So many pieces of a text go unread while it learns, or it would learn the talks by heart.
UNREAD = 0.1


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


class Encoder(nn.Module):
    def __init__(self):
        super().__init__()
        weights, _ = read_weights()
        pieces, head = name_of(weights, "Embeddings_en"), name_of(weights, "tanh_layer_0/weights")
        self.pieces, self.head = nn.Parameter(weights[pieces]), nn.Parameter(weights[head])
        self.register_buffer("paces", weights[name_of(weights, "TimingSignal/ExpandDims_1")])
        self.register_buffer("head_bias", weights[name_of(weights, "tanh_layer_0/bias")])
        self.layers = nn.ModuleList([Layer(weights, number) for number in (0, 1)])
        self.names = {"pieces": pieces, "head": head}
        for number, layer in enumerate(self.layers):
            self.names |= {f"layers.{number}.{own}": name for own, name in layer.names.items()}
        self.part, self.parted = Parting(), {}

    def pieces_of(self, text):
        if text not in self.parted:
            self.parted[text] = torch.tensor(self.part(text))
        return self.parted[text]

    def read(self, texts):
        numbers, is_taken = in_rows(texts)
        if self.training:
            is_read = torch.rand(numbers.shape) > UNREAD
            is_read[:, 0] = True
            is_taken = is_taken & is_read
        turns = torch.arange(numbers.shape[1])[:, None] * self.paces
        rows = 2 * functional.embedding(numbers, self.pieces) + torch.cat([turns.sin(), turns.cos()], -1)
        for layer in self.layers:
            rows = layer(rows, is_taken)
        mean = (rows * is_taken[..., None]).sum(1) / is_taken.sum(1, keepdim=True)
        return torch.tanh(mean @ self.head + self.head_bias)

    def forward(self, texts):
        """Their directions."""
        parted = [self.pieces_of(text) for text in texts]
        order = sorted(range(len(texts)), key=lambda at: len(parted[at]))
        with torch.autocast("cpu", torch.bfloat16):
            found = [
                self.read([parted[place] for place in order[at : at + TEXTS_AT_ONCE]])
                for at in range(0, len(order), TEXTS_AT_ONCE)
            ]
        places = torch.tensor(order).argsort()
        return functional.normalize(torch.cat(found).float()[places], dim=-1)
