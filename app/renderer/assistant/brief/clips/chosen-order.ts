import {
  clipOfPieces,
  doShareFilm,
  type ForeseenResult,
  partsKeyOf,
  piecesIn,
  placesSaid,
} from '../../../foundation/api/index.ts'
import { withClipChanged, withSentences } from './chosen-sentences.ts'
import { withMoved } from './moved.ts'
import { newMomentsOf, type Plan } from './plan-in-step.ts'

/** What a clip is put together of */
export type Piece = {
  key: string
  title: string
  parts: ForeseenResult['parts']
  /** The places in its story of what is said there */
  sentences: number[]
  isOut: boolean
}

/** What a clip is put together of, in its order */
export function piecesOf(clip: ForeseenResult): Piece[] {
  const pieces = piecesIn(clip)
  if (pieces.length < 2 || !clip.story) return []
  const keys = pieces.map(({ parts }) => partsKeyOf(parts))
  return pieces.map(({ title, parts, sentences: said }, at) => {
    const own =
      clip.story?.sentences.flatMap((each, place) => (each.clip === at ? place : [])) ?? []
    return {
      // Clips that were put together may both have shown the same.
      key: `${keys[at]} ${keys.slice(0, at).filter((key) => key === keys[at]).length}`,
      title: title || (said[0]?.text ?? ''),
      parts,
      sentences: own,
      isOut: own.length > 0 && said.every(({ isSaid }) => !isSaid),
    }
  })
}

/** A plan that shows one of the pieces of a joined clip at another place in it */
export const withPieceMoved = <Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  from: number,
  to: number,
): Planned =>
  withClipChanged(plan, clip, (each) => clipOfPieces(each, withMoved(piecesIn(each), from, to)))

/** A plan whose joined clip no longer shows this piece, or shows it again. Nothing where it shows no other one. */
export function withPieceToggled<Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  { sentences, isOut }: Piece,
): Planned | undefined {
  if (sentences.length === 0) return undefined
  const others = placesSaid(clip).filter((at) => !sentences.includes(at))
  return withSentences(plan, clip, isOut ? [...others, ...sentences] : others)
}

/** What a joined clip no longer shows as a clip of its own: the one that a plan makes, or may make */
export function clipApart(plan: Plan, { parts, isOut }: Piece): ForeseenResult | undefined {
  const { others = [], further = [] } = plan
  return [...newMomentsOf(plan), ...others, ...further].find(
    (each) => isOut && !each.projectId && !each.story?.whole && doShareFilm(each.parts, parts),
  )
}
