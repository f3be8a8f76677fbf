import { readFileSync } from 'node:fs'

import { spokenSentencesOf } from '../../choosing/sentences.ts'
import { partsShowing, shownMsOf, type StorySentence } from '../../choosing/shorter-stories.ts'
import { timedWordsOf } from '../../media/speech.ts'

export type JudgedStory = {
  said: string[]
  sentences: StorySentence[]
  /** Of each sentence, those without which it makes no sense */
  needs: Map<number, number[]>
  /** What somebody who cuts films leaves of it, in different lengths, with what is as good in each */
  keeps: number[][][]
}

/** Between two sentences */
const PAUSE_MS = 420

/** Each sentence as one, however it would be parted */
function spokenOf(said: string[]): StorySentence[] {
  let startMs = 0
  return said.map((text) => {
    const words = timedWordsOf(text, startMs)
    const endMs = words.at(-1)!.end
    const sentence = { ...spokenSentencesOf(words)[0]!, text, startMs, endMs }
    startMs = endMs + PAUSE_MS
    return sentence
  })
}

const placesIn = (numbers: string): number[] =>
  numbers
    .trim()
    .split(' ')
    .map((number) => Number(number) - 1)

/** Its sentences, then `needs 2: 1, 5: 2 4`, then `keeps 1 2 4 or 1 3 4` for each length */
function storyIn(lines: string[]): JudgedStory {
  const markedBy = (name: string): string[] =>
    lines.flatMap((line) => (line.startsWith(`${name} `) ? line.slice(name.length + 1) : []))
  const said = lines.filter((line) => !/^(?:needs|keeps) \d/.test(line))
  const needs = markedBy('needs')
    .flatMap((marks) => marks.split(', '))
    .map((mark) => mark.split(':'))
    .map(([place, needed]) => [Number(place) - 1, placesIn(needed!)] as const)
  return {
    said,
    sentences: spokenOf(said),
    needs: new Map(needs),
    keeps: markedBy('keeps').map((marks) => marks.split(' or ').map(placesIn)),
  }
}

export const judgedStoriesIn = (file: string): JudgedStory[] =>
  readFileSync(new URL(file, import.meta.url), 'utf8')
    .trim()
    .split('\n\n')
    .map((story) => storyIn(story.split('\n')))

export const timeOf = (story: StorySentence[], kept: number[]): number =>
  shownMsOf(partsShowing(story, kept))
