import type { Aspect } from '@kavrix/service-records'

import { type Reading, readingOf, shapesOfEachIn, shapesSaidIn } from '../../../requests/index.ts'
import { isMade } from '../../../runs/brief.ts'
import { ALL, REST } from '../clips-spoken-of/clips-meant.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { type Planned, plannedBy } from '../clips-wanted/there/planned.ts'
import type { Facts } from '../facts.ts'
import { isNew } from '../measures/own-looks.ts'
import { changedWish } from '../message/changed-wish.ts'
import { placesAbout } from '../named-clips/clips-about.ts'
import { formOf, type Wish } from '../wish.ts'
import { shapedIn, withNewIn } from './new-in-shape.ts'
import { asChange } from './open-plan.ts'

/** "Like the magician was", "not wide", "instead of square" */
const COMPARED =
  /,? ?\b(?:just )?(?:like|as) (?:the|all|my|our|those|these|before)\b[^.!?;,]*|,? ?\b(?:not|instead of|rather than) (?:in |as )?(?:an? )?[\w:]+/gi
const LIKENED = /\b(?:like|as) (?:the|all|my|our|those|these)\b/i
const BESIDE = /\b(?:too|also|as well|both|another|again)\b/i
/** But not "a new one" and "no new ones" */
const NEW =
  /\b(?:(?:the|that|this|these|those|my|both) (?:(?:two|three|other|\d+) )?|^(?:and )?)new (?:ones?|clips?|two|three)\b/i

/** "Only the new ones wide" wants the others otherwise. */
const ONLY = /\b(?:only|just)\b/i

const SHAPES = new Set(['upright', 'wide', 'square'])

/** Whether nothing but a shape is said */
const isOfShape = ({ subjects, passages, looks, ofSome }: Reading): boolean =>
  subjects.every((each) => SHAPES.has(each)) &&
  (looks.length ?? looks.level ?? ofSome) === undefined &&
  passages.every(({ mark }) => mark === 'results' || mark === 'wanted')

/** The new clips of a plan that a text names, and no finished one */
function newNamed(
  { text, passages }: Reading,
  plan: Wish,
  news: Planned[],
  facts: Facts,
): Planned[] {
  if (NEW.test(text)) return passages.every((each) => /\bnew\b/i.test(each.text)) ? news : []
  const { titles, topics = [] } = presentOf(plan.before!, facts)
  const told = news.map((each) => each.told!)
  const clips = {
    titles: [...titles, ...told.map(({ title }) => title)],
    topics: [
      ...titles.map((_, at) => topics[at] ?? ''),
      ...told.map((each) => each.topics?.[0] ?? ''),
    ],
  }
  const places = placesAbout(text, clips).map((at) => at - titles.length)
  return places.every((at) => at >= 0) ? places.map((at) => news[at]!) : []
}

/**
 * "The new one upright, like the magician was", "helmet square too": what is said of the shape of new clips alone changes
 * just these. Nothing where it may want them in a further shape.
 */
export function withNewShaped(plan: Wish, text: string, facts: Facts): Wish | undefined {
  const { isDone, before } = plan
  const isOpen = !isDone && before?.isDone === true && before.results && formOf(plan) === 'clips'
  const said = text.replaceAll(COMPARED, ' ')
  const [aspect, other] = new Set<Aspect>(shapesSaidIn(said).map((each) => each.aspect))
  if (!isOpen || !aspect || other || [ALL, REST, ONLY].some((words) => words.test(said)))
    return undefined
  const read = readingOf(said, presentOf(before, facts).present)
  if (shapesOfEachIn(text).length > 0 || !isOfShape(read)) return undefined
  const planned = plannedBy(plan)
  const news = planned.filter(({ clip }) => isNew(clip))
  const meant = newNamed(read, plan, news, facts)
  const others = shapedIn(plan).filter((clip, at) => isMade(clip) && !meant.includes(planned[at]!))
  const isLikeOthers = others.length > 0 && others.every((clip) => clip.aspect === aspect)
  if (meant.length === 0 || (BESIDE.test(said) && !isLikeOthers && !LIKENED.test(text)))
    return undefined
  const latest = {
    ...asChange(changedWish(before, text, facts).latest!),
    isOfPlanned: true as const,
  }
  // Each tells what it was to tell.
  const shows = plan.shows?.map((told) => ({ ...told, isMeant: true as const }))
  const shapes = news.map((each) => (meant.includes(each) ? aspect : undefined))
  return { ...withNewIn(plan, shapes), shows, latest }
}
