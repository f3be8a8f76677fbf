import { clipsThat, type PlannedClip } from '../../../runs/brief.ts'
import { wishWith } from '../clips-wanted/plan-wanted.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import { isSameStory, OTHER_LENGTH_MS } from '../clips-wanted/there/story-groups.ts'
import type { Facts } from '../facts.ts'
import { planOfSet } from '../open-plan/several-orders.ts'
import { formOf, type Wish } from '../wish.ts'
import { lacksOwnWork } from './own-work.ts'

/** The older version that would come for a clip, and lacks what its owner has changed there since */
function olderFor(id: string, back: string[], facts: Facts): string | undefined {
  const parts = facts.partsOf(id)
  return back.find((old) => isSameStory(facts.partsOf(old), parts) && lacksOwnWork(old, id, facts))
}

/** What becomes of a clip that no older version may replace: it only gets the shape of that one, or stays beside it. */
function spared(id: string, old: string, facts: Facts): PlannedClip[] {
  const { shapes, lengthsMs = [] } = facts.resultsOf([id, old])
  const isAsLong = Math.abs((lengthsMs[0] ?? 0) - (lengthsMs[1] ?? 0)) <= OTHER_LENGTH_MS
  return shapes[0] !== shapes[1] && isAsLong
    ? [{ projectId: id, becomes: 'changed', aspect: shapes[1], isAsLong }]
    : [
        { projectId: old, becomes: 'kept', isBack: true },
        { projectId: id, becomes: 'kept' },
      ]
}

/**
 * Nobody loses what they have changed in a clip: whatever a message is read as, no older version that lacks it comes in
 * its place.
 */
export function withOwnWorkKept(earlier: Wish, next: Wish, facts: Facts): Wish {
  const there = thereIn(earlier)
  if (!there || formOf(there) !== 'clips' || !next.latest) return next
  const { clips = [] } = next.isArranged ? planOfSet(there, next) : next
  const back = clips.flatMap(({ projectId, isBack }) => (isBack && projectId) || [])
  const older = new Map(
    clipsThat({ clips }, 'replaced').flatMap((id) => {
      const old = olderFor(id, back, facts)
      return old ? [[id, old] as const] : []
    }),
  )
  if (older.size === 0) return next
  const coming = new Set(older.values())
  const entries = clips
    .filter(({ projectId = '' }) => !coming.has(projectId))
    .flatMap((clip) => {
      const old = older.get(clip.projectId ?? '')
      return old ? spared(clip.projectId!, old, facts) : clip
    })
  if (next.isArranged) return wishWith(there, entries, [], next.latest, facts)
  const changed = entries.filter(({ becomes }) => becomes === 'changed')
  const added = changed.length - clipsThat({ clips }, 'changed').length
  return { ...next, clips: entries, count: (next.count ?? 0) + added }
}
