import { expect, test } from 'vitest'

import { rangesOf, spoken } from '../../testing/hook-clips.ts'
import { openingIssueOf, pickQuoteHooks, pickTeaserMoments, wordsInScenes } from './index.ts'

test('ideas are the title and the strongest sentences, shortened and without repeats', () => {
  const long = 'Did you know that 90% of all the people who start a podcast give up early?'
  const words = spoken(`Wow! We walked home. It cost 5 euros! ${long} Is it true?`, 0)
  expect(pickQuoteHooks(' My title ', words, 'is it TRUE?')).toEqual([
    'My title',
    'Did you know that 90% of all the people who start a podcast…',
    'It cost 5 euros!',
  ])
})

test.each([
  [11, 3, 'silent_start'],
  [10.9, 15, 'long_opener'],
  [10.9, 14, null],
])('speech from %d s with a first sentence of %d words', (start, count, issue) => {
  const words = spoken(`${'word '.repeat(count - 1)}end. More`, start)
  expect(openingIssueOf(words, rangesOf([10, 30])).issue).toBe(issue)
})

test('a sentence keeps its first word when its scene starts a frame into it', () => {
  const scenes = rangesOf([0, 5], [11.567, 16])
  const words = wordsInScenes(spoken('Is this whole?', 11.55), scenes)
  expect(pickTeaserMoments(words, scenes)[0]).toMatchObject({ quote: 'Is this whole?' })
})

test('teasers come from later in the clip, inside one scene, and never overlap', () => {
  const words = [
    ...spoken('Is this early?', 12),
    ...spoken('Who did it? It was 3.', 15),
    ...spoken('Is this squeezed?', 30),
  ]
  expect(pickTeaserMoments(words, rangesOf([10, 22], [30, 31.5], [40, 50]))).toEqual(
    [
      { startTime: 14.85, endTime: 17.85, clipTime: 5, quote: 'Who did it?', reason: 'question' },
      { startTime: 47, endTime: 50, clipTime: 20.5, quote: null, reason: 'ending' },
    ].map((each) => ({
      ...each,
      startTime: expect.closeTo(each.startTime),
      endTime: expect.closeTo(each.endTime),
    })),
  )
})
