import { expect, test } from 'vitest'

import { converse } from '../../judged/converse.ts'

const PARTS = '12:00-12:45, 20:10-20:50'
const THREE = `${PARTS}, 30:00-30:40`
const TOPICS = 'rye, the oven, flour truck'
const CHAPTERS = '0:00 Intro\n1:15 Costs\n6:40 Noise'

test.each([
  // Some of them go
  [[PARTS, 'only the first'], '1 clip from 12:00 to 12:45'],
  [[PARTS, 'not the second one'], '1 clip from 12:00 to 12:45'],
  [[PARTS, 'forget 20:10'], '1 clip from 12:00 to 12:45'],
  [[PARTS, 'without 20:10-20:50'], '1 clip from 12:00 to 12:45'],
  [[TOPICS, 'drop the second'], '2 clips, one each about rye and flour truck'],
  [[CHAPTERS, 'without the intro'], '2 clips from within 1:15 to 6:40 and 6:40 to the end'],
  [[CHAPTERS, 'only noise'], '1 clip from within 6:40 to the end'],
  [['2:14-3:01 hello\n11:40-12:22 the row', 'just the row please'], '1 clip from 11:40 to 12:22'],
  [[THREE, 'make it 2', 'the last one'], '2 clips from 12:00 to 12:45 and 20:10 to 20:50'],
  [[THREE, 'make it 2', 'keep 1 and 3'], '2 clips from 12:00 to 12:45 and 30:00 to 30:40'],
  [['3 clips', '1 mouse 2 cat 3 landlord'], '3 clips, one each about mouse, cat, and landlord'],
  [
    ['rye, the oven', '20, 40 secs'],
    '2 clips, one each about rye and the oven, the one about rye about 20 seconds long, the one about the oven about 40 seconds long',
  ],
  [[PARTS, 'the whole talk instead'], 'The whole video'],
  // Another one may be from anywhere
  [
    [PARTS, 'make it 3'],
    '3 clips of the strongest moments, one of them about what is said from 12:00 to 12:45 and one about what is said from 20:10 to 20:50',
  ],
  [[PARTS, 'a summary instead'], '1 summary, from 12:00 to 12:45 and 20:10 to 20:50'],
  // All of them become one
  [[PARTS, 'together'], '1 clip from 12:00 to 12:45 and 20:10 to 20:50'],
  [[TOPICS, 'all in one'], '1 clip about rye, the oven, and flour truck'],
  [
    ['Clip 1: 3:10-3:50 and 8:00-8:45\nClip 2: 22:15-23:00', 'make them square'],
    '2 clips from 3:10 to 3:50 + 8:00 to 8:45 and 22:15 to 23:00',
  ],
  [
    ['Clip 1: 3:10-3:50 and 8:00-8:45\nClip 2: 22:15-23:00', 'only the first'],
    '1 clip from 3:10 to 3:50 + 8:00 to 8:45',
  ],
  // One of them shows something else
  [[PARTS, 'i meant 12:10'], '2 clips from 12:10 to 12:45 and 20:10 to 20:50'],
  [[PARTS, 'change 12:45 to 13:00'], '2 clips from 12:00 to 13:00 and 20:10 to 20:50'],
  [
    [PARTS, 'replace 20:10-20:50 with 22:00-22:30'],
    '2 clips from 12:00 to 12:45 and 22:00 to 22:30',
  ],
  [[PARTS, 'typo, 12:00-12:35'], '2 clips from 12:00 to 12:35 and 20:10 to 20:50'],
  [[PARTS, 'second one til 21:00'], '2 clips from 12:00 to 12:45 and 20:10 to 21:00'],
  [
    [TOPICS, 'truck is at 31:00'],
    '3 clips, one each about rye, the oven, and what is said from 31:00 to 31:30',
  ],
  [
    [TOPICS, 'the second one about the goose instead'],
    '3 clips, one each about rye, the goose, and flour truck',
  ],
  [
    ['3 clips about bread', 'the first one 5:00-5:30'],
    '3 clips, 1 about what is said from 5:00 to 5:30 and 2 about bread',
  ],
  [
    ['3 clips', 'one of them should be 3:10-3:40'],
    '3 clips of the strongest moments, one of them about what is said from 3:10 to 3:40',
  ],
  // Finished ones get another part in their place
  [
    [PARTS, 'start', 'the second up to 21:00'],
    '1 new clip from 20:10 to 21:00, in place of “The long way”',
  ],
  [
    [PARTS, 'start', 'first one: 12:00-13:00, second one: 20:00-20:50'],
    '2 new clips from 12:00 to 13:00 and 20:00 to 20:50, in place of both clips',
  ],
  [[PARTS, 'start', 'the second one should end at 20:45'], undefined],
  [['3 clips', 'start', 'the last one: at 2:05 she coughs'], undefined],
  [['3 clips', 'start', 'post the first one at 18:00'], undefined],
  [[PARTS, 'start', "at 12:20 there's a typo in the captions"], undefined],
  [[PARTS, 'start', 'first one: 5 sec earlier, second one: 5 sec later'], undefined],
  [
    [TOPICS, 'start', "3 is wrong, it's the truck at 31:00-31:40"],
    '1 new clip from 31:00 to 31:40, in place of “The sea”',
  ],
  [
    ['3 clips', 'start', 'a different second one'],
    '1 new clip of the strongest moments, in place of “The long way”',
  ],
  // What is there already is sold to nobody, and what is missing is one more
  [[PARTS, 'start', '12:00-12:45'], undefined],
  [[PARTS, 'start', '31:00-31:45 is missing'], '1 more clip from 31:00 to 31:45'],
  [
    [PARTS, 'start', 'now a trailer with 3:00-3:10 and 31:00-31:10'],
    '1 more teaser from 3:00 to 3:10 and 31:00 to 31:10',
  ],
  // Another one in the place of one with a topic of its own is about none of these
  [
    [TOPICS, 'start', 'not the oven'],
    '1 new clip of the strongest moments, in place of “The long way”',
  ],
  // Remarks with the numbers of finished ones
  [
    ['3 clips', 'start', '1: 3:10-3:40\n2: fine\n3: 22:15-23:00'],
    '2 new clips from 3:10 to 3:40 and 22:15 to 23:00, in place of “The first day” and “The sea”',
  ],
  [
    ['3 clips', 'start', '1. keep\n2. shorter\n3. delete'],
    '“The long way”, about 20 seconds long, without “The sea”',
  ],
  [['3 clips', 'start', 'nr 2 +10s'], '“The long way”, about 42 seconds long'],
])('%j leads to %j', (messages, plan) => {
  expect(converse(messages).plan).toBe(plan)
})

test('of more parts than there are to be clips, it is asked which ones go', () => {
  const { card, text } = converse([THREE, 'make it 2'])
  expect(text).toContain('Which ones are to go?')
  expect(card).toMatchObject({
    type: 'choices',
    options: [{ label: '12:00 to 12:45', reply: 'Take out clip 1' }, {}, {}],
  })
})
