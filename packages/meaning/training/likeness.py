"""How much the sentences and the stories of a talk mean of a wish."""

import torch
from torch.nn import functional

# How sharply the likeliest sentences stand out
SHARPNESS = 20
# ../src/likeness.ts does the same.
SHARE_OF_THEME = 0.5


def likenesses_of(sentences, wishes):
    theme = functional.normalize(sentences.mean(0), dim=0)
    of_theme = sentences @ theme
    length = (1 - (1 - (1 - SHARE_OF_THEME) ** 2) * of_theme**2).sqrt()
    return (wishes @ sentences.T - SHARE_OF_THEME * torch.outer(wishes @ theme, of_theme)) / length


def by_story(talk, sentences, wishes):
    """A story tells of a wish by its likeliest sentence, and by all."""
    likenesses = likenesses_of(sentences, wishes)
    own = [likenesses[:, talk.stories == story] for story in range(talk.answers.shape[1])]
    return torch.stack(
        [(SHARPNESS * each).logsumexp(1) / SHARPNESS + each.mean(1) for each in own], dim=1
    )
