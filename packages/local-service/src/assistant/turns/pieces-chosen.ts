import {
  type ClipPiece,
  clipOfPieces,
  type ForeseenResult,
  LONGEST_TITLE,
  partsKeyOf,
  piecesIn,
} from '@kavrix/service-records'

import { isJoined } from '../../runs/record/taken.ts'

const keysOf = (pieces: ClipPiece[]): string[] => pieces.map(({ parts }) => partsKeyOf(parts))

/**
 * What a plan has told of a clip, put together as on its card: of what that shows there, all that the plan has told itself,
 * in that order. Like the clips themselves, each is called as people like. It stays as it was told where the card holds
 * anything else.
 */
export function withPiecesChosen(
  told: ForeseenResult,
  own: ForeseenResult,
  known: ClipPiece[],
): ForeseenResult {
  if (!own.story?.whole && !isJoined(own.parts)) return told
  const before = piecesIn(told)
  const chosen = piecesIn(own)
  const pieces = chosen.flatMap(({ title, parts }): ClipPiece[] => {
    const key = partsKeyOf(parts)
    const same = [...before, ...known].find((each) => partsKeyOf(each.parts) === key)
    return same ? [{ ...same, title: title.slice(0, LONGEST_TITLE) }] : []
  })
  const isAsTold = keysOf(pieces).join() === keysOf(before).join()
  return isAsTold || pieces.length < chosen.length ? told : clipOfPieces(told, pieces)
}
