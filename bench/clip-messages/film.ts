/*
 * Reads a film's text into a script for drawing and into numbered lines with the times of their
 * words. Stories are found first, then the lines in each, and one flat list keeps both in step: a
 * line gets its words from the script entry at the same index.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'

import { type Script, scriptOf } from '../../packages/local-service/src/drawing/script.ts'
import type { SpokenWord } from '../../packages/local-service/src/media/speech.ts'
import { TRAINING } from './notation.ts'

/** What is said in one go, by its number in the film */
export type Line = { number: number; story: number; words: SpokenWord[] }

export type Film = { name: string; title: string; script: Script; lines: Line[] }

const STORY = /^STORY (\d+)\n((?:\d+ {2}.+\n?)+)/gm
const LINE = /^(\d+) {2}(.+)$/gm
const PAUSE_BEHIND_STORY_MS = 1_100

export function readFilm(name: string): Film {
  const text = readFileSync(join(TRAINING, 'films', name), 'utf8')
  // The third argument is the list of one story's lines, so the pause falls behind the last line
  // of each story.
  const told = [...text.matchAll(STORY)].flatMap(([, story, lines]) =>
    [...lines!.matchAll(LINE)].map(([, number, says], at, { length }) => ({
      number: Number(number),
      story: Number(story),
      says: says!,
      pauseMs: at === length - 1 ? PAUSE_BEHIND_STORY_MS : undefined,
    })),
  )
  const script = scriptOf(
    told.map(({ says, pauseMs }) => ({ setting: 'studio', people: ['ines'], says, pauseMs })),
  )
  const lines = told.map(({ number, story }, at) => ({ number, story, words: script[at]!.words }))
  return { name, title: text.slice(2, text.indexOf('\n')), script, lines }
}
