import { compositionDurationTicks, frameDurationTicks, walkItems } from '@kavrix/editor-document'

import { checkProjectMedia, planAudio } from '../../planning/index.ts'
import type { CompositionSnapshot } from '../../planning/index.ts'

/** Every pass asks for these, and each walks the whole project. */
const oncePerSnapshot = <Fact>(derive: (snapshot: CompositionSnapshot) => Fact) => {
  const facts = new WeakMap<CompositionSnapshot, Fact>()
  return (snapshot: CompositionSnapshot): Fact => {
    if (!facts.has(snapshot)) facts.set(snapshot, derive(snapshot))
    return facts.get(snapshot) as Fact
  }
}

/** Throws for a medium that is neither open nor known to be missing. */
export const missingMediaUsesOf = oncePerSnapshot(({ project, media, missingMedia }) =>
  checkProjectMedia(project, media, missingMedia),
)

export const audioPlanOf = oncePerSnapshot(({ project, media }) => planAudio(project, media))

/** Frames on either side of a change of this text cannot be compared. */
export const videoLayoutFingerprint = oncePerSnapshot(({ project }) => {
  const videos = project.timeline.layers
    .filter((layer) => !layer.hidden)
    .flatMap((layer) =>
      [...walkItems(layer.clips)].flatMap(({ item, hidden, startTicks, fromTicks, toTicks }) => {
        if (item.kind !== 'video' || hidden || toTicks <= fromTicks) return []
        const content = [item.durationTicks, item.video.assetId, item.contentInTicks]
        return [[layer.id, item.id, startTicks, ...content, fromTicks, toTicks]]
      }),
    )
  const frameTicks = frameDurationTicks(project.timeline.fps)
  return JSON.stringify([compositionDurationTicks(project), frameTicks, videos])
})
