import type { MarkedPassage, Present } from '@kavrix/request-reader'

import { isLength } from './marked/lengths.ts'
import type { Reading } from './reading.ts'
import { looksIn, shapeIn } from './words/looks.ts'

/** "The first one square, and all of them shorter": from here on, all are meant again. */
const ALL = /(?<!\bof )\b(?:them|they|these|those|all|both|everything|the rest)\b/gi

const isOfLook = ({ looks, passages }: Reading): boolean =>
  (looks.aspect ?? looks.length) !== undefined || passages.some(isLength)

const OF_THEM = /^ of (?:them|these|those)\b/i

/** "One of them square", "2 wide and 2 square", "a wide one about the dog", but not "one about the dog" */
function clipsIn({ text, passages }: Reading): MarkedPassage[] {
  const isSome = ({ mark, start, text: words }: MarkedPassage, at: number): boolean =>
    mark === 'some' ||
    mark === 'results' ||
    (mark === 'count' &&
      (passages.slice(0, at).some((each) => each.mark === 'some') ||
        OF_THEM.test(text.slice(start + words.length))))
  return passages.filter((each, at) => {
    const next = passages[at + 1]
    const isOfTopic = next?.mark === 'wanted' && !shapeIn(text.slice(each.start, next.start))
    return isSome(each, at) && !isOfTopic
  })
}

const SHAPE = String.raw`square|wide\w*|landscape|horizontal|vertical|upright|portrait|tiktok|\d+:\d+`
const SHAPED = new RegExp(
  String.raw`\b(an?|one|two|three|four|\d+) (?:(?:as|in|for|is|of them) )*(?:an? )?(?:${SHAPE})\b`,
  'giu',
)

/** "One square, one landscape, one vertical": of such a list, each is one of the clips. */
function withListed(passages: MarkedPassage[], text: string): MarkedPassage[] {
  const listed = [...text.matchAll(SHAPED)]
  const isMarked = (at: number): boolean =>
    passages.some(({ start, text: { length } }) => start <= at && start + length > at)
  const added = listed
    .filter(({ index }) => !isMarked(index))
    .map(({ index, 1: words }): MarkedPassage => {
      return { mark: 'some', text: words!, start: index, likelihood: 1, contrary: 0 }
    })
  const isList = new Set(listed.map(([words]) => shapeIn(words))).size > 1
  return isList
    ? [...passages, ...added].toSorted((one, other) => one.start - other.start)
    : passages
}

/** What is said of some clips, up to the words for others or for all. */
function partsOfSome(reading: Reading): Reading[] {
  const { text, looks, passages } = reading
  const clips = clipsIn(reading)
  const starts = [
    ...clips.map(({ start }) => start),
    ...[...text.matchAll(ALL)].map((all) => all.index),
  ]
  const parts = clips.map((each): Reading => {
    const behind = each.start + each.text.length
    const end = Math.min(text.length, ...starts.filter((start) => start >= behind))
    const words = text.slice(each.start, end)
    const look = { aspect: shapeIn(words), length: looksIn(words).length }
    const lengths = passages.filter(
      (other) => isLength(other) && other.start >= behind && other.start < end,
    )
    return {
      ...reading,
      text: words,
      looks: { ...looks, ...look },
      passages: [each, ...lengths],
    }
  })
  const told = parts.filter(isOfLook)
  // "Wide for one of them"
  return told.length === 0 && clips.length === 1
    ? [{ ...reading, passages: [...clips, ...passages.filter(isLength)] }]
    : told
}

/**
 * Parts what is wanted of some clips from what is wanted of all: "make them wide, but one of them square",
 * "the last one 15 seconds, the others a minute".
 */
export function withLooksOfSome(read: Reading, { state }: Present): Reading {
  if (state === 'made') return read
  const passages = withListed(read.passages, read.text)
  const reading = { ...read, passages }
  const { text, acts, subjects, looks } = reading
  const isOfOthers = acts.includes('more') || acts.includes('others') || subjects.includes('delete')
  // "Square, 3 of them" are all that there are to be.
  const counted = passages.filter(({ mark }) => /^(?:count|some|results)$/.test(mark))
  const isOfAll = state === 'none' && counted.length < 2
  const ofSome = isOfAll || isOfOthers || !isOfLook(reading) ? [] : partsOfSome(reading)
  if (ofSome.length === 0) return read
  const ofAll = ofSome.reduce((all, part) => all.replace(part.text, ''), text)
  const left = shapeIn(ofAll)
  // "5 upright ones and 1 wide one" are six, "5 clips, one of them wide" are not.
  const isAdded = ({ start }: MarkedPassage): boolean =>
    state === 'none' && left !== undefined && /\band $/i.test(text.slice(0, start))
  const isOfSome = (each: MarkedPassage): boolean =>
    !isAdded(each) &&
    passages[passages.indexOf(each) + 1]?.mark !== 'wanted' &&
    ofSome.some((part) => part.passages.includes(each))
  return {
    ...reading,
    looks: {
      ...looks,
      aspect: ofSome.some((part) => part.looks.aspect) ? left : looks.aspect,
      length: ofSome.some((part) => part.looks.length) ? looksIn(ofAll).length : looks.length,
    },
    passages: passages.filter((each) => !isOfSome(each)),
    ofSome,
    inDoubt: undefined,
  }
}
