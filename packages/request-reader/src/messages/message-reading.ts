import { type Group, groupsIn, type Told } from '../groups.ts'
import { tokensIn } from '../tokens.ts'
import { messageNetworks } from './message-networks.ts'
import type { Present } from './present.ts'

/** What somebody does with a message, in the order of the training. */
const ACTS = [
  'change',
  'more',
  'others',
  'tool',
  'order',
  'go',
  'price',
  'place',
  'state',
  'ask',
  'chat',
  'summary',
  'teaser',
  'edit',
  'clips',
] as const
export type Act = (typeof ACTS)[number]

/** What else it tells: a shape, a way, or what it is about. They come behind the acts. */
const SUBJECTS = [
  'upright',
  'wide',
  'square',
  'fast',
  'professional',
  'tight',
  'slow',
  'back',
  'words',
  'captions',
  'given',
  'title',
  'frame',
  'cut',
  'delete',
  'join',
  'sequence',
  'sound',
  'ways',
  'again',
  'later',
  'private',
  'best',
  'post',
  'able',
  'half',
] as const
export type Subject = (typeof SUBJECTS)[number]

/** What words count for, in the order of the training. */
const MARKS = [
  'none',
  'count',
  'further',
  'length',
  'most',
  'least',
  'longer',
  'shorter',
  'from',
  'leftOut',
  'results',
  'kept',
  'wanted',
  'unwanted',
  'some',
  'other',
] as const
export type Mark = Exclude<(typeof MARKS)[number], 'none'>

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
  /** How likely all of it is read right. */
  likelihood: number
}

const LIKELY = 0.5
/** Who writes more says what is wanted at the start or the end. */
const MOST_WORDS = 300

const productOf = (numbers: number[]): number =>
  numbers.reduce((product, number) => product * number, 1)

const likeliestOf = (likelihoods: number[]): number => likelihoods.indexOf(Math.max(...likelihoods))

/** A figure that is probably nothing may be something: better a doubt too many than a wish too few. */
const NOTHING = { figure: 0.6, word: 0.5 }

const labelOf = (word: string, [none = 0, ...others]: number[]): number =>
  none > (/^\d/.test(word) ? NOTHING.figure : NOTHING.word) ? 0 : 1 + likeliestOf(others)

const OPPOSITES: Partial<Record<Mark, Mark>> = {
  from: 'leftOut',
  leftOut: 'from',
  wanted: 'unwanted',
  unwanted: 'wanted',
}

/** Whether it is a limit, or counts further ones, is a smaller doubt. */
const ALIKE: Mark[][] = [
  ['length', 'most', 'least'],
  ['count', 'further', 'some'],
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

const TOPICS = new Set([MARKS.indexOf('wanted'), MARKS.indexOf('unwanted')])
/** From here on, the next word belongs to a topic that has begun: "the new warehouse". */
const GOING_ON = 0.25
const OF_FILM = new Set([MARKS.indexOf('from'), MARKS.indexOf('leftOut')])

/** Of "15 seconds" and of "minute 3", both words count for the same, and so do those of a topic. */
function inWholeParts(told: Told[]): Told[] {
  const whole: Told[] = []
  for (const token of told) {
    const before = whole.at(-1)?.likeliest ?? 0
    const isUnit = token.likeliest > 0 && UNIT.test(token.text)
    const isPoint = OF_FILM.has(before) && /^\d/.test(token.text)
    const isGoingOn =
      TOPICS.has(before) && /\p{L}/u.test(token.text) && token.likelihoods[before]! >= GOING_ON
    const isSame = before > 0 && (isUnit || isPoint || isGoingOn)
    whole.push(isSame ? { ...token, likeliest: before } : token)
  }
  return whole
}

/** Of each of these, a message wants one. */
const CHOICES: Subject[][] = [
  ['upright', 'wide', 'square'],
  ['fast', 'professional'],
  ['tight', 'slow'],
]
/** What is done to a finished clip by hand. */
const BY_HAND = SUBJECTS.slice(SUBJECTS.indexOf('words'), SUBJECTS.indexOf('ways'))

function subjectsIn(tells: number[], isByHand: boolean): Subject[] {
  const likeliest = (subjects: readonly Subject[]): Subject =>
    subjects[likeliestOf(subjects.map((each) => tells[SUBJECTS.indexOf(each)]!))]!
  const told = SUBJECTS.filter((subject, at) => {
    const others = CHOICES.find((each) => each.includes(subject))
    return tells[at]! >= LIKELY && (!others || likeliest(others) === subject)
  })
  return isByHand && told.length === 0 ? [likeliest(BY_HAND)] : told
}

/** What is wrong with a clip is mended by hand, or else another takes its place. */
function withoutRival(acts: Act[], does: number[]): Act[] {
  const [byHand, another] = [ACTS.indexOf('tool'), ACTS.indexOf('others')]
  const rival = does[byHand]! > does[another]! ? 'others' : 'tool'
  return acts.includes('tool') && acts.includes('others')
    ? acts.filter((act) => act !== rival)
    : acts
}

/** What a message does to what there is; nothing where no word of it is known. */
export function messageReadingOf(text: string, present: Present): MessageReading | undefined {
  const all = tokensIn(text)
  const tokens =
    all.length > MOST_WORDS ? [...all.slice(0, MOST_WORDS / 2), ...all.slice(-MOST_WORDS / 2)] : all
  const words = tokens.map((token) => token.text)
  const likelihoods = messageNetworks.likelihoodsOf(words, present)
  if (!likelihoods) return undefined
  const { acts, marks } = likelihoods
  const told = tokens.map((token, at): Told => ({
    ...token,
    likelihoods: marks[at]!,
    likeliest: labelOf(token.text, marks[at]!),
  }))
  const [does, tells] = [acts.slice(0, ACTS.length), acts.slice(ACTS.length)]
  const meant = ACTS.filter((_, at) => does[at]! >= LIKELY)
  const known = withoutRival(meant.length > 0 ? meant : [ACTS[likeliestOf(does)]!], does)
  return {
    acts: known,
    subjects: subjectsIn(tells, known.includes('tool')),
    passages: groupsIn(text, inWholeParts(told)).map(passageOf),
    likelihood: productOf([
      ...marks.map((likelihoods) => Math.max(...likelihoods)),
      ...acts.map((likelihood) => Math.max(likelihood, 1 - likelihood)),
    ]),
  }
}
