import type { Aspect } from '@kavrix/service-records'

import { presentOf } from '../later-message/present.ts'
import type { Facts, Latest, Wish } from '../wish.ts'
import { partsSaidIn } from './parts-said.ts'
import type { Entry } from './planned-clips.ts'

/** "The gun, and the blood one upright, too": a shape that is only said where clips are named that are there */
function isOfOthers({ said }: Latest, entries: Entry[], there: Wish, facts: Facts): boolean {
  const { aspect } = said.looks
  if (entries.some((each) => each.becomes === 'changed' && each.aspect === aspect)) return true
  const parts = partsSaidIn(said, said.passages, presentOf(there, facts))
  const shaped = parts.filter(({ read }) => read.looks.aspect !== undefined)
  return shaped.length > 0 && parts.length > 1 && shaped.every(({ names }) => names.length > 0)
}

/** The shape of new clips: the one that is named, unless that is for others, or else the one that the others have */
function shapeOfNew(latest: Latest, isNamed: boolean, there?: Wish, plan?: Wish): Aspect {
  const { aspect } = latest.said.looks
  if (isNamed && aspect && aspect !== 'own') return aspect
  const shapes = there?.results?.shapes ?? []
  const [first] = shapes
  if (first && shapes.every((shape) => shape === first)) return first
  const planned = plan?.aspect ?? there?.aspect
  return planned && planned !== 'own' ? planned : '9:16'
}

type Said = { latest: Latest; wish: Wish; there?: Wish }

/** The entries of a plan with the shape that new clips get; what is said of others gives them none. */
export function withShapeOfNew(
  entries: Entry[],
  { latest, wish, there }: Said,
  facts: Facts,
): { known: Entry[]; aspect: Aspect } {
  const isNamed = !isOfOthers(latest, entries, there ?? wish, facts)
  const aspect = shapeOfNew(latest, isNamed, there, wish)
  const isNewHere = ({ becomes }: Entry): boolean => becomes === 'new' && wish.isDone === true
  return {
    aspect,
    known: isNamed
      ? entries
      : entries.map((each) => (isNewHere(each) ? { ...each, aspect } : each)),
  }
}
