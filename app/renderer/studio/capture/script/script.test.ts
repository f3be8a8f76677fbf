/*
 * Checks how text falls into beats, which tokens count as words, when each word is due and how a
 * pace is judged. The timing cases use 120 words per minute, where a word lasts 500 ms.
 */
import { expect, test } from 'vitest'

import {
  beatStartTimesMs,
  paceVerdict,
  type ProposalScript,
  scriptDurationMs,
  scriptStats,
  scriptWords,
  splitScriptIntoBeats,
  spokenWords,
  startTimesOf,
  suggestedWpm,
  wordIndexAt,
} from './index.ts'

test.each([
  [' \n ', []],
  ['Only this', ['hook: Only this']],
  ['Open! Close?', ['hook: Open!', 'cta: Close?']],
  ['Hook. One… Two. End.', ['hook: Hook.', 'point_1: One…', 'point_2: Two.', 'cta: End.']],
  [
    '1. Open. More.\n-\n- Body. Still body.\r\n* End.',
    ['hook: Open.', 'point_1: More.', 'point_2: Body. Still body.', 'cta: End.'],
  ],
  ['1.Open.\n12.5 litres.', ['hook: Open.', 'cta: 12.5 litres.']],
])('%j falls into beats', (text, beats) => {
  expect(splitScriptIntoBeats(text).beats.map((beat) => `${beat.id}: ${beat.text}`)).toEqual(beats)
})

test('only what is said counts as a word', () => {
  expect(spokenWords(" l'été — 2024 🎉 ok.")).toEqual(["l'été", '2024', 'ok.'])
})

test('the prompter keeps the marks that French sets apart', () => {
  const beat = { id: 'a', kind: 'hook', text: ' « Oui » ? Il dit : « non » !' } as const
  // The bare ellipsis in the second beat holds nothing to say, so it adds no word.
  const words = scriptWords({ formatId: '', beats: [beat, { ...beat, text: '…' }] })
  const texts = words.map(({ text }) => text.replaceAll('\u00A0', ' '))
  expect(texts).toEqual(['« Oui » ?', 'Il', 'dit :', '« non » !'])
})

test('words are timed by the pace and the pauses after beats', () => {
  const script: ProposalScript = {
    formatId: 'step_by_step',
    beats: [
      { id: 'a', kind: 'hook', text: 'Hello there.' },
      { id: 'b', kind: 'point', text: 'One two three', direction: 'pause' },
      { id: 'c', kind: 'point', text: '—', direction: 'lean_in' },
      { id: 'd', kind: 'cta', text: 'Bye' },
    ],
  }
  // The second beat starts at 500 + 500 + 250 = 1250 ms. Its last word, at 2250, is followed by
  // 500 + 250 + 700 ms, hence 3700. The beat with only a dash has no word to carry a pause and
  // adds no time.
  const starts = startTimesOf(scriptWords(script), 120)
  expect(starts).toEqual([0, 500, 1250, 1750, 2250, 3700])
  expect([-1, 499, 500, 3699, 9000].map((ms) => wordIndexAt(starts, ms))).toEqual([0, 0, 1, 4, 5])
  expect(beatStartTimesMs(script, 120)).toEqual([0, 1250, 0, 3700])
  expect(scriptStats(script, 120)).toEqual({
    hookWords: 2,
    isHookShort: true,
    durationMs: 4200,
    pointCount: 2,
  })
  expect(scriptDurationMs({ ...script, beats: [] }, 120)).toBe(0)
})

test('a measured pace is judged, and nudged towards the recommended one', () => {
  expect([159, 179, 180, 214, 215].map(paceVerdict).join()).toBe('slow,almost,great,great,fast')
  // 180 and 200 are just close enough to stay, 179 and 201 move by 15, and 100 and 300 end at the
  // limits of the range.
  expect([undefined, 180, 200, 179, 201, 100, 300].map(suggestedWpm)).toEqual([
    190, 180, 200, 194, 186, 130, 250,
  ])
})
