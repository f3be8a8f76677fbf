import { once } from 'node:events'
import { Worker } from 'node:worker_threads'

import type { HeardStretch } from './hearing-thread.ts'
import type { SpokenWord } from './spoken-word.ts'
import { stretchesOf } from './stretches.ts'

export type Speech = {
  words: SpokenWord[]
  /** Mean over the tokens, as a natural logarithm: how sure the listener is of what it heard. */
  logProbability: number
}

export type ListenOptions = {
  signal?: AbortSignal
  /** Told the time up to which the sound has been heard. */
  onHeard?: (untilMs: number) => void
}

/** Hears the words in one channel of sound, 16,000 samples a second, in a thread of its own. */
export async function listen(
  sound: AsyncIterable<Float32Array>,
  { signal, onHeard }: ListenOptions = {},
): Promise<Speech> {
  const thread = new Worker(new URL('./hearing-thread.ts', import.meta.url), { execArgv: [] })
  try {
    const words: SpokenWord[] = []
    const logProbabilities: number[] = []
    for await (const { startMs, samples } of stretchesOf(sound)) {
      thread.postMessage(samples, [samples.buffer as ArrayBuffer])
      const [heard] = (await once(thread, 'message', { signal })) as [HeardStretch]
      for (const { text, start, end } of heard.words) {
        words.push({
          text,
          start: Math.round(startMs + start),
          end: Math.round(startMs + end),
        })
      }
      logProbabilities.push(...heard.logProbabilities)
      onHeard?.(startMs)
    }
    const sum = logProbabilities.reduce((total, each) => total + each, 0)
    return { words, logProbability: sum / Math.max(1, logProbabilities.length) }
  } finally {
    await thread.terminate()
  }
}
