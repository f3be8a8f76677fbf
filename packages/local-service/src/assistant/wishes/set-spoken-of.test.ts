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
  ['2 more from the first video', '2 more clips of the strongest moments from “episode 12”'],
  ['episode 12 in square', 'All 3 clips, square'],
  ['make all of last week’s wide', 'All 3 clips, horizontal'],
  ['make the sea and the letter square', '“The sea” and “The letter”, square'],
  ['make both weeks’ clips square', 'All 6 clips, square'],
  // The latest film, unless anything names another one
  ['make the second one square', '“The end”, square'],
  ['make the letter clip square', '“The letter”, square'],
  ['make all three square', 'All 3 clips, square'],
  ['2 more', '2 more clips of the strongest moments from “episode 13”'],
])('with clips of two films, “%s” means %s', (text, plan) => {
  expect(planAfter(MADE, text)?.replace(/, in place of .*/, '')).toBe(plan)
})

test('the next film is made as usual, whatever was ordered last of the one before', () => {
  const next = (text: string, words = '') =>
    planAfter([...WEEKS.slice(0, 2), text, 'start'], `${WEEKS[2]}${words}`)
  const usual = '3 clips of the strongest moments from “episode 13”'
  expect(next('one more about the flood', ' next one :)')).toBe(usual)
  expect(next('replace the second one')).toBe(usual)
  expect(next('3 clips', ' 3 clips, 30 seconds max')).toBe(`${usual}, each up to 30 seconds long`)
})

test('what goes back or comes again is a clip of its own film', () => {
  const told = (...messages: string[]) => converse([...MADE, ...messages]).text
  expect(told('drop the letter', 'drop the sea', 'put the letter back')).toContain(
    '“The letter” back',
  )
  expect(told('undo')).not.toContain('back. It costs nothing')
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

test.each([
  ["make Kim's second clip square", '“A guest”, square'],
  ['Bruno square', '“The long way” and “The end”, square'],
  ['one more for Kim', '1 more clip from “Yoga with Kim”'],
])('of clips of three films in one plan, “%s” means %s', (text, plan) => {
  const made = ['«Anna.mp4 900, Bruno.mp4 900, Yoga with Kim.mp4 900» 2 clips of each', 'start']
  expect(planAfter(made, text)?.replace(/, in place of .*/, '')).toBe(plan)
})

test('part of the name of an earlier film is enough, where no clip is about it', () => {
  const made = ['«Mrs Lee interview.mp4 900» 2 clips', 'start', '«Mr Park interview.mp4 950» same']
  const after = (text: string) => planAfter([...made, 'start'], text)
  expect(after('Mrs Lee would love one more')).toMatch(/from “Mrs Lee interview”/)
  expect(after('one more')).toMatch(/from “Mr Park interview”/)
  expect(after('make the sea clip square')).toMatch(/^“The sea”/)
})

test('films that came together are done one after the other', () => {
  const first = ['«Cafe Rosa.mp4 900, Smith.mp4 900, Yoga.mp4 900» 2 clips from the cafe', 'start']
  expect(planAfter(first, 'same for Smith')).toBe('2 clips of the strongest moments from “Smith”')
  expect(planAfter(first, 'now Smith', 'start', 'and the yoga one')).toMatch(/from “Yoga”$/)
})
