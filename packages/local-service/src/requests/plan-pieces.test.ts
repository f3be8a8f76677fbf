import { expect, test } from 'vitest'

import { askedOf, planPiecesOf, struckOf, withPlanLines } from './index.ts'

const toldOf = (request: string): string[] => planPiecesOf(request, false).map(({ told }) => told)

test('a plan is told in pieces, and each that is struck ends', () => {
  const request = withPlanLines('3 clips about the garden', [
    ['Some about', '1 × the dog'],
    ['Without', 'the pond'],
    ['Leaving out', 'the last 5 minutes'],
    ['Taking out', 'pauses'],
  ])
  const pieces = toldOf(request)
  expect(pieces).toEqual([
    'the garden',
    'one of them about the dog',
    'without the pond',
    'without the last 5 minutes',
    'without the pauses',
  ])
  const { ends } = struckOf(request, false, pieces.slice(1))
  expect(toldOf(withPlanLines(request, ends))).toEqual(['the garden'])
  expect(askedOf(withPlanLines(request, ends)).isPauseless).toBe(false)
})

test('what nobody has named may be about anything until that is struck', () => {
  expect(toldOf('3 clips')).toEqual(['the best moments'])
  expect(struckOf('3 clips', false, [])).toEqual({ ends: [], isOpen: true })
  expect(struckOf('3 clips', false, ['the best moments'])).toEqual({ ends: [], isOpen: false })
})
