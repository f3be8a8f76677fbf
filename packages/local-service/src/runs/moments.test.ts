import { expect, test } from 'vitest'

import type { StoredMedia } from '../media/media-record.ts'
import { timedWordsOf } from '../media/speech.ts'
import type { Hearing } from '../media/transcripts.ts'
import type { Brief } from './brief.ts'
import type { HeardVideo } from './heard-video.ts'
import { momentsFor } from './moments.ts'
import { remarksOn } from './remarks.ts'

const videoOf = (name: string, hearing: Hearing, durationMs = 60_000): HeardVideo => ({
  source: { name, fileName: `${name}.mp4`, durationMs } as StoredMedia,
  hearing,
})
const heard = (text: string): Hearing => ({ kind: 'heard', words: timedWordsOf(text, 500) })

const DOGS = videoOf(
  'dogs',
  heard('Can a dog learn to swim? Mine did in 3 days. He loves the lake.'),
)
const BREAD = videoOf(
  'bread',
  heard('I bake at night. The oven is old. My neighbours like the smell.'),
)
const CALLS = videoOf(
  'hike',
  { kind: 'heard', words: [...timedWordsOf('Hello!', 0), ...timedWordsOf('Bye!', 500_000)] },
  600_000,
)
const BEACH = videoOf('beach', { kind: 'silent' })
const PLAYA = videoOf('playa', { kind: 'unknown-language' })

const briefOf = (request: string, outputs: number) => ({ goal: 'CLIPS', request, outputs }) as Brief

test.each([
  ['2 clips', [DOGS, BREAD], ['Can a dog learn to swim?', 'My neighbours like the smell'], []],
  ['1 clip about baking', [DOGS, BREAD], ['I bake at night'], []],
  [
    '1 clip about cats',
    [DOGS],
    ['Can a dog learn to swim?'],
    ['Nobody talks about cats in here, so I took the strongest moments instead.'],
  ],
  [
    '2 clips',
    [BEACH],
    ['beach (1)', 'beach (2)'],
    ['Nobody speaks in here, so there are no captions.'],
  ],
  ['2 clips', [CALLS], ['hike (1)', 'hike (2)'], []],
  [
    '3 clips',
    [DOGS, BEACH, PLAYA],
    ['Can a dog learn to swim?', 'beach', 'playa'],
    [
      'There are no captions in what comes from “beach”: nobody speaks there.',
      'There are no captions in what comes from “playa”: I only understand English so far.',
    ],
  ],
])('what comes of "%s"', (request, videos, titles, remarks) => {
  const brief = briefOf(request, Number.parseInt(request))
  const moments = momentsFor(brief, videos)
  expect(moments.map(({ title }) => title)).toEqual(titles)
  expect(remarksOn(brief, videos, moments)).toEqual(remarks)
})

test('without its pauses a video keeps every word, and nobody waits for the next one', () => {
  const words = [
    ...timedWordsOf('I bake at night.', 2_000),
    ...timedWordsOf('The oven is old.', 8_000),
  ]
  const videos = [videoOf('bread', { kind: 'heard', words }, 20_000)]
  const brief = { ...briefOf('Remove the pauses', 1), goal: 'EDIT' } as Brief
  const [moment] = momentsFor(brief, videos)
  const parts = [moment!, ...moment!.sequels!]
  expect(parts).toHaveLength(2)
  for (const { start, end } of words) {
    expect(parts.some(({ startMs, endMs }) => startMs < start && endMs > end)).toBe(true)
  }
  const keptMs = parts.reduce((sum, { startMs, endMs }) => sum + endMs - startMs, 0)
  expect(keptMs).toBeLessThan(words.at(-1)!.end - words[0]!.start)
  expect(remarksOn(brief, videos, [moment!])[0]).toMatch(/^Taking out the pauses saved 1\d seconds/)
})

test('without its bad takes a recording holds each sentence once, and says how many went', () => {
  const words = [
    ...timedWordsOf('I bake at night because the', 2_000),
    ...timedWordsOf('I bake at night because the oven is free.', 8_000),
  ]
  const videos = [videoOf('take-1', { kind: 'heard', words }, 20_000)]
  const request = 'Edit my recording into a finished video and remove the bad takes.'
  const brief = { ...briefOf(request, 1), goal: 'EDIT' } as Brief
  const [moment] = momentsFor(brief, videos)
  expect(moment).toMatchObject({ startMs: 7_850, sequels: [] })
  expect(remarksOn(brief, videos, [moment!])[0]).toBe('I left out 1 repeated take.')
  const again = [videoOf('take-1', heard('I bake at night.'))]
  expect(remarksOn(brief, again, momentsFor(brief, again))[0]).toBe('I found no repeated takes.')
})

test('a summary takes sentences from all over the videos, in their order and within its time', () => {
  const talk = Array.from(
    { length: 30 },
    (_, index) => `This is thought number ${index + 1} of my talk.`,
  )
  const words = timedWordsOf(talk.join(' '), 0)
  const videos = [videoOf('talk', { kind: 'heard', words }, words.at(-1)!.end)]
  const moments = momentsFor(briefOf('A summary under 30 seconds', 1), videos)
  expect(moments).toHaveLength(1)
  const parts = [moments[0]!, ...moments[0]!.sequels!]
  expect(parts.length).toBeGreaterThan(1)
  expect(parts).toEqual(parts.toSorted((left, right) => left.startMs - right.startMs))
  const lengthMs = parts.reduce((sum, { startMs, endMs }) => sum + endMs - startMs, 0)
  expect(lengthMs).toBeLessThanOrEqual(30_000)
})
