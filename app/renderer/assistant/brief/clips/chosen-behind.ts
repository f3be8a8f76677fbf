import {
  clipOfPieces,
  type ClipPiece,
  doShareFilm,
  type ForeseenResult,
  partsKeyOf,
  piecesIn,
  resultKeyOf,
} from '../../../foundation/api/index.ts'
import { withMomentToggled } from './chosen-moments.ts'
import { withClipChanged } from './chosen-sentences.ts'
import { newMomentsOf, type Plan } from './plan-in-step.ts'

/** What may be put behind a clip */
export type Joinable = Record<'planned' | 'finished' | 'moments', ForeseenResult[]>

const shownIn = (clip: ForeseenResult): ForeseenResult['parts'] =>
  piecesIn(clip).flatMap(({ parts }) => parts)

/** Film after film, that of the clip first, and each as it is told */
function inFilms(moments: ForeseenResult[], shown: ForeseenResult['parts']): ForeseenResult[] {
  const films = [...shown, ...moments.flatMap(({ parts }) => parts)].map(({ mediaId }) => mediaId)
  return moments.toSorted(
    ({ parts: [one] }, { parts: [other] }) =>
      films.indexOf(one!.mediaId) - films.indexOf(other!.mediaId) || one!.startMs - other!.startMs,
  )
}

/** All that a plan knows and a clip doesn't show yet. Finished ones are those that their owner still has. */
export function joinableTo(
  plan: Plan,
  clip: ForeseenResult,
  isThere: (projectId: string) => boolean,
): Joinable {
  const { others = [], further = [] } = plan
  const shown = shownIn(clip)
  const known = new Set<string>()
  const isFurther = (each: ForeseenResult): boolean => {
    const parts = each.story ? shownIn(each) : []
    const key = partsKeyOf(parts)
    if (parts.length === 0 || known.has(key) || doShareFilm(parts, shown)) return false
    known.add(key)
    return true
  }
  const [finished, stories] = [true, false].map((isFinished) =>
    further.filter(({ projectId }) => (projectId !== undefined) === isFinished),
  ) as [ForeseenResult[], ForeseenResult[]]
  return {
    planned: newMomentsOf(plan).filter(isFurther),
    finished: finished.filter(({ projectId }) => isThere(projectId!)).filter(isFurther),
    moments: inFilms([...others, ...stories].filter(isFurther), shown),
  }
}

/** What comes into a clip stands behind all others there, or where somebody has taken one out, which may still come back. */
function withPieces(pieces: ClipPiece[], next: ClipPiece[]): ClipPiece[] {
  const out = pieces.findIndex(
    ({ sentences }) => sentences.length > 0 && sentences.every(({ isSaid }) => !isSaid),
  )
  return pieces.toSpliced(out < 0 ? pieces.length : out, 0, ...next)
}

/** A plan whose clip shows another one as well. A new one that comes in there is no clip of its own any more. */
export function withClipBehind<Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  next: ForeseenResult,
  original: Plan,
): Planned {
  const isPlanned = newMomentsOf(plan).some((each) => resultKeyOf(each) === resultKeyOf(next))
  const left = (isPlanned && withMomentToggled(plan, next, original)) || plan
  return withClipChanged(left, clip, (each) =>
    clipOfPieces(each, withPieces(piecesIn(each), piecesIn(next))),
  )
}
