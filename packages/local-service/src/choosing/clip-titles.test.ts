import { expect, test } from 'vitest'

import { timedWordsOf } from '../media/speech.ts'
import { titlesShowing } from './clip-titles.ts'

test('of its titles, a clip has the best one that it says, whatever else of its story it shows', () => {
  const words = timedWordsOf(
    'There was a goat on the roof. She had climbed up the ladder. She was eating my swimsuit. Dad went up with a carrot.',
    0,
  )
  const speech = { words, durationMs: words.at(-1)!.end }
  const ends = words.filter(({ text }) => text.endsWith('.')).map(({ end }) => end)
  const sentences = ends.map((endMs, at) => ({ startMs: ends[at - 1] ?? 0, endMs }))
  const all = titlesShowing(speech, sentences)
  expect(all).toHaveLength(4)
  for (const left of sentences) {
    const shown = sentences.filter((each) => each !== left)
    const [own] = titlesShowing(speech, [left])
    expect(titlesShowing(speech, shown)).toEqual(all.filter((title) => title !== own))
  }
})
