import { readFileSync } from 'node:fs'

import type { Script } from '../drawing/script.ts'
import type { Shot } from '../drawing/shot.ts'
import { type SpokenWord, timedWordsOf } from '../media/speech.ts'

const SHOTS: Shot[] = [
  { setting: 'studio', people: ['ines'] },
  { setting: 'stream', people: ['mei'] },
  { setting: 'podcast', people: ['amara', 'theo'] },
  { setting: 'nightTrain', people: ['jonas'] },
  { setting: 'game', people: ['kofi'], hasCornerCamera: true },
  { setting: 'oldTown', people: ['amara'] },
  { setting: 'kitchen', people: ['theo'] },
]
const TALK = readFileSync(new URL('../../content/talk.txt', import.meta.url), 'utf8').split('\n\n')
const PARAGRAPH_PAUSE_MS = 3_400

/** Somebody talks to the camera, for a video of which only the title is known. */
export function presenterScriptOf(title: string, seconds: number): Script {
  const shot = SHOTS[Buffer.from(title).reduce((sum, byte) => sum + byte, 0) % SHOTS.length]!
  const endMs = Math.round(seconds * 1_000)
  return [{ shot, speaker: shot.people[0]!, startMs: 0, endMs, words: talkOf(endMs) }]
}

/** The talk starts over for as long as the video lasts. */
function talkOf(durationMs: number): SpokenWord[] {
  const words: SpokenWord[] = []
  for (let start = 200, index = 0; start < durationMs; index++) {
    words.push(...timedWordsOf(TALK[index % TALK.length]!, start))
    start = words.at(-1)!.end + PARAGRAPH_PAUSE_MS
  }
  return words.filter(({ end }) => end <= durationMs)
}
