import {
  type MarkedPassage,
  type MessageReading,
  type Present,
  type Subject,
} from '@kavrix/request-reader'
import type { Aspect, Level } from '@kavrix/service-records'

import { readingWithFilms } from './films-alike.ts'
import { readOnce } from './kept.ts'
import { withLooksOfSome } from './looks-of-some.ts'
import { withClockParts } from './marked/clock-parts.ts'
import { withEachSpeaker } from './marked/each-speaker.ts'
import { doneWithFilms, withFilms } from './marked/films-marked.ts'
import { ordersOnlyKind } from './marked/kinds-ordered.ts'
import { withoutLength } from './marked/lengths-counted.ts'
import { withLimits } from './marked/limits-marked.ts'
import { plainMarksIn } from './marked/plain-marks.ts'
import { withQuestionsSpelt } from './marked/question-round.ts'
import { withWrittenList } from './marked/written-list.ts'
import { ownReplyIn } from './own-replies.ts'
import { asOnlyAsked, partedQuestionsIn, withOrderBehind } from './parted-questions.ts'
import type { Reading } from './reading.ts'
import { creditsIn, withCreditsSpelt } from './words/credits.ts'
import { withEdgesCounted } from './words/edges-counted.ts'
import { withItNamed } from './words/it-named.ts'
import { wantsJoining } from './words/joining.ts'
import { colorIn, looksIn, refusesShape } from './words/looks.ts'
import { withoutScript } from './words/message-text.ts'
import { isOnlyMissing, tellsMissing } from './words/missing-told.ts'
import { isOnlyMood } from './words/moods.ts'
import { withOneBeside, withOpenOne } from './words/one-beside.ts'
import { otherShapeIn, withShapesSpelt } from './words/other-shapes.ts'
import { inEnglish, isForeign } from './words/own-sentences.ts'
import { namesPartOfClip } from './words/parts-of-clips.ts'
import { postingTimeIn } from './words/posting-time.ts'
import { withSeveralStories } from './words/several-stories.ts'
import { withShortWordsSpelt } from './words/short-words.ts'
import { withUnseenTold } from './words/unseen-ones.ts'

const SHAPES: Partial<Record<Subject, Aspect>> = { upright: '9:16', wide: '16:9', square: '1:1' }
const LEVELS: Partial<Record<Subject, Level>> = { fast: 'basic', professional: 'advanced' }

/** Where no pauses are to go for it, this wants it shorter. */
const TIGHTER = /\b(?:tight(?:er|en\w*)|drag(?:s|gy|ging))\b/i

/** Shape and way are learnt: "not the professional one" wants the other. */
function looksOf(text: string, subjects: Subject[]): Reading['looks'] {
  const { aspect, ...looks } = looksIn(text)
  const isTighter = !subjects.includes('tight') && TIGHTER.test(text)
  return {
    ...looks,
    length: looks.length ?? (isTighter ? 'less' : undefined),
    ...colorIn(text),
    aspect:
      subjects.flatMap((subject) => SHAPES[subject] ?? [])[0] ??
      (aspect === 'own' ? aspect : undefined),
    level: subjects.flatMap((subject) => LEVELS[subject] ?? [])[0],
  }
}

/** Not a word of it is known, and there is nothing to doubt. */
const NOTHING: MessageReading = { acts: [], subjects: [], passages: [], struck: [], likelihood: 1 }

/** "Could that bit come out?" is said of no whole clip. */
const withCutSaid = (subjects: Subject[], text: string): Subject[] =>
  namesPartOfClip(text) && !subjects.includes('cut')
    ? subjects.map((each) => (each === 'delete' ? 'cut' : each))
    : subjects

/** "Only for the feed, so no wide" wants any other shape. */
const withoutRefused = (subjects: Subject[], text: string): Subject[] =>
  subjects.filter((each) => SHAPES[each] === undefined || !refusesShape(text, SHAPES[each]))

/** "It has lost its charm" takes nothing out. */
const withNothingLost = (subjects: Subject[], text: string): Subject[] =>
  tellsMissing(text) ? subjects.filter((each) => each !== 'delete') : subjects

/** "Without the brother nobody understands the ring clip" only speaks of that clip. */
const asTold = (reading: MessageReading, text: string): MessageReading =>
  isOnlyMissing(text)
    ? {
        ...reading,
        acts: ['chat'],
        subjects: [],
        passages: reading.passages.filter(({ mark }) => mark === 'results'),
      }
    : reading

