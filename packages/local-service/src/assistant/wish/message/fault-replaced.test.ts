import { expect, test } from 'vitest'

import { withFaultReplaced } from './fault-replaced.ts'

test.each([
  [
    'lol the brandy piano isnt sad 😅 take the wedding dress note instead, and the melon instead of the kid',
    'lol take the wedding dress note instead of the brandy piano, and the melon instead of the kid',
  ],
  [
    'The ring one is not funny. Please use the goat story instead.',
    'Please use the goat story instead of The ring one.',
  ],
  ['the first clip is not wide, make it wide instead', undefined],
  ["the ring one isn't sad, take the goat instead of the roof", undefined],
  ['the ring is lovely, take the goat instead', undefined],
])('%j names what gives way', (text, told = text) => {
  expect(withFaultReplaced(text)).toBe(told)
})
