import { wordsIn } from '../english/words.ts'
import type { Act, Reading } from '../requests/index.ts'
import { REPLIES } from './replies.ts'

const REFUND =
  /\b(?:refund\w*|(?:credits?|money|something) back|support|complain\w*|rip(?:ped)?[- ]?off|scam|waste of (?:money|credits))\b/i
/** But not "a clip about the refund" */
export function wantsMoneyBack({ text, passages }: Reading): boolean {
  const { index = -1 } = REFUND.exec(text) ?? {}
  const isTopic = passages.some(
    ({ mark, start, text: { length } }) =>
      (mark === 'wanted' || mark === 'unwanted') && index >= start && index < start + length,
  )
  return index >= 0 && !isTopic
}

const ALONE = /\b(?:by (?:it|them)sel\w+|on (?:its|their) own|automatic\w*)\b/i
/** Whichever kind of question about money the networks take it for */
const OF_MONEY: [RegExp, string][] = [
  // "What if it crashes, do I still pay?"
  [
    /\b(?:if|when|suppose|in case)\b[^.?!]*\b(?:work|fail\w*|crash\w*|stop\w*|cancel\w*|break\w*|broken?|wrong|bad(?:ly)?|awful|rubbish|(?:un|not )happy|(?:don'?t|not) like)\b/i,
    'refund',
  ],
  [/[$£€]|\b(?:euros?|dollars?|pounds?|real money)\b/i, 'money'],
  [/\b(?:invoices?|receipts?|cards?|subscri\w+|paypal|vat)\b/i, 'billing'],
  [/\bwhat(?:'?s| is| are)? (?:an? )?credits?\b/i, 'credit'],
  [/\b(?:immediately|(?:straight|right) away|at once)\b/i, 'charged'],
  [/\b(?:gone|lost|wasted?)\b/i, 'refund'],
]

/** Beside an order, what was paid before is taken for the price of what is ordered. */
const OF_PRICE: [RegExp, string][] = [
  ...OF_MONEY,
  [
    /\b(?:(?:so|thus) far|(?:by|until|till|up to) now)\b|\bcredits?\b[^.?!]*\bleft\b|\b(?:did|have|has)\b[^.?!]*\b(?:cost|spent|paid)\b/i,
    'paid',
  ],
]

/** The networks tell a kind of question, and its words what exactly is asked: the first that fit. */
const BY_WORDS: Record<string, [RegExp, string][]> = {
  price: OF_PRICE,
  again: OF_PRICE,
  half: OF_PRICE,
  paid: [
    ...OF_MONEY,
    [/\bprices?\b|\bfor (?:the|each|every) (?:clips?|minutes?|seconds?)\b/i, 'price'],
    [/\b(?:list\w*|history|overview|somewhere|where)\b/i, 'listed'],
    // "When do I pay?", but not "what have I paid by now?"
    [
      /^(?!.*\b(?:how (?:much|many)|(?:so|thus) far|(?:by|until|till|up to) now|total|left)\b).*\b(?:when|now|before|after|moment|already)\b/i,
      'charged',
    ],
  ],
  post: [[/\b(?:when|times?|hours?|days?|often|week\w*|\w+days?|mornings?|evenings?)\b/i, 'hours']],
  // Where the networks tell no kind at all
  ask: [
    [/\b(?:planned|scheduled) posts?\b/i, 'awake'],
    [/\bworth\b|\bwhich (?:parts?|bits?|moments?|scenes?)\b/i, 'best'],
  ],
  place: [[/\bpost(?:s|ed)?\b|\bgo(?:es)? out\b/i, 'schedule']],
  publish: [[ALONE, 'alone']],
  wait: [[/\b(?:schedul\w*|post(?:s|ed|ing)?)\b/i, 'awake']],
  schedule: [
    [/\b(?:laptop|computer|machine|pc|mac|offline|closed?|shut|running|open)\b/i, 'awake'],
    [ALONE, 'alone'],
    [/\b(?:calendar|overview|list|where|see|which)\b/i, 'calendar'],
  ],
}

/** Whoever asks for several of these is told the first: it says enough of the others. */
const OF_CREDITS = ['refund', 'listed', 'charged', 'paid']
const OF_POSTING = ['awake', 'alone', 'calendar', 'schedule', 'publish', 'post']

/** What an act asks for where nobody can tell more */
const ROUGHLY: Partial<Record<Act, string>> = {
  price: 'price',
  place: 'place',
  state: 'wait',
  ask: 'ask',
}

/** Whoever asks so briefly asks about the word itself: "what is a hook?" */
const MOST_OF_TERM = 6

/** "Do the clips have captions?" is about one of them, and "is a teaser a clip?" about both. */
function termsIn(text: string): string[] {
  const named = Object.keys(REPLIES.terms).filter((start) =>
    new RegExp(String.raw`\b(?:${start})`, 'i').test(text),
  )
  return /\b(?:difference|same|and|or|vs)\b/i.test(text) ? named : named.slice(0, 1)
}

const ANSWERED = new Set([...Object.keys(REPLIES.answers), ...Object.keys(REPLIES.terms)])

/** What one question asks, or a message with one. */
function kindsIn(reading: Reading, isSure: boolean): string[] {
  const { text, acts, subjects } = reading
  if (wantsMoneyBack(reading)) return ['refund']
  const exactly = (kind: string): string[] =>
    kind === 'term'
      ? termsIn(text)
      : [BY_WORDS[kind]?.find(([words]) => words.test(text))?.[1] ?? kind]
  const told = subjects.flatMap(exactly)
  const sure = told.filter((kind) => kind !== 'able' && ANSWERED.has(kind))
  if (sure.length > 0) return sure
  const rough = acts
    .flatMap((act) => (ROUGHLY[act] ? exactly(ROUGHLY[act]) : []))
    .filter((kind) => ANSWERED.has(kind))
  // What its words tell is no guess.
  if (isSure) return rough.filter((kind) => !Object.values(ROUGHLY).includes(kind))
  if (rough.length > 0 || !acts.includes('ask')) return rough
  const terms = wordsIn(text).length <= MOST_OF_TERM ? termsIn(text) : []
  return terms.length > 0 || !told.includes('able') ? terms : ['able']
}

/** What a message asks, by the names of the answers, in its order; `isSure` leaves out mere guesses. */
export function questionsIn(said: Reading, isSure: boolean): string[] {
  const asked = (said.questions ?? [said]).flatMap((reading) => kindsIn(reading, isSure))
  return [OF_CREDITS, OF_POSTING].reduce(
    (left, alike) => {
      const first = alike.find((kind) => left.includes(kind))
      return left.filter((kind) => kind === first || !alike.includes(kind))
    },
    [...new Set(asked)],
  )
}
