import { countNamed } from './marked/counts.ts'
import { isLength } from './marked/lengths.ts'
import type { Reading } from './reading.ts'

/**
 * Where a finished clip is to begin or to end, or what is to be in it: by what is said there, by a number
 * of sentences, or else as its story does.
 */
export type ClipEdge = {
  at: 'start' | 'end' | 'within' | 'only'
  words?: string
  /** So many more, or fewer */
  sentences?: number
}

const PLACE = String.raw`(?:the (?:very )?(?:bit|part|point|moment|place|sentence|line|one) )?`
const THERE = String.raw`(?:${PLACE}(?:where|when)\b)`
const ADVERBS = String.raw`(?: (?:it|that|this|them|off|out|right|again|there|only|just|instead|with|the (?:clip|video)))*?`
/** "It starts with the leeks" only tells how it is. */
const OPENINGS: [ClipEdge['at'], string][] = [
  ['start', String.raw`\b(?:start|begin|open)(?:ing)?\b${ADVERBS} (?:with|at|from|on|${THERE})`],
  ['start', String.raw`\bfrom (?:${THERE}|(?=["“])|(?=[^.?!]*\b(?:until|till?)\b))`],
  ['end', String.raw`\b(?:until|till?|up to|as far as)\b(?: ${THERE})?`],
  ['end', String.raw`\b(?:end|stop|finish)(?:ing)?\b${ADVERBS} (?:with|at|on|after|${THERE})`],
]
const OPENING = new RegExp(OPENINGS.map(([, words], at) => `(?<e${at}>${words})`).join('|'), 'gi')
/** "Where she says that" */
const SAYING =
  /^\W*(?:the (?:bit|part|point|moment|sentence|line|one) )?(?:(?:where|when|with|about) )?(?:(?:s?he|they|i|we|you|somebody|someone) (?:say|tell|go|talk)(?:s|es|ing)?(?: (?:that|about))? )?["“]?/i
const BEHIND = /["”]?(?:,? (?:and|but|then|pls|instead|rather)|, (?:please|thanks?))*[\s,;]*$/i

/** What is named there, up to the end of its sentence or the next edge */
const wordsFrom = (text: string): string =>
  /^\W*["“][^"”]+/.exec(text)?.[0].replace(/^\W+/, '') ??
  (/^[^.?!]*/.exec(text)?.[0] ?? '').replace(SAYING, '').replace(BEHIND, '')

type Named = ClipEdge & { start: number; end: number }

function edgesNamed({ text, passages }: Reading): Named[] {
  const found = [...text.matchAll(OPENING)].map(({ index, 0: { length }, groups = {} }) => {
    const [at] = OPENINGS[OPENINGS.findIndex((_, place) => groups[`e${place}`] !== undefined)]!
    return { at, start: index, from: index + length }
  })
  return found.flatMap(({ at, start, from }, place) => {
    const words = wordsFrom(text.slice(from, found[place + 1]?.start))
    const end = from + text.slice(from).indexOf(words) + words.length
    const isOfTime =
      /^\W*\d/.test(words) ||
      passages.some((each) => isLength(each) && each.start >= from && each.start < end)
    return words && !isOfTime ? { at, words, start, end } : []
  })
}

const SENTENCES =
  /\b(?:(first|opening|last|final|closing|next|previous) )?(?:(\w+) )?(?:more )?sentences?\b(?!,? (?:the one )?(?:where|when|with|about)\b)/i
const OUT =
  /\b(?:(?:can|must|has to|should) go(?! on)|cut|take|lose|drop|leave|remove|delete|skip|trim|chop|bin|without|off)\b/i

/** "Cut off the first two sentences", "it needs one more sentence" */
function sentencesNamed(text: string): ClipEdge[] {
  const [words, place = '', number = ''] = SENTENCES.exec(text) ?? []
  const isCounted = place !== '' || countNamed(number) !== undefined || /more/i.test(words ?? '')
  if (!words || !isCounted || /\b(?:only|keep)\b/i.test(text)) return []
  const count = countNamed(number) ?? 1
  const at = /first|opening|previous/i.test(place) ? 'start' : 'end'
  return [{ at, sentences: OUT.test(text) ? -count : count }]
}

const START = String.raw`\b(?:start|beginning|opening|first (?:half|bit|part))\b`
const END = String.raw`\b(?:end|ending|point|punch ?line|joke|last (?:half|bit|part))\b`
const LACK = String.raw`\b(?:missing|gone|lost|lacks?|needs?|(?:is|was|gets?|got|been) cut off)\b`
const WHOLE = /\b(?:whole|full|entire|complete) (?:[\p{L}'’]+ ){0,3}?(?:story|thing)\b/iu
/** As the story does, where nobody says how that is. */
const AS_STORY: [ClipEdge['at'][], RegExp][] = [
  [['start'], /\b(?:start|begin)s?\b[^.?!]*\b(?:earlier|sooner|too late|middle|halfway)\b/i],
  [['start'], new RegExp(`${START}[^.?!]*${LACK}|${LACK}[^.?!]*${START}`, 'i')],
  [
    ['end'],
    /\b(?:end|stop|finish|break|cut)(?:s|es)?\b[^.?!]*\b(?:early|soon|later|halfway|before|middle|abrupt\w*)\b/i,
  ],
  [['end'], new RegExp(`${END}[^.?!]*${LACK}|${LACK}[^.?!]*${END}`, 'i')],
  [['start', 'end'], WHOLE],
]

/** "The handshake at the end is missing" */
const LACKING = new RegExp(String.raw`[^.?!,]*${LACK}[^.?!]*`, 'i')
const ONLY =
  /\b(?:only|just)\b[^.?!]*\bkeep\b|\bkeep (?:only|just)\b|\b(?:only|just) (?:the|that) (?:bit|part|half)\b/i
/** "The one where she'd said yes" */
const LATER = /\bsentences?\b,? (?:the one )?(?:where|when|with|about) ([^.?!]+)/i

/** What a message wants of where a clip begins and ends; none where it is about something else. */
export function clipEdgesIn(said: Reading): ClipEdge[] {
  const { text, acts, subjects, passages } = said
  const named = edgesNamed(said)
  // "The beginning is missing, I want both in one clip"
  const isOfCut =
    subjects.includes('cut') ||
    subjects.includes('join') ||
    (acts.includes('tool') && subjects.length === 0) ||
    (WHOLE.test(text) && !passages.some(({ mark }) => mark === 'wanted' || mark === 'from'))
  const [, later] = LATER.exec(text) ?? []
  const counted = sentencesNamed(text)
  if (!isOfCut) return named.length > 0 ? named.map(({ at, words }) => ({ at, words })) : counted
  const held = passages.filter(
    ({ mark, start }) =>
      mark === 'wanted' && !named.some((each) => start >= each.start && start < each.end),
  )
  const [lacking] =
    held.length + named.length + counted.length > 0 ? [] : (LACKING.exec(text) ?? [])
  const within = later ? [later] : lacking ? [lacking] : held.map((each) => each.text)
  const own: ClipEdge[] = [
    ...within.map((words): ClipEdge => ({ at: ONLY.test(text) ? 'only' : 'within', words })),
    ...named.map(({ at, words }) => ({ at, words })),
    ...(later ? [] : counted),
  ]
  const isTold = (at: ClipEdge['at']): boolean => own.some((each) => each.at === at)
  const asStory = AS_STORY.flatMap(([ends, words]) => (words.test(text) ? ends : []))
  return [
    ...own,
    ...[...new Set(asStory)].filter((at) => !isTold(at) && !isTold('only')).map((at) => ({ at })),
  ]
}
