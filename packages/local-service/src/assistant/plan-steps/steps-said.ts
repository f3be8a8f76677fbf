import { tellingStemsIn } from '../../english/words.ts'
import { numbersIn } from '../../requests/index.ts'

/** How many plans somebody goes back, or forward where that is above zero, and what else they say then */
export type Step = { by: number; rest: string }

/** What people say of a plan as a whole, and of nothing that it holds */
export const OF_PLANS = new Set(
  tellingStemsIn(`plan proposal go back return revert restore redo undo forward step change message correction
    last previous earlier before former old older original first later newer newest latest one
    two three four five few couple once now time version forget ignore cancel scrap get take
    bring give show see make let let's use keep want need like love prefer better best good nice
    great fine right perfect worse worst bad wrong that's i'd yes yeah no nah nope ok okay sure
    sorry oh oops ugh hm hmm please pls plz u thank thanks wait actually instead rather mind tbh`),
)
const PLAN = String.raw`\b(?:plan|proposal)\b`
const CHANGE = String.raw`\b(?:steps?|changes?|messages?|corrections?)\b`
const AT_FIRST = /\b(?:first|original)\b/i
const NEWEST = /\b(?:newest|latest)\b/i
const BACK = new RegExp(
  [
    String.raw`\b(?:undo|revert)\b`,
    String.raw`\b(?:go back|(?:take|get) (?:that|this) back)\b`,
    String.raw`\b(?:back|return|restore)\b.*(?:${PLAN}|${CHANGE})`,
    String.raw`(?:${PLAN}|${CHANGE}).*\b(?:before|back)\b`,
    String.raw`\b(?:forget|ignore|cancel|scrap)\b.*${CHANGE}`,
    String.raw`\b(?:previous|earlier|former|older?|first|original) ${PLAN}`,
  ].join('|'),
  'i',
)
const FORWARD = new RegExp(
  String.raw`\b(?:redo|forward)\b|\b(?:later|newer|newest|latest) ${PLAN}`,
  'i',
)
export const namesPlan = (text: string): boolean => new RegExp(PLAN, 'i').test(text)

const CLAUSES = /(?<=[.!?:;,–\n])\s+|\s+(?=(?:and|but|then|just|only)\b)/i

const isOfPlans = (clause: string): boolean =>
  tellingStemsIn(clause).every((stem) => OF_PLANS.has(stem))

/** How far a clause goes that speaks of nothing but plans */
function stepsOf(clause: string): number {
  const [count = 1] = numbersIn(clause)
  if (FORWARD.test(clause)) return NEWEST.test(clause) ? Infinity : count
  return BACK.test(clause) ? -(AT_FIRST.test(clause) ? Infinity : count) : 0
}

/**
 * "No, that's worse. Back to the plan before the last two": what is said before that is said of what is taken back, and
 * what follows is said of the plan that is there then.
 */
export function stepIn(text: string): Step | undefined {
  const clauses = text.split(CLAUSES)
  const steps = clauses.map((clause) => (isOfPlans(clause) ? stepsOf(clause) : 0))
  const at = steps.findLastIndex((by) => by !== 0)
  if (at < 0) return undefined
  const left = clauses.slice(at + 1)
  return { by: steps[at]!, rest: left.every(isOfPlans) ? '' : left.join(' ') }
}
