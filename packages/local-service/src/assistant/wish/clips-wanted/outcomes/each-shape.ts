import type { Outcome, Shape, StoryAfter } from '@kavrix/request-reader'
import type { Aspect } from '@kavrix/service-records'

import {
  countedBeside,
  countNamed,
  type MarkedPassage,
  type Reading,
  shapeIn,
  shapeOfPlace,
  shapesOfEachIn,
  shapesSaidIn,
} from '../../../../requests/index.ts'
import { ALL, speaksOfAll } from '../../clips-spoken-of/clips-meant.ts'
import type { Facts } from '../../facts.ts'
import { staysBeside } from '../../finished-clips/versions-kept.ts'
import { placesAbout } from '../../named-clips/clips-about.ts'
import { type Latest, wantsOthers, type Wish } from '../../wish.ts'
import { type ClipsNamed, clipsNamedOf } from '../named/clips-named.ts'
import { namesSaidIn } from '../named/names-said.ts'
import { isAsBefore } from '../there/as-it-is.ts'
import { ASPECTS } from '../there/planned-clips.ts'
import { SHAPES } from '../there/planned.ts'
import { isUntold, type Story } from '../there/stories-known.ts'

/** What an order says of shapes, and of which clips: of those with these ids, or else of all that it changes */
type ShapeOrder = {
  text: string
  /** The shapes in which it wants each clip, where it wants several */
  ofEach: Aspect[]
  /** The one that it names */
  aspect?: Aspect
  ids: string[]
  isNaming: boolean
  isOfAll: boolean
  /** It brings clips that are neither there nor planned. */
  isOfNew: boolean
}

/** "Both formats" names no clip. */
const VERSIONS = /^(?:in )?(?:both|all|each|every|two|three)\b.* (?:formats?|shapes?|versions?)$/i
const BOTH_OF_THEM = /\bboth of (?:them|these|those)\b/i

const isSame = (one: Shape[], other: Shape[]): boolean =>
  one.length === other.length && one.every((each) => other.includes(each))

const aspectsOf = (shapes: Shape[]): Aspect[] => shapes.map((shape) => ASPECTS[shape])

/** The shapes in which most of the stories come that come in several, and whether all others mostly do, too */
function shapesThere(stories: Story[]): {
  shapes: Aspect[]
  isUsual: boolean
  isLatest: boolean
} {
  const all = stories.map(({ known }) => known.planned).filter(({ length }) => length > 0)
  const countOf = (set: Shape[]): number => all.filter((each) => isSame(each, set)).length
  const [most = []] = all
    .filter(({ length }) => length > 1)
    .toSorted((one, other) => countOf(other) - countOf(one))
  const newest = stories.filter(({ known }) => known.isNewest)
  return {
    shapes: aspectsOf(most),
    isUsual: countOf(most) > all.length / 2,
    isLatest: newest.length === 0 || newest.some(({ known }) => known.planned.length > 1),
  }
}

/** The place of the one clip that is planned or there of which these words tell */
function placeTold({ mark, text }: MarkedPassage, { clips }: ClipsNamed): number[] {
  const places = mark === 'wanted' ? placesAbout(text, clips) : []
  return places.length === 1 ? places : []
}

function shapeOrdersIn({ said }: Latest, stories: Story[], named: ClipsNamed): ShapeOrder[] {
  const there = shapesThere(stories)
  // "The storm and the goat in all formats" is said of both that are new.
  const isFirst = stories.every(({ clips }) => clips.length === 0)
  const { parts, places } = namesSaidIn(said, named.clips)
  const orders = parts.map(({ read, names, besides }): ShapeOrder => {
    const { text, looks } = read
    const own = names.filter((each) => !VERSIONS.test(each.text))
    // "The goat, in both formats" may name a clip of which a plan tells.
    const told = own.length > 0 ? [] : besides.flatMap((each) => placeTold(each, named))
    const isBringing =
      wantsOthers(read) || besides.some(({ mark }) => mark === 'wanted' || mark === 'further')
    return {
      text,
      ofEach: shapesOfEachIn(text, there),
      aspect:
        looks.aspect === 'own' ? undefined : (looks.aspect ?? shapeIn(text) ?? shapeOfPlace(text)),
      ids: [...own.flatMap((each) => places.get(each)!), ...told].map((at) => named.ids[at]!),
      isNaming: own.length + besides.length > 0,
      isOfAll: (isFirst ? ALL.test(text) : speaksOfAll(text)) || BOTH_OF_THEM.test(text),
      isOfNew: isBringing && told.length === 0,
    }
  })
  const joined = orders.reduce<ShapeOrder[]>((all, order) => {
    const before = all.at(-1)
    const isOfBefore = before && !order.isNaming && !order.isOfAll
    // "Add the kettle, | in upright and wide"
    return [...all, isOfBefore ? { ...order, ids: before.ids, isOfNew: before.isOfNew } : order]
  }, [])
  const ofEach = shapesOfEachIn(said.text, there)
  // "The father, once upright | and once for YouTube"
  const isParted = ofEach.length > 0 && joined.every((order) => order.ofEach.length === 0)
  return isParted ? joined.map((order) => ({ ...order, ofEach })) : joined
}