function read(message: string, present: Present): Reading {
  const spelt = withShapesSpelt(
    withCreditsSpelt(
      withQuestionsSpelt(
        withEdgesCounted(withUnseenTold(withShortWordsSpelt(withoutScript(inEnglish(message))))),
      ),
    ),
  )
  // Of clips that are there, "the dog one" is one of them.
  const said = present.state === 'none' ? withOneBeside(withOpenOne(withItNamed(spelt))) : spelt
  const text = said.replaceAll(/(?:https?:\/\/|www\.)\S+/g, ' ').replaceAll(/\s*\n\s*/g, ' \u23ce ')
  const own = ownReplyIn(message)
  const plain = { text, acts: ['change' as const], subjects: [], passages: [], struck: [] }
  if (own) {
    // A button that names a part of the film wants just that.
    const struck = own.passages?.some(({ mark }) => mark === 'from') ? (present.about ?? []) : []
    const looks = { ...looksOf('', []), ...own.looks }
    return { ...plain, struck, isForeign: false, ...own, looks }
  }
  const known = withMood(readingWithFilms(text, present) ?? NOTHING, text)
  const reading = withKindOrdered(asTold(withPostingTime(known, text), text), text, present)
  const { acts, passages, struck, likelihood, leastSure } = reading
  const isJoining = present.state === 'made' && wantsJoining(text)
  const told = withoutRefused(withCutSaid(reading.subjects, text), text)
  const wanted = withNothingLost(told, text)
  const subjects = isJoining ? [...new Set([...wanted, 'join' as const])] : wanted
  const marksIn = (all: MarkedPassage[]): MarkedPassage[] =>
    withEachSpeaker(
      withWrittenList(
        withFilms(
          plainMarksIn(withLimits(withClockParts(all.flatMap(withoutLength), text), text), text),
          text,
        ),
        text,
      ),
      text,
    )
  const isInDoubt = leastSure && likelihood < DOUBTFUL
  return {
    text,
    ...doneWithFilms(
      { acts: withSeveralStories(text, acts), subjects, passages: marksIn(passages) },
      text,
      present,
    ),
    struck,
    looks: looksOf(text, subjects),
    credits: creditsIn(text),
    otherShape: otherShapeIn(message),
    isForeign: isForeign(text),
    inDoubt: isInDoubt ? { ...leastSure, passages: marksIn(leastSure.passages) } : undefined,
  }
}

/** Whoever asks for "something touching for the end?" wants one more. */
const withKindOrdered = (
  reading: MessageReading,
  text: string,
  { state }: Present,
): MessageReading =>
  reading.acts.every((act) => act === 'ask' || act === 'chat') && ordersOnlyKind(text)
    ? { ...reading, acts: [state === 'none' ? 'order' : 'more'], subjects: [] }
    : reading

const ONE = /^the \p{L}[^,.;:!?]* one$/iu

/** "Something funny", "the goldfish one": where only that is in doubt, whoever names it wants it. */
function withMood(reading: MessageReading, text: string): MessageReading {
  const { leastSure } = reading
  // "2 practical ones: money and paperwork"
  const isTold = leastSure !== undefined && text.includes(`${leastSure.words}:`)
  const isNamed =
    leastSure !== undefined && !isTold && (isOnlyMood(leastSure.words) || ONE.test(leastSure.words))
  const isMissed = isNamed && leastSure.passages.length > reading.passages.length
  return isMissed ? { ...reading, passages: leastSure.passages, leastSure: undefined } : reading
}

/** When clips are to be posted is neither their topic nor their number: it is a question of its own. */
function withPostingTime(reading: MessageReading, text: string): MessageReading {
  const time = postingTimeIn(text)
  if (!time) return reading
  const isInTime = ({ start, text: { length } }: MarkedPassage): boolean =>
    start < time.end && start + length > time.start
  // "About what she does every morning"
  if (reading.passages.some((each) => isInTime(each) && each.start < time.start)) return reading
  const { acts, subjects } = reading
  return {
    ...reading,
    acts: [...new Set([...acts, 'place' as const])],
    subjects: [...new Set([...subjects, 'schedule' as const])],
    passages: reading.passages.filter((each) => !isInTime(each)),
  }
}

/** Of those that are less likely, every fourth was misread. */
const DOUBTFUL = 0.2

/** Nobody needs more letters to say what they want. */
const MOST_LETTERS = 8_000

const readBeside = readOnce((key) => {
  const [message, present] = JSON.parse(key) as [string, Present]
  const readPart = (part: string): Reading => read(part, present)
  const whole = withOrderBehind(readPart(message), readPart)
  const reading = present.state === 'none' ? whole : asOnlyAsked(whole, readPart)
  const questions = partedQuestionsIn(reading, readPart)
  return withLooksOfSome({ ...reading, questions }, present)
})

/** What a message says beside what there is when it is written. */
export const readingOf = (message: string, present: Present): Reading =>
  readBeside(JSON.stringify([message.slice(0, MOST_LETTERS), present]))
