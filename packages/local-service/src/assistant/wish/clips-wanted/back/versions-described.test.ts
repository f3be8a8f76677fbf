import { expect, test } from 'vitest'

import type { Facts } from '../../facts.ts'
import { clipsShowing } from '../../testing/clips-showing.ts'
import { withText } from '../../text-wish.ts'
import type { Wish } from '../../wish.ts'

const { made: MADE, facts: KNOWN } = clipsShowing({
  ring: [0, 3],
  roof: [4, 6],
  trumpet: [7, 8],
  'short ring': [0, 1],
  'wide ring': [0, 3],
  'wide roof': [4, 6],
})
const FACTS: Facts = {
  ...KNOWN,
  resultsOf: (ids) => ({
    ...KNOWN.resultsOf(ids),
    shapes: ids.map((id) => (id.startsWith('wide') ? '16:9' : '9:16')),
  }),
}

const thereAs = (made: string[], before: string[], successors: Record<string, string>): Wish => ({
  ...MADE,
  made,
  results: FACTS.resultsOf(made),
  sets: [before],
  successors,
  newest: made.filter((id) => !before.includes(id)),
})

/** The upright ring was cut beside the wide one. */
const CUT = thereAs(['wide ring', 'short ring', 'roof'], ['wide ring', 'ring', 'roof'], {
  ring: 'short ring',
})
const WIDE = thereAs(['wide ring', 'wide roof', 'trumpet'], ['ring', 'roof', 'trumpet'], {
  ring: 'wide ring',
  roof: 'wide roof',
})
/** The roof came for the trumpet. */
const SWAPPED = thereAs(['ring', 'roof'], ['ring', 'trumpet'], { trumpet: 'roof' })

test.each<[string, Wish, string[]]>([
  [
    'I am afraid the short one has lost its charm. Could we go back to the long upright version, please?',
    CUT,
    ['wide ring', 'ring', 'roof'],
  ],
  [
    'Instagram still needs the upright ones of the ring and the roof. Could they come back beside the wide ones, please?',
    WIDE,
    ['ring', 'wide ring', 'roof', 'wide roof', 'trumpet'],
  ],
  ['hm, upright was nicer. all of them back please', WIDE, ['ring', 'roof', 'trumpet']],
  ['sorry, shorter was a mistake. undo that', CUT, ['wide ring', 'ring', 'roof']],
  [
    'the first one was better upright. put it back as it was',
    WIDE,
    ['ring', 'wide roof', 'trumpet'],
  ],
  ['the upright versions back please', WIDE, ['ring', 'wide ring', 'roof', 'wide roof', 'trumpet']],
  [
    'The upright one of the ring has disappeared. I wanted both, the upright and the wide one.',
    WIDE,
    ['ring', 'wide ring', 'wide roof', 'trumpet'],
  ],
  ['bring the old second one back', WIDE, ['wide ring', 'roof', 'trumpet']],
  ['back to the old second one, the trumpet', SWAPPED, ['ring', 'trumpet']],
  [
    'everybody hates the ring one. delete it and give me the trumpet back instead',
    SWAPPED,
    ['trumpet', 'roof'],
  ],
])('%j brings back just what it describes', (text, there, left) => {
  const { isArranged, made, latest } = withText(there, text, FACTS)
  expect([isArranged, made, latest!.undone ?? []]).toEqual([true, left, []])
})

test('why somebody wants a version back takes no clip out', () => {
  const text =
    'Without the lady in Canada one does not understand the ring clip. Could we have the earlier version of that clip back? And one more clip, a funny one.'
  const { clips } = withText(CUT, text, FACTS)
  expect(clips!.map(({ projectId = 'another', becomes }) => `${projectId} ${becomes}`)).toEqual([
    'wide ring kept',
    'short ring replaced',
    'ring kept',
    'roof kept',
    'another new',
  ])
})
