import { tellingStemsIn } from '../../english/words.ts'
import {
  askedOf,
  type Marked,
  type Place,
  placesNamed,
  type PlanLine,
} from '../../requests/index.ts'

/** The parts of the film that a plan takes from or leaves out from now on, and what names none. */
export function placeLinesOf(request: string, struck: string[], marked: Marked) {
  const [from, out] = [marked('from'), marked('leftOut')]
  const together = [...from, ...out].join('; ')
  const earlier = askedOf(request).places.filter(
    ({ isOut, phrase }) => !isOut && !struck.includes(`from ${phrase}`),
  )
  const namedBy = (text: string): Place[] => placesNamed(text, out.includes(text), together)
  const places = [...from, ...out].flatMap(namedBy)
  const linesOf = (name: 'From' | 'Leaving out', named: Place[], others: Place[]): PlanLine[] =>
    named.length > 0 ? [[name, [...others, ...named].map(({ phrase }) => phrase).join('; ')]] : []
  const [shown, gone] = [false, true].map((isOut) => places.filter((each) => each.isOut === isOut))
  return {
    lines: [...linesOf('From', shown!, earlier), ...linesOf('Leaving out', gone!, [])],
    doubted: [...from, ...out].filter(
      (each) => namedBy(each).length === 0 && tellingStemsIn(each).length > 0,
    ),
  }
}
