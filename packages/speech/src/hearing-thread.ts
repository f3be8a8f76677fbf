import { parentPort } from 'node:worker_threads'

import { piecesOf } from './pieces.ts'
import { openRecogniser, type Recogniser } from './recogniser.ts'
import { SAMPLE_RATE } from './sound.ts'
import type { SpokenWord } from './spoken-word.ts'
import { openVoiceActivity } from './voice-activity.ts'
import { wordsOf } from './words.ts'

/** What one stretch of sound says, its words timed from the start of the stretch. */
export type HeardStretch = {
  words: SpokenWord[]
  /** How long somebody talked in English, and how long otherwise. */
  understoodMs: number
  foreignMs: number
}

const MS_PER_SAMPLE = 1_000 / SAMPLE_RATE

const openingVoiceActivity = openVoiceActivity()
let openingRecogniser: Promise<Recogniser> | undefined

/** Many sounds hold no voice at all, and this takes long. */
const recogniser = (): Promise<Recogniser> => (openingRecogniser ??= openRecogniser())

async function hear(samples: Float32Array): Promise<HeardStretch> {
  const voiceIn = await openingVoiceActivity
  const heard: HeardStretch = { words: [], understoodMs: 0, foreignMs: 0 }
  for (const { from, to } of piecesOf(await voiceIn(samples), samples.length)) {
    const piece = samples.slice(from, to)
    const [startMs, lengthMs] = [from * MS_PER_SAMPLE, piece.length * MS_PER_SAMPLE]
    const recognise = await recogniser()
    const tokens = await recognise(piece)
    if (!tokens) heard.foreignMs += lengthMs
    else if (tokens.length > 0) heard.understoodMs += lengthMs
    for (const { text, start, end } of wordsOf(tokens ?? [], piece)) {
      heard.words.push({ text, start: startMs + start, end: startMs + end })
    }
  }
  return heard
}

// A rejection that nobody handles ends the thread with its error.
parentPort!.on('message', (samples: Float32Array) => {
  void hear(samples).then((heard) => parentPort!.postMessage(heard))
})
