import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { availableParallelism } from 'node:os'

import { createThreads } from '@kavrix/processes'

import type { Learnt } from './weights.ts'

/** More texts are shared by several threads: getting ready takes each as long as 80 of them. */
const MOST_FOR_ONE = 200
const MOST_THREADS = Math.max(1, Math.min(4, Math.floor(availableParallelism() / 2)))

/** It takes 50 MB, and whoever asks something soon asks again. */
const IDLE_MS = 600_000

/** What a film of two hours says, and what is asked for there */
const MOST_KEPT = 4_000

/** Where the direction of a text is, or will be once all that is read with it is known */
type Place = { all: Promise<Float32Array[]>; at: number }

/** Tells what texts mean, as directions. */
export type Reader = {
  /** Only what was read with the same weights can be compared. */
  version: string
  read: (texts: string[], signal?: AbortSignal) => Promise<Float32Array[]>
}

export function createReader(learnt: Learnt, thread: URL): Reader {
  const weights = readFileSync(new URL(`../model/${learnt}.json`, import.meta.url))
  const ask = createThreads(thread, IDLE_MS)
  const known = new Map<string, Place>()

  async function readAll(texts: string[], signal?: AbortSignal): Promise<Float32Array[]> {
    const threads = Math.min(MOST_THREADS, Math.ceil(texts.length / MOST_FOR_ONE))
    const share = Math.ceil(texts.length / threads)
    const parts = Array.from({ length: threads }, (_, at) =>
      texts.slice(at * share, (at + 1) * share),
    )
    return (await Promise.all(parts.map((some) => ask<Float32Array[]>(some, signal)))).flat()
  }

  return {
    version: createHash('sha1').update(weights).digest('hex').slice(0, 8),
    read: async (texts, signal) => {
      signal?.throwIfAborted()
      const places = new Map(texts.map((text) => [text, known.get(text)]))
      const unread = [...places].flatMap(([text, place]) => (place ? [] : text))
      if (known.size + unread.length > MOST_KEPT) known.clear()
      const all = unread.length > 0 ? readAll(unread, signal) : Promise.resolve([])
      for (const [at, text] of unread.entries()) {
        places.set(text, { all, at })
        known.set(text, { all, at })
      }
      // Whoever asks next has it read again.
      all.catch(() => unread.forEach((text) => known.delete(text)))
      return Promise.all(
        texts.map(async (text) => {
          const place = places.get(text)!
          return (await place.all)[place.at]!
        }),
      )
    },
  }
}
