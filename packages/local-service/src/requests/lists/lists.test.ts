/*
 * Checks from end to end what a written message is taken to order: which parts of a film, which
 * subjects, how many clips and how long. A helper runs a message through the whole reading and
 * flattens the first order into one line of text, so that a table can pair messages with plain
 * strings. Several expected strings are shared constants, because many notations must come to the
 * same order. One thing does not fit into that line, the lengths that belong to single clips, and
 * a test of its own at the end looks at these in the order itself.
 */
import { expect, test } from 'vitest'

import { firstOrderOf, messageLineOf } from '../index.ts'

/** What somebody gets who sends this, with the names of the parts. */
function told(message: string): string {
  // Only the first order is looked at, so a row says nothing of further ones that a message might
  // give. The `count` here is that of the whole order, not of a single part or subject.
  const { form, count, places, about, length } = firstOrderOf(messageLineOf(message))
  // This `count` hides the order's own and is 1 where a part has none, so that "0:00-13:30 (2
  // clips)" becomes "from 2 × within 0:00 to 13:30" while a part wanted once shows no number. A
  // false or empty piece is dropped before joining, which keeps double spaces out of the text.
  // "Without" stands for parts that are to go.
  const parts = places.map(({ isOut, phrase, name, count = 1 }) =>
    [isOut ? 'without' : 'from', count > 1 && `${count} ×`, phrase, name && `(${name})`]
      .filter(Boolean)
      .join(' '),
  )
  // Subjects are printed apart from parts. Times that stand beside a subject turn up here too:
  // "1:04-1:24, the dog" gives "about what is said from 1:04 to 1:24" and "about the dog", with no
  // "from" part left.
  const topics = about.map(
    ({ phrase, count = 1 }) => `about ${count > 1 ? `${count} × ` : ''}${phrase}`,
  )
  // The order of the pieces is fixed: form, number, parts, subjects, length, wherever they stood
  // in the message. A number is shown for clips alone, so an edit or a summary has none. What is
  // missing vanishes, and an order without form, parts, subjects and length becomes an empty
  // string. A length brings its own wording, so "about 30 seconds" at the end is a length and not
  // a subject.
  return [form, form === 'clips' && count, ...parts, ...topics, length?.phrase]
    .filter(Boolean)
    .join(', ')
}

/**
 * Two parts of 20 and 30 seconds. Some rows turn this into a single clip with `replace('2', '1')`,
 * which changes the first "2" only; the number of clips has to stay ahead of the times for that to
 * work.
 */
const BOTH = 'clips, 2, from 1:04 to 1:24, from 3:10 to 3:40'
/**
 * The same 45 seconds however they are counted: 720 seconds are 12:00, and 765 are 12:45.
 */
const TWELVE = 'clips, 1, from 12:00 to 12:45'
/**
 * The times of `BOTH` with a name behind each part. Names are expected from rows of a table or
 * list; "The wasps: 1:04-1:24, the dog: 3:10-3:40" in a single line is expected to give `BOTH`,
 * without them.
 */
const NAMED = 'clips, 2, from 1:04 to 1:24 (The wasps), from 3:10 to 3:40 (The dog)'

/**
 * Beginnings alone, with no ends. Rows put wishes in front of this list or behind it to choose
 * some of its chapters.
 */
const CHAPTERS = '0:00 Intro\n1:04 The wasps\n3:10 The dog'
/**
 * Each chapter ends where the next begins, and the last runs to the end of the film. "Within"
 * marks a stretch in which a clip is to be found, unlike "from 1:04 to 1:24", which is the clip
 * itself.
 */
const OF_CHAPTERS =
  'clips, 3, from within 0:00 to 1:04 (Intro), from within 1:04 to 3:10 (The wasps), from within 3:10 to the end (The dog)'

