import { expect, test } from 'vitest'

import { BAKERS, finishedClips, SENTENCE_MS } from '../../testing/finished-clips.ts'
import type { Wish } from '../../wish.ts'
import { wishOfClips } from '../clips-wanted.ts'

const { made: MADE, facts: FACTS } = finishedClips(BAKERS)

const after = (there: Wish, text: string, texts: string[] = []): Wish =>
  wishOfClips({ ...there, talk: { texts, from: MADE.made! }, latest: undefined }, text, FACTS)!

test.each([
  ['and the roof one wide', ['ring 1:1 2 beside', 'roof 16:9']],
  ['the ring one 8 seconds', ['ring 1:1 2 beside lasting', 'roof']],
])('what somebody has taken out of a new version stays out after “%s”', (text, expected) => {
  const order = 'the ring one also square'
  const plan = after(MADE, order)
  const [start] = FACTS.partsOf('ring')
  const parts = [{ startMs: start!.startMs, endMs: start!.startMs + 2 * SENTENCE_MS }]
  const clips = plan.clips!.map((clip) =>
    clip.becomes === 'changed' ? { ...clip, cut: { parts, told: '' } } : clip,
  )
  const next = after({ ...plan, clips }, text, [order])
  const told = next.clips!.map(({ projectId, becomes, aspect, cut, isBeside, lasting }) =>
    [
      projectId,
      becomes === 'changed' && (aspect ?? next.aspect),
      cut && (cut.parts[0]!.endMs - cut.parts[0]!.startMs) / SENTENCE_MS,
      isBeside && 'beside',
      lasting && 'lasting',
    ]
      .filter(Boolean)
      .join(' '),
  )
  expect(told).toEqual(expected)
})
