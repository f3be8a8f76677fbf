import {
  allLayers,
  type EditorDocument,
  type Layer,
  mapLayers,
  reconcileTransitions,
  ticksToSeconds,
  type Tick,
  type VideoClip,
} from '@kavrix/editor-document'

import {
  clipCovering,
  isSameSourceClip,
  mainAssetClips,
  mainRowOf,
  mainVideoAssetId,
} from '../../hook/index.ts'

export type ClipFraming = Pick<VideoClip, 'transform' | 'crop' | 'layout' | 'backdrop'>

/** The scenes and a teaser. An outro from another video has its own times and keeps its framing. */
function sourceClipsOf(document: EditorDocument): VideoClip[] {
  const assetId = mainVideoAssetId(document)
  return (mainRowOf(document)?.clips ?? []).filter(
    (item): item is VideoClip => item.kind === 'video' && item.video.assetId === assetId,
  )
}

export function cellCopiesOf(rows: readonly Layer[], main: VideoClip): VideoClip[] {
  return rows.flatMap(({ clips }) => clips.filter((item) => isSameSourceClip(main, item)))
}

/** The scene that starts at this tick of the source, else one that shows it. */
export function mainClipAtTicks(document: EditorDocument, ticks: Tick): VideoClip | undefined {
  const clips = mainAssetClips(document)
  return clips.find(({ contentInTicks }) => contentInTicks === ticks) ?? clipCovering(clips, ticks)
}

function withFraming(clip: VideoClip, { transform, crop, layout, backdrop }: ClipFraming) {
  const { crop: _crop, layout: _layout, backdrop: _backdrop, ...rest } = clip
  return {
    ...rest,
    transform,
    ...(crop && { crop }),
    ...(layout && { layout }),
    ...(backdrop && { backdrop }),
  }
}

export type Reframing = {
  clip: VideoClip
  framing: ClipFraming
  copiesOn?: (rowId: string) => VideoClip[]
}

export function reframe(
  document: EditorDocument,
  reframings: readonly Reframing[],
): EditorDocument {
  if (reframings.length === 0) return document
  const mainRow = mainRowOf(document)
  const framed = new Map(
    reframings.map(({ clip, framing }) => [clip.id, withFraming(clip, framing)]),
  )
  const project = mapLayers(document.project, (row) => {
    if (row === mainRow)
      return { ...row, clips: row.clips.map((item) => framed.get(item.id) ?? item) }
    const kept = row.clips.filter(
      (item) => !reframings.some(({ clip }) => isSameSourceClip(clip, item)),
    )
    const added = reframings.flatMap(({ copiesOn }) => copiesOn?.(row.id) ?? [])
    if (kept.length === row.clips.length && added.length === 0) return row
    const clips = [...kept, ...added].sort((a, b) => a.startTicks - b.startTicks)
    return { ...row, clips: reconcileTransitions(clips, []) }
  })
  return { ...document, project }
}

/** Asks by a clip's start in the source. A framing's layout takes the place of the cell copies. */
export function applyFramingToMainClips(
  document: EditorDocument,
  framingOf: (sourceSeconds: number) => ClipFraming | null,
): EditorDocument {
  const reframings = sourceClipsOf(document).flatMap((clip) => {
    const framing = framingOf(ticksToSeconds(clip.contentInTicks))
    return framing ? [{ clip, framing }] : []
  })
  return reframe(document, reframings)
}

/** As another clip is framed, cell copies included; that clip may be in another version. */
export function reframingLike(
  original: VideoClip,
  from: EditorDocument,
  clip: VideoClip,
): Reframing {
  const { startTicks, durationTicks, contentInTicks } = clip
  const copiesOn = (rowId: string) =>
    cellCopiesOf(
      allLayers(from.project).filter(({ id }) => id === rowId),
      original,
    ).map((copy) => ({
      ...copy,
      id: `${clip.id}-${copy.id}`,
      startTicks,
      durationTicks,
      contentInTicks,
    }))
  return { clip, framing: original, copiesOn }
}

/** Takes over the framing that another version gives the same moments. */
export function transferFraming(
  document: EditorDocument,
  from: EditorDocument,
  shouldCopy: (sourceSeconds: number) => boolean,
): EditorDocument {
  const reframings = sourceClipsOf(document).flatMap((clip) => {
    const { contentInTicks } = clip
    const original =
      shouldCopy(ticksToSeconds(contentInTicks)) && mainClipAtTicks(from, contentInTicks)
    return original ? [reframingLike(original, from, clip)] : []
  })
  return reframe(document, reframings)
}
