import type { Script } from '../drawing/script.ts'
import type { Shot } from '../drawing/shot.ts'
import { standInWordsOf } from '../media/speech.ts'

const SHOTS: Shot[] = [
  { setting: 'studio', people: ['ines'] },
  { setting: 'stream', people: ['mei'] },
  { setting: 'podcast', people: ['amara', 'theo'] },
  { setting: 'nightTrain', people: ['jonas'] },
  { setting: 'game', people: ['kofi'], hasCornerCamera: true },
  { setting: 'oldTown', people: ['amara'] },
  { setting: 'kitchen', people: ['theo'] },
]

/** Somebody talks to the camera, for a video of which only the title is known. */
export function presenterScriptOf(title: string, seconds: number): Script {
  const shot = SHOTS[Buffer.from(title).reduce((sum, byte) => sum + byte, 0) % SHOTS.length]!
  const endMs = Math.round(seconds * 1_000)
  return [{ shot, speaker: shot.people[0]!, startMs: 0, endMs, words: standInWordsOf(endMs) }]
}
