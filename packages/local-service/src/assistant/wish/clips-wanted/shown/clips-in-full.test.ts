import { expect, test } from 'vitest'

import { clipsShowing, SAID } from '../../testing/clips-showing.ts'
import { withText } from '../../text-wish.ts'

const SHOWN = { ring: [0, 1], roof: [4, 5], trumpet: [7, 7] } satisfies Record<
  string,
  [number, number]
>
const { made, facts } = clipsShowing(SHOWN)

/** The clips that a message makes anew, each with how many sentences it shows then */
function shownAfter(message: string): Record<string, number> {
  const { clips = [] } = withText(made, message, facts)
  const changed = clips.filter(({ becomes }) => becomes !== 'kept')
  return Object.fromEntries(
    changed.map(({ projectId, becomes, cut }) => {
      const isIn = ({ startMs }: (typeof SAID)[number]): boolean =>
        cut?.parts.some((part) => part.startMs <= startMs && startMs < part.endMs) === true
      return [projectId, becomes === 'replaced' ? 0 : SAID.filter(isIn).length]
    }),
  )
}

test.each([
  ['all of them in full length again', { ring: 4, roof: 3, trumpet: 2 }],
  ['all in full again except the roof one', { ring: 4, trumpet: 2 }],
  ['the whole story for all but the roof', { ring: 4, trumpet: 2 }],
  ['make the ring one whole', { ring: 4 }],
  ['Only change the ring and the roof clip: whole story, nothing cut.', { ring: 4, roof: 3 }],
  ['the ring clip in full, and the roof one can go', { ring: 4, roof: 0 }],
  [
    'I want the roof clip with its whole story, and it should stand before the ring one',
    { roof: 3 },
  ],
])('“%s” shows all of those stories', (message, shown) => {
  expect(shownAfter(message)).toEqual(shown)
})

test('an earlier version that shows all of a story comes back in its place', () => {
  const whole = clipsShowing({ long: [0, 3], ...SHOWN })
  const ids = Object.keys(SHOWN)
  const there = {
    ...whole.made,
    made: ids,
    results: whole.facts.resultsOf(ids),
    sets: [['long', 'roof', 'trumpet']],
    successors: { long: 'ring' },
    makings: { long: { request: '3 clips' } },
  }
  const { made: left } = withText(there, 'the ring one in full again', whole.facts)
  expect(left).toEqual(['long', 'roof', 'trumpet'])
})
