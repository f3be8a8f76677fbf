import {
  askedOf,
  type Reading,
  type PlanLine,
  topicPhraseOf,
  withPlanLines,
} from '../../requests/index.ts'
import type { Spoken } from '../wish.ts'
import type { Marked } from './marked.ts'
import { isTelling, oneOfSeveral } from './named-topics.ts'
import { namesPlace } from './spoken-results.ts'
import { sharedCountIn } from './topic-shares.ts'

/** "Not the one with the dog" wants as many, "drop the one with the dog" one less. */
const GOING =
  /\b(?:drop|scrap|delete|remove|lose|bin|ditch|get rid|can go|has to go|must go|take out|take away)\b/i

/** "The one with the dog shouldn't be in it" */
const OUT = /\b(?:not?|without|skip|leave|leaving|forget|never|nothing)\b/i
/** "The two about recall" */
const DESCRIBED =
  /^(?:the )?(?:ones?|two|three|four|clips?|bits?|\d+)(?: clips?| ones?)? (?=(?:about|with|where|of|on|from)\b)(?:(?:about|with|of|on|from) )?/i

/** "The pivot table one" */
const BY_NAME = /^the (.+) ones?$/i

const descriptionIn = (words: string): string =>
  namesPlace(words) ? words : words.replace(DESCRIBED, '').replace(BY_NAME, '$1')
const isDescription = (words: string): boolean =>
  descriptionIn(words) !== words && isTelling(descriptionIn(words))

/** Planned clips have no places yet: "the second one" is one of them, and "the one with the dog" a topic. */
function withoutPlanned(
  { text, subjects }: Reading,
  request: string,
  marked: Marked,
  { count }: Spoken,
  present?: number,
) {
  const { wanted } = askedOf(request)
  const dropped = marked('results').map((words) => {
    const topic = oneOfSeveral(words.replace(/ ones?$/i, ''), wanted)
    const isPlace = !topic && !isDescription(words) && namesPlace(words)
    return { isPlace, topic, phrase: topic ?? topicPhraseOf(descriptionIn(words)) }
  })
  if (!GOING.test(text) && !OUT.test(text) && !subjects.includes('delete'))
    return { lines: [], count: present }
  const lines = dropped.flatMap(({ isPlace, phrase }): PlanLine[] =>
    isPlace ? [] : [['Without', phrase]],
  )
  const isFewer = GOING.test(text) || dropped.every(({ isPlace }) => isPlace)
  const isOfTopic = dropped.some(({ topic }) => topic)
  const shared = isOfTopic ? sharedCountIn(withPlanLines(request, lines)) : undefined
  return { lines, count: shared ?? (isFewer && present ? Math.max(1, present - count) : present) }
}

/** "Drop the second one, and no politics": how many go beside what else is said. */
export const droppedBeside = ({ text }: Reading, marked: Marked, { count }: Spoken): number =>
  GOING.test(text) && marked('unwanted').length > 0 && marked('results').some(namesPlace)
    ? count
    : 0

/** What becomes of a plan when a message drops some of its clips, or says nothing else of them. */
export function changeOfPlanned(
  said: Reading,
  request: string,
  marked: Marked,
  spoken: Spoken,
  present?: number,
): { lines: PlanLine[]; count?: number } | undefined {
  // "30 seconds each, and the last one about cake" speaks of all, and so does "3, but keep the last".
  if (!spoken.isOfSome || marked('wanted', 'unwanted', 'count').length > 0) return undefined
  const isDropped =
    said.passages.every(({ mark }) => mark === 'results' || mark === 'kept') &&
    !said.looks.length &&
    !said.acts.includes('others') &&
    said.subjects.every((subject) => subject === 'delete')
  return isDropped
    ? withoutPlanned(said, request, marked, spoken, present)
    : { lines: [], count: present }
}

/** "Swap the one on crypto for the pensions" */
export const exchangedIn = (marked: Marked): string[] =>
  marked('wanted').length > 0 ? marked('results').filter(isDescription).map(descriptionIn) : []
