import { parentPort } from 'node:worker_threads'

import { piecesOf } from './pieces.ts'
import { type HeardToken, openRecogniser } from './recogniser.ts'
import { SAMPLE_RATE } from './sound.ts'
import type { SpokenWord } from './spoken-word.ts'
import { openVoiceActivity } from './voice-activity.ts'
import { wordsOf } from './words.ts'

/** What one stretch of sound says, its words timed from the start of the stretch. */
export type HeardStretch = {
  words: SpokenWord[]
  /** Tokens of talk that made sense, and of talk that did not. */
  understood: number
  strange: number
}

const MS_PER_SAMPLE = 1_000 / SAMPLE_RATE
/**
 * The model writes another language down as English that nobody said, and is unsure of it: English
 * stays above this mean logarithm even in loud noise.
 */
const LEAST_LOG_PROBABILITY = -0.65

const opening = Promise.all([openVoiceActivity(), openRecogniser()])

async function hear(samples: Float32Array): Promise<HeardStretch> {
  const [voiceIn, recognise] = await opening
  const heard: HeardStretch = { words: [], understood: 0, strange: 0 }
  for (const { from, to } of piecesOf(await voiceIn(samples), samples.length)) {
    const piece = samples.slice(from, to)
    const tokens = await recognise(piece)
    if (isUnderstood(tokens)) {
      const startMs = from * MS_PER_SAMPLE
      for (const { text, start, end } of wordsOf(tokens, piece)) {
        heard.words.push({ text, start: startMs + start, end: startMs + end })
      }
      heard.understood += tokens.length
    } else heard.strange += tokens.length
  }
  return heard
}

function isUnderstood(tokens: HeardToken[]): boolean {
  const sum = tokens.reduce((total, { logProbability }) => total + logProbability, 0)
  return sum >= LEAST_LOG_PROBABILITY * tokens.length
}

// A rejection that nobody handles ends the thread with its error.
parentPort!.on('message', (samples: Float32Array) => {
  void hear(samples).then((heard) => parentPort!.postMessage(heard))
})
