import { SHAPE } from '../../../requests/index.ts'
import { DOING, type Named, type Part, partsOfOrder } from './ordered-parts.ts'
import { ALL_BROUGHT, broughtBy, filmOf, isWhole, type Placing, wordsBringing } from './placing.ts'

export type Told = {
  named: Named
  /** What the message brings, as "it" may say */
  brings: string
  /** The clips that there are */
  all: string[]
  /** The sentence before has said that an order comes. */
  isOfOrder: boolean
  /** The message numbers what it wants. */
  isOfWishes: boolean
}

/** Each part of an order by a letter: what follows what is told by patterns of these. */
const LETTERS = {
  clips: 'C',
  it: 'I',
  first: 'F',
  last: 'L',
  place: 'P',
  opening: 'O',
  closing: 'E',
  before: 'B',
  after: 'A',
  between: 'M',
  next: ',',
  comma: ',',
  and: '&',
  order: 'o',
  alternate: 'o',
  swap: 's',
  round: 's',
  turn: 's',
  filmed: 'f',
  restored: 'f',
  unmoved: 'f',
  shortFirst: 'f',
  longFirst: 'f',
  up: 'P',
  down: 'P',
  middle: 'P',
  beforeLast: 'P',
  rest: 'r',
} satisfies Record<Part['is'], string>

/** "First the goat and the hail", but of "first the goat and the hail last" only the goat */
const AHEAD = /^[FLPOEN],?(C(?:&C(?![FLP]))*)/
/** "The goat and the hail first", and where nothing was told before, also "the ring, the goat and the hail first" */
const BEHIND = /^C(?:&C)*,?[FLP]/
const LISTED_BEHIND = /^C(?:[,&]+C)*,?[FLP]/
const BESIDE = /^(C(?:&C)*)[BAM],?(C(?:&C(?![FLP]))*)/
/** "1. the goat behind the hail" numbers what is to be done. */
const NUMBERED_ORDER = /^NC(?:&C)*(?:[BAM]C|[FL])/
/** "At the very top, before Bosco" tells one place twice. */
const AGAIN = /^[BA]C/
/** What begins in a clip is no order of several: "the goat should start with the laundry" */
const WITHIN = /[CI]&?[OE]/

/** How many parts from here on tell one place, if they do */
const lengthOfPlacing = (code: string, isGoingOn: boolean): number =>
  [AHEAD, isGoingOn ? BEHIND : LISTED_BEHIND, BESIDE].flatMap(
    (pattern) => pattern.exec(code)?.[0].length ?? [],
  )[0] ?? 0

/** What else is said of clips that are to stand elsewhere: "the goat wide", but not "the wide ones" */
const BESIDE_NAMES = new RegExp(
  String.raw`\b(?:keep|leave|love|make|${SHAPE}(?! (?:ones?|clips?|videos?|versions?)\b))\b|\b(?:is|are) [^,.;:!?]*`,
  'gi',
)

const letterOf = (part: Part): string =>
  part.is === 'place' && part.isNumbering ? 'N' : LETTERS[part.is]

const clipsOf = (parts: Part[]): string[] => [
  ...new Set(parts.flatMap((part) => (part.is === 'clips' ? part.clips : []))),
]

function placingOf(parts: Part[]): Placing | undefined {
  const clips = clipsOf(parts)
  const at = parts.findIndex(({ is }) => /^(?:before|after|between)$/.test(is))
  const told = parts.find(({ is }) => /^[FLOEPN]$/.test(LETTERS[is]))
  if (at >= 0) {
    const to = parts[at]!.is as 'before' | 'after' | 'between'
    return { to, clips: clipsOf(parts.slice(0, at)), beside: clipsOf(parts.slice(at)) }
  }
  if (told?.is === 'place') return { to: 'place', place: told.place, clips }
  if (told?.is === 'up' || told?.is === 'down') return { to: told.is, steps: told.steps, clips }
  if (told?.is === 'middle' || told?.is === 'beforeLast') return { to: told.is, clips }
  if (!told) return undefined
  const isBare = 'isBare' in told && told.isBare
  return { to: /^(?:last|closing)$/.test(told.is) ? 'last' : 'first', clips, isBare }
}

/** "I like the goat and the hail. Can you swap them?" */
function clipsBefore(words: string, named: Named): string[] {
  const clauses = words.replaceAll(BESIDE_NAMES, '').split(/[,.;:!?&+]|\band\b/i)
  return clipsOf(clauses.flatMap((each) => partsOfOrder(each, named) ?? []))
}

