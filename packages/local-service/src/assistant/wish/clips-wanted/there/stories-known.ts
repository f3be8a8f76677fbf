import type { KnownStory, Shape } from '@kavrix/request-reader'

import { lengthOf, type Part, USUAL_LENGTHS } from '../../../../choosing/index.ts'
import type { ToldStory } from '../../../../runs/brief.ts'
import { newestOf } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import { NAMES_TOGETHER } from '../../named-clips/clip-names.ts'
import type { Wish } from '../../wish.ts'
import { isTold, type Planned, plannedBy, SHAPES } from './planned.ts'
import { type Group, groupsOf, isSameStory, OTHER_LENGTH_MS } from './story-groups.ts'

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
  /** Its clips were put together of others. */
  isTogether?: boolean
  /** Somebody has listened to what it shows. */
  isHeard: boolean
  known: KnownStory
}

/** The finished clips that a plan starts from, or that are there */
export const thereIn = (wish: Wish): Wish | undefined => {
  const there = wish.isDone ? wish : wish.before
  return there?.isDone && there.results ? there : undefined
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
  { ids, told, whole, isTogether }: Group,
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
    isTogether,
    known: {
      there: shapesOf(all.filter(isFrom)),
      planned: [...new Set(after)],
      gone: shapesOf(all.filter((each) => !isFrom(each))),
      // What is said in one that was put together is told by others.
      said: isTogether
        ? NAMES_TOGETHER
        : first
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
  const isInstead = (id: string): boolean =>
    planned.some(
      ({ id: gone, clip }) =>
        clip.becomes === 'replaced' && isSameStory(facts.partsOf(gone), facts.partsOf(id)),
    )
  // One that a plan brings back may stand beside the version that came for it.
  const back = planned.flatMap(({ id, clip }) => (clip.isBack && !isInstead(id) ? id : []))
  const ids = left([...from, ...set, ...back])
  const former = left(Object.keys(there?.makings ?? {})).filter((id) => !ids.includes(id))
  const news = planned.filter(({ told }) => told)
  const newest = there ? newestOf(there).map((at) => set[at]!) : []
  return groupsOf(ids, news, former, facts).map((group) =>
    storyOf(group, { from, newest, planned, there }, facts),
  )
}
