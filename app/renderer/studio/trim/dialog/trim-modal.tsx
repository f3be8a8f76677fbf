/*
 * Lets the user choose which stretch of a clip to keep, in a dialog with a preview above a
 * draggable bar. TrimModal gathers the DOM elements, the bar's width and the Twitch player and
 * hands them to useTrimEditor, whose result drives the layout, bar, waveform and preview alike.
 * Media plays in a plain video element or, for a Twitch URL, in a player mounted into a div. One
 * set of pieces is built here, and either the compact or the desktop layout arranges it.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  cn,
  Dialog,
  DialogContent,
  DialogOverlay,
  DialogPortal,
  RAISED_OVERLAY_LAYER,
  useIsBelowDesktop,
  useMovable,
} from '../../../design-system/index.ts'
import { useTrimEditor } from '../model/index.ts'
import { type StudioClip, useStudio } from '../project/index.ts'
import { isTwitchUrl, useTrimPreviewPlayer } from '../twitch/index.ts'
import { TrimWaveform } from '../waveform/index.ts'
import { TrimBar } from './trim-bar.tsx'
import { CompactTrimLayout, DesktopTrimLayout } from './trim-layouts.tsx'
import { TrimLoadingStatus } from './trim-placeholders.tsx'
import { PreviewBox, VideoPreview } from './trim-preview.tsx'

/** A clip needs no place on a timeline to be trimmed. */
type TrimScene = Partial<StudioClip> &
  Pick<StudioClip, 'mediaUrl' | 'trimStart' | 'duration' | 'mediaDuration'>

export type TrimModalProps = {
  scene: TrimScene
  onClose: () => void
  onSave: (trimStart: number, duration: number, thumbnailUrl: string) => void
  /**
   * In seconds. Without it, only the length of the media limits the cut.
   */
  maxTrimDuration?: number
  /**
   * Replaces the translated note that appears once the cut has reached its greatest length.
   */
  maxDurationNote?: string
  /** Nothing can be saved until the trim differs from the scene's. */
  requireChanges?: boolean
  /**
   * Width divided by height. It wins over the ratio worked out from the scene's own width and
   * height.
   */
  sourceAspect?: number
}

const COMPACT_CLASS = 'border-0 bg-background p-0'
const DESKTOP_CLASS =
  'gap-4 min-[1920px]:[--dialog-width:1056px] min-[1921px]:[--dialog-width:1248px]'

