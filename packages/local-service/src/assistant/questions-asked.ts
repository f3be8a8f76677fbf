import type { Act, Reading } from '../requests/index.ts'

const REFUND = /\brefund|\b(?:credits?|money|something) back\b/i
const ALONE = /\b(?:by (?:it|them)sel\w+|on (?:its|their) own|automatic\w*)\b/i

/** The networks tell a kind of question, and its words what exactly is asked: the first that fit. */
const BY_WORDS: Record<string, [RegExp, string][]> = {
  price: [[REFUND, 'refund']],
  again: [[REFUND, 'refund']],
  paid: [
    [REFUND, 'refund'],
    [/\b(?:list\w*|history|overview|invoices?|receipts?|somewhere|where)\b/i, 'listed'],
    // "When do I pay?", but not "how much have I spent by now?"
    [
      /^(?!.*\b(?:how (?:much|many)|so far|total|left)\b).*\b(?:when|now|straight|at once|before|after|moment|already)\b/i,
      'charged',
    ],
  ],
  post: [[/\b(?:when|times?|hours?|days?|often|week\w*|mornings?|evenings?)\b/i, 'hours']],
  publish: [[ALONE, 'alone']],
  schedule: [
    [/\b(?:laptop|computer|pc|mac|offline|closed?|shut|running|open)\b/i, 'awake'],
    [ALONE, 'alone'],
    [/\b(?:calendar|overview|list|where|see|which)\b/i, 'calendar'],
  ],
}

/** Whoever asks for several of these is told the first: it says enough of the others. */
const OF_CREDITS = ['refund', 'listed', 'charged', 'paid', 'again']
const OF_POSTING = ['awake', 'alone', 'calendar', 'schedule', 'publish', 'post']
const toldOnce = (kinds: string[]): string[] =>
  [OF_CREDITS, OF_POSTING].reduce((left, alike) => {
    const first = alike.find((kind) => left.includes(kind))
    return left.filter((kind) => kind === first || !alike.includes(kind))
  }, kinds)

/** What an act asks for where none of the finer kinds is told. */
const ROUGHLY: [Act, string, string[]][] = [
  ['price', 'price', [...OF_CREDITS, 'half', 'cheaper', 'ways']],
  ['place', 'place', [...OF_POSTING, 'hours', 'private']],
  ['state', 'wait', ['start', 'number', 'later', 'awake']],
]

/** What a message surely asks about, and what it roughly asks beside that. */
export function questionsIn({ text, acts, subjects }: Reading): Record<'sure' | 'rough', string[]> {
  const exactly = (kind: string): string =>
    BY_WORDS[kind]?.find(([words]) => words.test(text))?.[1] ?? kind
  const told = subjects.filter((subject) => subject !== 'able').map(exactly)
  const sure = toldOnce([...new Set(told)])
  const rough = ROUGHLY.flatMap(([act, kind, finer]) =>
    acts.includes(act) && !finer.some((each) => sure.includes(each)) ? exactly(kind) : [],
  )
  return { sure, rough }
}
