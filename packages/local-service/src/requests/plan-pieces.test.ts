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
  const leftAfter = (text: string, wanted = ''): string => {
    const passage = { text: wanted, start: 0, mark: 'wanted', likelihood: 1, contrary: 0 } as const
    const passages = wanted ? [passage] : []
    const { ends, letIn } = struckOf(request, false, { text, passages, struck: pieces.slice(1) })
    return withPlanLines(request, [...ends, ...letIn])
  }
  const left = leftAfter('the last five minutes are fine, and so is the pond', 'the pond')
  expect(toldOf(left)).toEqual(['the garden'])
  expect(askedOf(left).isPauseless).toBe(false)
  // What was to stay out stays out where nobody wants it.
  expect(toldOf(leftAfter('5 minutes, after the pond', 'the ducks'))).toEqual([
    'the garden',
    'without the pond',
    'without the last 5 minutes',
  ])
})

test('what nobody has named may be about anything until that is struck', () => {
  expect(toldOf('3 clips')).toEqual(['the best moments'])
  const openAfter = (struck: string[]): boolean =>
    struckOf('3 clips', false, { text: '', passages: [], struck }).isOpen
  expect(openAfter([])).toBe(true)
  expect(openAfter(['the best moments'])).toBe(false)
})
