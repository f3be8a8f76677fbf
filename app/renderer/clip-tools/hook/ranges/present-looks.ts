import type { CutMaterial, Tick } from '@kavrix/editor-document'

import {
  areOfOneScene,
  type FilmPart,
  isScene,
  meetInSource,
  type Scene,
  sceneInLookOf,
  scenesLookAlike,
} from './scenes.ts'

type CutScene = CutMaterial['scenes'][number]

/** The main row with everything that the ranges could show. */
export type WholeFilm = {
  parts: FilmPart[]
  /** Cut parts whose scene looks differently on their two sides. */
  torn: ReadonlySet<FilmPart>
}

/** The parts that cuts had taken out of the film, each with what was noted of it. */
export type Returned = Map<FilmPart, CutScene>

/**
 * What returns to a scene looks and sounds as the rest of it does now. Where that differs on its two
 * sides, it stays as it was, as does a scene of which nothing is left.
 */
export function withPresentLooks(
  film: readonly FilmPart[],
  returned: Returned,
  frame: Tick,
): WholeFilm {
  const torn = new Set<FilmPart>()
  const present: Returned = new Map()
  const parts = film.map((part, index) => {
    const cut = returned.get(part)
    if (!isScene(part) || !cut) return part
    const [first, second] = [-1, 1].flatMap(
      (step) => restOfScene(film, returned, index, step, frame) ?? [],
    )
    const isTorn = first && second && !scenesLookAlike(first, second)
    const own = first && !isTorn ? sceneInLookOf(part, first) : { ...part }
    if (isTorn) torn.add(own)
    present.set(own, cut)
    return own
  })
  const linked = withLinkedParts(parts, present, torn)
  return { parts: linked, torn: new Set(linked.filter((_, index) => torn.has(parts[index]!))) }
}

/**
 * Parts that cuts made of one scene belong together as long as they look alike, also when they have
 * been shortened or play at different speeds: what follows one of them follows the others.
 */
function withLinkedParts(
  film: readonly FilmPart[],
  returned: Returned,
  torn: ReadonlySet<FilmPart>,
): FilmPart[] {
  const ids = film.map(({ clip }) => clip.id)
  const isPartOf = (id: string, whole: string) => id === whole || id.startsWith(`${whole}-`)
  const ownerOf = ({ clip }: Scene) =>
    ids.filter((id) => isPartOf(clip.id, id)).toSorted((a, b) => a.length - b.length)[0]
  function isLinked(first: FilmPart | undefined, second: FilmPart | undefined): boolean {
    if (!isScene(first) || !isScene(second) || torn.has(first) !== torn.has(second)) return false
    const isGivenWay = first.clip.transitionOut && !returned.has(first) && !returned.has(second)
    return (
      !isGivenWay &&
      first.clip.contentInTicks < second.clip.contentInTicks &&
      scenesLookAlike(first, second) &&
      (areOfOneScene(first, second) || ownerOf(first) === ownerOf(second))
    )
  }
  return film.map((part, index) => {
    if (!isScene(part)) return part
    const isStart = part.isStart && !isLinked(film[index - 1], part)
    return { ...part, isStart, isEnd: part.isEnd && !isLinked(part, film[index + 1]) }
  })
}

/** The nearest part on one side that was not cut, if it is of the same scene. */
function restOfScene(
  film: readonly FilmPart[],
  returned: Returned,
  index: number,
  step: number,
  frame: Tick,
): Scene | undefined {
  const isLast = ({ isStart, isEnd }: Scene) => (step < 0 ? isStart : isEnd)
  const isFirst = ({ isStart, isEnd }: Scene) => (step < 0 ? isEnd : isStart)
  for (let at = index; ; at += step) {
    const [part, next] = [film[at] as Scene, film[at + step]]
    const cut = returned.get(part)!
    if (isLast(cut) || !isScene(next)) return undefined
    const [before, after] = step < 0 ? [next, part] : [part, next]
    const isNeighbour =
      (step < 0 ? cut.after : cut.before) === next.clip.id ||
      (step < 0 && returned.get(next)?.before === part.clip.id)
    // Meanwhile it may have been shortened.
    if (!meetInSource(before, after, frame) && !isNeighbour) return undefined
    if (!returned.has(next)) return next
    if (isFirst(returned.get(next)!)) return undefined
  }
}
