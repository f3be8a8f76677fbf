import { expect, test } from 'vitest'

import { creditsIn, withCreditsSpelt } from './credits.ts'

test.each([
  ['I only want to spend 30', 30],
  ['thats too expensive, i have 20', 20],
  ['my budget is 40', 40],
  ['can you do it for 20?', 20],
  ["I'd rather not pay more than twenty for this", 20],
  ['Please keep the price at 30 or less', 30],
  ['3 clips, i only have 20 to spend', 20],
  ["Could you make it cheaper? I've got 30 left", 30],
  ['3 clips for max 20', 20],
  ['60 is too much. 40 would be ok', 40],
  ['60 seconds is too much. 40 would be ok', undefined],
  ['a reel for under 20 seconds', undefined],
  ['what do I pay for 20?', undefined],
  ['too expensive, make 3', undefined],
  ['spend 30 seconds on it', undefined],
  ['we pay 20 people', undefined],
  ['keep them under 30 please', undefined],
  ['what he could afford at 20', undefined],
  ['the price is 20:15', undefined],
])('"%s" allows %s credits', (text, credits) => {
  expect(creditsIn(withCreditsSpelt(text))).toBe(credits)
})
