/*
 * Checks the pure rules behind the trim editor with plain numbers, rendering nothing: how a range
 * and its zoom window are limited, how times are written and read, which ruler ticks and waveform
 * bars are produced, and which links name a Twitch target. The expected values spell out the
 * limits at both ends of each rule.
 */
import { expect, test } from 'vitest'

import { formatTrimDuration, formatTrimTimecode, parseTrimTimecode } from './model/time-texts.ts'
import {
  edgePanOf,
  hasTrimChanged,
  limitedEndOf,
  limitedStartOf,
  openingZoomOf,
  trimLimitsOf,
} from './model/trim-geometry.ts'
import { twitchTargetOf } from './twitch/twitch-links.ts'
import { reducedPeaksOf } from './waveform/peaks.ts'
import { rulerTicksOf } from './waveform/ruler-ticks.ts'
import { waveformBarsOf } from './waveform/waveform-bars.ts'

// Each row gives a clip, its window and its offset. The first window is 1.6 times the trim,
// centred on it: 15 - 8 = 7. The second would begin at -9 and is held at 0. The third is widened
// to 10 and held at 60 - 10 = 50. The last can't exceed its media.
test.each([
  [{ trimStart: 10, duration: 10, mediaDuration: 60 }, 16, 7],
  [{ trimStart: 0, duration: 30, mediaDuration: 3600 }, 48, 0],
  [{ trimStart: 58, duration: 2, mediaDuration: 60 }, 10, 50],
  [{ trimStart: 0, duration: 0.4, mediaDuration: 0.4 }, 0.4, 0],
])('the bar opens around %o', (clip, zoomWindowDuration, zoomOffset) => {
  expect(openingZoomOf(trimLimitsOf(clip))).toEqual({ zoomWindowDuration, zoomOffset })
})

test('a trim stays inside the media, above half a second and below its maximum', () => {
  const limits = trimLimitsOf({ trimStart: 300, duration: 20, mediaDuration: 1000 }, 180)
  const range = limits.initial
  // The range is 300 to 320. The start can go back to 320 - 180 = 140 and forward to 320 - 0.5 =
  // 319.5.
  expect([0, 310, 999].map((time) => limitedStartOf(limits, range, time))).toEqual([
    140, 310, 319.5,
  ])
  // The end is bounded the same way from 300: 300.5 at the least and 480 at the most.
  expect([0, 400, 999].map((time) => limitedEndOf(limits, range, time))).toEqual([300.5, 400, 480])
  // Media shorter than half a second can't meet the minimum, so the trim keeps its whole length.
  const tiny = trimLimitsOf({ duration: 0.4, mediaDuration: 0.4 })
  expect(limitedEndOf(tiny, tiny.initial, 0)).toBe(0.4)

  const zoom = { zoomWindowDuration: 100, zoomOffset: 1 }
  // Left of the bar the offset stops at 0, inside it stays at 1, and right of it the window moves
  // on by 2 seconds.
  expect([-1, 0.5, 2].map((at) => edgePanOf(limits, zoom, at).zoomOffset)).toEqual([0, 1, 3])
  const movedBy = (seconds: number) =>
    hasTrimChanged(limits, { ...zoom, ...range, trimEnd: 320 + seconds }, 1000)
  // A window of 100 seconds on 1000 pixels makes a pixel 0.1 seconds: moving the end by one pixel
  // doesn't count as a change, moving it by two does.
  expect([0.1, 0.2].map(movedBy)).toEqual([false, true])
})

test('times are written and read', () => {
  // 64.6 seconds round up to 65.
  expect(formatTrimTimecode(64.6)).toBe('00:01:05')
  // From an hour on the seconds are dropped, and a zero part isn't written: 3659 is 1h 0m 59s and
  // reads '1h'.
  expect([3725, 3659, 125, 120, 7].map(formatTrimDuration)).toEqual([
    '1h2m',
    '1h',
    '2m5s',
    '2m',
    '7s',
  ])
  const texts = ['1:30.5', '1:0:2', '', '1:x', '1:2:3:4', 'Infinity']
  expect(texts.map(parseTrimTimecode)).toEqual([90.5, 3602, 0, null, null, null])
})

test('the ruler and the bars cost the same however long the media is', () => {
  // The view covers 12.5 to 32.5, so the ticks start at the first multiple of five inside it.
  expect(rulerTicksOf(12.5, 20).map(({ time }) => time)).toEqual([15, 20, 25, 30])
  expect(rulerTicksOf(0, 20).map(({ time }) => time)).toEqual([0, 5, 10, 15])
  // Six peaks become three by keeping the larger of each pair.
  expect([...reducedPeaksOf([0, 1, 0.5, 0, 0, 0.25], 3)]).toEqual([1, 0.5, 0.25])

  // The second half is loud and the view shows 0.2 percent of the media around the middle, so the
  // sound begins near pixel 500 of 1000. The trim starts at 50 percent, at the same pixel. A
  // precision of -1 accepts a difference below 5.
  const peaks = new Float32Array(144_000).fill(1, 72_000)
  const view = { visibleStart: 0.499, visibleEnd: 0.501, trimStartPct: 50, trimEndPct: 100 }
  const bars = waveformBarsOf(peaks, view, 1000)
  expect(bars.length).toBeLessThan(256)
  expect(bars.find(({ value }) => value === 1)?.left).toBeCloseTo(500, -1)
  expect(bars.find(({ isSelected }) => isSelected)?.left).toBeCloseTo(500, -1)
})

test.each([
  ['https://www.twitch.tv/videos/123456?t=1', { video: '123456' }],
  ['https://twitch.tv/some_channel/', { channel: 'some_channel' }],
  ['https://twitch.tv/some_channel/clips', null],
  ['https://nottwitch.tv/videos/1', null],
  ['no address', null],
])('the Twitch target of %s', (link, target) => expect(twitchTargetOf(link)).toEqual(target))
