/*
 * Checks how duration labels are rounded and how one video is corrected against another. The
 * videos are plain objects whose play and pause only flip a flag, so a case sets up one moment,
 * calls keepInStep and reads the changed fields back.
 */
import { describe, expect, it } from 'vitest'

import { formatDurationLabel } from './format-duration-label.ts'
import { keepInStep, type SteppedVideo } from './videos-in-step.ts'

// 59.6 stays in seconds because the limit of 60 is tested before rounding. 3599 s rounds to 60
// minutes first and is split into hours after that.
it.each([
  [59.4, '59 s'],
  [59.6, '60 s'],
  [90, '2 min'],
  [150, '3 min'],
  [3599, '1 h 0 min'],
  [121 * 60, '2 h 1 min'],
])('%s seconds read %s', (seconds, label) => {
  expect(formatDurationLabel(seconds)).toBe(label)
})

function videoAt(currentTime: number, facts: Partial<SteppedVideo> = {}): SteppedVideo {
  return {
    paused: false,
    seeking: false,
    readyState: 4,
    duration: 60,
    playbackRate: 1,
    currentTime,
    async play() {
      Object.assign(this, { paused: false })
    },
    pause() {
      Object.assign(this, { paused: true })
    },
    ...facts,
  }
}

describe('the after video, two seconds ahead', () => {
  it.each([
    { drift: 0.05, rate: 1, time: 12.05 },
    { drift: 0.5, rate: 0.94, time: 12.5 },
    { drift: -0.5, rate: 1.06, time: 11.5 },
    { drift: 1.5, rate: 1, time: 12 },
  ])('is corrected for a drift of $drift s', ({ drift, rate, time }) => {
    // The rate starts at 1.06 so that a case expecting 1 proves it was put back. The target is 10
    // + 2 = 12: a drift of 0.05 is tolerated, 0.5 changes only the rate, and 1.5 makes the video
    // jump.
    const after = videoAt(12 + drift, { playbackRate: 1.06 })
    keepInStep(videoAt(10), after, 2)
    expect([after.playbackRate, after.currentTime]).toEqual([rate, time])
  })

  it('starts over together with the other when it ends first', () => {
    // The after video still has 0.1 s left, but its target of 58 + 2 reaches the duration of 60,
    // and that starts both over.
    const [before, after] = [videoAt(58), videoAt(59.9)]
    keepInStep(before, after, 2)
    expect([before.currentTime, after.currentTime]).toEqual([0, 2])
  })

  it('pauses and plays with the other', () => {
    const [before, after] = [videoAt(10, { paused: true }), videoAt(12)]
    keepInStep(before, after, 2)
    expect(after.paused).toBe(true)
    Object.assign(before, { paused: false })
    keepInStep(before, after, 2)
    expect(after.paused).toBe(false)
  })
})
