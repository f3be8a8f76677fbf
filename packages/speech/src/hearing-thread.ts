import { parentPort } from 'node:worker_threads'

import { type Certainty, certaintyOf, isForeign, sumOf } from './certainty.ts'
import { piecesOf } from './pieces.ts'
import { openRecogniser, type Recogniser } from './recogniser.ts'
import { SAMPLE_RATE } from './sound.ts'
import type { SpokenWord } from './spoken-word.ts'
import { openVoiceActivity } from './voice-activity.ts'
import { wordsOf } from './words.ts'

/** What one stretch of sound says, its words timed from the start of the stretch. */
export type HeardStretch = { words: SpokenWord[]; certainty: Certainty }

const MS_PER_SAMPLE = 1_000 / SAMPLE_RATE

const openingVoiceActivity = openVoiceActivity()
let openingRecogniser: Promise<Recogniser> | undefined

/** Many sounds hold no voice at all, and this takes long. */
const recogniser = (): Promise<Recogniser> => (openingRecogniser ??= openRecogniser())

async function hear(samples: Float32Array): Promise<HeardStretch> {
  const voiceIn = await openingVoiceActivity
  const words: SpokenWord[] = []
  const certainties: Certainty[] = []
  for (const { from, to } of piecesOf(await voiceIn(samples), samples.length)) {
    const piece = samples.slice(from, to)
    const recognise = await recogniser()
    const tokens = await recognise(piece)
    const certainty = certaintyOf(tokens)
    certainties.push(certainty)
    if (isForeign(certainty)) continue
    const startMs = from * MS_PER_SAMPLE
    for (const { text, start, end } of wordsOf(tokens, piece)) {
      words.push({ text, start: startMs + start, end: startMs + end })
    }
  }
  return { words, certainty: sumOf(certainties) }
}

// A rejection that nobody handles ends the thread with its error.
parentPort!.on('message', (samples: Float32Array) => {
  void hear(samples).then((heard) => parentPort!.postMessage(heard))
})
