import { amountOf, WHOLE_AMOUNT } from './words/amounts.ts'

/** A point of a video: behind a share of its length, by so much. */
type Mark = { share: number; ms: number }

/** A stretch of the video that is to be shown, or to be left out. */
export type Place = { phrase: string; from: Mark; to: Mark; isOut: boolean }

const START: Mark = { share: 0, ms: 0 }
const END: Mark = { share: 1, ms: 0 }

/** "9:16" and "16:9" are shapes. */
const CLOCK = String.raw`(?!9:16\b|16:9\b)\d{1,2}:\d\d(?::\d\d)?`
const MINUTES = String.raw`min(?:ute)?s?`
/** "Minute 5", "5:20", "5 minutes": a number alone says nothing of a place. */
const pointOf = (name: string): string =>
  String.raw`(?:(?:the )?${MINUTES} (?<${name}Minute>${CLOCK}|${WHOLE_AMOUNT})|(?<${name}Clock>${CLOCK})(?: ${MINUTES}\b)?)`
const TO = String.raw`\s*(?:to|until|till|through|-|–|—|(?<=\bbetween [^.!?]{1,30})and)\s*(?:about )?`
const AT = String.raw`(?:(?:from|between|of|in|out of|during|at) )*`

const PART = String.raw`part|bit|piece|section|stretch|segment|chunk|passage|stuff|something|anything|everything|scene|moment|story`
const LENGTH_AFTER = String.raw`(?!\s*(?:long\b|each\b|clips?\b|in length|or so\b|max\b))`

/** "The part between 1 and 2 minutes" is a place, and "clips between 1 and 2 minutes" tells a length. */
const PART_BETWEEN = new RegExp(
  String.raw`(?<=\b(?:${PART}) )(?:from|between) (?:about )?(?<from>${WHOLE_AMOUNT})(?: ${MINUTES})?${TO}(?<to>${WHOLE_AMOUNT}) ${MINUTES}\b${LENGTH_AFTER}`,
  'i',
)
const BETWEEN = new RegExp(
  String.raw`\b${AT}${pointOf('from')}${TO}(?:${pointOf('to')}|(?<toBare>${WHOLE_AMOUNT})(?: ${MINUTES})?)(?!\s*(?:sec|long\b|each\b|clips?\b|\d|:))`,
  'i',
)
/** "Start at 5:20", "everything after minute 10" */
const SINCE = new RegExp(
  String.raw`\b(?:(?:start|starts|starting|begin|beginning) (?:at|from|with)|from|after|since) ${pointOf('from')}(?: (?:on|onwards?|to the end|till the end|until the end))?(?!\s*(?:to|and|-|–|long)\b)`,
  'i',
)
const UNTIL = new RegExp(
  String.raw`\b(?:(?:stop|stopping|end|ending) (?:at|with)|before|until|till|up to) ${pointOf('to')}(?!\s*(?:long|each|max)\b)`,
  'i',
)
const EDGE = new RegExp(
  String.raw`\b${AT}(?:the |my |its )?(?:very )?(?<edge>first|last|opening|final|closing) (?:(?<amount>half an|${WHOLE_AMOUNT}|an?|half) )?(?<unit>${MINUTES}|seconds?|secs?|hours?)\b(?! (?:of (?:each|every|the clips?)|(?:must|should|has to|have to|needs? to) (?:hook|grab|catch)))`,
  'i',
)
const SHARES: Record<string, number> = { half: 2, third: 3, quarter: 4 }
const SHARE = new RegExp(
  String.raw`\b${AT}the (?<edge>first|second|last|final) (?<share>half|third|quarter)(?= (?:of (?:it|this|that|the (?:video|talk|film|recording|interview|podcast|episode|stream)|my (?:video|talk|film|recording|interview|podcast|episode|stream))|only|please|off|out|away)\b|\s*(?:[.,!?;]|$))(?: of (?:it|this|that|(?:the|my) \w+))?`,
  'i',
)

