import { type Mention, mentionsIn } from './film-mentions.ts'
import { alone, type Operation, swapped, without } from './film-operations.ts'
import type { Counted } from './film-references.ts'
import { READ } from './film-wordings.ts'
import type { Film } from './film.ts'

/** What is done to the films of a mention, or to those of two, and the words that say so */
type Step = {
  of: Operation
  named: Film[]
  isCalledFilm?: boolean
  start: number
  end: number
}

function stepAt(text: string, one: Mention, next?: Mention): Step | undefined {
  for (const { of, isOfTwo, isOfSeveral, saysMore, before, between, behind } of READ) {
    if (isOfSeveral && one.films.length < 2 && !one.isAdded) continue
    const isRelation = isOfTwo && next && between.test(text.slice(one.end, next.start))
    // "Swap takes 1 and 2"
    const isPair = of === swapped && one.films.length === 2
    if (isOfTwo && !isRelation && !isPair) continue
    const last = isRelation ? next : one
    const [opening, closing] = [
      before.exec(text.slice(0, one.start)),
      behind.exec(text.slice(last.end)),
    ]
    if (!opening || !closing) continue
    const named = isRelation ? [one.films[0]!, next.films[0]!] : one.films
    const { isCalledFilm } = one
    return saysMore
      ? { of, named, isCalledFilm, start: one.start, end: last.end }
      : { of, named, isCalledFilm, start: opening.index, end: last.end + closing[0].length }
  }
  return undefined
}

function stepsIn(text: string, mentions: Mention[]): Step[] {
  const steps: Step[] = []
  for (const [at, mention] of mentions.entries()) {
    if (mention.start < (steps.at(-1)?.end ?? 0)) continue
    steps.push(...[stepAt(text, mention, mentions[at + 1]) ?? []].flat())
  }
  return steps
}

const REVERSED =
  /\b(?:in )?(?:the )?(?:revers\p{L}*(?: (?:the )?order)?|(?:opposite|other) order|other way a?round|backwards)\b/iu

const JOINTS = String.raw`(?:[\s,]|\b(?:and|but|then|please|with|the)\b)+`
const FILLED =
  /^(?:[\s,.;!?]|\b(?:no|nope|yes|ok|okay|oh|wait|sorry|actually|rather|instead|thanks?)\b)*$/i

/** What is left of a message without what it says of films */
function tidied(text: string): string {
  const left = text
    .replaceAll(new RegExp(`${JOINTS}(?=[.!?;]|$)`, 'gi'), '')
    .replace(new RegExp(`^${JOINTS}`, 'i'), '')
  return FILLED.test(left) ? '' : left
}

/**
 * The films of a plan after a message that leaves some out, wants only some, or another order, with what
 * else it says; nothing where it does none of that. Where nothing but films can be meant, they need not be
 * called so: "the second one first".
 */
export function filmsAfter(
  text: string,
  films: Film[],
  { isOfFilms, ...counted }: Counted & { isOfFilms: boolean },
): { films: Film[]; text: string } | undefined {
  const { all = counted.films } = counted
  if (all.length < 2) return undefined
  const isFrom = ({ start }: Mention): boolean =>
    /\b(?:from|out of) (?:the )?$/i.test(text.slice(0, start))
  const mentions = mentionsIn(text, counted).filter(
    (each) =>
      // "A preview of each of these as well", where nothing else is in the plan
      !(each.isAdded && films.every((film) => each.films.includes(film))) &&
      (each.isCalledFilm ||
        each.isWholeName ||
        isOfFilms ||
        (each.films.length > 1 && isFrom(each))),
  )
  // "Without the party" may speak of the film of that name, and "the party, too" of a subject.
  const isOfFilm = ({ of, isCalledFilm, named }: Step): boolean =>
    isOfFilms || isCalledFilm || of === without || of === alone || named.length > 1
  const steps = stepsIn(text, mentions).filter(isOfFilm)
  const [list] = mentions
  // "3, 1, 2", "one film: 3, 1, 2"
  const isOpening = list && /^$|: ?$/.test(text.slice(0, list.start))
  if (isOpening && list.end === text.length && list.films.length > 1)
    return { films: list.films, text: text.slice(0, list.start).replace(/: ?$/, '') }
  const reversed = isOfFilms && REVERSED.exec(text)
  if (reversed) {
    const [words] = reversed
    const of: Operation = (left) => left.toReversed()
    steps.push({ of, named: [], start: reversed.index, end: reversed.index + words.length })
  }
  const after = steps.reduce((left, { of, named }) => of(left, named, all), films)
  if (steps.length === 0 || after.length === 0) return undefined
  const left = steps
    .toSorted((one, other) => other.start - one.start)
    .reduce((words, { start, end }) => words.slice(0, start) + words.slice(end), text)
  return { films: after, text: tidied(left) }
}
