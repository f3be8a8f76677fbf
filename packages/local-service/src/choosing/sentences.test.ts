import { expect, test } from 'vitest'

import { timedWordsOf } from '../media/speech.ts'
import { topicNamed } from '../requests/index.ts'
import { spokenSentencesOf } from './sentences.ts'

test('who wants nothing about the pay still gets the price of what they want', () => {
  const words = timedWordsOf('Buy good shoes, for a hundred pounds. The pay is forty pounds.', 0)
  const barredBeside = (wanted?: { startMs: number; endMs: number }[]) =>
    spokenSentencesOf(words, undefined, { without: topicNamed('the pay'), wanted }).map(
      ({ barred }) => barred,
    )
  expect(barredBeside()).toEqual(['unwanted', 'unwanted'])
  expect(barredBeside([{ startMs: 0, endMs: words.at(-1)!.end }])).toEqual([undefined, 'unwanted'])
})
