import { expect, test } from 'vitest'

import { type Present, readingOf } from '../../../requests/index.ts'
import type { Wish } from '../wish.ts'
import { messageMeant, spokenOfAfter } from './spoken-of.ts'

const OPTIONS = [
  { label: '“I was a lawyer”', reply: '1 clip from 0:03 to 0:15' },
  { label: '“The strangest winter”', reply: '1 clip from 1:03 to 1:15' },
]
const REQUEST = '2 clips, the flood and my uncle\nWithout “my uncle”'

const after = (written: string, options = OPTIONS): string =>
  messageMeant(written, { options, request: REQUEST })

test.each([
  ['the second one', '1 clip from 1:03 to 1:15'],
  ['the lawyer one, please', '1 clip from 0:03 to 0:15'],
  ['make that', '1 clip from 0:03 to 0:15'],
  [
    'make me a clip of that, wide please',
    'make me a clip of the part from 0:03 to 0:15, wide please',
  ],
  ["that'll do, 20 seconds", "the part from 0:03 to 0:15'll do, 20 seconds"],
  ['the second one, 20 seconds at most', 'the part from 1:03 to 1:15, 20 seconds at most'],
  [
    "I'll take the first and the one about winter",
    '2 clips from 0:03 to 0:15 and from 1:03 to 1:15',
  ],
  ['2 of those', '2 of the parts from 0:03 to 0:15 and from 1:03 to 1:15'],
])('after several moments were quoted, “%s” means some of them', (written, meant) => {
  expect(after(written)).toBe(meant)
})

test.each([
  'neither',
  'forget it. 3 clips, whatever is best',
  'when was that?',
  'ok whatever, just the best 2',
  'a clip of the frog, it is so funny',
  'make it one long summary',
])('“%s” means none of what was quoted', (written) => expect(after(written)).toBe(written))

test('finished clips are changed, and not what was quoted since, unless that is what a message names', () => {
  const made = { state: 'made', form: 'clips', count: 3, seconds: 30 } as const
  const afterwards = (written: string): string =>
    messageMeant(written, { options: OPTIONS.slice(0, 1), request: '3 clips' }, made)
  expect(afterwards('make it shorter')).toBe('make it shorter')
  expect(afterwards('a clip of that please')).toMatch(/from 0:03 to 0:15/)
  expect(afterwards('yes, make that')).toBe(OPTIONS[0]!.reply)
})

test('beside an open plan, what the film was asked about is added to it', () => {
  const plan: Present = { state: 'plan', form: 'clips', count: 3, about: ['flour'] }
  const asked = 'does she say anything about yeast'
  const after = (written: string) => messageMeant(written, { asked, request: '3 clips' }, plan)
  expect(after('ok add that too')).toBe('ok add yeast too')
  expect(after('make it 4 clips')).toBe('make it 4 clips')
})

test('what was taken out of a plan is meant by whoever wants it after all', () => {
  expect(after('he says it is fine, so please make that one as well after all', [])).toContain(
    'my uncle',
  )
  expect(after('His wife said yes, so he can be put back in', [])).toMatch(/so my uncle can/)
  expect(after('make that one wide', [])).toBe('make that one wide')
})

test('what was left out of finished clips is wanted too, whatever else is said of it', () => {
  const made: Present = { state: 'made', form: 'clips', count: 4, seconds: 39 }
  const request = '4 clips\nWithout “my uncle”'
  const written =
    "I'd like to have that one too, but gently, no text on it, no music, and don't shorten my pauses."
  expect(messageMeant(written, { request }, made)).toMatch(/^I'd like to have .*my uncle too, but/)
  expect(messageMeant('make that one shorter', { request }, made)).toBe('make that one shorter')
})

test('whoever wants back what a plan has just brought in agrees to it', () => {
  const plan: Present = {
    state: 'plan',
    form: 'summary',
    count: 1,
    about: ['the flood', 'the dogs'],
  }
  const before = { request: 'a summary with the flood', links: [] }
  const wish = { request: `${before.request}\nWith “the dogs”`, before }
  const after = (written: string): string[] =>
    readingOf(messageMeant(written, wish, plan), plan).acts
  expect(after("then bring them back, they're important")).toEqual(['go'])
  expect(messageMeant('no, put it back the way it was', wish, plan)).toBe(
    'no, put it back the way it was',
  )
})

test.each([
  [
    "I'd have taken the dogs instead of your third one. Otherwise ok.",
    '3 clips of the best moments, one of them about the dogs, without the part from 2:03 to 2:15',
  ],
  ['not the second one, the rest is fine', /^2 clips .*, without the part from 1:03 to 1:15$/],
])('of three parts that were offered, “%s” takes all others', (written, meant) => {
  const options = [...OPTIONS, { label: '“A letter”', reply: '1 clip from 2:03 to 2:15' }]
  expect(after(written, options)).toMatch(meant)
})

test.each([
  ['which one is the best?', [1]],
  ['which two are the best?', [1, 0]],
  ['when was that?', undefined],
])('after “%s”, the clips at %j are spoken of', (text, places) => {
  const said = readingOf(text, { state: 'made', form: 'clips', count: 3 })
  const wish = {
    isDone: true,
    latest: { text, said, acts: said.acts },
    results: { titles: ['The oven', 'A letter', 'The sea'] },
  } as Wish
  expect(spokenOfAfter('First “A letter”, then “The oven”, then “The sea”.', wish)).toEqual(places)
})
