import { sharedMsOf, type Stretch } from '../../choosing/index.ts'
import {
  type GivenPart,
  LONGEST_CLIP_MS,
  ORDINALS,
  spansIn,
  timesIn,
} from '../../requests/index.ts'
import { placesAbout, placesCounted, tellingIn } from './named-clips.ts'
import type { PresentPlan } from './present.ts'

/** A part that a message tells by its times, or an edge of one, between the words beside it */
type ToldPart = {
  startMs: number
  endMs?: number
  /** The edge in whose place it comes */
  oldMs?: number
  before: string
  behind: string
}

/** "Change 12:45 to 13:00" */
const CHANGING = /\b(?:change|correct|move) (?:the )?$/i

export function partsToldIn(text: string): ToldPart[] {
  return text.split('⏎').flatMap((line) => {
    const spans = spansIn(line)
    return spans.flatMap(({ start, end, from, to }, at): ToldPart[] => {
      const [first, second] = timesIn(line.slice(start, end))
      const before = line.slice(spans[at - 1]?.end ?? 0, start + (first?.start ?? 0))
      const told = { before, behind: line.slice(end, spans[at + 1]?.start) }
      if (first && second && CHANGING.test(before))
        return [{ ...told, startMs: second.ms, oldMs: first.ms }]
      if (first && second) return [{ ...told, startMs: from.ms, endMs: to.ms }]
      // "The last 10 seconds"
      return first?.kind === 'clock' ? [{ ...told, startMs: first.ms }] : []
    })
  })
}

/** "The second one", "clip 2", but not "the second half" and "2 clips" */
const COUNTED = new RegExp(
  String.raw`(?:\b(?:${ORDINALS.join('|')}|\d(?:st|nd|rd|th)|last|final|middle)\b(?! (?:half|third|quarter|parts?|bits?|time|thing|minutes?|seconds?|hour|few|\d))|(?:\b(?:clip|number|nr\.?|no\.?) ?|#)\d{1,2}\b)(?: (?:one|clip|short|reel))?`,
  'giu',
)
/** "1: 3:10-3:40" */
const NUMBERED = /^\W*(\d{1,2})\W{1,4}$/
export const numberOf = ({ before }: ToldPart): number => Number(NUMBERED.exec(before)?.[1])
const BESIDE = /^ ?(?:for|as|in(?:to)? the place of|instead of) /i
const ONE_OF_THEM = /\bone of (?:them|these|those)\b/i

export const lastClauseOf = (words: string): string => words.split(/[,;.!?]\s/).at(-1)!

