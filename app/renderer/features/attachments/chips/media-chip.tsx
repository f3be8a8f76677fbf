import { XIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, IconButton } from '../../../design-system/index.ts'

export type MediaChipProps = {
  thumbnail: ReactNode
  name: string
  onRemove?: (() => void) | null
  hasFailed?: boolean
  /** The status, under the name. */
  children: ReactNode
}

/** One file in a composer or a thread. It keeps its size until a status needs more lines. */
export function MediaChip({
  thumbnail,
  name,
  onRemove,
  hasFailed = false,
  children,
}: MediaChipProps) {
  const { t } = useTranslation('workspace')
  return (
    <div
      role="group"
      aria-label={name}
      className={cn(
        'flex w-72 max-w-full items-start gap-3 rounded-panel border p-1.5 text-left text-on-surface transition-colors',
        hasFailed ? 'border-error/35 bg-error/5' : 'border-outline bg-surface-variant',
      )}
    >
      {thumbnail}
      <div className="flex min-h-14 min-w-0 flex-1 flex-col justify-center gap-0.5 py-0.5">
        <div className="flex h-6 items-center gap-1">
          <span title={name} className="min-w-0 flex-1 truncate text-body-2 font-semibold">
            {name}
          </span>
          {onRemove && (
            <IconButton
              size="xs"
              variant="ghost"
              shape="pill"
              aria-label={t('home.remove_video')}
              onClick={onRemove}
            >
              <XIcon />
            </IconButton>
          )}
        </div>
        <div className="flex flex-col gap-1 pr-1.5 text-caption text-on-surface-muted tabular-nums">
          {children}
        </div>
      </div>
    </div>
  )
}

/** The square that holds a chip's picture or icon. */
export function MediaChipTile({ children }: { children: ReactNode }) {
  return (
    <div
      aria-hidden
      className="grid size-14 shrink-0 place-items-center overflow-hidden rounded-field bg-wash/8 text-on-surface-muted [&_svg]:size-5"
    >
      {children}
    </div>
  )
}

export function MediaChipAction({
  onClick,
  children,
}: {
  onClick: () => void
  children: ReactNode
}) {
  return (
    <button
      type="button"
      onClick={onClick}
      className="focus-ring w-fit rounded-medium text-left text-caption-highlight text-main underline-offset-2 hover:underline"
    >
      {children}
    </button>
  )
}
