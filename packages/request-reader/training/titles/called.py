"""By which words people call each story, in all conversations about its film"""

import re
from collections import Counter, defaultdict

from clips.conversations import FOLDER, carried_out, is_plan, messages_in
from clips.films import stories_of
from words import stem_of

WORD = re.compile(r"[\w'’]+")
# Words of more stories than these, or than this part of a film's, call none.
MOST_STORIES, MOST_PART = 3, 1 / 4


def stems_in(text):
    return {stem_of(word) for word in WORD.findall(text)} - {None}


def stories_meant(message):
    """Those whose clips come, change or go"""
    outcome = message.outcomes[0]
    if not is_plan(outcome):
        return set()
    after, newest = carried_out(message.clips, outcome)
    return newest | ({clip.story for clip in message.clips} - {clip.story for clip in after})


def all_called():
    """How often each word called a story, by film and number"""
    called, films = defaultdict(Counter), {}
    for path in sorted(FOLDER.rglob("*.txt")):
        for message in messages_in(path):
            if message.film not in films:
                films[message.film] = {story: stems_in(said) for story, said in stories_of(message.film).items()}
            stories, meant = films[message.film], stories_meant(message)
            for stem in stems_in(message.text):
                holding = {story for story, stems in stories.items() if stem in stems}
                own = holding & meant
                if len(own) == 1 and len(holding) <= max(MOST_STORIES, len(stories) * MOST_PART):
                    called[message.film, *own][stem] += 1
    return called
