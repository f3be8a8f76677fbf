import { type MarkedPassage, SHAPE, shapeIn } from '../../../../requests/index.ts'
import type { PresentPlan } from '../../clips-spoken-of/present.ts'
import { isOfClip } from '../../marked.ts'
import { CLIPS_POSTED, shapesPosted } from '../../named-clips/clips-posted.ts'
import type { Said } from './parts-said.ts'

/** "All the wide ones", "our Instagram clips", "uprights", "the tall", but not "the tall goat" and "make the first one wide" */
const SHAPED = new RegExp(
  String.raw`\b(?:(?:all|both|every|each)(?: of)? )?(?:(?:the|my|our|your) )?(?:\d+ |two |three |four )?(?:${SHAPE}(?: (?:ones?|clips?|videos?|versions?)\b|s\b)|(?<=\bthe )${SHAPE}(?=\W*(?:$|[,.;:!?]|\b(?:and|out)\b)))|\b${CLIPS_POSTED}`,
  'gi',
)
export const IN_SHAPE = new RegExp(String.raw` in (?:the )?${SHAPE}\b`, 'i')
const ALL_OF = /\b(?:all|both|each|every)(?: of)? $/i

type Span = { start: number; end: number }
const spanOf = ({ start, text }: MarkedPassage): Span => ({ start, end: start + text.length })
const doMeet = (one: Span, other: Span): boolean => one.start < other.end && other.start < one.end

/** Where a text calls clips by a shape that some of them have, and not all */
function spansShaped(text: string, { shapes = [] }: PresentPlan): Span[] {
  const isApart = (words: string): boolean => {
    const shape = shapesPosted(words)?.find((each) => shapes.includes(each)) ?? shapeIn(words)
    return shapes.some((each) => each === shape) && shapes.some((each) => each !== shape)
  }
  return [...text.matchAll(SHAPED)]
    .filter(([words]) => isApart(words))
    .map(({ 0: words, index }) => ({ start: index, end: index + words.length }))
}

/** What a message names, with the clips that it calls by their shape, and with "all" before those that it means */
export function withShapesNamed(
  text: string,
  passages: MarkedPassage[],
  clips: PresentPlan,
): MarkedPassage[] {
  const shaped = spansShaped(text, clips)
  const widened = passages.map((each): MarkedPassage => {
    if (!isOfClip(each)) return each
    const named = shaped.find((span) => doMeet(span, spanOf(each)))
    const [all = ''] = ALL_OF.exec(text.slice(0, each.start)) ?? []
    // "That one" is known by the clip that it points at, and not by its own words.
    if (!named && !all) return each
    const own = named ?? spanOf(each)
    const start = Math.min(own.start, each.start - all.length)
    return { ...each, start, text: text.slice(start, Math.max(own.end, spanOf(each).end)) }
  })
  const others = shaped
    .filter((span) => !passages.some((each) => doMeet(span, spanOf(each))))
    .map(({ start, end }): MarkedPassage => {
      const words = text.slice(start, end)
      return { mark: 'results', start, text: words, likelihood: 1, contrary: 0 }
    })
  return [...widened, ...others].toSorted((one, other) => one.start - other.start)
}

const BEHIND_NAME = new RegExp(String.raw`^ ${SHAPE}\b(?! \p{L})`, 'iu')

/** "We don't need the goat in wide", "delete the goat square" */
export function withShapeOfGone(part: Said): Said {
  const { text, subjects } = part.read
  if (!subjects.includes('delete')) return part
  const [inShape = ''] = IN_SHAPE.exec(text) ?? []
  const shapeOf = (name: string): string => {
    const at = text.indexOf(name)
    const [behind = ''] = at < 0 ? [] : (BEHIND_NAME.exec(text.slice(at + name.length)) ?? [])
    return inShape || behind
  }
  const names = part.names.map((each) => ({ ...each, text: each.text + shapeOf(each.text) }))
  return { ...part, names }
}
