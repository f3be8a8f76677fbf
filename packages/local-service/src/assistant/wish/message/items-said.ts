import type { Aspect } from '@kavrix/service-records'

import {
  besideWhole,
  countNamed,
  isLength,
  type MarkedPassage,
  type MarkedLength,
  namesStory,
  namesWhole,
  ORDINALS,
  type Reading,
  shapesTogetherIn,
} from '../../../requests/index.ts'
import { ALL } from '../clips-spoken-of/clips-meant.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { MAX_OUTPUTS } from '../wish.ts'

type Span = { start: number; end: number }
/** Words that tell how a clip is to look, with where they stand */
type Look = Span & { aspects: Aspect[]; lengths: MarkedLength[]; isBeside: boolean }

/** What a first message says of some of its clips: how many they are, what they show, and how they are to look */
export type Item = {
  words: string
  count: number
  looks: Look[]
  /** All of its story is wanted. */
  isWhole: boolean
  /** Its words tell its look within the same part of a sentence. */
  isInOne: boolean
  /** "The last one in wide" is said of it alone. */
  isCalled?: boolean
}

const BREAK = /[,;:.!?()\u23ce]+(?=\s|$)|\(|\s(?:and|n|plus|then|[-–—+&/])(?=\s)/giu
const JOINED = /^\s*(?:and|n|&)$/i
const BEFORE =
  /(?:(?:^|\s)(?:about|around|roughly|maybe|max\.?|maximum|under|below|up to|at (?:the )?most|no (?:more|longer) than|of|in|for|with|as|also|is|to|down|cut|trimmed|shortened|(?:(?:should|must|can|could|has to|needs to) )?be))+\s*$/i
const BEHIND =
  /^(?:[ -]?(?:long|max(?:imum)?|tops|at (?:the )?most|or (?:so|less)|too|as well)\b)+/i
/** "Wide for the lobby screen" */
const PURPOSE = /^ for (?:\p{L}+ ){0,2}\p{L}+(?=\W*(?:$|[,.;:!?)\u23ce]| and ))/iu
const BESIDE = /\b(?:also|too|as well)\b/i

/** With the small words around a look, which say nothing without it */
function lookAt(text: string, start: number, end: number, look: Partial<Look>): Look {
  const before = BEFORE.exec(text.slice(0, start))?.[0].trimStart() ?? ''
  const purpose = look.aspects ? (PURPOSE.exec(text.slice(end))?.[0] ?? '') : ''
  const behind = BEHIND.exec(text.slice(end + purpose.length))?.[0] ?? ''
  return {
    start: start - before.length,
    end: end + purpose.length + behind.length,
    aspects: [],
    lengths: [],
    isBeside: BESIDE.test(before + behind),
    ...look,
  }
}

function looksIn({ text, passages, ofSome = [] }: Reading): Look[] {
  const shapes = shapesTogetherIn(text).map(({ aspects, start, end }) =>
    lookAt(text, start, end, { aspects }),
  )
  const lengths = [passages, ...ofSome.map((part) => part.passages)]
    .flat()
    .filter(isLength)
    .map((each) => lookAt(text, each.start, each.start + each.text.length, { lengths: [each] }))
  return [...shapes, ...lengths].toSorted((one, other) => one.start - other.start)
}

/** The smallest part of a message that says something: "upright and wide" is one. */
type Part = Span & {
  /** What stands between it and the one before it */
  joint: string
  whole: string
  /** Without what it says of looks */
  words: string
  looks: Look[]
  marks: MarkedPassage[]
}

function partsIn(said: Reading): Part[] {
  const { text, passages, ofSome = [] } = said
  const looks = looksIn(said)
  const marks = [...passages, ...ofSome.flatMap((part) => part.passages)]
  const breaks = [...text.matchAll(BREAK)].filter(({ index }) =>
    looks.every((look) => index < look.start || index >= look.end),
  )
  return [undefined, ...breaks].map((before, at): Part => {
    const start = before ? before.index + before[0].length : 0
    const end = breaks[at]?.index ?? text.length
    const whole = text.slice(start, end)
    const own = looks.filter((look) => look.start >= start && look.end <= end)
    const words = own.reduceRight(
      (left, look) => left.slice(0, look.start - start) + left.slice(look.end - start),
      whole,
    )
    const isOwn = (each: MarkedPassage): boolean =>
      each.start < end && each.start + each.text.length > start
    const joint = before?.[0] ?? ''
    return { start, end, joint, whole, words: words.trim(), looks: own, marks: marks.filter(isOwn) }
  })
}

const COUNT = /\b(?:\d+|an?|one|two|three|four|five|six)\b/i
const NAME = /^\W*(?:the|my|our|his|her|their)\b/i

const isNumber = ({ mark }: MarkedPassage): boolean => /^(?:count|some|further)$/.test(mark)

/** The number of "4 reels" stands in its shape, and in none of the words that are left. */
const countIn = ({ words, marks }: Part): number => {
  const number = COUNT.exec(words)?.[0] ?? marks.find(isNumber)?.text ?? ''
  return NAME.test(words) ? 1 : Math.min(MAX_OUTPUTS, countNamed(number) ?? 1)
}

/** "Everything square", but "two funny ones, 15 seconds each" are these two. */
const isOfAll = ({ whole }: Part, last?: Item): boolean =>
  ALL.test(whole) && !(/\beach\b/i.test(whole) && (last?.count ?? 0) > 1)

const isNaming = ({ words, marks }: Part): boolean =>
  tellingIn(besideWhole(words)).length > 0 &&
  (marks.some(({ mark }) => mark === 'wanted') || (marks.every(isLength) && namesStory(words)))