const FEWEST_LISTED = 3
/** "The order is wrong. The ring, whatever, the goat, then the hail": those that are known follow one another. */
export function listKnown(sentence: string, named: Named): Placing[] {
  const clauses = sentence.split(/[,;:.!?]|\b(?:and|then)\b/i).filter((each) => /\p{L}/u.test(each))
  if (clauses.some((each) => DOING.test(each))) return []
  const [first, ...others] = clipsOf(clauses.flatMap((each) => partsOfOrder(each, named) ?? []))
  return first && others.length + 1 >= Math.max(FEWEST_LISTED, clauses.length / 2)
    ? [{ to: 'after', clips: others, beside: [first] }]
    : []
}

/** Two that change places, or all where none is named; nothing where it means others */
function swapIn(parts: Part[], { all, named, brings }: Told): Placing[] | undefined {
  const isPointing = clipsOf(parts).length === 0 && parts.some(({ is }) => is === 'it')
  const before = isPointing ? clipsBefore(wordsBringing(brings) ?? '', named) : []
  const clips = before.length === 2 ? before : clipsOf(parts)
  // "Only those two swap places": nobody knows which, and it isn't all.
  const isOfSome = isPointing && clips.length === 0 && parts.some(({ is }) => is === 'swap')
  if (isOfSome && all.length > 2) return undefined
  const [, , again, ...others] = parts.filter(({ is }) => is === 'clips')
  const edge = parts.find(({ is }) => is === 'first' || is === 'last')
  // "Swap 4 and 5: first the goat, then the hail" tells the same twice, and "swap them, the goat first" more.
  const isMore = edge !== undefined && again !== undefined && others.length === 0
  if (clips.length === 2)
    return [{ to: 'swapped', clips }, ...(isMore ? [placingOf([edge, again])!] : [])]
  // "4 and 5 the other way round, first the goat, then the hail" of somebody who has miscounted
  const called = clipsOf(parts.filter((part) => part.is === 'clips' && !part.isCounted))
  const [at, place] = called.map((each) => all.indexOf(each)) as [number, number]
  if (clips.length > 2 && called.length === 2 && at > place)
    return [{ to: 'swapped', clips: called }]
  const isOfOrder = parts.some(({ is }) => /^(?:round|turn|order)$/.test(is))
  const isOfAll = clips.length === 0 || all.length === 2 || clips[0] === all.at(-1)
  return clips.length < 2 && isOfOrder && isOfAll ? [{ to: 'turned' }] : undefined
}

/** Clips that are only listed: in their order where it speaks of one, or names all */
function listed(clips: string[], parts: Part[], { all, isOfOrder }: Told): Placing[] | undefined {
  const isOfEach = parts.every((part) => part.is !== 'clips' || part.clips.length === 1)
  const isOfAll = isOfEach && all.length > 2 && all.every((each) => clips.includes(each))
  if (isOfAll || isOfOrder || parts.some(({ is }) => LETTERS[is] === 'o'))
    return [{ to: 'first', clips }]
  const [first, ...others] = clips
  const isNext = parts.some(({ is }) => is === 'next')
  return isNext && others.length > 0
    ? [{ to: 'after', clips: others, beside: [first!] }]
    : undefined
}

/** "Make it shorter, at the end" brings nothing that could stand there. */
const BRINGING =
  /\b(?:back|more|another|new|add|insert|include|further|extra|one|also|too|as well|plus|return|(?:put|take|bring|get|let|have)\b.*\bin)\b/i

/** "The ring out, and the trumpet as number 2": what stands alone before a place is to come there. */
const namesThing = (brings: string): boolean => {
  const clause = brings.split(/[?,.;:!]\s*|\band\s+/i).at(-1)!
  return /^(?:the|my|an?|one)\s\S/i.test(clause) && !DOING.test(clause)
}

