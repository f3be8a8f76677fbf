import { tellingStemsIn } from '../../english/words.ts'
import { askedOf, type PlanLine, placesNamed } from '../../requests/index.ts'
import type { Marked } from './marked.ts'
import { ADDING } from './topic-lines.ts'

/** The parts of the film that a plan takes from or leaves out from now on, and what names none. */
export function placeLinesOf(text: string, request: string, marked: Marked, isOfAll: boolean) {
  // "You missed the goal at minute 70": the rest of the film is wanted, too.
  const isMissed = isOfAll && ADDING.test(text) && askedOf(request).places.length === 0
  const [from, out] = [isMissed ? [] : marked('from'), marked('leftOut')]
  const together = [...from, ...out].join('; ')
  const earlier = ADDING.test(text) ? askedOf(request).places.filter(({ isOut }) => !isOut) : []
  const linesOf = (name: 'From' | 'Leaving out', texts: string[]): PlanLine[] => {
    const places = texts.flatMap((each) => placesNamed(each, name !== 'From', together))
    const all = name === 'From' ? [...earlier, ...places] : places
    return places.length > 0 ? [[name, all.map(({ phrase }) => phrase).join('; ')]] : []
  }
  return {
    lines: [...linesOf('From', from), ...linesOf('Leaving out', out)],
    doubted: [
      ...(isMissed ? marked('from') : []),
      ...[...from, ...out].filter(
        (each) => placesNamed(each, false).length === 0 && tellingStemsIn(each).length > 0,
      ),
    ],
  }
}
