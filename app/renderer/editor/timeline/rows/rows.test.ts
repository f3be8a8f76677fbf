/*
 * Checks row order, drop targets and insertion times on one shared project, then the placing and
 * mixing of recorded takes. Expected rows are written as short strings, so a table of drops can be
 * compared at once. The row indices in the tests refer to `rows`.
 */
import type { TimelineItem } from '@kavrix/editor-document'
import { audio, project, rowEffect, seconds, text, video } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'

import { mixToMono, takeRowPlacement } from '../takes/index.ts'
import { contentEndSeconds, rowSlotKey, timelineRows, timelineRowSlots } from './row-order.ts'
import { dropRowPlacement, insertionTimeInRow, type RowHit } from './row-placement.ts'

/**
 * Gives the rows texts 0, main 1 and music 2. The parked clip of 60 s would show up in the content
 * end if it were counted.
 */
const busy = project({
  main: [video('a', 0, 2), video('b', 2, 2)],
  texts: [text('title', 1, 2)],
  music: [audio('song', 0, 6)],
  'brolls-parked': [video('parked', 0, 60)],
})
const rows = timelineRows(busy)

test('sound is listed last, parked clips never, and lanes stand above their row', () => {
  expect(timelineRowSlots(rows, new Set(['main']), 'main').map(rowSlotKey)).toEqual([
    'layer:texts',
    'voice-over',
    'captions:main',
    'layer:main',
    'layer:music',
  ])
  expect(contentEndSeconds(busy)).toBe(6)
})

test.each<[TimelineItem, RowHit['kind'], number, string]>([
  [video('v', 0, 1), 'row', 0, 'texts'],
  [video('v', 0, 1), 'row', 2, 'above main'],
  [video('v', 0, 1), 'divider', 3, 'above main'],
  [video('v', 0, 1), 'divider', 0, 'above texts'],
  [audio('s', 0, 1), 'row', 0, 'above music'],
  [audio('s', 0, 1), 'divider', 3, 'below music'],
  [rowEffect('e', 0, 1), 'row', 2, 'own'],
])('clip %# finds its row', (item, kind, index, expected) => {
  // The layer id 'own' is not in the project, so getting it back means the drop fell back to the
  // current layer.
  const placement = dropRowPlacement(busy, rows, item, 'own', { kind, index })
  expect(
    placement.kind === 'layer' ? placement.layerId : `${placement.side} ${placement.next}`,
  ).toBe(expected)
})

test('from a tenth into a clip on, a drop goes after it', () => {
  const at = (row: number, time: number) =>
    insertionTimeInRow(busy, rows[row]!.layer, 'a', seconds(time)) / seconds(1)
  // Without 'a', 'b' fills 0 to 2 s of the main row, so its tenth lies at 0.2 s. The title runs
  // from 1 to 3 s: 1.1 is kept, 1.5 goes to its end.
  expect([at(1, 0.15), at(1, 0.2), at(1, 9), at(0, 1.1), at(0, 1.5), at(0, 9)]).toEqual([
    0, 2, 2, 1.1, 3, 9,
  ])
})

test('a camera take goes over the pictures and a voice below the sound', () => {
  const rowOf = (take: TimelineItem) =>
    timelineRows(takeRowPlacement(busy, undefined, take).project).findIndex(
      ({ layer }) => layer.clips[0]?.id === take.id,
    )
  expect([rowOf(video('camera', 0, 1)), rowOf(audio('voice', 0, 1))]).toEqual([0, 3])
})

test('a take is mixed down between its lead and its limit', () => {
  const channels = [Float32Array.of(9, 1, 0, 9), Float32Array.of(9, 0, -1, 9)]
  const take = {
    length: 4,
    sampleRate: 2,
    numberOfChannels: 2,
    getChannelData: (index: number) => channels[index]!,
  }
  // At 2 samples a second the lead skips one sample and the limit keeps two: (1 + 0) / 2 and (0 -
  // 1) / 2. A 9 taken in from either end would show.
  expect([...mixToMono(take, { skipSeconds: 0.5, maxSeconds: 1 })]).toEqual([0.5, -0.5])
})
