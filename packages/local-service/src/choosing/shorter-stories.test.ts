import { expect, test } from 'vitest'

import { timedWordsOf } from '../media/speech.ts'
import { askedOf } from '../requests/index.ts'
import { spokenSentencesOf } from './sentences.ts'
import { shorterStoryOf } from './shorter-stories.ts'

const BOAT = [
  'My uncle bought a boat without ever having seen it.',
  'It was a Tuesday, and I think it rained.',
  'He paid for it with the money for our new roof.',
  'The boat came on a lorry, and it had no floor.',
  'So we put it in the garden, and he grows tomatoes in it.',
]

test.each([
  ['leaves out what nobody misses', 'a clip', [0, 2, 3, 4]],
  ['keeps what was asked for', 'a clip about the rain', [0, 1, 2, 3]],
])('a shorter story %s', (_, request, shown) => {
  const [topic] = askedOf(request).wanted
  const sentences = spokenSentencesOf(timedWordsOf(BOAT.join(' '), 0), topic)
  const mostMs = sentences.at(-1)!.endMs * 0.9
  const parts = shorterStoryOf(sentences, { leastMs: 0, bestMs: mostMs, mostMs })!
  expect(parts.flat().map(({ text }) => BOAT.indexOf(text))).toEqual(shown)
})
