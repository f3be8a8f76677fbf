import type { Aspect } from '@kavrix/service-records'

import { isMade, type PlannedClip } from '../../../runs/brief.ts'
import { clipsWanted, isNew } from '../measures/own-looks.ts'
import type { Wish } from '../wish.ts'

/** What a plan makes, each clip in the shape that it gets */
export function shapedIn(plan: Wish): PlannedClip[] {
  const ofPlan = plan.aspect === 'own' ? undefined : plan.aspect
  return clipsWanted(plan).map((clip) =>
    isMade(clip) ? { ...clip, aspect: clip.aspect ?? ofPlan ?? '9:16' } : clip,
  )
}

/** A plan whose new clips get these shapes, one after the other; those without one keep theirs. */
export function withNewIn(plan: Wish, shapes: (Aspect | undefined)[]): Wish {
  const left = [...shapes]
  const clips = shapedIn(plan).map((clip) =>
    isNew(clip) ? { ...clip, aspect: left.shift() ?? clip.aspect } : clip,
  )
  const ofPlan = clips.find(isNew)?.aspect
  // What is planned of others next changes none that is put together.
  const isOwn = ({ joins, aspect: own }: PlannedClip): boolean =>
    own !== ofPlan || joins !== undefined
  return {
    ...plan,
    aspect: ofPlan,
    clips: clips.map((clip) => ({ ...clip, aspect: isOwn(clip) ? clip.aspect : undefined })),
  }
}
