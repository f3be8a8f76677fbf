/*
 * Draws one sound as a row with a main button, a play button and, where allowed, a delete button.
 * It keeps no state: the parent says through the progress whether the sound plays, and the
 * callbacks hand clicks and drags back with the entry. An upload disables the main button, takes
 * the play button away and lays a veil with the percentage on top.
 */
import { MusicIcon, PauseIcon, PlayIcon } from 'lucide-react'
import type { DragEvent, MouseEvent } from 'react'
import { useTranslation } from 'react-i18next'

import { formatMinutes } from '../../../design-system/index.ts'
import { TileDeleteButton, UploadProgressVeil } from './tile-parts.tsx'

export type AudioEntry = {
  id: string
  name: string
  /** In seconds. */
  duration: number
  /** Empty when the sound cannot be heard here. */
  url: string
  /** In percent; only while it uploads. */
  uploadProgress?: number
}

/**
 * A missing handler is simply not called, but without the delete handler its button is not drawn
 * at all. Dragging has to be switched on apart from its handler.
 */
export type AudioActions<Entry> = {
  onAudioClick?: (entry: Entry, event: MouseEvent) => void
  onAudioDelete?: (entry: Entry) => void
  draggable?: boolean
  onAudioDragStart?: (entry: Entry, event: DragEvent) => void
  allowDeleteWhileUploading?: boolean
}

/**
 * Undefined means stopped, while 0 means started but not yet advanced: the pause icon shows then,
 * without a ring.
 */
type Playback = {
  /** In percent; only while it plays. */
  progress: number | undefined
  onToggle: () => void
}

export function AudioTile<Entry extends AudioEntry>({
  entry,
  progress,
  onToggle,
  onAudioClick,
  onAudioDelete,
  draggable = false,
  onAudioDragStart,
  allowDeleteWhileUploading,
}: AudioActions<Entry> & Playback & { entry: Entry }) {
  const { name, duration, uploadProgress } = entry
  // Compared with undefined, because an upload at 0 percent is still an upload.
  const isUploading = uploadProgress !== undefined
  // The play and delete buttons are siblings of the main button, since buttons must not be nested.
  // A click on them therefore does not count as a click on the entry.
  return (
    <div className="group/tile relative overflow-hidden rounded-extra-large transition-colors hover:bg-surface-hovered">
      <button
        type="button"
        disabled={isUploading}
        draggable={draggable && !isUploading}
        className="focus-ring flex h-15 w-full flex-col justify-center rounded-extra-large pr-8 pl-15 text-left -outline-offset-2 enabled:cursor-pointer disabled:opacity-dim-2"
        onClick={(event) => onAudioClick?.(entry, event)}
        onDragStart={(event) => onAudioDragStart?.(entry, event)}
      >
        <span className="w-full truncate text-body-2 font-semibold">{name}</span>
        <span className="flex w-full text-caption text-on-surface-muted">
          <span className="truncate">{name}</span>
          <span className="shrink-0 tabular-nums">
            &nbsp;-&nbsp;{formatMinutes(Math.round(duration))}
          </span>
        </span>
      </button>
      <PlayButton entry={entry} progress={progress} onToggle={onToggle} />
      {isUploading && <UploadProgressVeil name={name} percent={uploadProgress} />}
      {onAudioDelete && (!isUploading || allowDeleteWhileUploading) && (
        <TileDeleteButton name={name} onDelete={() => onAudioDelete(entry)} />
      )}
    </div>
  )
}

const DISC =
  'absolute top-2.5 left-2.5 grid size-10 place-items-center rounded-full bg-neutral-container'

function PlayButton({
  entry: { name, url, uploadProgress },
  progress,
  onToggle,
}: Playback & { entry: AudioEntry }) {
  const { t } = useTranslation('native-editor')
  // Nothing can be played here, so a plain icon takes the place of the button. It ignores the
  // pointer, which lets clicks on it reach the main button below.
  if (url === '' || uploadProgress !== undefined) {
    return (
      <span aria-hidden className={`${DISC} pointer-events-none text-on-surface-muted`}>
        <MusicIcon className="size-4" />
      </span>
    )
  }
  const StateIcon = progress === undefined ? PlayIcon : PauseIcon
  // A path length of 100 lets the dash be given in percent: progress 25 draws a quarter of the
  // ring, from the top because of the rotation. At 0 the ring is left out, as round caps would
  // still paint a dot.
  return (
    <button
      type="button"
      aria-label={t(progress === undefined ? 'media_tile.play' : 'media_tile.stop', { name })}
      className={`${DISC} focus-ring hover:bg-neutral-container-hovered`}
      onClick={onToggle}
    >
      <StateIcon aria-hidden className="size-4 fill-current" />
      {progress !== undefined && progress > 0 && (
        <svg
          aria-hidden
          viewBox="0 0 56 56"
          className="absolute -inset-1 size-12 -rotate-90 fill-none stroke-main-solid"
        >
          <circle
            cx={28}
            cy={28}
            r={22}
            strokeWidth={4}
            strokeLinecap="round"
            pathLength={100}
            strokeDasharray={`${progress} 100`}
          />
        </svg>
      )}
    </button>
  )
}
