import type { MarkedPassage } from '@kavrix/request-reader'

import { NUMBER_WORDS } from '../../english/numbers-said.ts'
import { isOnlyMood, likeMeant, moodNamed } from '../words/moods.ts'
import { isLength } from './lengths.ts'

/** "Something funny", "the five funniest moments" */
const KINDS = [
  /\bsomething (?:else )?(?:that['’]?s )?(?<like>\p{L}+)\b/giu,
  /(?<!\b(?:no|not|any|other) )\b(?<like>\p{L}+) (?:moments|clips|bits|parts|scenes|stories)\b/giu,
]

/** "Swap the second one for something sadder", "and something touching for the end?": nobody says that of what is there. */
const ORDERED_KINDS = [
  /(?:^\W*|\b(?:for|with|by|into|want|need|prefer|rather|give me|and|plus|also|then|maybe|(?:think|thinking) of)\W+)something (?:(?:else|that['’]?s|a (?:bit|little)|much|more|really) )*(?<like>\p{L}+(?:-\p{L}+)?)(?=\W*$|[.,;!?]|,? (?:please|pls|instead|too|for|at|to|as|then|this time)\b)/giu,
]

/** "And something touching for the end?" asks for a clip, and for no answer. */
const ONLY_KIND =
  /^\W*(?:(?:and|plus|also|then|maybe|or|oh)\b\W*)*something (?:else )?(?<like>\p{L}+(?:-\p{L}+)?)(?: (?:for|at|to|as|instead|too|please|pls)\b[^.!?]*)?\W*$/iu

export function ordersOnlyKind(text: string): boolean {
  const { like } = ONLY_KIND.exec(text)?.groups ?? {}
  return like !== undefined && (isOnlyMood(like) || likeMeant(like) !== undefined)
}

/** What an order of any clips begins with */
const ORDERING =
  /^\W*(?:(?:hi|hey|hello|please|pls|can|could|i|you|we|want|need|like|would|get|have|make|give|me|us|an?|some|something|of|these|this|video|film|clips?|shorts?|reels?|ones?|stor(?:y|ies)|moments?)\b\W*)*/i

/** "2 clips that go to the heart": what an order says beside its number, where nothing else of it is marked */
function kindUnmarked(passages: MarkedPassage[], whole: string): { start: number; text: string }[] {
  if (!passages.every(({ mark }) => mark === 'count')) return []
  const open = passages.reduce(
    (text, { start, text: { length } }) =>
      text.slice(0, start) + ' '.repeat(length) + text.slice(start + length),
    whole,
  )
  return [...open.matchAll(/[^,.;:!?\u23CE]+/g)].flatMap(({ index, 0: clause }) => {
    const like = likeMeant(clause.replace(ORDERING, '').trim())
    return like ? { start: index, text: moodNamed(like) } : []
  })
}

/** "The proposal, and something funny to go with it": a kind of thing that somebody wants, whether it is marked or not */
export function withSomeOfKind(passages: MarkedPassage[], whole: string): MarkedPassage[] {
  const isOrder = passages.some(({ mark }) => mark === 'wanted' || mark === 'count')
  const kinds = isOrder ? [...KINDS, ...ORDERED_KINDS] : ORDERED_KINDS
  const found = kinds.flatMap((kind) => [...whole.matchAll(kind)])
  const named = found.flatMap(({ index, 0: words, groups }) => {
    const { like } = groups!
    const start = index + words.lastIndexOf(like!)
    const isMarked = passages.some(
      (each) => each.start <= start && start < each.start + each.text.length,
    )
    const isLiked = isOnlyMood(like!) || likeMeant(like!) !== undefined
    return isLiked && !isMarked ? { start, text: moodNamed(like!) } : []
  })
  const each = [...new Map(named.map((own) => [own.start, own])).values()]
  const added = (each.length > 0 || !isOrder ? each : kindUnmarked(passages, whole)).map(
    (own): MarkedPassage => ({ mark: 'wanted', likelihood: 1, contrary: 0, ...own }),
  )
  return added.length > 0
    ? [...passages, ...added].toSorted((one, other) => one.start - other.start)
    : passages
}

const BEST = new RegExp(
  String.raw`\b(${NUMBER_WORDS.slice(2).join('|')}|\d) (?:very )?(?:best|most \p{L}+|\p{L}{3,}est) $`,
  'iu',
)

/** "The two best love stories, and one about the band": their number counts, whether it is marked or not. */
export const withBestCounted = (passages: MarkedPassage[], whole: string): MarkedPassage[] =>
  passages.flatMap((each) => {
    const found = each.mark === 'wanted' ? BEST.exec(whole.slice(0, each.start)) : null
    const isMarked = passages.some(
      ({ start, text }) => found && start < each.start && start + text.length > found.index,
    )
    if (!found || isMarked) return [each]
    return [{ ...each, mark: 'some' as const, text: found[1]!, start: found.index }, each]
  })

/** "2 funny ones, and something touching for the end" are three. */
export function withSomethingCounted(passages: MarkedPassage[], whole: string): MarkedPassage[] {
  const [number, kind, next, ...others] = passages.filter((each) => !isLength(each))
  const isTwo = number?.mark === 'count' && kind?.mark === 'wanted' && next?.mark === 'wanted'
  if (!isTwo || others.length > 0) return passages
  const isOfKind = /^ [^,.;:!?]*$/.test(
    whole.slice(number.start + number.text.length, kind.start + 1),
  )
  const between = whole.slice(kind.start, next.start)
  const something = /,? (?:and|plus|&) (?:also )?(?<some>something )(?:else )?$/i.exec(between)
  if (!isOfKind || !something) return passages
  const start = kind.start + something.index + something[0].indexOf('something')
  const some = { ...next, mark: 'some' as const }
  return passages.flatMap((each) =>
    each === number
      ? { ...each, mark: 'some' as const }
      : each === next
        ? [{ ...some, text: 'one', start }, each]
        : each,
  )
}
