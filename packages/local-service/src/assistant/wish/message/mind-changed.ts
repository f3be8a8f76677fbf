import {
  isLength,
  type MarkedPassage,
  ordersSaidIn,
  ORDINALS,
  type Present,
  quotedIn,
  type Reading,
  readingOf,
  RETRACTING,
  scriptIn,
  SHAPE,
} from '../../../requests/index.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { changesPlan } from '../wish.ts'
import { countedAnew, onlyOfListed } from './counted-anew.ts'

const WORD = String.raw`(?:${RETRACTING}|nah|or rather|on second thoughts?)`
const GAP = String.raw`[\s.,:;!…–-]`
const CHANGES = new RegExp(
  String.raw`[\s.,;:!?…–-]+(?:or )?(${WORD}(?:${GAP}+(?:${WORD}|not that one))*)(${GAP}+|$)`,
  'gi',
)
/** One such word alone may say anything: "I mean", "rather" and "oh" mostly do. */
const ALONE =
  /^(?:wait|hang on|hold on|no+|nope|nah|sorry|actually|scra(?:tch|p) that|or rather|on second thoughts?)$/i
const SEVERAL = new RegExp(String.raw`^${WORD}${GAP}+(?:${WORD}|not that one)`, 'i')
/** "Sorry" and "or rather" correct a name, and nothing else. */
const OF_NAMES = /^(?:sorry|or rather)$/i
const JOINED = /\b(?:and|but|or|with|so|says?|said)$/i

