/*
 * Runs the embed driver against a fake embed and fake timers, so each wait takes no real time. The
 * driver reports its status through a callback, which the tests read from one shared object. They
 * cover the muted warm-up after the ready event, how seeks and the end of the video are reported,
 * and the times of a part of the video.
 */
import { expect, onTestFinished, test, vi } from 'vitest'

import { createEmbedDriver, type EmbedStatus } from './embed-driver.ts'
import type { Embed, EmbedEvent } from './embed-library.ts'

/**
 * The fake answers play and pause with their events at once, but its clock moves only when a test
 * sets fake.time.
 */
function drive() {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const listeners = new Map<EmbedEvent, () => void>()
  const fake = { time: 0, isMuted: false, emit: (event: EmbedEvent) => listeners.get(event)!() }
  const embed: Embed = {
    addEventListener: (event, listener) => listeners.set(event, listener),
    seek: () => {},
    setMuted: (isMuted) => (fake.isMuted = isMuted),
    play: () => fake.emit('play'),
    pause: () => fake.emit('pause'),
    getDuration: () => 130,
    getCurrentTime: () => fake.time,
  }
  const status: EmbedStatus = { isReady: false, isPlaying: false, vodDuration: null }
  // The driver gets its own copy of the status, so the test's object changes only through the
  // callback.
  const driver = createEmbedDriver(embed, { ...status }, (next) => Object.assign(status, next))
  fake.emit('video.ready')
  return { fake, status, driver }
}

test.each([
  ['plays', (fake: { emit: (event: EmbedEvent) => void }) => fake.emit('playing')],
  ['never starts', () => vi.advanceTimersByTime(2500)],
])('a warm-up that %s is silent and ends ready', (_how, end) => {
  // The driver is ready while still muted, and the play event of the warm-up isn't reported as
  // playing.
  const { fake, status } = drive()
  expect([fake.isMuted, status.isReady, status.isPlaying]).toEqual([true, false, false])
  end(fake)
  vi.advanceTimersByTime(200)
  expect([fake.isMuted, status]).toEqual([
    false,
    { isReady: true, isPlaying: false, vodDuration: 130 },
  ])
})

test('a seek hides the old time until it lands, and playback ends with the video', () => {
  const { fake, status, driver } = drive()
  fake.emit('playing')
  // The fake ignores seeks and stays at 0. The driver still answers with the target after 2800 ms,
  // and by 3000 ms it goes back to the embed's own time.
  driver.seek(100)
  vi.advanceTimersByTime(2800)
  expect(driver.getCurrentTime()).toBe(100)
  vi.advanceTimersByTime(200)
  expect(driver.getCurrentTime()).toBe(0)

  driver.play()
  expect(status.isPlaying).toBe(true)
  // The video is 130 long, so 131 is reported as 130 and ends playback; playing again then starts
  // from 0.
  fake.time = 131
  vi.advanceTimersByTime(200)
  expect([driver.getCurrentTime(), status.isPlaying]).toEqual([130, false])
  driver.play()
  expect(driver.getCurrentTime()).toBe(0)
})

test('a part of the video has times of its own, and begins anew when it moves', () => {
  const { fake, driver } = drive()
  // Times count from the part's start: 110 in the video is 10 in the part.
  driver.setSpan({ trimStart: 100, duration: 60 })
  fake.emit('playing')
  fake.time = 110
  vi.advanceTimersByTime(3000)
  expect(driver.getCurrentTime()).toBe(10)
  // 50 in the part would be 150 in the video, which ends at 130, leaving 130 - 100 = 30.
  driver.seek(50)
  // The video is over before the part's length.
  expect(driver.getCurrentTime()).toBe(30)
  driver.setSpan({ trimStart: 20, duration: 60 })
  expect(driver.getCurrentTime()).toBe(0)
})
