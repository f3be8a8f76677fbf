/*
 * Draws the control bar in three columns: split and delete, the transport, and the zooms with the
 * button that folds the timeline. It keeps no state: what it shows comes in through the props, and
 * each action goes out through a callback. EditButtons and Transport receive the whole props
 * object, because lockable reads the interaction lock from it as well as the single flags.
 */
import {
  PanelBottomCloseIcon,
  PanelBottomOpenIcon,
  PauseIcon,
  PlayIcon,
  SquareSplitHorizontalIcon,
  Trash2Icon,
} from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, Spinner } from '../../../design-system/index.ts'
import { type InteractionLock, LOCKED_LOOK, lockedButtonOf } from '../../parts/index.ts'
import { formatTimecode } from '../time/index.ts'
import { ControlButton } from './control-button.tsx'
import {
  CanvasZoomSelect,
  TimelineZoomControl,
  type TimelineZoomControlProps,
} from './zoom-controls.tsx'

export type TimelineControlsBarProps = TimelineZoomControlProps &
  InteractionLock & {
    /**
     * A node and not a number, so what is passed in can keep its own time without new props for
     * the bar.
     */
    timeReadout: ReactNode
    /**
     * In seconds, as formatTimecode takes it.
     */
    duration: number
    isPlaying: boolean
    isBuffering?: boolean
    hasClips: boolean
    isClipSelected: boolean
    isTrashEnabled: boolean
    /**
     * When left out, this and the caption flag below count as false.
     */
    isSelectionLocked?: boolean
    selectionContainsCaption?: boolean
    timelineVisible: boolean
    /**
     * A factor, where 1 stands for 100%. onCanvasZoom reports the same unit.
     */
    canvasZoom: number
    /**
     * While true, the canvas zoom select is disabled.
     */
    layoutOpen?: boolean
    onPlay: () => void
    onPause: () => void
    onSplit: () => void
    onDelete: () => void
    onToggleTimeline: () => void
    onCanvasZoom: (factor: number) => void
  }

/**
 * A lock takes precedence: what lockedButtonOf returns replaces both the disabled state and the
 * click handler. Only without it does the button's own condition count. The wrapper around the
 * action drops the click event, so the callbacks are called without arguments.
 */
function lockable(bar: TimelineControlsBarProps, isEnabled: boolean, action: () => void) {
  return lockedButtonOf(bar) ?? { disabled: !isEnabled, onClick: () => action() }
}

function EditButtons(bar: TimelineControlsBarProps) {
  const { t } = useTranslation('native-editor')
  // A selection that contains a caption cannot be split, though it can still be deleted. A locked
  // selection allows neither.
  const canSplit = bar.isClipSelected && !bar.isSelectionLocked && !bar.selectionContainsCaption
  return (
    <div className="flex items-center gap-1">
      <ControlButton
        label={t('controls.split')}
        className={LOCKED_LOOK}
        {...lockable(bar, canSplit, bar.onSplit)}
      >
        <SquareSplitHorizontalIcon />
      </ControlButton>
      <ControlButton
        label={t('controls.delete')}
        tooltip={t(bar.isTrashEnabled ? 'controls.delete' : 'controls.nothing_selected')}
        className={LOCKED_LOOK}
        {...lockable(bar, bar.isTrashEnabled && !bar.isSelectionLocked, bar.onDelete)}
      >
        <Trash2Icon />
      </ControlButton>
    </div>
  )
}

/**
 * The two times have the same fixed width, so the play button stays in place while the digits
 * change. Without clips the button is disabled. The buffering spinner lies around it and ignores
 * the pointer, so pausing remains possible during a wait.
 */
function Transport(bar: TimelineControlsBarProps) {
  const { t } = useTranslation('native-editor')
  return (
    <div className="flex items-center gap-3 text-caption font-medium tabular-nums">
      <span className="w-16 text-right text-on-surface">{bar.timeReadout}</span>
      <span className="relative inline-flex">
        <ControlButton
          label={t(bar.isPlaying ? 'controls.pause' : 'controls.play')}
          variant="solid"
          className={cn(
            'size-7 min-w-7 rounded-full [&_svg]:size-3 [&_svg]:fill-current',
            LOCKED_LOOK,
          )}
          {...lockable(bar, bar.hasClips, bar.isPlaying ? bar.onPause : bar.onPlay)}
        >
          {bar.isPlaying ? <PauseIcon /> : <PlayIcon />}
        </ControlButton>
        {bar.isBuffering && (
          <Spinner
            intent="main"
            label={t('controls.buffering')}
            // A wait of a few frames is no news.
            className="pointer-events-none absolute -inset-1 size-9 transition-opacity delay-200 duration-150 starting:opacity-0"
          />
        )}
      </span>
      <span className="w-16 text-on-surface-muted">
        {formatTimecode(bar.duration, bar.duration)}
      </span>
    </div>
  )
}

/**
 * The outer columns share the free width equally, which keeps the transport in the middle whatever
 * stands beside it. The zooms and the timeline button do not go through lockable, so an
 * interaction lock leaves them usable.
 */
export function TimelineControlsBar(bar: TimelineControlsBarProps) {
  const { t } = useTranslation('native-editor')
  return (
    <div
      className={cn(
        'grid h-full w-full grid-cols-[1fr_auto_1fr] items-center gap-2 border-b px-3',
        bar.timelineVisible ? 'border-outline' : 'border-transparent',
      )}
    >
      <EditButtons {...bar} />
      <Transport {...bar} />
      <div className="flex items-center justify-end gap-2">
        <TimelineZoomControl zoom={bar.zoom} zoomBounds={bar.zoomBounds} onZoom={bar.onZoom} />
        <span aria-hidden className="mr-1 h-4 w-px shrink-0 bg-outline" />
        <CanvasZoomSelect
          zoom={bar.canvasZoom}
          disabled={bar.layoutOpen ?? false}
          onZoom={bar.onCanvasZoom}
        />
        <ControlButton
          label={t(bar.timelineVisible ? 'controls.collapse_timeline' : 'controls.expand_timeline')}
          onClick={() => bar.onToggleTimeline()}
        >
          {bar.timelineVisible ? <PanelBottomCloseIcon /> : <PanelBottomOpenIcon />}
        </ControlButton>
      </div>
    </div>
  )
}