/** Whether an order may mean clips that no plan has yet */
const mayBeOfNew = ({ ids, isOfAll, isOfNew }: ShapeOrder): boolean =>
  ids.length === 0 || isOfAll || isOfNew

/** The shapes in which a message wants each new clip that is about no story yet, where it wants several */
export function shapesOfNew(wish: Wish, latest: Latest, stories: Story[], facts: Facts): Aspect[] {
  const parted = countedBeside(latest.said)
  if (parted) return shapesOfEachIn(parted.ofCounted, shapesThere(stories))
  const orders = shapeOrdersIn(latest, stories, clipsNamedOf(wish, facts))
  return orders.find((each) => each.ofEach.length > 0 && mayBeOfNew(each))?.ofEach ?? []
}

const isOnlyPlanned = ({ clips, planned }: Story): boolean =>
  clips.length === 0 && planned.length > 0

/** Whether an order says something of a story */
function isOf(order: ShapeOrder, story: Story, isTouched: boolean): boolean {
  if (isUntold(story)) return mayBeOfNew(order)
  if (order.isOfAll || story.planned.some(({ id }) => order.ids.includes(id))) return true
  return order.ids.length === 0 && !order.isOfNew && (isTouched || isOnlyPlanned(story))
}

/** "Wide, too": whether a clip that is only planned comes in another shape beside its own, and not like others */
function isBeside(story: Story, wanted: Aspect, { text, ids }: ShapeOrder, stories: Story[]) {
  const others = stories.filter(({ known }) => known.planned.length === 1)
  const projectIds = others.map(({ planned }) => planned[0]!.id)
  const there = { projectIds, shapes: others.flatMap(({ known }) => aspectsOf(known.planned)) }
  const news = stories.filter(isOnlyPlanned).map(({ planned }) => planned[0]!.id)
  const { id } = story.planned[0]!
  return staysBeside(text, { id, ids: ids.length > 0 ? ids : news, wanted, there })
}

/** "The goat upright, and two more in both formats": the shapes of what is named, where others are counted beside it */
function shapesOfNamed(said: Reading): Aspect[] | undefined {
  const { ofNamed } = countedBeside(said) ?? {}
  if (!ofNamed) return undefined
  const ofEach = shapesOfEachIn(ofNamed)
  const [only, other] = new Set(shapesSaidIn(ofNamed).map(({ aspect }) => aspect))
  return ofEach.length > 0 ? ofEach : only && !other ? [only] : undefined
}

/** The shapes in which a message wants a story; nothing where a network tells that as well */
function shapesWanted(
  story: Story,
  orders: ShapeOrder[],
  isTouched: boolean,
  stories: Story[],
  ofNamed?: Aspect[],
): Aspect[] | undefined {
  if (isUntold(story) && ofNamed) return ofNamed
  const own = orders.filter((order) => isOf(order, story, isTouched))
  const several = own.find(({ ofEach }) => ofEach.length > 0)
  if (several) return several.ofEach
  const planned = aspectsOf(story.known.planned)
  // "And the organ, in both formats" leaves the others as they are.
  const isOfOthers = own.length === 0 && orders.some(({ ofEach }) => ofEach.length > 0)
  if (isOfOthers && !isUntold(story)) return planned
  if (!isOnlyPlanned(story)) return undefined
  const order = own.find(({ aspect }) => aspect)
  return order && isBeside(story, order.aspect!, order, stories)
    ? [...new Set([...planned, order.aspect!])]
    : undefined
}

/**
 * What a message makes of the clips, each in every shape in which it wants it: "both formats", "once for Reels and once
 * for YouTube", and "wide, too" of one that is only planned.
 */
export function inEachShape<After extends Outcome>(
  after: After,
  wish: Wish,
  latest: Latest,
  stories: Story[],
  facts: Facts,
): After {
  const orders = shapeOrdersIn(latest, stories, clipsNamedOf(wish, facts))
  const isNothing = isAsBefore(after, stories)
  const ofNamed = shapesOfNamed(latest.said)
  const shaped = after.stories.map((each, at): StoryAfter => {
    const story = stories[at]!
    if (each.shapes.length === 0) return each
    const isTouched = isNothing || !isSame(each.shapes, story.known.planned)
    const shapes = shapesWanted(story, orders, isTouched, stories, ofNamed)
    return shapes ? { ...each, shapes: shapes.map((aspect) => SHAPES[aspect]) } : each
  })
  // "For YouTube, too, so 6 in total" counts them with their versions.
  const count = shaped.reduce((sum, { shapes }) => sum + shapes.length, 0)
  const isOfVersions = shaped.some(({ shapes }) => shapes.length > 1)
  const isAll =
    isOfVersions &&
    latest.said.passages.some(({ mark, text }) => mark === 'count' && countNamed(text) === count)
  return { ...after, stories: shaped, added: isAll ? 0 : after.added }
}
