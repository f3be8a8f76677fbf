/*
 * Plays an editable document in the studio's player frame, with the canvas as the picture and the
 * studio's own controls beneath. The canvas state brings the playback controls, the missing media
 * and a retry, and the player publishes those controls for other parts of the studio. In
 * fullscreen or in a compact frame the canvas is read-only, and any editing under way is ended.
 * Time is read in the controls row alone.
 */
import { AnimatePresence } from 'motion/react'
import { useEffect, useEffectEvent, useRef, useSyncExternalStore } from 'react'

import { toggleFullscreen } from '../../../design-system/index.ts'
import { emptySelection } from '../../../editor/host/index.ts'
import {
  type DocumentCanvasState,
  DocumentCanvasView,
} from '../../../editor/players/canvas/index.ts'
import {
  type PlayerControls as CanvasControls,
  isLoadedStatus,
  isPlayingStatus,
  MissingMediaNotice,
  useDocumentPlayerTime,
} from '../../../editor/players/player/index.ts'
import {
  PlayerControls,
  PlayerErrorNotice,
  type PlayerFrameProps,
  PlayerLoading,
  StudioPlayer,
} from '../player/index.ts'
import { togglePlayback, usePublishedPlayback } from './studio-publications.ts'

function subscribeFullscreen(listener: () => void): () => void {
  document.addEventListener('fullscreenchange', listener)
  return () => document.removeEventListener('fullscreenchange', listener)
}

export function CanvasPlayer({
  state,
  ...frame
}: PlayerFrameProps & { state: DocumentCanvasState }) {
  const { canvas, controls, missingMedia, retry } = state
  const frameRef = useRef<HTMLDivElement>(null)
  // The snapshot is a boolean, so React renders again only when fullscreen begins or ends. It is
  // true for any fullscreen element, not just this frame.
  const isFullscreen = useSyncExternalStore(subscribeFullscreen, () => !!document.fullscreenElement)
  const isReadOnly = isFullscreen || frame.isCompact === true
  usePublishedPlayback(controls)

  // An effect event sees the latest canvas without being a dependency, so a new canvas object does
  // not run the effect again.
  const leaveEditing = useEffectEvent(() => {
    canvas.endTextEditing()
    canvas.host.select(emptySelection)
  })
  // Also runs on mount, so a player that starts compact begins with nothing selected. Coming back
  // to an editable state restores neither the selection nor the text editing.
  useEffect(() => {
    if (isReadOnly) leaveEditing()
  }, [isReadOnly])

  // The frame's ref goes to the player and to the fullscreen toggle, so picture and controls go
  // fullscreen together. The loading notice sits inside AnimatePresence to animate out; the error
  // notice leaves at once.
  return (
    <StudioPlayer
      {...frame}
      frameRef={frameRef}
      controls={
        <div className="flex flex-col gap-2">
          <DocumentControls
            controls={controls}
            isCompact={frame.isCompact}
            toggleFullscreen={() => void toggleFullscreen(frameRef.current)}
          />
          <MissingMediaNotice assetIds={missingMedia} />
        </div>
      }
    >
      <DocumentCanvasView canvas={canvas} isReadOnly={isReadOnly} />
      <AnimatePresence>
        {controls.status === 'loading' && <PlayerLoading key="loading" result={frame.result} />}
      </AnimatePresence>
      {controls.status === 'failed' && <PlayerErrorNotice onRetry={retry} />}
    </StudioPlayer>
  )
}

type DocumentControlsProps = {
  controls: CanvasControls
  isCompact: boolean | undefined
  toggleFullscreen: () => void
}

/** Apart from the player, so that only this row renders with every frame. */
function DocumentControls({ controls, isCompact, toggleFullscreen }: DocumentControlsProps) {
  // The document's length is known before it has loaded.
  const { status, durationSeconds } = controls
  const time = useDocumentPlayerTime(controls.playback)
  const canPlay = isLoadedStatus(status)
  // The time is held to the length, so a clock at 12.04 seconds in a 12-second document shows 12.
  // While loading, the duration is 0 and the real length goes separately as the known duration.
  const playback = {
    isPlaying: isPlayingStatus(status),
    canPlay,
    currentTime: Math.min(time, durationSeconds),
    duration: status === 'loading' ? 0 : durationSeconds,
    knownDuration: durationSeconds,
    togglePlay: () => canPlay && togglePlayback(controls),
    // The controls seek by a share of the length: 0.25 of 40 seconds jumps to second 10.
    seek: (fraction: number) => controls.jump(fraction * durationSeconds),
    toggleFullscreen,
  }
  return <PlayerControls playback={playback} isCompact={isCompact} />
}
