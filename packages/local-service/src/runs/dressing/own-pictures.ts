import type { StoredMedia } from '../../media/media-record.ts'
import { onFrameGrid } from '../../projects/document-time.ts'
import type { StoredProject } from '../../projects/stored-project.ts'

type Span = { startTicks: number; durationTicks: number }

/** As much of a result's document as is changed here. */
export type OpenResult = {
  project: StoredProject
  document: {
    project?: { timeline: { layers: { id: string; clips: Span[] }[] } }
    media?: { id: string }[]
  }
}

type Place = {
  rowId: string
  clipId: string
  startMs: number
  endMs: number
  /** The picture fills as much of it as its shape allows, from the left top or in the middle. */
  within: { left: number; top: number; width: number; height: number }
  isCentred: boolean
}

/** Viewers meet the speaker and the headline first. */
export const openingMsOf = (durationMs: number): number => Math.min(3_000, durationMs / 3)

export const rowIn = ({ document }: OpenResult, rowId: string) =>
  document.project?.timeline.layers.find(({ id }) => id === rowId)

/** Shows one of the person's own pictures or clips, above the video and below the headline. */
export function lay(result: OpenResult, media: StoredMedia, place: Place): void {
  const { document } = result
  const { rowId, clipId, within, isCentred } = place
  const size = { width: media.width || within.width, height: media.height || within.height }
  const scale = Math.min(within.width / size.width, within.height / size.height)
  const [width, height] = [size.width * scale, size.height * scale]
  const kind = media.contentKind.toLowerCase()
  const startTicks = onFrameGrid(place.startMs)
  const clip = {
    kind,
    id: clipId,
    startTicks,
    durationTicks: onFrameGrid(place.endMs) - startTicks,
    contentInTicks: 0,
    transform: {
      x: within.left + (isCentred ? within.width : width) / 2,
      y: within.top + (isCentred ? within.height : height) / 2,
      width,
      height,
    },
    ...(kind !== 'image' && { wrap: kind === 'gif' ? 'repeat' : 'clamp' }),
    [kind]: { assetId: media.mediaId },
  }
  const row = rowIn(result, rowId)
  if (row) row.clips.push(clip)
  else document.project!.timeline.layers.splice(1, 0, { id: rowId, clips: [clip] })
  const source = {
    type: 'media-storage',
    contentHash: media.contentHash ?? media.mediaId,
    url: `gs://${media.playback}`,
  }
  const known = (document.media ??= [])
  if (known.some(({ id }) => id === media.mediaId)) return
  known.push(Object.assign({ id: media.mediaId }, { kind, name: media.fileName, source }))
}
