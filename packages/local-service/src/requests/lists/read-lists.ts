import {
  type MarkedPassage,
  type MessageReading,
  messageReadingOf,
  type Present,
  type Subject,
} from '@kavrix/request-reader'

import { doOverlap, isPlace, rangeOf } from '../marked/passages.ts'
import { inKnownTimes } from './known-times.ts'
import { listedIn } from './listed-parts.ts'
import { withListedSubjects } from './listed-subjects.ts'
import { isOnePlace, type Passage, withoutMoments, withParts } from './marked-parts.ts'
import { measureIn, withMeasure } from './measures.ts'
import type { PartList } from './parts.ts'
import { isOfClipLength } from './places.ts'
import { areDoubtful } from './refusals.ts'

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
  const known = inKnownTimes(plain, clear)
  const first = messageReadingOf(known, present)
  if (!first) return undefined
  const told = withoutClips(found, first)
  // Beside clips that last so long, a reader would take any time for a length.
  const measure = measureIn(told, present.state === 'none' ? first.passages : [], text)
  const lists = measure ? [] : told
  const isRead = lists.every((list) => clear.includes(list) || isOnePlace(list, first.passages))
  const shown = isRead ? known : inKnownTimes(plain, lists)
  const { passages, leastSure, ...read } = isRead ? first : messageReadingOf(shown, present)!

  const isOfWhole = present.form === 'edit' || first.acts.includes('edit')
  const marksIn = (all: MarkedPassage[]): Passage[] => {
    const measured = measure ? withMeasure(all, measure) : all
    const placed = withParts(withListedSubjects(measured, known), lists, text)
    return isOfWhole ? withoutMoments(placed) : placed
  }
  const asWritten = (words: string): string =>
    text.slice(shown.indexOf(words)).slice(0, words.length)
  return {
    ...withLists({ ...read, passages, subjects: first.subjects }, lists, known, present),
    passages: marksIn(passages),
    leastSure: leastSure && {
      words: asWritten(leastSure.words),
      passages: marksIn(leastSure.passages),
    },
  }
}
