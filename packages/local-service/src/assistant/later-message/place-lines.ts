import { type PlanLine, placesNamed } from '../../requests/index.ts'
import type { Marked } from './marked.ts'

/** The parts of the film that a plan takes from or leaves out from now on, and what names none. */
export function placeLinesOf(marked: Marked) {
  const [from, out] = [marked('from'), marked('leftOut')]
  const together = [...from, ...out].join('; ')
  const linesOf = (name: 'From' | 'Leaving out', texts: string[]): PlanLine[] => {
    const places = texts.flatMap((text) => placesNamed(text, name !== 'From', together))
    return places.length > 0 ? [[name, places.map(({ phrase }) => phrase).join('; ')]] : []
  }
  return {
    lines: [...linesOf('From', from), ...linesOf('Leaving out', out)],
    doubted: [...from, ...out].filter((text) => placesNamed(text, false).length === 0),
  }
}