// Each row is a message and the whole text expected for it. The number counts clips, not parts:
// "Clip 1" with two parts and "Clip 2" with one make 2, while "rye: 2" and "the oven: 1" add up to
// 3. Frames and fractions don't show, so 00:03:40,900 is still 3:40. A lone beginning gets 30
// seconds, 1:04 to 1:34, unless a length is told. Rows that start with "from" have no form, as the
// message leaves open what is to be done, and an empty text means that nothing was understood as
// an order.
test.each([
  // Times, in whatever way they are written
  ['1:04 - 1:24\n3:10 - 3:40', BOTH],
  ['1:04-1:24, 3:10-3:40', BOTH],
  ['make reels of 1:04 → 1:24 and 3:10 → 3:40', BOTH],
  ['00:01:04:12 - 00:01:24:03\n00:03:10:00 - 00:03:40:24', BOTH],
  ['00:01:04,120 --> 00:01:24,300\n00:03:10,000 --> 00:03:40,900', BOTH],
  ['in 1:04, out 1:24\nin 3:10, out 3:40', BOTH],
  ['1m04s to 1m24s\n190s - 220s', BOTH],
  ['1.04 bis 1.24\n3.10 bis 3.40', BOTH],
  ['1:24 - 1:04\n3:10 - 3:40', BOTH],
  ['The wasps 0:16 to 0:35 as a tiktok', 'clips, 1, from 0:16 to 0:35'],
  ['in 0:16, out 0:35', 'clips, 1, from 0:16 to 0:35'],
  ['a 20-second clip starting at 1:04', 'clips, 1, from 1:04 to 1:24'],
  ['1,04 - 1,24\n3,10 - 3,40', BOTH],
  ['1:04-24, 3:10-40', BOTH],
  ['Start 1:04\nStop 1:24\nStart 3:10\nStop 3:40', BOTH],
  ['30 seconds from 3:10 and 20 from 1:04', 'clips, 2, from 3:10 to 3:40, from 1:04 to 1:24'],
  ['00.12.00 ➡ 00.12.45', TWELVE],
  ['8 till 8:45 pls', 'clips, 1, from 8:00 to 8:45'],
  ['(12:00 - 12:45) goose', TWELVE],
  ['from 720 to 765 seconds', TWELVE],
  ['min 12 to min 13', 'clips, 1, from 12:00 to 13:00'],
  ['from the 12th to the 13th minute', 'clips, 1, from 12:00 to 13:00'],
  // Lists, with whatever stands around and within them
  ['Hi Tom,\n1. 1:04-1:24\n2. 3:10-3:40\nThanks, Ann', BOTH],
  ['Clip 1: (1:04 - 1:24)\nClip 2: (3:10 - 3:40)', BOTH],
  ['1:04-1:24 The wasps\n3:10-3:40 The dog', NAMED],
  ['Name\tIn\tOut\nThe wasps\t1:04\t1:24\nThe dog\t3:10\t3:40', NAMED],
  ['1:04,1:24,0:20,The wasps\n3:10,3:40,0:30,The dog', NAMED],
  ['1:04 | The wasps | 1:24\n3:10 | The dog | 3:40', NAMED],
  ['1\n0:01:04 --> 0:01:24\nThe wasps\n\n2\n0:03:10 --> 0:03:40\nThe dog', NAMED],
  ['The wasps: 1:04-1:24, the dog: 3:10-3:40', BOTH],
  [
    '001 AX V C 00:01:04:00 00:01:24:00 01:00:00:00 01:00:20:00\n002 AX V C 00:03:10:00 00:03:40:00 01:00:20:00 01:00:50:00',
    BOTH,
  ],
  // Beginnings
  ['1:04 – The wasps – 20 sec\n3:10 – The dog – 30 sec', NAMED],
  ['clips at 1:04 and 3:10', 'clips, 2, from 1:04 to 1:34, from 3:10 to 3:40'],
  [CHAPTERS, OF_CHAPTERS],
  ['0:00 Intro | 1:04 The wasps | 3:10 The dog', OF_CHAPTERS],
  ['a clip that ends at 12:45', 'clips, 1, from 12:15 to 12:45'],
  ['start at 5:00 and end it at 35:00', 'from 5:00 to 35:00'],
  // Words that are said
  [
    'start with "In August the wasps came" and end with "that saved the rest"',
    'clips, 1, from "In August the wasps came" to "that saved the rest"',
  ],
  // A line of a list is one subject.
  [
    'Agenda\n1. Welcome and roll call\n2. Budget 2027\n3. New playground\n4. Any other business',
    'clips, 4, about welcome and roll call, about budget 2027, about new playground, about any other business',
  ],
  [
    'Unit 4\n1. What is a fraction?\n2. Adding fractions\n3. Comparing fractions',
    'clips, 3, about what is a fraction, about adding fractions, about comparing fractions',
  ],
  // Parts beside other things
  ['1:04-1:24, the dog', 'clips, 2, about what is said from 1:04 to 1:24, about the dog'],
  [
    '1:04-1:24 plus something about the dog',
    'clips, 2, about what is said from 1:04 to 1:24, about the dog',
  ],
  ['- 1:04-1:24\n- the dog', 'clips, 2, about what is said from 1:04 to 1:24, about the dog'],
  [
    '2 about the dog, 1:04-1:24 and one about winter',
    'clips, 4, about 2 × the dog, about what is said from 1:04 to 1:24, about winter',
  ],
  [
    '- the oven\n- 1:04-1:24\n- 3:10-3:40',
    'clips, 3, about the oven, about what is said from 1:04 to 1:24, about what is said from 3:10 to 3:40',
  ],
  ['1:04-1:24 and 2 others, you pick', 'clips, 3, about what is said from 1:04 to 1:24'],
  ['5 clips, one of them 5:00-5:40', 'clips, 5, about what is said from 5:00 to 5:40'],
  ['3 clips: 1:04-1:24 and 2 others', 'clips, 3, about what is said from 1:04 to 1:24'],
  ['1:04-1:24 and the funniest bit', 'clips, 2, about what is said from 1:04 to 1:24'],
  ['a clip about the dog, from 1:04 to 1:24', 'clips, 1, from 1:04 to 1:24, about the dog'],
  // Several parts in one clip
  [
    'Clip 1: 1:04-1:24 and 2:00-2:20\nClip 2: 3:10-3:40',
    'clips, 2, from 1:04 to 1:24, from 2:00 to 2:20, from 3:10 to 3:40',
  ],
  ['one reel out of these bits 1:04-1:24, 3:10-3:40', BOTH.replace('2', '1')],
  ['a clip of 1:04-1:24 and one of 3:10-3:40', BOTH],
  ['a 1 min reel from 1:04-1:24 and 3:10-3:40', `${BOTH.replace('2', '1')}, about 60 seconds`],
  // Pieces of a film
  ['split it at 0:40', 'clips, 2, from 0:00 to 0:40, from 0:40 to the end'],
  [
    'part A 0:00-1:00, part B 1:00-2:30, part C the rest',
    'clips, 3, from 0:00 to 1:00, from 1:00 to 2:30, from 2:30 to the end',
  ],
  ['split it at 12:00, please', ''],
  ['cut it into 5 minute pieces', ''],
  // Some of a list
  [`${CHAPTERS}\n\nonly the wasps`, 'clips, 1, from within 1:04 to 3:10 (The wasps)'],
  [`${CHAPTERS}\n\nsummary of the dog chapter`, 'summary, from within 3:10 to the end (The dog)'],
  [
    `${CHAPTERS}\n\n1 clip each, no intro`,
    'clips, 2, from within 1:04 to 3:10 (The wasps), from within 3:10 to the end (The dog)',
  ],
  ['1:04-1:24\n2:00-2:20\n3:10-3:40\n\nnot number 2', BOTH],
  ['- the wasps\n- the dog\nthe first one wide', 'clips, 2, about the wasps, about the dog'],
  [`take the dog:\n${CHAPTERS}`, 'clips, 1, from within 3:10 to the end (The dog)'],
  ['1:04-1:24\n2:00-2:20\n3:10-3:40\n\n1 and 3 please', BOTH],
  [
    '- the oven\n- the wasps\n- the dog\n\nwithout the oven',
    'clips, 2, about the wasps, about the dog',
  ],
  ['1:04-1:24 The wasps\n3:10-3:40 The dog\nthe dog is the most important', NAMED],
  ['montage of 1:04-1:24 and 3:10-3:40', BOTH.replace('2', '1')],
  // Letters
  ['please find my cuts below\n1:04-1:24\n3:10-3:40\ndeadline 14:00', BOTH],
  ['2 stories from my trip:\n- The wasps\n- The dog', 'clips, 2, about the wasps, about the dog'],
  ['Hi Ben,\n\n1:04-1:24\n3:10-3:40\n\nBest regards,\nMartina Kell\nHead of Communications', BOTH],
  ['please make:\n- 1:04-1:24\n- 3:10-3:40\nWe need them by 17:00.\nMartina Kell\nMarketing', BOTH],
  ['- The wasps\n- The dog\n\nMartina', 'clips, 2, about the wasps, about the dog'],
  [
    '- The wasps\n- The dog\n\nCheers\nJo\nPS: max 30 sec',
    'clips, 2, about the wasps, about the dog, up to 30 seconds',
  ],
  ['from 3:10 to "that saved the rest"', 'clips, 1, from 3:10 to "that saved the rest"'],
  ['cut everything before "good evening"', 'edit, without everything before "good evening"'],
  ['12:00 to finish', 'from 12:00 to the end'],
  [
    'Clip 1: Did the dog come back?\nClip 2: What did it cost?',
    'clips, 2, about did the dog come back, about What did it cost',
  ],
  // What goes
  [
    'the intro (0:00-0:48) and the outro (38:10-end) can go',
    'edit, without 0:00 to 0:48, without 38:10 to the end',
  ],
  [
    'delete everything before 0:15 and after 1:24',
    'edit, without 0:00 to 0:15, without 1:24 to the end',
  ],
  [
    '1:04-1:24 phone rings, cut\n3:10-3:40 remove',
    'edit, without 1:04 to 1:24, without 3:10 to 3:40',
  ],
  [
    'keep 1:04-1:24, lose 3:10-3:40, keep 5:00-5:30',
    'edit, from 1:04 to 1:24, without 3:10 to 3:40, from 5:00 to 5:30',
  ],
  [
    'keep 0:04-0:11, lose 0:12-0:18, keep 0:19-0:24',
    'edit, from 0:04 to 0:11, without 0:12 to 0:18, from 0:19 to 0:24',
  ],
  ['in: 1:04-1:24, 3:10-3:40\nout: 1:10-1:12', `${BOTH}, without 1:10 to 1:12`],
  ['can you cut out 1:04-1:24 and 3:10-3:40 as two shorts', BOTH],
  [
    '1:04-1:24 ✅\n5:00-5:30 ❌\n3:10-3:40 ✅',
    'clips, 2, from 1:04 to 1:24, without 5:00 to 5:30, from 3:10 to 3:40',
  ],
  [
    'remove 1:04-1:24 and 3:10-3:40, keep everything else',
    'edit, without 1:04 to 1:24, without 3:10 to 3:40',
  ],
  [
    'These must be removed:\n- 1:04-1:24 (a name)\n- 3:10-3:40 (an address)',
    'edit, without 1:04 to 1:24 (a name), without 3:10 to 3:40 (an address)',
  ],
  [
    'cut 1:30 from the beginning and 0:20 off the end',
    'edit, without 0:00 to 1:30, without the last 20 seconds',
  ],
  [
    '1:04-1:24 "I was a lawyer"\n3:10-3:40 "never again"',
    'clips, 2, from 1:04 to 1:24 (I was a lawyer), from 3:10 to 3:40 (never again)',
  ],
  [
    'delete everything except 1:04-1:24 and 3:10-3:40',
    'edit, from 1:04 to 1:24, from 3:10 to 3:40',
  ],
  ['everything outside 1:04-1:24 can go', 'edit, from 1:04 to 1:24'],
  ['everything but 1:04-1:24', 'edit, without 1:04 to 1:24'],
  ['lose the rest, keep 1:04-1:24', 'edit, from 1:04 to 1:24'],
  ['0:16-0:56 without the pauses', 'clips, 1, from 0:16 to 0:56'],
  // Nobody can tell
  [
    'Selects:\n1:04-1:24 the call\n2:00-2:20 never again',
    'from 1:04 to 1:24 (the call), without 2:00 to 2:20',
  ],
  ['blooper at 3:00-3:20, cut please', 'from 3:00 to 3:20'],
  ['trim to 1:30 - 38:20', 'from 1:30 to 38:20'],
  ['these have to go:\n1:04-1:24\n3:10-3:40', 'from 1:04 to 1:24, from 3:10 to 3:40'],
  // Lengths and other numbers
  ['3 clips, 0:15 to 0:30 each', 'clips, 3, 15 to 30 seconds'],
  ['3 clips about John 3:16', 'clips, 3, about John 3:16'],
  ['Sat 14 June, 19:30, doors 18:45. 2 clips by 3/6', 'clips, 2'],
  ['one short before 18:00 today please', 'clips, 1'],
  ['the 50/50 joke', 'clips, 1, about the 50/50 joke'],
  [
    'the yes/no game, the work/life balance',
    'clips, 2, about the yes/no game, about the work/life balance',
  ],
  ['2 clips about the 10k run', 'clips, 2, about the 10k run'],
  ['one in ten people, clip about that', 'clips, 1, about one in ten people'],
  ['from 9 to 5 dolly parton song', 'clips, 1, about dolly parton song'],
  // Subjects
  ['Lesson 3\n1) The wasps\n2) The dog', 'clips, 2, about the wasps, about the dog'],
  [
    '1. The wasps\n2. The dog\n3. The flood',
    'clips, 3, about the wasps, about the dog, about the flood',
  ],
  [
    'Hello!\na) wasps\nb) the dog\nc) winter\nThanks',
    'clips, 3, about wasps, about the dog, about winter',
  ],
  ['1\tThe wasps\n2\tThe dog', 'clips, 2, about the wasps, about the dog'],
  ['Clip 1 - the wasps\nClip 2 - the dog', 'clips, 2, about the wasps, about the dog'],
  ['1) The wasps 2) the dog 3) winter', 'clips, 3, about the wasps, about the dog, about winter'],
  ['1. 3 clips\n2. vertical\n3. max 30 sec', 'clips, 3, up to 30 seconds'],
  // Each with its number
  ['rye: 2\nthe oven: 1', 'clips, 3, about 2 × rye, about the oven'],
  ['Hi,\n1. rye (2 clips)\n2. the oven (1 clip)', 'clips, 3, about 2 × rye, about the oven'],
  ['please make rye x2 and the oven x1', 'clips, 3, about 2 × rye, about the oven'],
  ['3 clips: rye 2, the oven 1', 'clips, 3, about 2 × rye, about the oven'],
  [
    'bread and butter: 2, why rye fails: 1',
    'clips, 3, about 2 × bread and butter, about why rye fails',
  ],
  [
    '2 clips from the first half, 1 from the second',
    'clips, 3, from 2 × within the first half, from within the second half',
  ],
  [
    '0:00-13:30 (2 clips), 14:00-14:40 (1 clip)',
    'clips, 3, from 2 × within 0:00 to 13:30, from 14:00 to 14:40',
  ],
  ['clips: 2, length: 30', 'clips, 2, about 30 seconds'],
])('%j wants %s', (message, wanted) => {
  // The texts must match to the letter, so a change in the wording or capitals of a phrase fails
  // here as well as a wrong time. In the title, `%j` shows line breaks as escapes and keeps each
  // message on one line.
  expect(told(message)).toBe(wanted)
})

// `told` prints just the length of the whole order, so lengths of single clips would go unnoticed
// in the table above.
test('lines with lengths of their own give these to their clips', () => {
  const { said } = firstOrderOf(messageLineOf('1. Bread (30 s)\n2. Oven (20 s)'))
  // Hides the helper of the same name within this test. Without `ofSome` it is undefined, and the
  // comparison below fails instead of this line throwing.
  const told = said.ofSome?.map(({ passages }) => passages.map(({ text }) => text).join(': '))
  // One entry for each line of the message, in its order, with the subject ahead of its length.
  // The subjects are expected in small letters though the message has capitals.
  expect(told).toEqual(['bread: 30 s', 'oven: 20 s'])
})
