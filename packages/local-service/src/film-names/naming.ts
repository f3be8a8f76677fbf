import { NUMBER_WORDS, NUMBERS } from '../english/numbers-said.ts'

export const CLIPS = '(?:clip|short|reel|moment|highlight|bit|one)s?'
export const COUNT = String.raw`(?:\d+|${NUMBER_WORDS.join('|')})`

/** "An" is one. */
export const numberOf = (word: string): number =>
  NUMBERS.get(word.toLowerCase()) ?? (Number(word) || 1)

/** A place where a message may name a film, with what it says there */
export type Naming = {
  taking?: string
  left?: string
  before: string
  name: string
  behind: string
}

const FROM = /^(?:from|out of|for)\b/i
const OF_COUNT = new RegExp(String.raw`\b(?:${COUNT}|more) $`, 'i')

/** "2 clips from", "one of" */
export const isTaken = ({ taking, before }: Naming): boolean =>
  taking !== undefined && (FROM.test(taking) || OF_COUNT.test(before))