const LEAVING =
  /^(?:(?:just|please|let['’]?s|i['’]?ll|you can) )*(?:(?:keep|leave) (?:it|that|this|them|those|these)(?: one)?|don['’]?t(?: do (?:it|that))?|forget (?:it|that)|never ?mind)(?: (?:in|there|alone|be|please|after all|as (?:it|they) (?:is|are|was|were)|(?:how|the way) (?:it|they) (?:is|are|was|were)))*(?=\s*(?:$|[.,;!?…–-]|\band\b|\bbut\b))/i
/** "Leave the roof one in" */
const LEAVING_NAMED =
  /^(?:(?:just|please|let['’]?s|you can) )*(?:keep|leave) (?<name>(?:the|my|our|number|clip) [^.,;:!?]+?)(?: (?:in|there|alone|be|please|after all|as (?:it|they) (?:is|are|was|were)))*(?=\s*(?:$|[.,;!?…–-]|\band\b|\bbut\b))/i
const NAMING = /^(?:the|my|our|(?!(?:that|it|let|s?he|there|here|what|who)\b)\p{L}+['’]s)(?= )/iu
/** "The one before it" is told by what was named. */
const COMPARED = /\b(?:other|others|before|after|next|previous)\b/i
const ANY_SHAPE = new RegExp(String.raw`\b${SHAPE}\b`, 'i')
const ONLY_SHAPE = new RegExp(String.raw`^(?:(?:make it|in) )?(${SHAPE})\W*$`, 'i')
const BESIDE = /\b(?:too|also|as well|both)\b/i
const SENTENCES = /(?<=[.!?])\s+/
const CLAUSES = /(?<=[.,;:!?–])\s+|\s+(?=(?:and|then)\b)/i

/** What somebody says before and after such words, and these */
type Change = { said: string; word: string; gap: string; behind: string }

/** "3 clips, no music", "the tuba out, sorry. The harp is fine" */
function mayRetract({ said, word, gap, behind }: Change, isApart: boolean): boolean {
  const isBare = /\b(?:no+|sorry)$/i.test(word) && /^\s+$/.test(gap)
  if (JOINED.test(said) || /^no\W*\d/i.test(word + gap + behind)) return false
  if (isBare && !LEAVING.test(behind) && !/^(?:the|my|our) /i.test(behind)) return false
  if (SEVERAL.test(word)) return true
  return (
    isApart && ALONE.test(word) && behind !== '' && !(/^sorry$/i.test(word) && /[.!]/.test(gap))
  )
}

const isOrder = ({ acts }: Reading): boolean => changesPlan(acts) || acts.includes('tool')
const isName = ({ mark }: MarkedPassage): boolean =>
  mark === 'results' || mark === 'wanted' || mark === 'kept'
const ALL = /\b(?:all|both|every(?:thing| one| clip)?)(?: of (?:them|these|those))?\b/i

/** Where an order names the clips that it is for, or all of them */
function nameIn({
  text,
  passages,
}: Reading): Pick<MarkedPassage, 'start' | 'text' | 'mark'> | undefined {
  const all = ALL.exec(text)
  const ofAll = all && ({ start: all.index, text: all[0], mark: 'results' } as const)
  return passages.findLast(isName) ?? ofAll ?? undefined
}

/** Nobody takes back more than that at once. */
const MOST_CLAUSES = 4

/** What a message has ordered last, before it changes its mind: all before that, and that by itself */
function lastOrderIn(
  text: string,
  present: Present,
): { before: string; last: Reading } | undefined {
  const order = ordersSaidIn(text, present).at(-1)!
  const clauses = order.split(CLAUSES)
  const starts = clauses.reduce<number[]>(
    (all, clause) => [...all, order.indexOf(clause, all.at(-1) ?? 0)],
    [],
  )
  for (const start of starts.slice(-MOST_CLAUSES).toReversed()) {
    const last = readingOf(order.slice(start), present)
    if (isOrder(last) && nameIn(last))
      return { before: text.slice(0, text.length - order.length + start), last }
  }
  return undefined
}

/** Whether it does the same to a clip as another order: take it out, or change it */
const isAlike = (one: Reading, other: Reading): boolean =>
  one.subjects.includes('delete') === other.subjects.includes('delete')

/** "The third", "just the roof one", "the roof one instead" */
function onlyNameIn(clause: string, present: Present): string | undefined {
  const name = clause
    .replace(/^(?:(?:just|only|for|about|to|with) )+/i, '')
    .replace(/\W*(?:\b(?:instead|please)\b\W*)?$/i, '')
  if (COMPARED.test(name)) return undefined
  const isNamed = readingOf(name, present).passages.some(
    ({ text, mark }) => text === name && (mark === 'results' || NAMING.test(name)),
  )
  return isNamed || /^(?:the|my|our) (?:[\w'’-]+ ){1,3}one$/i.test(name) ? name : undefined
}

const IT = /\b(?:it|that one|that|them|those)\b/i

/** "No, keep it, but shorter": what is said next of the clip that stays, with its name */
function saidOfSame(next: string, name: string, own: Reading): string | undefined {
  const isOfLook =
    (own.looks.aspect ?? own.looks.length ?? own.passages.find(isLength)) !== undefined
  if (!isOfLook || nameIn(own)) return undefined
  return IT.test(next) ? next.replace(IT, name) : `${name} ${next}`
}

const SENTENCE = /\bthe (sentence|line)\b[^,;.!?]*/i
const ONE_INSTEAD = new RegExp(
  String.raw`\bthe (${[...ORDINALS, 'last'].join('|')}) one (?:out )?instead\b`,
  'i',
)

/** "Cut the line about the cake, no, leave it, the last one instead" is said of another line, and of no clip. */
function otherSentenceIn(order: string, behind: string): string | undefined {
  const found = ONE_INSTEAD.exec(behind)
  return found && SENTENCE.test(order)
    ? order.replace(SENTENCE, `the ${found[1]} $1`) + behind.slice(found.index + found[0].length)
    : undefined
}

const LISTED = /,? (?:and|plus|&) |, /i

/** An order for the other clips that it names; nothing where it names no other */
function withoutName(order: string, names: MarkedPassage[], stems: string[]): string {
  const isMeant = (name: string): boolean => stems.every((stem) => tellingIn(name).includes(stem))
  const others = names.flatMap(({ text }) => text.split(LISTED)).filter((name) => !isMeant(name))
  const [first, last] = [names[0]!, names.at(-1)!]
  return others.length === 0
    ? ''
    : order.slice(0, first.start) +
        others.join(' and ') +
        order.slice(last.start + last.text.length)
}

/** "Swap the roof for the ring. | Leave the roof in, just add the ring": nothing is done to a clip that is to stay after all. */
function leavingNamed({ said, behind }: Change, present: Present): string | undefined {
  const { 0: leaving = '', groups } = LEAVING_NAMED.exec(behind) ?? {}
  const stems = tellingIn(groups?.name ?? '')
  const order = ordersSaidIn(said, present).at(-1)!.split(SENTENCES).at(-1)!
  const { passages } = readingOf(order, present)
  const names = passages.filter(({ mark }) => mark === 'results' || mark === 'unwanted')
  const left = names.find(({ text }) => stems.every((stem) => tellingIn(text).includes(stem)))
  if (stems.length === 0 || !left) return undefined
  const next = behind.slice(leaving.length).replace(GOING_ON, '')
  const others = withoutName(order, names, stems)
  const ofSame = saidOfSame(next, groups!.name!, readingOf(next, present)) ?? next
  return said.slice(0, said.length - order.length) + [others, ofSame].filter(Boolean).join('. ')
}

/** What a message comes to that takes back its last order, or a part of it; nothing where it doesn't */
function corrected(change: Change, present: Present): string | undefined {
  const { said, word, behind } = change
  const whole =
    onlyOfListed(said, behind, present) ??
    countedAnew(said, /make that$/i.test(word) ? `make that ${behind}` : behind, present) ??
    leavingNamed(change, present)
  if (whole !== undefined) return whole
  const order = lastOrderIn(said, present)
  if (!order) return undefined
  const { before, last } = order
  const sentence = otherSentenceIn(last.text, behind)
  if (sentence) return before + sentence
  const { start, text: name } = nameIn(last)!
  const [leaving = ''] = LEAVING.exec(behind) ?? []
  const next = behind.slice(leaving.length).replace(GOING_ON, '')
  const [clause = ''] = next.split(CLAUSES)
  // "Forget that, just the roof" wants no more than what it names.
  const isOnly = leaving !== '' && /^(?:just|only)\b/i.test(clause)
  const other = BESIDE.test(clause) || isOnly ? undefined : onlyNameIn(clause, present)
  if (other) {
    const { text } = last
    const rest = next.slice(next.indexOf(other) + other.length).replace(/^ instead\b/i, '')
    return before + text.slice(0, start) + other + text.slice(start + name.length) + rest
  }
  const [, shape] = ONLY_SHAPE.exec(clause) ?? []
  if (shape && ANY_SHAPE.test(last.text)) {
    const rest = next.slice(next.indexOf(shape) + shape.length)
    return before + last.text.replace(ANY_SHAPE, shape) + rest
  }
  const own = readingOf(next, present)
  const ofSame = leaving ? saidOfSame(next, name, own) : undefined
  if (ofSame) return before + ofSame
  const isOwn = isOrder(own) && nameIn(own) !== undefined
  if (leaving || (!next && /\bno+\b/i.test(word)))
    return isOwn || before.trim() ? before + next : ''
  const isOfClip = !OF_NAMES.test(word) || NAMING.test(next)
  const isInstead = SEVERAL.test(word) || (isAlike(last, own) && isOfClip)
  const isNext = isOwn && nameIn(own)!.mark !== 'kept' && !/^not\b/i.test(next)
  return isInstead && isNext && !BESIDE.test(clause) ? before + next : undefined
}

const AT_START = new RegExp(String.raw`^(?:\W*\b${WORD}\b)*\W*`, 'i')
const GOING_ON = /^[\s.,;:!?…–-]+(?:(?:and|but)\b\s*)?/i

/** "No wait, leave it in. The car one out": what a message says once it has taken back the one before it; nothing where it doesn't */
export function behindTakenBack(text: string): string | undefined {
  const said = text.replace(AT_START, '')
  const [leaving] = LEAVING.exec(said) ?? []
  return leaving && said.slice(leaving.length).replace(GOING_ON, '')
}

/** Whoever says more such words than that only talks. */
const MOST_CHANGES = 12

/**
 * "Drop the ring, actually no, keep it, drop the roof": what a message takes back itself, or corrects by what it says
 * next, was never ordered. Nothing is left of a message that takes back all of it.
 */
export function withMindChanged(text: string, present: Present): string {
  const quotes = quotedIn(text)
  const changes = [...text.matchAll(CHANGES)]
  if (changes.length > MOST_CHANGES || scriptIn(text) !== undefined) return text
  for (const { index, 0: all, 1: word = '', 2: gap = '' } of changes) {
    const isQuoted = quotes.some(({ start, end }) => start <= index && index < end)
    const change = { said: text.slice(0, index), word, gap, behind: text.slice(index + all.length) }
    const isApart = /[.,;:!?…–-]/.test(all.slice(0, all.indexOf(word)))
    if (isQuoted || !mayRetract(change, isApart)) continue
    const next = corrected(change, present)
    if (next !== undefined) return withMindChanged(next, present)
  }
  return text
}
