import type { KnownStory, Shape } from '@kavrix/request-reader'

import {
  doOverlap,
  lengthOf,
  type Part,
  sharedMsOf,
  USUAL_LENGTHS,
} from '../../../../choosing/index.ts'
import type { ToldStory } from '../../../../runs/brief.ts'
import { newestOf } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import type { Wish } from '../../wish.ts'
import { isTold, type Planned, plannedBy, SHAPES } from './planned.ts'

export type Clip = { projectId: string; shape: Shape; lengthMs: number }

/** A story with all clips that show it, whatever has become of them */
export type Story = {
  /** Those that are there now */
  clips: Clip[]
  /** Those that went, the latest last */
  former: Clip[]
  planned: Planned[]
  /** What a clip of all of it would tell */
  whole?: ToldStory
  /** Somebody has listened to what it shows. */
  isHeard: boolean
  known: KnownStory
}

/** So much longer or shorter, a clip was cut, or given another length. */
const OTHER_LENGTH_MS = 1_500
/** Clips that show most of the same are about one story. */
const MOST = 1 / 2

const lengthOfAll = (parts: Part[]): number => parts.reduce((sum, part) => sum + lengthOf(part), 0)

/** By how much one of two is longer */
const msBetween = (one: Part[], other: Part[]): number =>
  Math.abs(lengthOfAll(one) - lengthOfAll(other))

