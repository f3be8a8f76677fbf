import { expect, test } from 'vitest'

import type { MarkedPassage, Reading } from '../../../../requests/index.ts'
import { BAKERS, finishedClips } from '../../testing/finished-clips.ts'
import { kindLikened, withoutLikened } from './kind-likened.ts'

const { made, facts } = finishedClips(BAKERS)
const ringMs = facts.partsOf('ring')[0]!.startMs
/** The ring is funny and touching, and the roof is sad. */
const KNOWN = {
  ...facts,
  kindsOf: ([part]: { startMs: number }[]) =>
    part!.startMs === ringMs ? Float32Array.of(2, -1, 1.9, 0, 0, 3) : Float32Array.of(0, 2, 1),
}

test.each([
  ['2 more like the ring one, but not the oven', 'funny and touching ones'],
  ['give me two others like the roof', 'sad ones'],
  ['one more similar to the first clip', 'funny and touching ones'],
  ['one more like the goat', undefined],
  ['two more about the ring', undefined],
])('who writes “%s” wants %s', (text, kind) => {
  expect(kindLikened({ text } as Reading, made, KNOWN)).toBe(kind)
})

test('what others are likened to is nothing that they are about, and all else that is named still is', () => {
  const text = 'another one like the ring, and one with the oven'
  const passages = ['the ring', 'the oven'].map(
    (words) => ({ mark: 'wanted', text: words, start: text.indexOf(words) }) as MarkedPassage,
  )
  const left = withoutLikened({ text, passages } as Reading).passages
  expect(left.map((each) => each.text)).toEqual(['the oven'])
})
