/*
 * Draws a miniature button for each layout on offer and reports the one clicked. The list depends
 * on whether there is one source or two and, for two, on the orientation. Each miniature is made
 * of white boxes whose positions come from a table keyed by layout. The selection and the flip
 * belong to the caller.
 */
import { ArrowLeftRightIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn, IconButton } from '../../../design-system/index.ts'
import type { Orientation, RecorderLayout } from '../geometry/index.ts'

/**
 * Portrait offers three of the seven; the other four appear in landscape only.
 */
const DUAL_LAYOUTS: Record<Orientation, RecorderLayout[]> = {
  landscape: ['full', 'split_h', 'split_wide', 'split_short', 'pip_br', 'pip_side', 'pip_portrait'],
  portrait: ['full', 'split_h', 'pip_br'],
}
/**
 * Offered in both orientations. None of these is in the lists for two sources, so a layout chosen
 * there shows no pressed button here.
 */
const SINGLE_SOURCE_LAYOUTS: RecorderLayout[] = ['solo_full', 'solo_sm', 'solo_lg']

const FILLING = 'inset-0'

/** The boxes of each layout's picture; the second one is the camera. */
const PANELS: Record<RecorderLayout, string[]> = {
  full: [FILLING],
  solo_full: [FILLING],
  solo_sm: ['inset-[7.5%]'],
  solo_lg: ['inset-[17.5%]'],
  split_h: ['inset-y-0 left-0 w-[38.6px]', 'inset-y-0 right-0 w-[38.6px]'],
  split_wide: ['inset-y-0 left-0 w-[54.6px]', 'inset-y-0 right-0 left-[56.6px]'],
  split_short: ['inset-y-3 left-0 w-[38.6px]', 'inset-y-3 right-0 w-[38.6px]'],
  pip_br: [FILLING, 'right-[3px] bottom-[3px] size-[19.5px]'],
  pip_side: ['inset-y-0 left-0 w-[67.6px]', 'inset-y-1.5 right-0 w-[20.8px]'],
  pip_portrait: ['inset-y-0 left-0 w-[45.5px]', 'inset-y-[15.6px] right-0 w-[29.9px]'],
}
/**
 * Replaces only the boxes that must change for a tall button; the solo ones are relative insets
 * and fit either shape. A button 83.2px high with 2px of padding on both sides leaves 79.2px, so
 * two stacked halves of 38.6px have a gap of 2px.
 */
const PORTRAIT_PANELS: typeof PANELS = {
  ...PANELS,
  split_h: ['inset-x-0 top-0 h-[38.6px]', 'inset-x-0 bottom-0 h-[38.6px]'],
  pip_br: [FILLING, 'right-1 bottom-1 size-3.5'],
}

type LayoutPickerProps = {
  selectedLayout: RecorderLayout
  onSelectLayout: (layout: RecorderLayout) => void
  onFlipHorizontal: () => void
  singleSource: boolean
  orientation: Orientation
}

/**
 * The flip button is left out for a single source, as there are no two sides to swap.
 */
export function LayoutPicker({ singleSource, orientation, ...props }: LayoutPickerProps) {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  const isPortrait = orientation === 'portrait'
  return (
    <div className="p-3 pt-2">
      <div className="mb-1 flex h-9 items-center justify-between">
        <h2 className="text-body-2 font-semibold">{t('layouts')}</h2>
        {!singleSource && (
          <IconButton
            size="sm"
            variant="ghost"
            intent="neutral"
            aria-label={t('flip_horizontal')}
            title={t('flip_horizontal')}
            onClick={props.onFlipHorizontal}
          >
            <ArrowLeftRightIcon />
          </IconButton>
        )}
      </div>
      <div className="flex gap-2.5">
        {(singleSource ? SINGLE_SOURCE_LAYOUTS : DUAL_LAYOUTS[orientation]).map((layout) => (
          <button
            key={layout}
            type="button"
            aria-label={t(`layout_${layout}`)}
            title={t(`layout_${layout}`)}
            aria-pressed={layout === props.selectedLayout}
            className={cn(
              'focus-ring cursor-pointer rounded-medium bg-wash/12 p-0.5 transition-colors hover:bg-on-surface/25 aria-pressed:bg-main',
              isPortrait ? 'h-[83.2px] w-[46.8px]' : 'h-13 w-[83.2px]',
            )}
            onClick={() => props.onSelectLayout(layout)}
          >
            <span className="relative block size-full">
              {(isPortrait ? PORTRAIT_PANELS : PANELS)[layout].map((box) => (
                <span
                  key={box}
                  className={cn('absolute rounded-[4px] border border-black/20 bg-white', box)}
                />
              ))}
            </span>
          </button>
        ))}
      </div>
    </div>
  )
}