export function TrimModal({
  scene,
  maxDurationNote,
  requireChanges,
  sourceAspect,
  ...options
}: TrimModalProps) {
  const { t } = useTranslation('studio', { keyPrefix: 'trim' })
  const isCompact = useIsBelowDesktop()
  const panel = useRef<HTMLDivElement>(null)
  // There may be no such item, so later uses fall back on the scene's own URLs.
  const item = useStudio().state.mediaItems.find(({ id }) => id === scene.mediaItemId)
  // The state setters serve as callback refs: an element that mounts or goes away causes a render,
  // so the editor and useWidthOf receive it. A plain ref would change without telling them.
  const [video, videoRef] = useState<HTMLVideoElement | null>(null)
  const [bar, barRef] = useState<HTMLElement | null>(null)
  const barWidth = useWidthOf(bar)
  // The player is asked for the whole media rather than the clip's present cut, since the cut can
  // be moved or widened beyond where it was.
  const twitch = useTrimPreviewPlayer({
    mediaUrl: scene.mediaUrl,
    trimStart: 0,
    duration: Infinity,
  })
  // Here options still carries onClose, onSave and maxTrimDuration. The Twitch length overrides
  // the clip's own as soon as it is known; until then null becomes undefined, which means no
  // override.
  const editor = useTrimEditor({
    ...options,
    clip: scene,
    video,
    bar,
    barWidth,
    precisionHandleZoom: isCompact,
    previewPlayer: twitch.player,
    mediaDurationOverride: twitch.vodDuration ?? undefined,
  })
  const { showPlayhead, setIsPlaying } = editor
  // A video element asks for the playhead when its metadata has loaded. The Twitch player gets the
  // same request when it appears or is replaced.
  useEffect(() => twitch.player && showPlayhead(), [twitch.player, showPlayhead])
  // Only a start is copied to the editor. When twitch.isPlaying turns false, the editor's own
  // isPlaying is left as it is.
  useEffect(() => {
    if (twitch.isPlaying) setIsPlaying(true)
  }, [twitch.isPlaying, setIsPlaying])
  useSpaceKey(editor.handlePlayToggle)

  const isTwitch = isTwitchUrl(scene.mediaUrl)
  // Until the Twitch length is known, the bar would have the wrong scale, so a loading bar takes
  // its place. Other media never waits here.
  const isWaiting = isTwitch && twitch.vodDuration === null
  // A missing or zero width or height leaves this undefined instead of dividing by it, and the
  // preview has its own answer to that.
  const aspect =
    sourceAspect ?? (scene.width && scene.height ? scene.width / scene.height : undefined)
  // Whole minutes for the note: a limit of 90 seconds reads as 2.
  const minutes = Math.round(editor.maxTrimDuration / 60)
  const Layout = isCompact ? CompactTrimLayout : DesktopTrimLayout
  const waveform = (
    <TrimWaveform
      audioWaveUrl={item?.audioWaveUrl ?? scene.audioWaveUrl}
      localMediaUrl={scene.mediaUrl.startsWith('blob:') ? scene.mediaUrl : undefined}
      containerWidth={barWidth}
      mediaDuration={editor.mediaDuration}
      visibleStart={editor.zoomVisibleStart}
      visibleEnd={editor.zoomVisibleEnd}
      trimStartPct={editor.trimStartPct}
      trimEndPct={editor.trimEndPct}
    />
  )
  const preview = useMovable(
    <PreviewBox aspect={aspect} isCompact={isCompact}>
      {isTwitch ? (
        <div ref={twitch.containerRef} className="absolute inset-0" />
      ) : (
        <VideoPreview
          editor={editor}
          videoRef={videoRef}
          url={item?.playbackUrl ?? scene.mediaUrl}
          isMuted={scene.muted}
          thumbnailUrl={scene.thumbnailUrl}
          aspect={aspect}
        />
      )}
    </PreviewBox>,
    isCompact,
  )
  // The dialog is mounted open, so a request to change that can only mean closing. The compact
  // form ignores it while a save is running; the desktop form closes even then.
  return (
    <Dialog open onOpenChange={() => (isCompact && editor.isSaving) || options.onClose()}>
      <DialogPortal>
        <DialogOverlay style={{ zIndex: RAISED_OVERLAY_LAYER }} />
        {preview.source}
        <DialogContent
          ref={panel}
          initialFocus={panel}
          size={isCompact ? 'fullscreen' : 'lg'}
          style={{ zIndex: RAISED_OVERLAY_LAYER }}
          className={cn('outline-none!', isCompact ? COMPACT_CLASS : DESKTOP_CLASS)}
        >
          <Layout
            editor={editor}
            isWaiting={isWaiting}
            canSave={!editor.isSaving && (!requireChanges || editor.hasTrimChanges)}
            note={
              editor.isAtMaxTrimDuration
                ? (maxDurationNote ?? t('max_duration_reached', { minutes }))
                : undefined
            }
            preview={preview.place}
            bar={
              isWaiting ? (
                <TrimLoadingStatus height={isCompact ? 64 : 113} hasMarkers={!isCompact} />
              ) : (
                <TrimBar
                  editor={editor}
                  bar={bar}
                  barRef={barRef}
                  isCompact={isCompact}
                  waveform={waveform}
                />
              )
            }
          />
        </DialogContent>
      </DialogPortal>
    </Dialog>
  )
}

/**
 * The width is 0 until the observer first reports, which it does soon after observing starts. If
 * the element goes away, the last width stays until another one is measured.
 */
function useWidthOf(element: HTMLElement | null): number {
  const [width, setWidth] = useState(0)
  useEffect(() => {
    if (!element) return
    const observer = new ResizeObserver(() => setWidth(element.clientWidth))
    observer.observe(element)
    return () => observer.disconnect()
  }, [element])
  return width
}

/** The release is taken too, or it would press the button that has the focus. */
function useSpaceKey(onPress: () => void): void {
  // An effect event sees the onPress of the latest render, so the listeners need not be added
  // again whenever the handler changes.
  const take = useEffectEvent((event: KeyboardEvent) => {
    const { key, target, type, repeat } = event
    // A range slider takes no text, so Space still toggles playback while one has the focus.
    const isTyping =
      target instanceof Element && target.matches('input:not([type=range]), textarea')
    if (key !== ' ' || isTyping) return
    event.preventDefault()
    event.stopPropagation()
    // A held key sends repeated keydown events. They are swallowed like the first, but only the
    // first one toggles.
    if (type === 'keydown' && !repeat) onPress()
  })
  useEffect(() => {
    const listening = new AbortController()
    for (const type of ['keydown', 'keyup'] as const) {
      // Capturing at the document comes before the dialog's own elements see the key, so stopping
      // it here keeps it from them.
      document.addEventListener(type, take, { capture: true, signal: listening.signal })
    }
    return () => listening.abort()
  }, [])
}
