import { type MarkedPassage, type Reading, shapeIn } from '../../requests/index.ts'
import { EXCEPT } from '../later-message/clips-spoken-of.ts'
import type { PresentPlan } from '../later-message/present.ts'
import { placesAbout } from '../named-clips.ts'
import { isOfClip, type Said } from './parts-said.ts'

const SHAPE = String.raw`(?:horizontal|landscape|wide|vertical|portrait|upright|tall|square)`
/** "All the wide ones", "uprights", "the tall", but not "the tall goat" and "make the first one wide" */
const SHAPED = new RegExp(
  String.raw`\b(?:(?:all|both|every|each)(?: of)? )?(?:(?:the|my|our|your) )?(?:\d+ |two |three |four )?(?:${SHAPE}(?: (?:ones?|clips?|videos?|versions?)\b|s\b)|(?<=\bthe )${SHAPE}(?=\W*(?:$|[,.;:!?]|\b(?:and|out)\b)))`,
  'gi',
)
const IN_SHAPE = new RegExp(String.raw` in (?:the )?${SHAPE}\b`, 'i')
const ALL_OF = /\b(?:all|both|each|every)(?: of)? $/i

type Span = { start: number; end: number }
const spanOf = ({ start, text }: MarkedPassage): Span => ({ start, end: start + text.length })
const doMeet = (one: Span, other: Span): boolean => one.start < other.end && other.start < one.end

/** What a message names, with the clips that it calls by their shape, and with "all" before those that it means */
export function withShapesNamed(
  { text, passages, subjects }: Reading,
  clips: PresentPlan,
): MarkedPassage[] {
  const { shapes = [] } = clips
  // "Wedding out, pension out"
  const isOut =
    subjects.includes('delete') &&
    !subjects.includes('cut') &&
    passages.some(({ mark }) => mark === 'results')
  const isApart = (words: string): boolean => {
    const shape = shapeIn(words)
    return shapes.some((each) => each === shape) && shapes.some((each) => each !== shape)
  }
  const shaped = [...text.matchAll(SHAPED)]
    .filter(([words]) => isApart(words))
    .map(({ 0: words, index }) => ({ start: index, end: index + words.length }))
  const widened = passages.map((each): MarkedPassage => {
    // "20 seconds each, but not the goat"
    if (each.mark === 'unwanted' && EXCEPT.test(text.slice(0, each.start)))
      return { ...each, mark: 'kept' }
    if (each.mark === 'unwanted' && isOut && placesAbout(each.text, clips).length === 1)
      return { ...each, mark: 'results' }
    if (!isOfClip(each)) return each
    const own = shaped.find((span) => doMeet(span, spanOf(each))) ?? spanOf(each)
    const [all = ''] = ALL_OF.exec(text.slice(0, each.start)) ?? []
    const start = Math.min(own.start, each.start - all.length)
    return { ...each, start, text: text.slice(start, Math.max(own.end, spanOf(each).end)) }
  })
  const others = shaped
    .filter((span) => !passages.some((each) => doMeet(span, spanOf(each))))
    .map(
      ({ start, end }) =>
        ({
          mark: 'results',
          start,
          text: text.slice(start, end),
          likelihood: 1,
          contrary: 0,
        }) as const,
    )
  return [...widened, ...others].toSorted((one, other) => one.start - other.start)
}

/** "We don't need the goat in wide" */
export function withShapeOfGone(part: Said): Said {
  const [shape = ''] = part.read.subjects.includes('delete')
    ? (IN_SHAPE.exec(part.read.text) ?? [])
    : []
  return { ...part, names: part.names.map((each) => ({ ...each, text: each.text + shape })) }
}
