import { expect, test } from 'vitest'

import { withoutTakenBack } from './taken-back.ts'

test.each([
  [
    'One more. The boat trip. Hang on, no, better: the night in the snow. Under 30.',
    'One more. The night in the snow. Under 30.',
  ],
  ['swap it for the wedding, no wait, the goat', 'swap it for the goat'],
  [
    '3 clips: the van, the roof, sorry, I meant the oven, and the stars',
    '3 clips: the van, the oven, and the stars',
  ],
  ['All 20 seconds. Actually leave the father', 'All 20 seconds. Actually leave the father'],
  ['I asked for the van. No, the oven is fine', 'I asked for the van. No, the oven is fine'],
])('“%s” wants “%s”', (said, wanted) => {
  expect(withoutTakenBack(said)).toBe(wanted)
})
