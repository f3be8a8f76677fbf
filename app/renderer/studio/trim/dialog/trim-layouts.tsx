/*
 * Arranges the trim dialog in two ways, one for wide windows and one for narrow ones. Both take
 * the same props, place the ready-made preview and bar, and share the zoom buttons and the closing
 * pair of buttons. All state is in the editor: the parts here show its values and call its
 * handlers. While the length of the media is unknown, only the time readout is replaced by a
 * skeleton.
 */
import { InfoIcon, RotateCcwIcon, ZoomInIcon, ZoomOutIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  CloseButton,
  cn,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogTitle,
  IconButton,
  Skeleton,
  Slider,
  SliderThumb,
  SliderTrack,
} from '../../../design-system/index.ts'
import { formatTrimDuration, formatTrimTimecode, type TrimEditor } from '../model/index.ts'
import { TimecodeField } from './timecode-field.tsx'
import { TrimSkeleton } from './trim-placeholders.tsx'

type TrimLayoutProps = {
  editor: TrimEditor
  /** The length of the media is not known yet. */
  isWaiting: boolean
  /**
   * Governs Reset as well as Trim.
   */
  canSave: boolean
  /** Given while the trim is as long as it may be. */
  note: string | undefined
  /**
   * Built by the caller, as is the bar; a layout only decides where they go.
   */
  preview: ReactNode
  bar: ReactNode
}

/**
 * The length of the range while the preview rests at 0, otherwise the time played so far. With a
 * range of 3 seconds, a preview paused at 1.2 shows 1.2, and one that has just started shows 0.
 */
const shownDurationOf = ({ isPlaying, previewTime, trimDuration }: TrimEditor) =>
  isPlaying || previewTime > 0 ? previewTime : trimDuration

/**
 * The footer always has a line of text: the note takes the place of the tip and turns it to the
 * alert colour. As a status region it is also read out when it changes.
 */
export function DesktopTrimLayout({
  editor,
  isWaiting,
  canSave,
  note,
  preview,
  bar,
}: TrimLayoutProps) {
  const { t } = useTranslation('studio', { keyPrefix: 'trim' })
  return (
    <>
      <DialogHeader isCentered={false}>
        <DialogTitle>{t('title')}</DialogTitle>
        <DialogDescription className="mt-0.5">{t('description')}</DialogDescription>
      </DialogHeader>
      {preview}
      {isWaiting ? <TrimSkeleton /> : <TimeFields editor={editor} />}
      {bar}
      <DialogFooter className="toasts-left items-center pt-1">
        <p
          role="status"
          className={cn(
            'flex flex-1 items-center gap-2 text-caption',
            note ? 'text-alert' : 'text-on-surface-muted',
          )}
        >
          <InfoIcon aria-hidden className="size-4 shrink-0" />
          {note ?? t('tip')}
        </p>
        <TrimButtons editor={editor} canSave={canSave} className="min-w-28" />
      </DialogFooter>
      <CloseButton aria-label={t('close')} />
    </>
  )
}

/**
 * Start and end can be edited. The duration gets no onChange and is therefore read-only; it
 * follows from the other two or from the preview. The zoom column is left out when the editor
 * cannot zoom.
 */
function TimeFields({ editor }: { editor: TrimEditor }) {
  const { t } = useTranslation('studio', { keyPrefix: 'trim' })
  return (
    <div className="flex shrink-0 justify-center divide-x divide-outline">
      <TimecodeField
        label={t('start')}
        value={editor.trimStart}
        onChange={editor.handleStartEdit}
      />
      <TimecodeField label={t('duration')} value={shownDurationOf(editor)} highlighted />
      <TimecodeField label={t('end')} value={editor.trimEnd} onChange={editor.handleEndEdit} />
      {editor.canZoom && (
        <div className="flex flex-col items-center px-3">
          <span className="text-caption text-on-surface-muted">{t('zoom')}</span>
          <ZoomButtons editor={editor}>
            <Slider
              aria-label={t('zoom')}
              shape="rounded"
              step={0.5}
              className="mx-2 w-32"
              value={[editor.zoomSliderValue]}
              onValueChange={([value = 0]) => editor.handleZoomSliderChange(value)}
            >
              <SliderTrack />
              <SliderThumb className="size-4" />
            </Slider>
          </ZoomButtons>
        </div>
      )}
    </div>
  )
}

