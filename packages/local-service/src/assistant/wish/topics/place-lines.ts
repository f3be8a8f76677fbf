import { tellingStemsIn } from '../../../english/words.ts'
import {
  askedOf,
  countNamed,
  isWholeClip,
  type Place,
  type PlanLine,
  placesNamed,
} from '../../../requests/index.ts'
import type { Marked } from '../marked.ts'

/** The parts of the film that a plan takes from or leaves out from now on, and what names none. */
export function placeLinesOf(
  request: string,
  struck: string[],
  marked: Marked,
  isOfNewClips: boolean,
) {
  const [from, out] = [marked('from'), marked('leftOut')]
  const together = [...from, ...out].join('; ')
  const earlier = askedOf(request).places.filter(
    ({ isOut, phrase }) => !isOut && !struck.includes(`from ${phrase}`),
  )
  const namedBy = (text: string): Place[] => placesNamed(text, out.includes(text), together)
  const places = [...from, ...out].flatMap(namedBy)
  // "2 clips, 2:41 to 3:05 and 3:06 to 3:41" are these.
  const [count] = marked('count')
    .slice(-1)
    .flatMap((each) => countNamed(each) ?? [])
  // Whoever names the very part that a new clip is to show wants nothing else that held of earlier ones.
  const isOwn = isOfNewClips && places.length > 0 && places.every(isWholeClip)
  const staying = isOwn || (count !== undefined && count === from.length) ? [] : earlier
  const linesOf = (name: 'From' | 'Leaving out', named: Place[], others: Place[]): PlanLine[] =>
    named.length > 0 ? [[name, [...others, ...named].map(({ phrase }) => phrase).join('; ')]] : []
  const [shown, gone] = [false, true].map((isOut) => places.filter((each) => each.isOut === isOut))
  return {
    lines: [...linesOf('From', shown!, staying), ...linesOf('Leaving out', gone!, [])],
    isOwn,
    doubted: [...from, ...out].filter(
      (each) => namedBy(each).length === 0 && tellingStemsIn(each).length > 0,
    ),
  }
}
