import {
  type ClipPiece,
  clipOfPieces,
  type ForeseenResult,
  partsKeyOf,
  piecesIn,
} from '@kavrix/service-records'

import { isJoined } from '../../runs/record/taken.ts'

/** What of a clip somebody may put elsewhere, by all names that it may have there */
type KnownPiece = { piece: ClipPiece; names: string[] }

export const piecesKnown = (told: ForeseenResult[]): KnownPiece[] =>
  told.flatMap((clip) => {
    const { titles = [] } = clip.story ?? {}
    return piecesIn(clip).map((piece) => ({
      piece,
      names: [piece.title, ...titles.map(({ text }) => text)],
    }))
  })

const keysOf = (pieces: ClipPiece[]): string => JSON.stringify(pieces.map(({ parts }) => parts))

/**
 * What a plan has told of a clip, put together as on its card: of what that shows there, all that the plan has told itself,
 * in that order. It stays as it was told where the card holds anything else.
 */
export function withPiecesChosen(
  told: ForeseenResult,
  own: ForeseenResult,
  known: KnownPiece[],
): ForeseenResult {
  if (!own.story?.whole && !isJoined(own.parts)) return told
  const before = piecesIn(told)
  const all = [...piecesKnown([told]), ...known]
  const chosen = piecesIn(own)
  const pieces = chosen.flatMap(({ title, parts }): ClipPiece[] => {
    const key = partsKeyOf(parts)
    const same = all.filter(({ piece }) => partsKeyOf(piece.parts) === key)
    const named = same.find(({ names }) => names.includes(title))
    return named ? [{ ...named.piece, title }] : same.slice(0, 1).map(({ piece }) => piece)
  })
  const isKnown = pieces.length === chosen.length && keysOf(pieces) !== keysOf(before)
  return isKnown ? clipOfPieces(told, pieces) : told
}
