/*
 * Draws one frame shape as a button, with its outline or its character above its name. Its size
 * depends on where it stands: a fixed square in the featured row, or the width of its cell in the
 * catalogue grid.
 */
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { TILE_RING } from '../parts/index.ts'
import { BusyVeil } from './busy-veil.tsx'
import type { FrameShape } from './frame-shapes.ts'

type FrameShapeButtonProps = {
  shape: FrameShape
  isFeatured: boolean
  isBusy: boolean
  onClick: () => void
}

export function FrameShapeButton({ shape, isFeatured, isBusy, onClick }: FrameShapeButtonProps) {
  const { t } = useTranslation()
  // Both are unions, told apart by which property is present: an outline or a character, a
  // translation key or plain text.
  const { icon, label } = shape
  // Must stay positioned, since the veil fills it. A busy button still calls onClick, so holding
  // back a second insertion is up to the caller.
  return (
    <button
      type="button"
      aria-busy={isBusy}
      className={cn(
        TILE_RING,
        'relative flex flex-col items-center justify-center gap-1.5 rounded-large bg-neutral-container px-1',
        isFeatured ? 'size-26' : 'h-22 min-w-0',
      )}
      onClick={onClick}
    >
      {'outline' in icon ? (
        <svg
          aria-hidden
          viewBox="0 0 24 24"
          className={cn('fill-main/15 stroke-main', isFeatured ? 'size-12' : 'size-9')}
        >
          <path d={icon.outline} strokeWidth={1.1} strokeLinejoin="round" />
        </svg>
      ) : (
        <span aria-hidden className="text-display leading-9 font-extrabold text-main">
          {icon.character}
        </span>
      )}
      <span className="max-w-full truncate text-caption text-on-surface-muted">
        {'key' in label ? t(label.key) : label.text}
      </span>
      {isBusy && <BusyVeil />}
    </button>
  )
}
