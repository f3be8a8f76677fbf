/*
 * Holds the pieces that picture, video and sound tiles are built from: a frame, a button that
 * fills it, veils that cover it and a delete button for its corner. The frame names the hover
 * group to which the shade and the delete button react, so those two need an ancestor with that
 * group. Another helper turns an entry's original size into the aspect ratio that the row layout
 * works with.
 */
import { RotateCwIcon, Trash2Icon } from 'lucide-react'
import type { ComponentProps, MouseEvent, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import type { LayoutItem } from './justified-rows-layout.ts'

/**
 * The target is also a ceiling: a row closes only once its height is no more than 120, and the
 * last row gets exactly that.
 */
export const TILE_GRID = { gap: 8, targetRowHeight: 120 }

type Sized = { id: string; originalWidth: number; originalHeight: number }

export function layoutItemOf<Entry extends Sized>(entry: Entry): LayoutItem & { entry: Entry } {
  // A height of 0 gives Infinity or NaN, and a width of 0 gives 0. The layout divides by the sum
  // of the ratios, so such entries count as squares.
  const aspect = entry.originalWidth / entry.originalHeight
  return { id: entry.id, aspectRatio: Number.isFinite(aspect) && aspect > 0 ? aspect : 1, entry }
}

/**
 * Keeps the click from also reaching handlers on the elements around the button.
 */
const alone = (act: () => void) => (event: MouseEvent) => {
  event.stopPropagation()
  act()
}

/** The title is also told where a veil covers the tile. */
export function TileFrame({ title, children }: { title: string; children: ReactNode }) {
  return (
    <div
      title={title}
      className="group/tile relative size-full max-h-37.5 overflow-hidden rounded-large border border-outline bg-neutral-container has-focus-visible:outline-2 has-focus-visible:outline-focus"
    >
      {children}
    </div>
  )
}

export function TileButton({ children, disabled, onDragStart, ...rest }: ComponentProps<'button'>) {
  // The button is draggable only while it is enabled and has a drag handler. The remaining props
  // are spread last, so a class name from the caller replaces the one here instead of adding to
  // it.
  return (
    <button
      type="button"
      disabled={disabled}
      draggable={!disabled && onDragStart !== undefined}
      onDragStart={onDragStart}
      className="relative block size-full outline-none enabled:cursor-pointer"
      {...rest}
    >
      {children}
      {!disabled && (
        <span className="absolute inset-0 bg-linear-to-t from-black/45 to-transparent opacity-0 transition-opacity group-hover/tile:opacity-100" />
      )}
    </button>
  )
}

/** Stands in for a picture that is not there. */
export function TileName({ children }: { children: string }) {
  return (
    <span className="line-clamp-3 px-2 text-caption wrap-anywhere text-on-surface-muted">
      {children}
    </span>
  )
}

export function TileVeil({ className, ...rest }: ComponentProps<'div'>) {
  // Classes from the caller follow the defaults, which is how the failure overlay brings its own
  // colours.
  return (
    <div
      className={cn(
        'absolute inset-0 flex flex-col items-center justify-center bg-black/60 text-white',
        className,
      )}
      {...rest}
    />
  )
}

export function UploadProgressVeil({ name, percent }: { name: string; percent: number }) {
  // Keeps the bar inside the tile: 103 shows as 100.00%. Within the range, 37.456 reads 37.46%
  // while assistive technology gets 37.
  const shown = Math.min(100, Math.max(0, percent))
  return (
    <TileVeil role="progressbar" aria-label={name} aria-valuenow={Math.round(shown)}>
      <span className="text-caption-highlight tabular-nums">{shown.toFixed(2)}%</span>
      <span
        className="absolute bottom-0 left-0 h-1 bg-main-solid transition-[width]"
        style={{ width: `${shown}%` }}
      />
    </TileVeil>
  )
}

type UploadFailedOverlayProps = { label?: string; retryLabel?: string; onRetry?: () => void }

export function UploadFailedOverlay({ label, retryLabel, onRetry }: UploadFailedOverlayProps) {
  // Without a retry handler only the label shows. The button drops its icon where the tile is
  // narrower than 5.5rem, leaving the room to the text.
  return (
    <TileVeil
      role="alert"
      className="@container gap-1.5 bg-error-container px-0.5 text-on-error-container"
    >
      <span className="line-clamp-2 text-center text-small font-semibold">{label}</span>
      {onRetry && (
        <button
          type="button"
          className="focus-ring flex max-w-full items-center gap-1 rounded-medium bg-surface p-0.5 text-small font-medium @min-[5.5rem]:px-2 text-on-surface hover:bg-surface-hovered"
          onClick={alone(onRetry)}
        >
          <RotateCwIcon aria-hidden className="hidden size-3 shrink-0 @min-[5.5rem]:block" />
          <span className="truncate">{retryLabel}</span>
        </button>
      )}
    </TileVeil>
  )
}

export function TileDeleteButton({ name, onDelete }: { name: string; onDelete: () => void }) {
  const { t } = useTranslation('native-editor')
  // Invisible until the tile is hovered, yet still reachable by keyboard, where focus makes it
  // appear.
  return (
    <button
      type="button"
      aria-label={t('media_tile.delete', { name })}
      className="focus-ring absolute top-1 right-1 grid size-6 place-items-center rounded-medium bg-black/65 text-white opacity-0 transition-opacity group-hover/tile:opacity-100 hover:bg-black/85 focus-visible:opacity-100"
      onClick={alone(onDelete)}
    >
      <Trash2Icon aria-hidden className="size-3.5" />
    </button>
  )
}
