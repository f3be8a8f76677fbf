import type { KnownStory, Shape } from '@kavrix/request-reader'
import type { Aspect } from '@kavrix/service-records'

import { doOverlap, lengthOf, type Part, sharedMsOf } from '../../choosing/index.ts'
import { isMade, type PlannedClip, type ToldStory } from '../../runs/brief.ts'
import { newestOf } from '../later-message/present.ts'
import { clipsWanted } from '../later-message/own-looks.ts'
import type { Facts, Wish } from '../wish.ts'

export const SHAPES: Record<Aspect, Shape> = { '9:16': 'upright', '16:9': 'wide', '1:1': 'square' }

export type Clip = { projectId: string; shape: Shape; lengthMs: number }

/** What an open plan does with a clip, or a new one that it makes, in the shape that this gets */
export type Planned = { clip: PlannedClip; shape: Shape; told?: ToldStory }

/** A story with all clips that show it, whatever has become of them */
export type Story = {
  /** Those that are there now */
  clips: Clip[]
  /** Those that went, the latest last */
  former: Clip[]
  planned: Planned[]
  known: KnownStory
}

/** Clips that show most of the same are about one story. */
const MOST = 1 / 2

function isSameStory(one: Part[], other: Part[]): boolean {
  const sum = (parts: Part[]): number => parts.reduce((all, part) => all + lengthOf(part), 0)
  const shared = one.flatMap((part) =>
    other.map((each) =>
      part.mediaId === each.mediaId && doOverlap(part, each) ? sharedMsOf(part, each) : 0,
    ),
  )
  return (
    shared.reduce((all, ms) => all + ms, 0) > MOST * Math.max(1, Math.min(sum(one), sum(other)))
  )
}

/** The finished clips that a plan starts from, or that are there */
export const thereIn = (wish: Wish): Wish | undefined => {
  const there = wish.isDone ? wish : wish.before
  return there?.isDone && there.results ? there : undefined
}

const partOf = ({ mediaId, startMs, endMs }: ToldStory): Part => ({ mediaId, startMs, endMs })

/** A group of clips or told stories, by what they show */
type Group = { parts: Part[]; ids: string[]; told: Planned[] }

/** What is planned stands behind what is there, and before what went. */
function groupsOf(there: string[], news: Planned[], former: string[], facts: Facts): Group[] {
  const groups: Group[] = []
  const groupOf = (parts: Part[]): Group => {
    const own = groups.find((each) => isSameStory(each.parts, parts))
    if (own) return own
    const group = { parts, ids: [], told: [] }
    groups.push(group)
    return group
  }
  for (const id of there) groupOf(facts.partsOf(id)).ids.push(id)
  for (const each of news) groupOf(each.told ? [partOf(each.told)] : []).told.push(each)
  for (const id of former) groupOf(facts.partsOf(id)).ids.push(id)
  return groups
}

/** Whoever has given a clip another title calls it so. */
const saidIn = (title = '', said: string): string =>
  said.toLowerCase().includes(title.replace(/…$/, '').toLowerCase()) ? said : `${title}. ${said}`

/** All stories that somebody may speak of: those that clips show or did, and those that a plan has told */
export function storiesKnown(wish: Wish, facts: Facts): Story[] {
  const there = thereIn(wish)
  const plan = wish.isDone ? undefined : wish
  const set = there?.results?.projectIds ?? []
  const from = wish.talk?.from ?? set
  const aspectOf = (clip: PlannedClip): Shape =>
    SHAPES[clip.aspect ?? (plan?.aspect === 'own' ? undefined : plan?.aspect) ?? '9:16']
  const entries = plan ? clipsWanted(plan) : []
  const shows = [...(plan?.shows ?? [])]
  const news = entries.flatMap((clip): Planned[] =>
    clip.becomes === 'new' ? [{ clip, shape: aspectOf(clip), told: shows.shift() }] : [],
  )
  const made = Object.keys(there?.makings ?? {})
  const ids = [...new Set([...from, ...set])]
  const former = made.filter((id) => !ids.includes(id))
  const told = news.filter((each) => each.told)
  const groups = groupsOf(ids, told, former, facts)
  const newest = there ? newestOf(there).map((at) => set[at]!) : []
  return groups.map(({ ids: own, told }): Story => {
    const results = facts.resultsOf(own)
    const all = results.projectIds.map((projectId, at): Clip => ({
      projectId,
      shape: SHAPES[results.shapes[at]!],
      lengthMs: results.lengthsMs?.[at] ?? 0,
    }))
    const clips = all.filter(({ projectId }) => set.includes(projectId))
    const gone = all.filter(({ projectId }) => !set.includes(projectId))
    const planned = [
      ...clips.map((each): Planned => {
        const clip = entries.find(({ projectId }) => projectId === each.projectId)
        const kept: PlannedClip = { projectId: each.projectId, becomes: 'kept' }
        return {
          clip: clip ?? kept,
          shape: clip && isMade(clip) ? aspectOf(clip) : each.shape,
        }
      }),
      ...gone.flatMap((each): Planned[] => {
        const clip = entries.find(
          ({ projectId, becomes }) => projectId === each.projectId && becomes === 'kept',
        )
        return clip ? [{ clip, shape: each.shape }] : []
      }),
      ...told,
    ]
    const shown = [
      ...planned.flatMap(({ clip, shape }) => (clip.becomes === 'replaced' ? [] : shape)),
      ...clips.flatMap(({ projectId, shape }) =>
        entries.some((clip) => clip.projectId === projectId && clip.isBeside) ? shape : [],
      ),
    ]
    const first = clips[0] ?? gone.at(-1)
    const at = results.projectIds.indexOf(first?.projectId ?? '')
    const isCut = clips.some((each) =>
      gone.some(
        (before) =>
          there?.successors?.[before.projectId] === each.projectId &&
          Math.abs(before.lengthMs - each.lengthMs) > 1_500,
      ),
    )
    return {
      clips,
      former: gone,
      planned,
      known: {
        there: all.flatMap(({ projectId, shape }) => (from.includes(projectId) ? shape : [])),
        planned: [...new Set(shown)],
        gone: all.flatMap(({ projectId, shape }) => (from.includes(projectId) ? [] : shape)),
        said: saidIn(results.titles[at], first ? facts.saidIn(first.projectId) : facts.saidWithin(told[0]!.told!)),
        topic: results.topics?.[at] || told[0]?.told?.topics?.join(', ') || undefined,
        lengthMs: first?.lengthMs,
        isNewest: own.some((id) => newest.includes(id)),
        isCut,
        isPlannedCut: planned.some(({ clip }) => clip.cut !== undefined || clip.lasting !== undefined),
      },
    }
  })
}
