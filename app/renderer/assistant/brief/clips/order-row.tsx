import { ArrowUpIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'

export const ACTION_LOOK =
  'focus-ring grid size-7 shrink-0 place-items-center rounded-medium text-on-surface-muted transition-colors hover:text-on-surface aria-disabled:cursor-not-allowed aria-disabled:opacity-dim-3'

type OrderRowProps = {
  /** Counted from 0 */
  place: number
  name: string
  /** Tells it from others of that name */
  detail?: string
  isOut?: boolean
  /** Missing where nothing stands before it that could follow */
  onForward?: () => void
  /** What else may become of it */
  children?: ReactNode
}

/** One of several clips in their order, which may come before the one that it follows */
export function OrderRow({ place, name, detail, isOut, onForward, children }: OrderRowProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips' })
  const forward = t('forward', { title: detail ? `${name} · ${detail}` : name })
  return (
    <li className="flex h-7 items-center gap-2 pl-2 text-body-2">
      <span className="w-4 shrink-0 text-caption text-on-surface-muted tabular-nums">
        {place + 1}
      </span>
      <span
        title={name}
        className={cn('min-w-0 truncate', isOut && 'text-on-surface-muted line-through')}
      >
        {name}
      </span>
      <span className="shrink-0 grow text-caption text-on-surface-muted">{detail}</span>
      <button
        type="button"
        aria-label={forward}
        title={forward}
        aria-disabled={!onForward}
        className={ACTION_LOOK}
        onClick={onForward}
      >
        <ArrowUpIcon aria-hidden className="size-4" />
      </button>
      {children}
    </li>
  )
}
