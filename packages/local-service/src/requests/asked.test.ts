import type { MarkedPassage } from '@kavrix/request-reader'
import { expect, test } from 'vitest'

import { askedOf, type PlanLine, sharesIn, withPlanLines } from './index.ts'

const askedBy = (...lines: PlanLine[]) => askedOf(withPlanLines('', lines))

test.each([
  ['politics', 'politics', []],
  ['the fight', 'the fight with the goose', []],
  ['garden gnomes', 'the garden', ['garden gnomes']],
  ['the old boat', 'the new boat', ['the old boat']],
  ['the dog', 'the cat', ['the dog']],
])('of what is to stay out, "%s", a wish for "%s" leaves %j', (refused, wanted, left) => {
  for (const name of ['With', 'One of them about'] as const) {
    const { barred } = askedBy(['Without', refused], [name, wanted])
    expect(barred.map(({ phrase }) => phrase)).toEqual(left)
  }
})

test('the red car and the blue one are two topics, and a limit holds until it is taken back', () => {
  const lines: PlanLine[] = [
    ['Clips about', '2 × the red car'],
    ['Clips about', '1 × the blue car'],
    ['Costing', '20 credits'],
  ]
  const { wanted, credits } = askedBy(...lines)
  expect([wanted.map(({ phrase }) => phrase), credits]).toEqual([
    ['the red car', 'the blue car'],
    20,
  ])
  expect(askedBy(...lines, ['Costing', 'anything']).credits).toBeUndefined()
})

test.each(['3 roof 2 cellar', 'roof 3 cellar 2'])('"%s" are five clips', (text) => {
  const passages = text.split(' ').map((word): MarkedPassage => ({
    mark: /\d/.test(word) ? 'some' : 'wanted',
    text: word,
    start: text.indexOf(word),
    likelihood: 1,
    contrary: 0,
  }))
  const shares = sharesIn(passages)
  expect(shares.map(({ count, phrase }) => `${count} ${phrase}`)).toEqual(['3 roof', '2 cellar'])
})
