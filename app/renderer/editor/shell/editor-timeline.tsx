import { type PointerEvent, type RefObject, useMemo } from 'react'

import { usePlayheadTime, useSessionValue } from '../canvas/index.ts'
import { deleteSelection, seekToFrame, splitAtPlayhead } from '../commands/index.ts'
import {
  type EditorHost,
  hasSelection,
  type MissingMediaMarks,
  type ProcessingMark,
} from '../host/index.ts'
import { timelinePresets } from '../panels/index.ts'
import { PlayheadMarkerIcon } from '../parts/index.ts'
import {
  formatTimecode,
  TimelineControlsBar,
  type TimelineMediaStatus,
  TimelineProvider,
  type useTimelineZoom,
} from '../timeline/index.ts'
import { useVoiceOverTimeline } from '../voice-over/index.ts'
import type { TimelinePanel } from './editor-page-layout.tsx'

const MEDIA_STATUS: TimelineMediaStatus = { processingHashes: new Set(), audioWaveUrls: new Map() }

type OnTimeline = { host: EditorHost; duration: number }

type EditorTimelineProps = OnTimeline & {
  panel: TimelinePanel
  zooming: ReturnType<typeof useTimelineZoom>
  hover: RefObject<number | null>
  missing: MissingMediaMarks
  processing: readonly ProcessingMark[]
  canvas: { zoom: number; onZoom: (zoom: number) => void; isFraming: boolean }
}

export function EditorTimeline(props: EditorTimelineProps) {
  const { host, duration, panel, zooming, processing } = props
  const processingClips = useMemo(
    () => new Set(processing.flatMap(({ clipId }) => clipId ?? [])),
    [processing],
  )
  const voiceOver = useVoiceOverTimeline(host, duration)
  return (
    <TimelineProvider
      host={host}
      duration={duration}
      zoom={zooming.zoom}
      visible={panel.isExpanded}
      hover={props.hover}
      missing={props.missing}
      media={MEDIA_STATUS}
      presets={timelinePresets}
      processingClips={processingClips}
      voiceOver={voiceOver}
      onZoom={zooming.onZoom}
      onViewport={zooming.onViewport}
      controls={<Controls {...props} />}
      collapsed={<CollapsedBar host={host} duration={duration} />}
    />
  )
}

function Controls({ host, duration, panel, zooming, canvas }: EditorTimelineProps) {
  const { editor, run } = host
  const isPlaying = useSessionValue(editor, () => editor?.getState().isPlayRequested ?? false)
  const isBuffering = useSessionValue(editor, () => editor?.getState().isBuffering)
  return (
    <TimelineControlsBar
      timeReadout={<TimeReadout host={host} duration={duration} />}
      duration={duration}
      isPlaying={isPlaying}
      isBuffering={isBuffering}
      interactionLocked={!editor}
      hasClips={duration > 0}
      isClipSelected={hasSelection(host)}
      isTrashEnabled={hasSelection(host)}
      timelineVisible={panel.isExpanded}
      zoom={zooming.zoom}
      zoomBounds={zooming.zoomBounds}
      onZoom={zooming.onZoom}
      canvasZoom={canvas.isFraming ? 1 : canvas.zoom}
      layoutOpen={canvas.isFraming}
      onCanvasZoom={canvas.onZoom}
      onPlay={() => run(() => editor?.play())}
      onPause={() => run(() => editor?.pause())}
      onSplit={() => run(() => splitAtPlayhead(host))}
      onDelete={() => run(() => deleteSelection(host))}
      onToggleTimeline={panel.toggle}
    />
  )
}

function TimeReadout({ host, duration }: OnTimeline) {
  return formatTimecode(usePlayheadTime(host.editor), duration)
}

function CollapsedBar({ host, duration }: OnTimeline) {
  const time = usePlayheadTime(host.editor)
  const played = `${duration > 0 ? Math.min(1, time / duration) * 100 : 0}%`

  function seek({ currentTarget, clientX }: PointerEvent): void {
    const { left, width } = currentTarget.getBoundingClientRect()
    seekToFrame(host, ((clientX - left) / width) * duration)
  }

  return (
    <div className="relative mx-4 flex h-4.25 cursor-pointer items-center" onPointerDown={seek}>
      <div className="h-1.25 w-full rounded-full bg-wash/12">
        <div className="h-full rounded-full bg-main" style={{ width: played }} />
      </div>
      <PlayheadMarkerIcon className="absolute top-0 -translate-x-1/2" style={{ left: played }} />
    </div>
  )
}
