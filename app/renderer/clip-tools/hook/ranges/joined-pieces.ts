import {
  type CaptionWord,
  deepEqual,
  type Tick,
  type Transition,
  type VideoClip,
  withNearbyWords,
} from '@kavrix/editor-document'

import {
  areOfOneScene,
  type FilmPart,
  isScene,
  joinedScene,
  meetInSource,
  OUTSIDE,
  type Scene,
  withClips,
} from './scenes.ts'

/** A part of the film that lies in one of the kept spans, or in none. */
export type Piece = { part: FilmPart; spanIndex: number; isTorn: boolean }

export const isKept = ({ spanIndex }: Piece): boolean => spanIndex !== OUTSIDE

/**
 * The film with the pieces of each scene that meet again as one. From the last one on: how a scene
 * gives way to the next is known to its last part alone.
 */
export function joinedPieces(
  pieces: readonly Piece[],
  transcript: readonly CaptionWord[],
  frame: Tick,
): Piece[] {
  const joined: Piece[] = []
  for (const piece of pieces.toReversed()) {
    const next = joined.at(-1)
    const pair = next && scenesThatMeet(piece, next, frame)
    if (!pair) {
      joined.push(piece)
      continue
    }
    const [first, second] = isKept(piece) ? withoutCutBetween(pair, joined.at(-2)) : pair
    joined.pop()
    const both = joinedScene(
      withWordsLike(first, second, transcript),
      withWordsLike(second, first, transcript),
    )
    for (const part of both ? [both] : [second, first]) joined.push({ ...piece, part })
  }
  return joined.toReversed()
}

type Pair = readonly [Scene, Scene]

function scenesThatMeet(piece: Piece, next: Piece, frame: Tick): Pair | undefined {
  const [first, second] = [piece.part, next.part]
  if (piece.spanIndex !== next.spanIndex || !isScene(first) || !isScene(second)) return undefined
  // What lies between two looks of a scene may follow either, and is stored for itself.
  if (!isKept(piece) && piece.isTorn !== next.isTorn) return undefined
  const isPair = areOfOneScene(first, second) && meetInSource(first, second, frame)
  return isPair ? [first, second] : undefined
}

/** The transition over a cut goes with it, or on to where the rest of the cut still is. */
function withoutCutBetween([first, second]: Pair, next: Piece | undefined): Pair {
  const { transitionOut, ...clip } = first.clip
  const isCutBehind =
    next && !isKept(next) && isScene(next.part) && areOfOneScene(second, next.part)
  const isMoved = isCutBehind && transitionOut && !isSameKind(transitionOut, second.clip)
  const moved = isMoved ? { ...second, clip: { ...second.clip, transitionOut } } : second
  return [{ ...first, clip }, moved]
}

/** A transition is as long as its clips have room for, so its length tells nothing. */
function isSameKind(transition: Transition, { transitionOut }: VideoClip): boolean {
  const kindOf = (each: Transition) => ({ ...each, beforeTicks: 0, afterTicks: 0 })
  return transitionOut !== undefined && deepEqual(kindOf(transition), kindOf(transitionOut))
}

/** Where one part has words of its own, the other one brings those that it has shown. */
function withWordsLike(scene: Scene, other: Scene, transcript: readonly CaptionWord[]): Scene {
  if (!other.clip.captioned?.words) return scene
  return withClips(scene, (clip) =>
    clip.captioned && !clip.captioned.words
      ? withNearbyWords({ ...clip, captioned: { ...clip.captioned, words: [...transcript] } })
      : clip,
  )
}
