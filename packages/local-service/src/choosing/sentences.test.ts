import { expect, test } from 'vitest'

import { timedWordsOf } from '../media/speech.ts'
import { topicNamed } from '../requests/index.ts'
import { spokenSentencesOf } from './sentences.ts'

test('who wants nothing about money still gets the price of what they want', () => {
  const words = timedWordsOf('Buy good shoes, for a hundred pounds. The money was gone by May.', 0)
  const barredBeside = (wanted?: { startMs: number; endMs: number }[]) =>
    spokenSentencesOf(words, undefined, { without: topicNamed('the money'), wanted }).map(
      ({ barred }) => barred,
    )
  expect(barredBeside()).toEqual(['unwanted', 'unwanted'])
  expect(barredBeside([{ startMs: 0, endMs: words.at(-1)!.end }])).toEqual([undefined, 'unwanted'])
})
