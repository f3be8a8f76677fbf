import { messageLineOf, readingOf } from '../../requests/index.ts'
import { PROJECT_HEADER } from '../conversation/latest-text.ts'
import { presentOf } from './clips-spoken-of/present.ts'
import { isPutTogether } from './clips-together/put-together.ts'
import type { Facts } from './facts.ts'
import { wishForOne } from './finished-clips/plan-for-some.ts'
import { placesNamed } from './named-clips/named-clips.ts'
import { takenOut } from './offers/chosen-clips.ts'
import { asLeft, presentIn, withMessage } from './order-wish.ts'
import { withSequence } from './sequence/with-sequence.ts'
import { wantsOthers, type Wish } from './wish.ts'

export const besideChange = (wish: Wish): Wish | undefined =>
  wish.baseProject ? wish.beside : wish

/** A change of one project, or what somebody wants beside it. */
export function wishAboutProject(
  earlier: Wish,
  header: RegExpExecArray,
  text: string,
  facts: Facts,
): Wish {
  const projectId = header[1]!
  const beside = besideChange(earlier)
  // "It" is the one that is open.
  const place = beside?.results?.projectIds.indexOf(projectId) ?? -1
  const spokenOf = place >= 0 ? [place] : undefined
  const next = beside?.goal ? withMessage({ ...beside, spokenOf }, text, facts) : undefined
  if (next?.isArranged) return next
  const isDeleted = next?.latest?.isOfUnknown && next.latest.said.subjects.includes('delete')
  if (isDeleted && place >= 0) return withMessage(beside!, takenOut(place), facts)
  const { acts = [], said } = next?.latest ?? {}
  // "Put this in too" wants no further clip, and "another headline" no other one.
  const isNamed = said && said.passages.length > 0
  const isOfOthers = acts.includes('others') && said?.subjects.length === 0
  if (next && (isOfOthers || (isNamed && wantsOthers({ acts })))) return next
  const there = beside?.isDone ? asLeft(beside) : beside?.before
  const inOtherLook = there && wishForOne(there, projectId, text, facts)
  if (inOtherLook) return inOtherLook
  // "Make it shorter"
  if (next?.open === 'changed') return next
  const baseProject = { projectId, revision: Number(header[2]) }
  return { request: text, links: [], baseProject, beside, latest: next?.latest }
}

/** Whoever writes of no project means all of them, unless they say yes to an open plan for one. */
export function wishOfAll(wish: Wish, text: string, facts: Facts): Wish {
  if (!wish.baseProject || !wish.beside?.goal) return wish
  const isOpen = wish.goal !== undefined && !wish.isDone
  const { acts } = readingOf(messageLineOf(text), presentOf(wish.beside, facts).present)
  return isOpen && acts.includes('go') ? wish : wish.beside
}

/** All clips beside the one that is open, of which a message is written, and what that says */
function besideOpen(wish: Wish, written: string) {
  const [header = '', projectId = ''] = PROJECT_HEADER.exec(written) ?? []
  const all = besideChange(wish)
  const made = all?.isDone ? all : all?.before
  const open = made?.results?.projectIds.indexOf(projectId) ?? -1
  if (!all || !made?.results || open < 0) return undefined
  const there: Wish = { ...all, spokenOf: [open] }
  return { there, made, results: made.results, open, header, text: written.slice(header.length) }
}

/** "Start with the goat" is said of what the open clip shows. */
const WITHIN = /\b(?:start|begin|open|end|finish|clos|lead)\w*\b/i

/** "And the goat one first": beside an open clip, too, that orders all of them. Nothing where a message tells no such order. */
export function orderedBesideOpen(
  wish: Wish,
  written: string,
  facts: Facts,
  wishAfter: (there: Wish, text: string) => Wish,
): Wish | undefined {
  const beside = besideOpen(wish, written)
  if (!beside || WITHIN.test(beside.text)) return undefined
  const { there, results, open, header, text } = beside
  if (isPutTogether(results.projectIds[open]!, facts)) return undefined
  return withSequence(there, text, facts, (next, rest) => wishAfter(next, `${header}${rest}`))
}

/** Whoever names other clips than the one that is open speaks of all: "make the second one square" */
export function ofOthersNamed(wish: Wish, written: string, facts: Facts) {
  const beside = besideOpen(wish, written)
  if (!beside) return undefined
  const { there, made, results, open, text } = beside
  const { passages } = readingOf(messageLineOf(text), presentIn(made, facts))
  // What is only said in another clip may be meant of this one.
  const clips = { ...results, spokenOf: [open] }
  const named = passages.flatMap((each) =>
    each.mark === 'results' ? placesNamed(each.text, clips) : [],
  )
  return named.some((at) => at !== open) ? { wish: there, text } : undefined
}
