/*
 * Pins down the rules for choices without drawing anything: order, limit and unit of number
 * options, the wording of a number of one's own, how long a question stays open, and the reading
 * of durations and colours. Messages and media are cast from partial objects that hold just the
 * fields the rules read.
 */
import { expect, test } from 'vitest'

import type { AssistantMessage, MediaRecord } from '../../../foundation/api/index.ts'
import {
  choiceNumberLimit,
  choiceRowsOf,
  customNumberUnitOf,
  normalizeHexColor,
  openChoicesQuestion,
  ownNumberReply,
} from './choice-rules.ts'

const optionsOf = (...labels: string[]) =>
  labels.map((label) => ({ label, reply: label, family: null }))

// A star marks the recommended row, which is the first option as given, not the smallest. At a
// limit of 4 the starred 5 clips drop out; at 1 the smallest row still stays. Videos are not
// limited, and Fast beside Slow is no pair of levels, so both keep their labels.
test.each([
  [['5 clips', '3 clips', '10 clips'], 30, ['3 clips', '5 clips*', '10 clips'], ' clips'],
  [['5 clips', '3 clips', '10 clips'], 4, ['3 clips'], ' clips'],
  [['5 clips', '3 clips'], 1, ['3 clips'], ' clips'],
  [['4 videos', '2 videos'], 1, ['2 videos', '4 videos*'], null],
  [['Avançado', 'Estándar'], 30, ['advanced', 'basic'], null],
  [['Fast', 'Slow'], 30, ['Fast', 'Slow'], null],
])('%j under a limit of %i', (labels, limit, shown, unit) => {
  const rows = choiceRowsOf(optionsOf(...labels), limit)
  expect(
    rows.map(
      ({ option, level, isRecommended }) => (level ?? option.label) + (isRecommended ? '*' : ''),
    ),
  ).toEqual(shown)
  expect(customNumberUnitOf(optionsOf(...labels))).toBe(unit)
})

test('one clip is not called clips in any language', () => {
  const replies = [' clips', ' clipes', ' clip'].map((unit) =>
    [1, 2].map((n) => ownNumberReply(n, unit)),
  )
  expect(replies).toEqual([
    ['1 clip', '2 clips'],
    ['1 clipe', '2 clipes'],
    ['1 clip', '2 clip'],
  ])
})

test('a question stays while a picked answer is sent, and leaves for one in words', () => {
  const messages = [
    {
      messageId: 'question',
      role: 'ASSISTANT',
      parts: [{ type: 'choices', options: optionsOf('A teaser') }],
    },
    { messageId: 'answer', role: 'USER', parts: [] },
  ] as AssistantMessage[]
  // The last message is already the user's, so a text being sent looks one message further back.
  // With null the last message itself is read, and it asks nothing.
  const picked = ['A teaser', '7 clips', 'something else', null].map(
    (text) => openChoicesQuestion(messages, text)?.pickedReply,
  )
  expect(picked).toEqual(['A teaser', '7 clips', undefined, undefined])
})

test('the number limit follows the minutes of video; colours are six digits', () => {
  const limitOf = (durationMs: number | null) =>
    choiceNumberLimit({ video: { contentType: 'video/mp4', durationMs } as MediaRecord })
  // In minutes these are none, 0.75, 7.5 and 95: the default of 30, then 0 raised to 1, 7.5 cut to
  // 7, and 95 held at 30.
  expect([null, 45_000, 450_000, 5_700_000].map(limitOf)).toEqual([30, 1, 7, 30])
  expect([' e11d48 ', '#12345'].map(normalizeHexColor)).toEqual(['#E11D48', null])
})
