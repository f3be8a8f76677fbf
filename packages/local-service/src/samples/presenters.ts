import { readFileSync } from 'node:fs'

import { type Script, scriptOf } from '../drawing/script.ts'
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
const STORY_PAUSE_MS = 1_100

/** Somebody talks to the camera, for a video of which only the title is known. */
export function presenterScriptOf(title: string, seconds: number): Script {
  const shot = SHOTS[Buffer.from(title).reduce((sum, byte) => sum + byte, 0) % SHOTS.length]!
  const endMs = Math.round(seconds * 1_000)
  return [{ shot, speaker: shot.people[0]!, startMs: 0, endMs, words: talkOf(endMs) }]
}

/** Somebody tells stories in a studio, one after the other. */
export const storytellerScriptOf = (stories: string[]): Script =>
  scriptOf(
    stories.flatMap((story) =>
      story.split(/(?<=[.?!]) /).map((says, at, { length }) => ({
        ...SHOTS[0]!,
        says,
        ...(at === length - 1 && { pauseMs: STORY_PAUSE_MS }),
      })),
    ),
  )

/** The talk starts over for as long as the video lasts. */
function talkOf(durationMs: number): SpokenWord[] {
  const words: SpokenWord[] = []
  for (let start = 200, index = 0; start < durationMs; index++) {
    words.push(...timedWordsOf(TALK[index % TALK.length]!, start))
    start = words.at(-1)!.end + PARAGRAPH_PAUSE_MS
  }
  return words.filter(({ end }) => end <= durationMs)
}
