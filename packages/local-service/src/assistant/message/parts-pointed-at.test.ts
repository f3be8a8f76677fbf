import { expect, test } from 'vitest'

import { converse } from '../../judged/converse.ts'

const TWO = '1:00-1:20\n3:00-3:20'

test.each([
  // Beside a plan
  [[TWO, 'and 5:00-5:20'], '3 clips from 1:00 to 1:20, 3:00 to 3:20, and 5:00 to 5:20'],
  [['1 clip from 1:00 to 1:20', '3:00 to 3:20 instead'], '1 clip from 3:00 to 3:20'],
  [['3 clips about bread', TWO], '2 clips from 1:00 to 1:20 and 3:00 to 3:20'],
  [
    ['2 clips about bread', 'also 3:00 to 3:20'],
    '3 clips, 2 about bread and 1 about what is said from 3:00 to 3:20',
  ],
  [
    [TWO, 'make that 3, 30:00-30:40 too'],
    '3 clips from 1:00 to 1:20, 3:00 to 3:20, and 30:00 to 30:40',
  ],
  [['Edit it, fast', 'keep 12:00-12:45'], 'The whole video, from 12:00 to 12:45'],
  [['Edit it, fast', 'lose 12:00-12:45'], 'The whole video, without 12:00 to 12:45'],
  // Finished clips are called by the times that they show
  [
    [TWO, 'start', 'can I have 1:00-1:20 in square'],
    '“The first day”, square, in place of the one that you have',
  ],
  [
    [TWO, 'start', 'the one at 3:00 should be wide'],
    '“The long way”, horizontal, in place of the one that you have',
  ],
  [
    [TWO, 'start', '3:00-3:20 is too long, 15 seconds please'],
    '“The long way”, about 15 seconds long',
  ],
  [
    [TWO, 'start', 'swap 3:00-3:20 for 5:00-5:20'],
    '1 new clip from 5:00 to 5:20, in place of “The long way”',
  ],
  // What comes next is no longer from their parts
  [[TWO, 'start', 'a summary of the whole thing too'], '1 more summary'],
  [
    [TWO, 'start', 'the goose story instead of 1:00-1:20'],
    '1 new clip about the goose story, in place of “The first day”',
  ],
  // Beside finished clips, which stay
  [['2 clips about bread', 'start', '1 clip from 3:10 to 3:40'], '1 more clip from 3:10 to 3:40'],
  [['0:16-0:35', 'start', 'also 0:57 - 1:15'], '1 more clip from 0:57 to 1:15'],
  [['0:16-0:35', 'start', '0:16-0:56'], '1 more clip from 0:16 to 0:56'],
  [[TWO, 'start', '5:00-5:20\n6:00-6:20'], '2 more clips from 5:00 to 5:20 and 6:00 to 6:20'],
  [
    [TWO, 'start', '5:00-5:20', 'start', 'all of them square'],
    'All 3 clips, square, in place of those that you have',
  ],
  [
    ['2 clips', 'start', '2 more:\n1. the dog\n2. the flood'],
    '2 more clips, one each about the dog and the flood',
  ],
  [
    ['2 clips', 'start', '3:10-3:40 and 5:00-5:20 as one clip'],
    '1 more clip from 3:10 to 3:40 and 5:00 to 5:20',
  ],
  // Numbers of finished clips are no list of further ones.
  [['3 clips', 'start', '1. fine\n2. fine\n3. shorter please'], '“The sea”, about 20 seconds long'],
  // Beside a topic in the same list
  [
    ['2 clips', 'start', '3:10-3:40 and the goose'],
    '2 more clips, one each about what is said from 3:10 to 3:40 and the goose',
  ],
  [
    ['1:00-1:20', '3:10-3:40 and the goose'],
    '2 clips, one each about what is said from 3:10 to 3:40 and the goose',
  ],
  // In the place of one
  [
    ['1 clip', 'start', 'make it 1:00 to 1:30 instead'],
    '1 new clip from 1:00 to 1:30, in place of “The first day”',
  ],
  [
    [TWO, 'start', 'the second one should go from 5:00 to 5:30'],
    '1 new clip from 5:00 to 5:30, in place of “The long way”',
  ],
  // What is done by hand, or can't be done, is sold to nobody.
  [['2 clips', 'start', 'end the first one at 0:20'], undefined],
  [['2 clips', 'start', 'start 5 seconds earlier'], undefined],
  [['50:10 to 50:30'], undefined],
  [['1:00-1:20\n50:10-50:30'], '1 clip from 1:00 to 1:20'],
  [['50:10 to 50:30', 'ok, 5:00 to 5:30'], '1 clip from 5:00 to 5:30'],
  [['50:10 to 50:30', 'vertical, please'], undefined],
  [['50:10 to 50:30', 'then three clips about dogs'], '3 clips about dogs'],
  [['only between 50:00 and 55:00', 'two clips about dogs'], '2 clips about dogs'],
  [['3:10-3:40\n5:20-5:50\n\nalso a teaser'], '2 clips from 3:10 to 3:40 and 5:20 to 5:50'],
  [['3:10-3:40 without the pauses'], '1 clip from 3:10 to 3:40, without the pauses'],
  [['01 Bread\n02 Cake\n03 Pie'], '3 clips, one each about bread, cake, and pie'],
  // Near the start of a film
  [['a clip of the first 30 seconds'], '1 clip from the first 30 seconds'],
  [['skip the first 0:16', 'A fast one, please'], 'The whole video, without 0:00 to 0:16'],
  // Of several films
  [
    ['«monday.mp4 600, tuesday.mp4 600» 0:02 to 0:14 of the second video'],
    '1 clip from 0:02 to 0:14 from “tuesday”',
  ],
  [
    ['«monday.mp4 600, tuesday.mp4 600» video 1: 1:04-1:24, 3:10-3:40\nvideo 2: 5:00-5:20'],
    '3 clips from 1:04 to 1:24 from “monday”, 3:10 to 3:40 from “monday”, and 5:00 to 5:20 from “tuesday”',
  ],
  [['«monday.mp4 600, tuesday.mp4 600» 1:04-1:24'], undefined],
  [
    ['«monday.mp4 600, tuesday.mp4 600» 1:04-1:24', '1:04 to 1:24 from the second video'],
    '1 clip from 1:04 to 1:24 from “tuesday”',
  ],
])('%j leads to %j', (messages, plan) => {
  expect(converse(messages).plan).toBe(plan)
})
