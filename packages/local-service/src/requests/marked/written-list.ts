import type { MarkedPassage } from '@kavrix/request-reader'

import { tellingStemsIn } from '../../english/words.ts'
import { itemsNumberedIn } from '../words/items-numbered.ts'
import { looksIn } from '../words/looks.ts'
import { likeOf } from '../words/moods.ts'
import { ORDINALS } from '../words/numbers.ts'
import { countNamed } from './counts.ts'
import { isLength } from './lengths.ts'

const CLIP = '(?:clip|video|short|reel|one)'
/** "Clip 1: …", "First clip: …", "and the second: …" */
const LABEL = new RegExp(
  String.raw`(?<=^|[.,;:!?\u23ce(]\s*|\band )(?:the )?(?:${CLIP} ?(?:no\.? ?|number )?\d+|(?:${ORDINALS.join('|')}|last|\d+(?:st|nd|rd|th))(?: ${CLIP})?) ?[:=]\s*`,
  'giu',
)
/** "- Hero 2: …": a line that names and numbers a thing */
const LINE_LABEL = /(?<=^|\u23ce\s*)(?:[•*-]\s*)?(?:\p{L}+ ?)?#?\d+ ?(?:[:=)]|[.–-](?= ))\s*/giu
/** "Two clips: the first is …, the second is …" */
const COUNTED_LABEL = new RegExp(
  String.raw`(?<=[.,;:\u23ce]\s*|\band )the (?:${ORDINALS.join('|')}|last|other)(?: ${CLIP})? (?:is|being|shows?|should be|would be) `,
  'giu',
)
const QUOTE = /"([^"]{4,})"/
const SENTENCE_END = /[.!?;\u23ce]|$/
const SENTENCE = /^[^.!?;\u23ce]+/

const isNumber = ({ mark }: MarkedPassage): boolean => /^(?:count|some|further)$/.test(mark)

type Entry = { start: number; text: string }

/** "Leaking roof / paddling pool", "the lawsuit (the folder)": one story, told by two things */
const inWords = (said: string): string =>
  said.replaceAll(/\s*\/\s+|\s+\/\s*/g, ' and ').replace(/ \((\p{L}[^()]*)\)$/u, ' with $1')

/** What an entry shows: the words that it quotes, or else its first sentence */
function entryAt(text: string, start: number, end: number): Entry | undefined {
  const words = text.slice(start, end)
  const quoted = QUOTE.exec(words)
  const said = quoted?.[1] ?? SENTENCE.exec(words)?.[0].replace(/,? (?:and|then)?\s*$/i, '') ?? ''
  const { aspect, length, level } = looksIn(said)
  const isOfLook = (aspect ?? length ?? level) !== undefined
  if (isOfLook || tellingStemsIn(said).length === 0) return undefined
  return { start: start + words.indexOf(said), text: inWords(said.trim()) }
}

/**
 * "Clip 1: the soup. Clip 2: the sheep": whoever numbers what they want has said what each clip shows, and
 * nobody needs to guess it. Nothing where an entry tells how a clip is to look.
 */
export function withWrittenList(marked: MarkedPassage[], text: string): MarkedPassage[] {
  const numbered = itemsNumberedIn(text)
  // "1. the flood, 2. the goat" counts its items, and no clips of them.
  const passages = marked.filter(
    (each) => !isNumber(each) || !numbered.some(({ index }) => index === each.start),
  )
  const counted = [...text.matchAll(COUNTED_LABEL)]
  const isCounted = passages.some(
    (each) => isNumber(each) && countNamed(each.text) === counted.length,
  )
  const lines = [...text.matchAll(LINE_LABEL)]
  const found = [lines, numbered].find(({ length }) => length > 1) ?? [...text.matchAll(LABEL)]
  const labels = isCounted ? counted : found
  const entries = labels.flatMap(
    ({ index, 0: label }, at) =>
      entryAt(text, index + label.length, labels[at + 1]?.index ?? text.length) ?? [],
  )
  if (entries.length < 2 || entries.length < labels.length) return passages
  const first = labels[0]!.index
  const known = { likelihood: 1, contrary: 0 }
  // "Style: funny", "no swearing": what is said behind the list holds for all of it.
  const end = SENTENCE_END.exec(text.slice(entries.at(-1)!.start))?.index ?? 0
  const isOfAll = ({ mark, text: said, start }: MarkedPassage): boolean =>
    start > entries.at(-1)!.start + end && (mark === 'unwanted' || likeOf(said) !== undefined)
  const others = passages.filter((each) => each.start < first || isLength(each) || isOfAll(each))
  // "3x social cutdowns" are the clips that the list numbers.
  const isOfNumber = ({ mark, start }: MarkedPassage): boolean =>
    mark === 'wanted' &&
    others.some(
      (each) =>
        isNumber(each) &&
        countNamed(each.text) === entries.length &&
        /^ ?[x×]? ?$/i.test(text.slice(each.start + each.text.length, start)),
    )
  const list: MarkedPassage[] = [
    ...others.filter((each) => each.start >= first || !(isNumber(each) || isOfNumber(each))),
    { mark: 'count', text: String(entries.length), start: first, ...known },
    ...entries.map((entry): MarkedPassage => ({ mark: 'wanted', ...entry, ...known })),
  ]
  return list.toSorted((one, other) => one.start - other.start)
}
