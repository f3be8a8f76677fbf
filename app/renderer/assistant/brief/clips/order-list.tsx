import { ArrowDownToLineIcon, ArrowUpIcon, ArrowUpToLineIcon, GripVerticalIcon } from 'lucide-react'
import { type KeyboardEvent, type PointerEvent, type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, usePointerDrag } from '../../../design-system/index.ts'
import { ActionButton } from './action-button.tsx'

/** In pixels: whoever moves less has only pressed. */
const DRAG_THRESHOLD = 4

type Ordered = {
  key: string
  name: string
  /** Tells it from others of that name */
  detail?: string
  isOut?: boolean
  /** What only some offer: it moves none of the buttons that all have. */
  start?: ReactNode
  /** What else may become of it */
  end?: ReactNode
}

type OrderListProps = {
  label: string
  className?: string
  rows: Ordered[]
  /** By their places, counted from 0 */
  onMove: (from: number, to: number) => void
}

/** The row that somebody drags, in pixels from where it was, and the place that it would get */
type Dragged = { from: number; to: number; offset: number }

/** Several clips in their order, each of which is dragged to another place, or goes there by a click or a key */
export function OrderList({ label, className, rows, onMove }: OrderListProps) {
  const [dragged, setDragged] = useState<Dragged>()
  const follow = usePointerDrag()
  const last = rows.length - 1
  const drag = (from: number) => (event: PointerEvent<HTMLElement>) => {
    if (event.button !== 0) return
    const height = event.currentTarget.offsetHeight
    let to = from
    follow(event, {
      threshold: DRAG_THRESHOLD,
      onMove({ dy }) {
        const offset = Math.min(Math.max(dy, -from * height), (last - from) * height)
        to = from + Math.round(offset / height)
        setDragged({ from, to, offset })
      },
      onEnd(outcome) {
        setDragged(undefined)
        if (outcome === 'released' && to !== from) onMove(from, to)
      },
    })
  }
  return (
    <ol aria-label={label} className={className}>
      {rows.map(({ key, ...row }, place) => (
        <OrderRow
          key={key}
          {...row}
          {...{ place, last, dragged }}
          onGrab={drag(place)}
          onMove={(to) => onMove(place, to)}
        />
      ))}
    </ol>
  )
}

/** Where a row is drawn while one is dragged: the others make room for it. */
function shiftOf(place: number, { from, to, offset }: Dragged): string {
  if (place === from) return `${offset}px`
  if (place > from && place <= to) return '-100%'
  return place < from && place >= to ? '100%' : '0'
}

type OrderRowProps = Omit<Ordered, 'key'> & {
  place: number
  /** The last place there is */
  last: number
  dragged?: Dragged
  onGrab: (event: PointerEvent<HTMLElement>) => void
  onMove: (to: number) => void
}

function OrderRow({
  name,
  detail,
  isOut,
  start,
  end,
  place,
  last,
  dragged,
  onGrab,
  onMove,
}: OrderRowProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips' })
  const title = detail ? `${name} · ${detail}` : name
  const isDragged = dragged?.from === place
  const press = (event: KeyboardEvent): void => {
    const to = { ArrowUp: place - 1, ArrowDown: place + 1 }[event.key]
    if (to === undefined) return
    event.preventDefault()
    if (to >= 0 && to <= last) onMove(to)
  }
  const moveTo = (to: number) => (place === to ? undefined : () => onMove(to))
  return (
    <li
      style={dragged && { translate: `0 ${shiftOf(place, dragged)}` }}
      className={cn(
        'group/order flex h-7 items-center gap-2 rounded-medium text-body-2',
        dragged && 'transition-[translate] motion-reduce:transition-none',
        isDragged && 'relative z-1 bg-surface-variant transition-none',
      )}
      onKeyDown={press}
    >
      <div
        className={cn(
          'flex h-full min-w-0 grow items-center gap-2 select-none',
          isDragged ? 'cursor-grabbing' : 'cursor-grab',
        )}
        onPointerDown={onGrab}
      >
        {/* A finger that begins anywhere else scrolls. */}
        <span className="flex h-full shrink-0 touch-none items-center text-on-surface-muted">
          <GripVerticalIcon
            aria-hidden
            className="size-3.5 opacity-0 group-hover/order:opacity-100 pointer-coarse:opacity-100"
          />
          <span className="w-4 text-caption tabular-nums">{place + 1}</span>
        </span>
        <span
          title={name}
          className={cn('min-w-0 truncate', isOut && 'text-on-surface-muted line-through')}
        >
          {name}
        </span>
        <span className="shrink-0 grow text-caption text-on-surface-muted">{detail}</span>
      </div>
      <div className="flex shrink-0">
        {start}
        {last > 1 && (
          <div className="sr-only flex group-hover/order:not-sr-only focus-within:not-sr-only">
            <ActionButton
              label={t('to_front', { title })}
              icon={ArrowUpToLineIcon}
              onPress={moveTo(0)}
            />
            <ActionButton
              label={t('to_end', { title })}
              icon={ArrowDownToLineIcon}
              onPress={moveTo(last)}
            />
          </div>
        )}
        <ActionButton
          label={t('forward', { title })}
          icon={ArrowUpIcon}
          onPress={place > 0 ? () => onMove(place - 1) : undefined}
        />
      </div>
      {end}
    </li>
  )
}
