import type { MarkedPassage, Reading } from '../../../requests/index.ts'
import { filled, REPLIES } from '../../replies.ts'
import { placesAbout } from '../named-clips/clips-about.ts'
import { wantsOthers } from '../wish.ts'
import { ALL, REST } from './clips-meant.ts'
import type { PresentPlan } from './present.ts'

const THING = /\b(?:the|that) ([\p{L}'’-]+)/giu
export const POINTING = /^(?:it|(?:that|this)(?: one| clip)?)$/i

const clipAt = (place: number, start: number): MarkedPassage => {
  const text = filled(REPLIES.which.name, { number: place + 1 })
  return { mark: 'results', text, start, likelihood: 1, contrary: 0 }
}

/** The clips of which a text names something that no other one tells, the last one named last */
function placesMentioned(text: string, plan: PresentPlan): number[] {
  return [...text.matchAll(THING)].flatMap(([, name]) => {
    const places = placesAbout(name!, plan)
    return places.length === 1 ? places : []
  })
}

/** "They mustn't hear of the ghost, so swap that one": what was named before is what it points at. */
function pointedAt(said: Reading, each: MarkedPassage, plan: PresentPlan): MarkedPassage[] {
  if (each.mark !== 'results' || !POINTING.test(each.text)) return [each]
  // "I need one for the end. That one can be longer"
  const isOfNew = said.passages.some(({ mark, start }) => mark === 'further' && start < each.start)
  if (isOfNew) return []
  const place = placesMentioned(said.text.slice(0, each.start), plan).at(-1)
  return [place === undefined ? each : clipAt(place, each.start)]
}

/** With the clips that a message names by what is told in them, though nothing marks these */
export function withMentioned(said: Reading, plan: PresentPlan): Reading {
  if (plan.present.state !== 'made' || plan.titles.length < 2) return said
  const passages = said.passages.flatMap((each) => pointedAt(said, each, plan))
  const isFound = passages.some((each, at) => each !== said.passages[at])
  const inDoubt = isFound ? undefined : said.inDoubt
  const isOfRest = ALL.test(said.text) || REST.test(said.text)
  const isKeeping =
    passages.some(({ mark }) => mark === 'kept') && !passages.some(({ mark }) => mark === 'results')
  if (!isKeeping || isOfRest || !wantsOthers(said)) return { ...said, passages, inDoubt }
  // "The sock stays. It's the ghost that has to go"
  const left = passages.reduce(
    (text, { start, text: { length } }) =>
      text.slice(0, start) + ' '.repeat(length) + text.slice(start + length),
    said.text,
  )
  const going = placesMentioned(left, plan).map((at) => clipAt(at, 0))
  return { ...said, passages: [...passages, ...going.slice(-1)] }
}