/** "Put it first" speaks of what is named before, or else of what the message `brings`. */
function withPointed(parts: Part[], { brings, named }: Told): Part[] {
  const first = parts.findIndex(({ is }) => is === 'clips')
  const isPointing = parts.some(({ is }) => is === 'it')
  // "Could we kick off with it?"
  const edges = isPointing ? /^[FLPOE]$/ : /^[FLP]$/
  const [edge, ...others] = parts.filter(({ is }) => edges.test(LETTERS[is]))
  // "The goat and the hail wide, and put them first"
  const isMany = parts.some((part) => part.is === 'it' && part.isMany)
  const many = isMany ? clipsBefore(wordsBringing(brings) ?? '', named) : []
  // "Two more, and put them first" speaks of all that come.
  const clips = many.length > 0 ? many : [isMany && brings !== broughtBy('') ? ALL_BROUGHT : brings]
  const brought: Part = { is: 'clips', clips, isPiece: false, isCounted: false }
  const isBringing = BRINGING.test(brings) || namesThing(brings)
  const isOnlyPlace =
    edge && others.length === 0 && !('isBare' in edge && edge.isBare) && isBringing
  // "Two more, one at the start and one at the end"
  if (first < 0 && isPointing && others.length > 0)
    return parts.map((part) => (part.is === 'it' ? brought : part))
  if (first < 0 && (isPointing || isOnlyPlace)) return edge ? [edge, brought] : parts
  // "The goat back between the bell and the hail"
  if (parts[0] && /^[BAM]$/.test(LETTERS[parts[0].is]) && isBringing) return [brought, ...parts]
  return parts.flatMap((part, at) => {
    if (part.is === 'it') return at < first ? brought : []
    // "The goat, and put it first"
    const isJoint = /^(?:comma|and|next)$/.test(part.is) && at > first
    const behind = parts.slice(at).find(({ is }) => !/^(?:comma|and|next)$/.test(is))
    return isJoint && behind?.is === 'it' ? [] : part
  })
}

/** Of clips of which some were named just before, only these are meant: "both rings first, the wide one at the top" */
function ofThose(placing: Placing, last?: Placing): Placing {
  if (!last || !('clips' in last) || !('clips' in placing)) return placing
  const clips = placing.clips.filter((each) => last.clips.includes(each))
  return clips.length > 0 ? { ...placing, clips } : placing
}

/** Whether all that a text names is told in a single clip: it speaks of what that one shows */
function isWithinOne(parts: Part[]): boolean {
  const named = parts.filter((part) => part.is === 'clips')
  const isOfOne = named.length > 1 && clipsOf(parts).length === 1
  return isOfOne || (named.length > 0 && named.every(({ isPiece }) => isPiece))
}

/** Where a text wants clips that are to stand in an order; nothing where it says anything else */
export function placingsIn(text: string, context: Told): Placing[] | undefined {
  const { named, isOfWishes } = context
  const told = partsOfOrder(text, named, isOfWishes)
  if (!told || isWithinOne(told)) return undefined
  if (told.some(({ is }) => LETTERS[is] === 's')) return swapIn(told, context)
  const groups = told.flatMap((part) => (part.is === 'clips' ? [part.clips] : []))
  // "Alternate them: the goat, the hail, the bell" lists all.
  const isOfEach =
    groups.length > 0 && groups.every(([one, ...others]) => !filmOf(one!) && others.length === 0)
  if (told.some(({ is }) => is === 'alternate') && !isOfEach) return [{ to: 'alternating', groups }]
  const whole = told.map(({ is }) => is).find(isWhole)
  if (whole) return clipsOf(told).length === 0 ? [{ to: whole }] : undefined
  const left = told.filter(({ is }) => !/^(?:rest|order|alternate)$/.test(is))
  if (WITHIN.test(left.map(letterOf).join(''))) return undefined
  const placings: Placing[] = []
  const waiting: string[] = []
  // "The goat, the hail, the bell, no wait, the hail last"
  const isCorrected =
    new Set(groups.flat()).size < groups.flat().length &&
    told.some(({ is }) => /^(?:first|last|place)$/.test(is))
  const pointed = withPointed(left, context)
  const numbered = pointed.map(letterOf).join('')
  const parts = pointed.filter((_, at) => !NUMBERED_ORDER.test(numbered.slice(at)))
  const code = parts.map(letterOf).join('')
  for (let at = 0; at < code.length;) {
    // "The hail last: the goat, the bell, …" begins anew.
    const isAnew = /C(?:&C)*L[^FLP]*$/.test(code.slice(0, at))
    const last = isAnew ? undefined : placings.at(-1)
    const rest = code.slice(at)
    const length = lengthOfPlacing(rest, isCorrected || placings.length + waiting.length > 0)
    const own = parts.slice(at, at + (length || 1))
    if (length) placings.push(ofThose(placingOf(own)!, last))
    else if (own[0]!.is === 'clips')
      (last && 'clips' in last ? last.clips : waiting).push(...clipsOf(own))
    else if (last && AGAIN.test(rest)) at++
    else if (!/[,&]/.test(rest[0]!)) return undefined
    at += own.length
  }
  const isOfOrder = context.isOfOrder || isCorrected
  const others = waiting.length > 0 ? listed(waiting, told, { ...context, isOfOrder }) : []
  return others && placings.length + others.length > 0 ? [...others, ...placings] : undefined
}
