import { expect, test } from 'vitest'

import { timedWordsOf } from '../media/speech.ts'
import { lastTakesIn } from './last-takes.ts'

const KNIFE = 'Today I will show you how to sharpen a knife.'
const STONE = 'You put the stone into the water for five minutes.'
const ANGLE = 'Then you hold the blade at a flat angle.'
const PULL = 'Pull it towards you ten times on each side.'
const CLOTH = 'Wipe it with a dry cloth before you test it.'
const PAPER = 'A sharp one cuts paper without any pressure.'
const LESSON = [KNIFE, STONE, ANGLE, PULL, CLOTH, PAPER]
const WELCOME = 'Hello and welcome to the kitchen show, my name is Anna.'

const filmed = (sentences: string[], film: string) =>
  timedWordsOf(sentences.join(' '), 500).map((word) => ({ ...word, film }))

test.each<[string, string[][], string[][], number]>([
  [
    'a sentence that the next film begins again',
    [
      [KNIFE, STONE, 'Then you hold the'],
      [ANGLE, PULL],
    ],
    [
      [KNIFE, STONE],
      [ANGLE, PULL],
    ],
    1,
  ],
  [
    'all that the next film says again, and what was said to start over',
    [
      [KNIFE, STONE, ANGLE, PULL, 'Wipe it with a'],
      ['Okay, once more.', STONE, ANGLE, PULL, CLOTH],
    ],
    [[KNIFE], [STONE, ANGLE, PULL, CLOTH]],
    1,
  ],
  [
    'a whole lesson that was recorded twice, in slightly other words',
    [LESSON, [KNIFE, STONE, ANGLE.replace('flat', 'low'), PULL, `And ${CLOTH}`, PAPER, 'Bye!']],
    [[], [KNIFE, STONE, ANGLE.replace('flat', 'low'), PULL, `And ${CLOTH}`, PAPER, 'Bye!']],
    1,
  ],
  [
    'two halves that are told together later',
    [[KNIFE, STONE, ANGLE], [PULL, CLOTH, PAPER], LESSON],
    [[], [], LESSON],
    2,
  ],
  [
    'sentences that were filmed anew, which come where they belong',
    [LESSON, [ANGLE, PULL]],
    [LESSON, []],
    1,
  ],
  [
    'a start that somebody gave up with a long excuse',
    [[KNIFE, STONE, 'Then you hold the blade, sorry, I forgot to switch on the light.'], LESSON],
    [[], LESSON],
    1,
  ],
  [
    'a second try that was given up',
    [LESSON, [KNIFE, 'You put the stone, no, I think the first one was better.']],
    [LESSON, []],
    1,
  ],
  [
    'all but the sentence that the second take forgot',
    [LESSON, LESSON.filter((sentence) => sentence !== PULL)],
    [LESSON.slice(0, 4), LESSON.slice(4)],
    1,
  ],
  [
    'a sentence whose number is heard in another way',
    [
      [KNIFE, 'It has two thousand layers of steel.'],
      ['It has 2,000 layers of steel.', PULL],
    ],
    [[KNIFE], ['It has 2,000 layers of steel.', PULL]],
    1,
  ],
  [
    'nothing of answers that begin alike',
    [
      ['The best advice I ever got was to sleep more.'],
      ['The best advice I ever got was to call my mother.'],
    ],
    [
      ['The best advice I ever got was to sleep more.'],
      ['The best advice I ever got was to call my mother.'],
    ],
    0,
  ],
  [
    'nothing of episodes that greet alike',
    [
      [WELCOME, KNIFE, STONE, ANGLE],
      [WELCOME, PULL, CLOTH, PAPER],
    ],
    [
      [WELCOME, KNIFE, STONE, ANGLE],
      [WELCOME, PULL, CLOTH, PAPER],
    ],
    0,
  ],
])('of films that follow each other goes %s', (_, films, left, count) => {
  const found = lastTakesIn(films.map((sentences, at) => filmed(sentences, `Film${at}`)))
  const told = found.takes.map((words) => words.map(({ text }) => text).join(' '))
  expect([told, found.count]).toEqual([left.map((sentences) => sentences.join(' ')), count])
})

test.each([
  ['a sentence that was filmed anew is shown from its new film', [ANGLE, PULL], [ANGLE, PULL]],
  ['a start that was given up is not shown', [KNIFE, STONE, 'Then you hold the'], []],
])('%s', (_, anew, shown) => {
  const { takes } = lastTakesIn([filmed(LESSON, 'first'), filmed(anew, 'anew')])
  const words = takes.flat().filter(({ film }) => film === 'anew')
  expect(words.map(({ text }) => text).join(' ')).toBe(shown.join(' '))
})
