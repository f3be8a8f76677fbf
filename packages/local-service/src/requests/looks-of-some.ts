import type { MarkedPassage, Present } from '@kavrix/request-reader'

import { isLength } from './marked/lengths.ts'
import { certainly, endOf, inOrder, isNumber } from './marked/passages.ts'
import { countOf, isOfThem } from './ordered-clips.ts'
import type { Reading } from './reading.ts'
import { topicNamed, topicPhraseOf } from './topic-phrases.ts'
import { looksIn, shapeIn } from './words/looks.ts'
import { isWithin } from './words/topics.ts'

/** "The first one square, and all of them shorter": from here on, all are meant again. */
const ALL = /(?<!\bof )\b(?:them|they|these|those|all|both|everything|the rest)\b/gi

const ONLY = /\b(?:only|just|without|no|not|drop|instead)\b/i

const hasShape = ({ looks }: Reading): boolean => looks.aspect !== undefined
const hasLength = ({ looks, passages }: Reading): boolean =>
  looks.length !== undefined || passages.some(isLength)
const isOfLook = (part: Reading): boolean => hasShape(part) || hasLength(part)

const SHAPE = String.raw`square|wide\w*|landscape|horizontal|vertical|upright|portrait|tiktok|\d+:\d+`
const SHAPED = new RegExp(
  String.raw`\b(an?|one|two|three|four|\d+) (?:(?:as|in|for|is|of them) )*(?:an? )?(?:${SHAPE})\b`,
  'giu',
)

/** "One square, one landscape, one vertical": of such a list, each is one of the clips. */
function withListed(passages: MarkedPassage[], text: string): MarkedPassage[] {
  const listed = [...text.matchAll(SHAPED)]
  const isMarked = (at: number): boolean =>
    passages.some((each) => each.start <= at && endOf(each) > at)
  const added = listed
    .filter(({ index }) => !isMarked(index))
    .map(({ index, 1: words }) => certainly('some', words!, index))
  const isList = new Set(listed.map(([words]) => shapeIn(words))).size > 1
  return isList ? inOrder([...passages, ...added]) : passages
}

/** "The hill and the moose. The moose one in landscape": a story that is named again is the clip about it. */
function withNamedAgain(passages: MarkedPassage[]): MarkedPassage[] {
  const topicOf = ({ text }: MarkedPassage) => topicNamed(topicPhraseOf(text))
  const isWanted = ({ mark }: MarkedPassage): boolean => mark === 'wanted'
  const isAgain = (each: MarkedPassage, at: number): boolean =>
    isWanted(each) &&
    passages
      .slice(0, at)
      .some((earlier) => isWanted(earlier) && isWithin(topicOf(each), topicOf(earlier)))
  return passages.flatMap((each, at) => {
    const before = passages[at - 1]
    const isItsOne =
      isNumber(each) &&
      before !== undefined &&
      isAgain(before, at - 1) &&
      each.start - endOf(before) <= 1
    return isItsOne ? [] : isAgain(each, at) ? { ...each, mark: 'results' } : each
  })
}

/** What is said of each of these clips, up to the words for others or for all. */
function partsOf(reading: Reading, clips: MarkedPassage[]): Reading[] {
  const { text, looks, passages } = reading
  const starts = [
    ...passages.filter((each) => isNumber(each) || clips.includes(each)).map(({ start }) => start),
    ...[...text.matchAll(ALL)].map((all) => all.index),
  ]
  return clips.map((each): Reading => {
    const behind = endOf(each)
    const end = Math.min(text.length, ...starts.filter((start) => start >= behind))
    const words = text.slice(each.start, end)
    const look = { aspect: shapeIn(words), length: looksIn(words).length }
    const lengths = passages.filter(
      (other) => isLength(other) && other.start >= behind && other.start < end,
    )
    return { ...reading, text: words, looks: { ...looks, ...look }, passages: [each, ...lengths] }
  })
}

/** "One of them square", "2 wide and 2 square", "a wide one about the dog", but not "one about the dog" */
function clipsIn(reading: Reading): MarkedPassage[] {
  const { text, passages } = reading
  return passages.filter((each, at) => {
    const next = passages[at + 1]
    const isOfTopic = next?.mark === 'wanted' && !shapeIn(text.slice(each.start, next.start))
    const isCounted = each.mark === 'count' && isOfThem(reading, each)
    return (isCounted || each.mark === 'some' || each.mark === 'results') && !isOfTopic
  })
}

/**
 * "5 upright ones and 1 wide one", "2 of 20 seconds and one of a minute": numbers of a first message
 * that each have their look make up all clips; "5 clips, one of them wide" are five.
 */
function isOfEach(reading: Reading): boolean {
  const numbers = reading.passages.filter(isNumber)
  const parts = partsOf(reading, numbers)
  return numbers.length > 1 && (parts.every(hasShape) || parts.every(hasLength))
}

/** With the sum of all numbers in the place of the first */
function summedUp(passages: MarkedPassage[]): MarkedPassage[] {
  const [first, ...others] = passages.filter(isNumber)
  const sum = countOf([first!, ...others])
  return passages.flatMap((each) =>
    each === first
      ? { ...each, mark: 'count', text: String(sum) }
      : others.includes(each)
        ? []
        : each,
  )
}

/**
 * Parts what is wanted of some clips from what is wanted of all: "make them wide, but one of them square",
 * "the last one 15 seconds, the others a minute".
 */
export function withLooksOfSome(read: Reading, { state }: Present): Reading {
  if (state === 'made' || read.ofSome) return read
  const { text, looks } = read
  const isFirst = state === 'none'
  const listed = withListed(read.passages, text)
  const reading = { ...read, passages: isFirst ? withNamedAgain(listed) : listed }
  const { passages } = reading
  const isEach = isFirst && isOfEach(reading)
  const clips = isEach ? passages.filter(isNumber) : clipsIn(reading)
  // "Square, 3 of them" are all that there are to be.
  const isOfAll =
    isFirst && !clips.some(({ mark }) => mark === 'results') && passages.filter(isNumber).length < 2
  const ofSome = isOfAll ? [] : partsOf(reading, clips).filter(isOfLook)
  if (ofSome.length === 0) return read
  const ofAll = ofSome.reduce((all, part) => all.replace(part.text, ''), text)
  // "2 for TikTok, 1 for YouTube" are three.
  const numbers = passages.filter(isNumber)
  const isSum = isFirst && ofSome.some((part) => part.passages[0] === numbers[0])
  const isOfSome = (each: MarkedPassage): boolean =>
    !(isSum && isNumber(each)) &&
    passages[passages.indexOf(each) + 1]?.mark !== 'wanted' &&
    ofSome.some((part) => part.passages.includes(each))
  const left = passages.filter((each) => !isOfSome(each))
  return {
    ...reading,
    looks: {
      ...looks,
      aspect: shapeIn(ofAll),
      length: looksIn(ofAll).length,
    },
    passages: isSum ? summedUp(left) : left,
    // "The oven wide" ends nothing, and "only the oven" does.
    struck: left.length === 0 && !ONLY.test(text) ? [] : reading.struck,
    ofSome,
    inDoubt: undefined,
  }
}
