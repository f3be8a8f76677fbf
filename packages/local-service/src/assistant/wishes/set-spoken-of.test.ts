import { expect, test } from 'vitest'

import { converse } from '../../judged/converse.ts'

const WEEKS = ['«episode 12.mp4 1800» 3 clips', 'start', '«episode 13.mp4 1800»']
const MADE = [...WEEKS, 'start']

const planAfter = (before: string[], ...messages: string[]): string | undefined =>
  converse([...before, ...messages]).plan

test.each([
  '',
  " Here's this week's episode, same as always",
  ' thanks, those were great! here is the next one',
  ' This one is with Anna from the bakery',
])('a film that comes with “%s” is made like the last one', (words) => {
  expect(planAfter([...WEEKS.slice(0, 2), WEEKS[2]! + words])).toBe(
    '3 clips of the strongest moments from “episode 13”',
  )
})

test.each([
  // By its title, its film or its age
  ['make the sea clip square', '“The sea”, square'],
  ['make the first clip of the first video square', '“The first day”, square'],
  ['make the second one of last week square', '“The long way”, square'],
  ["make last week's clips square", 'All 3 clips, square'],
  ['2 more from the first video', '2 more clips from “episode 12”'],
  // The latest film, unless anything names another one
  ['make the second one square', '“The end”, square'],
  ['make the letter clip square', '“The letter”, square'],
  ['2 more', '2 more clips of the strongest moments from “episode 13”'],
])('with clips of two films, “%s” means %s', (text, plan) => {
  expect(planAfter(MADE, text)?.replace(/, in place of .*/, '')).toBe(plan)
})

test('an earlier film stays the one that is spoken of, and the clip that is open is the one that is meant', () => {
  const square = [...MADE, 'make the sea clip square', 'start']
  expect(planAfter(square, 'make the second one wide')).toMatch(/^“The long way”/)
  const open = 'About «The sea» (project result-2, version 1):\nmake it square'
  expect(planAfter(MADE, open)).toMatch(/^“The sea”, square/)
})

test('clips of several films that are called alike are offered with their films', () => {
  const about = (name: string, topic: string) => [
    `«${name}.mp4 1800» 1 clip about ${topic}`,
    'start',
  ]
  const made = [...about('May', 'dogs'), ...about('June', 'dogs'), ...about('July', 'bread')]
  const { card } = converse([...made, 'make the dog clip square'])
  const { options } = card as { options: { detail: string; reply: string }[] }
  expect(options.map(({ detail }) => detail)).toEqual(['Number 1, “May”', 'Number 2, “June”'])
  expect(planAfter(made, 'make the dog clip square', options[1]!.reply)).toMatch(/^“The long way”/)
})
