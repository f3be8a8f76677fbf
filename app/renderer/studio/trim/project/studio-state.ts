/*
 * Describes the project's data and how clips change between input and placed form. A clip's
 * startTime is derived: it follows from the list order and the durations, so code that changes
 * either has to run sequencedClipsOf for that track again.
 */
import type { CanvasSize } from '../../../shell/thumbnails/index.ts'

export const MAIN_TRACK_ID = 'main'

/** `importedAt` is in milliseconds since the epoch. */
export type Stamp = { id: string; importedAt: number }

export type MediaItemInput = { mediaUrl: string; playbackUrl?: string; audioWaveUrl?: string }

export type StudioMediaItem = MediaItemInput & Stamp

/** Times are in seconds. */
export type ClipInput = {
  /**
   * When left out, the reducer places an added clip on the main track.
   */
  trackId?: string
  mediaItemId: string
  mediaUrl: string
  mediaType: string
  duration: number
  /**
   * A position in the media, whereas startTime of a placed clip is a position on the track.
   */
  trimStart: number
  mediaDuration: number
  transition: 'cut'
  width?: number
  height?: number
  thumbnailUrl?: string
  audioWaveUrl?: string
  muted?: boolean
}

export type StudioClip = ClipInput & Stamp & { trackId: string; startTime: number }

type StudioTrack = { id: string; order: number }

export type StudioState = {
  mediaItems: StudioMediaItem[]
  tracks: StudioTrack[]
  /** In their order on the track. */
  clips: StudioClip[]
  selectedClipId: string | null
  aspectRatio?: CanvasSize
}

export const INITIAL_STUDIO_STATE: StudioState = {
  mediaItems: [],
  tracks: [{ id: MAIN_TRACK_ID, order: 0 }],
  clips: [],
  selectedClipId: null,
}

/** Lays the clips of one track back to back. */
export function sequencedClipsOf(clips: readonly StudioClip[], trackId: string): StudioClip[] {
  // Durations of 4, 6 and 5 give the starts 0, 4 and 10.
  let end = 0
  return clips.map((clip) => {
    // Clips of other tracks keep their place in the list and don't move the running end.
    if (clip.trackId !== trackId) return clip
    const startTime = end
    end += clip.duration
    return { ...clip, startTime }
  })
}

export function clipInputOf(clip: StudioClip): ClipInput {
  // Drops identity and placement, so the rest can be added again as a new clip.
  const { id: _id, importedAt: _at, startTime: _start, trackId: _track, ...input } = clip
  return input
}
