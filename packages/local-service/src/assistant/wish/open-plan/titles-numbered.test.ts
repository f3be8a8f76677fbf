import type { ForeseenResult } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import type { Wish } from '../wish.ts'
import { withTitlesNumbered } from './titles-numbered.ts'

const called = (title: string, isNamed?: true) => ({ title, isNamed }) as ForeseenResult
const foreseen = [
  called('Soup', true),
  called('Nobody told me', true),
  called('Nobody told me', true),
  called('The oven'),
]
const PLAN: Wish = { request: '4 clips', goal: 'CLIPS', count: 4, links: [], foreseen }

test.each([
  ['Soup only in square', 'clip 1 only in square'],
  ['drop “nobody told me”, please', 'drop clips 2 and 3, please'],
  ['the one with the soup shorter', 'the one with the soup shorter'],
  ['one more about Soup', 'one more about Soup'],
  ['Soups and The oven', 'Soups and The oven'],
  ['call Soup “Salt”', 'call clip 1 “Salt”'],
  ['call the last one “Soup”', 'call the last one “Soup”'],
])('“%s” means “%s” where somebody has written these titles', (text, meant) => {
  expect(withTitlesNumbered(text, PLAN)).toBe(meant)
})

test('a finished clip is meant by all of its title, and by none that two of them have', () => {
  const { made } = finishedClips(BAKERS)
  const titles = ['Two cakes, two birds', 'Soup']
  const there = { ...made, results: { ...made.results!, titles } }
  expect(withTitlesNumbered('two cakes, two birds goes to the front', there)).toBe(
    'clip 1 goes to the front',
  )
  const left = 'one more about two cakes, two birds. Soup first'
  expect(withTitlesNumbered(left, there)).toBe(left)
  const alike = { ...made, results: { ...made.results!, titles: [titles[0]!, titles[0]!] } }
  expect(withTitlesNumbered('Two cakes, two birds wide', alike)).toBe('Two cakes, two birds wide')
})

test('behind finished clips, new ones are counted on', () => {
  const { made } = finishedClips(BAKERS)
  const beside = { ...PLAN, before: made }
  expect(withTitlesNumbered('Soup in square', beside)).toBe('clip 3 in square')
  const clips = [{ projectId: made.made![0], becomes: 'changed' as const }]
  expect(withTitlesNumbered('Soup in square', { ...beside, clips })).toBe('Soup in square')
  expect(withTitlesNumbered('Soup in square', { ...PLAN, isDone: true })).toBe('Soup in square')
})
