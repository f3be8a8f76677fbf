import { expect, test } from 'vitest'

import { withSmileysAsPauses } from './smileys.ts'

test.each([
  ['something funny instead 🔥🔥 and the hose back', 'something funny instead, and the hose back'],
  ['love it!! 😍 make it wide', 'love it!! make it wide'],
  ['call it “Holy cow 🐄 on air” 👍🏽', 'call it “Holy cow 🐄 on air” 👍🏽'],
  ['5 clips, 2 wide', '5 clips, 2 wide'],
  [`thanks ${'🔥'.repeat(99)}`, `thanks ${'🔥'.repeat(99)}`],
])('%j rests where its smileys stand', (text, read) => {
  expect(withSmileysAsPauses(text)).toBe(read)
})
