import {
  type MarkedPassage,
  type MessageReading,
  messageReadingOf,
  type Present,
  type Subject,
} from '@kavrix/request-reader'

import { doOverlap, isPlace, rangeOf } from '../marked/passages.ts'
import { withChosenParts, withChosenSubjects } from './chosen-parts.ts'
import { inKnownTimes, withKnownTimes } from './known-times.ts'
import { withDashes } from './line-marks.ts'
import { withListedSubjects } from './listed-subjects.ts'
import { partListsIn } from './lists.ts'
import { isOnePlace, type Passage, withoutMoments, withParts } from './marked-parts.ts'
import { measureIn } from './measures.ts'
import { withoutOtherNumbers } from './other-numbers.ts'
import { withOwnOrders } from './own-orders.ts'
import type { Part, PartList } from './parts.ts'
import { isOfClipLength } from './places.ts'
import { isOfWords } from './points.ts'
import { areDoubtful, withRefused } from './refusals.ts'
import { LABELS } from './tables.ts'

/** It tells what to show, and nothing is cut out. */
const CUT_LIST = /\b(?:cut|edit)[ -]?list\b/i

/**
 * A message with each line of its lists behind a dash. Once there are clips, "1. super 2. too long" may speak
 * of these, unless further ones are wanted.
 */
export function inLines(text: string, present: Present): string {
  const listed = withDashes(text)
  const isOfOthers =
    present.state !== 'made' ||
    listed === text ||
    messageReadingOf(withKnownTimes(listed), present)?.acts.includes('more')
  return isOfOthers ? listed : text
}

/** A message with the lists of parts in it, some of which only their reader can tell from lengths */
type Listed = { text: string; lists: PartList[]; clear: PartList[] }

function listedIn(message: string, present: Present): Listed {
  const known = withoutOtherNumbers(message, present)
  const isOfFilm = ({ start, end }: Part): boolean =>
    known.slice(start, end) === message.slice(start, end)
  const told = partListsIn(message)
    .map((list) => ({ ...list, parts: list.parts.filter(isOfFilm) }))
    .filter(({ parts }) => parts.length > 0)
  const { text, lists: chosen } =
    told.length > 0
      ? withChosenParts(known, told.map(withRefused))
      : { text: present.state === 'none' ? withChosenSubjects(known) : known, lists: [] }
  const lists = withOwnOrders(chosen, text, present)
    // "0:45 cut the cough" names no part.
    .filter(({ parts }) => !parts.some((part) => part.isOut && part.isOfAnyLength))
  const isInSentence = ({ start, end, parts }: PartList): boolean =>
    parts.length === 1 &&
    !isOfWords(parts[0]!) &&
    /\p{L}/u.test((text.slice(0, start) + text.slice(end)).replaceAll(LABELS, ''))
  const plain = text.replace(CUT_LIST, (name) => 'list'.padStart(name.length))
  return { text: plain, lists, clear: lists.filter((list) => !isInSentence(list)) }
}

/** "The first and the last, 20 seconds each" names clips, and no part of the film. */
function withoutClips(lists: PartList[], { passages }: MessageReading): PartList[] {
  const clips = passages.filter((each) => each.mark === 'results' && !/\d:\d/.test(each.text))
  return lists.filter((list) => !clips.some((clip) => doOverlap(list, rangeOf(clip))))
}

/** What a message says, whose lists may each have been read as a single part. */
function withLists(
  reading: MessageReading,
  lists: PartList[],
  text: string,
  present: Present,
): MessageReading {
  const { acts, subjects, passages } = reading
  if (present.state === 'none' && areDoubtful(lists, text, reading))
    return {
      ...reading,
      acts: acts.filter((act) => act !== 'edit'),
      subjects: [...subjects, 'unsaid'],
    }
  const count = lists.flatMap(({ parts }) => parts).length
  const isOfClips = lists.some(({ parts }) =>
    parts.every((part) => part.isWithin ?? isOfClipLength(part)),
  )
  // Of a single part one clip is meant, unless it is longer than that; and a part of that length is a clip.
  const meant = subjects.map((subject) =>
    subject === 'single' && count === 1 && !isOfClips ? 'unsaid' : subject,
  )
  const isTold = (subject: Subject): boolean =>
    subject === 'single' ? count < 2 : subject !== 'unsaid' || !isOfClips
  // "3:10-3:40 without the pauses" is a clip, and nothing else goes.
  const isShown = passages.filter(isPlace).every(({ mark }) => mark === 'from')
  const isTight = isOfClips && isShown && subjects.includes('tight')
  return {
    ...reading,
    acts: acts.filter((act) => act !== 'edit' || !isTight),
    subjects: meant.filter(isTold),
  }
}

/**
 * What a message says. Its times are known already, in whatever spelling and list they stand: the words
 * around them tell whether these parts are wanted.
 */
export function readWithLists(text: string, present: Present): MessageReading | undefined {
  const { text: plain, lists: found, clear } = listedIn(text, present)
  const shown = inKnownTimes(plain, clear)
  const read = messageReadingOf(shown, present)
  if (!read) return undefined
  const isFirst = present.state === 'none'
  const lists = withoutClips(found, read)
  // Beside clips that last so long, a reader would take any time for a length.
  const measured = isFirst ? read.passages : []
  const [first, ...others] = lists
  const measure = first && others.length === 0 ? measureIn(first, measured, text) : undefined
  const measures = measure ? [measure] : []
  const placing = lists.filter(({ start }) => !measures.some((each) => each.start === start))
  const isRead = placing.every((list) => clear.includes(list) || isOnePlace(list, read.passages))
  const shownAgain = isRead ? shown : inKnownTimes(plain, placing)
  const again = isRead ? read : messageReadingOf(shownAgain, present)!

  const isMeasure = (each: MarkedPassage): boolean =>
    measures.some((measure) => doOverlap(rangeOf(measure), rangeOf(each)))
  const isOfWhole = present.form === 'edit' || read.acts.includes('edit')
  const marksIn = (passages: MarkedPassage[]): Passage[] => {
    const all = [...passages.filter((each) => !isMeasure(each)), ...measures]
    const placed = withParts(withListedSubjects(all, shown), placing, text)
    return isOfWhole ? withoutMoments(placed) : placed
  }
  const asWritten = (words: string): string =>
    text.slice(shownAgain.indexOf(words)).slice(0, words.length)
  const { passages, leastSure } = again
  return {
    ...withLists({ ...again, subjects: read.subjects }, placing, shown, present),
    passages: marksIn(passages),
    leastSure: leastSure && {
      words: asWritten(leastSure.words),
      passages: marksIn(leastSure.passages),
    },
  }
}
