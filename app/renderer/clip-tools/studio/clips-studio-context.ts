import type { EditorDocumentStore } from '@kavrix/editor-document'
import { createContext, useContext } from 'react'

import type { MediaRecord } from '../../foundation/api/index.ts'
import type { BrollUploadStore } from '../b-roll-jobs/index.ts'
import type { KeptRange } from '../hook/index.ts'
import type { TimedWord } from '../words/index.ts'

export const MAX_CLIP_SECS = 180

/** Times are seconds of the clip as it plays. */
export type StudioPlayback = {
  isPlaying: boolean
  /** Pauses. */
  seek: (seconds: number) => void
  play: () => void
  togglePlayPause: () => void
  getCurrentTime: () => number
  subscribeTime: (listener: () => void) => () => void
}

export type SourceRangePick = {
  range: KeptRange | null
  /** Picked from the selected clip's own video. */
  isOfClip?: boolean
  maxSecs?: number
  /** Said at the greatest length, in place of the dialog's own words, which count minutes. */
  maxDurationNote?: string
  requireChanges?: boolean
  onPick: (range: KeptRange) => void
}

/** What the collection's page, its player and every tool share. */
export type ClipsStudio = {
  /** The video to make clips of. */
  film: MediaRecord | null
  /** The video that the selected clip is made of. */
  source: MediaRecord | null
  sourceWords: TimedWord[] | null
  isAdvanced: boolean
  isEditLevelPending: boolean

  canCreate: boolean
  isSaving: boolean
  openCreate: () => void
  openTrim: (projectId: string, range: KeptRange) => void
  openVideoTrim: (projectId: string, range: KeptRange) => void
  pickSourceRange: (pick: SourceRangePick) => void

  playback: StudioPlayback | null
  publishPlayback: (playback: StudioPlayback | null) => void
  canvasDraft: EditorDocumentStore | null
  publishCanvasDraft: (store: EditorDocumentStore | null) => void

  /** The count grows with every request, so that a repeated one is seen. */
  brollRequest: { clipId: string; count: number } | null
  requestBroll: (clipId: string) => void
  clearBrollRequest: () => void
  brollUploads: BrollUploadStore
}

export const ClipsStudioContext = createContext<ClipsStudio | null>(null)

export function useClipsStudio(): ClipsStudio | null {
  return useContext(ClipsStudioContext)
}
