import { isDeepStrictEqual } from 'node:util'

import { doMeet } from '../../../choosing/index.ts'
import { askedOf } from '../../../requests/index.ts'
import { clipsThat, isMade, type PlannedClip, type ToldStory } from '../../../runs/brief.ts'
import { isTold } from '../clips-wanted/there/planned.ts'
import type { Facts } from '../facts.ts'
import { isNew } from '../measures/own-looks.ts'
import type { Wish } from '../wish.ts'
import { clipsOf } from './joined-plans.ts'

/** What a plan does with a finished clip or a story, in its look */
export type Entry = {
  clip: PlannedClip
  told?: ToldStory
  /** Which of the stories it tells that were planned before */
  story?: number
}

/** All that a plan does; nothing where it puts clips together, or isn't known story by story */
export function entriesOf(plan: Wish, stories: ToldStory[]): Entry[] | undefined {
  const clips = clipsOf(plan)
  const shows = [...(plan.shows ?? [])]
  const isKnown = clips.filter(isNew).length === shows.length
  if (!isKnown || clips.some(({ joins }) => joins)) return undefined
  return clips.map((clip): Entry => {
    const told = isNew(clip) ? shows.shift() : undefined
    const story = stories.findIndex((each) => told && isTold(told) && doMeet(each, told))
    return { clip, told, story: story < 0 ? undefined : story }
  })
}

/** A plan that does just this */
export function planOfEntries(plan: Wish, entries: Entry[], facts: Facts): Wish {
  const length = askedOf(plan.request).length?.phrase
  const shows = entries.flatMap(({ told }) => told ?? [])
  const clips = entries.map(({ clip }): PlannedClip => ({
    ...clip,
    aspect: clip.aspect === plan.aspect ? undefined : clip.aspect,
    lasting: clip.lasting === length ? undefined : clip.lasting,
  }))
  return {
    ...plan,
    clips,
    count: clips.filter(isMade).length,
    shows,
    refused: plan.refused?.filter((part) => !shows.some((told) => doMeet(told, part))),
    from: plan.from && { ...plan.from, results: facts.resultsOf(clipsThat({ clips }, 'changed')) },
  }
}

/** A story just as it was told, whatever length others get */
function asPlanned({ clip, told, story }: Entry): Entry {
  const { startMs, endMs, parts = [{ startMs, endMs }] } = told!
  return {
    clip: { ...clip, lasting: undefined, isAsLong: true },
    told: { ...told!, parts, isMeant: true },
    story,
  }
}

const looksOf = (entries: Entry[]) =>
  entries.map(({ clip: { aspect, lasting }, told }) => [aspect, lasting, told?.parts])

/** All that a plan does, where it tells these stories just as an earlier one has told them */
export function withStoriesAs(after: Entry[], before: Entry[], isKept: (story: number) => boolean) {
  const ownOf = (entries: Entry[], story: number): Entry[] =>
    entries.filter((each) => each.story === story)
  return after.flatMap((entry, at) => {
    const { story } = entry
    if (story === undefined || !isKept(story)) return [entry]
    const own = ownOf(before, story)
    if (isDeepStrictEqual(looksOf(own), looksOf(ownOf(after, story)))) return [entry]
    const isFirst = after.findIndex((each) => each.story === story) === at
    return isFirst ? own.map(asPlanned) : []
  })
}

/** With stories that were lost, each behind the one that it stood behind */
export const withLost = (entries: Entry[], lost: Entry[], before: Entry[]): Entry[] =>
  lost.reduce((all, entry) => {
    const earlier = before.slice(0, before.indexOf(entry)).flatMap(({ story }) => story ?? [])
    const place = all.findLastIndex(({ story }) => story !== undefined && earlier.includes(story))
    const first = all.findIndex(({ told }) => told)
    return all.toSpliced(place < 0 ? Math.max(0, first) : place + 1, 0, asPlanned(entry))
  }, entries)
