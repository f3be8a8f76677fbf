import type { Part } from '../../choosing/index.ts'
import type { Sequel } from '../../projects/clip-maker.ts'

/** What of which video was shown before. */
export type Taken = Part & {
  /** Which of a run's results shows it. */
  result?: number
  projectId?: string
  /** Something of its story is left out before it. */
  isCut?: true
  /** With it begins another clip that was put behind the one before. */
  isJoint?: true
  /** Somebody has chosen what is said in it. */
  isExact?: true
  /** It is one of many stories there, and mostly only a part of its own. */
  isOfSummary?: true
  /** What it was asked for, as its plan names that */
  topics?: string[]
}

/** What a clip shows of a film, with how that follows on the part before it */
export type ShownPart = Part & Pick<Taken, 'isCut' | 'isJoint'>

/** What follows, also where something of the same story is left out before it */
export type NextPart = Sequel & Pick<Taken, 'isCut' | 'isJoint'>

/** Whether a clip was put together of others: no story is its own. */
export const isJoined = (parts: Pick<Taken, 'isJoint'>[]): boolean =>
  parts.some(({ isJoint }) => isJoint)

export const takenOf = ({ source, startMs, endMs }: Sequel): Taken => ({
  mediaId: source.mediaId,
  startMs,
  endMs,
})

/** All that a result shows of one story, from its first part to its last. */
export const rangeOf = (parts: Taken[]): Taken => ({
  mediaId: parts[0]!.mediaId,
  startMs: Math.min(...parts.map(({ startMs }) => startMs)),
  endMs: Math.max(...parts.map(({ endMs }) => endMs)),
})

/** The parts in which a result tells its story: whatever else it lacks are pauses, or what was to stay out. */
export const toldPartsOf = (parts: Taken[]): Taken[] =>
  parts.reduce<Taken[]>((told, part) => {
    const last = told.at(-1)
    if (!last || part.isCut || part.isJoint) return [...told, part]
    return [...told.slice(0, -1), { ...last, ...rangeOf([last, part]) }]
  }, [])
