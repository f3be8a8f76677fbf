import { wordsNear } from '@kavrix/request-reader'

import type { LikelyPassage } from './likely-passage.ts'

/** What a story is about, it mostly says at once. */
export const OPENING_SENTENCES = 2
const SHARE_OF_OPENING = 0.3
/** How much the sentences around one tell what it is about, by how far away they are. */
const SHARES_OF_STORY = [0.6, 0.2, 0.1, 0.05]
const LEAST_BESIDE = -1
/** So many sentences that are about a topic make a story about it. */
const NEAREST = 2
const WORTH_OF_NEAREST = 1.9
const WORTH_OF_WORDS = 1.25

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
export type FoundStory = {
  passage: LikelyPassage
  /** How much each of its sentences means of the topic */
  meant: number[]
  /** Less than 1 where the topic is only touched */
  worth: number
  /** How much of the topic is said there */
  share: number
  tell: () => string
}

function meantByNearest(meant: number[]): number {
  const nearest = meant.toSorted((left, right) => right - left).slice(0, NEAREST)
  return nearest.reduce((sum, each) => sum + each, 0) / nearest.length
}

/**
 * "Climate change" is told by the melting of a glacier. The less of a topic is said where most speaks for it, the more
 * counts what is meant elsewhere: by the nearest sentences of each story, and by all of its words.
 */
export function asMeant(phrase: string, stories: FoundStory[]): LikelyPassage[] {
  const likelinesses = stories.map(({ passage }) => passage.likeness)
  const likeliest = stories[likelinesses.indexOf(Math.max(...likelinesses))]
  const unsaid = 1 - (likeliest?.share ?? 1)
  if (unsaid <= 0) return stories.map(({ passage }) => passage)
  const near = wordsNear(
    phrase,
    stories.map(({ tell }) => tell()),
  )
  return stories.map(({ passage, meant, worth }, at) => {
    const inAll = WORTH_OF_NEAREST * meantByNearest(meant) + WORTH_OF_WORDS * near[at]!
    return { ...passage, likeness: (passage.likeness + unsaid * worth * inAll) / (1 + unsaid) }
  })
}
