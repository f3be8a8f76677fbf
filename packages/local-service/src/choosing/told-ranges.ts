import type { HeardVideo } from '../media/heard-video.ts'
import { type AskedTopic, LONGEST_CLIP_MS, topicNamed } from '../requests/index.ts'
import { lengthOf, type Part } from './film.ts'
import type { LikelyPassage } from './likely-passage.ts'
import { saidPassagesOf, topicSearchIn } from './topic-passages.ts'

/** "From the bus breaking down to when they win" */
const FROM_TO =
  /\bfrom (?:(?:where|when|the moment) )?(?<first>.{4,}?) (?:until|till|up to|to) (?:(?:where|when|the moment) )?(?<last>.{4,})$/i
/** "The formula and the jars" */
const NEXT =
  /,? (?:and|incl\.?|including|plus|then) (?=(?:the|an?|his|her|their|my|our|your|how|where|when)\b)/i
/** Stories that follow one another may be one clip of this length. */
const LONGEST_TOGETHER_MS = 90_000
const LONGEST_PAUSE_MS = 3_000

const isNext = (one: Part, other: Part): boolean =>
  one.mediaId === other.mediaId &&
  Math.min(Math.abs(one.startMs - other.endMs), Math.abs(other.startMs - one.endMs)) <=
    LONGEST_PAUSE_MS

const together = (one: Part, other: Part): Part => ({
  mediaId: one.mediaId,
  startMs: Math.min(one.startMs, other.startMs),
  endMs: Math.max(one.endMs, other.endMs),
})

/** From the sentence that tells the first thing to the one that tells the last, where both are said */
function rangeBetween(videos: HeardVideo[], first: string, last: string): Part | undefined {
  const saidOf = (words: string): LikelyPassage[] =>
    topicSearchIn(videos, topicNamed(words))
      .passagesBy()
      .filter(({ isSaid }) => isSaid)
  const ends = saidOf(last)
  const ranges = saidOf(first).flatMap((start) =>
    ends
      .filter(({ mediaId, startMs }) => mediaId === start.mediaId && startMs >= start.startMs)
      .map((end) => ({ ...together(start, end), likeness: start.likeness + end.likeness }))
      .filter((range) => lengthOf(range) <= LONGEST_CLIP_MS),
  )
  return ranges.toSorted((left, right) => right.likeness - left.likeness)[0]
}

/**
 * The likeliest passage with all that a topic tells: from its first thing to its last, or with the stories
 * beside it that tell the others. Whatever is told somewhere else has a clip of its own.
 */
export function withWholeRange(
  videos: HeardVideo[],
  { phrase }: AskedTopic,
  passage: LikelyPassage,
): LikelyPassage {
  const { first, last } = FROM_TO.exec(phrase)?.groups ?? {}
  const between = first && last ? rangeBetween(videos, first, last) : undefined
  if (between) return { ...passage, ...between, around: between, isRange: true }
  const things = phrase.split(NEXT)
  const stories = things.length > 1 ? things.flatMap((thing) => storyOf(videos, thing)) : []
  const around = stories.reduce<Part>(
    (all, story) => (isNext(all, story) ? together(all, story) : all),
    passage.around,
  )
  const isLonger = lengthOf(around) > lengthOf(passage.around)
  return isLonger && lengthOf(around) <= LONGEST_TOGETHER_MS
    ? { ...passage, around, isRange: true }
    : passage
}

const storyOf = (videos: HeardVideo[], thing: string): Part[] =>
  saidPassagesOf(videos, topicNamed(thing), 1)
    ?.slice(0, 1)
    .map(({ around }) => around) ?? []
