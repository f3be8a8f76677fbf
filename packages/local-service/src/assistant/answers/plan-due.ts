import type { MarkedPassage } from '../../requests/index.ts'
import { wantsMoneyBack } from '../questions/questions-asked.ts'
import { changesPlan, isOfTools, type Latest, type Wish } from '../wish/wish.ts'

/** Whoever misses something in finished clips, or wants their money back, is sold nothing. */
export const isComplaint = ({ missed, said }: Latest, isDone: boolean): boolean =>
  missed !== undefined || (isDone && wantsMoneyBack(said))

/** Whether a plan has to be made anew: also where only files were sent. */
export const isChanged = ({ latest, isDone = false }: Wish): boolean => {
  if (!latest) return true
  // "The first version was better": it is still there.
  const { subjects, looks } = latest.said
  const isThere = isDone && !latest.isChange && subjects.includes('back') && !looks.aspect
  const isOver = isThere || isComplaint(latest, isDone) || isOfTools(latest, isDone)
  return changesPlan(latest.acts) && !isOver
}

export const isYes = (latest?: Latest): boolean =>
  latest !== undefined && latest.acts.includes('go') && !latest.acts.includes('chat')

/** "Yes, go ahead" wants to see the plan once more, and so does the button that says so. */
export function isAgreed(wish: Wish): boolean {
  const { latest, isDone } = wish
  if (!latest || isChanged(wish)) return false
  return latest.said.isAgain ?? (!isDone && isYes(latest))
}

const ANY = /\b(?:best|strongest|highlights|any\w*|whatever)\b/i
const NAMING = new Set<MarkedPassage['mark']>(['wanted', 'from', 'count', 'further', 'results'])

/** Whoever names nothing else than what nobody talks about is sold nothing else either. */
export function isWithoutTopic({ isTopicLost = false, latest }: Wish): boolean {
  const { text = '', passages = [] } = latest?.said ?? {}
  return isTopicLost && !ANY.test(text) && !passages.some(({ mark }) => NAMING.has(mark))
}
