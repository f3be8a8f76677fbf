import { type Group, groupsIn, type Told } from '../groups.ts'
import { type Token, tokensIn } from '../tokens.ts'
import { likelihoodsOf } from './likelihoods.ts'
import {
  type Act,
  ACTS,
  CHOICES,
  KINDS,
  type Mark,
  MARKS,
  type Subject,
  SUBJECTS,
} from './meanings.ts'
import type { Present } from './present.ts'

const STRUCK = MARKS.indexOf('struck')

export type MarkedPassage = {
  mark: Mark
  text: string
  start: number
  /** How sure it is, from 0 to 1. */
  likelihood: number
  /** How likely it means the opposite: that what seems wanted is to stay out. */
  contrary: number
}

export type MessageReading = {
  acts: Act[]
  subjects: Subject[]
  passages: MarkedPassage[]
  /** What the plan is no longer about */
  struck: string[]
  /** How likely all of it is read right. */
  likelihood: number
  leastSure?: LeastSure
}

/** The words of which it is least sure what they count for, and how all is marked if they count for the next likeliest. */
type LeastSure = { words: string; passages: MarkedPassage[] }

const LIKELY = 0.5
/** Who writes more says what is wanted at the start or the end. */
const MOST_WORDS = 600

const productOf = (numbers: number[]): number =>
  numbers.reduce((product, number) => product * number, 1)

const likeliestOf = (likelihoods: number[]): number => likelihoods.indexOf(Math.max(...likelihoods))

/** A figure that is probably nothing may be something: better a doubt too many than a wish too few. */
const NOTHING = { figure: 0.6, word: 0.5 }

const labelOf = (word: string, [none = 0, ...others]: number[]): number =>
  none > (/^\d/.test(word) ? NOTHING.figure : NOTHING.word)
    ? 0
    : 1 + likeliestOf(others.slice(0, STRUCK - 1))

const OPPOSITES: Partial<Record<Mark, Mark>> = {
  from: 'leftOut',
  leftOut: 'from',
  wanted: 'unwanted',
  unwanted: 'wanted',
}

/** Whether it is a limit, or counts further ones, is a smaller doubt. */
const ALIKE: Mark[][] = [
  ['length', 'most', 'least'],
  ['count', 'further', 'some', 'each'],
]

function passageOf({ likeliest, text, start, likelihoodOf }: Group): MarkedPassage {
  const mark = MARKS[likeliest] as Mark
  const opposite = OPPOSITES[mark]
  const contrary = opposite ? likelihoodOf(MARKS.indexOf(opposite)) : 0
  const alike = ALIKE.find((marks) => marks.includes(mark)) ?? [mark]
  const likelihood = alike.reduce((sum, each) => sum + likelihoodOf(MARKS.indexOf(each)), 0)
  return { mark, text, start, likelihood, contrary }
}

const UNIT = /^(?:s|secs?|seconds?|m|mins?|minutes?|hours?)$/i

const PHRASES = new Set(
  (['wanted', 'unwanted', 'other'] as const).map((mark) => MARKS.indexOf(mark)),
)
/** From here on, the next word belongs to a phrase that has begun: "the new warehouse". */
const GOING_ON = 0.25
/** From here on, "3" counts clips also right behind "from the second half". */
const SURE = 0.8
const OF_FILM = new Set([MARKS.indexOf('from'), MARKS.indexOf('leftOut')])

/** "Forty-five", "R&D" and "AC/DC", but not "dogs/cats" */
const isWithin = (sign: string, before: string, after: string): boolean =>
  sign === '-' || sign === '&' || (sign === '/' && /^\p{Lu}+$/u.test(before + after))

