import { expect, test } from 'vitest'

import { sureWishesOf } from './sure-wishes.ts'

const RULES = 'Our rules hang on the wall. The whole company sees the bank balance.'
const BALANCE = 'I put the bank balance on the screen. Nobody had ever seen a bank balance so low.'
const KEEPER = 'Our keeper gave his gloves away and ate a sandwich.'

test.each([
  ['what it tells', 'the bank balance', [BALANCE, RULES], true],
  ['what another one tells more of', 'the bank balance', [RULES, BALANCE], false],
  ['what another one tells as much of', 'the wall', [RULES, 'Then the wall fell.'], false],
  ['what nobody says in it', 'where they give him a present', [KEEPER, RULES], false],
  ['what names nothing', 'those', [KEEPER, RULES], false],
])('a clip is named after %s: “%s”', (_, wish, said, isSure) => {
  const [wishes] = sureWishesOf([{ wishes: [wish] }, {}], said)
  expect(wishes).toEqual(isSure ? [wish] : [])
})

test('several clips that were asked for alike are all named so', () => {
  const alike = { wishes: ['the bank balance'] }
  expect(sureWishesOf([alike, alike], [BALANCE, RULES])).toEqual([alike.wishes, alike.wishes])
})
