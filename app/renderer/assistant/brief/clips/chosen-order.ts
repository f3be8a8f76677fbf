import {
  clipsJoinedIn,
  type ForeseenResult,
  joinedFor,
  joinedInOrder,
  placesJoined,
  placesSaid,
  resultKeyOf,
} from '../../../foundation/api/index.ts'
import { withSentences } from './chosen-sentences.ts'
import type { Plan } from './plan-in-step.ts'

/** What a clip is put together of */
export type Piece = {
  key: string
  title: string
  /** The places in its story of what is said there */
  sentences: number[]
  isOut: boolean
}

/** What a clip is put together of, in its order. A finished one tells it by what is said first in each. */
export function piecesOf(plan: Plan, clip: ForeseenResult): Piece[] {
  const { sentences = [], whole = [] } = clip.story ?? {}
  const joins = joinedFor(plan, clip)
  const places = joins && placesJoined(joins)
  const pieces = joins ?? clipsJoinedIn(whole).map((parts) => ({ parts, title: undefined }))
  return pieces.map(({ parts, title }, at) => {
    const clips = places?.[at] ?? [at]
    const own = sentences.flatMap((each, place) => (clips.includes(each.clip!) ? place : []))
    return {
      key: JSON.stringify(parts),
      title: title ?? sentences[own[0]!]?.text ?? '',
      sentences: own,
      isOut: own.length > 0 && own.every((place) => !sentences[place]!.isSaid),
    }
  })
}

/** A plan that shows the clip at this place of a joined one before the one that it follows. */
export function withJoinedForward<Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  place: number,
): Planned | undefined {
  const joins = joinedFor(plan, clip)
  const [before, own] = joins?.slice(Math.max(0, place - 1), place + 1) ?? []
  if (!before || !own || place < 1) return undefined
  const next = joins!.toSpliced(place - 1, 2, own, before)
  const key = resultKeyOf(clip)
  const ordered = joinedInOrder(clip, joins!, next)
  return {
    ...plan,
    clips: plan.clips!.map((each) => (each.joins === joins ? { ...each, joins: next } : each)),
    results: plan.results?.map((each) => (resultKeyOf(each) === key ? ordered : each)),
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
