import type { ListenOptions, Speech } from '@kavrix/speech'
import { expect, test } from 'vitest'

import type { Storage } from '../storage/storage.ts'
import { createMediaHearing } from './media-hearing.ts'
import type { StoredMedia } from './media-record.ts'
import type { MediaTools } from './media-tools.ts'

const FILM = { mediaId: 'film', source: 'film', hasAudio: true, durationMs: 60_000 } as StoredMedia
const WORDS = [{ text: 'Hello', start: 0, end: 400 }]

/** A listener who hears only what the test tells it to. */
function openHearing() {
  const listening: { options: ListenOptions; finish: (speech: Speech) => void }[] = []
  let time = 0
  const hear = createMediaHearing(
    {
      storage: { readyFile: async () => 'film.mp4' } as unknown as Storage,
      tools: { readSound: () => [] } as unknown as MediaTools,
      listener: {
        listen: (_, options = {}) =>
          new Promise((resolve, reject) => {
            listening.push({ options, finish: resolve })
            options.signal?.addEventListener('abort', () => reject(new Error('given up')))
          }),
      },
      stopped: new AbortController().signal,
    },
    () => time,
  )
  return { hear, listening, pass: (ms: number) => (time += ms) }
}

test('a film is heard once for all who ask, and one who gives up does not stop it for the others', async () => {
  const { hear, listening, pass } = openHearing()
  const [impatient, patient] = [new AbortController(), new AbortController()]
  const remaining: number[] = []
  const givenUp = hear(FILM, { signal: impatient.signal })
  const heard = hear(FILM, { signal: patient.signal, onProgress: (ms) => remaining.push(ms) })
  await expect.poll(() => listening.length).toBe(1)
  const [{ options, finish }] = listening as [(typeof listening)[number]]

  pass(2_000)
  options.onHeard!(20_000)
  impatient.abort()
  await expect(givenUp).rejects.toThrow('aborted')
  expect(options.signal!.aborted).toBe(false)

  finish({ words: WORDS, isForeign: false })
  expect(await heard).toEqual({ kind: 'heard', words: WORDS })
  expect(remaining).toEqual([4_000])
  expect(listening).toHaveLength(1)
})

test('hearing stops when nobody waits for it any more, and starts over for the next who asks', async () => {
  const { hear, listening } = openHearing()
  const controller = new AbortController()
  const givenUp = hear(FILM, { signal: controller.signal })
  await expect.poll(() => listening.length).toBe(1)
  controller.abort()
  await expect(givenUp).rejects.toThrow('aborted')
  expect(listening[0]!.options.signal!.aborted).toBe(true)

  const heard = hear(FILM, {})
  await expect.poll(() => listening.length).toBe(2)
  listening[1]!.finish({ words: [], isForeign: false })
  expect(await heard).toEqual({ kind: 'silent' })
})
