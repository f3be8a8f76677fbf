import { COMMON_WORDS, ofEachText, type SoughtStory, storyOddsOf } from '@kavrix/request-reader'

import { stemOf, wordsIn } from '../english/words.ts'
import type { LikelyPassage } from './likely-passage.ts'

/** What a story is about, it mostly says at once. */
export const OPENING_SENTENCES = 2
const SHARE_OF_OPENING = 0.3
/** How much the sentences around one tell what it is about, by how far away they are. */
const SHARES_OF_STORY = [0.6, 0.2, 0.1, 0.05]
const LEAST_BESIDE = -1
/** How much it adds to the odds of a story that it was found by its sentences */
const WORTH_OF_FOUND = 0.1
/** With 1 more, a passage is twice as often the one that is meant. */
export const PER_LIKENESS = Math.log(2)

/** A story that names a topic once may only touch it: what is said and meant around counts, too. */
export const toldAround = (told: number[], at: number): number =>
  told.reduce((sum, each, place) => sum + (SHARES_OF_STORY[Math.abs(place - at)] ?? 0) * each, 0)

/** What a story is about is meant by all of it, and most of all as it begins. */
export const meantByAll = ([opening = 0, ...others]: number[]): number =>
  others.reduce((sum, each) => sum + each, opening) / (others.length + 1) +
  SHARE_OF_OPENING * opening

/**
 * "And then there was the thunderstorm", in the story of a ring: it didn't begin with that, and nothing else there has
 * to do with it.
 */
export function isOnlyTouchedIn(meant: number[], at: number): boolean {
  const others = meant.filter((_, place) => place !== at)
  return (
    at >= OPENING_SENTENCES &&
    others.reduce((sum, each) => sum + each, 0) < LEAST_BESIDE * others.length
  )
}

/** A story of a film with its likeliest sentence, and what else tells whether it is about a topic */
export type FoundStory = Omit<SoughtStory, 'words'> & { passage: LikelyPassage; texts: string[] }

const COMMON = new Set([...COMMON_WORDS].map(stemOf))
/** The sentences of some long films */
const MOST_KEPT = 10_000

const stemsIn = ofEachText(MOST_KEPT, (text): string[] => wordsIn(text.toLowerCase()).map(stemOf))

/**
 * "Climate change" is told by the melting of a glacier. The likeliest story is as likely as any was found to be, and the
 * others are less so by their odds.
 */
export function asMeant(phrase: string, stories: FoundStory[]): LikelyPassage[] {
  const sought = stories.map((story) => ({ ...story, words: story.texts.map(stemsIn) }))
  const odds = storyOddsOf(stemsIn(phrase), sought, (stem) => COMMON.has(stem))
  const likelinesses = stories.map(({ passage }) => passage.likeness)
  const together = odds.map((own, at) => own + WORTH_OF_FOUND * likelinesses[at]!)
  const [likeliest, most] = [Math.max(...likelinesses), Math.max(...together)]
  return stories.map(({ passage }, at) => ({
    ...passage,
    likeness: likeliest + (together[at]! - most) / PER_LIKENESS,
  }))
}
