/*
 * Checks the path from raw takes through merging to the report and the edit plan, with hand-made
 * takes of ten seconds each. Several numbers sit right at a limit, such as gaps of 699 and 700 ms
 * or 29 and 30 heard words.
 */
import { expect, test } from 'vitest'

import type { ScriptBeat } from '../script/index.ts'
import {
  buildEditPlan,
  buildTakeReport,
  mergeTakeRaws,
  type TakeRaw,
  toReportInput,
} from './index.ts'

function partOf(voicedAt: number[], fields: Partial<TakeRaw> = {}): TakeRaw {
  return {
    durationMs: 10_000,
    leadInMs: 1000,
    startWord: 0,
    endWord: 15,
    levels: [
      ...Array.from({ length: 10 }, () => ({ atMs: 0, rmsDb: -60, peakDb: -50 })),
      ...voicedAt.map((atMs) => ({ atMs, rmsDb: -20, peakDb: -10 })),
    ],
    heardWordTimesMs: [],
    framing: [],
    movement: [],
    light: [],
    beatStartsMs: [],
    ...fields,
  }
}

const reportOf = (...parts: TakeRaw[]) => buildTakeReport(toReportInput(mergeTakeRaws(parts, [])))

test('the report reads the parts as one recording', () => {
  // On the joined time line the voice is at 1500, 2199, 10800 and 11500 ms. The gaps are 699, 8601
  // and 700 ms, so two count as pauses and add up to 9.3 s. Thirty script words over the 10 s of
  // voice give 180 words per minute.
  const first = partOf([1500, 2199], { framing: ['good', 'too_low'] })
  expect(reportOf(first, partOf([800, 1500], { framing: ['good', 'good'] }))).toEqual({
    durationMs: 20_000,
    isDurationGood: true,
    wpm: 180,
    wpmSource: 'script',
    paceLevel: 'great',
    hookStartMs: 500,
    isHookOnTime: true,
    pauseCount: 2,
    pauseSeconds: 9.3,
    framingShare: 0.75,
    stillShare: 0,
    lightShare: 0,
  })
})

test.each([
  [29, undefined],
  [30, 'heard'],
])('without a voice, %i heard words give the pace source %s', (length, source) => {
  const heardWordTimesMs = Array.from({ length }, (_, index) => index * 300)
  // No level counts as voice, so the script pace has no duration to divide by, and only enough
  // heard words can give a pace.
  const report = reportOf(partOf([], { heardWordTimesMs }))
  expect([report.wpmSource, report.hookStartMs]).toEqual([source, undefined])
})

test('the plan marks each beat where it was first reached, and the pauses between', () => {
  const beats: ScriptBeat[] = [
    { id: 'a', kind: 'hook', text: '', emphasis: 'now' },
    { id: 'b', kind: 'point', text: '', emphasis: 'one', showThing: 'a cup' },
    { id: 'c', kind: 'point', text: '' },
    { id: 'd', kind: 'payoff', text: '', emphasis: 'win' },
    { id: 'e', kind: 'cta', text: '' },
  ]
  const parts = [
    partOf([], { beatStartsMs: [1000, 4000] }),
    partOf([], { beatStartsMs: [undefined, 1000, 3000] }),
  ]
  // Beat b is in both parts and keeps its first time, 4000; c starts 3000 ms into the second part,
  // at 13000; d and e were not reached and take the expected times.
  const { beatStartsMs } = mergeTakeRaws(parts, [1, 2, 3, 18_000, 19_000])
  const plan = buildEditPlan({ formatId: '', beats }, beatStartsMs, [
    { startMs: 5000, endMs: 6000 },
  ])
  expect(plan.map(({ kind, atMs }) => `${atMs} ${kind}`)).toEqual([
    '1000 hook_zoom',
    '4000 list_card',
    '4000 punch_in',
    '4000 broll',
    '5000 cut_pause',
    '13000 list_card',
    '18000 payoff_highlight',
    '19000 end_card',
  ])
  expect(plan[5]).toMatchObject({ beatId: 'c', index: 2, total: 2 })
})
