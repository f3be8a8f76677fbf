import { sharedMsOf, type Stretch } from '../../choosing/index.ts'
import { filmWordsIn } from '../../film-names/film-words.ts'
import { filled, REPLIES } from '../../replies.ts'
import {
  certainly,
  type GivenPart,
  isQuestion,
  LONGEST_CLIP_MS,
  type MarkedPassage,
  ORDINALS,
  pointAt,
  type Reading,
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

function partsToldIn(text: string): ToldPart[] {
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
const BESIDE = /^ ?(?:for|as|in(?:to)? the place of|instead of) /i
const ONE_OF_THEM = /\bone of (?:them|these|those)\b/i

const lastClauseOf = (words: string): string => words.split(/[,;.!?]\s/).at(-1)!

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
function isOnlyOfPart({ before, behind }: ToldPart, plan: PresentPlan): boolean {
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

const ADDING = /^\W*and\b|\b(?:also|plus|too|as well|add|another|more|new|extra)\b/i

/** The parts of the film that a message gives to single clips: "the second one until 21:00", "I meant 12:10" */
function partsGivenIn(text: string, plan: PresentPlan, { passages }: Reading): GivenPart[] {
  const told = partsToldIn(text)
  const isOfElse = passages.some(
    ({ mark, text: words }) =>
      mark === 'wanted' && !told.some(({ before }) => lastClauseOf(before).includes(words)),
  )
  if (isOfElse || !told.every((each) => isOnlyOfPart(each, plan))) return []
  // "1. 3:10-3:40 ⏎ 2. 8:00-8:45" is a list of new ones.
  const isList = told.every(({ before }, at) => Number(NUMBERED.exec(before)?.[1]) === at + 1)
  if (isList && told.length > 1) return []
  // "1:04 to 1:24 of the second video" only tells which film was meant.
  const isCorrection = !ADDING.test(text) && filmWordsIn(text).length === 0
  const given = told.flatMap((each): GivenPart[] => {
    const place = placeNamed(each, plan) ?? (isCorrection ? placeMeant(each, plan) : undefined)
    const part = place === undefined ? undefined : partMeant(each, plan.parts[place])
    return part && isOfClip(part) ? [{ place: place!, ...part }] : []
  })
  const isOfEach = new Set(given.map(({ place }) => place)).size === told.length
  return isOfEach ? given.toSorted((one, other) => one.place - other.place) : []
}

/** "It should end at 12:50": whoever speaks of an edge moves it by hand, and pays nothing. */
export const EDGE_AT = /\b(?:start|begin|end|stop)\w*\b[^.!?]* at \d/i

/** What else a message may say of such clips */
const STAYING = new Set<MarkedPassage['mark']>(['unwanted', 'kept'])

/** With what a message says of the parts of single clips, which are made anew where they are finished. */
export function withPartsGiven(
  said: Reading,
  plan: PresentPlan,
  text: string,
): Reading | undefined {
  const given = plan.present.form === 'clips' ? partsGivenIn(text, plan, said) : []
  if (given.length === 0) return undefined
  const passages = said.passages.filter(({ mark }) => STAYING.has(mark))
  const asked = said.acts.filter(isQuestion)
  // "Too short, it needs to go to 21:00": its part tells how long it becomes.
  const looks = { ...said.looks, length: undefined }
  const subjects = said.subjects.filter((each) => each !== 'cut')
  const told = { ...said, looks, subjects, struck: [], ofSome: undefined, inDoubt: undefined }
  if (plan.present.state !== 'made') return { ...told, acts: ['change', ...asked], passages, given }
  const { films = [] } = plan
  const isOfSeveral = new Set(films.flat()).size > 1
  const parts = given.map(({ place, startMs, endMs }) => ({
    from: pointAt(startMs),
    to: pointAt(endMs),
    start: 0,
    end: text.length,
    ...(isOfSeveral && { film: films[place]![0] }),
  }))
  const clips = given.map(({ place }) =>
    certainly('results', filled(REPLIES.which.name, { number: place + 1 }), text.length + 1),
  )
  if (EDGE_AT.test(text))
    return { ...told, acts: ['tool', ...asked], subjects: ['cut'], passages: clips }
  const place = { ...certainly('from', text), parts }
  const count = certainly('count', String(given.length), text.length)
  return {
    ...told,
    acts: ['others', ...asked],
    passages: [...passages, place, count, ...clips],
    isOfParts: true,
  }
}
