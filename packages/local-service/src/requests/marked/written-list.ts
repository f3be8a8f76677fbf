import type { MarkedPassage } from '@kavrix/request-reader'

import { tellingStemsIn } from '../../english/words.ts'
import { looksIn } from '../words/looks.ts'
import { countNamed } from './counts.ts'
import { isLength } from './lengths.ts'
import { ORDINALS } from './numbers.ts'

const CLIP = '(?:clip|video|short|reel|one)'
/** "Clip 1: …", "First clip: …", "and the second: …" */
const LABEL = new RegExp(
  String.raw`(?<=^|[.,;:!?\u23ce(]\s*|\band )(?:the )?(?:${CLIP} ?(?:no\.? ?|number )?\d+|(?:${ORDINALS.join('|')}|last|\d+(?:st|nd|rd|th))(?: ${CLIP})?) ?[:=]\s*`,
  'giu',
)
/** "Two clips: the first is …, the second is …" */
const COUNTED_LABEL = new RegExp(
  String.raw`(?<=[.,;:\u23ce]\s*|\band )the (?:${ORDINALS.join('|')}|last|other)(?: ${CLIP})? (?:is|being|shows?|should be|would be) `,
  'giu',
)
const QUOTE = /"([^"]{4,})"/
const SENTENCE = /^[^.!?;\u23ce]+/

type Entry = { start: number; text: string }

/** What an entry shows: the words that it quotes, or else its first sentence */
function entryAt(text: string, start: number, end: number): Entry | undefined {
  const words = text.slice(start, end)
  const quoted = QUOTE.exec(words)
  const said = quoted?.[1] ?? SENTENCE.exec(words)?.[0].replace(/,? (?:and|then)?\s*$/i, '') ?? ''
  const { aspect, length, level } = looksIn(said)
  const isOfLook = (aspect ?? length ?? level) !== undefined
  if (isOfLook || tellingStemsIn(said).length === 0) return undefined
  return { start: start + words.indexOf(said), text: said.trim() }
}

/**
 * "Clip 1: the soup. Clip 2: the sheep": whoever numbers what they want has said what each clip shows, and
 * nobody needs to guess it. Nothing where an entry tells how a clip is to look.
 */
export function withWrittenList(passages: MarkedPassage[], text: string): MarkedPassage[] {
  const counted = [...text.matchAll(COUNTED_LABEL)]
  const isCounted = passages.some(
    ({ mark, text: number }) =>
      /^(?:count|some|further)$/.test(mark) && countNamed(number) === counted.length,
  )
  const labels = isCounted ? counted : [...text.matchAll(LABEL)]
  const entries = labels.flatMap(
    ({ index, 0: label }, at) =>
      entryAt(text, index + label.length, labels[at + 1]?.index ?? text.length) ?? [],
  )
  if (entries.length < 2 || entries.length < labels.length) return passages
  const first = labels[0]!.index
  const known = { likelihood: 1, contrary: 0 }
  const others = passages.filter((each) => each.start < first || isLength(each))
  const list: MarkedPassage[] = [
    ...others.filter(({ mark, start }) => mark !== 'count' || start >= first),
    { mark: 'count', text: String(entries.length), start: first, ...known },
    ...entries.map((entry): MarkedPassage => ({ mark: 'wanted', ...entry, ...known })),
  ]
  return list.toSorted((one, other) => one.start - other.start)
}
