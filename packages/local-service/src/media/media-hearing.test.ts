import { appendFile, readdir } from 'node:fs/promises'
import { join } from 'node:path'

import { temporaryFolder } from '@kavrix/desktop-media/testing'
import type { ListenOptions, Speech } from '@kavrix/speech'
import { expect, test } from 'vitest'

import type { Storage } from '../storage/storage.ts'
import { createMediaHearing } from './media-hearing.ts'
import type { StoredMedia } from './media-record.ts'
import type { MediaTools } from './media-tools.ts'

const FILM = { mediaId: 'film', source: 'film', hasAudio: true, durationMs: 60_000 } as StoredMedia
const WORDS = [{ text: 'Hello', start: 0, end: 400 }]

/** A listener who hears only what the test tells it to. */
async function openHearing(notesFolder?: string) {
  const listening: { options: ListenOptions; finish: (speech: Speech) => void }[] = []
  let time = 0
  const hear = createMediaHearing(
    {
      notesFolder: notesFolder ?? (await temporaryFolder()),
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
  const { hear, listening, pass } = await openHearing()
  const [impatient, patient] = [new AbortController(), new AbortController()]
  const remaining: number[] = []
  const givenUp = hear(FILM, { signal: impatient.signal })
  const heard = hear(FILM, { signal: patient.signal, onProgress: (ms) => remaining.push(ms) })
  await expect.poll(() => listening.length).toBe(1)
  const [{ options, finish }] = listening as [(typeof listening)[number]]

  pass(2_000)
  options.onHeard!(20_000, 20_000)
  impatient.abort()
  await expect(givenUp).rejects.toThrow('aborted')
  expect(options.signal!.aborted).toBe(false)

  finish({ words: WORDS, isForeign: false })
  expect(await heard).toEqual({ kind: 'heard', words: WORDS })
  expect(remaining).toEqual([4_000])
  expect(listening).toHaveLength(1)
})

test('hearing stops when nobody waits for it any more, and starts over for the next who asks', async () => {
  const { hear, listening } = await openHearing()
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

test('what was heard until the service ended is not heard again', async () => {
  const folder = await temporaryFolder()
  const notesOf = async () => {
    const { hear, listening } = await openHearing(folder)
    const heard = hear(FILM, {})
    await expect.poll(() => listening.length).toBe(1)
    return { heard, ...listening[0]!, notes: listening[0]!.options.notes! }
  }
  const stretch = { words: [], understoodMs: 5_000, foreignMs: 0 }
  const first = await notesOf()
  first.notes.set(0, stretch)
  first.notes.set(48_000, stretch)
  // The crash came while it wrote.
  await appendFile(join(folder, FILM.mediaId), '\n[96000,{"wor')

  const second = await notesOf()
  expect([0, 48_000, 96_000].map((at) => second.notes.get(at))).toEqual([
    stretch,
    stretch,
    undefined,
  ])
  second.notes.set(96_000, stretch)
  expect((await notesOf()).notes.get(96_000)).toEqual(stretch)
  second.finish({ words: WORDS, isForeign: false })
  await second.heard
  expect(await readdir(folder)).toEqual([])
})
