/*
 * Turns the shapes and extent wanted for one story into the entries of a plan. The wanted shapes
 * are met in turn, first from clips that are there, then from former versions, and only then by a
 * new clip. Clips that no entry uses are replaced, so the outcome holds nothing beyond what is
 * wanted. The order of shapes matters, since each may use up a clip or a planned new one that the
 * next can no longer take.
 */
import type { Extent, Shape, StoryAfter } from '@kavrix/request-reader'
import type { Aspect } from '@kavrix/service-records'

import type { PlannedClip, ToldStory } from '../../runs/brief.ts'
import { type Clip, SHAPES, type Story } from './stories-known.ts'

/**
 * Two aspects with the same shape would leave only the later one here.
 */
export const ASPECTS = Object.fromEntries(
  Object.entries(SHAPES).map(([aspect, shape]) => [shape, aspect]),
) as Record<Shape, Aspect>

/** What is to become of one story's clips, each in the place of one that is there, or as a new one */
export type Entry = PlannedClip & { told?: ToldStory }

/** What else of a clip than its shape is to change */
export type Changes = Pick<PlannedClip, 'lasting' | 'cut' | 'isAsLong'>

const CHANGING = new Set<Extent>(['shorter', 'longer', 'lasting', 'cut'])

export const isOfExtent = ({ extent }: StoryAfter): boolean => CHANGING.has(extent)

/** What a plan does so that a story's clips are there as they should be, and no others */
export function entriesFor(
  { clips, former, planned }: Story,
  after: StoryAfter,
  changesOf: (clip: Clip, extent: Extent, former: Clip[]) => Changes | undefined,
  toldOf: (clip: Clip) => ToldStory | undefined,
): Entry[] {
  const { shapes, extent } = after
  const free = clips.filter(({ shape }) => !shapes.includes(shape))
  const news = planned.filter(({ told }) => told)
  const made = shapes.flatMap((shape): Entry[] => {
    const same = clips.find((each) => each.shape === shape)
    const aspect = ASPECTS[shape]
    const versions = former.filter((each) => each.shape === shape)
    if (extent === 'before' && same) {
      // A version of the same length wouldn't undo a change of length, so it is passed over.
      const old = versions.findLast((each) => each.lengthMs !== same.lengthMs)
      if (!old) return [{ projectId: same.projectId, becomes: 'kept' }]
      return [
        { projectId: old.projectId, becomes: 'kept', isBack: true },
        { projectId: same.projectId, becomes: 'replaced' },
      ]
    }
    // With clips of shapes A and B and only C wanted, A is made into C, and B is replaced below.
    const source = same ?? free.shift() ?? clips[0]
    if (source) {
      const own = planned.find(({ clip }) => clip.projectId === source.projectId)?.clip
      const isPlanned = extent === 'planned' && own?.becomes === 'changed'
      const changes = isPlanned ? own : isOfExtent(after) ? changesOf(source, extent, former) : undefined
      if (same && !changes) return [{ projectId: same.projectId, becomes: 'kept' }]
      // A former version serves only if it is as long as the source and nothing else changes. The
      // source then gets no entry here.
      const old = changes ? undefined : versions.findLast((each) => each.lengthMs === source.lengthMs)
      // The source's own shape is wanted too, so it must stay while the other is made from it.
      const isBeside = shapes.includes(source.shape) && source.shape !== shape
      if (old) return [{ projectId: old.projectId, becomes: 'kept', isBack: true }]
      const { lasting, cut, isAsLong = !lasting } = changes ?? {}
      return [
        {
          projectId: source.projectId,
          becomes: 'changed',
          aspect,
          isAsLong,
          ...(lasting && { lasting }),
          ...(cut && { cut }),
          ...(isBeside && { isBeside }),
        },
      ]
    }
    const gone = versions.at(-1)
    if (gone) return [{ projectId: gone.projectId, becomes: 'kept', isBack: true }]
    const [first] = news.splice(0, 1)
    // Without a planned part, the latest former clip, though of another shape, tells what the new
    // one is about.
    const told = first?.told ?? (former.length > 0 ? toldOf(former.at(-1)!) : undefined)
    const lasting = first?.clip.lasting
    return [{ becomes: 'new', aspect, told, ...(lasting && { lasting }) }]
  })
  // Where no shape is wanted, this is empty and all clips go.
  const used = new Set(made.map(({ projectId }) => projectId))
  const out = clips
    .filter(({ projectId }) => !used.has(projectId))
    .map(({ projectId }): Entry => ({ projectId, becomes: 'replaced' }))
  // A clip beside which another shape of it comes is there without being named.
  const isNamed = ({ projectId, becomes, isBack }: Entry): boolean =>
    becomes === 'kept' &&
    !isBack &&
    made.some((each) => each.isBeside && each.projectId === projectId)
  return [...made.filter((each) => !isNamed(each)), ...out]
}
