import { PlayIcon, Trash2Icon } from 'lucide-react'
import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, Spinner, toggleFullscreen } from '../../design-system/index.ts'
import { ControlButton, PlayerControls } from './player-controls.tsx'
import { type ClipRange, useVideoPlayback, type VideoPlayback } from './use-video-playback.ts'

const CONTROLS_HIDE_MS = 2500
const SKIP_SECONDS = 5
const VOLUME_STEP = 0.1

const FITS = { cover: 'object-cover in-[:fullscreen]:object-contain', contain: 'object-contain' }

export type PublicationPlayerProps = {
  src: string
  poster?: string
  className?: string
  showControls?: boolean
  controlsLayout?: 'inline' | 'overlay'
  videoObjectFit?: keyof typeof FITS
  posterObjectFit?: keyof typeof FITS
  clipRange?: ClipRange
  /** The poster comes back when another player begins. */
  showPosterWhileInactive?: boolean
  onDelete?: () => void
  onDimensions?: (width: number, height: number) => void
}

export function PublicationPlayer(props: PublicationPlayerProps) {
  const { t } = useTranslation('calendar', { keyPrefix: 'player' })
  const {
    src,
    poster,
    showControls = true,
    controlsLayout = 'inline',
    onDelete,
    onDimensions,
  } = props
  const {
    videoObjectFit = controlsLayout === 'overlay' ? 'cover' : 'contain',
    posterObjectFit = videoObjectFit,
  } = props
  const region = useRef<HTMLDivElement>(null)
  const video = useRef<HTMLVideoElement>(null)
  const playback = useVideoPlayback(video, props.clipRange)
  const activity = useActivity()
  const areControlsShown = !playback.isPlaying || activity.isActive

  const toggle = () => {
    playback.toggle()
    region.current?.focus()
  }
  const toggleFullScreen = () => void toggleFullscreen(region.current, video.current)
  const onKeyDown = (event: KeyboardEvent) => {
    const isOwn = event.target === event.currentTarget
    const isShortcut = event.ctrlKey || event.metaKey || event.altKey
    const act = isOwn && !isShortcut && keyActionOf(event.key, playback, toggleFullScreen)
    if (!act) return
    event.preventDefault()
    act()
    activity.note()
  }

  return (
    <div
      ref={region}
      role="region"
      aria-label={t('label')}
      tabIndex={0}
      onKeyDown={onKeyDown}
      onMouseMove={activity.note}
      onMouseLeave={activity.end}
      className={cn(
        'relative size-full overflow-hidden rounded-extra-large bg-black text-white outline-focus focus-visible:outline-3 focus-visible:-outline-offset-3 [:fullscreen]:rounded-none',
        props.className,
      )}
    >
      <video
        ref={video}
        src={src}
        poster={poster}
        preload="metadata"
        playsInline
        {...playback.handlers}
        onResize={({ currentTarget }) =>
          onDimensions?.(currentTarget.videoWidth, currentTarget.videoHeight)
        }
        onClick={areControlsShown ? toggle : activity.note}
        className={cn('size-full', FITS[videoObjectFit])}
      />
      {poster && props.showPosterWhileInactive && playback.isInactive && (
        <img
          src={poster}
          alt=""
          className={cn('absolute inset-0 size-full', FITS[posterObjectFit])}
        />
      )}
      {playback.isBuffering && <Spinner className="absolute inset-0 m-auto" />}
      {!playback.isPlaying && (
        <button
          type="button"
          aria-label={t('playVideo')}
          onClick={toggle}
          className="group absolute inset-0 grid place-items-center outline-none"
        >
          <span className="grid size-14 place-items-center rounded-full bg-black/60 outline-focus transition-transform group-hover:scale-105 group-focus-visible:outline-3">
            <PlayIcon aria-hidden className="ml-0.5 size-6 fill-current" />
          </span>
        </button>
      )}
      {showControls && (
        <div
          className={cn(
            'absolute inset-x-0 bottom-0 bg-linear-to-t from-black/80 px-2 pt-6 pb-1.5 text-caption tabular-nums transition-opacity has-focus-visible:opacity-100',
            !areControlsShown && 'pointer-events-none opacity-0',
          )}
        >
          <PlayerControls
            playback={playback}
            layout={controlsLayout}
            onFullScreen={toggleFullScreen}
          />
        </div>
      )}
      {onDelete && (
        <div className="absolute top-2 right-2 rounded-full bg-black/60 in-[:fullscreen]:hidden">
          <ControlButton label={t('delete')} onClick={onDelete}>
            <Trash2Icon />
          </ControlButton>
        </div>
      )}
    </div>
  )
}

function keyActionOf(key: string, playback: VideoPlayback, toggleFullScreen: () => void) {
  const actions = new Map([
    [' ', playback.toggle],
    ['arrowleft', () => playback.seek(playback.time - SKIP_SECONDS)],
    ['arrowright', () => playback.seek(playback.time + SKIP_SECONDS)],
    ['arrowup', () => playback.setVolume(playback.volume + VOLUME_STEP)],
    ['arrowdown', () => playback.setVolume(playback.volume - VOLUME_STEP)],
    ['m', playback.toggleMute],
    ['f', toggleFullScreen],
  ])
  return actions.get(key.toLowerCase())
}

/** Whether the person has moved the mouse or pressed a key a moment ago. */
function useActivity() {
  const [isActive, setActive] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  const note = () => {
    setActive(true)
    clearTimeout(timer.current)
    timer.current = setTimeout(setActive, CONTROLS_HIDE_MS, false)
  }
  return { isActive, note, end: () => setActive(false) }
}
