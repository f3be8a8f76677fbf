import { tellingStemsIn } from '../../english/words.ts'
import { askedOf, type PlanLine, placesNamed } from '../../requests/index.ts'
import type { Marked } from './marked.ts'

/** The parts of the film that a plan takes from or leaves out from now on, and what names none. */
export function placeLinesOf(request: string, struck: string[], marked: Marked) {
  const [from, out] = [marked('from'), marked('leftOut')]
  const together = [...from, ...out].join('; ')
  const earlier = askedOf(request).places.filter(
    ({ isOut, phrase }) => !isOut && !struck.includes(`from ${phrase}`),
  )
  const linesOf = (name: 'From' | 'Leaving out', texts: string[]): PlanLine[] => {
    const places = texts.flatMap((each) => placesNamed(each, name !== 'From', together))
    const all = name === 'From' ? [...earlier, ...places] : places
    return places.length > 0 ? [[name, all.map(({ phrase }) => phrase).join('; ')]] : []
  }
  return {
    lines: [...linesOf('From', from), ...linesOf('Leaving out', out)],
    doubted: [...from, ...out].filter(
      (each) => placesNamed(each, false).length === 0 && tellingStemsIn(each).length > 0,
    ),
  }
}
