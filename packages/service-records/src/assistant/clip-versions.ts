import { type ForeseenResult, partsKeyOf } from './brief.ts'
import type { Aspect } from './planned-clip.ts'

/** One clip, once in each of its shapes */
export type Versions = [ForeseenResult, ...ForeseenResult[]]

const doShowSame = (one: ForeseenResult, other: ForeseenResult): boolean =>
  one.projectId === other.projectId && partsKeyOf(one.parts) === partsKeyOf(other.parts)

/** What is left of several clips may be what another one shows alone. */
const areOfSameClips = (one: ForeseenResult, other: ForeseenResult): boolean =>
  partsKeyOf(one.story?.whole ?? []) === partsKeyOf(other.story?.whole ?? [])

/** Whether two results are one clip in two shapes. What is chosen of one of them holds for the other. */
export const isVersionOf = (one: ForeseenResult, other: ForeseenResult): boolean =>
  one.aspect !== other.aspect && doShowSame(one, other) && areOfSameClips(one, other)

/** The one that was told first leads, wherever they stand: the others were made of it. */
const asTold = (versions: Versions): Versions =>
  versions.toSorted(({ id: one = '' }, { id: other = '' }) =>
    one.localeCompare(other, 'en', { numeric: true }),
  ) as Versions

/** Results by the clips that they are versions of */
export const versionsApart = (results: ForeseenResult[]): Versions[] =>
  results
    .reduce<Versions[]>((clips, result) => {
      const own = clips.find((versions) => versions.every((each) => isVersionOf(each, result)))
      if (!own) return [...clips, [result]]
      own.push(result)
      return clips
    }, [])
    .map(asTold)

/** All that a plan makes of a finished clip */
export function versionsMadeOf(results: ForeseenResult[], projectId: string): Versions | undefined {
  const [first, ...others] = results.filter((each) => each.projectId === projectId)
  return first && asTold([first, ...others])
}

/** A further version is known by the one of which it was made, and by its place. */
const FURTHER = /(?:\+\d+)+$/

/** A clip once in each of these shapes: further ones say what the first one says. */
export const inShapes = ([first, ...others]: Versions, shapes: Aspect[]): ForeseenResult[] =>
  shapes.map((aspect, at) => {
    if (at === 0) return { ...first, aspect }
    const further = { ...first, ...(first.id && { id: `${first.id}+${at + 1}` }) }
    return { ...(others[at - 1] ?? further), aspect }
  })

/** What a plan has told, also of those versions of it that somebody has added since */
export const withVersionsOf = (
  told: ForeseenResult[],
  chosen: ForeseenResult[],
): ForeseenResult[] => {
  const known = new Map(told.map((each) => [each.id, each]))
  const added = chosen.flatMap(({ id, aspect }) => {
    const first = id && !known.has(id) ? known.get(id.replace(FURTHER, '')) : undefined
    return first ? { ...first, id, aspect } : []
  })
  return [...told, ...added]
}
