import { parentPort } from 'node:worker_threads'

import { piecesOf } from './pieces.ts'
import { openRecogniser } from './recogniser.ts'
import { SAMPLE_RATE } from './sound.ts'
import type { SpokenWord } from './spoken-word.ts'
import { openVoiceActivity } from './voice-activity.ts'
import { wordsOf } from './words.ts'

/** What one stretch of sound says, its words timed from the start of the stretch. */
export type HeardStretch = { words: SpokenWord[]; logProbabilities: number[] }

const MS_PER_SAMPLE = 1_000 / SAMPLE_RATE
const opening = Promise.all([openVoiceActivity(), openRecogniser()])

async function hear(samples: Float32Array): Promise<HeardStretch> {
  const [voiceIn, recognise] = await opening
  const heard: HeardStretch = { words: [], logProbabilities: [] }
  for (const { from, to } of piecesOf(await voiceIn(samples), samples.length)) {
    const piece = samples.slice(from, to)
    const tokens = await recognise(piece)
    const startMs = from * MS_PER_SAMPLE
    for (const { text, start, end } of wordsOf(tokens, piece)) {
      heard.words.push({ text, start: startMs + start, end: startMs + end })
    }
    heard.logProbabilities.push(...tokens.map(({ logProbability }) => logProbability))
  }
  return heard
}

parentPort!.on('message', (samples: Float32Array) => {
  void hear(samples).then(
    (heard) => parentPort!.postMessage(heard),
    (error: unknown) => {
      // A thread that throws outside of a promise ends with an error event.
      setImmediate(() => {
        throw error
      })
    },
  )
})