function isSameStory(one: Part[], other: Part[]): boolean {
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

/** The finished clips that a plan starts from, or that are there */
export const thereIn = (wish: Wish): Wish | undefined => {
  const there = wish.isDone ? wish : wish.before
  return there?.isDone && there.results ? there : undefined
}

const partOf = ({ mediaId, startMs, endMs }: ToldStory): Part => ({ mediaId, startMs, endMs })

/** A group of clips or told stories, by what they show */
type Group = { parts: Part[]; ids: string[]; shapes: Shape[]; told: Planned[]; whole?: Part }

/**
 * What is planned stands behind what is there, then what went, and last what no clip has told yet. Two clips of the
 * same shape, or of which one shows more, are no versions of one another: either may get the shape of the other.
 */
function groupsOf(there: string[], news: Planned[], former: string[], facts: Facts): Group[] {
  const groups: Group[] = []
  const groupOf = (parts: Part[], isOwn: (group: Group) => boolean): Group => {
    const own = groups.filter((each) => isOwn(each) && isSameStory(each.parts, parts))
    const [nearest] = own.toSorted(
      (one, other) => msBetween(one.parts, parts) - msBetween(other.parts, parts),
    )
    if (nearest) return nearest
    const group = { parts, ids: [], shapes: [], told: [] }
    groups.push(group)
    return group
  }
  for (const [at, id] of there.entries()) {
    const shape = SHAPES[facts.resultsOf(there).shapes[at]!]
    const parts = facts.partsOf(id)
    const group = groupOf(
      parts,
      (each) => !each.shapes.includes(shape) && msBetween(each.parts, parts) <= OTHER_LENGTH_MS,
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
  for (const id of former) groupOf(facts.partsOf(id), () => true).ids.push(id)
  const film = facts.storiesTold()
  const wholes = groups.map(({ parts }) => film.find((story) => isSameStory(parts, [story])))
  const isUntold = (story: Part): boolean =>
    !groups.some(({ parts }) => isSameStory(parts, [story]))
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

/** Whoever has given a clip another title calls it so. */
const saidIn = (title = '', said: string): string =>
  said.toLowerCase().includes(title.replace(/…$/, '').toLowerCase()) ? said : `${title}. ${said}`

/** Whether a clip took the place of one that tells more or less of the same */
const isOfOtherLength = (clips: Clip[], former: Clip[], { successors }: Partial<Wish>): boolean =>
  clips.some((clip) =>
    former.some(
      ({ projectId, lengthMs }) =>
        successors?.[projectId] === clip.projectId &&
        Math.abs(lengthMs - clip.lengthMs) > OTHER_LENGTH_MS,
    ),
  )

/** Whether no clip has shown a story yet, nor is planned to */
export const isUntold = ({ clips, former, planned }: Story): boolean =>
  clips.length + former.length + planned.length === 0

/** Whether a plan leaves out some of a story that would fit into a clip */
function isToldInPart(told: Planned[], whole: Part | undefined): boolean {
  const [story] = told.flatMap((each) => (each.told && isTold(each.told) ? each.told : []))
  if (!story || !whole || lengthOf(whole) > USUAL_LENGTHS.clip.mostMs) return false
  const { parts = [story] } = story
  const shownMs = parts.reduce((sum, part) => sum + lengthOf(part), 0)
  return lengthOf(whole) - shownMs > OTHER_LENGTH_MS
}

/** The shapes in which a clip is there once a plan is carried out */
export function plannedShapesOf({ clip, shape }: Planned, own?: Shape): Shape[] {
  if (clip.becomes === 'replaced') return []
  if (clip.becomes === 'kept') return [own ?? shape]
  return clip.isBeside && own ? [own, shape] : [shape]
}

type Known = { from: string[]; newest: string[]; planned: Planned[]; there?: Wish }

function storyOf(
  { ids, told, whole }: Group,
  { from, newest, planned, there }: Known,
  facts: Facts,
): Story {
  const results = facts.resultsOf(ids)
  const all = results.projectIds.map((projectId, at): Clip => ({
    projectId,
    shape: SHAPES[results.shapes[at]!],
    lengthMs: results.lengthsMs?.[at] ?? 0,
  }))
  const set = there?.results?.projectIds ?? []
  const isThere = ({ projectId }: Clip): boolean => set.includes(projectId)
  const [clips, former] = [all.filter(isThere), all.filter((each) => !isThere(each))]
  const shapesOf = (some: Clip[]): Shape[] => some.map(({ shape }) => shape)
  const isFrom = ({ projectId }: Clip): boolean => from.includes(projectId)
  const ofPlan = all.flatMap((each) => {
    const own = planned.filter(({ clip }) => clip.projectId === each.projectId)
    const kept: Planned = {
      id: each.projectId,
      clip: { projectId: each.projectId, becomes: 'kept' },
      shape: each.shape,
    }
    return own.length > 0 ? own : isThere(each) ? [kept] : []
  })
  const after = [...ofPlan, ...told].flatMap((each) =>
    plannedShapesOf(each, all.find(({ projectId }) => projectId === each.id)?.shape),
  )
  const first = clips[0] ?? former.at(-1)
  const at = results.projectIds.indexOf(first?.projectId ?? '')
  const [news] = told
  const isLookedUp = news?.told !== undefined && isTold(news.told)
  const heard = first
    ? facts.saidIn(first.projectId)
    : isLookedUp
      ? facts.saidWithin(news.told!)
      : whole && !news
        ? facts.saidWithin(whole)
        : ''
  return {
    clips,
    former,
    planned: [...ofPlan, ...told],
    whole: whole && { ...whole, title: '', score: null },
    isHeard: heard.trim() !== '',
    known: {
      there: shapesOf(all.filter(isFrom)),
      planned: [...new Set(after)],
      gone: shapesOf(all.filter((each) => !isFrom(each))),
      said: first
        ? saidIn(results.titles[at], heard)
        : heard || (told[0]?.told?.topics?.join() ?? ''),
      topic: results.topics?.[at] || told[0]?.told?.topics?.join(', ') || undefined,
      lengthMs: first?.lengthMs,
      isNewest: ids.some((id) => newest.includes(id)),
      isCut: isOfOtherLength(clips, former, there ?? {}),
      isPlannedCut:
        [...ofPlan, ...told].some(({ clip }) => clip.cut ?? clip.lasting) ||
        isToldInPart(told, whole),
    },
  }
}

/** All stories that somebody may speak of: those that clips show or did, those that are planned, and all others */
export function storiesKnown(wish: Wish, facts: Facts): Story[] {
  const there = thereIn(wish)
  const set = there?.results?.projectIds ?? []
  const from = wish.talk?.from ?? set
  const planned = wish.isDone ? [] : plannedBy(wish)
  // What its owner has deleted is no longer known.
  const left = (all: string[]): string[] => facts.resultsOf([...new Set(all)]).projectIds
  const ids = left([...from, ...set])
  const former = left(Object.keys(there?.makings ?? {})).filter((id) => !ids.includes(id))
  const news = planned.filter(({ told }) => told)
  const newest = there ? newestOf(there).map((at) => set[at]!) : []
  return groupsOf(ids, news, former, facts).map((group) =>
    storyOf(group, { from, newest, planned, there }, facts),
  )
}
