import { type AskedTopic, firstOrderOf, type PlanLine } from '../requests/index.ts'

const IT = '(?:it|that|them|him|her|those|these)'
const SHOWN = new RegExp(
  String.raw`\b(?:(?:leave|keep|have|put|want) ${IT}(?: \S+)? in|(?:show|include|want|keep) ${IT}|don't (?:leave|cut|take|skip|drop)|want to see)\b`,
  'i',
)
const LEFT_OUT = new RegExp(
  String.raw`\b(?:(?:leave|keep|take|cut) ${IT} (?:out|away|off)|(?:skip|drop|exclude|hide|remove) ${IT}|get rid|stays? out)\b`,
  'i',
)
const EITHER =
  /\b(?:not sure|don't (?:mind|care|know)|whatever|up to you|you (?:choose|decide|pick)|either)\b|\bwhy not\b/i
const YES = /^\W*(?:y|yes|yeah|yep|yup|sure|of course|definitely|both)\b|👍/i
/** "Please", "ok, in", but not "please make it 5 clips" */
const SHORT_YES = /^(?:\W|\b(?:in|show|it|please|ok(?:ay)?|that|them|thanks)\b)+$/i
/** Who writes more says something else. */
const MOST_LETTERS = 40
const NO = /\b(?:n|no|nope|nah|not|don't|out|without|neither)\b/i

/** What an answer says of the topic that was asked about, as lines of the request. */
type TopicAnswer = {
  lines: PlanLine[]
  /** "Yes, 30 seconds each" */
  saysMore: boolean
}

const isShown = (message: string): boolean | undefined => {
  if (SHOWN.test(message)) return true
  if (LEFT_OUT.test(message)) return false
  if (NO.test(message) && message.length < MOST_LETTERS) return false
  return YES.test(message) || SHORT_YES.test(message) ? true : undefined
}

/** Whether a message answers the question if somebody wants to see what they have spoken of. */
export function answerTo({ phrase }: AskedTopic, message: string): TopicAnswer | undefined {
  const shownLines: PlanLine[] = [['With', phrase]]
  // It may have been taken for wanted so far, and a topic that is only dropped may still be seen.
  const openLines: PlanLine[] = [['Ending', phrase]]
  const barringLines: PlanLine[] = [...openLines, ['Without', phrase]]
  if (message === `With “${phrase}”`) return { lines: shownLines, saysMore: false }
  if (message === `Without “${phrase}”`) return { lines: barringLines, saysMore: false }
  const { about, without, length, said, count, form } = firstOrderOf(message)
  if (about.length + without.length > 0) return undefined
  const kind = form === 'clips' ? undefined : form
  const saysMore = [length, said.looks.aspect, count, kind].some((each) => each !== undefined)
  if (EITHER.test(message)) return { lines: openLines, saysMore }
  const shown = isShown(message)
  return shown === undefined ? undefined : { lines: shown ? shownLines : barringLines, saysMore }
}
