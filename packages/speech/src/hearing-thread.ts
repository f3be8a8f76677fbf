import { parentPort } from 'node:worker_threads'

import { halvesOf, type Piece, piecesOf } from './pieces.ts'
import { openRecogniser, type Recogniser } from './recogniser.ts'
import { SAMPLE_RATE } from './sound.ts'
import { openVoiceActivity } from './voice-activity.ts'
import type { Printed } from './voices/speakers.ts'
import { voicePrintOf } from './voices/voice-print.ts'
import { wordsOf } from './words.ts'

/** What one stretch of sound says, its words timed from the start of the stretch. */
export type HeardStretch = {
  words: Printed[]
  /** How long somebody talked in English, and how long otherwise. */
  understoodMs: number
  foreignMs: number
}

const MS_PER_SAMPLE = 1_000 / SAMPLE_RATE

const openingVoiceActivity = openVoiceActivity()
let openingRecogniser: Promise<Recogniser> | undefined

/** Many sounds hold no voice at all, and this takes long. */
const recogniser = (): Promise<Recogniser> => (openingRecogniser ??= openRecogniser())

const lengthOf = ({ from, to }: Piece): number => (to - from) * MS_PER_SAMPLE

async function hear(samples: Float32Array): Promise<HeardStretch> {
  const heard: HeardStretch = { words: [], understoodMs: 0, foreignMs: 0 }
  const isUnderstood = async (piece: Piece): Promise<boolean> => {
    const sound = samples.slice(piece.from, piece.to)
    const startMs = piece.from * MS_PER_SAMPLE
    const recognise = await recogniser()
    const tokens = await recognise(sound)
    if (!tokens) return false
    if (tokens.length > 0) heard.understoodMs += lengthOf(piece)
    for (const word of wordsOf(tokens, sound)) {
      const { start, end } = word
      const print = voicePrintOf(sound.subarray(start / MS_PER_SAMPLE, end / MS_PER_SAMPLE))
      heard.words.push({ word: { ...word, start: startMs + start, end: startMs + end }, print })
    }
    return true
  }
  const voice = await (await openingVoiceActivity)(samples)
  const missed: Piece[] = []
  for (const piece of piecesOf(voice, samples.length)) {
    if (!(await isUnderstood(piece))) missed.push(piece)
  }
  // One odd word can spoil a whole piece of English, of which most is understood otherwise.
  const missedMs = missed.reduce((sum, piece) => sum + lengthOf(piece), 0)
  const isEnglish = heard.understoodMs > missedMs
  for (let piece = missed.pop(); piece; piece = missed.pop()) {
    const parts = isEnglish ? halvesOf(voice, piece) : []
    if (parts.length === 0) heard.foreignMs += lengthOf(piece)
    for (const part of parts) if (!(await isUnderstood(part))) missed.push(part)
  }
  return heard
}

// A rejection that nobody handles ends the thread with its error.
parentPort!.on('message', (samples: Float32Array) => {
  void hear(samples).then((heard) => parentPort!.postMessage(heard))
})
