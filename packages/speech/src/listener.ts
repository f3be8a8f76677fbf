import { availableParallelism } from 'node:os'

import { createEar, type Ear } from './ear.ts'
import type { HeardStretch } from './hearing-thread.ts'
import { withSentenceEnds } from './sentence-ends.ts'
import { SAMPLE_RATE } from './sound.ts'
import type { SpokenWord } from './spoken-word.ts'
import { type Stretch, stretchesOf } from './stretches.ts'
import { askedWordsIn, type Printed } from './voices/speakers.ts'

export type Speech = {
  words: SpokenWord[]
  /** Most of what is said can't be understood, like any language but English. */
  isForeign: boolean
}

/** What the stretches of one sound say, by where they start. */
export type HearingNotes = {
  get: (startMs: number) => HeardStretch | undefined
  set: (startMs: number, heard: HeardStretch) => unknown
}

export type ListenOptions = {
  signal?: AbortSignal
  /** Of an earlier time that was cut off: what they hold is not heard again, and the rest is added. */
  notes?: HearingNotes
  /** Told about how much of the sound is known, and how much of that was heard just now. */
  onHeard?: (knownMs: number, heardMs: number) => void
}

export type Listener = {
  /** Hears the words in one channel of sound, however long, while it arrives. */
  listen: (sound: AsyncIterable<Float32Array>, options?: ListenOptions) => Promise<Speech>
}

/** Each takes 300 MB while it listens, and hears far faster than anybody talks. */
const MOST_THREADS = 3
/** The next take of a recording often follows at once, and a thread takes seconds to start. */
const REST_AFTER_MS = 10_000
/** The other processors are left to whoever waits for the words. */
const usualThreads = Math.max(1, Math.min(MOST_THREADS, Math.floor(availableParallelism() / 2)))

/** The words as they are written, each with whether the one who asks says it. */
function withAsker(printed: Printed[]): SpokenWord[] {
  const words = withSentenceEnds(printed.map(({ word }) => word))
  const asked = askedWordsIn(words.map((word, at) => ({ word, print: printed[at]!.print })))
  return words.map((word) => (asked.has(word) ? { ...word, isOfAsker: true } : word))
}

/** Listens with so many threads, which all sounds share. */
export function createListener(threads = usualThreads): Listener {
  const free = Array.from({ length: threads }, createEar)
  const waiting: ((ear: Ear) => void)[] = []
  let sounds = 0
  let resting: NodeJS.Timeout | undefined

  const restSoon = (): void => {
    resting = setTimeout(() => free.forEach((ear) => ear.rest()), REST_AFTER_MS).unref()
  }

  const hear = async ({ samples }: Stretch, signal?: AbortSignal) => {
    const ear = free.pop() ?? (await new Promise<Ear>((resolve) => waiting.push(resolve)))
    try {
      return await ear.hear(samples, signal)
    } finally {
      const next = waiting.shift()
      if (next) next(ear)
      else free.push(ear)
    }
  }

  return {
    listen: async (sound, { signal, notes, onHeard } = {}) => {
      const stretches = stretchesOf(sound)
      const words: Printed[] = []
      let begunMs = 0
      let heardMs = 0
      let notedMs = 0
      let understoodMs = 0
      let foreignMs = 0
      const listenOn = async (): Promise<void> => {
        for await (const stretch of stretches) {
          const { startMs, samples } = stretch
          const lengthMs = (samples.length / SAMPLE_RATE) * 1_000
          begunMs += lengthMs
          const noted = notes?.get(startMs)
          const heard = noted ?? (await hear(stretch, signal))
          notes?.set(startMs, heard)
          for (const { word, print } of heard.words) {
            const [start, end] = [word.start, word.end].map((ms) => Math.round(startMs + ms))
            words.push({ word: { ...word, start: start!, end: end! }, print })
          }
          understoodMs += heard.understoodMs
          foreignMs += heard.foreignMs
          heardMs += lengthMs
          // The other threads are somewhere in theirs.
          const knownMs = (heardMs + begunMs) / 2
          if (noted) notedMs += lengthMs
          else onHeard?.(knownMs, knownMs - notedMs)
        }
      }
      clearTimeout(resting)
      sounds++
      // One that fails ends the stretches for the others too.
      const outcomes = await Promise.allSettled(Array.from({ length: threads }, listenOn))
      sounds--
      if (sounds === 0) restSoon()
      const failed = outcomes.find((outcome) => outcome.status === 'rejected')
      if (failed) throw failed.reason
      // A sound that was given up may just have ended early.
      signal?.throwIfAborted()
      words.sort((a, b) => a.word.start - b.word.start)
      return { words: withAsker(words), isForeign: foreignMs > understoodMs }
    },
  }
}
