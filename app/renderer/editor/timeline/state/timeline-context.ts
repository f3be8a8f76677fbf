import {
  createContext,
  type RefObject,
  useContext,
  useLayoutEffect,
  useRef,
  useSyncExternalStore,
} from 'react'

import type { EditorHost, MissingMediaMarks } from '../../host/index.ts'
import type { TimelineZoom } from '../time/index.ts'
import type { TimelineUiState, TimelineUiStore } from './ui-store.ts'

/** What the service knows of stored media, by content hash. */
export type TimelineMediaStatus = {
  processingHashes: ReadonlySet<string>
  audioWaveUrls: ReadonlyMap<string, string>
}

/** What the catalogues of effects and transitions do for the timeline; `data` is the dragged text. */
export type TimelinePresets = {
  dropEffect: (host: EditorHost, data: string, clipId: string) => void
  dropTransition: (host: EditorHost, data: string, clipId: string) => void
  isTransitionApplyToAll: () => boolean
}

export type TimelineContext = {
  /** One object for the timeline's life, whose fields are always the newest host's. */
  host: EditorHost
  store: TimelineUiStore
  duration: number
  zoom: TimelineZoom
  pixelsPerSecond: number
  missing: MissingMediaMarks
  media: TimelineMediaStatus
  processingClips: ReadonlySet<string>
  presets?: TimelinePresets
  /** Scrolls through time. */
  scroller: RefObject<HTMLDivElement | null>
  /** Scrolls through the rows. */
  rowsArea: RefObject<HTMLDivElement | null>
}

export const CurrentTimeline = createContext<TimelineContext | undefined>(undefined)

export function useTimeline(): TimelineContext {
  const timeline = useContext(CurrentTimeline)
  if (!timeline) throw new Error('A timeline part is outside the timeline')
  return timeline
}

/** For listeners that outlive a render. */
export function useLatestTimeline(): RefObject<TimelineContext> {
  const timeline = useTimeline()
  const latest = useRef(timeline)
  useLayoutEffect(() => {
    latest.current = timeline
  })
  return latest
}

export function useTimelineState<Value>(select: (state: TimelineUiState) => Value): Value {
  const { store } = useTimeline()
  return useSyncExternalStore(store.subscribe, () => select(store.getState()))
}

export function playheadSecondsOf({ editor }: EditorHost): number {
  return editor?.getObservation().time ?? 0
}

/** A place on the screen, measured from the timeline's time 0. */
export function contentXOf(scroller: HTMLElement, clientX: number): number {
  return clientX - scroller.getBoundingClientRect().left + scroller.scrollLeft
}
