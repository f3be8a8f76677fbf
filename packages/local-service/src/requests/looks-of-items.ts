import type { Passage } from './lists/marked-parts.ts'
import { timesIn } from './lists/times.ts'
import { countNamed } from './marked/counts.ts'
import { isLength } from './marked/lengths.ts'
import { endOf, isNumber } from './marked/passages.ts'
import type { Reading } from './reading.ts'
import { looksIn, SHAPE_WORDS, shapeIn } from './words/looks.ts'

/** A thing of a list that becomes a clip, a subject or a part of the film, with what is said of that clip */
type Item = {
  clip: Passage
  words: string
  /** Those that stand behind it */
  behind: string
  lengths: Passage[]
  /** Those that count its clips, and not all of them */
  numbers: Passage[]
}

const clipsIn = (passages: Passage[]): Passage[] =>
  passages.flatMap((each) => {
    if (each.mark === 'wanted') return { ...each, mark: 'results' }
    const parts = each.mark === 'from' ? (each.parts ?? []) : []
    return parts.map((part): Passage => {
      const { start, end } = part
      return {
        ...each,
        text: each.text.slice(start - each.start, end - each.start),
        start,
        parts: [part],
      }
    })
  })

const PARTING = [/⏎/g, /[,;]|\b(?:and|plus)\b|&/gi]

/** Where the next of two clips begins to be spoken of */
function partingOf(text: string, one: Passage, next: Passage): number | undefined {
  const between = text.slice(endOf(one), next.start)
  const last = PARTING.map((sign) => [...between.matchAll(sign)].at(-1)).find((each) => each)
  return last && endOf(one) + last.index
}

/** "Rye and the oven, all of them square" */
const OF_ALL = /[\s,.;]*\b(?:all|both|each|every\w*|them|they|these|those)\b.*$/isu

function itemsIn(text: string, passages: Passage[]): Item[] {
  const clips = clipsIn(passages)
  const starts = clips.map((clip, at) => (at === 0 ? 0 : partingOf(text, clips[at - 1]!, clip)))
  if (clips.length < 2 || starts.includes(undefined)) return []
  return clips.map((clip, at): Item => {
    const [start, end] = [starts[at]!, starts[at + 1] ?? text.length]
    const behind = text.slice(endOf(clip), end).replace(OF_ALL, '')
    const words = `${text.slice(start, clip.start)}${' '.repeat(clip.text.length)}${behind}`
    const own = passages.filter((each) => each.start >= start && each.start < end)
    // "3 clips: rye square, oven wide, truck upright"
    const isTotal = (each: Passage): boolean => text.slice(each.start, clip.start).includes(':')
    return {
      clip,
      words,
      behind,
      lengths: clip.parts ? lengthsIn(words, start, clip) : own.filter(isLength),
      numbers: own.filter(
        (each) => isNumber(each) && !isTotal(each) && (!clip.parts || countNamed(each.text) === 1),
      ),
    }
  })
}

/** "2:14 – The goose – 20 sec" is a part of 20 seconds. */
const lasts = ({ parts = [] }: Passage, ms: number): boolean =>
  parts.some(({ from, to }) => to.share === from.share && to.ms - from.ms === ms)

/** Whoever reads messages takes the times of a list for a single part, and marks no length in it. */
const lengthsIn = (words: string, from: number, clip: Passage): Passage[] =>
  timesIn(words)
    .filter(({ kind, ms }) => kind === 'length' && !lasts(clip, ms))
    .map(({ start, end }) => ({
      ...clip,
      mark: 'length',
      text: words.slice(start, end),
      start: from + start,
      parts: undefined,
    }))

/** With one number for each subject, in front of it, where it is to have several clips */
function withNumbers(passages: Passage[], items: Item[]): Passage[] {
  const counts = new Map(
    items.map(({ clip, numbers }) => [
      clip.start,
      Math.max(1, ...numbers.map(({ text }) => countNamed(text) ?? 1)),
    ]),
  )
  const isOfOne = [...counts.values()].every((count) => count === 1)
  const numbers = items.flatMap((item) => item.numbers)
  return passages
    .filter((each) => !numbers.includes(each))
    .flatMap((each) => {
      const count = isOfOne || each.mark !== 'wanted' ? undefined : counts.get(each.start)
      return count ? [{ ...each, mark: 'some', text: String(count) }, each] : each
    })
}

type Told = string | undefined

/**
 * Whether things of a list each tell something of their own, all of it or what stands behind them: "rye
 * square, oven" wants one of them square, and "rye, oven square" may want both.
 */
const areOwn = (all: Told[], behind: Told[]): boolean =>
  all.length > 1 &&
  (all.every(Boolean) ? new Set(all).size > 1 : behind.slice(0, -1).every(Boolean) && !all.at(-1))

const lengthOf = (lengths: Passage[]): Told => lengths.map(({ text }) => text).join()

/** "Market square, harbour wide": of things with a shape each, one at the end of a subject is no part of it. */
const SHAPE = new RegExp(` (?:${SHAPE_WORDS})$`, 'i')
const withoutShape = (each: Passage): Passage =>
  each.mark === 'wanted' ? { ...each, text: each.text.replace(SHAPE, '') } : each

/**
 * "Rye square, oven wide", "12:00-12:45 20 sec, 20:10-20:50 30 sec": what each thing of a list says of its
 * own clip is wanted of no other.
 */
export function withLooksOfItems(reading: Reading, text: string): Reading {
  const { acts, looks } = reading
  if (acts.some((act) => act === 'summary' || act === 'teaser' || act === 'edit')) return reading
  const passages = reading.passages.map(withoutShape)
  const items = itemsIn(text, passages)
  const isShaped = areOwn(
    items.map(({ words }) => shapeIn(words)),
    items.map(({ behind }) => shapeIn(behind)),
  )
  const isMeasured = areOwn(
    items.map(({ lengths }) => lengthOf(lengths)),
    items.map(({ clip, lengths }) => lengthOf(lengths.filter(({ start }) => start > clip.start))),
  )
  if (!isShaped && !isMeasured) return reading
  const counted = withNumbers(passages, items)
  return {
    ...reading,
    looks: isShaped ? { ...looks, aspect: undefined } : looks,
    passages: isMeasured ? counted.filter((each) => !isLength(each)) : counted,
    ofSome: items.map(({ clip, words, lengths }): Reading => {
      const look = { aspect: isShaped ? shapeIn(words) : undefined, length: looksIn(words).length }
      const own = isMeasured ? lengths : []
      return { ...reading, text: words, looks: { ...looks, ...look }, passages: [clip, ...own] }
    }),
    inDoubt: undefined,
  }
}
