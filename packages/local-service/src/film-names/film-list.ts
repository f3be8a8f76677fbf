import { type Counted, type Film, filmListAt, type Reference } from './film-references.ts'

/** What becomes of the films of a plan where a message names some of them */
type Operation = (films: Film[], named: Film[]) => Film[]

const without: Operation = (films, named) => films.filter((film) => !named.includes(film))
const first: Operation = (films, named) => [...named, ...without(films, named)]
const last: Operation = (films, named) => [...without(films, named), ...named]
const added: Operation = (films, named) => [...films, ...without(named, films)]
const only: Operation = (_, named) => named
/** "Take 3 instead of take 1" */
const instead: Operation = (films, [wanted, gone]) =>
  films.includes(wanted!)
    ? without(films, [gone!])
    : films.map((film) => (film === gone ? wanted! : film))
const replaced: Operation = (films, [gone, wanted]) => instead(films, [wanted!, gone!])
const swapped: Operation = (films, [one, other]) =>
  films.includes(one!) && films.includes(other!)
    ? films.map((film) => (film === one ? other! : film === other ? one! : film))
    : replaced(films, [one!, other!])
const before: Operation = (films, [one, other]) => {
  const others = without(films, [one!])
  return others.toSpliced(Math.max(0, others.indexOf(other!)), 0, one!)
}
const behind: Operation = (films, [one, other]) => {
  const others = without(films, [one!])
  return others.toSpliced(others.indexOf(other!) + 1 || others.length, 0, one!)
}

const NOT = String.raw`(?:don['’]?t|do not|never)`
const TO_BE = String.raw`(?:(?:should|must|has to|have to|needs to|can|to|be|is|are|goes?|comes?|it|the|at|as|in|very) )*`

/** The words before the films that are named, behind them, or between two of them; the first that fits counts. */
type Wording = {
  of: Operation
  before?: string
  between?: string
  behind?: string
  /** "Merge takes 1 and 3" still wants them merged. */
  saysMore?: true
}
const WORDINGS: Wording[] = [
  { of: instead, between: 'instead of|rather than|and not' },
  { of: replaced, before: 'replace|exchange', between: 'with|by|for' },
  { of: swapped, before: 'swap|switch|exchange', between: 'with|for|and|&' },
  { of: before, between: `${TO_BE}before` },
  { of: behind, between: `${TO_BE}(?:after|behind)` },
  {
    of: without,
    before: String.raw`leav(?:e|ing) out|(?:cut|take|throw) out|drop|skip|remove|exclude|delete|ditch|lose|omit|ignore|scrap|without|except(?: for)?|apart from|(?:all|everything) but|not|${NOT} (?:use|take|include|want|need|show)|get rid of`,
  },
  { of: without, before: 'leave|take|cut|keep|throw', behind: 'out|away' },
  {
    of: without,
    behind: String.raw`(?:can|has to|have to|must|should) go(?! (?:first|last|at|in|before|after)\b)|(?:is|are|was|were) (?:\p{L}+ )?(?:bad|useless|no good|rubbish|out|blurry|shaky)`,
  },
  {
    of: first,
    before:
      '(?:start|begin|open|lead)(?:s|ing)?(?: off)? with|order(?: (?:is|should be|must be))?:?',
  },
  { of: first, behind: `${TO_BE}(?:first|start|beginning|front|opening)` },
  { of: last, before: '(?:end|finish|close)(?:s|ing)? with' },
  { of: last, behind: `${TO_BE}(?:last|end|close)` },
  { of: added, before: 'also(?: use| take| add)?|add|include|(?:put|bring) back(?: in)?' },
  { of: added, behind: 'too|as well|also|back(?: in)?' },
  { of: only, behind: 'only|alone|instead' },
  { of: only, before: 'use|using|take|keep|show|only|just|nothing but' },
  { of: first, before: '(?:it|this|that|these|them) with', saysMore: true },
  { of: only, before: 'merge|join|combine|stitch|put together', saysMore: true },
]

/** "Please use take 2 first, then" says no more than "take 2 first". */
const LEADING = String.raw`(?:(?:please|only|just|put|place|move|use|take|have|let|all|everything|i|(?:i|i['’]d) (?:want|like|need)) )*`
const TRAILING = String.raw`(?:,? (?:in (?:it|there)|please|then|now|(?:so )?${NOT} (?:use|take) (?:it|them|that one))(?![\p{L}'’]))*`
const READ = WORDINGS.map(({ of, before, between, behind, saysMore }) => ({
  of,
  saysMore,
  isOfTwo: between !== undefined,
  before: new RegExp(String.raw`(?<![\p{L}'’])${LEADING}${before ? `(?:${before}) ` : ''}$`, 'iu'),
  between: new RegExp(`^,? (?:${between}) $`, 'iu'),
  behind: new RegExp(
    String.raw`^${behind ? String.raw`,? (?:${behind})(?![\p{L}'’])` : ''}${TRAILING}`,
    'iu',
  ),
}))

type Mention = Reference & { start: number }

/** Whoever writes more speaks of other things, too. */
const MOST_LETTERS = 600
const WORD = /(?<![\p{L}\p{N}'’])[\p{L}\p{N}#"“]/gu

function mentionsIn(text: string, counted: Counted): Mention[] {
  const mentions: Mention[] = []
  for (const { index } of text.matchAll(WORD)) {
    const before = mentions.at(-1)
    if (before && index < before.end) continue
    const found = filmListAt(text.slice(index), { ...counted, named: before?.films })
    if (found) mentions.push({ ...found, start: index, end: index + found.end })
  }
  return mentions
}

/** What is done to the films of a mention, or to those of two, and the words that say so */
type Step = { of: Operation; named: Film[]; start: number; end: number }

function stepAt(text: string, one: Mention, next?: Mention): Step | undefined {
  for (const { of, isOfTwo, saysMore, before, between, behind } of READ) {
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
    const start = saysMore ? one.start : opening.index
    return { of, named, start, end: last.end + closing[0].length }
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
  if (counted.films.length < 2 || text.length > MOST_LETTERS) return undefined
  const mentions = mentionsIn(text, counted).filter((each) => each.isCalledFilm || isOfFilms)
  const steps = stepsIn(text, mentions)
  const [all] = mentions
  // "3, 1, 2"
  if (all?.end === text.length && all.start === 0 && all.films.length === films.length)
    return { films: all.films, text: '' }
  const reversed = isOfFilms && REVERSED.exec(text)
  if (reversed) {
    const [words] = reversed
    const of: Operation = (all) => all.toReversed()
    steps.push({ of, named: [], start: reversed.index, end: reversed.index + words.length })
  }
  const list = steps.reduce((all, { of, named }) => of(all, named), films)
  if (steps.length === 0 || list.length === 0) return undefined
  const left = steps
    .toSorted((one, other) => other.start - one.start)
    .reduce((words, { start, end }) => words.slice(0, start) + words.slice(end), text)
  return { films: list, text: tidied(left) }
}
