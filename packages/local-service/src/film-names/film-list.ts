import { type Mention, mentionsIn } from './film-mentions.ts'
import { FILM_NOUN } from './film-nouns.ts'
import type { Counted, Film } from './film-references.ts'

/** What becomes of the films of a plan where a message names some of them; `all` are those that came for it */
type Operation = (films: Film[], named: Film[], all: Film[]) => Film[]

const without: Operation = (films, named) => films.filter((film) => !named.includes(film))
const first: Operation = (films, named, all) => [...named, ...without(films, named, all)]
const last: Operation = (films, named, all) => [...without(films, named, all), ...named]
/** Those that were left out come back to their places, unless somebody wants another order. */
const added: Operation = (films, named, all) => {
  const isInOrder = all
    .filter((film) => films.includes(film))
    .every((film, at) => film === films[at])
  const joined = [...films, ...without(named, films, all)]
  return isInOrder ? joined.toSorted((one, other) => all.indexOf(one) - all.indexOf(other)) : joined
}
const only: Operation = (_, named) => named
/** "Keep the speeches", which had been left out */
const kept: Operation = (films, named, all) =>
  named.some((film) => films.includes(film)) ? named : added(films, named, all)
const placedAt =
  (place: number): Operation =>
  (films, named, all) =>
    without(films, named, all).toSpliced(place, 0, ...named)
/** "Take 3 instead of take 1" */
const instead: Operation = (films, [wanted, gone], all) =>
  films.includes(wanted!)
    ? without(films, [gone!], all)
    : films.map((film) => (film === gone ? wanted! : film))
const replaced: Operation = (films, [gone, wanted], all) => instead(films, [wanted!, gone!], all)
const swapped: Operation = (films, [one, other], all) =>
  films.includes(one!) && films.includes(other!)
    ? films.map((film) => (film === one ? other! : film === other ? one! : film))
    : replaced(films, [one!, other!], all)
const before: Operation = (films, [one, other], all) => {
  const others = without(films, [one!], all)
  return others.toSpliced(Math.max(0, others.indexOf(other!)), 0, one!)
}
const behind: Operation = (films, [one, other], all) => {
  const others = without(films, [one!], all)
  return others.toSpliced(others.indexOf(other!) + 1 || others.length, 0, one!)
}

const inMiddle: Operation = (films, named, all) => {
  const others = without(films, named, all)
  return others.toSpliced(Math.ceil(others.length / 2), 0, ...named)
}

const NOT = String.raw`(?:(?:do|should|would|must)(?:n['’]?t| not)|never|rather not)`
const TO_BE = String.raw`(?:(?:should|must|has to|have to|needs to|can|to|be|is|are|goes?|comes?|it|the|at|as|in|very) )*`

