import { type MarkedPassage, type Reading, SHAPE } from '../../../../requests/index.ts'
import { isOfClip } from '../../marked.ts'
import type { Wish } from '../../wish.ts'
import { plannedBy } from '../there/planned.ts'
import type { SureChange } from './sure-changes.ts'

/** "I never said that the tiger should go" */
const DENYING =
  /\b(?:never|didn['’]?t|did not)\b(?: \p{L}+)? (?:said|say|mean|meant|told|tell)\b[^.!?;]*$/iu
/** "The tiger has to stay" */
const STAYING = /^(?: (?:should|must|can|could|will|has to|have to|is to))? stays?\b/i

/** "No, don't shorten the fog one" */
export const FORBIDDING =
  /\b(?:don['’]?t|do not|no need to|need(?:n['’]?t| not)(?: to)?|stop) (?:shorten|lengthen|cut|change|touch|crop|trim|replace|swap|resize)\w*\b/i

/** "Doesn't need", "no need for" */
export const NEEDLESS = /\b(?:(?:do(?:es)?(?:n['’]?t| not)|no) need|need(?:n['’]?t| not| no))\b/i
/** "Leave the dune alone after all" */
export const LEFT_ALONE =
  /\b(?:leave|keep)\b[^.!?;,]* (?:alone|untouched|as (?:it|they) (?:is|are|was|were))\b/i
const LOOK = new RegExp(String.raw`\b(?:version|short|long|${SHAPE}|chang)`, 'i')

/** "The window doesn't need a short version": nobody wants a clip gone of which a plan makes too much. */
function isNeedless(text: string, { start }: MarkedPassage): boolean {
  const [before = ''] = /[^.!?;,]*$/.exec(text.slice(0, start)) ?? []
  const [behind = ''] = /^[^.!?;,]*/.exec(text.slice(start)) ?? []
  return NEEDLESS.test(before + behind) && LOOK.test(before + behind)
}

/** A correction of a plan, with all clips as kept of which it takes back what the plan does */
export function withTakenBack(said: Reading): Reading {
  const { text, passages } = said
  const isTakenBack = ({ start, text: name }: MarkedPassage): boolean =>
    DENYING.test(text.slice(0, start)) ||
    FORBIDDING.test(text.slice(0, start)) ||
    STAYING.test(text.slice(start + name.length))
  const isLeft = (each: MarkedPassage): boolean => isTakenBack(each) || isNeedless(text, each)
  return {
    ...said,
    passages: passages.map((each) =>
      isOfClip(each) && isLeft(each) ? { ...each, mark: 'kept' } : each,
    ),
  }
}

const ONLY = /\b(?:only|just) (?:(?:the|my|our) )?$/i

/** "Only the upright ones" keeps none as they are: it tells for which clips a plan was meant. */
export const tellsWhich = ({ text, passages }: Reading): boolean =>
  passages.some(({ mark, start }) => mark === 'kept' && ONLY.test(text.slice(0, start)))

/** "Only the new one 20 seconds", "the 20 seconds were for the new one" */
const FOR_THOSE = /\b(?:only|just) (?:the|my|our)\b|\bmeant\b|\b(?:was|were) for\b/i

/** The clips that a plan has given another length, where a correction says that only others are to get one */
export function wronglyCut(plan: Wish, text: string, sure: Map<string, SureChange>): string[] {
  const isOfLength = sure.values().some(({ extent }) => extent !== undefined)
  if (!isOfLength || !FOR_THOSE.test(text)) return []
  return plannedBy(plan).flatMap(({ id, clip }) =>
    clip.projectId && (clip.lasting ?? clip.cut) && !sure.has(id) ? id : [],
  )
}

/** "Leave everything else", "no, just delete the soup one" */
const NOTHING_ELSE =
  /\b(?:leave|keep)\b (?:\p{L}+ )?(?:every(?:thing|one)?|all|the (?:rest|others?|other \p{L}+))\b(?!.* out\b)|\bnothing else\b|^\W*(?:no+|nope|stop|wait)\b.*\b(?:just|only)\b/iu

/** The clips that a plan changes or takes out, where a correction wants no more than what it names itself */
export function changedBeside(plan: Wish, text: string, sure: Map<string, SureChange>): string[] {
  if (!NOTHING_ELSE.test(text)) return []
  return plannedBy(plan).flatMap(({ clip: { projectId, becomes } }) =>
    projectId && becomes !== 'kept' && !sure.has(projectId) ? projectId : [],
  )
}
