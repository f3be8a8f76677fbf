import { expect, test } from 'vitest'

import { TICKS_PER_MS } from './document-time.ts'
import { shownPartsOf } from './shown-parts.ts'

type Shot = [film: string, startMs: number, endMs: number]

/** A word is said in the middle of each second. */
const WORDS = Array.from({ length: 30 }, (_, second) => ({
  text: `${second}`,
  startTicks: (second * 1_000 + 400) * TICKS_PER_MS,
  endTicks: (second * 1_000 + 600) * TICKS_PER_MS,
}))

const documentOf = (shots: Shot[]): string => {
  const clips = shots.map(([assetId, startMs, endMs]) => ({
    video: { assetId },
    contentInTicks: startMs * TICKS_PER_MS,
    durationTicks: (endMs - startMs) * TICKS_PER_MS,
  }))
  const timeline = { mainLayerId: 'main', layers: [{ id: 'main', clips }] }
  return JSON.stringify({ project: { timeline, captions: { transcripts: { talk: WORDS } } } })
}

test.each<[string, Shot[], [...Shot, isCut?: true][]]>([
  [
    'is only split',
    [
      ['talk', 0, 4_000],
      ['talk', 4_000, 9_000],
    ],
    [['talk', 0, 9_000]],
  ],
  [
    'lacks what is said in between',
    [
      ['talk', 0, 4_000],
      ['talk', 6_000, 9_000],
    ],
    [
      ['talk', 0, 4_000],
      ['talk', 6_000, 9_000, true],
    ],
  ],
  [
    'lacks a pause',
    [
      ['talk', 0, 4_000],
      ['talk', 4_300, 9_000],
    ],
    [
      ['talk', 0, 4_000],
      ['talk', 4_300, 9_000],
    ],
  ],
  [
    'begins with a teaser',
    [
      ['talk', 7_000, 8_000],
      ['talk', 0, 9_000],
    ],
    [['talk', 0, 9_000]],
  ],
  [
    'shows another film, too',
    [
      ['talk', 0, 4_000],
      ['trip', 0, 4_000],
      ['talk', 5_000, 6_000],
    ],
    [
      ['talk', 0, 4_000],
      ['talk', 5_000, 6_000, true],
      ['trip', 0, 4_000],
    ],
  ],
])('a clip that %s shows these parts of its films', (_, shots, parts) => {
  expect(shownPartsOf(documentOf(shots))).toEqual(
    parts.map(([mediaId, startMs, endMs, isCut]) => {
      return { mediaId, startMs, endMs, ...(isCut && { isCut }) }
    }),
  )
})
