import type { Stretch } from './film.ts'
import { type Sentence, type Speech, spokenSentencesOf } from './sentences.ts'

export const isIn = ({ startMs, endMs }: Stretch, shown: Stretch[]): boolean => {
  const middle = (startMs + endMs) / 2
  return shown.some((part) => middle >= part.startMs && middle < part.endMs)
}

/** From where to where the stories go of which these parts show some, by the places of their sentences */
export function storiesAround(sentences: Sentence[], shown: Stretch[]) {
  const first = sentences.findIndex((each) => isIn(each, shown))
  const last = sentences.findLastIndex((each) => isIn(each, shown))
  const opening = sentences.findLastIndex((each, at) => each.opening > 0 && at <= first)
  const next = sentences.findIndex((each, at) => each.opening > 0 && at > last)
  return { first, last, from: Math.max(0, opening), to: next === -1 ? sentences.length : next }
}

/** All that is said in the stories of which these parts show some */
export function storySaidAround(speech: Speech, shown: Stretch[]): Sentence[] {
  const sentences = spokenSentencesOf(speech.words)
  const { first, from, to } = storiesAround(sentences, shown)
  return first === -1 ? [] : sentences.slice(from, to)
}