/** The words before the films that are named, behind them, or between two of them; the first that fits counts. */
type Wording = {
  of: Operation
  before?: string
  between?: string
  behind?: string
  /** "Merge takes 1 and 3" still wants them merged. */
  saysMore?: true
  /** Of a single one, it says something else. */
  isOfSeveral?: true
  /** So it does where more follows. */
  isLast?: true
}
const WORDINGS: Wording[] = [
  { of: instead, between: 'instead of|rather than|and not' },
  { of: replaced, before: 'replace|exchange', between: 'with|by|for' },
  {
    of: swapped,
    before: 'swap|switch|exchange|change (?:the )?places?(?: of)?',
    between: 'with|for|and|&',
  },
  { of: swapped, behind: '(?:the )?other way (?:a?round|about)|swapped', isOfSeveral: true },
  { of: before, between: `${TO_BE}before` },
  { of: behind, between: `${TO_BE}(?:after|behind)` },
  {
    of: without,
    before: String.raw`leav(?:e|ing) out|(?:cut|take|throw) out|drop|skip|remove|exclude|delete|ditch|lose|omit|ignore|scrap|without|w/o|minus|except(?: for)?|apart from|(?:all|everything)(?: in one)? but|not?|${NOT} (?:use|take|include|want|need|show)|get rid of`,
  },
  { of: without, before: 'leave|take|cut|keep|throw|wants?', behind: 'out|away' },
  { of: without, before: '(?<!\\b(?:a|the|first|last) )cut', isLast: true },
  { of: without, behind: 'out', isLast: true },
  {
    of: without,
    behind: String.raw`(?:can|has to|have to|must|should) go(?! (?:first|last|at|in|before|after)\b)|${NOT} be (?:in|shown|seen|there)\b|(?:is|are|was|were) (?:\p{L}+ )?(?:bad|useless|no good|rubbish|out|blurry|shaky)`,
  },
  {
    of: without,
    behind: String.raw`[^.!?]{0,60}\b(?:(?:leave|take|cut) (?:it|them|him|her) out|(?:drop|skip|remove) (?:it|them)|(?:asked|want(?:s|ed)?) (?:not to be in it|to be (?:left )?out)|(?:${NOT}|(?:does|did)(?:n['’]?t| not)) want to be in (?:it|there))`,
  },
  {
    of: first,
    before:
      '(?:start|begin|open|lead)(?:s|ing)?(?: off| it| the \\p{L}+)? with|order(?: (?:is|should be|must be))?:?',
  },
  { of: first, behind: `${TO_BE}(?:first(?: (?:one|clip|video))?|start|beginning|front|opening)` },
  { of: inMiddle, behind: `${TO_BE}middle` },
  { of: placedAt(1), behind: `${TO_BE}second` },
  { of: placedAt(2), behind: `${TO_BE}third` },
  { of: last, before: '(?:end|finish|close)(?:s|ing)? with|then' },
  { of: last, behind: `${TO_BE}(?:last|end|close)` },
  {
    of: added,
    before: '(?:^|[.!?] )and|also(?: use| take| add)?|add|include|(?:put|bring) back(?: in)?',
  },
  { of: added, behind: 'too|as well|also|back(?: in)?' },
  { of: only, behind: `(?:is|was) the (?:right|correct) (?:one|${FILM_NOUN})` },
  { of: only, behind: String.raw`(?:only|alone|instead)(?! \d)` },
  { of: kept, before: 'keep|with' },
  { of: only, before: 'use|using|take|show|only|just|nothing but' },
  { of: first, before: '(?:it|this|that|these|them) with', saysMore: true },
  {
    of: only,
    before: 'merge|join|combine|stitch|put together|edit|clean up|tidy up|trim',
    saysMore: true,
  },
  { of: first, before: 'first', isOfSeveral: true },
  { of: only, behind: '(?:together|(?:in|into|as) (?:just )?(?:one|a single))', saysMore: true },
  {
    of: only,
    before: '(?:film|video|movie|lesson|reel|edit) (?:of|from|out of|with|using)',
    saysMore: true,
  },
  {
    of: only,
    before: '(?:clips?|shorts?|reels?|moments|one) (?:of|from|out of)',
    isOfSeveral: true,
    saysMore: true,
  },
]

/** "Please use take 2 first, then" says no more than "take 2 first". */
const LEADING = String.raw`(?:(?:please|only|just|put|place|move|use|take|have|let|all|everything|i|(?:i|i['’]d) (?:want|like|need)) )*`
const TRAILING = String.raw`(?:,? (?:in (?:it|there)|of course|please|then|now|(?:so )?${NOT} (?:use|take) (?:it|them|that one))(?![\p{L}'’]))*`
const READ = WORDINGS.map(({ of, before, between, behind, saysMore, isOfSeveral, isLast }) => ({
  of,
  saysMore,
  isOfSeveral,
  isOfTwo: between !== undefined,
  before: new RegExp(String.raw`(?<![\p{L}'’])${LEADING}${before ? `(?:${before}) ` : ''}$`, 'iu'),
  between: new RegExp(`^,? (?:${between}) $`, 'iu'),
  behind: new RegExp(
    String.raw`^${behind ? String.raw`,? (?:${behind})(?![\p{L}'’])` : ''}${TRAILING}${isLast ? String.raw`(?=$|[.,;!?])` : ''}`,
    'iu',
  ),
}))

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
    isOfFilms || isCalledFilm || of === without || named.length > 1
  const steps = stepsIn(text, mentions).filter(isOfFilm)
  const [list] = mentions
  // "3, 1, 2", "one film: 3, 1, 2"
  const isOpening = list && /^$|: ?$/.test(text.slice(0, list.start))
  if (isOpening && list.end === text.length && list.films.length === films.length)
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
