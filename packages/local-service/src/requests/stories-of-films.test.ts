import { expect, test } from 'vitest'

import { filmWordOf } from '../film-names/film-words.ts'
import { askedOf } from './asked.ts'
import { sharesOf } from './clip-shares.ts'
import { withPlanLines } from './plan-lines.ts'

const [FERRY, GARDEN] = [filmWordOf('ferry'), filmWordOf('garden')]

test.each([
  // What is told in a film is among the clips of that film.
  [
    [
      ['Clips about', `2 × ${FERRY}`],
      ['Clips about', `2 × ${GARDEN}`],
      ['With', `sheep of ${FERRY}`],
    ],
    [`1 ${FERRY}`, `2 ${GARDEN}`, `1 sheep of ${FERRY}`],
  ],
  [
    [
      ['With', FERRY],
      ['With', `sheep of ${FERRY}`],
      ['With', `fog of ${FERRY}`],
    ],
    [`1 sheep of ${FERRY}`, `1 fog of ${FERRY}`],
  ],
] as const)('%j is shown by %j', (lines, shares) => {
  const { wanted } = askedOf(
    withPlanLines(
      '',
      lines.map(([name, value]) => [name, value]),
    ),
  )
  const told = sharesOf(wanted, shares.length === 2 ? 2 : 4).map(
    ({ count, topics }) => `${count} ${topics[0]!.phrase}`,
  )
  expect(told).toEqual(shares)
})

test('a film that somebody wants clips of is never left out at the same time', () => {
  const left = withPlanLines('', [['Without', FERRY]])
  expect(askedOf(left).barred).toHaveLength(1)
  const back = withPlanLines(left, [['With', `sheep of ${FERRY}`]])
  expect(askedOf(back).barred).toEqual([])
})
