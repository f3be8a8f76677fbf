import type { Present } from '@kavrix/request-reader'
import { expect, test } from 'vitest'

import { ordersSaidIn, withoutJoin } from './message-parts.ts'

const MADE: Present = {
  state: 'made',
  form: 'clips',
  count: 4,
  about: ['the best moments'],
}

test.each([
  [
    'last one should start with joost and amira, his back isnt exactly advertising lol. and croisants max 20 sec',
    'with joost and amira',
    'croisants max',
  ],
  [
    'Good. One more for the family: where the children sit on the beach. And something with the old lady who hid her violin.',
    'the beach',
    'the old lady',
  ],
  [
    'she says the bees have to be in it too and the one with the lost letter. Is the whole letter story too long for a party?',
    'the lost letter',
    'too long',
  ],
  [
    'review one should start at "smells like my car" without the first bit, and lose the drop test one its boring',
    'the first bit',
    'lose the drop',
  ],
  ['Please make that one as well, and all of them square', 'that one', 'all of them'],
  [
    'hmm pump is meh. smth exciting instead, and hose back to how it was, boss says no youtube',
    'exciting',
    'hose',
  ],
  ["the cat without the sausage, and i'd like something about the bell", 'the cat', 'the bell'],
  ['can you end it on “so small”? Just add the suitcases', 'so small', 'the suitcases'],
  ['both wide, but lose the soup one', 'wide', 'but lose'],
  ['1 and 4 also upright, but lose the pies', 'upright', 'but lose'],
])('“%s” orders two things', (message, one, other) => {
  const orders = ordersSaidIn(message, MADE)
  expect(orders.join('')).toBe(message)
  const [first, second] = [one, other].map((words) =>
    orders.findIndex((order) => order.includes(words)),
  )
  expect([first, second]).not.toContain(-1)
  expect(second).toBeGreaterThan(first!)
})

test.each([
  "in must come 'The roofer took off the first tiles and the beam underneath was like cake'",
  'Mrs. de Wit is still there?? please throw her out.',
  'bring back the dog, but end it with the salmon',
  'and a new 8 second teaser about the passport in the soup, upright',
])('“%s” is one order', (message) => {
  expect(ordersSaidIn(message, MADE).map(withoutJoin)).toHaveLength(1)
})

test('what seems to order a hundred things is read as a whole, and at once', () => {
  const message = 'make the first one wide. thanks a lot. '.repeat(100)
  expect(ordersSaidIn(message, MADE)).toEqual([message])
})
