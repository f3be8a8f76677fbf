import type { Aspect } from '@kavrix/service-records'

import { type MarkedPassage, shapeOfPlace, topicPhraseOf } from '../../../../requests/index.ts'
import { presentOf } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import type { Latest, Wish } from '../../wish.ts'
import { partsSaidIn } from '../named/parts-said.ts'
import type { Entry } from '../there/planned-clips.ts'
import { isSameStory } from '../there/story-groups.ts'
import { mostOf } from './look-of-plan.ts'
import { shapesListed } from './shapes-listed.ts'

/** "The gun, and the blood one upright, too": a shape that is only said where clips are named that are there */
function isOfOthers({ said }: Latest, entries: Entry[], there: Wish, facts: Facts): boolean {
  const { aspect } = said.looks
  if (entries.some((each) => each.becomes === 'changed' && each.aspect === aspect)) return true
  const parts = partsSaidIn(said, said.passages, presentOf(there, facts))
  const shaped = parts.filter(({ read }) => read.looks.aspect !== undefined)
  return shaped.length > 0 && parts.length > 1 && shaped.every(({ names }) => names.length > 0)
}

type Said = { latest: Latest; wish: Wish; there?: Wish }

/** Whether a clip came beside another one of its story, which was there before: "the cow in wide, too" */
function isFurther(id: string, { sets = [], made = [] }: Wish, { partsOf }: Facts): boolean {
  const all = [...sets, made]
  const first = all.findIndex((set) => set.includes(id))
  const before = all[first - 1] ?? []
  const staying = before.filter((each) => all[first]!.includes(each))
  return staying.some((each) => isSameStory(partsOf(each), partsOf(id)))
}

/** The shapes that the clips which are there have once a plan for them is carried out, without further versions */
function shapesThen(entries: Entry[], there: Wish | undefined, facts: Facts): Aspect[] {
  const { projectIds = [], shapes = [] } = there?.results ?? {}
  const firstOnes = projectIds.filter((id) => !isFurther(id, there!, facts))
  return projectIds.flatMap((projectId, at) => {
    if (firstOnes.length > 0 && !firstOnes.includes(projectId)) return []
    const own = entries.find((each) => each.projectId === projectId)
    const isInPlace = own?.becomes === 'changed' && !own.isBeside
    return own?.becomes === 'replaced' ? [] : (isInPlace && own.aspect) || shapes[at]!
  })
}

const countIn = (shapes: Aspect[], shape?: Aspect): number =>
  shapes.filter((each) => each === shape).length

/** The one that most clips have once a plan is carried out */
export function shapeUsual(
  entries: Entry[],
  there: Wish | undefined,
  facts: Facts,
): Aspect | undefined {
  const shapes = shapesThen(entries, there, facts)
  const most = mostOf(shapes)
  return countIn(shapes, most) > shapes.length / 2 ? most : undefined
}

/** Of shapes that as many clips have then, the one of which none is taken out: "the square ones can go, and one more" */
export function shapeLeft(entries: Entry[], there: Wish, facts: Facts): Aspect | undefined {
  const { projectIds, shapes: known } = there.results!
  const shapes = shapesThen(entries, there, facts)
  const most = countIn(shapes, mostOf(shapes))
  const out = entries.flatMap(({ projectId = '', becomes }) =>
    becomes === 'replaced' ? known[projectIds.indexOf(projectId)]! : [],
  )
  const [only, ...others] = new Set(
    shapes.filter((each) => countIn(shapes, each) === most && !out.includes(each)),
  )
  return out.length > 0 && others.length === 0 ? only : undefined
}

/** The shape of new clips: the one that is named, unless that is for others, or else the one that most of these have */
function shapeOfNew(
  entries: Entry[],
  { latest, wish, there }: Said,
  isNamed: boolean,
  facts: Facts,
): Aspect {
  const { looks, text } = latest.said
  const aspect = looks.aspect ?? shapeOfPlace(text)
  if (isNamed && aspect && aspect !== 'own') return aspect
  const usual = shapeUsual(entries, there, facts)
  if (usual) return usual
  const planned = wish.aspect ?? there?.aspect
  return planned && planned !== 'own' ? planned : '9:16'
}

/** "The hike in landscape and the letter in square": the shape that is said of what a new clip is about */
function shapeOfTopic({ said }: Latest, entries: Entry[], there: Wish, facts: Facts) {
  const parts = partsSaidIn(said, said.passages, presentOf(there, facts))
  const names = entries.map(({ told }) => told?.topics?.join(' ') ?? told?.title ?? '')
  const listed = shapesListed(said.text, names)
  return (entry: Entry): Aspect | undefined => {
    const { told } = entry
    const [ofName, ...further] = listed[entries.indexOf(entry)] ?? []
    if (ofName && further.length === 0) return ofName
    const isOwn = ({ text }: MarkedPassage): boolean =>
      told?.topics?.includes(topicPhraseOf(text)) ?? false
    const { aspect } = parts.find(({ besides }) => besides.some(isOwn))?.read.looks ?? {}
    return aspect === 'own' ? undefined : aspect
  }
}

/** The entries of a plan with the shape that new clips get; what is said of others gives them none. */
export function withShapeOfNew(
  entries: Entry[],
  said: Said,
  facts: Facts,
): { known: Entry[]; aspect: Aspect } {
  const { latest, wish, there } = said
  const isNamed = !isOfOthers(latest, entries, there ?? wish, facts)
  const aspect = shapeOfNew(entries, said, isNamed, facts)
  if (!wish.isDone) return { aspect, known: entries }
  const shapeOf = isNamed ? shapeOfTopic(latest, entries, there ?? wish, facts) : () => undefined
  // "The storm, upright and wide" wants it in both.
  const isOnly = (entry: Entry): boolean =>
    !entry.isShaped &&
    (!isNamed || !entries.some((each) => each !== entry && each.told === entry.told))
  const known = entries.map((each) =>
    each.becomes === 'new' && isOnly(each) ? { ...each, aspect: shapeOf(each) ?? aspect } : each,
  )
  return { aspect, known }
}