/**
 * There is no tip here, so the note takes up a line only while it is given. The description is
 * hidden from view but kept for screen readers. Unlike in the wide layout, the close button is
 * disabled during a save.
 */
export function CompactTrimLayout({
  editor,
  isWaiting,
  canSave,
  note,
  preview,
  bar,
}: TrimLayoutProps) {
  const { t } = useTranslation('studio', { keyPrefix: 'trim' })
  return (
    <>
      <DialogHeader className="flex h-14 shrink-0 items-center justify-center">
        <CloseButton
          aria-label={t('close')}
          disabled={editor.isSaving}
          className="top-3 right-auto left-4"
        />
        <DialogTitle>{t('title')}</DialogTitle>
        <DialogDescription className="sr-only">{t('description')}</DialogDescription>
      </DialogHeader>
      <div className="flex min-h-0 flex-1 flex-col px-4 pb-4">{preview}</div>
      <DialogFooter className="toasts-above flex-col gap-3 rounded-t-card border-t border-outline bg-surface-variant-2 p-4 pt-3 pb-[max(16px,env(safe-area-inset-bottom))]">
        <div className="flex h-8 items-center justify-center gap-2 text-body-2 font-semibold tabular-nums">
          {isWaiting ? (
            <Skeleton className="h-8 w-40 rounded-full" />
          ) : (
            <CompactReadout editor={editor} />
          )}
        </div>
        {note && (
          <p role="status" className="text-center text-caption text-alert">
            {note}
          </p>
        )}
        {bar}
        <div className="flex gap-2">
          <TrimButtons editor={editor} canSave={canSave} className="flex-1" />
        </div>
      </DialogFooter>
    </>
  )
}

/**
 * One row serves two purposes, as there is no space for both. At rest it holds the duration
 * between the zoom buttons.
 */
function CompactReadout({ editor }: { editor: TrimEditor }) {
  const duration = (
    <span className="min-w-14 text-center text-main">
      {formatTrimDuration(shownDurationOf(editor))}
    </span>
  )
  // During a drag or a precision zoom the exact start and end matter more than zooming, so the row
  // shows them instead. Media that cannot zoom has them there permanently.
  if (editor.canZoom && !editor.isDraggingTrim && !editor.isPrecisionZooming) {
    return <ZoomButtons editor={editor}>{duration}</ZoomButtons>
  }
  return (
    <>
      {formatTrimTimecode(editor.trimStart)} — {formatTrimTimecode(editor.trimEnd)} · {duration}
    </>
  )
}

/**
 * Puts its children between the two buttons: the slider in the wide layout, the duration in the
 * narrow one. Zooming out stops at the full view, zooming in once the visible window is down to
 * minZoomWindow.
 */
function ZoomButtons({ editor, children }: { editor: TrimEditor; children: ReactNode }) {
  const { t } = useTranslation('studio', { keyPrefix: 'trim' })
  // The const assertion keeps the literal types, which the button's props need when this object is
  // spread.
  const look = { size: 'sm', variant: 'ghost', 'aria-label': t('zoom') } as const
  return (
    <div className="flex h-8 items-center gap-1">
      <IconButton {...look} disabled={!editor.isZoomedIn} onClick={editor.handleZoomOut}>
        <ZoomOutIcon />
      </IconButton>
      {children}
      <IconButton
        {...look}
        disabled={editor.zoomWindowDuration <= editor.minZoomWindow}
        onClick={editor.handleZoomIn}
      >
        <ZoomInIcon />
      </IconButton>
    </div>
  )
}

type TrimButtonsProps = { editor: TrimEditor; canSave: boolean; className: string }

/**
 * Returns a fragment, so each footer lays out the two buttons itself and sizes them through
 * className.
 */
function TrimButtons({ editor, canSave, className }: TrimButtonsProps) {
  const { t } = useTranslation('studio', { keyPrefix: 'trim' })
  return (
    <>
      <Button
        variant="tinted"
        intent="neutral"
        disabled={!canSave}
        className={className}
        onClick={editor.handleReset}
      >
        <RotateCcwIcon aria-hidden className="size-4" />
        {t('reset')}
      </Button>
      <Button
        disabled={!canSave}
        isLoading={editor.isSaving}
        className={className}
        onClick={() => void editor.handleDone()}
      >
        {t('trim')}
      </Button>
    </>
  )
}
