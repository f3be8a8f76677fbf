/*
 * Finds captioned video clips and looks up, checks or clears what belongs to them. The functions
 * share no state: each takes the composition as it is now. A lookup by id and the demand for
 * captions throw where nothing fits, while the search by time answers undefined.
 */
import {
  allLayers,
  type CaptionStyle,
  type Composition,
  findClipOnLayers,
  type Layer,
  resolveClipCaptions,
  setClipCaptioned,
  type Tick,
  type VideoClip,
} from '@kavrix/editor-document'

export type CaptionedClip = { clip: VideoClip; row: Layer }

/** Only clips that stand on a row themselves; those inside groups take no part. */
export function captionedVideoClips(project: Composition): CaptionedClip[] {
  // An empty `captioned` object counts too: such a clip has no words of its own.
  return allLayers(project).flatMap((row) =>
    row.clips.flatMap((clip) => (clip.kind === 'video' && clip.captioned ? [{ clip, row }] : [])),
  )
}

export function findVideoClip(
  project: Composition,
  clipId: string,
): { clip: VideoClip; layerId: string } {
  const found = findClipOnLayers(project, clipId)
  if (found?.item.kind !== 'video') throw new Error(`Missing video ${clipId}`)
  return { clip: found.item, layerId: found.layer.id }
}

export function requireCaptions({ captions }: Composition): CaptionStyle {
  if (!captions) throw new Error('The project has no captions')
  return captions
}

export function removeClipCaptions(project: Composition, clipIds: readonly string[]): Composition {
  return clipIds.reduce((changed, id) => setClipCaptioned(changed, id, undefined), project)
}

/** The clip with visible captions that is nearest to the time. */
export function captionAtTime(project: Composition, ticks: Tick): VideoClip | undefined {
  const { captions } = project
  if (!captions) return undefined
  let nearest: { clip: VideoClip; distance: number } | undefined
  for (const { clip } of captionedVideoClips(project)) {
    if (resolveClipCaptions(captions, clip).hidden) continue
    const end = clip.startTicks + clip.durationTicks
    // The end is exclusive: of clips from 0–4 s and 4–6 s, the second is taken at 4 s.
    if (clip.startTicks <= ticks && ticks < end) return clip
    // For a clip from 2 to 4 s, 1 s gives max(1, -3) = 1 and 5 s gives max(-3, 1) = 1. On a tie
    // the clip found first stays.
    const distance = Math.max(clip.startTicks - ticks, ticks - end)
    if (!nearest || distance < nearest.distance) nearest = { clip, distance }
  }
  return nearest?.clip
}
