import type { Aspect } from '@kavrix/service-records'

import {
  ORDINALS,
  SHAPE,
  type ShapesTogether,
  shapesTogetherIn,
} from '../../../../requests/index.ts'
import { ALL, REST } from '../../clips-spoken-of/clips-meant.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'

/** "The first one wide", "one of them square": what is said of clips by their places or number is said of no names. */
const POINTED = new RegExp(
  String.raw`\b(?:them|these|those)\b|\b(?:${ORDINALS.join('|')}|last)(?: (?:ones?|clips?|two|three))?(?= (?:as |in )?(?:an? )?${SHAPE}\b)`,
  'i',
)
/** "A wide one about the goat", "upright: the goat" */
const BEFORE_NAMES =
  /^(?: (?:ones?|clips?|videos?|versions?))?(?:,? (?:of|about|with|from|where)\b|:)/i
/** "Two wide ones", but not "the goat as a wide one" */
const COUNTED =
  /(?<!\b(?:as|in|into) )\b(?:an?|one|two|three|four|five|\d+) (?:more |new |other )?$/i
const CLIPS = /^ (?:ones?|clips?|videos?)\b/i
const ANY_SHAPE = new RegExp(String.raw`\b${SHAPE}\b`, 'i')

type Shape = ShapesTogether & { isBeforeNames: boolean }

/** The shapes that a text names, "in portrait for Instagram" as one */
const shapesIn = (text: string): Shape[] =>
  shapesTogetherIn(text).reduce<Shape[]>((all, said) => {
    const last = all.at(-1)
    const behind = text.slice(said.end)
    const isBeforeNames =
      BEFORE_NAMES.test(behind) || (CLIPS.test(behind) && COUNTED.test(text.slice(0, said.start)))
    const isAnother = !last || tellingIn(text.slice(last.end, said.start)).length > 0
    if (isAnother || (isBeforeNames && said.aspects.join() !== last.aspects.join()))
      return [...all, { ...said, isBeforeNames }]
    // A place tells less than a shape.
    const isTold = ANY_SHAPE.test(last.words) || !ANY_SHAPE.test(said.words)
    const { aspects, words } = isTold ? last : said
    return [
      ...all.slice(0, -1),
      { start: last.start, end: said.end, aspects, words, isBeforeNames },
    ]
  }, [])

/** Where a text first says a word by which only one of these names goes */
function startsOf(text: string, names: string[]): (number | undefined)[] {
  const stems = names.map(tellingIn)
  const words = [...text.matchAll(/[\p{L}\p{N}'’]+/gu)].map(({ 0: word, index }) => {
    const [own] = tellingIn(word)
    return { index, called: stems.flatMap((all, at) => (own && all.includes(own) ? at : [])) }
  })
  return names.map(
    (_, at) => words.find(({ called }) => called.length === 1 && called[0] === at)?.index,
  )
}

/**
 * "The goose and the fire in portrait, the sauce in landscape", "wide: the goose, the fire. Square: the sauce": the shapes
 * of each name, where a text names several, each for all of a list. Nothing where it speaks of clips in other ways.
 */
export function shapesListed(text: string, names: string[]): (Aspect[] | undefined)[] {
  const shapes = shapesIn(text)
  const isApart = new Set(shapes.map(({ aspects }) => aspects.join())).size > 1
  if (!isApart || [ALL, REST, POINTED].some((words) => words.test(text))) return []
  const starts = startsOf(text, names)
  const named = starts.filter((start) => start !== undefined)
  const isHeaded =
    shapes[0]!.start < Math.min(...named) && shapes.at(-1)!.start < Math.max(...named)
  return starts.map((start) => {
    if (start === undefined) return undefined
    const before = shapes.findLast((shape) => shape.end <= start)
    const next = shapes.find((shape) => shape.start > start)
    const isNearest = !named.some((other) => other > start && other < (next?.start ?? 0))
    const isOfNext =
      !isHeaded && next && !next.isBeforeNames && (!before?.isBeforeNames || isNearest)
    return (isOfNext ? next : (before ?? next))?.aspects
  })
}
