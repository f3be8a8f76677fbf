import { filmWordsIn } from '../../film-names/film-words.ts'
import { filled, REPLIES } from '../../replies.ts'
import {
  certainly,
  type GivenPart,
  isQuestion,
  type MarkedPassage,
  pointAt,
  type Reading,
} from '../../requests/index.ts'
import type { PresentPlan } from './present.ts'
import { givenBy, isOnlyOfPart, lastClauseOf, numberOf, partsToldIn } from './told-parts.ts'

const ADDING = /^\W*and\b|\b(?:also|plus|too|as well|add|another|more|new|extra)\b/i

/** The parts of the film that a message gives to single clips: "the second one until 21:00", "I meant 12:10" */
function partsGivenIn(text: string, plan: PresentPlan, { passages }: Reading): GivenPart[] {
  const told = partsToldIn(text)
  const isOfElse = passages.some(
    ({ mark, text: words }) =>
      mark === 'wanted' && !told.some(({ before }) => lastClauseOf(before).includes(words)),
  )
  if (isOfElse || !told.every((each) => isOnlyOfPart(each, plan))) return []
  // "1. 3:10-3:40 ⏎ 2. 8:00-8:45" is a list of new ones.
  const isList = told.every((each, at) => numberOf(each) === at + 1)
  if (isList && told.length > 1) return []
  // "1:04 to 1:24 of the second video" only tells which film was meant.
  const isCorrection = !ADDING.test(text) && filmWordsIn(text).length === 0
  const given = told.flatMap((each) => givenBy(each, plan, isCorrection) ?? [])
  const isOfEach = new Set(given.map(({ place }) => place)).size === told.length
  return isOfEach ? given.toSorted((one, other) => one.place - other.place) : []
}

/** "It should end at 12:50": whoever speaks of an edge moves it by hand, and pays nothing. */
export const EDGE_AT = /\b(?:start|begin|end|stop)\w*\b[^.!?]* at \d/i

/** What else a message may say of such clips */
const STAYING = new Set<MarkedPassage['mark']>(['unwanted', 'kept'])

/** Finished clips are made anew to show other parts. */
function ofFinished(
  told: Reading,
  given: GivenPart[],
  { films = [] }: PresentPlan,
  text: string,
): Reading {
  const clips = given.map(({ place }) =>
    certainly('results', filled(REPLIES.which.name, { number: place + 1 }), text.length + 1),
  )
  if (EDGE_AT.test(text))
    return { ...told, acts: ['tool', ...told.acts], subjects: ['cut'], passages: clips }
  const isOfSeveral = new Set(films.flat()).size > 1
  const parts = given.map(({ place, startMs, endMs }) => ({
    from: pointAt(startMs),
    to: pointAt(endMs),
    start: 0,
    end: text.length,
    ...(isOfSeveral && { film: films[place]![0] }),
  }))
  const place = { ...certainly('from', text), parts }
  const count = certainly('count', String(given.length), text.length)
  return {
    ...told,
    acts: ['others', ...told.acts],
    passages: [...told.passages, place, count, ...clips],
    isOfParts: true,
  }
}

/** With what a message says of the parts of single clips; nothing where it says nothing of them. */
export function withPartsGiven(
  said: Reading,
  plan: PresentPlan,
  text: string,
): Reading | undefined {
  const given = plan.present.form === 'clips' ? partsGivenIn(text, plan, said) : []
  if (given.length === 0) return undefined
  const told: Reading = {
    ...said,
    acts: said.acts.filter(isQuestion),
    passages: said.passages.filter(({ mark }) => STAYING.has(mark)),
    // "Too short, it needs to go to 21:00": its part tells how long it becomes.
    looks: { ...said.looks, length: undefined },
    subjects: said.subjects.filter((each) => each !== 'cut'),
    struck: [],
    ofSome: undefined,
    inDoubt: undefined,
  }
  return plan.present.state === 'made'
    ? ofFinished(told, given, plan, text)
    : { ...told, acts: ['change', ...told.acts], given }
}
