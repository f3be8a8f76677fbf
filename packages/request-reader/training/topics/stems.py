"""The words of texts as the service finds them, by their stems."""

import functools
import json
import subprocess
from pathlib import Path

PACKAGES = Path(__file__).parents[3]
STEMMER = """
import { text } from 'node:stream/consumers'
import { stemOf, wordsIn } from './local-service/src/english/words.ts'
const texts = JSON.parse(await text(process.stdin))
console.log(JSON.stringify(texts.map((each) => wordsIn(each.toLowerCase()).map(stemOf))))
"""
known = {}


def learn_stems(texts):
    """All at once: starting the stemmer takes longer than its work."""
    new = [*{*texts} - known.keys()]
    command = ["node", "--input-type=module", "-e", STEMMER]
    found = subprocess.run(command, input=json.dumps(new), cwd=PACKAGES, capture_output=True, text=True, check=True)
    known.update(zip(new, json.loads(found.stdout)))


def stems_in(text):
    if text not in known:
        learn_stems([text])
    return known[text]


@functools.cache
def common_stems():
    """These tell nothing of a topic."""
    return {*stems_in((PACKAGES / "request-reader/model/common.txt").read_text("utf8"))}
