import { expect, test } from 'vitest'

import type { HeardVideo } from '../media/heard-video.ts'
import type { StoredMedia } from '../media/media-record.ts'
import { createKnownMeanings } from './known-meanings.ts'

const VIDEO: HeardVideo = {
  source: { mediaId: 'talk' } as StoredMedia,
  hearing: { kind: 'heard', words: [] },
}

const knownMeanings = () =>
  createKnownMeanings({
    passagesAbout: async () => [[]],
    nearnessOf: async (phrases) => phrases.map(() => [1]),
    kindsOf: async () => [],
    readAhead: async () => undefined,
  })

test('two who ask for the same at once both learn that there is an answer', async () => {
  const known = knownMeanings()
  known.nearnessIn('the goat', VIDEO)
  known.passagesOf('the goat', [VIDEO])
  expect(await Promise.all([known.complete(), known.complete()])).toEqual([true, true])
  expect(known.nearnessIn('the goat', VIDEO)).toEqual([1])
  expect(known.passagesOf('the goat', [VIDEO])).toEqual([])
  expect(await known.complete()).toBe(false)
})

test('however much was written in a conversation, all of it is known in the end', async () => {
  const known = knownMeanings()
  const phrases = Array.from({ length: 5_000 }, (_, at) => `phrase ${at}`)
  const askForAll = () => phrases.map((phrase) => known.nearnessIn(phrase, VIDEO))
  askForAll()
  await known.complete()
  expect(askForAll()).not.toContain(undefined)
})