/** The clip that the words beside a time name, and nothing else */
function placeNamed({ before, behind }: ToldPart, plan: PresentPlan): number | undefined {
  const { titles, topics = [], parts } = plan
  const words = BESIDE.test(behind) ? behind : before
  const counted = words.match(COUNTED)?.at(-1) ?? NUMBERED.exec(words)?.[1]
  if (counted) return placesCounted(counted, titles.length)[0]
  const free = parts.findIndex((part, at) => !part && !topics[at])
  if (ONE_OF_THEM.test(words)) return free < 0 ? undefined : free
  // "3 is wrong, it's the truck at 31:00"
  const name = lastClauseOf(words).replace(/\bit['’]s\b/i, 'it is')
  const [place, other] = placesAbout(name, plan)
  const isName = tellingIn(name).every((stem) => placesAbout(stem, plan).length > 0)
  return isName && other === undefined ? place : undefined
}

/** What may stand beside a clip and its part; anything else tells what happens there, or when it is needed. */
const LINKS = new Set(
  `a again actually after another as at be before begin begins better but can cannot change clip could correct do ending end
  ends extend for from get give go goes going has have i in instead is it its it's just last lasting like long longer
  make may mean meant me must my need needs new no not now number nr of on one ones only or part place please pls
  put rather reel replace run runs seconds sec short shorter should show shows since so sorry start starts stop
  stops swap take that the them then these third this those till til to too typo until up use want was were with
  would wrong yes you thanks both two three middle final oh ok okay and don't isn't first second fourth fifth`.split(
    /\s+/,
  ),
)

/** Whether only a clip, and what it has to do with the part, is said in the clause of a time. */
export function isOnlyOfPart({ before, behind }: ToldPart, plan: PresentPlan): boolean {
  const clause = `${lastClauseOf(before)} ${behind.split(/[,;.!?]|\band\b/)[0]}`
  const words =
    clause
      .toLowerCase()
      .replaceAll('’', "'")
      .match(/\p{L}[\p{L}']*/gu) ?? []
  return words.every((word) => LINKS.has(word) || placesAbout(word, plan).length > 0)
}

const UNTIL = /\b(?:until|till?|to|end\p{L}*|stop\p{L}*)(?: (?:at|with))? $/iu
const SINCE = /\b(?:from|start\p{L}*|begin\p{L}*|since)(?: (?:at|with))? $/iu
/** Whoever means an edge of a clip names a time that is near to it. */
const NEAR_MS = 60_000
const USUAL_MS = 30_000

const isNear = (ms: number, { startMs, endMs }: Stretch): boolean =>
  ms > startMs - NEAR_MS && ms < endMs + NEAR_MS

/** "Until 12:50", "from 12:10": where only one edge is told, the other one stays. */
function partMeant(
  { startMs: ms, endMs, oldMs, before }: ToldPart,
  known?: Stretch,
): Stretch | undefined {
  if (oldMs !== undefined && known)
    return oldMs === known.startMs ? { ...known, startMs: ms } : { ...known, endMs: ms }
  if (endMs !== undefined) return { startMs: ms, endMs }
  if (UNTIL.test(before)) return known && { startMs: known.startMs, endMs: ms }
  if (!known) return { startMs: ms, endMs: ms + USUAL_MS }
  const isStart = SINCE.test(before) || !isNear(ms, known) || ms - known.startMs < known.endMs - ms
  if (!isStart) return { startMs: known.startMs, endMs: ms }
  const isWithin = isNear(ms, known) && ms < known.endMs
  return { startMs: ms, endMs: isWithin ? known.endMs : ms + known.endMs - known.startMs }
}

/** The clip that a time corrects which names none: the only one that shows it, or nearly does */
function placeMeant({ startMs, endMs, oldMs, before }: ToldPart, { parts, present }: PresentPlan) {
  const changed = parts.findIndex((part) => part?.startMs === oldMs || part?.endMs === oldMs)
  if (oldMs !== undefined) return changed < 0 ? undefined : changed
  // Beside finished clips, a part is a further one, and "at 12:20" something may be wrong.
  const isEdge = endMs === undefined && (UNTIL.test(before) || SINCE.test(before))
  if (present.state === 'made' && !isEdge) return undefined
  const isMeant = (part: Stretch): boolean =>
    endMs === undefined ? isNear(startMs, part) : sharedMsOf({ startMs, endMs }, part) > 0
  const [place, other] = parts.flatMap((part, at) => (part && isMeant(part) ? at : []))
  return other === undefined ? place : undefined
}

const SHORTEST_MS = 1_000
const isOfClip = ({ startMs, endMs }: Stretch): boolean =>
  endMs - startMs >= SHORTEST_MS && endMs - startMs <= LONGEST_CLIP_MS

/** What a single clip is to show by it; of a time that names no clip, only a correction tells which. */
export function givenBy(
  told: ToldPart,
  plan: PresentPlan,
  isCorrection: boolean,
): GivenPart | undefined {
  const place = placeNamed(told, plan) ?? (isCorrection ? placeMeant(told, plan) : undefined)
  if (place === undefined) return undefined
  const part = partMeant(told, plan.parts[place])
  return part && isOfClip(part) ? { place, ...part } : undefined
}
