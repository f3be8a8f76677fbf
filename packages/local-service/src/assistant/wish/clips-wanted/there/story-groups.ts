import type { Shape } from '@kavrix/request-reader'

import { doOverlap, lengthOf, type Part, sharedMsOf } from '../../../../choosing/index.ts'
import type { ToldStory } from '../../../../runs/brief.ts'
import { isPutTogether } from '../../clips-together/put-together.ts'
import type { Facts } from '../../facts.ts'
import { isTold, type Planned, SHAPES } from './planned.ts'

/** So much longer or shorter, a clip was cut, or given another length. */
export const OTHER_LENGTH_MS = 1_500
/** Clips that show most of the same are about one story. */
const MOST = 1 / 2

const lengthOfAll = (parts: Part[]): number => parts.reduce((sum, part) => sum + lengthOf(part), 0)

/** By how much one of two is longer */
const msBetween = (one: Part[], other: Part[]): number =>
  Math.abs(lengthOfAll(one) - lengthOfAll(other))

/** Whether what two clips show is mostly the same */
export function isSameStory(one: Part[], other: Part[]): boolean {
  const shared = one.flatMap((part) =>
    other.map((each) =>
      part.mediaId === each.mediaId && doOverlap(part, each) ? sharedMsOf(part, each) : 0,
    ),
  )
  return (
    shared.reduce((all, ms) => all + ms, 0) >
    MOST * Math.max(1, Math.min(lengthOfAll(one), lengthOfAll(other)))
  )
}

const partOf = ({ mediaId, startMs, endMs }: ToldStory): Part => ({ mediaId, startMs, endMs })

/** A group of clips or told stories, by what they show */
export type Group = {
  parts: Part[]
  ids: string[]
  shapes: Shape[]
  told: Planned[]
  whole?: Part
  /** They were put together of others, and tell none of their stories. */
  isTogether?: boolean
}

/**
 * What is planned stands behind what is there, then what went, and last what no clip has told yet. Two clips of the
 * same shape, or of which one shows more, are no versions of one another: either may get the shape of the other. Nor is
 * one that was put together a version of any that it shows.
 */
export function groupsOf(
  there: string[],
  news: Planned[],
  former: string[],
  facts: Facts,
): Group[] {
  const groups: Group[] = []
  const groupOf = (parts: Part[], isOwn: (group: Group) => boolean, isTogether = false): Group => {
    const own = groups.filter(
      (each) => each.isTogether === isTogether && isOwn(each) && isSameStory(each.parts, parts),
    )
    const [nearest] = own.toSorted(
      (one, other) => msBetween(one.parts, parts) - msBetween(other.parts, parts),
    )
    if (nearest) return nearest
    const group: Group = { parts, ids: [], shapes: [], told: [], isTogether }
    groups.push(group)
    return group
  }
  for (const [at, id] of there.entries()) {
    const shape = SHAPES[facts.resultsOf(there).shapes[at]!]
    const parts = facts.partsOf(id)
    const group = groupOf(
      parts,
      (each) => !each.shapes.includes(shape) && msBetween(each.parts, parts) <= OTHER_LENGTH_MS,
      isPutTogether(id, facts),
    )
    group.ids.push(id)
    group.shapes.push(shape)
  }
  for (const each of news) {
    const isOwn = ({ ids, shapes }: Group): boolean =>
      ids.length === 0 && !shapes.includes(each.shape)
    const group = groupOf(isTold(each.told!) ? [partOf(each.told!)] : [], isOwn)
    group.told.push(each)
    group.shapes.push(each.shape)
  }
  for (const id of former)
    groupOf(facts.partsOf(id), () => true, isPutTogether(id, facts)).ids.push(id)
  const film = facts.storiesTold()
  const isTelling = ({ parts, isTogether }: Group, story: Part): boolean =>
    !isTogether && isSameStory(parts, [story])
  const wholes = groups.map((group) => film.find((story) => isTelling(group, story)))
  const isUntold = (story: Part): boolean => !groups.some((group) => isTelling(group, story))
  return [
    // Of several that tell parts of one story, the first may become all of it.
    ...groups.map((group, at) => {
      const whole = wholes[at]
      return { ...group, whole: whole && wholes.indexOf(whole) === at ? whole : undefined }
    }),
    ...film
      .filter(isUntold)
      .map((whole) => ({ parts: [whole], ids: [], shapes: [], told: [], whole })),
  ]
}
