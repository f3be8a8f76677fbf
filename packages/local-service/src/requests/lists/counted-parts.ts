import { countedItemsIn } from '../../english/counted-items.ts'
import { doOverlap, inOrder } from '../marked/passages.ts'
import { LONGEST_CLIP_MS } from '../words/asked-length.ts'
import { AMOUNT_OR_NONE, numbersIn } from '../words/numbers.ts'
import { edgeNamed, shareNamed } from './edges.ts'
import type { Part, PartList } from './parts.ts'
import type { TimedSpan } from './points.ts'
import { spansIn } from './spans.ts'
import { durationsIn } from './times.ts'

/** A part with the words that name it, where these are no times */
type Told = TimedSpan & { words?: string }

const UNIT = String.raw`half|third|quarter|(?:min|sec|hour)\p{L}*`
const EDGE = new RegExp(
  String.raw`\b(?:the )?(?:very )?(?:(?<edge>beginning|start|middle|end)|(?<place>first|second|third|last|final|opening|closing|1st|2nd|3rd)(?<amount> ${AMOUNT_OR_NONE})?(?: (?<unit>${UNIT}))?)(?: of (?:the|my|our|this|it)(?: (?:video|film|talk|recording|interview))?)?(?=\s*(?:$|[^\p{L}\p{N}\s]|(?:and|please|pls|x ?\d)\b))`,
  'giu',
)

/** "The first half", "the start", and "the second" behind one of these */
function edgesIn(text: string): Told[] {
  let known = ''
  return [...text.matchAll(EDGE)].flatMap(({ 0: said, index, groups = {} }) => {
    const { edge, place, amount = '', unit = known } = groups
    known = unit
    if (!edge && !unit) return []
    const words = `the ${edge ?? `${place}${amount} ${unit}`}`.toLowerCase()
    const span = shareNamed(words) ?? edgeNamed(words, durationsIn(words))
    return span ? [{ ...span, start: index, end: index + said.length, words }] : []
  })
}

const LINE = /[^⏎\n]+/g

function toldIn(text: string): Told[] {
  const timed = [...text.matchAll(LINE)].flatMap(({ 0: line, index }) =>
    spansIn(line).map((span) => ({ ...span, start: span.start + index, end: span.end + index })),
  )
  const edges = edgesIn(text).filter((edge) => !timed.some((time) => doOverlap(time, edge)))
  return inOrder([...timed, ...edges])
}

const JOINT = /^\s*(?:[,;&+⏎\n-]\s*)*(?:and |then )?(?:from |at |in )?$/i
const CLIPS = new RegExp(
  String.raw`\b(${AMOUNT_OR_NONE}) (?:\p{L}+ )?(?:clips|shorts|reels|tiktoks|moments|highlights)\b[^.!?]*$`,
  'iu',
)

/** "3 clips: start, middle, end" */
function isOneOfEach(told: Told[], text: string): boolean {
  const isList = told.every(
    ({ start, words }, at) =>
      words !== undefined && (at === 0 || JOINT.test(text.slice(told[at - 1]!.end, start))),
  )
  const [before, behind] = [text.slice(0, told[0]!.start), text.slice(told.at(-1)!.end)]
  const [count] = numbersIn(CLIPS.exec(before)?.[1] ?? '')
  const isAlone = told.length > 2 && !/[\p{L}\p{N}]/u.test(before + behind)
  return isList && (count === told.length || isAlone)
}

const LINK = /(?<=^|[\s(])(?:from|in|at|of|out of|between)(?= )/gi
/** "2 from 3:10-4:00", but "2 3:10-4:00" is the second row of a table. */
const OF_PART = /^\S+ (?:\p{L}+ )?(?:clips?|shorts?|reels?|from|in|at|of|out of|between)\b/iu
const asName = ({ length }: string): string => 'p'.repeat(length)

type Counted = { start: number; end: number; part: Told; count: number }

/** "0:00-13:30: 2 clips, 14:00-30:00: 3", "2 from the first half, 1 from the second" */
function countedIn(text: string, told: Told[]): Counted[] {
  // Whatever the parts are, they are things of a list.
  const named = told.reduce(
    (all, { start, end }) => all.slice(0, start) + asName(text.slice(start, end)) + all.slice(end),
    text.replaceAll(LINK, asName),
  )
  return countedItemsIn(named).flatMap(({ start, end, wanted, isBare, isCountFirst }) => {
    const isRow = isCountFirst ? !OF_PART.test(text.slice(start)) : isBare && /^\d+$/.test(wanted)
    if (isRow) return []
    const [part, ...others] = told.filter((each) => each.start >= start && each.end <= end)
    const isOne = part && !part.isPoint && others.length === 0
    return isOne ? { start, end, part, count: numbersIn(wanted)[0]! } : []
  })
}

function partOf({ start, end, part: { from, to, words }, count }: Counted): Part {
  const isClip = count === 1 && !words && to.share === 0 && to.ms - from.ms <= LONGEST_CLIP_MS
  return { start, end, from, to, words, count, ...(!isClip && { isWithin: true }) }
}

/** The parts of a film that each have a number of clips: these are found there. */
export function countedPartsIn(text: string): PartList | undefined {
  const told = toldIn(text)
  if (told.length < 2) return undefined
  const counted = countedIn(text, told)
  const all =
    counted.length < 2 && isOneOfEach(told, text)
      ? told.map((part) => ({ start: part.start, end: part.end, part, count: 1 }))
      : counted
  return all.length > 1
    ? { start: all[0]!.start, end: all.at(-1)!.end, parts: all.map(partOf) }
    : undefined
}
