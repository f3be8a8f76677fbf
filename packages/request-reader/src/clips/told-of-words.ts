import type { Sequence } from '../layers.ts'
import { stemOf } from '../messages/echoes.ts'
import { hasPlace, type KnownStory, type Shape } from './known-story.ts'
import { LAST, namedPlaces } from './named-places.ts'
import { directionOf, likenessTo, saidWordsIn, topicOf } from './said-words.ts'

const SHAPE_WORDS = new Map<string, Shape>([
  ...['upright', 'vertical', 'tall', 'portrait', 'narrow'].map(
    (word) => [word, 'upright'] as const,
  ),
  ...['wide', 'widescreen', 'horizontal', 'landscape'].map((word) => [word, 'wide'] as const),
  ...['square', 'squares'].map((word) => [word, 'square'] as const),
])

/** They mean what came last, or all but that. */
const POINTING = new Set(
  `new newest newer latest recent just it its it's this that those these they them same last now other
  others rest both`.split(/\s+/),
)

/** Whether this story is meant, and whether another one is */
const meant = (isThis: boolean, isAny: boolean): number[] => [isThis, isAny && !isThis].map(Number)

/**
 * What each word has to do with each story, by the stories: whether it is said there or was asked
 * for, how near it is to what is said, whether it names its place or its shape, and whether it means
 * what came last.
 */
export function toldOfWords(words: string[], stories: KnownStory[]): Sequence[] {
  const said = stories.map((story) => saidWordsIn(story.said))
  const topics = stories.map(topicOf)
  const placed = stories.filter(hasPlace)
  const places = namedPlaces(words, placed.length)
  const ofEach = words.map((word, ofWord) => {
    const plain = word.toLowerCase()
    const stem = stemOf(word) ?? ''
    const direction = directionOf(word)
    const isSaid = said.map(({ stems }) => stems.has(stem))
    const isAsked = topics.map((topic) => topic.has(stem))
    const saidIn = isSaid.filter(Boolean).length
    const likeness = said.map((each) => likenessTo(each, direction))
    const named = places[ofWord]!
    const isLast = LAST.has(plain) && named.length === 0 && placed.length > 0
    const shape = SHAPE_WORDS.get(plain)
    const isPointing = POINTING.has(plain) && stories.some(({ isNewest }) => isNewest)
    const times = said.map(({ stems }) => stems.get(stem) ?? 0)
    const saidTimes = times.reduce((sum, own) => sum + own, 0)
    return stories.map((story, at) => {
      const place = placed.indexOf(story) + 1
      const others = likeness.filter((_, other) => other !== at)
      return Float32Array.from([
        Number(isSaid[at]) / Math.max(1, saidIn),
        Number(saidIn > 0 && !isSaid[at]),
        ...meant(isAsked[at]!, isAsked.includes(true)),
        likeness[at]!,
        likeness[at]! - (others.length > 0 ? Math.max(...others) : 0),
        ...meant(named.includes(place), named.length > 0),
        ...meant(isLast && place === placed.length, isLast),
        ...meant(shape !== undefined && story.there.includes(shape), shape !== undefined),
        ...meant(isPointing && story.isNewest === true, isPointing),
        times[at]! / Math.max(1, saidTimes),
      ])
    })
  })
  return stories.map((_, at) => ofEach.map((told) => told[at]!))
}
