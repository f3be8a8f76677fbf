import type { Aspect } from '@kavrix/service-records'

import {
  namesShapesApart,
  SHAPE,
  shapeIn,
  shapeOfPlace,
  shapesSaidIn,
} from '../../../../requests/index.ts'
import { clipsThat } from '../../../../runs/brief.ts'
import { ALL, REST } from '../../clips-spoken-of/clips-meant.ts'
import { newestOf, presentOf } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import { isNew } from '../../measures/own-looks.ts'
import { changedWish } from '../../message/changed-wish.ts'
import { ANY_NEW, EXCHANGING } from '../../message/giving-way.ts'
import { shapedIn, withNewIn } from '../../open-plan/new-in-shape.ts'
import { formOf, wantsOthers, type Wish } from '../../wish.ts'
import { namesSaidIn } from '../named/names-said.ts'
import type { Said } from '../named/parts-said.ts'
import { shapeLeft, shapeUsual } from './shape-of-new.ts'

/** "Another one, but the first one upright" */
const AND = /(?:\b(?:and|but|plus)|,)\s*$/i
const IN_SHAPE = new RegExp(String.raw`^ (?:(?:in|as|an?|is|should be|to be) )*${SHAPE}\b`, 'i')

const OF_THEM = /\bof (?:them|those|these)\b/i

/** Whether an order says its shape of a clip that it names, and of no new one */
const isOfNamed = ({ read: { text }, names }: Said): boolean =>
  names.some((each) => {
    const start = text.indexOf(each.text)
    const behind = text.slice(start + each.text.length)
    return start > 0 && AND.test(text.slice(0, start)) && IN_SHAPE.test(behind)
  })

/** "But make the new ones square", behind an order for some */
const OF_NEW_ONES = /\bnew (?:ones?|clips?|two|three)\b/i

/** What a message says of new clips: the shapes that it wants them in, and the places of those in whose place they come */
type OfNew = {
  shapes: (Aspect | undefined)[]
  places: number[]
  /** "2 more, one wide and one square": one for each, where it names none */
  ofEach: Aspect[]
}

function saidOfNew(there: Wish, text: string, facts: Facts): OfNew {
  const { said } = changedWish(there, text, facts).latest!
  const { parts, places } = namesSaidIn(said, presentOf(there, facts))
  const ofNew: OfNew = { shapes: [], places: [], ofEach: [] }
  let told = ''
  let isLast = false
  for (const [at, part] of parts.entries()) {
    const { read, names, besides } = part
    const shape = isOfNamed(part) ? undefined : (shapeIn(read.text) ?? shapeOfPlace(read.text))
    const isNaming =
      names.length + besides.length > 0 || [ALL, REST].some((all) => all.test(read.text))
    const isThere = names.some((each) => places.get(each)!.length > 0)
    // "The seagull in, upright" may sound like one that is there.
    const isOfNew =
      wantsOthers(read) ||
      ANY_NEW.test(read.text) ||
      (!isThere && names.length + besides.length > 0)
    // "The pilot, | upright as well"
    const isOfTold = told !== '' && names.length > 0 && OF_NEW_ONES.test(read.text)
    if (isOfTold || (isLast && !isNaming && !isOfNew))
      ofNew.shapes.push(...(shape ? [ofNew.shapes.pop() ?? shape] : []))
    else if (isOfNew) {
      // "The upright ones are good, 2 more of them"
      const before = parts[at - 1]?.read.text ?? ''
      ofNew.shapes.push(shape ?? (OF_THEM.test(read.text) ? shapeIn(before) : undefined))
      // "Another one from the boat builder" takes no place of his others.
      const isInPlace = read.acts.includes('others') || EXCHANGING.test(read.text)
      if (isInPlace) ofNew.places.push(...names.flatMap((each) => places.get(each)!))
    }
    isLast = isOfNew || (isLast && !isNaming)
    if (isLast) told += read.text
  }
  const isNamed = parts.some(({ besides }) => besides.some(({ mark }) => mark === 'wanted'))
  const ofEach = namesShapesApart(told) && !isNamed ? shapesSaidIn(told) : []
  return { ...ofNew, ofEach: ofEach.map(({ aspect }) => aspect) }
}

/** The shapes of the clips that go for new ones, where a message says so: "two others instead of the goat" */
function shapesGone(there: Wish, plan: Wish, { places }: OfNew, text: string): Aspect[] {
  const { projectIds, shapes } = there.results!
  const gone = clipsThat(plan, 'replaced')
  const named = places.map((at) => projectIds[at]!).filter((id) => gone.includes(id))
  const hasBack = plan.clips!.some(({ isBack }) => isBack)
  const ids = named.length > 0 || hasBack || !EXCHANGING.test(text) ? named : gone
  return ids.map((id) => shapes[projectIds.indexOf(id)]!)
}

const AS_LAST = /\bsame (?:thing |again )?(?:for|with|w)\b/i

/** "Same for the fish lady": the shape of the clips that were made last */
function shapeOfLast(there: Wish, text: string): Aspect | undefined {
  const shapes = AS_LAST.test(text) ? newestOf(there).map((at) => there.results!.shapes[at]!) : []
  return new Set(shapes).size === 1 ? shapes[0] : undefined
}

/**
 * A plan for what a message orders beside finished clips, with the shape that new ones get: the one that is said of them,
 * or else that of the clips in whose place they come, or the one that most clips have then.
 */
export function withShapeUnsaid(there: Wish, plan: Wish, text: string, facts: Facts): Wish {
  const isOfClips = there.isDone && there.results && plan.before?.isDone && formOf(plan) === 'clips'
  // What each order comes to by itself has its own shapes, but none by clips that only go.
  const isOpen = !plan.isDone || (clipsThat(plan, 'replaced').length > 0 && !EXCHANGING.test(text))
  if (!isOfClips || !isOpen || !plan.clips?.some(isNew)) return plan
  const clips = shapedIn(plan)
  // A story that comes in several shapes was ordered so.
  if (new Set(clips.filter(isNew).map((clip) => clip.aspect)).size > 1) return plan
  const ofNew = saidOfNew(there, text, facts)
  const news = clips.filter(isNew)
  if (ofNew.ofEach.length === news.length) return withNewIn(plan, ofNew.ofEach)
  const [said, ...others] = new Set(ofNew.shapes)
  if (others.length > 0) return plan
  const gone = said ? [] : shapesGone(there, plan, ofNew, text)
  // "Swap the first and the last for others": each comes in its turn.
  if (gone.length === news.length) return withNewIn(plan, gone)
  const ofGone = new Set(gone).size === 1 ? gone[0] : undefined
  const left = EXCHANGING.test(text) ? undefined : shapeLeft(clips, there, facts)
  const usual = shapeOfLast(there, text) ?? shapeUsual(clips, there, facts)
  const aspect = said ?? ofGone ?? usual ?? left
  return withNewIn(
    plan,
    news.map(() => aspect),
  )
}
