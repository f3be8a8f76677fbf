import { expect, test } from 'vitest'

import { readingOf } from '../../../../requests/index.ts'
import type { Facts } from '../../facts.ts'
import { clipsShowing, SAID, within } from '../../testing/clips-showing.ts'
import { toldInLength } from './told-in-length.ts'

const { made, facts: known } = clipsShowing({ ring: [0, 3] })
const facts: Facts = {
  ...known,
  spokenAround: (parts) =>
    SAID.slice(0, 4).map((each) => {
      const isShown = parts.some((part) => within(part).includes(each))
      return { ...each, isShown, isThere: isShown }
    }),
}
const WHOLE = {
  mediaId: 'film',
  startMs: SAID[0]!.startMs,
  endMs: SAID[3]!.endMs,
  title: SAID[0]!.text,
  score: null,
}
const EACH_MS = SAID[0]!.endMs / 1_000

test('what somebody has named of a story stays in it, however short it becomes later', () => {
  const plan = { ...made, isDone: false }
  const orders: [text: string, sentences: number][] = [
    ['shorter please, but the drawer has to stay in', 3],
    ['even shorter', 2],
  ]
  let told = toldInLength(WHOLE, { read: readingOf('shorter', { state: 'plan' }) }, plan, facts)
  expect(told.parts).toBeUndefined()
  for (const [at, [text, count]] of orders.entries()) {
    const texts = orders.slice(0, at).map(([before]) => before)
    const lasting = `at most ${count * EACH_MS + 1} seconds`
    const read = readingOf(text, { state: 'plan' })
    told = toldInLength(told, { read, lasting }, { ...plan, talk: { texts, from: [] } }, facts)
    const shown = told.parts!.flatMap((part) => within({ ...part }))
    expect([text, shown.length, shown.at(-1)]).toEqual([text, count, SAID[3]])
  }
})