const isAgain = (words: string, { words: before }: Item): boolean => {
  const known = tellingIn(before)
  const stems = tellingIn(words)
  return stems.length > 0 && stems.every((stem) => known.includes(stem))
}

/** "As long as it needs", "that one can be longer" */
const FREE =
  /\bas long as (?:it|they) (?:needs?|takes?|gets?|likes?)\b|\bcan be (?:a bit |much )?longer\b/i
const REST = /^\W*(?:and |but )?(?:all )?(?:the )?(?:rest|others|other ones)\b/i

/** "The same one in wide" */
const SAME = /\bsame (?:one|clip|story|thing)\b/i
const NTH = new RegExp(
  String.raw`^\W*(?:but )?(?:the )?(${ORDINALS.join('|')}|last)(?: one| clip)?(?: only| just)?\W*$`,
  'i',
)

/** The item that a part speaks of without naming it: "the last one", "the same one" */
function itemCalled<Called extends Item>({ words }: Part, items: Called[]): Called | undefined {
  const [, nth] = NTH.exec(words) ?? []
  const called = /^last$/i.test(nth ?? '')
    ? items.at(-1)
    : nth && items[ORDINALS.indexOf(nth.toLowerCase())]
  if (!called) return SAME.test(words) ? items.at(-1) : undefined
  called.isCalled = true
  return called
}

const itemOf = (part: Part): Item => ({
  words: part.words,
  count: countIn(part),
  looks: part.looks,
  isWhole: namesWhole(part.whole) || FREE.test(part.whole),
  isInOne: part.looks.length > 0,
})

/** "The rest upright" says nothing else. */
const restOf = ({ start, end, looks }: Part): Item => {
  const aspects = looks.flatMap((look) => look.aspects)
  const lengths = looks.flatMap((look) => look.lengths)
  const look = { start, end, aspects, lengths, isBeside: false }
  return { words: '', count: Infinity, looks: [look], isWhole: false, isInOne: true }
}

const OF_THEM = /\bof (?:them|these|those)\b/i

export const countOf = (items: Item[]): number => items.reduce((sum, { count }) => sum + count, 0)

/** "2 for my mum (a minute) and 1 for me, 15 seconds", "3 clips: 15 seconds, 30 seconds and a minute": items that nothing names */
function itemsCounted(parts: Part[]): Item[] {
  // "3 clips, one of them square" are three.
  if (parts.some(({ words }) => OF_THEM.test(words))) return []
  const [first, ...others] = parts.reduce<Item[]>((items, part) => {
    const last = itemCalled(part, items) ?? items.at(-1)
    if (part.marks.some(isNumber) && !SAME.test(part.words)) return [...items, itemOf(part)]
    last?.looks.push(...part.looks)
    return items
  }, [])
  const bare = parts.filter(({ looks, marks }) => looks.length > 0 && !marks.some(isNumber))
  if (!first || (others.length === 0 && bare.length !== first.count)) return first ? [first] : []
  if (others.length === 0) return bare.map((part) => ({ ...itemOf(part), count: 1 }))
  // "3 clips: 2 wide ones and a square one"
  return countOf(others) === first.count ? others : [first, ...others]
}

/** How many clips there are to be altogether */
function totalIn(parts: Part[]): number | undefined {
  const number = parts.flatMap(({ marks }) => marks).find(isNumber)
  return number && countNamed(number.text)
}

/** What a message says of each of its items, and how many clips there are to be; what it says of all of them is in none. */
export function itemsIn(said: Reading): {
  items: Item[]
  total?: number
  /** They may show anything. */
  isOfNumbers?: boolean
} {
  const parts = partsIn(said)
  const items: (Item & { joint: string })[] = []
  const open: Part[] = []
  const dealt: Item[] = []
  const named = (words: string) => items.findLast((each) => isAgain(words, each))
  for (const [at, part] of parts.entries()) {
    const { joint, looks, marks, words } = part
    const item = { ...itemOf(part), joint }
    const isOfName = isNaming(part)
    // "The violin, the old man. The violin in wide, too"
    const called = itemCalled(part, items) ?? named(words)
    const last = called ?? (isOfName ? undefined : items.at(-1))
    // "Four clips" are all that there are to be, and "one more" behind others is one.
    const isFurther = !called && items.length > 0 && marks.some(isNumber)
    // "4 clips: … 3 upright, 1 wide (the storm)" deals shapes to those that are named.
    const isDealt = isFurther && !isOfName && looks.length > 0 && countOf(items) === totalIn(open)
    const next = parts[at + 1]
    const one = isDealt && next?.joint.includes('(') ? named(next.words) : undefined
    if (one) one.looks.push(...looks)
    else if (isDealt) dealt.push(item)
    else if (looks.length > 0 && REST.test(words)) items.push({ ...restOf(part), joint })
    else if (!last && isOfName) items.push(item)
    else if (!last) open.push(part)
    else if (isOfAll(part, last)) continue
    else if (!isOfName && isFurther) items.push(item)
    else {
      last.looks.push(...looks)
      last.isWhole ||= item.isWhole
    }
  }
  for (const { count, looks } of dealt)
    for (const item of items.filter((each) => each.looks.length === 0).slice(0, count))
      item.looks = looks
  const total = totalIn(open)
  if (items.length === 0) return { items: itemsCounted(open), total, isOfNumbers: true }
  // "Robot and teddy upright": what is said of the second one holds for the first one, too.
  const shared = items.map(({ joint: _own, ...item }, at): Item => {
    const next = items[at + 1]
    const isOfBoth =
      next?.isInOne && JOINED.test(next.joint) && item.looks.length === 0 && !item.isWhole
    return isOfBoth ? { ...item, looks: next.looks } : item
  })
  return { items: shared, total }
}