/** "Cut the first 5 minutes off", "without the last minute" */
const OUT_BEFORE =
  /\b(?:cut|trim|chop|take|leave|skip|ignore|avoid|remove|drop|lose|delete|shave|without|except(?: for)?|apart from|but|not|no|don't (?:use|take|show|want|need|include)|do not (?:use|take|show|want|need|include)|get rid of)(?: (?:out|off|away|from|me|please|anything|everything|the (?:part|bit|stuff|piece|section)))*\s*$/i
const OUT_AFTER =
  /^\s*(?:(?:off|out|away)\b|(?:can|could|should|must|has to|have to|needs? to) (?:go|be (?:cut|left|taken) (?:out|off|away))\b|(?:is|are) (?:not needed|boring|useless|irrelevant)\b)/i
/** "Cut out minutes 5 to 8 for me", "cut a clip from the first 5 minutes" */
const WANTED_BEFORE =
  /\b(?:cut|take|pull|get)(?: me| us)?(?: out)? (?:an?|one|\d+|some|something|the|a few)\b[^.!?;]*$/i
const WANTED_AFTER =
  /^\s*(?:out )?(?:as an?\b|for (?:me|us|my|our|insta\w*|tiktok|youtube)\b|(?:so )?(?:that )?(?:i|we) can\b|to (?:post|share|send|show)\b|into\b)/i

const msOf = (clock: string): number =>
  clock.includes(':')
    ? clock.split(':').reduce((sum, part) => sum * 60 + Number(part), 0) * 1_000
    : amountOf(clock) * 60_000

const after = (clock: string): Mark => ({ share: 0, ms: msOf(clock) })

const UNITS: [RegExp, number][] = [
  [/^s/i, 1_000],
  [/^h/i, 3_600_000],
  [/^m/i, 60_000],
]

type Groups = Record<string, string | undefined>
type Span = Pick<Place, 'from' | 'to'>

function edgeOf({ edge, amount = 'a', unit }: Groups): Span {
  const number = /^half/i.test(amount) ? 0.5 : /^an?$/i.test(amount) ? 1 : amountOf(amount)
  const ms = number * UNITS.find(([words]) => words.test(unit!))![1]
  const isFirst = /^(?:first|opening)$/i.test(edge!)
  return isFirst ? { from: START, to: { share: 0, ms } } : { from: { share: 1, ms: -ms }, to: END }
}

function shareOf({ edge, share }: Groups): Span {
  const part = 1 / SHARES[share!.toLowerCase()]!
  const isFirst = /^first$/i.test(edge!)
  return isFirst
    ? { from: START, to: { share: part, ms: 0 } }
    : { from: { share: 1 - part, ms: 0 }, to: END }
}

/** In their order: the later ones would find only a part of what the earlier ones mean. */
const WORDINGS: [RegExp, (groups: Groups) => Span][] = [
  [PART_BETWEEN, ({ from, to }) => ({ from: after(from!), to: after(to!) })],
  [
    BETWEEN,
    ({ fromMinute, fromClock, toMinute, toClock, toBare }) => ({
      from: after((fromMinute ?? fromClock)!),
      to: after((toMinute ?? toClock ?? toBare)!),
    }),
  ],
  [EDGE, edgeOf],
  [SHARE, shareOf],
  [SINCE, ({ fromMinute, fromClock }) => ({ from: after((fromMinute ?? fromClock)!), to: END })],
  [UNTIL, ({ toMinute, toClock }) => ({ from: START, to: after((toMinute ?? toClock)!) })],
]

const isStretch = ({ from, to }: Span): boolean =>
  from.share < to.share || (from.share === to.share && from.ms < to.ms)

/** "5:20", "1:05:20" */
export function clockOf(ms: number): string {
  const seconds = Math.round(ms / 1_000)
  const parts = [Math.floor(seconds / 3_600), Math.floor(seconds / 60) % 60, seconds % 60]
  const shown = parts[0] === 0 ? parts.slice(1) : parts
  return shown.map((part, at) => (at > 0 ? String(part).padStart(2, '0') : part)).join(':')
}

/** As a plan tells it: "from 5:00 to 8:00", "without the last 5 minutes" */
function phraseOf(said: string, { from, to }: Span): string {
  if (/\b(?:first|second|last|opening|final|closing)\b/i.test(said)) {
    return said.replace(new RegExp(String.raw`^${AT}`, 'i'), '').trim()
  }
  return `${clockOf(from.ms)} to ${to.share === 1 ? 'the end' : clockOf(to.ms)}`
}

/** What stands beside a place and is nothing without it: "the part from", "skip … and". */
const PART_BEFORE = new RegExp(
  String.raw`\b(?:the|that|this|a|only the|just the) (?:${PART})\s*$`,
  'i',
)
const AND_AFTER = /^\s*(?:off|out|away)?\s*(?:,?\s*(?:and|then|but)\b)?\s*/i

/** The places that a message names, and what else it says: no other reader is to claim them. */
export function placesIn(message: string): { places: Place[]; rest: string } {
  for (const [words, read] of WORDINGS) {
    const found = words.exec(message)
    const span = found && read(found.groups!)
    if (!found || !span || !isStretch(span)) continue
    const before = message.slice(0, found.index)
    const behind = message.slice(found.index + found[0].length)
    const isWanted = WANTED_BEFORE.test(before) || WANTED_AFTER.test(behind)
    const isOut = !isWanted && (OUT_BEFORE.test(before) || OUT_AFTER.test(behind))
    const place = { phrase: phraseOf(found[0], span), ...span, isOut }
    const rest = isOut
      ? before.replace(OUT_BEFORE, '') + behind.replace(OUT_AFTER, '').replace(AND_AFTER, ' ')
      : before.replace(PART_BEFORE, '') + behind
    const others = placesIn(rest.replace(/\s{2,}/g, ' ').trim())
    return { places: [place, ...others.places], rest: others.rest }
  }
  return { places: [], rest: message }
}

const within = (ms: number, durationMs: number): number => Math.min(durationMs, Math.max(0, ms))

/** Where a place lies in a video of this length. */
export const stretchOfPlace = ({ from, to }: Span, durationMs: number) => ({
  startMs: within(from.share * durationMs + from.ms, durationMs),
  endMs: within(to.share * durationMs + to.ms, durationMs),
})