/** "Thirty to forty-five" ends with one number. */
function inWholeWords(told: Told[]): Told[] {
  const whole = [...told]
  for (const [at, sign] of told.entries()) {
    const before = whole[at - 1]
    // "C++" and "C#"
    const isEnd = /^[+#]$/.test(sign.text) && before?.end === sign.start
    if (isEnd && /[\p{L}+]$/u.test(before.text))
      whole[at] = { ...before, text: sign.text, start: sign.start, end: sign.end }
  }
  for (let at = told.length - 2; at > 0; at--) {
    const [before, sign, after] = [whole[at - 1]!, whole[at]!, whole[at + 1]!]
    const isOneWord =
      isWithin(sign.text, before.text, after.text) &&
      before.end === sign.start &&
      after.start === sign.end
    // The "A" of "M&A" is no article.
    const likeliest = after.likeliest || (sign.text === '-' ? 0 : before.likeliest)
    if (!isOneWord || before.likeliest === 0 || likeliest === 0) continue
    const word = [before, sign, after].map((token) => ({ ...token, likeliest }))
    whole.splice(at - 1, 3, ...word)
  }
  return whole
}

/** Of "15 seconds" and of "minute 3", both words count for the same, and so do those of a topic. */
function inWholeParts(told: Told[]): Told[] {
  const whole: Told[] = []
  for (const token of told) {
    const before = whole.at(-1)?.likeliest ?? 0
    const isUnit = token.likeliest > 0 && UNIT.test(token.text)
    const isSure = token.likeliest > 0 && token.likelihoods[token.likeliest]! >= SURE
    const isPoint = OF_FILM.has(before) && /^\d/.test(token.text) && !isSure
    const isGoingOn =
      PHRASES.has(before) && /\p{L}/u.test(token.text) && token.likelihoods[before]! >= GOING_ON
    const isSame = before > 0 && (isUnit || isPoint || isGoingOn)
    whole.push(isSame ? { ...token, likeliest: before } : token)
  }
  return whole
}

function subjectsIn(tells: number[], acts: Act[], isMarked: boolean): Subject[] {
  const likeliest = (subjects: readonly Subject[]): Subject =>
    subjects[likeliestOf(subjects.map((each) => tells[SUBJECTS.indexOf(each)]!))]!
  const told = SUBJECTS.filter((subject, at) => {
    const others = CHOICES.find((each) => each.includes(subject))
    return tells[at]! >= LIKELY && (!others || likeliest(others) === subject)
  })
  const { kinds = [], least = 0 } =
    KINDS.find((kind) => kind.acts.some((act) => acts.includes(act))) ?? {}
  // Who wants a change and marks none speaks of something.
  const isTold =
    kinds.some((kind) => told.includes(kind)) ||
    (acts[0] === 'change' && (isMarked || told.length > 0))
  if (kinds.length === 0 || isTold) return told
  const kind = likeliest(kinds)
  return tells[SUBJECTS.indexOf(kind)]! >= least ? [...told, kind] : told
}

/** What is wrong with a clip is mended by hand, or else another takes its place. */
function withoutRival(acts: Act[], does: number[]): Act[] {
  const [byHand, another] = [ACTS.indexOf('tool'), ACTS.indexOf('others')]
  const rival = does[byHand]! > does[another]! ? 'others' : 'tool'
  return acts.includes('tool') && acts.includes('others')
    ? acts.filter((act) => act !== rival)
    : acts
}

/** A piece of a plan goes as a whole. */
const isStruck = (words: number[][]): boolean =>
  words.reduce((sum, likelihoods) => sum + likelihoods[STRUCK]!, 0) > LIKELY * words.length

/** Below this, a word may count for something else, and below the other, so may its neighbour. */
const UNSURE = { word: 0.65, neighbour: 0.8 }

/** The first and the last of them. */
function leastSureIn(tokens: Token[], marks: number[][]): [number, number] | undefined {
  const sure = marks.map((likelihoods) => Math.max(...likelihoods))
  const least = sure.indexOf(Math.min(...sure))
  if (sure[least]! >= UNSURE.word) return undefined
  const isDoubted = (at: number): boolean =>
    at >= 0 &&
    at < tokens.length &&
    sure[at]! < UNSURE.neighbour &&
    /[\p{L}\p{N}]/u.test(tokens[at]!.text)
  let [first, last] = [least, least]
  while (isDoubted(first - 1)) first--
  while (isDoubted(last + 1)) last++
  return [first, last]
}

/** What words count for, if not for what most of them seem to. */
function nextLikeliestOf(words: Told[]): number {
  const together = MARKS.slice(0, STRUCK).map((_, mark) =>
    words.reduce((sum, { likelihoods }) => sum + likelihoods[mark]!, 0),
  )
  const likeliest = likeliestOf(together)
  return likeliestOf(together.map((each, mark) => (mark === likeliest ? 0 : each)))
}

const passagesIn = (text: string, told: Told[]): MarkedPassage[] =>
  groupsIn(text, inWholeParts(inWholeWords(told))).map(passageOf)

function leastSureOf(text: string, told: Told[], marks: number[][]): LeastSure | undefined {
  const range = leastSureIn(told, marks)
  if (!range) return undefined
  const [first, last] = range
  const likeliest = nextLikeliestOf(told.slice(first, last + 1))
  const otherwise = told.map((each, at) =>
    at >= first && at <= last ? { ...each, likeliest } : each,
  )
  return {
    words: text.slice(told[first]!.start, told[last]!.end),
    passages: passagesIn(text, otherwise),
  }
}

/** What a message does to what there is; nothing where no word of it is known. */
export function messageReadingOf(text: string, present: Present): MessageReading | undefined {
  const all = tokensIn(text)
  const tokens =
    all.length > MOST_WORDS ? [...all.slice(0, MOST_WORDS / 2), ...all.slice(-MOST_WORDS / 2)] : all
  const words = tokens.map((token) => token.text)
  const likelihoods = likelihoodsOf(words, present)
  if (!likelihoods) return undefined
  const { acts, marks, planned } = likelihoods
  const struck = (present.about ?? []).filter((_, at) => isStruck(planned[at]!))
  const told = tokens.map((token, at): Told => ({
    ...token,
    likelihoods: marks[at]!,
    likeliest: labelOf(token.text, marks[at]!),
  }))
  const [does, tells] = [acts.slice(0, ACTS.length), acts.slice(ACTS.length)]
  const meant = ACTS.filter((_, at) => does[at]! >= LIKELY)
  const known = withoutRival(meant.length > 0 ? meant : [ACTS[likeliestOf(does)]!], does)
  const passages = passagesIn(text, told)
  return {
    acts: known,
    subjects: subjectsIn(tells, known, passages.length > 0),
    passages,
    struck,
    leastSure: leastSureOf(text, told, marks),
    likelihood: productOf([
      ...marks.map((likelihoods) => Math.max(...likelihoods)),
      ...acts.map((likelihood) => Math.max(likelihood, 1 - likelihood)),
    ]),
  }
}
