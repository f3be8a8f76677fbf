import type { CutMaterial, Tick } from '@kavrix/editor-document'

import {
  type FilmPart,
  isScene,
  meetInSource,
  type Scene,
  sceneInLookOf,
  scenesLookAlike,
} from './scenes.ts'

type CutScene = CutMaterial['scenes'][number]

/** The parts that cuts had taken out of the film, each with what was noted of it. */
export type Returned = Map<FilmPart, CutScene>

/**
 * What returns to a scene looks and sounds as the rest of it does now. Where that differs on its two
 * sides, it stays as it was, as does a scene of which nothing is left.
 */
export function withPresentLooks(film: readonly FilmPart[], returned: Returned, frame: Tick) {
  const torn = new Set<FilmPart>()
  const parts = film.map((part, index) => {
    if (!isScene(part) || !returned.has(part)) return part
    const [first, second] = [-1, 1].flatMap(
      (step) => restOfScene(film, returned, index, step, frame) ?? [],
    )
    if (first && second && !scenesLookAlike(first, second)) torn.add(part)
    return first && !torn.has(part) ? sceneInLookOf(part, first) : part
  })
  return { parts, torn }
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
    const neighbour = step < 0 ? cut.after : cut.before
    // Meanwhile it may have been shortened.
    if (!meetInSource(before, after, frame) && next.clip.id !== neighbour) return undefined
    if (!returned.has(next)) return next
    if (isFirst(returned.get(next)!)) return undefined
  }
}
