import { respelt } from '../english/respelt.ts'
import { type Mention, mentionsIn } from './film-mentions.ts'
import { alone, type Operation, reversed, swapped, without } from './film-operations.ts'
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
    const [start, end] = saysMore
      ? [one.start, last.end]
      : [opening.index, last.end + closing[0].length]
    return { of, named, isCalledFilm: one.isCalledFilm, start, end }
  }
  return undefined
}

function stepsIn(text: string, mentions: Mention[]): Step[] {
  const steps: Step[] = []
  for (const [at, mention] of mentions.entries()) {
    const isKnown = mention.start < (steps.at(-1)?.end ?? 0)
    const step = isKnown ? undefined : stepAt(text, mention, mentions[at + 1])
    if (step) steps.push(step)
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

function reversalIn(text: string): Step[] {
  const found = REVERSED.exec(text)
  if (!found) return []
  const { 0: words, index: start } = found
  return [{ of: reversed, named: [], start, end: start + words.length }]
}

type Known = Counted & {
  /** Nothing but films can be meant, and they need not be called so: "the second one first". */
  isOfFilms: boolean
}

/** The films that a message names, and not what they are about */
function filmsNamedIn(text: string, { isOfFilms, ...counted }: Known): Mention[] {
  const isFrom = ({ start }: Mention): boolean =>
    /\b(?:from|out of) (?:the )?$/i.test(text.slice(0, start))
  return mentionsIn(text, counted).filter(
    (each) =>
      each.isCalledFilm || each.isWholeName || isOfFilms || (each.films.length > 1 && isFrom(each)),
  )
}

/**
 * The films of a plan after a message that leaves some out, wants only some, or another order, with what
 * else it says; nothing where it does none of that.
 */
export function filmsAfter(
  text: string,
  films: Film[],
  known: Known,
): { films: Film[]; text: string } | undefined {
  const { isOfFilms, all = known.films } = known
  if (all.length < 2) return undefined
  const mentions = filmsNamedIn(text, known).filter(
    // "A preview of each of these as well", where nothing else is in the plan
    (each) => !each.isAdded || !films.every((film) => each.films.includes(film)),
  )
  const [list] = mentions
  // "3, 1, 2", "one film: 3, 1, 2"
  const isOpening = list && /^$|: ?$/.test(text.slice(0, list.start))
  if (isOpening && list.end === text.length && list.films.length > 1)
    return { films: list.films, text: text.slice(0, list.start).replace(/: ?$/, '') }
  // "Without the party" may speak of the film of that name, and "the party, too" of a subject.
  const isOfFilm = ({ of, isCalledFilm, named }: Step): boolean =>
    isOfFilms || isCalledFilm || of === without || of === alone || named.length > 1
  const steps = [
    ...stepsIn(text, mentions).filter(isOfFilm),
    ...(isOfFilms ? reversalIn(text) : []),
  ]
  const after = steps.reduce((left, { of, named }) => of(left, named, all), films)
  if (steps.length === 0 || after.length === 0) return undefined
  const inOrder = steps.toSorted((one, other) => one.start - other.start)
  return { films: after, text: tidied(respelt(text, inOrder)) }
}
