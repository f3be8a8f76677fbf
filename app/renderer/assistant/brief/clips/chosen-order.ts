import {
  clipInOrder,
  clipsJoinedIn,
  type ForeseenResult,
  joinedFor,
  joinsInOrder,
  partsKeyOf,
  placesJoined,
  placesSaid,
  resultKeyOf,
  titledAnew,
} from '../../../foundation/api/index.ts'
import { isVersionOf, withSentences } from './chosen-sentences.ts'
import type { Plan } from './plan-in-step.ts'

/** What a clip is put together of */
export type Piece = {
  key: string
  title: string
  /** Its place among the clips shown there, or those of one that was put together before */
  clips: number[]
  /** The places in its story of what is said there */
  sentences: number[]
  isOut: boolean
}

/** What a clip is put together of, in its order */
export function piecesOf(plan: Plan, clip: ForeseenResult): Piece[] {
  const { sentences = [], whole = [], names = [] } = clip.story ?? {}
  const joins = joinedFor(plan, clip) ?? []
  const isOfSeveral = joins.length > 1
  const places = placesJoined(joins)
  const pieces = isOfSeveral
    ? joins
    : clipsJoinedIn(whole).map((parts, at) => ({ parts, title: names[at] }))
  if (pieces.length < 2) return []
  return pieces.map(({ parts, title }, at) => {
    const clips = isOfSeveral ? places[at]! : [at]
    const own = sentences.flatMap((each, place) => (clips.includes(each.clip!) ? place : []))
    return {
      key: partsKeyOf(parts),
      title: title ?? sentences[own[0]!]?.text ?? '',
      clips,
      sentences: own,
      isOut: own.length > 0 && own.every((place) => !sentences[place]!.isSaid),
    }
  })
}

/** A plan that shows the piece at this place of a joined clip before the one that it follows. */
export function withJoinedForward<Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  place: number,
): Planned | undefined {
  const pieces = piecesOf(plan, clip)
  const [before, own] = pieces.slice(Math.max(0, place - 1), place + 1)
  if (!before || !own || place < 1) return undefined
  const order = pieces.toSpliced(place - 1, 2, own, before).flatMap(({ clips }) => clips)
  const joins = joinedFor(plan, clip)
  const next = joins && joinsInOrder(joins, order)
  const key = resultKeyOf(clip)
  const ordered = (each: ForeseenResult): ForeseenResult => {
    if (resultKeyOf(each) !== key && !isVersionOf(each, clip)) return each
    return titledAnew(clipInOrder(each, order), next)
  }
  return {
    ...plan,
    clips: plan.clips?.map((each) =>
      next && each.joins === joins ? { ...each, joins: next } : each,
    ),
    results: plan.results?.map(ordered),
  }
}

/** A plan whose joined clip no longer shows this piece, or shows it again. Nothing where another one would be alone. */
export function withPieceToggled<Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  { sentences, isOut }: Piece,
): Planned | undefined {
  if (sentences.length === 0) return undefined
  const others = placesSaid(clip).filter((at) => !sentences.includes(at))
  return withSentences(plan, clip, isOut ? [...others, ...sentences] : others)
}
